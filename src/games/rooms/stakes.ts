import { type QueryKey, useQuery } from '@tanstack/react-query'
import { useNavigate } from 'react-router'
import { userBalanceQuery } from '@/core/money/userBalance'
import type { FailureText } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { readAgain } from '@/core/net/queryClient'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import { byNewRow } from '@/core/writes/byNewRow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import type { ActiveRoomRef } from './openRooms'
import type { StakeCurrency } from './wager'

/** Both balances for a lobby: none until they are read, and 0 when they can't be. */
export function useBalances(): Record<StakeCurrency, number> | undefined {
  const { data } = useQuery({ ...userBalanceQuery, refetchInterval: pollEvery(15_000) })
  if (data === undefined) return undefined
  return { coins: toNumber(data?.coins_balance), fires: toNumber(data?.fires_balance) }
}

const READS_OF_BALANCES = [userBalanceQuery.queryKey, ['header-balance'], ['wallet-transactions']]

let running: Promise<unknown> | undefined
let following: Promise<unknown> | undefined

/** A read under way may have begun too early, so all who ask meanwhile share the one after it. */
function readInTurn(read: () => Promise<unknown>): Promise<unknown> {
  if (!running) return (running = read().finally(() => (running = undefined)))
  return (following ??= running.then(() => {
    following = undefined
    return readInTurn(read)
  }))
}

/** Call it after a stake, a refund or a prize, or the header shows money that lies on a table. */
export function useStakesMoved(): () => Promise<unknown> {
  const { refreshUser } = useAuth()
  return () =>
    readInTurn(() => {
      readAgain(READS_OF_BALANCES)
      return refreshUser()
    })
}

/**
 * A write that takes a stake. After a lost answer it stays closed until `find` has read whether it
 * went through; show `<OpenOutcome of={write}>` meanwhile.
 */
export function useStakeWrite<Input, Answer, Before>(
  write: Parameters<typeof useCheckedWrite<Input, Answer, Before>>[0],
) {
  const stakesMoved = useStakesMoved()
  return useCheckedWrite<Input, Answer, Before>({
    ...write,
    onSuccess(answer, input) {
      void stakesMoved()
      write.onSuccess?.(answer, input)
    },
  })
}

export interface Entrance<Input> {
  /** As the list of the user's rooms calls it. */
  game: 'bingo' | 'tictactoe' | 'caida' | 'roulette' | 'poker'
  /** Resolves to the room's code. */
  send: (input: Input) => Promise<string>
  /** The code of the room to join; left out where a room is created. */
  codeOf?: (input: Input) => string
  path: (code: string) => string
  refreshes: readonly [QueryKey, ...QueryKey[]]
  success: string
  failure: FailureText
  onEntered?: (code: string) => void
}

/** Creates or joins a room, never twice, and opens it once the new balances are there. */
export function useEnterRoom<Input>(entrance: Entrance<Input>) {
  const { game, send, codeOf, path, onEntered, ...write } = entrance
  const navigate = useNavigate()
  const stakesMoved = useStakesMoved()
  // Inside the write, so that the button stays closed until the room opens.
  const withBalances = async (code: string) => {
    await stakesMoved()
    return code
  }
  const ownRooms = byNewRow({
    read: async () =>
      (await http.get<{ rooms?: ActiveRoomRef[] }>('/api/rooms/active')).rooms ?? [],
    fits: ({ game_type, code }, input: Input) =>
      game_type === game && (!codeOf || code === codeOf(input)),
    idOf: ({ code }) => code,
    answerOf: ([{ code }]) => withBalances(code),
  })
  return useCheckedWrite({
    ...write,
    name: `${game}-${codeOf ? 'join' : 'create'}`,
    send: async (input: Input) => withBalances(await send(input)),
    // Whoever sits in the room already has joined it.
    before: async (input) => (codeOf ? [] : ownRooms.before(input)),
    find: ownRooms.find,
    onSuccess(code) {
      onEntered?.(code)
      // Somebody who watched the room may take a seat from inside it.
      void navigate(path(code), { replace: window.location.pathname === path(code) })
    },
  })
}
