import { useEffect, useEffectEvent } from 'react'
import { ALL_KNOW_MS } from '@/core/net/queryClient'
import type { InboxMessage } from '../records'
import { staysUntilDone } from '../untilDone'
import { useInboxChanges } from './useInbox'

/**
 * Ends messages whose task is done by now: this device isn't told that they count as read, and a back end
 * may leave them unread.
 */
export function useMarkDone(messages: readonly InboxMessage[]): void {
  const inbox = useInboxChanges()
  const done = messages.filter(staysUntilDone).map(({ id }) => id)
  const mark = useEffectEvent(() => done.forEach((id) => void inbox.markRead(id)))
  const ids = done.join()
  useEffect(() => {
    if (!ids) return
    // Just after a message, what it is about may still be read as it was before: by then it is read once more.
    const timer = setTimeout(() => mark(), 2 * ALL_KNOW_MS)
    return () => clearTimeout(timer)
  }, [ids])
}
