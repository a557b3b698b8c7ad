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
import { type Inbox, markedHere } from './useInbox'

/** A burst of news loads the inbox with its first and after its last. */
const NEWS_PAUSE_MS = 1500

/** Many a message tells of money: a refund, a prize, a sale. Others give a job or a role, or take it. */
function readWhatItChanged(news: InboxMessage | undefined): void {
  void moneyMoved()
  readAgain([OWN_JOBS, OWN_RIGHTS, OWN_ROLES])
  if (news?.metadata?.request_id) readAgain([REQUESTS])
}

/** Keeps the inbox current, and gives what came last. `isLater`: the page has its own records to read first. */
export function useInboxNews(inbox: Inbox, isLater: boolean): InboxMessage | undefined {
  // As in `UnifiedChat`: memoised, it weighs more on every first visit.
  'use no memo'
  const { user } = useAuth()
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
  // What came while the page was opening went unheard.
  useSocketEvent('connect', () => void (hasLoaded.current && !isLost && inbox.catchUp()))

  const [newest, setNewest] = useState<InboxMessage>()
  /** Gives the newest message that wasn't known before. */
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
  /** Without a line, a phone in a pocket heard nothing of a driver at the door, or an order called off. */
  const readMissed = async () => {
    const isFirst = !inbox.read.data
    const missed = await readNews()
    if (missed && !isFirst) call(timeHere(missed.created_at))
  }
  useReconnection(() => void readMissed())
  // The line may die just after an event, whose message nobody would read until the next one.
  const { errorUpdatedAt } = inbox.read
  const tryAgain = useEffectEvent(() => {
    const ms = untilItComes({ state: inbox.read })
    return ms === false ? undefined : setTimeout(readMissed, ms)
  })
  useEffect(() => {
    const timer = tryAgain()
    return () => clearTimeout(timer)
  }, [errorUpdatedAt])
  // News may get lost, and their reader wait for an order that was refused.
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
    if (event?.is_read && markedHere.has(event.id)) return
    loadSoon()
    // What they have just done, or is over, calls nobody.
    if (!event?.is_read) call()
  })
  return newest
}
