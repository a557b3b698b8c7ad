/*
 * Defines how rooms are read: one by its code, the viewer's active one, the public list and the
 * administrators' list. All of them poll, at intervals from 5 to 15 seconds. A single room is
 * keyed under `TICTACTOE_ROOMS` and the others under `OPEN_ROOMS`, so one refresh of `OPEN_ROOMS`
 * can reach those three together.
 */
import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { sharedKey } from '@/core/net/queryClient'
import { OPEN_ROOMS } from '@/games/rooms/openRooms'
import type { CurrencyFilter } from '@/games/rooms/wager'
import type { TicTacToeActiveRoom, TicTacToeRoom, TicTacToeRoomSummary } from './records'

type RoomsAnswer = { rooms?: TicTacToeRoomSummary[] }

export const TICTACTOE_ROOMS = sharedKey('tictactoe-room')

export const ticTacToeQueries = {
  room: (code: string) =>
    queryOptions({
      queryKey: [...TICTACTOE_ROOMS, code],
      queryFn: async ({ signal }) =>
        (
          await http.get<{ room: TicTacToeRoom }>(apiPath`/api/tictactoe/room/${code}`, {
            signal,
            isPolled: true,
          })
        ).room,
      refetchInterval: pollEvery(5000),
      // Not cached: a player who comes back must not see an old board and clock.
      gcTime: 0,
    }),

  activeRoom: queryOptions({
    queryKey: [...OPEN_ROOMS, 'tictactoe-mine'],
    // A TanStack Query function must not return undefined, so a missing room becomes null, which
    // means that the viewer has none.
    queryFn: async ({ signal }) =>
      (
        await http.get<{ activeRoom?: TicTacToeActiveRoom | null }>(
          '/api/tictactoe/my-active-room',
          { signal },
        )
      ).activeRoom ?? null,
    refetchInterval: pollEvery(15_000),
    gcTime: 0,
  }),

  // The filter is part of the key, so each choice has its own cached list and a late answer for
  // one can't land in another.
  publicRooms: (filter: CurrencyFilter) =>
    queryOptions({
      queryKey: [...OPEN_ROOMS, 'tictactoe', filter],
      queryFn: async ({ signal }) => {
        // `all` is a choice of the screen, not a currency, so it isn't passed on as a mode.
        const params = { mode: filter === 'all' ? undefined : filter }
        const answer = await http.get<RoomsAnswer>('/api/tictactoe/rooms/public', {
          params,
          signal,
          isPolled: true,
        })
        return answer.rooms ?? []
      },
      refetchInterval: pollEvery(8000),
      staleTime: 0,
    }),

  adminRooms: queryOptions({
    queryKey: [...OPEN_ROOMS, 'tictactoe-all'],
    queryFn: async ({ signal }) =>
      (await http.get<RoomsAnswer>('/api/tictactoe/rooms/admin', { signal })).rooms ?? [],
    refetchInterval: pollEvery(8000),
    staleTime: 0,
  }),
}
