import { timeHere } from '@/core/dates/backendClock'
import type { InboxMessage } from '../records'

export const kindOf = ({ message_type, metadata }: InboxMessage): string =>
  message_type || metadata?.type || 'generic'

/** Whether a message asks for a driver. */
export const isTransportRequest = (message: InboxMessage): boolean =>
  ['ride_request', 'delivery_request'].includes(kindOf(message))

const AN_HOUR = 3_600_000

/** Until when a message is urgent, in ms, and shows over any page; 0 if it isn't. */
export function saidUntil(message: InboxMessage): number {
  const { is_read, created_at, metadata } = message
  if (is_read) return 0
  if (metadata?.say_until !== undefined) return timeHere(metadata.say_until) || 0
  // An older back end names no time: what it says of a ride is urgent for an hour.
  const isOfTrip = Boolean(metadata?.request_id) && !isTransportRequest(message)
  return isOfTrip ? timeHere(created_at) + AN_HOUR : 0
}

/** Whether a message also shows over an open dialog: a driver is at the door, or a game begins. */
export const isCall = ({ message_type, metadata }: InboxMessage): boolean =>
  [message_type, metadata?.type].includes('te_esperan')
