/*
 * Describes the garage reads as React Query options. The dashboard and the lobby have keys that
 * begin with `POSTS`, so a write that refreshes `POSTS` concerns both, while the communities stand
 * under a key of their own.
 */
import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import type {
  CommunityLobbyListing,
  GarageSaleCommunity,
  GarageSaleDashboardData,
  LobbyTypeFilter,
} from '../garageRecords'

/** The key of every read that shows a seller's posts or name. */
export const POSTS = sharedKey('garage-posts')

export const garageQueries = {
  dashboard: () =>
    queryOptions({
      queryKey: [...POSTS, 'dashboard'],
      queryFn: ({ signal }) =>
        http.get<GarageSaleDashboardData>('/api/user-garage-sales/dashboard', { signal }),
    }),
  communities: () =>
    queryOptions({
      queryKey: ['garage-sale-communities'],
      queryFn: async ({ signal }) =>
        (await http.get<GarageSaleCommunity[] | null>('/api/user-garage-sales/communities', {
          signal,
        })) || [],
    }),
  // The filter is part of the key, so each choice has its own cached list. For 'all' the type is
  // sent empty.
  lobby: (filter: LobbyTypeFilter) =>
    queryOptions({
      queryKey: [...POSTS, 'lobby', filter],
      queryFn: async ({ signal }) => {
        const { results } = await http.get<{ results?: CommunityLobbyListing[] }>(
          '/api/communities/lobby',
          { params: { type: filter === 'all' ? '' : filter }, signal },
        )
        // React Query doesn't accept undefined as data, so an answer without `results` becomes an
        // empty list.
        return results ?? []
      },
      // Always read anew: most things are for sale only once.
      staleTime: 0,
    }),
}
