import { useEffect, useEffectEvent } from 'react'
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
    if (ids) mark()
  }, [ids])
}
