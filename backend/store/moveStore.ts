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

/** A store's new place. Coordinates belong to the map link that they were read from: a new link drops them. */
export function placeWith(before: Store['location'], patch: Partial<Place> = {}) {
  // A removed link is removed under its older name, too.
  const older = patch.maps_url === undefined ? {} : { google_maps_url: undefined }
  const place = { ...before, ...older, ...patch }
  if (linkOf(place) === linkOf(before) || patch.lat != null) return place
  return { ...place, lat: null, lng: null, latitude: null, longitude: null }
}

/**
 * Tells customers and drivers who are about to go to a store that it has moved: they know the old
 * address, and don't look it up again.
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
  /** By user id, for how long the message is also shown above every page. */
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
