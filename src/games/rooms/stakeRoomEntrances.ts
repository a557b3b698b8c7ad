import { getBackendErrorMessage, showFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { useLackOfFires } from './LackOfFires'
import { type Entrance, useEnterRoom } from './stakes'
import type { Wager } from './wager'

/** A game in which everybody stakes the same on entering. The paths of its calls contain its name. */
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

/** Joins a room with a stake. The same screen shows a `JoinOutcome`. */
export function useStakeRoomJoin(entrance: StakeGame) {
  const lack = useLackOfFires()
  /**
   * Whether the player has too few Fires for a room. A typed code doesn't tell the stake, so the
   * room is read after the refusal.
   */
  const isShort = async (code: string) => {
    const path = apiPath`/api/${entrance.game}/room/${code}`
    const { room } = await http.get<{ room: Wager }>(path)
    return lack.stops(room.mode, room.bet_amount)
  }
  const join = useEnterRoom<string>({
    ...entrance,
    send: (code) => http.post(apiPath`/api/${entrance.game}/join/${code}`).then(() => code),
    codeOf: (code) => code,
    success: 'Te has unido a la sala',
    failure: null,
    async onFailure(error, code) {
      // Only for this refusal: more Fires don't help with a full room, or with a second one.
      const lacksMoney = /insuficiente/i.test(getBackendErrorMessage(error))
      if (lacksMoney && (await isShort(code).catch(() => false))) return
      showFailure(error, 'Error al unirse a la sala')
    },
  })
  return { ...join, lack }
}
