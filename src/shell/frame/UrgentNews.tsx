import { useState } from 'react'
import { Extra } from '@/core/screens/Extra'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import { isOffer, isUrgent } from '../inbox/urgent'
import { useKnownMessages } from '../inbox/useInbox'
import type { InboxMessage } from '../records'
import type { FrameDialogs } from './useFrameDialogs'

const UrgentNotices = lazyPart(() => import('./UrgentNotices').then((m) => m.UrgentNotices))

/**
 * What can't wait until somebody looks: a trip that was called off, an order that never comes. Every
 * page has it and few people need it: what it says comes with the first message of such a kind.
 */
export function UrgentNews({ dialogs }: { dialogs: FrameDialogs }) {
  const { hasRole } = useAuth()
  const messages = useKnownMessages()
  // It stays then: what it has said must not go once the message is old.
  const [isNeeded, setIsNeeded] = useState(false)
  const isNews = (one: InboxMessage) => isUrgent(one) || isOffer(one, hasRole('transportista'))
  if (!isNeeded && messages.some(isNews)) setIsNeeded(true)
  return (
    isNeeded && (
      <Extra>
        <UrgentNotices dialogs={dialogs} />
      </Extra>
    )
  )
}
