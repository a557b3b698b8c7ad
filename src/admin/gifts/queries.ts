/*
 * Defines the reads behind the gift pages, so that components and lookups after a write share the
 * same keys and cache. Each passes on the signal, which lets an abandoned read be cancelled.
 */
import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { listOf } from '@/core/wire'
import type { GiftAnalytics, GiftRecipient, WelcomeEvent } from '../giftRecords'

/**
 * Inactive events are asked for too, as staff must be able to find and restart them.
 */
export const welcomeEventsQuery = queryOptions({
  queryKey: ['admin-welcome-events'],
  queryFn: async ({ signal }) => {
    const events = await http.get<WelcomeEvent[] | undefined>('/api/admin/welcome/events', {
      params: { includeInactive: true },
      signal,
    })
    return listOf(events)
  },
})

export const giftAnalyticsQuery = queryOptions({
  queryKey: ['gift-analytics-dashboard'],
  // Falls back to an empty object, because a query function must not resolve to undefined.
  queryFn: async ({ signal }) =>
    (await http.get<GiftAnalytics | undefined>('/api/gifts/analytics/dashboard', {
      params: { days: 30 },
      signal,
    })) ?? {},
})

export const recipientsQuery = (q: string) =>
  queryOptions({
    queryKey: ['gift-recipients', q],
    // An answer without users counts as no matches.
    queryFn: async ({ signal }) => {
      const answer = await http.get<{ users?: GiftRecipient[] } | undefined>(
        '/api/gifts/users/search',
        { params: { q }, signal },
      )
      return answer?.users ?? []
    },
    // Always read again, as the balances show whether a gift has arrived.
    staleTime: 0,
  })
