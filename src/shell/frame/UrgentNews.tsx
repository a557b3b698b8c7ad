import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { Extra } from '@/core/screens/Extra'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import { isOrderNews, isTripNews } from '../inbox/messages'
import { inboxQueries } from '../inbox/queries'
import type { InboxMessage } from '../records'
import type { FrameDialogs } from './useFrameDialogs'

const TripNewsNotice = lazyPart(() => import('./TripNewsNotice').then((m) => m.TripNewsNotice))
const OrderNewsNotice = lazyPart(() => import('./OrderNewsNotice').then((m) => m.OrderNewsNotice))

/** Every page has it and few people need it: what it says comes with the first message of its kind. */
function useIsNeeded(isNews: (message: InboxMessage) => boolean): boolean {
  const { user } = useAuth()
  const { data: messages } = useQuery({ ...inboxQueries.messages(user?.id), enabled: false })
  // It stays then: what it has said must not go once the message is old.
  const [isNeeded, setIsNeeded] = useState(false)
  if (!isNeeded && messages?.some(isNews)) setIsNeeded(true)
  return isNeeded
}

/** What can't wait until somebody looks: a trip that was called off, an order that never comes. */
export function UrgentNews({ dialogs }: { dialogs: FrameDialogs }) {
  const hasTrip = useIsNeeded(isTripNews)
  const hasOrder = useIsNeeded(isOrderNews)
  return (
    <>
      {hasTrip && (
        <Extra>
          <TripNewsNotice dialogs={dialogs} />
        </Extra>
      )}
      {hasOrder && (
        <Extra>
          <OrderNewsNotice />
        </Extra>
      )}
    </>
  )
}
