import { timeHere } from '@/core/dates/backendClock'
import type { InboxMessage } from '../records'

export const kindOf = ({ message_type, metadata }: InboxMessage): string =>
  message_type || metadata?.type || 'generic'

/** Whether it asks for a driver. */
export const isTransportRequest = (message: InboxMessage): boolean =>
  ['ride_request', 'delivery_request'].includes(kindOf(message))

const AN_HOUR = 3_600_000

/** Whether somebody waits for its reader right now: it is said over any page then. */
export function isSaidAt(now: number, message: InboxMessage): boolean {
  const { is_read, created_at, metadata } = message
  if (is_read) return false
  if (metadata?.say_until !== undefined) return timeHere(metadata.say_until) > now
  // An older back end names no time. What it tells of a trip can't wait, either.
  const isOfTrip = Boolean(metadata?.request_id) && !isTransportRequest(message)
  return isOfTrip && timeHere(created_at) + AN_HOUR > now
}

/** A driver stands at the door, or a game begins: it is also said to whoever has a dialog open. */
export const isCall = ({ message_type, metadata }: InboxMessage): boolean =>
  [message_type, metadata?.type].includes('te_esperan')
