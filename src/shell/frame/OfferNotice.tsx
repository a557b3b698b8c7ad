import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent } from 'react'
import { useLocation } from 'react-router'
import { timeHere } from '@/core/dates/backendClock'
import { useNow } from '@/core/dates/countdown'
import { goTo } from '@/core/device/arrivals'
import { formatDateTime } from '@/core/format'
import { paths } from '@/core/links/paths'
import { pollEvery } from '@/core/net/polling'
import { useSocketEvent } from '@/core/net/socket'
import { useNews, wasHeard } from '@/core/screens/news'
import { onceShown } from '@/core/screens/onceShown'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { doneWith } from '@/core/writes/doneWith'
import { openRequestsQuery, storeOrdersQuery } from '@/transport/readRequests'
import { useIsHidden } from '@/ui/overlays/closeRequests'
import { pathOf } from '../inbox/messages'
import { isOffer } from '../inbox/urgent'
import { useInbox, useInboxChanges } from '../inbox/useInbox'
import { useLiveNews } from '../inbox/useLiveNews'
import type { InboxMessage } from '../records'

/** By then a driver who looks there would have taken it. */
const COLLEAGUES_MS = 60_000
const newsId = ({ id }: InboxMessage) => `offer:${id}`

/**
 * Tells a driver who plays or shops meanwhile that somebody still waits for one. Whoever has a day off
 * hears only of what nobody else takes, and once they have answered that, only of what came later.
 */
export function OfferNotice() {
  const now = useNow(15_000)
  const { pathname } = useLocation()
  const isDriver = useAuth().hasRole('transportista')
  // The lobby lists what is open to drivers only: a store's own couriers would wait there and hear nothing.
  const isAtABoard = pathname === paths.transport || (isDriver && pathname === paths.lobby)
  const offers = useLiveNews((one) => isOffer(one, isDriver))
  const due = offers.filter((one) => now - timeHere(one.created_at) > COLLEAGUES_MS)
  const answered = due.findIndex((one) => wasHeard(newsId(one)))
  const news = answered < 0 ? due : due.slice(0, answered)
  // What they leave to others at the board would call them back to it from the next page.
  const isCovered = useIsHidden()
  const passedOver = pathname === paths.transport && !isCovered ? due.map(newsId).join() : ''
  const { markSeen } = useInboxChanges()
  const passOver = useEffectEvent(() => due.forEach(markSeen))
  useEffect(() => (passedOver ? onceShown(() => passOver()) : undefined), [passedOver])
  const { catchUp } = useInbox()
  // It takes the offer's message away, while another store's order may still wait.
  useSocketEvent('transport:request_gone', () => void (offers.length > 0 && catchUp()))
  return news.length > 0 && !isAtABoard && <Waiting offers={news} />
}

const ANEW = { refetchOnMount: 'always', refetchInterval: pollEvery(30_000) } as const

function Waiting({ offers }: { offers: InboxMessage[] }) {
  const { user } = useAuth()
  const inbox = useInboxChanges()
  const requests = useQuery({ ...openRequestsQuery, ...ANEW })
  const orders = useQuery({ ...storeOrdersQuery, ...ANEW })

  const isOpen = ({ metadata }: InboxMessage) =>
    metadata?.request_id
      ? requests.isFetchedAfterMount &&
        requests.data?.some(
          ({ id, requester_user_id }) =>
            id === metadata.request_id && !sameId(requester_user_id, user?.id),
        )
      : // An order that no driver has taken is no request yet, and its message doesn't name it.
        orders.isFetchedAfterMount && orders.data?.some(({ status }) => status === 'pending')
  const offer = offers.find(isOpen)
  const onShow = () => goTo(pathOf(offer!) ?? paths.deliveries)
  const onShown = () => void inbox.markRead(offer!.id)
  // Nobody need leave a game for a ride on Saturday.
  const textOf = ({ title, metadata }: InboxMessage) =>
    doneWith(title, formatDateTime(metadata?.scheduled_at))
  useNews(offer ? { id: newsId(offer), text: textOf(offer), onShow, onShown } : null)
  return null
}
