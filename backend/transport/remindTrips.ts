import { requesterOf } from '@/transport/riders'
import type { BackendCore, Family } from '../server/backend.ts'
import { changeOf, tellOfTrip, timeOf, whichOf } from './tellOfTrips.ts'

const MINUTE = 60_000
const HOUR = 60 * MINUTE

/** What was agreed on last night is forgotten before dawn, while somebody waits at the door. */
export function remindTrips(backend: BackendCore, now = Date.now()): void {
  for (const ride of backend.world.rides) {
    const start = Date.parse(ride.scheduled_at ?? '')
    if (ride.is_reminded || !(start > now && start <= now + HOUR)) continue
    ride.is_reminded = true
    // Fresh in everybody's mind.
    if (Date.parse(ride.created_at ?? '') > start - HOUR) continue
    const tell = (userId: string, title: string) =>
      tellOfTrip(backend, userId, ride, {
        title,
        content: `${whichOf(backend.world, ride)}${timeOf(ride)}`,
        metadata: changeOf(ride),
      })
    const isRide = ride.kind === 'ride'
    if (ride.status === 'accepted') {
      const what = isRide ? `llevar a ${requesterOf(ride) || 'tu pasajero'}` : 'tu entrega'
      tell(ride.driver_user_id!, `Falta menos de una hora para ${what}`)
      if (isRide) tell(ride.requester_user_id, 'Falta menos de una hora para tu viaje')
    } else if (ride.status === 'open' && isRide) {
      tell(ride.requester_user_id, 'Nadie ha tomado tu viaje, y falta menos de una hora')
    }
  }
}

export const tripReminders: Family = {
  routes(_, backend) {
    setInterval(() => remindTrips(backend), MINUTE).unref()
  },
}
