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

const isNews = ({ is_read, created_at }: InboxMessage): boolean =>
  // One without a readable time counts too.
  !is_read && !(Date.now() - Date.parse(created_at) > RECENT_MS)

/** That a driver is on the way, to a passenger who may be looking at anything else by then. */
export const tellsOfDriver = (message: InboxMessage): boolean =>
  kindOf(message).toLowerCase() === 'ride_accepted'

/** Whether a message may tell what the other one of a trip did; most of a known kind offer one. */
export const isTripNews = (message: InboxMessage): boolean =>
  Boolean(message.metadata?.request_id) &&
  (tellsOfDriver(message) || !(kindOf(message).toLowerCase() in KIND_LABELS)) &&
  isNews(message)

/** Whether a message may tell that an order is ready, has come or was cancelled. */
export const isOrderNews = (message: InboxMessage): boolean =>
  Boolean(message.metadata?.store_slug && message.metadata.invoice_number) && isNews(message)

export const callsToTable = (message: InboxMessage): boolean => kindOf(message) === 'te_esperan'

/**
 * Whether a message calls its reader to a game that waits for them, or to a purchase of Fires that was
 * rejected: they may stand at a counter, and read that the Fires are on their way.
 */
export const isCall = (message: InboxMessage): boolean =>
  (callsToTable(message) || /[?&]rejected=/.test(message.metadata?.url ?? '')) && isNews(message)

/** Whether a message tells a store's staff that an order has no driver any more: its meal gets cold. */
export const tellsOfDriverGone = (message: InboxMessage): boolean =>
  message.metadata?.type === 'driver_gone' && isNews(message)

export const isUrgent = (message: InboxMessage): boolean =>
  [isTripNews, isOrderNews, isCall, tellsOfDriverGone].some((isKind) => isKind(message))
