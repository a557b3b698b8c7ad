/*
 * Prices a trip for quotes and orders alike. A ride and a delivery are first brought to the same
 * form, with two points, commission terms and a function from distance to dollars. From that form
 * come up to three routes, each with its length, time, fare and shares, and the chosen one becomes
 * the quote. Requests that can't be priced end in a refusal on the way.
 */
import { toNumber } from '@/core/numbers'
import { locationCoords } from '@/transport/locations'
import type {
  LatLng,
  TransportLocation,
  TransportQuote,
  TransportQuoteRequest,
} from '@/transport/records'
import { cents } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { storeIn } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import {
  deliveryCostFor,
  isDeliveredFree,
  placeOfAddress,
  pointOfStore,
} from '../store/delivery.ts'
import { accountOf } from '../store/storeMoney.ts'
import { ratesFor } from '../wallet/rates.ts'
import {
  type CommissionTerms,
  ratesOf,
  rideFareFor,
  sharesOf,
  USUAL_COMMISSION,
} from './fareRules.ts'
import { locate } from './places.ts'
import { isInVenezuela, roadKm, roadLine, secondsFor } from './roads.ts'

/**
 * `detour` goes into the distance, and so into time and fare; `bend` only shapes the drawn line.
 * `route_index` counts in this order.
 */
const WAYS = [
  { detour: 1, bend: 0.15 },
  { detour: 1.12, bend: -0.25 },
  { detour: 1.25, bend: 0.35 },
]

/**
 * Coordinates win over the written address, and the label is read only if there is no address.
 */
const pointOf = (place: TransportLocation | undefined, end: string) =>
  locationCoords(place) ??
  locate(place?.address ?? place?.label ?? '') ??
  refuse(400, `No encontramos el ${end}. Elige una sugerencia o márcalo en el mapa.`)

interface Trip {
  from: LatLng
  to: LatLng
  terms: CommissionTerms
  /** In dollars. */
  fareFor: (km: number) => number
  /** For a large order, the store pays the delivery and the buyer nothing. */
  isFree?: boolean
}

function rideOf(world: World, { from_location, to_location, vehicle_type }: TransportQuoteRequest) {
  const rates = ratesOf(world.transportPricing, vehicle_type)
  const from = pointOf(from_location, 'origen')
  const to = pointOf(to_location, 'destino')
  // A passenger ordered for from abroad: the payer's own position can't be the start.
  if (isInVenezuela(from) !== isInVenezuela(to)) {
    refuse(400, 'El origen y el destino están en países distintos. Escribe dónde empieza el viaje.')
  }
  // The rates also serve as commission terms, so a vehicle's own commission applies to its rides.
  return {
    from,
    to,
    terms: rates,
    fareFor: (km) => rideFareFor(rates, km, secondsFor(km)),
  } satisfies Trip
}

function deliveryOf(world: World, asked: TransportQuoteRequest, agreed?: number): Trip {
  const { from_location, to_location, store_id, subtotal_usdt } = asked
  const store = storeIn(world, store_id ?? '')
  const from = locationCoords(from_location) ?? pointOfStore(store)
  const address = to_location?.address ?? ''
  const known = locationCoords(to_location)
  if (!address && !known) return refuse(400, 'Falta el destino')
  return {
    from,
    to: known ?? placeOfAddress(address, from),
    terms: USUAL_COMMISSION,
    // An agreed price holds for any distance, even if it is 0, so all routes then cost the same.
    fareFor: (km) => agreed ?? deliveryCostFor(world, store, address, km),
    isFree: isDeliveredFree(world, store, toNumber(subtotal_usdt)),
  }
}

/**
 * The price of a trip, for a quote as for an order. If an order already includes its delivery, the
 * price `agreed` then holds, in dollars.
 */
export function priceTrip(world: World, asked: TransportQuoteRequest, agreed?: number) {
  const { from, to, terms, fareFor, isFree }: Trip =
    asked.kind === 'delivery' ? deliveryOf(world, asked, agreed) : rideOf(world, asked)
  const { fires } = ratesFor(world)
  // At least one way is kept, even for 0; asking for 5 gives all three.
  const ways = WAYS.slice(0, Math.max(1, toNumber(asked.max_alternatives)))
  // With 10 Fires to the dollar, a fare of 4 dollars is 40 Fires; at the usual 10%, 4 go to the
  // platform and 36 to the driver.
  const routes = ways.map(({ detour, bend }) => {
    const distance_km = roadKm(from, to, detour)
    return {
      distance_km,
      duration_seconds: secondsFor(distance_km),
      ...sharesOf(cents(fareFor(distance_km) * fires), fires, terms),
      geometry: roadLine(from, to, bend),
    }
  })
  // The index counts only the routes made above: index 1 is refused if just one was asked for.
  const { geometry, ...chosen } =
    routes[toNumber(asked.route_index)] ?? refuse(400, 'Esa ruta no existe')
  // A free delivery costs the buyer 0 dollars, but `fare_fires` keeps the full fare, which the
  // store pays.
  const quote = {
    ...chosen,
    routes,
    fare_fires: chosen.gross_fare_fires,
    fare_usdt: isFree ? 0 : chosen.gross_fare_usdt,
    from: { coords: from },
    to: { coords: to },
  } satisfies TransportQuote
  return { quote, geometry, terms }
}

export function quoteFor(world: World, asked: TransportQuoteRequest): TransportQuote {
  const { quote } = priceTrip(world, asked)
  if (asked.kind !== 'delivery') return quote
  return { ...quote, store_fires_balance: accountOf(world, asked.store_id!).balance }
}
