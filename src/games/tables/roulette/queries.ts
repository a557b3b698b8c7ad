/*
 * Describes how the open roulette tables and a single table are read and cached, and how a cached
 * table changes without a read. Reads and noted bets share one cache entry for each table code, so
 * a noted change shows wherever that table is observed. Bets pass through `betsOn` before a change
 * sees them, so it can rely on numeric amounts and existing lists.
 */
import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { appQueryClient } from '@/core/net/queryClient'
import { toNumber } from '@/core/numbers'
import { OPEN_ROOMS } from '@/games/rooms/openRooms'
import type { RouletteBet, RouletteTable } from '../rouletteRecords'

export const tablePath = (code: string) => apiPath`/api/roulette/session/${code}`

export const rouletteQueries = {
  publicTables: queryOptions({
    queryKey: [...OPEN_ROOMS, 'roulette'],
    queryFn: async ({ signal }) => {
      const path = '/api/roulette/sessions/public'
      // An answer without `sessions` counts as an empty list.
      return (
        (await http.get<{ sessions?: RouletteTable[] }>(path, { signal, isPolled: true }))
          .sessions ?? []
      )
    },
    staleTime: 0,
    refetchInterval: pollEvery(8000),
  }),

  table: (code: string) =>
    queryOptions({
      queryKey: ['roulette-session', code],
      // Passing the signal on lets `cancelQueries` abort a running read, so its older answer can't
      // replace bets noted since.
      queryFn: async ({ signal }) =>
        (await http.get<{ session: RouletteTable }>(tablePath(code), { signal, isPolled: true }))
          .session,
      staleTime: 0,
      gcTime: 0,
    }),
}

/** The player's bets. Amounts may come as text, and a bet on a colour without its empty list. */
export const betsOn = (table?: RouletteTable): RouletteBet[] =>
  (table?.currentBets ?? []).map(({ bet_type, bet_numbers, bet_amount }) => ({
    bet_type,
    bet_numbers: bet_numbers ?? [],
    bet_amount: toNumber(bet_amount),
  }))

/** Shows confirmed bets at once, before the next read. */
export function noteBets(code: string, change: (bets: RouletteBet[]) => RouletteBet[]): void {
  // An updater that returns undefined writes nothing, so a table that hasn't been read yet stays
  // unread.
  appQueryClient.setQueryData(
    rouletteQueries.table(code).queryKey,
    (table) => table && { ...table, currentBets: change(betsOn(table)) },
  )
}
