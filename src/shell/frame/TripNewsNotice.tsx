import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent } from 'react'
import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'
import { logFailure } from '@/core/net/failures'
import { readAgain } from '@/core/net/queryClient'
import { useAuth } from '@/core/session/session'
import { readStoredJson, writeStored } from '@/core/storage'
import { sameId } from '@/core/wire'
import { requestQuery, REQUESTS } from '@/transport/readRequests'
import type { TransportRequest } from '@/transport/records'
import { toast } from '@/ui/overlays/toast'
import { isTripNews } from '../inbox/messages'
import { inboxQueries } from '../inbox/queries'
import { useInboxChanges } from '../inbox/useInbox'
import type { InboxMessage } from '../records'
import type { FrameDialogs } from './useFrameDialogs'

const TOAST = 'trip-news'
/** The messages that were looked at. A hidden page notes them once it is shown: a phone may drop it. */
const LOOKED_AT = 'tq_transport_ends_told'
const lookedAt = () => readStoredJson<string[]>(LOOKED_AT, 'session') ?? []

async function untilShown(): Promise<void> {
  if (!document.hidden) return
  await new Promise((pass) => document.addEventListener('visibilitychange', pass, { once: true }))
  return untilShown()
}

/**
 * Says on any page what can't wait: the other one called off the trip, and somebody may be standing
 * in the street; the driver marked the arrival, and is paid only once the passenger confirms it; or
 * the driver's invoice was paid, while its QR is all that their screen shows.
 */
export function TripNewsNotice({ dialogs }: { dialogs: FrameDialogs }) {
  const { user } = useAuth()
  const queryClient = useQueryClient()
  const inbox = useInboxChanges()
  const navigate = useNavigate()
  const { data: messages } = useQuery({ ...inboxQueries.messages(user?.id), enabled: false })
  const isSeenAnyway = dialogs.pile.isOpen('ride')

  const say = useEffectEvent(({ id, title, metadata }: InboxMessage, trip: TransportRequest) => {
    const isOwnRide = trip.kind === 'ride' && sameId(trip.requester_user_id, user?.id)
    const isArrival = isOwnRide && trip.status === 'delivered_pending'
    const isGood = isArrival || metadata?.type === 'invoice_paid'
    if (!isGood && trip.status !== 'cancelled') return
    readAgain([REQUESTS])
    if (isSeenAnyway || sameId(trip.cancelled_by_user_id, user?.id)) return
    const open = () => {
      void inbox.markRead(id)
      if (isOwnRide) dialogs.openRideFromHere(trip.id)
      else void navigate(paths.transportRequest(trip.id))
    }
    // It stays, as the phone may be in a pocket.
    const show = isGood ? toast.success : toast.error
    show(title, {
      id: TOAST,
      duration: Infinity,
      action: { label: 'Ver', onClick: open },
    })
  })

  const look = useEffectEvent(async (message: InboxMessage) => {
    if (lookedAt().includes(message.id)) return
    const query = { ...requestQuery(message.metadata!.request_id!), staleTime: 0 }
    const trip = await queryClient.fetchQuery(query)
    if (trip) say(message, trip)
    await untilShown()
    // Read anew, since several messages are looked at side by side.
    writeStored(LOOKED_AT, [message.id, ...lookedAt()].slice(0, 20), 'session')
  })
  useEffect(() => {
    for (const message of messages?.filter(isTripNews) ?? []) {
      look(message).catch((error: unknown) => logFailure('Viaje sin leer:', error))
    }
  }, [messages])

  // Also when somebody else signs in, who has nothing to do with it.
  useEffect(() => {
    if (!isSeenAnyway) return () => toast.dismiss(TOAST)
  }, [isSeenAnyway])
  return null
}
