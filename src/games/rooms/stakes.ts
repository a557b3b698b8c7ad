import { useNavigate } from 'react-router'
import { moneyMoved } from '@/core/money/balance'
import type { FailureText } from '@/core/net/failures'
import type { ReadKey } from '@/core/net/queryClient'
import { pause } from '@/core/pause'
import { useIsHere } from '@/core/screens/useIsHere'
import { byNewRow } from '@/core/writes/byNewRow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { OPEN_ROOMS, readOwnRooms } from './openRooms'

export interface Entrance<Input> {
  /** As the list of the user's rooms calls it. */
  game: 'bingo' | 'tictactoe' | 'caida' | 'roulette' | 'poker'
  /** Resolves to the room's code. */
  send: (input: Input) => Promise<string>
  /** The code of the room to join; left out where a room is created. */
  codeOf?: (input: Input) => string
  path: (code: string) => string
  /** Begins the keys of this game's rooms: one may be on the screen already, watched from outside. */
  rooms?: ReadKey
  success: string
  /** Null when `onFailure` tells it. */
  failure: FailureText | null
  onFailure?: (error: unknown, input: Input) => void
  onEntered?: (code: string) => void
}

/** On a line that hangs, a game would begin without whoever has staked on it. */
const BALANCES_WAIT_MS = 3000

/** Creates or joins a room, never twice, and opens it once the new balances are there. */
export function useEnterRoom<Input>(entrance: Entrance<Input>) {
  const { game, send, codeOf, path, rooms, onEntered, ...write } = entrance
  const navigate = useNavigate()
  const isHere = useIsHere()
  // Inside the write, so that the button stays closed until the room opens.
  const withBalances = async (code: string) => {
    await Promise.race([moneyMoved(), pause(BALANCES_WAIT_MS)])
    return code
  }
  const ownRooms = byNewRow({
    read: readOwnRooms,
    fits: ({ game_type, code }, input: Input) =>
      game_type === game && (!codeOf || code === codeOf(input)),
    idOf: ({ code }) => code,
    answerOf: ([{ code }]) => withBalances(code),
  })
  return useCheckedWrite({
    ...write,
    refreshes: rooms ? [OPEN_ROOMS, rooms] : [OPEN_ROOMS],
    name: `${game}-${codeOf ? 'join' : 'create'}`,
    send: async (input: Input) => withBalances(await send(input)),
    // Whoever sits in the room already has joined it.
    before: async (input) => (codeOf ? [] : ownRooms.before(input)),
    find: ownRooms.find,
    // They may have found the way into it elsewhere, and have played since.
    onMissing: (input) =>
      codeOf ? `No estás en la sala ${codeOf(input)}.` : 'Tu sala no está abierta.',
    onSuccess(code) {
      // Nor does the room count them as present.
      if (!isHere()) return
      onEntered?.(code)
      // Somebody who watched the room may take a seat from inside it.
      void navigate(path(code), { replace: window.location.pathname === path(code) })
    },
  })
}
