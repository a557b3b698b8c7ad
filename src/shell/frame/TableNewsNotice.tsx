import { useEffect, useEffectEvent } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { useNow } from '@/core/dates/countdown'
import { useNews } from '@/core/screens/news'
import { pathOf } from '../inbox/messages'
import { isTableNews } from '../inbox/urgent'
import { useInboxChanges } from '../inbox/useInbox'
import { useLiveNews } from '../inbox/useLiveNews'
import type { InboxMessage } from '../records'

/** Whoever stays away from a room so long loses their place. */
const PATIENCE_MS = 10 * 60_000

/** Says on any page that somebody sits at one's table, or that the game has begun without one. */
export function TableNewsNotice() {
  const now = useNow(30_000)
  return useLiveNews(isTableNews)
    .filter(({ created_at }) => now - Date.parse(created_at) < PATIENCE_MS)
    .map((message) => <TableNotice key={message.id} message={message} />)
}

function TableNotice({ message }: { message: InboxMessage }) {
  const { id, title } = message
  const inbox = useInboxChanges()
  const navigate = useNavigate()
  const path = pathOf(message)
  const isThere = useLocation().pathname === path
  useNews(
    path && !isThere ? { id: `table:${id}`, text: title, onShow: () => void navigate(path) } : null,
  )
  const markRead = useEffectEvent(() => void inbox.markRead(id))
  useEffect(() => {
    if (isThere) markRead()
  }, [isThere])
  return null
}
