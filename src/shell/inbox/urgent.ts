import type { InboxMessage } from '../records'

// Every page looks for these; what the inbox shows loads with it.

export const kindOf = ({ message_type, metadata }: InboxMessage): string =>
  message_type || metadata?.type || 'generic'

export const KIND_LABELS: Partial<Record<string, string>> = {
  ride_request: 'Solicitud de viaje',
  delivery_request: 'Solicitud de delivery',
  delivery_accepted: 'Delivery aceptado',
  ride_accepted: 'Viaje aceptado',
}

/** A phone that slept in a pocket hears late, while somebody still waits in the street or for a meal. */
const RECENT_MS = 60 * 60_000
/** Whom a call reaches at night reads it in the morning, and nothing else has told them by then. */
const CALL_MS = 24 * RECENT_MS
/** Somebody has paid, or is to be paid, and many open the application on Sundays alone. */
const PAID_MS = 7 * CALL_MS

/** What was for later is news until then: who slept over its end would set out for nothing. */
const isNews = ({ is_read, created_at, metadata }: InboxMessage, forMs = RECENT_MS): boolean => {
  const due = Date.parse(metadata?.scheduled_at ?? '') || 0
  // One without a readable time counts too.
  return !is_read && !(Date.now() > Math.max(Date.parse(created_at) + forMs, due))
}

/** That a driver is on the way, to a passenger who may be looking at anything else by then. */
export const tellsOfDriver = (message: InboxMessage): boolean =>
  kindOf(message).toLowerCase() === 'ride_accepted'

/**
 * Who has arrived, or has eaten, puts the phone away while their driver waits for the fare. Who ordered at
 * night would set out in the morning for what never comes.
 */
const LASTING = ['trip_arrived', 'order_arrived', 'order_cancelled']
const isNewsStill = (message: InboxMessage): boolean =>
  isNews(message, LASTING.includes(message.metadata?.type ?? '') ? PAID_MS : RECENT_MS)

/** Whether a message may tell what the other one of a trip did; most of a known kind offer one. */
export const isTripNews = (message: InboxMessage): boolean =>
  Boolean(message.metadata?.request_id) &&
  (tellsOfDriver(message) || !(kindOf(message).toLowerCase() in KIND_LABELS)) &&
  isNewsStill(message)

/** Whether a message may tell that an order is ready, has come or was cancelled. */
export const isOrderNews = (message: InboxMessage): boolean =>
  Boolean(message.metadata?.store_slug && message.metadata.invoice_number) && isNewsStill(message)

/**
 * A neighbour has bought what one sells, and no desk shows it; numbers that one has paid for are free again,
 * or their raffle is off, and only its host can give the money back.
 */
const PAID = ['venta a un vecino', 'solicitud_rechazada', 'rifa_cancelada']

/**
 * Kinds that say by their title what can't wait: somebody sits at one's table; a raffle's draw waits for its
 * host, and is called off after a day; a client whom one may be on the way to has called off; what one has
 * booked begins at another hour or place, or nobody else can tell that to those who have booked.
 */
const CALLS = [
  'te_esperan',
  'sorteo_en_espera',
  'cita_cancelada',
  'reserva_cambiada',
  'viajeros sin cuenta',
]

/** Whoever gives a service may be at home or in a game, while its client is on the way. */
const isBookedForSoon = (message: InboxMessage): boolean => {
  const ahead = Date.parse(message.metadata?.scheduled_at ?? '') - Date.parse(message.created_at)
  return kindOf(message) === 'cita' && ahead < 3 * RECENT_MS && isNews(message, 0)
}

/**
 * Whether a message is one of these, tells of an hour that begins soon, or of Fires that won't come: who
 * has bought them may stand at a counter, and read that they are on their way.
 */
export const isCall = (message: InboxMessage): boolean => {
  const kind = kindOf(message)
  const isRejected = /[?&]rejected=/.test(message.metadata?.url ?? '')
  if (isRejected || PAID.includes(kind)) return isNews(message, PAID_MS)
  return isBookedForSoon(message) || (CALLS.includes(kind) && isNews(message, CALL_MS))
}

/**
 * Whether one tells a store's staff that an order is new, due or brought, or has no driver any more. What
 * came at night still waits in the morning.
 */
export const tellsDesk = (message: InboxMessage): boolean =>
  (kindOf(message) === 'pedido nuevo' ||
    ['driver_gone', 'delivery_check', 'order_due'].includes(message.metadata?.type ?? '')) &&
  isNews(message, CALL_MS)

/**
 * Whether it stays unread until somebody has done what it asks the staff for: who looks at an order and is
 * called away has accepted nothing. Of one that is due, there is nothing to press before its hour.
 */
export const waitsForDesk = (message: InboxMessage): boolean =>
  tellsDesk(message) &&
  message.metadata?.type !== 'order_due' &&
  Boolean(message.metadata?.invoice_number)

/** The same, also for a raffle's host: the draw comes, or the raffle is off, and either ends it. */
export const staysUntilDone = (message: InboxMessage): boolean =>
  waitsForDesk(message) || kindOf(message) === 'sorteo_en_espera'

/**
 * Whether a message offers a trip to its reader: a store's own couriers hear of its orders, too. Who
 * asked for the trip may have a request's message as well.
 */
export const isOffer = (message: InboxMessage, isDriver: boolean): boolean => {
  const kinds = ['delivery', ...(isDriver ? ['delivery_request', 'ride_request'] : [])]
  return kinds.includes(kindOf(message)) && isNews(message)
}

export const isUrgent = (message: InboxMessage): boolean =>
  isTripNews(message) || isOrderNews(message) || isCall(message) || tellsDesk(message)
