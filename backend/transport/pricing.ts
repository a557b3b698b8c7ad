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
import { deliveryFeeFor, pointOfStore, quoteDelivery } from '../store/delivery.ts'
import { accountOf } from '../store/storeMoney.ts'
import { ratesFor } from '../wallet/rates.ts'
import { locate } from './places.ts'
import { roadKm, roadLine, secondsFor } from './roads.ts'

const RIDE_BASE_USD = 1
const RIDE_USD_PER_KM = 0.25
const COMMISSION = 0.1

const WAYS = [
  { detour: 1, bend: 0.15 },
  { detour: 1.12, bend: -0.25 },
  { detour: 1.25, bend: 0.35 },
]

/** A fare, and how the platform and the driver share it. */
export function sharesOf(gross_fare_fires: number, fires_per_usdt: number) {
  const platform_commission_fires = cents(gross_fare_fires * COMMISSION)
  const driver_payout_fires = cents(gross_fare_fires - platform_commission_fires)
  return {
    gross_fare_fires,
    platform_commission_fires,
    driver_payout_fires,
    fires_per_usdt,
    gross_fare_usdt: cents(gross_fare_fires / fires_per_usdt),
    driver_payout_usdt: cents(driver_payout_fires / fires_per_usdt),
  }
}

const rideFareFor = (km: number) => cents(RIDE_BASE_USD + km * RIDE_USD_PER_KM)

const pointOf = (place: TransportLocation | undefined, end: string) =>
  locationCoords(place) ??
  locate(place?.address ?? place?.label ?? '') ??
  refuse(400, `No encontramos el ${end}. Elige una sugerencia o márcalo en el mapa.`)

function endsOf(world: World, asked: TransportQuoteRequest): Record<'from' | 'to', LatLng> {
  const { kind, from_location, to_location, store_id } = asked
  if (kind !== 'delivery') {
    return { from: pointOf(from_location, 'origen'), to: pointOf(to_location, 'destino') }
  }
  const store = storeIn(world, store_id ?? '')
  const from = locationCoords(from_location) ?? pointOfStore(store)
  const to = locationCoords(to_location)
  const address = to_location?.address ?? ''
  if (!address && !to) return refuse(400, 'Falta el destino')
  return { from, to: quoteDelivery(store, address, { from, to }).coords }
}

/** The one rule by which a trip is priced, when it is quoted and when it is ordered. */
export function priceTrip(world: World, asked: TransportQuoteRequest) {
  const { from, to } = endsOf(world, asked)
  const isDelivery = asked.kind === 'delivery'
  const { fires } = ratesFor(world)
  const ways = WAYS.slice(0, Math.max(1, toNumber(asked.max_alternatives)))
  const routes = ways.map(({ detour, bend }) => {
    const distance_km = roadKm(from, to, detour)
    const dollars = (isDelivery ? deliveryFeeFor : rideFareFor)(distance_km)
    return {
      distance_km,
      duration_seconds: secondsFor(distance_km),
      ...sharesOf(cents(dollars * fires), fires),
      geometry: roadLine(from, to, bend),
    }
  })
  const { geometry, ...chosen } =
    routes[toNumber(asked.route_index)] ?? refuse(400, 'Esa ruta no existe')
  const quote = {
    ...chosen,
    routes,
    fare_fires: chosen.gross_fare_fires,
    fare_usdt: chosen.gross_fare_usdt,
    from: { coords: from },
    to: { coords: to },
  } satisfies TransportQuote
  return { quote, geometry }
}

export function quoteFor(world: World, asked: TransportQuoteRequest): TransportQuote {
  const { quote } = priceTrip(world, asked)
  if (asked.kind !== 'delivery') return quote
  return { ...quote, store_fires_balance: accountOf(world, asked.store_id!).balance }
}
