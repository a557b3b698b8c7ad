import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { timeHere } from '@/core/dates/backendClock'
import { callFromHidden } from '@/core/device/callFromHidden'
import { moneyMoved } from '@/core/money/balance'
import { canPollNow, lookNowAndThen, untilItComes } from '@/core/net/polling'
import { readAgain } from '@/core/net/queryClient'
import { useReconnection, useSocket, useSocketEvent } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import { OWN_ROLES } from '@/core/session/useRolesPoll'
import { OWN_JOBS } from '@/store/people/staffMemberships'
import { OWN_RIGHTS } from '@/store/people/staffPermissions'
import { REQUESTS } from '@/transport/readRequests'
import type { InboxMessage } from '../records'
import { markedHere } from './queries'
import { type Inbox, useInboxChanges } from './useInbox'

/** Of several messages within this time, the first and the last load the inbox. */
const NEWS_PAUSE_MS = 1500

/** Reads again what a message may have changed: money, roles, jobs or a ride. */
function readWhatItChanged(news: InboxMessage | undefined): void {
  void moneyMoved()
  readAgain([OWN_JOBS, OWN_RIGHTS, OWN_ROLES])
  if (news?.metadata?.request_id) readAgain([REQUESTS])
}

/** Keeps the inbox current, and returns the newest message. `isLater`: other data loads first. */
export function useInboxNews(inbox: Inbox, isLater: boolean): InboxMessage | undefined {
  // Memoised code is longer, and every first visit would load it.
  'use no memo'
  const { user } = useAuth()
  const { showRead } = useInboxChanges()
  const { connected, isLost } = useSocket()
  const hasLoaded = useRef(false)
  const isDue = user !== null && (connected || !isLater)
  const loadFirst = useEffectEvent(() => {
    if (hasLoaded.current) return
    hasLoaded.current = true
    void inbox.load()
  })
  useEffect(() => {
    if (isDue) loadFirst()
  }, [isDue])
  // Messages that came while the page was loading sent no event.
  useSocketEvent('connect', () => void (hasLoaded.current && !isLost && inbox.catchUp()))

  const [newest, setNewest] = useState<InboxMessage>()
  /** Reads the list, and returns the newest message that is new. */
  const readNews = async () => {
    const known = inbox.read.data
    const { data } = await inbox.loadNews()
    return data?.find(({ id, is_read }) => !is_read && !known?.some((one) => one.id === id))
  }
  const loadNews = async () => {
    const news = await readNews()
    if (news) setNewest(news)
    readWhatItChanged(news)
  }
  const call = (happenedAt?: number) =>
    callFromHidden(user?.id, 'Tienes un nuevo mensaje en tu buzón', '/messages', happenedAt)
  /** Reads what came without a connection, and notifies a hidden phone: a driver may be waiting. */
  const readMissed = async () => {
    const isFirst = !inbox.read.data
    const missed = await readNews()
    if (missed && !isFirst) call(timeHere(missed.created_at))
  }
  useReconnection(() => void readMissed())
  // The connection may break right after an event, before its message is read.
  const { errorUpdatedAt } = inbox.read
  const tryAgain = useEffectEvent(() => {
    const ms = untilItComes({ state: inbox.read })
    return ms === false ? undefined : setTimeout(readMissed, ms)
  })
  useEffect(() => {
    const timer = tryAgain()
    return () => clearTimeout(timer)
  }, [errorUpdatedAt])
  // Events can get lost, so the inbox is also read now and then.
  const look = useEffectEvent(() => {
    if (canPollNow()) void inbox.catchUp()
  })
  useEffect(() => lookNowAndThen(() => look()), [])

  const lastNews = useRef(0)
  const lateRead = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(lateRead.current), [])
  const loadSoon = () => {
    clearTimeout(lateRead.current)
    if (Date.now() - lastNews.current < NEWS_PAUSE_MS) {
      lateRead.current = setTimeout(loadNews, NEWS_PAUSE_MS)
      return
    }
    lastNews.current = Date.now()
    void loadNews()
  }
  useSocketEvent('transport:new_request', loadSoon)
  useSocketEvent('notification', (event?: { id?: string; is_read?: boolean } | null) => {
    const { id, is_read } = event ?? {}
    // A message marked here, or a known one that was read elsewhere or is over, costs no read. One
    // under way may miss a mark from elsewhere.
    const isShown = () => markedHere.has(id) || (!inbox.read.isFetching && showRead(id))
    if (is_read && isShown()) return
    loadSoon()
    // A message that is read already needs no notification: the user did this, or it is over.
    if (!is_read) call()
  })
  return newest
}
