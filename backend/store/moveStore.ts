import { paths } from '@/core/links/paths'
import { hasEnded, isCancelled } from '@/store/orders/orderStatus'
import type { Store } from '@/store/records'
import type { Backend } from '../server/backend.ts'
import type { StoredStore, StoredUser } from '../server/world.ts'
import { AN_HOUR, deliver, ifSoon, noteSettled } from '../shell/inbox.ts'
import { hoursAhead } from '../storefront/bookings.ts'
import { fetchAtNewPlace } from '../transport/trips.ts'
import { dueAt } from './storedOrder.ts'

type Place = NonNullable<Store['location']>

const linkOf = (place: Store['location']) => place?.maps_url || place?.google_maps_url || ''
const addressOf = (place: Store['location']) => place?.address?.trim() || linkOf(place)

/** Coordinates were read from a map link. A short one has none, and those of the last one lead elsewhere. */
export function placeWith(before: Store['location'], patch: Partial<Place> = {}) {
  // A link that was taken out would come back from under its older name.
  const older = patch.maps_url === undefined ? {} : { google_maps_url: undefined }
  const place = { ...before, ...older, ...patch }
  if (linkOf(place) === linkOf(before) || patch.lat != null) return place
  return { ...place, lat: null, lng: null, latitude: null, longitude: null }
}

/**
 * Nobody looks up the address of a store that they know: who fetches an order there, has an hour or is on
 * the way for a delivery would stand before a closed door.
 */
export function tellOfMove(
  backend: Backend,
  store: StoredStore,
  before: Store['location'],
  by: StoredUser,
): void {
  const address = addressOf(store.location)
  const isMoved = address !== addressOf(before) || linkOf(store.location) !== linkOf(before)
  const drivers = isMoved ? fetchAtNewPlace(backend, store) : []
  if (!address || !addressOf(before) || address === addressOf(before)) return
  /** Each with how long it is said to them. */
  const readers = new Map<string, number | undefined>(drivers.map((id) => [id, AN_HOUR]))
  for (const order of backend.world.orders) {
    const { store_id, type, status, customer_id } = order
    if (!customer_id || store_id !== store.id || type === 'delivery') continue
    const hour = hoursAhead(backend.world, order)[0]?.start_at
    if (hour ? isCancelled(status) : hasEnded(status)) continue
    readers.set(customer_id, readers.get(customer_id) ?? ifSoon(hour ?? dueAt(order)))
  }
  readers.delete(by.id)
  const waiting = `place:${store.id}`
  noteSettled(backend, waiting)
  for (const [userId, sayFor] of readers) {
    deliver(backend, userId, {
      title: `${store.name} cambió de dirección`,
      content: `${drivers.includes(userId) ? 'Recoge tu delivery' : 'Ahora está'} en: ${address}`,
      category: 'commerce',
      message_type: 'reserva_cambiada',
      metadata: { url: paths.store(store.slug) },
      waiting,
      sayFor,
    })
  }
}
