/*
 * Defines the queries behind the lobby's cards, each with its key, request and refresh rhythm.
 * Keys begin with prefixes imported from the games and store code, so invalidating such a prefix
 * also reaches the lobby's copy. The transport entries reuse whole queries from elsewhere and add
 * only polling and, for deliveries, a count.
 */
import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { type ActiveGames, type ActiveRoomRef, OPEN_ROOMS } from '@/games/rooms/openRooms'
import type { SalesKpi } from '@/store/money/reportRecords'
import { OFFERS, salesOf } from '@/store/orders/salesKey'
import { openRequestsQuery, storeOrdersQuery } from '@/transport/readRequests'
import type { LobbyOffer } from '../records'

export const lobbyQueries = {
  // The user's id is part of the key, so two accounts never share a cached list; without an id
  // nothing is requested.
  myRooms: (userId: string | undefined) =>
    queryOptions({
      queryKey: [...OPEN_ROOMS, 'mine', userId],
      enabled: Boolean(userId),
      // A direct call: whatever its answer, the session goes on.
      queryFn: async ({ signal }) =>
        (
          await http.get<{ rooms?: ActiveRoomRef[] }>('/api/rooms/active', {
            signal,
            isDirect: true,
          })
        ).rooms ?? [],
      refetchInterval: pollEvery(15_000),
    }),

  games: queryOptions({
    queryKey: [...OPEN_ROOMS, 'lobby'],
    queryFn: ({ signal }) => http.get<ActiveGames>('/api/games/active', { signal, isPolled: true }),
    refetchInterval: pollEvery(30_000),
  }),

  offers: queryOptions({
    queryKey: [...OFFERS, 'lobby'],
    // An answer without offers becomes an empty list, as React Query does not accept undefined as
    // data.
    queryFn: async ({ signal }) =>
      (
        await http.get<{ offers?: LobbyOffer[] }>('/api/gran-tarvo-offers/lobby', {
          signal,
          isPolled: true,
        })
      ).offers ?? [],
    refetchInterval: pollEvery(60_000),
  }),

  transport: queryOptions({
    ...openRequestsQuery,
    refetchInterval: pollEvery(15_000),
  }),

  /** How many stores' orders wait for a driver. */
  deliveries: queryOptions({
    ...storeOrdersQuery,
    refetchInterval: pollEvery(15_000),
    // Runs on the cached list without changing it, so other readers of the same key still get the
    // orders. Three orders of which two are pending give 2.
    select: (orders) => orders.filter(({ status }) => status === 'pending').length,
  }),

  // Returning to the window reads again only when the figures are over a minute old, because of
  // staleTime.
  sales: (storeId: string) =>
    queryOptions({
      queryKey: [...salesOf(storeId), 'lobby'],
      enabled: storeId !== '',
      // The card itself says if the member may not read the reports.
      queryFn: ({ signal }) =>
        http.get<SalesKpi>(apiPath`/api/store/${storeId}/reports/kpi`, {
          signal,
          __suppress403Toast: true,
        }),
      staleTime: 60_000,
      // Store owners look again and again at what has been sold since.
      refetchOnWindowFocus: true,
      retry: false,
    }),
}
