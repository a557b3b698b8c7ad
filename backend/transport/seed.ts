/*
 * Builds the trips, the unpaid invoice and the saved place that the transport state begins with.
 * `transportState` makes passengers' trips with `ride` and the store's with `delivery`, which
 * takes the result of `ride` and overrides what differs. The status passed in decides the
 * dependent fields, such as driver, held Fires and photos, so that they agree with it. Times are
 * counted back from the moment of the call.
 */
import type { TransportStatus } from '@/transport/records'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'
import { seededExpiry } from '../wallet/bills.ts'
import { USUAL_COMMISSION } from './fareRules.ts'
import { locate } from './places.ts'
import { roadLine } from './roads.ts'
import { fareFields, type StoredRide, toLatLon, type TransportState } from './state.ts'

const FIRES_PER_USD = 100

/**
 * Looks up the label first and the address second. The `!` demands that `locate` knows one of
 * them: without coordinates, `roadLine` would throw as soon as a trip used the place.
 */
const place = (label: string, address: string) => ({
  label,
  address,
  coords: locate(label) ?? locate(address)!,
})
type Place = ReturnType<typeof place>

/**
 * These places are functions so that each trip gets its own object, and a change to one trip's
 * location can't reach another.
 */
const altamira = () => place('Plaza Altamira', 'Av. Francisco de Miranda, Caracas')
const elRecreo = () => place('Centro Comercial El Recreo', 'Sabana Grande, Caracas')
const lasMercedes = () => place('Calle Madrid', 'Las Mercedes, Caracas')
const palosGrandes = () => place('Residencias El Ávila', 'Los Palos Grandes, Caracas')

/**
 * Every trip that isn't open gets the same driver. The fare counts as held until the trip is
 * completed, then as 0: a fare of 180 is held in full while `accepted`.
 */
function ride(
  id: string,
  status: TransportStatus,
  requester: PersonName,
  [from, to]: [Place, Place],
  fare: number,
  minutesAgo: number,
): StoredRide {
  const isTaken = status !== 'open'
  const geometry = roadLine(from.coords, to.coords, 0.15)
  // Coordinates on the line are longitude first, then latitude. Index 1 is the first bend, 0.3 of
  // the way along, and a taken trip shows its driver there.
  const [lon, lat] = geometry.coordinates[1] as [number, number]
  return {
    id,
    kind: 'ride',
    status,
    requester_user_id: PEOPLE[requester].id,
    requester_username: requester,
    requester_display_name: PEOPLE[requester].name,
    driver_user_id: isTaken ? PEOPLE.carlos.id : null,
    from_location: from,
    to_location: to,
    route_snapshot: {
      geometry,
      from: toLatLon(from.coords),
      to: toLatLon(to.coords),
      driver: isTaken ? { lat, lon } : null,
    },
    ...fareFields(fare, FIRES_PER_USD, USUAL_COMMISSION),
    held_fires: status === 'completed' ? 0 : fare,
    created_at: new Date(Date.now() - minutesAgo * 60_000).toISOString(),
  }
}

function delivery(
  id: string,
  status: TransportStatus,
  to: Place,
  fare: number,
  minutesAgo: number,
) {
  const from = place(STORES.espiga.name, 'Av. Francisco de Miranda, Chacao, Caracas')
  // The photos follow the steps: none up to `arrived_at_store`, the pickup photo from `picked_up`,
  // and both after the delivery.
  const isDelivered = status === 'delivered_pending' || status === 'completed'
  return {
    ...ride(id, status, 'luis', [from, to], fare, minutesAgo),
    kind: 'delivery',
    store_id: STORES.espiga.id,
    store_name: STORES.espiga.name,
    order_items: [{ product_name: 'Pan de jamón', quantity: 2 }],
    pickup_photo_url: isDelivered || status === 'picked_up' ? '/uploads/panjamon.webp' : null,
    delivery_photo_url: isDelivered ? '/uploads/panjamon.webp' : null,
  } satisfies StoredRide
}

/**
 * Keep `rides` newest first, as readers of the list expect: the minutes rise from 4 to 180. The
 * invoice must name an existing trip and match its fare, here `ride-maria` with 180. Only
 * `delivery-delivered` has an `order_id`; for the other deliveries `orderOn` finds no order.
 */
export const transportState = (): TransportState => ({
  rides: [
    ride('ride-valeria', 'open', 'valeria', [altamira(), elRecreo()], 350, 4),
    ride('ride-patricia', 'accepted', 'patricia', [altamira(), lasMercedes()], 180, 8),
    delivery('delivery-espiga', 'open', palosGrandes(), 180, 11),
    delivery('delivery-accepted', 'accepted', elRecreo(), 290, 15),
    delivery('delivery-at-store', 'arrived_at_store', lasMercedes(), 240, 20),
    delivery('delivery-picked-up', 'picked_up', altamira(), 190, 26),
    {
      ...delivery(
        'delivery-delivered',
        'delivered_pending',
        place('Edificio Mónaco', 'Calle Sucre, Chacao'),
        220,
        34,
      ),
      order_id: 'espiga-order-delivered',
    },
    // This ride's invoice isn't paid yet.
    ride('ride-maria', 'completed', 'maria', [altamira(), elRecreo()], 180, 40),
    delivery('delivery-completed', 'completed', palosGrandes(), 180, 180),
  ],
  rideBills: [
    {
      id: 'viaje-carlos',
      request_id: 'ride-maria',
      total_fires: 180,
      expires_at: seededExpiry(),
      payer_id: null,
    },
  ],
  savedLocations: [
    { id: 'maria-casa', user_id: PEOPLE.maria.id, name: 'Casa', location: palosGrandes() },
  ],
})
