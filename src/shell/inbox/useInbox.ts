import { type QueryKey, useQuery, useQueryClient } from '@tanstack/react-query'
import { logFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { useAuth } from '@/core/session/session'
import type { InboxMessage } from '../records'
import { staysUntilDone } from '../untilDone'
import { inboxQueries } from './queries'

export type Inbox = ReturnType<typeof useInbox>

/** The signed-in user's messages. They load only when `load` asks for them. */
export function useInbox() {
  // As in `UnifiedChat`: memoised, it weighs more on every first visit.
  'use no memo'
  const { user } = useAuth()
  const queryClient = useQueryClient()
  const listQuery = inboxQueries.messages(user?.id)
  const countQuery = inboxQueries.unread(user?.id)
  const read = useQuery({ ...listQuery, enabled: false })
  const count = useQuery({ ...countQuery, enabled: false })
  const { refetch: readList } = read
  const { refetch: readCount, data: unread = 0 } = count
  /** A first read that is under way may miss what has just come, and a second one would only join it. */
  const readAnew = async <Answer>(queryKey: QueryKey, refetch: () => Promise<Answer>) => {
    const { status, fetchStatus } = queryClient.getQueryState(queryKey) ?? {}
    if (status === 'pending' && fetchStatus === 'fetching') await refetch()
    return refetch()
  }
  const load = () => {
    if (!user) return
    void readCount()
    return readList()
  }
  /** For what has just come. */
  const loadNews = () => {
    void readAnew(countQuery.queryKey, readCount)
    return readAnew(listQuery.queryKey, readList)
  }
  /** A list of hundreds is read only if the count tells of news. */
  const catchUp = async () => {
    if (!user) return
    const { isSuccess, data } = await readCount()
    // One that a dead line has lost tells nothing.
    if (isSuccess && data === unread) return
    // The first read may be under way.
    void (count.data === undefined ? readList() : readAnew(listQuery.queryKey, readList))
  }
  return { read, unread, load, loadNews, catchUp }
}

/** The ids of what this page has marked as read itself. The back end tells all pages of it, this one too. */
export const markedHere = new Set<string | undefined>()

/** What is done to messages. It holds none of them, so a change of one row spares the others. */
export function useInboxChanges() {
  const userId = useAuth().user?.id
  const queryClient = useQueryClient()
  const listQuery = inboxQueries.messages(userId)
  const countQuery = inboxQueries.unread(userId)

  const changeList = (change: (messages: InboxMessage[]) => InboxMessage[]) =>
    queryClient.setQueryData(listQuery.queryKey, (held) => held && change(held))

  /** Shows a change at once; the back end hears of it from the caller. */
  const show = (id: string, change: Partial<InboxMessage>) =>
    changeList((held) =>
      held.map((message) => (message.id === id ? { ...message, ...change } : message)),
    )
  const showRead = (id: string) => {
    show(id, { is_read: true })
    queryClient.setQueryData(countQuery.queryKey, (held = 0) => Math.max(0, held - 1))
  }
  const showAllRead = () => {
    const held = changeList((messages) =>
      messages.map((one) => (staysUntilDone(one) ? one : { ...one, is_read: true })),
    )
    queryClient.setQueryData(countQuery.queryKey, held?.filter(({ is_read }) => !is_read).length)
  }

  const markRead = async (id: string) => {
    // The held list knows of an earlier press that the pressed row doesn't show yet.
    const held = queryClient.getQueryData(listQuery.queryKey)?.find((known) => known.id === id)
    if (!held || held.is_read) return
    showRead(id)
    markedHere.add(id)
    await http
      .put(apiPath`/api/messages/${id}/read`, undefined, { isDirect: true })
      // It is unread again once the list is read anew. At once, what is on screen would mark it without end.
      .catch((error: unknown) => logFailure('Mensaje sin marcar:', error))
  }
  /** For a look: what asks for something keeps its mark until that is done. */
  const markSeen = (message: InboxMessage) => {
    if (!staysUntilDone(message)) void markRead(message.id)
  }
  /** Takes a message out of sight; the back end keeps it, as read. */
  const dismiss = (id: string) => {
    const isMarked = markRead(id)
    changeList((held) => held.filter((message) => message.id !== id))
    return isMarked
  }

  return { show, showAllRead, markRead, markSeen, dismiss }
}
