import { type QueryKey, useQuery, useQueryClient } from '@tanstack/react-query'
import { logFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { useAuth } from '@/core/session/session'
import type { InboxMessage } from '../records'
import { staysUntilDone } from '../untilDone'
import { inboxQueries, markedHere } from './queries'

export type Inbox = ReturnType<typeof useInbox>

/** The signed-in user's messages. They load only when `load` is called. */
export function useInbox() {
  // Memoised code is longer, and every first visit would load it.
  'use no memo'
  const { user } = useAuth()
  const queryClient = useQueryClient()
  const listQuery = inboxQueries.messages(user?.id)
  const countQuery = inboxQueries.unread(user?.id)
  const read = useQuery({ ...listQuery, enabled: false })
  const count = useQuery({ ...countQuery, enabled: false })
  const { refetch: readList } = read
  const { refetch: readCount, data: unread = 0 } = count
  /**
   * Waits for a first read that is under way, and reads again: that one may miss the newest
   * message.
   */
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
  /** Reads after a new message. */
  const loadNews = () => {
    void readAnew(countQuery.queryKey, readCount)
    return readAnew(listQuery.queryKey, readList)
  }
  /** Reads the count, and the whole list only if the count has changed. */
  const catchUp = async () => {
    if (!user) return
    const { isSuccess, data } = await readCount()
    // A read that has failed says nothing about the count.
    if (isSuccess && data === unread) return
    // The first read may still be under way.
    void (count.data === undefined ? readList() : readAnew(listQuery.queryKey, readList))
  }
  return { read, unread, load, loadNews, catchUp }
}

/** Changes messages without reading any, so that a change of one row redraws no other. */
export function useInboxChanges() {
  const userId = useAuth().user?.id
  const queryClient = useQueryClient()
  const listQuery = inboxQueries.messages(userId)
  const countQuery = inboxQueries.unread(userId)

  const changeList = (change: (messages: InboxMessage[]) => InboxMessage[]) =>
    queryClient.setQueryData(listQuery.queryKey, (held) => held && change(held))

  /** Shows a change at once; the caller reports it to the back end. */
  const show = (id: string, change: Partial<InboxMessage>) =>
    changeList((held) =>
      held.map((message) => (message.id === id ? { ...message, ...change } : message)),
    )
  /** Gives whether the list held it as unread. */
  const showRead = (id: string | undefined): boolean => {
    // The list knows of an earlier press that the pressed row doesn't show yet.
    const held = queryClient.getQueryData(listQuery.queryKey)?.find((known) => known.id === id)
    if (!held || held.is_read) return false
    show(held.id, { is_read: true })
    queryClient.setQueryData(countQuery.queryKey, (count = 0) => Math.max(0, count - 1))
    return true
  }
  const showAllRead = () => {
    const held = changeList((messages) =>
      messages.map((one) => (staysUntilDone(one) ? one : { ...one, is_read: true })),
    )
    queryClient.setQueryData(countQuery.queryKey, held?.filter(({ is_read }) => !is_read).length)
  }

  const markRead = async (id: string) => {
    if (!showRead(id)) return
    markedHere.add(id)
    await http
      .put(apiPath`/api/messages/${id}/read`, undefined, { isDirect: true })
      .catch((error: unknown) => {
        // It becomes unread with the next read. At once, the page would mark it again and again.
        markedHere.delete(id)
        logFailure('Mensaje sin marcar:', error)
      })
  }
  /** Marks a message as read when the user looks at it, unless it asks for something. */
  const markSeen = (message: InboxMessage) => {
    if (!staysUntilDone(message)) void markRead(message.id)
  }
  /** Removes a message from the list. The back end keeps it, as read. */
  const dismiss = (id: string) => {
    const isMarked = markRead(id)
    changeList((held) => held.filter((message) => message.id !== id))
    return isMarked
  }

  return { show, showRead, showAllRead, markRead, markSeen, dismiss }
}
