import { Bell } from 'lucide-react'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useLocation } from 'react-router'
import { callFromHidden } from '@/core/device/callFromHidden'
import { moneyMoved } from '@/core/money/balance'
import { readAgain } from '@/core/net/queryClient'
import { useReconnection, useSocket, useSocketEvent } from '@/core/net/socket'
import { Extra } from '@/core/screens/Extra'
import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { useAuth } from '@/core/session/session'
import { OWN_ROLES } from '@/core/session/useRolesPoll'
import { mayBeOpen } from '@/core/writes/mayBeOpen'
import { OWN_JOBS } from '@/store/people/staffMemberships'
import { OWN_RIGHTS } from '@/store/people/staffPermissions'
import { IconButton } from '@/ui/IconButton'
import { GIFT_CLAIM } from './queries'
import { useInbox } from './useInbox'

const InboxDialog = lazyPart(() => import('./InboxDialog').then((m) => m.InboxDialog))
const UnansweredGifts = lazyPart(() => import('./UnansweredGifts').then((m) => m.UnansweredGifts))

/** A burst of news loads the inbox with its first and after its last. */
const NEWS_PAUSE_MS = 1500
/** By then the screen has what it needs itself, and the line is free. */
const PRELOAD_AFTER_MS = 4000

/** Many a message tells of money: a refund, a prize, a sale. Others give a job or a role, or take it. */
function readWhatItChanged(): void {
  void moneyMoved()
  readAgain([OWN_JOBS, OWN_RIGHTS, OWN_ROLES])
}

/** Opens the inbox; `disablePrefetch` keeps it from loading by itself. */
export function InboxButton({ disablePrefetch = false }: { disablePrefetch?: boolean }) {
  const { user } = useAuth()
  const inbox = useInbox()
  const { isLost } = useSocket()
  const [isOpen, setIsOpen] = useState(false)
  const { search, key: visit } = useLocation()
  const [hasClaimed, setHasClaimed] = useState(false)
  if (!hasClaimed && mayBeOpen(GIFT_CLAIM)) setHasClaimed(true)
  const isFirstLoadDecided = useRef(false)
  const lastNews = useRef(0)
  const lateRead = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(lateRead.current), [])

  const loadFirst = useEffectEvent(() => {
    if (!user || isFirstLoadDecided.current) return
    // Who begins at a store's dashboard came to work: the inbox then waits to be opened.
    isFirstLoadDecided.current = true
    if (!disablePrefetch && !window.__TQ_DISABLE_INBOX_PREFETCH__) void inbox.load()
  })
  useEffect(() => loadFirst(), [user])

  // Who presses a notification has read that there is a message, and not which.
  const openFromAddress = useEffectEvent(() => {
    if (!search.includes('open=messages')) return
    setIsOpen(true)
    void inbox.load()
  })
  // oxlint-disable-next-line react/set-state-in-effect -- the address is outside React's state
  useEffect(() => openFromAddress(), [visit])

  // What came while somebody worked at a dashboard wasn't counted.
  const countMissed = useEffectEvent(() => {
    if (!disablePrefetch && inbox.isCounted) void inbox.catchUp()
  })
  useEffect(() => countMissed(), [disablePrefetch])

  // Who has unread messages will want to see them, and shouldn't wait for the dialog's code then.
  const hasUnread = inbox.unread > 0
  useEffect(() => {
    if (!hasUnread) return
    const preload = () => {
      // Whoever plays needs the line for that.
      if (!document.querySelector('[data-night]')) InboxDialog.preload()
    }
    const timer = setTimeout(preload, PRELOAD_AFTER_MS)
    return () => clearTimeout(timer)
  }, [hasUnread])

  const isInBurst = (): boolean => {
    if (Date.now() - lastNews.current < NEWS_PAUSE_MS) return true
    lastNews.current = Date.now()
    return false
  }
  /** A message that comes is said: the count alone is silent. */
  const [spoken, setSpoken] = useState('')
  const speak = async (reading: ReturnType<typeof inbox.load>) => {
    const newest = (await reading)?.data?.find(({ is_read }) => !is_read)
    if (newest) setSpoken(newest.title)
  }
  /** A dashboard counts no messages, but what can't wait is said there, too. */
  const readAll = () => inbox.loadNews(!disablePrefetch)
  const loadNews = () => {
    void speak(readAll())
    // Also at a dashboard, whose wallet may be open while a customer sends it Fires.
    readWhatItChanged()
  }
  useReconnection(() => void readAll())
  // At the first connection: what came while the page was opening went unheard.
  useSocketEvent('connect', () => void (disablePrefetch || isLost || inbox.catchUp()))
  useSocketEvent('transport:new_request', () => {
    if (!disablePrefetch && !isInBurst()) loadNews()
  })
  useSocketEvent('notification', () => {
    const isFirst = !isInBurst()
    if (isFirst && !disablePrefetch) loadNews()
    else {
      clearTimeout(lateRead.current)
      lateRead.current = setTimeout(loadNews, NEWS_PAUSE_MS)
    }
    // Also from a dashboard: whoever has it open behind another window waits for orders.
    if (isFirst) callFromHidden(user?.id, 'Tienes un nuevo mensaje en tu buzón', '/messages')
  })

  return (
    <>
      <p role="status" aria-live="polite" className="sr-only">
        {spoken}
      </p>
      <IconButton
        label="Mensajes"
        icon={<Bell />}
        count={inbox.unread}
        data-tutorial-target="inbox-button"
        onClick={() => {
          setIsOpen(!isOpen)
          if (!isOpen) void inbox.load()
        }}
      />
      <MountOnOpen isOpen={isOpen} onClose={() => setIsOpen(false)}>
        <InboxDialog {...{ isOpen, inbox }} onClose={() => setIsOpen(false)} />
      </MountOnOpen>
      {hasClaimed && (
        <Extra>
          <UnansweredGifts />
        </Extra>
      )}
    </>
  )
}
