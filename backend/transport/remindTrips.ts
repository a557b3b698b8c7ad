import { formatFires } from '@/core/format'
import { requesterOf } from '@/transport/riders'
import type { Backend, Family } from '../server/backend.ts'
import { AN_HOUR, noteSettled } from '../shell/inbox.ts'
import { withdrawOffers } from './callDrivers.ts'
import { callOff, payDriver } from './fares.ts'
import type { StoredRide } from './state.ts'
import { tellOfEnd, tellOfTrip, timeOf, whichOf } from './tellOfTrips.ts'

const MINUTE = 60_000
const HOUR = 60 * MINUTE

/**
 * Ends forgotten rides. One that nobody took within two hours is cancelled and refunded; one that
 * nobody confirms within a day of its arrival is paid to the driver.
 */
function endForgotten(backend: Backend, ride: StoredRide, now: number): void {
  const { world } = backend
  const { kind, status, scheduled_at, created_at = '', driver_track } = ride
  if (kind !== 'ride') return
  if (status === 'open' && now > Date.parse(scheduled_at ?? created_at) + 2 * HOUR) {
    withdrawOffers(backend, ride.id)
    callOff(world, ride)
    noteSettled(backend, ride.id)
    tellOfTrip(backend, ride.requester_user_id, ride, {
      title: 'Nadie tomó tu viaje',
      content: `${whichOf(world, ride)} Te devolvimos ${formatFires(ride.fare_fires)}.${timeOf(ride)}`,
      sayFor: AN_HOUR,
    })
  } else if (
    status === 'delivered_pending' &&
    now > (driver_track?.came_at ?? Infinity) + 24 * HOUR
  ) {
    payDriver(world, ride)
    ride.status = 'completed'
    noteSettled(backend, ride.id)
    tellOfEnd(backend, ride)
  }
}

/** Reminds driver and passenger an hour before a scheduled ride, and ends forgotten ones. */
export function remindTrips(backend: Backend, now = Date.now()): void {
  for (const ride of backend.world.rides) {
    endForgotten(backend, ride, now)
    const start = Date.parse(ride.scheduled_at ?? '')
    if (ride.is_reminded || !(start > now && start <= now + HOUR)) continue
    ride.is_reminded = true
    // A ride that was ordered within the last hour needs no reminder.
    if (Date.parse(ride.created_at ?? '') > start - HOUR) continue
    const tell = (userId: string, title: string, sayFor?: number) =>
      tellOfTrip(backend, userId, ride, {
        title,
        content: `${whichOf(backend.world, ride)}${timeOf(ride)}`,
        sayFor,
      })
    const isRide = ride.kind === 'ride'
    if (ride.status === 'accepted') {
      const what = isRide ? `llevar a ${requesterOf(ride) || 'tu pasajero'}` : 'tu entrega'
      tell(ride.driver_user_id!, `Falta menos de una hora para ${what}`)
      if (isRide) tell(ride.requester_user_id, 'Falta menos de una hora para tu viaje', AN_HOUR)
    } else if (ride.status === 'open' && isRide) {
      tell(ride.requester_user_id, 'Nadie ha tomado tu viaje', AN_HOUR)
    }
  }
}

export const tripReminders: Family = {
  routes(_, backend) {
    setInterval(() => remindTrips(backend), MINUTE).unref()
  },
}
