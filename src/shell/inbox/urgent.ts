import { timeHere } from '@/core/dates/backendClock'
import type { InboxMessage } from '../records'

// Every page looks for these; what the inbox shows loads with it.

export const kindOf = ({ message_type, metadata }: InboxMessage): string =>
  message_type || metadata?.type || 'generic'

const HOUR = 3_600_000
const DAY = 24 * HOUR
const WEEK = 7 * DAY
/** Whoever stays away from a game's room so long loses their place. */
export const SEAT_MS = HOUR / 6

interface Kind {
  /** Which notice says it: `DeskNewsNotice` or `CallNotice`. Else that of the trip or order which it names. */
  by?: 'desk' | 'call'
  /** While nobody has read it, and in any case until its `scheduled_at`. */
  forMs: number
  /** A look doesn't make it read: who is called away then has done nothing of what it asks for. */
  untilDone?: true
  /** Its "Ver": what its reader has to know stands on no page. */
  leadsToInbox?: true
}

const DESK_TASK: Kind = { by: 'desk', forMs: WEEK, untilDone: true }
const TO_READ: Kind = { by: 'call', forMs: WEEK, leadsToInbox: true }

/**
 * What isn't only counted by the bell, by its `metadata.type` or `message_type`. Any other message about a
 * trip or an order is news for an hour: a phone that slept in a pocket hears late, while somebody waits.
 */
const KINDS: Partial<Record<string, Kind>> = {
  // Who has arrived, or has eaten, puts the phone away while their driver waits for the fare.
  trip_arrived: { forMs: WEEK },
  order_arrived: { forMs: WEEK },
  // Who looks only as they leave would wait at the door for nobody, until the ride is given up.
  trip_open: { forMs: 3 * HOUR },
  // Whoever may no longer drive finds the trip on no page, and is paid only once they have ended it.
  'por terminar': { forMs: WEEK, untilDone: true },
  // Who has closed the application meanwhile, as everybody does in Telegram, still has to fetch it.
  order_ready: { forMs: WEEK },
  // Who had read that it is ready, and fetches it after work.
  order_not_ready: { forMs: WEEK },
  // Who ordered at night would set out in the morning for what never comes.
  order_cancelled: { forMs: WEEK },

  // A store that is closed on Sundays still has to see to Saturday's.
  'pedido nuevo': DESK_TASK,
  driver_gone: DESK_TASK,
  delivery_check: DESK_TASK,
  // There is nothing to press before its hour.
  order_due: { by: 'desk', forMs: DAY },

  te_esperan: { by: 'call', forMs: SEAT_MS },
  // Who waits elsewhere for a game to begin would wait for nothing.
  apuesta_devuelta: { by: 'call', forMs: DAY },
  // Its buyer may have paid, and only the raffle's own page counts them: the bell does, too, and nothing else.
  solicitud_de_rifa: { forMs: WEEK, untilDone: true },
  // A raffle's draw waits for its host, a day from each decision on.
  sorteo_en_espera: { by: 'call', forMs: WEEK, untilDone: true },
  // Whoever gives a service may be at home or in a game, while its client is on the way. That one reads there
  // how to come: fasting, or ten minutes earlier.
  cita: { by: 'call', forMs: 0, leadsToInbox: true },
  cita_cancelada: { by: 'call', forMs: DAY },
  // Silence is taken for a yes.
  order_unaccepted: { by: 'call', forMs: DAY },
  reserva_cambiada: { by: 'call', forMs: DAY, leadsToInbox: true },
  // Nobody else can tell them.
  'viajeros sin cuenta': TO_READ,
  // Somebody has paid, or is to be paid, and many open the application on Sundays alone.
  'venta a un vecino': TO_READ,
  premio_de_rifa: TO_READ,
  solicitud_rechazada: TO_READ,
  rifa_cancelada: TO_READ,
  retiro_rechazado: TO_READ,
  // Somebody may just have got their account back from a thief, whom it would pay.
  retiro_en_espera: TO_READ,
  // Perhaps a thief's doing, and a dashboard counts no messages.
  'aviso a dueños': TO_READ,
  fires_rejected: { by: 'call', forMs: WEEK },
  'no pagar': { by: 'call', forMs: HOUR, leadsToInbox: true },
}

export const ruleOf = (message: InboxMessage): Kind =>
  KINDS[message.metadata?.type ?? ''] ?? KINDS[kindOf(message)] ?? { forMs: HOUR }

export const isNews = (message: InboxMessage): boolean => {
  const due = timeHere(message.metadata?.scheduled_at) || 0
  const until = Math.max(timeHere(message.created_at) + ruleOf(message).forMs, due)
  // One without a readable time counts too.
  return !message.is_read && !(Date.now() > until)
}

/** Whether it asks for a driver. */
export const isTransportRequest = (message: InboxMessage): boolean =>
  ['ride_request', 'delivery_request'].includes(kindOf(message))

/** Whether a message may tell what the other one of a trip did. */
export const isTripNews = (message: InboxMessage): boolean =>
  Boolean(message.metadata?.request_id) &&
  !isTransportRequest(message) &&
  // Its driver knows.
  kindOf(message) !== 'delivery_accepted' &&
  isNews(message)

/** Whether a message may tell that an order is ready, has come or was cancelled. */
export const isOrderNews = (message: InboxMessage): boolean =>
  Boolean(message.metadata?.store_slug && message.metadata.invoice_number) &&
  !ruleOf(message).by &&
  isNews(message)

/** Whether a message says by its title what can't wait. An hour that was booked can, unless it begins soon. */
export const isCall = (message: InboxMessage): boolean => {
  const ahead = Date.parse(message.metadata?.scheduled_at ?? '') - Date.parse(message.created_at)
  const isFarOff = kindOf(message) === 'cita' && !(ahead < 3 * HOUR)
  return ruleOf(message).by === 'call' && !isFarOff && isNews(message)
}

/** Whether it may wait until its reader has paid. They may be waiting there for the Fires that won't come. */
export const canWait = (message: InboxMessage): boolean =>
  ruleOf(message).forMs >= DAY && message.metadata?.type !== 'fires_rejected'

/** Whether one tells a store's staff of an order that waits for them. */
export const tellsDesk = (message: InboxMessage): boolean =>
  ruleOf(message).by === 'desk' && isNews(message)

/**
 * Whether a message offers a trip to its reader: a store's own couriers hear of its orders, too. Who
 * asked for the trip may have a request's message as well.
 */
export const isOffer = (message: InboxMessage, isDriver: boolean): boolean =>
  (kindOf(message) === 'delivery' || (isDriver && isTransportRequest(message))) && isNews(message)

export const isUrgent = (message: InboxMessage): boolean =>
  isTripNews(message) || isOrderNews(message) || isCall(message) || tellsDesk(message)
