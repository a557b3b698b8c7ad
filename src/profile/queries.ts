/*
 * Defines how the profile's data is read: each entry joins a cache key, a request and the rules
 * for reading again. Components pass these options to useQuery, and writes take the queryKey from
 * them to refresh a list, so a key must be changed here and nowhere else. Keys that begin with
 * MONEY or OPEN_ROOMS belong to wider groups, because react-query matches keys by prefix and
 * refreshing the group reaches them too. Most lists arrive wrapped in an object and pass through
 * listOf before they are cached.
 */
import { keepPreviousData, queryOptions } from '@tanstack/react-query'
import { backendDate } from '@/core/dates/backendClock'
import { MONEY } from '@/core/money/balance'
import { statusOf } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { listOf } from '@/core/wire'
import { OPEN_ROOMS } from '@/games/rooms/openRooms'
import { comingFirst, nextTripFirst } from './lists/rowTexts'
import type {
  BingoAdminRoom,
  GiftLink,
  MyAppointment,
  MyOrder,
  MyTravelBooking,
  ReferralSummary,
  SharedResource,
  UserActiveGames,
  UserStats,
} from './records'

/** A checkout leads to the profile, whose lists must then have what was bought. */
const AFTER_A_CHECKOUT = { refetchOnMount: 'always' } as const

export const profileQueries = {
  stats: (userId: string) =>
    queryOptions({
      // A game's payout also changes the statistics.
      queryKey: [...MONEY, 'stats', userId],
      queryFn: ({ signal }) =>
        http.get<UserStats>(apiPath`/api/profile/${userId}/stats`, { signal }),
      refetchInterval: pollEvery(15_000),
    }),

  games: (userId: string) =>
    queryOptions({
      queryKey: [...OPEN_ROOMS, 'of-profile', userId],
      queryFn: ({ signal }) =>
        http.get<UserActiveGames>(apiPath`/api/profile/${userId}/games`, { signal }),
    }),

  /** The last ones, up to `limit`. */
  orders: (userId: string, limit: number) =>
    queryOptions({
      queryKey: ['my-store-orders', userId, limit],
      // The limit is part of the key, so asking for more rows starts a new cache entry. The
      // earlier rows fill the gap until it has its own.
      queryFn: async ({ signal }) => {
        const answer = await http.get<{ orders?: MyOrder[] }>('/api/store/order/my', {
          params: { limit },
          signal,
          isPolled: true,
        })
        // Sorting happens before caching, so readers get the rows in display order.
        return comingFirst(listOf(answer.orders))
      },
      // The rows stay in the dialog while more are loading.
      placeholderData: keepPreviousData,
      ...AFTER_A_CHECKOUT,
      // The buyer waits for the store to accept the order.
      refetchInterval: pollEvery(60_000),
    }),

  bookings: (userId: string) =>
    queryOptions({
      queryKey: ['my-travel-bookings', userId],
      queryFn: async ({ signal }) => {
        const answer = await http.get<{ bookings?: MyTravelBooking[] }>(
          '/api/store/order/travel-bookings/my',
          { params: { limit: 20 }, signal },
        )
        return nextTripFirst(listOf(answer.bookings))
      },
      ...AFTER_A_CHECKOUT,
    }),

  appointments: (userId: string) =>
    queryOptions({
      queryKey: ['profile-appointments', userId],
      queryFn: async ({ signal }) => {
        // The current time of the back end's clock is the lower bound, taken anew at each read. It
        // stays out of the key, where a changing time would create a new entry on every render.
        const answer = await http.get<{ appointments?: MyAppointment[] }>(
          apiPath`/api/profile/${userId}/appointments`,
          {
            params: { from: backendDate().toISOString(), role: 'both', limit: 50 },
            signal,
          },
        )
        return listOf(answer.appointments)
      },
      ...AFTER_A_CHECKOUT,
    }),

  referrals: (userId: string) =>
    queryOptions({
      // Read again with every payment: the sum of the commissions changes with each.
      queryKey: [...MONEY, 'referrals', userId],
      // The address names no user, but the key does, so that two accounts used in one browser
      // session do not share an entry. The same holds for orders, bookings, gift links and shared
      // resources.
      queryFn: ({ signal }) =>
        http.get<ReferralSummary>('/api/referrals/me', { signal, isPolled: true }),
      // People who were just invited appear here while the user stands beside them.
      refetchInterval: pollEvery(30_000),
    }),

  giftLinks: (userId: string) =>
    queryOptions({
      queryKey: ['my-gift-links', userId],
      // Reads one page of at most 50 links and does not poll; a creation refreshes it by its key.
      queryFn: async ({ signal }) => {
        const answer = await http.get<{ links?: GiftLink[] }>('/api/gifts/links/my', {
          params: { limit: 50, offset: 0 },
          signal,
        })
        return listOf(answer.links)
      },
    }),

  sharedResources: (userId: string) =>
    queryOptions({
      queryKey: ['shared-resources', userId],
      // Here the answer is the array itself, not an object around it.
      queryFn: async ({ signal }) =>
        listOf(await http.get<SharedResource[]>('/api/sharing/my-resources', { signal })),
    }),

  bingoRooms: queryOptions({
    queryKey: [...OPEN_ROOMS, 'bingo-all'],
    staleTime: 0,
    queryFn: async ({ signal }) => {
      try {
        const answer = await http.get<{ rooms?: BingoAdminRoom[] }>('/api/bingo/v2/my-rooms', {
          isDirect: true,
          signal,
        })
        return listOf(answer.rooms)
      } catch (failure) {
        // A 403 means that the user may not administer rooms, which is an ordinary case: it
        // becomes an empty list. Other failures are thrown again, so that the query reports them
        // as errors.
        if (statusOf(failure) !== 403) throw failure
        console.warn('Acceso denegado al panel de administración')
        return []
      }
    },
  }),
}
