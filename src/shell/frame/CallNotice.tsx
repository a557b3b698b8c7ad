import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent } from 'react'
import { useLocation } from 'react-router'
import { timeHere } from '@/core/dates/backendClock'
import { useNow } from '@/core/dates/countdown'
import { goTo } from '@/core/device/arrivals'
import { paths } from '@/core/links/paths'
import { useRefetchOnNews } from '@/core/net/useRefetchOnNews'
import { useNews } from '@/core/screens/news'
import { onceShown } from '@/core/screens/onceShown'
import { roomQueries } from '@/raffles/roomQueries'
import { useIsHidden } from '@/ui/overlays/closeRequests'
import { pathOf } from '../inbox/messages'
import { canWait, isCall, kindOf, ruleOf, SEAT_MS } from '../inbox/urgent'
import { useInboxChanges } from '../inbox/useInbox'
import { timesAgain, useLiveNews } from '../inbox/useLiveNews'
import { useMarkDone } from '../inbox/useMarkDone'
import type { InboxMessage } from '../records'
import { staysUntilDone } from '../untilDone'
import { useIsAtCheckout } from './useIsAtCheckout'

const callsToTable = (message: InboxMessage) => kindOf(message) === 'te_esperan'

/** Says on any page what a message tells by its title: somebody waits at one's table, or has bought one's radio. */
export function CallNotice() {
  const now = useNow(30_000)
  const calls = useLiveNews(isCall).filter(
    (one) => !callsToTable(one) || now - timeHere(one.created_at) < SEAT_MS,
  )
  // Of many, those that are said last are in sight.
  return calls.toReversed().map((message) => <Call key={message.id} {...{ message, now }} />)
}

/** Whether the draw that waits for its host is over by now: a back end may leave that message unread. */
function useWaitingDraw(message: InboxMessage) {
  const code = staysUntilDone(message) && message.metadata?.raffleCode
  const { data, isFetchedAfterMount, refetch } = useQuery({
    ...roomQueries.waitingDraw(code || ''),
    enabled: Boolean(code),
    refetchOnMount: 'always',
  })
  useRefetchOnNews({ refetch: async () => code && refetch() })
  const isOver = data?.raffle.status === 'finished' || data?.raffle.status === 'cancelled'
  return { isKnown: !code || isFetchedAfterMount, isOver: isFetchedAfterMount && isOver }
}

function Call({ message, now }: { message: InboxMessage; now: number }) {
  const { id, title: text } = message
  const inbox = useInboxChanges()
  const isInInbox = ruleOf(message).leadsToInbox
  const path = isInInbox ? paths.message(id) : pathOf(message)
  const isCovered = useIsHidden()
  const { pathname, search } = useLocation()
  const isThere = pathname === path && !isCovered
  // From one message to the next is no step for Back.
  const onShow = () => goTo(path!, isInInbox && paths.inbox === pathname + search)
  const markSeen = () => inbox.markSeen(message)
  const newsId = `call:${id}:${timesAgain(message, now)}`
  const { isKnown, isOver } = useWaitingDraw(message)
  const isLater = useIsAtCheckout() && canWait(message)
  useNews(
    path && !isThere && isKnown && !isOver && !isLater
      ? { id: newsId, text, onShow, onShown: markSeen }
      : null,
  )
  useMarkDone(isOver ? [message] : [])
  const noteThere = useEffectEvent(markSeen)
  useEffect(() => (isThere ? onceShown(noteThere) : undefined), [isThere])
  return null
}
