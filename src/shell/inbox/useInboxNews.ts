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
import { currentToasts } from '@/ui/overlays/toast'
import type { InboxMessage } from '../records'
import type { Inbox } from './useInbox'

/** A burst of news loads the inbox with its first and after its last. */
const NEWS_PAUSE_MS = 1500
const SALES_PAUSE_MS = 300

/** Many a message tells of money: a refund, a prize, a sale. Others give a job or a role, or take it. */
function readWhatItChanged(): void {
  void moneyMoved()
  readAgain([OWN_JOBS, OWN_RIGHTS, OWN_ROLES])
}

/**
 * Keeps the inbox current, and gives what came last. A dashboard counts no messages, but what can't wait is
 * said there, too.
 */
export function useInboxNews(inbox: Inbox, isOnDashboard: boolean): InboxMessage | undefined {
  // As in `UnifiedChat`: memoised, it weighs more on every first visit.
  'use no memo'
  const { user } = useAuth()
  const { connected, isLost } = useSocket()
  const isFirstLoadDecided = useRef(false)
  const loadFirst = useEffectEvent(() => {
    if (!user || isFirstLoadDecided.current) return
    // Who begins at a store's dashboard came to work: the inbox then waits to be opened.
    isFirstLoadDecided.current = true
    if (!isOnDashboard && !window.__TQ_DISABLE_INBOX_PREFETCH__) void inbox.load()
  })
  useEffect(() => loadFirst(), [user])

  // What came while somebody worked at a dashboard wasn't counted.
  const countMissed = useEffectEvent(() => {
    if (!isOnDashboard && inbox.isCounted) void inbox.catchUp()
  })
  useEffect(() => countMissed(), [isOnDashboard])

  const [newest, setNewest] = useState<InboxMessage>()
  const readAll = () => inbox.loadNews(!isOnDashboard)
  const loadNews = () => {
    void readAll().then(({ data }) => {
      const latest = data?.[0]
      // What its reader has just done comes as read, and the one below may be a trip of this morning.
      if (latest && !latest.is_read) setNewest(latest)
    })
    // Also at a dashboard, whose wallet may be open while a customer sends it Fires.
    readWhatItChanged()
  }
  const call = (happenedAt?: number) =>
    callFromHidden(user?.id, 'Tienes un nuevo mensaje en tu buzón', '/messages', happenedAt)
  /** Without a line, a phone in a pocket heard nothing of a driver at the door, or an order called off. */
  const readMissed = async () => {
    const known = inbox.read.data
    const { data = [] } = await readAll()
    const missed = data.find(({ id, is_read }) => !is_read && known?.every((one) => one.id !== id))
    if (missed) call(timeHere(missed.created_at))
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
  // At the first connection: what came while the page was opening went unheard.
  useSocketEvent('connect', () => void (isOnDashboard || isLost || inbox.catchUp()))
  // Who begins at a dashboard has read nothing yet. After a sign-in, it is connected before it shows.
  const readFirst = useEffectEvent(() => void (isOnDashboard && !inbox.read.data && readAll()))
  useEffect(() => {
    if (connected) readFirst()
  }, [connected])

  // Nobody tells this device what its owner has read on another one: it would go on counting and saying it.
  // News may also get lost, and their reader wait for an order that was refused.
  const look = useEffectEvent(() => {
    if (!canPollNow()) return
    if (inbox.isCounted) void inbox.catchUp()
    // A dashboard that counts nothing still says what can't wait.
    else if (inbox.read.data && currentToasts().length > 0) void readAll()
  })
  useEffect(() => lookNowAndThen(() => look()), [])

  // Whoever has just answered looks at the bell: what asked them counts as read by now, for their colleagues, too.
  const lateCount = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(lateCount.current), [])
  const countAnswered = () => {
    const asks = ({ message_type, is_read }: InboxMessage) =>
      !is_read && ['mensaje de cliente', 'solicitud_de_rifa'].includes(message_type!)
    if (isOnDashboard || !inbox.read.data?.some(asks)) return
    // Once for all numbers of a request, each of which is sold by itself.
    clearTimeout(lateCount.current)
    lateCount.current = setTimeout(inbox.catchUp, SALES_PAUSE_MS)
  }
  useSocketEvent('store:conversation:staff-message', countAnswered)
  useSocketEvent('store:conversation:status-updated', countAnswered)
  useSocketEvent('raffle:number_purchased', countAnswered)
  useSocketEvent('raffle:number_released', countAnswered)

  const lastNews = useRef(0)
  const isInBurst = (): boolean => {
    if (Date.now() - lastNews.current < NEWS_PAUSE_MS) return true
    lastNews.current = Date.now()
    return false
  }
  const lateRead = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(lateRead.current), [])
  useSocketEvent('transport:new_request', () => {
    if (!isOnDashboard && !isInBurst()) loadNews()
  })
  useSocketEvent('notification', (event?: { is_read?: boolean } | null) => {
    if (!isInBurst() && !isOnDashboard) loadNews()
    else {
      clearTimeout(lateRead.current)
      lateRead.current = setTimeout(loadNews, NEWS_PAUSE_MS)
    }
    // Their own sale or purchase, which comes as read: they would look for news, and find none.
    if (event?.is_read) return
    // Also from a dashboard: whoever has it open behind another window waits for orders.
    call()
  })
  return newest
}
