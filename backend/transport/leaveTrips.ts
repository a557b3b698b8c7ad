import { isForLater } from '@/transport/activeRide'
import { isDriver } from '@/transport/drivers'
import type { Backend } from '../server/backend.ts'
import { couriersOf } from '../server/stores.ts'
import type { StoredUser } from '../server/world.ts'
import { AN_HOUR, callsTo } from '../shell/inbox.ts'
import { tellOfTrip, whichOf } from './tellOfTrips.ts'
import { moveOn } from './trips.ts'

const UNFINISHED = 'por terminar'

/** Ends or settles the open trips of somebody who may no longer drive: other people count on them. */
export function leaveTrips(backend: Backend, driver: StoredUser, endedBy: StoredUser): void {
  if (isDriver(driver)) return
  const taken = backend.world.rides.filter(
    ({ driver_user_id, status }) =>
      driver_user_id === driver.id &&
      ['accepted', 'arrived_at_store', 'picked_up'].includes(status),
  )
  for (const ride of taken) {
    // The lobby still lists these trips to a store's own couriers.
    if (ride.store_id && couriersOf(backend.world, ride.store_id).includes(driver.id)) continue
    const isRide = ride.kind === 'ride'
    // Staff of the store may still bring its orders.
    const isTheirs = ride.store_id && backend.worksAt(driver, ride.store_id)
    if (ride.status === 'accepted' && !isTheirs && (!isRide || isForLater(ride))) {
      // The driver didn't cancel, and may be on the way: so they get the message, too.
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
        // For a ride, this replaces an unread "accepted"; for a delivery, an unread new address must stay.
        replaces: isRide ? ride.id : undefined,
      })
    // Passenger or goods may already be in the car, and the driver is paid only for a finished trip.
    tell(
      driver.id,
      `Aún tienes un ${isRide ? 'viaje' : 'delivery'} por terminar`,
      isRide
        ? 'Si ya llevas a tu pasajero, marca la llegada para cobrar. Si no, pídele que lo cancele.'
        : 'Márcalo como entregado para cobrar.',
    )
    // The two may already be on the road, which only the passenger can tell.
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
