import { isForLater } from '@/transport/activeRide'
import { isDriver } from '@/transport/drivers'
import type { Backend } from '../server/backend.ts'
import { couriersOf } from '../server/stores.ts'
import type { StoredUser } from '../server/world.ts'
import { AN_HOUR, callsTo } from '../shell/inbox.ts'
import { tellOfTrip, whichOf } from './tellOfTrips.ts'
import { moveOn } from './trips.ts'

const UNFINISHED = 'por terminar'

/**
 * Whoever may no longer drive, for the platform or for their store, finds no way to the trips that they
 * took, while others count on them.
 */
export function leaveTrips(backend: Backend, driver: StoredUser, endedBy: StoredUser): void {
  if (isDriver(driver)) return
  const taken = backend.world.rides.filter(
    ({ driver_user_id, status }) =>
      driver_user_id === driver.id &&
      ['accepted', 'arrived_at_store', 'picked_up'].includes(status),
  )
  for (const ride of taken) {
    // The lobby lists them to a store's own couriers.
    if (ride.store_id && couriersOf(backend.world, ride.store_id).includes(driver.id)) continue
    const isRide = ride.kind === 'ride'
    // A store's other people may bring its orders, too.
    const isTheirs = ride.store_id && backend.worksAt(driver, ride.store_id)
    if (ride.status === 'accepted' && !isTheirs && (!isRide || isForLater(ride))) {
      // Its driver didn't call it off, may be on the way there, and has to hear of it.
      moveOn(backend, ride, 'cancelled', endedBy)
      continue
    }
    const calls = callsTo(backend.world, ride.id, driver.id)
    if (calls.some(({ message_type }) => message_type === UNFINISHED)) continue
    const tell = (userId: string, title: string, advice: string, sayFor?: number) =>
      tellOfTrip(backend, userId, ride, {
        title,
        content: `${whichOf(backend.world, ride)} ${advice}`,
        ...(userId === driver.id && { message_type: UNFINISHED }),
        sayFor,
        // The driver's yes may stand there, unread. A delivery's new address still counts.
        replaces: isRide ? ride.id : undefined,
      })
    // Passenger or goods may be in the car, and only a trip that is brought to its end is paid.
    tell(
      driver.id,
      `Aún tienes un ${isRide ? 'viaje' : 'delivery'} por terminar`,
      isRide
        ? 'Si ya llevas a tu pasajero, marca la llegada para cobrar. Si no, pídele que lo cancele.'
        : 'Márcalo como entregado para cobrar.',
    )
    // The two may be on the road together, which only the passenger knows.
    if (isRide) {
      tell(
        ride.requester_user_id,
        'Tu transportista ya no conduce en TarvoQOR',
        'Si no llega, cancela el viaje y pide otro: te devolvemos tus Fuegos.',
        AN_HOUR,
      )
    }
  }
}
