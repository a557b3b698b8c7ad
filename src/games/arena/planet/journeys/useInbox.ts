import { useQuery } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { logFailure } from '@/core/net/failures'
import { appQueryClient } from '@/core/net/queryClient'
import { markPlanetEventsRead } from '../calls'
import { planetQueries } from '../queries'

const FIRST_LOOK_MS = 30_000

/** The planet's events: looked for every half minute, and whenever the inbox opens. */
export function useInbox() {
  const [isDue, setIsDue] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setIsDue(true), FIRST_LOOK_MS)
    return () => clearTimeout(timer)
  }, [])
  const read = useQuery({ ...planetQueries.events, enabled: isDue })
  const { queryKey } = planetQueries.events
  return {
    read,
    unread: read.data?.filter(({ is_read }) => !is_read).length ?? 0,
    look: () => void read.refetch(),
    /** A failure changes nothing: they stay unread. */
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
