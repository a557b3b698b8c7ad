import { paths } from '@/core/paths'
import type { RoomRequest } from '../shared/StakeDialog'
import { useStakeRoomCreation, useStakeRoomJoin } from '../shared/stakeRoomEntrances'

const ENTRANCE = {
  game: 'caida',
  path: paths.caidaRoom,
  refreshes: [['caida-rooms'], ['caida-room']],
} as const

export const useCaidaCreation = () =>
  useStakeRoomCreation<RoomRequest>(ENTRANCE, 'Sala de Caída creada exitosamente')

export const useCaidaJoin = () => useStakeRoomJoin(ENTRANCE)
