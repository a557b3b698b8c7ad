import { getBackendErrorMessage, showFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { useLackOfFires } from './LackOfFires'
import { type Entrance, useEnterRoom } from './stakes'
import type { Wager } from './wager'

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

/** Whoever holds it shows a `JoinOutcome`. */
export function useStakeRoomJoin(entrance: StakeGame) {
  const lack = useLackOfFires()
  /** A typed code says nothing of its room's stake: who is refused reads there what they lack. */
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
      // Fires open no room that is full, nor a second one.
      const lacksMoney = /insuficiente/i.test(getBackendErrorMessage(error))
      if (lacksMoney && (await isShort(code).catch(() => false))) return
      showFailure(error, 'Error al unirse a la sala')
    },
  })
  return { ...join, lack }
}
