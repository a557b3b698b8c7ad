import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { untilItComes } from '@/core/net/polling'
import { untilAnswered } from '@/core/net/queryClient'
import { OPEN_ROOMS } from '@/games/rooms/openRooms'
import type { PublicStats } from '@/public_site/records'
import { ridesQuery } from '@/transport/readRequests'
import type { ActiveRoom, BingoGrace } from './records'

/** The reads of the frame. They repeat at fixed intervals, whatever the rate limit. */
export const frameQueries = {
  publicStats: queryOptions({
    queryKey: ['public-stats-header'],
    queryFn: async ({ signal }) =>
      (await http.get<{ data?: PublicStats }>('/api/public/stats', { signal })).data ?? null,
    staleTime: 60_000,
  }),

  rides: (userId: string | undefined, isOnDashboard: boolean) =>
    queryOptions({
      ...ridesQuery(userId),
      // They aren't polled on a dashboard, but its user may get a driver's message too.
      refetchInterval: isOnDashboard ? untilItComes : 15_000,
      staleTime: 3000,
    }),

  bingoRooms: (userId: string | undefined) =>
    queryOptions({
      queryKey: [...OPEN_ROOMS, 'bingo-of-frame', userId],
      enabled: Boolean(userId),
      queryFn: async ({ signal }) =>
        (await http.get<{ rooms?: ActiveRoom[] }>('/api/bingo/v2/active-rooms', { signal }))
          .rooms ?? [],
      refetchInterval: 15_000,
      staleTime: 3000,
    }),
}

/** Read once for each room that was left. Without an answer, the user's cards would be lost. */
export const bingoGraceQuery = (code: string) =>
  queryOptions({
    queryKey: ['bingo-grace', code],
    queryFn: () => http.get<BingoGrace>(apiPath`/api/bingo/v2/rooms/${code}/grace`),
    staleTime: 0,
    retry: untilAnswered,
  })
