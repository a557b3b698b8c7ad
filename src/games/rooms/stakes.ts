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
  /** The game's name in the list of the user's rooms. */
  game: 'bingo' | 'tictactoe' | 'caida' | 'roulette' | 'poker'
  /** Resolves to the room's code. */
  send: (input: Input) => Promise<string>
  /** The code of the room to join. Without this function a room is created. */
  codeOf?: (input: Input) => string
  path: (code: string) => string
  /**
   * The first part of the keys of this game's rooms. The room may be on screen already, watched
   * from outside.
   */
  rooms?: ReadKey
  success: string
  /** Null when `onFailure` shows it. */
  failure: FailureText | null
  onFailure?: (error: unknown, input: Input) => void
  onEntered?: (code: string) => void
}

/**
 * The room opens after this time even without new balances: its game may begin, and the player has
 * a stake in it.
 */
const BALANCES_WAIT_MS = 3000

/** Creates or joins a room, never twice, and opens it once the new balances are read. */
export function useEnterRoom<Input>(entrance: Entrance<Input>) {
  const { game, send, codeOf, path, rooms, onEntered, ...write } = entrance
  const navigate = useNavigate()
  const isHere = useIsHere()
  // Part of the write, so that the button stays busy until the room opens.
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
    // A room that is to be created must be told from earlier ones. For a join any seat counts, also
    // an earlier one.
    before: async (input) => (codeOf ? [] : ownRooms.before(input)),
    find: ownRooms.find,
    known: ownRooms.known,
    // The toast claims no more than that: the player may have found the room in another way, and
    // have left it since.
    onMissing: (input) =>
      codeOf ? `No estás en la sala ${codeOf(input)}.` : 'Tu sala no está abierta.',
    onSuccess(code) {
      // A player who has left this page isn't taken to the room, which treats them as absent.
      if (!isHere()) return
      onEntered?.(code)
      // A spectator may take a seat from within the room's own page.
      void navigate(path(code), { replace: window.location.pathname === path(code) })
    },
  })
}
