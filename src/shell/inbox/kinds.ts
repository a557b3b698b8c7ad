import { timeHere } from '@/core/dates/backendClock'
import type { InboxMessage } from '../records'

export const kindOf = ({ message_type, metadata }: InboxMessage): string =>
  message_type || metadata?.type || 'generic'

/** Whether it asks for a driver. */
export const isTransportRequest = (message: InboxMessage): boolean =>
  ['ride_request', 'delivery_request'].includes(kindOf(message))

const AN_HOUR = 3_600_000

/** Until when somebody waits for its reader, in ms: it is said over any page so long. 0 for all others. */
export function saidUntil(message: InboxMessage): number {
  const { is_read, created_at, metadata } = message
  if (is_read) return 0
  if (metadata?.say_until !== undefined) return timeHere(metadata.say_until) || 0
  // An older back end names no time. What it tells of a trip can't wait, either.
  const isOfTrip = Boolean(metadata?.request_id) && !isTransportRequest(message)
  return isOfTrip ? timeHere(created_at) + AN_HOUR : 0
}

/** A driver stands at the door, or a game begins: it is also said to whoever has a dialog open. */
export const isCall = ({ message_type, metadata }: InboxMessage): boolean =>
  [message_type, metadata?.type].includes('te_esperan')
