import { useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { useLocation } from 'react-router'
import { timeHere } from '@/core/dates/backendClock'
import { useNow } from '@/core/dates/countdown'
import { goTo } from '@/core/device/arrivals'
import { formatDateTime } from '@/core/format'
import { paths } from '@/core/links/paths'
import { pollEvery, untilItComes } from '@/core/net/polling'
import { readAgain } from '@/core/net/queryClient'
import { type News, SayNews, useNews } from '@/core/screens/news'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { doneWith } from '@/core/writes/doneWith'
import { isForLater } from '@/transport/activeRide'
import { endLabel } from '@/transport/locations'
import { requestQuery, REQUESTS } from '@/transport/readRequests'
import type { TransportRequest } from '@/transport/records'
import { requesterOf } from '@/transport/riders'
import { isOver } from '@/transport/statuses'
import { tripNewsId } from '@/transport/tripNews'
import { topLayer } from '@/ui/overlays/closeRequests'
import { isTripNews, kindOf } from '../inbox/urgent'
import { useInboxChanges } from '../inbox/useInbox'
import { timesAgain, useLiveNews } from '../inbox/useLiveNews'
import { useMarkDone } from '../inbox/useMarkDone'
import type { InboxMessage } from '../records'
import { staysUntilDone } from '../untilDone'
import type { FrameDialogs } from './useFrameDialogs'

const soon = pollEvery(60_000)

/**
 * Says on any page what can't wait: a driver is on the way, or the other one called off the trip, and
 * somebody may be standing in the street; the driver marked the arrival, and is paid only once the
 * passenger confirms it; the driver's invoice was paid, while its QR is all that their screen shows;
 * or the order that they carry goes to another door.
 */
export function TripNewsNotice({ dialogs }: { dialogs: FrameDialogs }) {
  const unread = useLiveNews(isTripNews)
  const tripIds = new Set(unread.map(({ metadata }) => metadata!.request_id!))
  return [...tripIds].map((tripId) => {
    const about = unread.filter(({ metadata }) => metadata!.request_id === tripId)
    // Each new message has the trip read anew.
    return <TripNotice key={about[0]!.id} tripId={tripId} messages={about} dialogs={dialogs} />
  })
}

/** That a driver is on the way, to a passenger who may be looking at anything else by then. */
const tellsOfDriver = (message: InboxMessage): boolean =>
  kindOf(message).toLowerCase() === 'ride_accepted'

/** Whether the order that its reader fetches is ready. */
const TO_FETCH = 'trip_to_fetch'
/** The types of what is said in a message's own words. */
const CHANGES: unknown[] = ['trip_changed', 'trip_open', TO_FETCH]

/** Says the same of a trip, of which the newest stands for all. */
const isLike =
  ({ title }: InboxMessage) =>
  (other: InboxMessage) =>
    other.title === title

const hourOf = ({ scheduled_at }: TransportRequest) => scheduled_at && formatDateTime(scheduled_at)

/** A driver may have taken several to one place, also from two branches, which both have a #21. */
function cancellationOf(
  trip: TransportRequest,
  { metadata }: InboxMessage,
  userId: string | undefined,
): string {
  const isRide = trip.kind === 'ride'
  const isDriven = isRide && !sameId(trip.requester_user_id, userId)
  const hour = hourOf(trip)
  return doneWith(
    isRide ? 'Viaje cancelado' : 'Delivery cancelado',
    isDriven && requesterOf(trip),
    metadata?.invoice_number && `#${metadata.invoice_number}`,
    !isRide && trip.store_name,
    [endLabel(trip, 'to', userId), hour && `(${hour})`].filter(Boolean).join(' '),
  )
}

/** What there is to say of one trip. `messages`: those about it, the newest first. */
function TripNotice({
  tripId,
  messages,
  dialogs,
}: {
  tripId: string
  messages: InboxMessage[]
  dialogs: FrameDialogs
}) {
  const { user } = useAuth()
  const inbox = useInboxChanges()
  const time = useNow(30_000)
  const { pathname, search } = useLocation()
  const isThere = pathname + search === paths.transportRequest(tripId)
  const { data: trip, isFetchedAfterMount } = useQuery({
    ...requestQuery(tripId),
    refetchOnMount: 'always',
    // Nobody is told what they do themselves, on another device.
    refetchInterval: (query) => {
      const { data } = query.state
      return untilItComes(query) || (data && !isOver(data.status) ? soon() : false)
    },
  })

  const isOwnRide = trip?.kind === 'ride' && sameId(trip.requester_user_id, user?.id)
  const hasCome = trip && (isOver(trip.status) || trip.status === 'delivered_pending')
  const newsAbout = (message: InboxMessage, rest: Omit<News, 'onShow' | 'onShown'>): News => ({
    ...rest,
    onShow: () => {
      if (!isOwnRide) return goTo(paths.transportRequest(tripId))
      // In sight it would have told this itself: open already, it lies below the chat.
      if (dialogs.pile.isOpen('ride')) topLayer()?.close()
      dialogs.openRideFromHere(tripId)
    },
    // What was told of it on the way is over by then.
    onShown: () =>
      messages.filter((one) => hasCome || isLike(message)(one)).forEach(inbox.markSeen),
  })
  /** There and back, or several from one store. */
  const whichOf = (now: TransportRequest) =>
    isOwnRide ? hourOf(now) : endLabel(now, 'to', user?.id)
  const newsOf = (now: TransportRequest): News | null => {
    const newest = messages[0]!
    const id = tripNewsId(now)
    if (now.status === 'cancelled') {
      if (sameId(now.cancelled_by_user_id, user?.id)) return null
      return newsAbout(newest, { id, text: cancellationOf(now, newest, user?.id), tone: 'error' })
    }
    if (isOwnRide && now.status === 'delivered_pending') {
      return newsAbout(newest, { id, text: 'Tu transportista marcó la llegada', tone: 'success' })
    }
    const accepted = messages.find(tellsOfDriver)
    // Of one for later, whose hour has come meanwhile, a reminder tells.
    const isAwaited = accepted && !isForLater(now, timeHere(accepted.created_at))
    if (isAwaited && isOwnRide && now.status === 'accepted') {
      return newsAbout(accepted, {
        id,
        text: doneWith(accepted.title, hourOf(now)),
        tone: 'success',
      })
    }
    const paid = messages.find(({ metadata }) => metadata?.type === 'invoice_paid')
    if (paid) {
      const text = doneWith(paid.title, whichOf(now))
      return newsAbout(paid, { id: `trip:${tripId}:paid`, text, tone: 'success' })
    }
    // Whoever carries goods may still owe the store their cash, and reads only there how much.
    return now.kind === 'ride' && now.status === 'completed'
      ? newsAbout(newest, { id, text: '' })
      : null
  }
  const known = isFetchedAfterMount ? trip : null
  const news = known ? newsOf(known) : null
  useNews(news)

  const newsId = news?.id
  useEffect(() => {
    if (newsId) readAgain([REQUESTS])
  }, [newsId])

  useMarkDone(hasCome ? messages : [])

  if (!known || hasCome) return null
  // What is still to be done stands there, and is said again to whoever leaves it undone.
  const isSaid = (one: InboxMessage) =>
    CHANGES.includes(one.metadata?.type) &&
    !(one.metadata?.type === TO_FETCH && known.status === 'picked_up') &&
    !(isThere && staysUntilDone(one))
  // Each by itself: the address and what to collect may change at once. Of two addresses, the last.
  return messages
    .filter((one) => isSaid(one) && messages.find(isLike(one)) === one)
    .map((message) => {
      const text = doneWith(message.title, whichOf(known))
      const change = { id: `trip:${tripId}:${message.id}:${timesAgain(message, time)}`, text }
      return <SayNews key={message.id} news={newsAbout(message, change)} />
    })
}
