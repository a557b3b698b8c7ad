import { timeHere } from '@/core/dates/backendClock'
import type { TransportRequest } from './records'
import { isOver } from './statuses'

const SOON_MS = 3_600_000

type Scheduled = Pick<TransportRequest, 'scheduled_at'>

const departureOf = ({ scheduled_at }: Scheduled) => timeHere(scheduled_at) || 0

export const isScheduledAhead = (request: Scheduled, now = Date.now()): boolean =>
  departureOf(request) > now + 60_000

/**
 * Whether a ride is over an hour away. Until then it blocks no other ride, and nobody's position is shared.
 */
export const isForLater = (request: TransportRequest, now = Date.now()): boolean =>
  request.status !== 'delivered_pending' && departureOf(request) > now + SOON_MS

/**
 * The rides that a person has asked for and that aren't over, by time. One whose arrival waits
 * to be confirmed comes first, then one for now.
 */
export function ongoingRidesOf(
  requests: TransportRequest[] | undefined,
  userId: string | undefined,
): TransportRequest[] {
  const own = (requests ?? []).filter(
    ({ kind, requester_user_id, status }) =>
      kind === 'ride' && requester_user_id === userId && !isOver(status),
  )
  const turnOf = (ride: TransportRequest) =>
    ride.status === 'delivered_pending' ? -1 : departureOf(ride)
  return own.toSorted((a, b) => turnOf(a) - turnOf(b))
}

/** The next ride or delivery that somebody waits for, or carries out. */
export const tripAheadOf = (
  requests: TransportRequest[] | undefined,
  userId: string | undefined,
): TransportRequest | undefined =>
  (requests ?? [])
    .filter(
      ({ requester_user_id, driver_user_id, status }) =>
        userId && !isOver(status) && [requester_user_id, driver_user_id].includes(userId),
    )
    .toSorted((a, b) => departureOf(a) - departureOf(b))[0]

export const activeRideOf = (
  requests: TransportRequest[] | undefined,
  userId: string | undefined,
): TransportRequest | null => ongoingRidesOf(requests, userId)[0] ?? null
