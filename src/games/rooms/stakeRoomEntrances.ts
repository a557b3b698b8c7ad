import { apiPath, http } from '@/core/net/http'
import { type Entrance, useEnterRoom } from './stakes'

/** A game in which everybody stakes the same on entering. Its calls lie under its name. */
interface StakeGame extends Pick<Entrance<never>, 'path' | 'rooms' | 'onEntered'> {
  game: 'tictactoe' | 'caida'
}

export function useStakeRoomCreation<Request>(entrance: StakeGame, success: string) {
  const path = apiPath`/api/${entrance.game}/create`
  return useEnterRoom<Request>({
    ...entrance,
    send: async (request) => (await http.post<{ room: { code: string } }>(path, request)).room.code,
    success,
    failure: 'Error al crear sala',
  })
}

export function useStakeRoomJoin(entrance: StakeGame) {
  return useEnterRoom<string>({
    ...entrance,
    send: (code) => http.post(apiPath`/api/${entrance.game}/join/${code}`).then(() => code),
    codeOf: (code) => code,
    success: 'Te has unido a la sala',
    failure: 'Error al unirse a la sala',
  })
}
