import { apiPath, http } from '@/core/http'
import { paths } from '@/core/paths'
import type { CaidaRoom } from '../caidaRecords'
import type { RoomRequest } from '../shared/StakeDialog'
import { useEnterRoom } from '../shared/stakes'

const ENTRANCE = {
  game: 'caida',
  path: paths.caidaRoom,
  refreshes: [['caida-rooms'], ['caida-room']],
} as const

export const useCaidaCreation = () =>
  useEnterRoom<RoomRequest>({
    ...ENTRANCE,
    send: async (request) =>
      (await http.post<{ room: CaidaRoom }>('/api/caida/create', request)).room.code,
    success: 'Sala de Caída creada exitosamente',
    failure: 'Error al crear sala',
  })

export const useCaidaJoin = () =>
  useEnterRoom<string>({
    ...ENTRANCE,
    send: (code) => http.post(apiPath`/api/caida/join/${code}`).then(() => code),
    codeOf: (code) => code,
    success: 'Te has unido a la sala',
    failure: 'Error al unirse a la sala',
  })
