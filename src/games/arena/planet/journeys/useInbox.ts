/*
 * Reads the planet's events and counts the unread ones. The first read waits, and marking as read
 * changes the cached events only after the backend has accepted it.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { logFailure } from '@/core/net/failures'
import { appQueryClient } from '@/core/net/queryClient'
import { useTimeout } from '@/ui/useTimeout'
import { markPlanetEventsRead } from '../calls'
import { planetQueries } from '../queries'

const FIRST_LOOK_MS = 30_000

/** The planet's events. They are read every half minute, and whenever the inbox opens. */
export function useInbox() {
  // Turns true once and stays so, which enables the query from then on.
  const [isDue, setIsDue] = useState(false)
  useTimeout(FIRST_LOOK_MS, () => setIsDue(true))
  const read = useQuery({ ...planetQueries.events, enabled: isDue })
  const { queryKey } = planetQueries.events
  return {
    read,
    unread: read.data?.filter(({ is_read }) => !is_read).length ?? 0,
    // Works before the first read is due too, as `refetch` ignores `enabled`.
    look: () => void read.refetch(),
    /** After a failure they stay unread. */
    markRead: () =>
      markPlanetEventsRead().then(
        () =>
          appQueryClient.setQueryData(queryKey, (events) =>
            events?.map((event) => ({ ...event, is_read: true })),
          ),
        (failure: unknown) => logFailure('Marking the events as read:', failure),
      ),
  }
}
