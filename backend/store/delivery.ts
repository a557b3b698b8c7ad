import type { DeliveryPricing } from '@/admin/priceRecords'
import { positive } from '@/core/numbers'
import { extractCoordsFromText } from '@/core/places/typedPlace'
import { sameId, type WireId } from '@/core/wire'
import type { DeliveryQuote } from '@/store/orders/cartRecords'
import { hasEnded } from '@/store/orders/orderStatus'
import { haversineKm, validPoint } from '@/transport/points'
import type { LatLng } from '@/transport/records'
import { cents } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { DAY_MS } from '../server/storeDays.ts'
import type { StoredStore, World } from '../server/world.ts'
import { deliveryCostOf, isBrought } from '../transport/callDrivers.ts'
import { locate, locateCity } from '../transport/places.ts'
import { pointAtRoadKm, roadKm, secondsFor } from '../transport/roads.ts'
import { deliveryOf } from '../transport/state.ts'
import { ratesFor } from '../wallet/rates.ts'
import { takenWith } from './corrections.ts'
import { isActive } from './onSale.ts'
import { dueAt, type StoredOrder } from './storedOrder.ts'
import { accountOf } from './storeMoney.ts'

/** A store's delivery prices until an administrator changes them. */
const USUAL_PRICING: DeliveryPricing = {
  enabled: true,
  mode: 'per_km',
  flat_fee_usdt: 2,
  base_fee_usdt: 1.5,
  per_km_usdt: 0.35,
  max_fee_usdt: null,
  free_delivery_from_usdt: null,
  fallback_fee_usdt: 0,
  max_delivery_distance_km: null,
  bands: [{ max_km: 3, fee_usdt: 1 }],
}

/** The price that a store has set in its dashboard: one for all deliveries, or one for each kilometre. */
function ownPricingOf(world: World, storeId: WireId): Partial<DeliveryPricing> {
  const { customTotalFare, customKmRate } = world.deliverySettings[String(storeId)] ?? {}
  const [total, perKm] = [positive(customTotalFare), positive(customKmRate)]
  if (total) return { mode: 'flat', flat_fee_usdt: total }
  if (!perKm) return {}
  return { mode: 'per_km', base_fee_usdt: 0, per_km_usdt: perKm / ratesFor(world).fires }
}

/** The platform's limits, and the price that was saved last: by the store or in the console. */
export const deliveryPricingOf = (world: World, storeId: WireId): DeliveryPricing => ({
  ...(world.deliveryPricing[String(storeId)] ?? USUAL_PRICING),
  ...ownPricingOf(world, storeId),
})

export function setDeliveryPricing(world: World, storeId: WireId, next: DeliveryPricing): void {
  const id = String(storeId)
  const own = Object.entries(ownPricingOf(world, id)) as [keyof DeliveryPricing, unknown][]
  // A store's own price stays when the console changes a limit, and goes when the console changes
  // the price.
  if (own.some(([name, value]) => next[name] !== value)) {
    delete world.deliverySettings[id]
    world.deliveryPricing[id] = next
    return
  }
  // The platform's price is kept below the store's own, and counts again when the store removes that.
  const before = world.deliveryPricing[id] ?? USUAL_PRICING
  const covered = Object.fromEntries(own.map(([name]) => [name, before[name]]))
  world.deliveryPricing[id] = { ...next, ...covered }
}

/** A driver can't fetch anything from a store without an address. */
function saysWhereItIs({ location, address }: StoredStore): boolean {
  const { maps_url, google_maps_url } = location ?? {}
  const texts = [location?.address, maps_url, google_maps_url, address]
  return validPoint(location) !== null || texts.some((text) => text?.trim())
}

/** Whether a store delivers, as long as its wallet can pay for it. */
export const isSetUp = (world: World, store: StoredStore) =>
  store.can_do_delivery && saysWhereItIs(store) && deliveryPricingOf(world, store.id).enabled

/**
 * After so many days, an open order no longer waits for a driver: its store never answered it, or
 * brought it without one.
 */
const WAITING_DAYS = 2

const isStillAwaited = (order: StoredOrder): boolean =>
  Date.parse(dueAt(order) ?? order.created_at) > Date.now() - WAITING_DAYS * DAY_MS

/** What a store will pay drivers for its open deliveries that have none yet, in dollars. */
const promisedBy = (world: World, storeId: WireId): number =>
  world.orders
    .filter(
      (order) =>
        sameId(order.store_id, storeId) &&
        isBrought(world, order) &&
        !hasEnded(order.status) &&
        isStillAwaited(order),
    )
    // Once a driver is called, the fare has left the wallet.
    .filter((order) => !deliveryOf(world, order.id) && !takenWith(world, order))
    .reduce((sum, order) => sum + (deliveryCostOf(order) ?? 0), 0)

/** The Fires that must stay in a store's wallet for its open deliveries. */
export const owedToDrivers = (world: World, storeId: WireId): number =>
  cents(promisedBy(world, storeId) * ratesFor(world).fires)

/** A store that sells only appointments sends its own staff to its clients. */
function needsNoDriver({ products }: StoredStore): boolean {
  const sold = products.filter(isActive)
  return sold.length > 0 && sold.every(({ has_calendar }) => has_calendar)
}

/** A store pays its drivers out of its wallet. */
const canPay = (world: World, store: StoredStore, cost: number): boolean =>
  needsNoDriver(store) ||
  cents((cost + promisedBy(world, store.id)) * ratesFor(world).fires) <=
    accountOf(world, store.id).balance

/** Whether the market and the cart say that a store delivers: it can at least pay for one kilometre. */
export function offersDelivery(world: World, store: StoredStore): boolean {
  if (!isSetUp(world, store)) return false
  const fee = feeFor(deliveryPricingOf(world, store.id), 1)
  return fee === null || canPay(world, store, fee)
}

/** Refuses a delivery for which the store can't pay a driver. */
export function checkDriverIsPaid(world: World, store: StoredStore, cost: number): void {
  if (!canPay(world, store, cost)) {
    refuse(400, 'Delivery no disponible: saldo insuficiente en tienda')
  }
}

const CHACAO = { lat: 10.4959, lng: -66.8533 }
const CITY_KM = 30

/**
 * Where a store is. Its address is looked up in its own city, as other cities have streets of the
 * same name.
 */
export function pointOfStore({ location }: StoredStore): LatLng {
  const address = location?.address ?? ''
  const place = locate(address)
  const city = locate(location?.city ?? '') ?? locateCity(address)
  const isInCity = !city || (haversineKm(city, place) ?? Infinity) < CITY_KM
  return validPoint(location) ?? (isInCity ? place : city) ?? CHACAO
}

/** Without a map, an address lies on this side as far away as its text is long. */
const standInFor = (address: string, from: LatLng) =>
  pointAtRoadKm(from, 1 + (address.length % 12) * 0.8)

export const placeOfAddress = (address: string, from: LatLng): LatLng =>
  extractCoordsFromText(address) ?? standInFor(address.trim(), from)

const TOO_FAR = 'La tienda no llega hasta esa dirección'
/**
 * No two places in the country are farther apart. A buyer abroad may press "GPS" for a delivery to
 * family at home.
 */
const COUNTRY_KM = 2000

const bandFee = ({ bands, fallback_fee_usdt }: DeliveryPricing, km: number): number | null =>
  bands.toSorted((a, b) => a.max_km - b.max_km).find(({ max_km }) => km <= max_km)?.fee_usdt ??
  // A store without a fee for places beyond its bands doesn't deliver there.
  positive(fallback_fee_usdt)

type Fee = (pricing: DeliveryPricing, km: number) => number | null

const FEES: Record<DeliveryPricing['mode'], Fee> = {
  flat: ({ flat_fee_usdt }) => flat_fee_usdt,
  per_km: ({ base_fee_usdt, per_km_usdt }, km) => base_fee_usdt + km * per_km_usdt,
  bands: bandFee,
}

function feeFor(pricing: DeliveryPricing, km: number): number | null {
  const fee = FEES[pricing.mode](pricing, km)
  return fee === null ? null : cents(Math.min(fee, pricing.max_fee_usdt ?? Infinity))
}

/** What a delivery costs, whether the buyer or the store pays it. */
export function deliveryCostFor(
  world: World,
  store: StoredStore,
  address: string,
  km: number,
): number {
  const pricing = deliveryPricingOf(world, store.id)
  // The price is told while the store's wallet is empty, too: its owner tries out prices before
  // buying Fires.
  if (!isSetUp(world, store)) {
    return refuse(400, 'La tienda no hace delivery por ahora')
  }
  if (/lejos|isla/i.test(address) || km > (pricing.max_delivery_distance_km ?? COUNTRY_KM)) {
    return refuse(400, TOO_FAR)
  }
  return feeFor(pricing, km) ?? refuse(400, TOO_FAR)
}

export const isDeliveredFree = (world: World, { id }: StoredStore, subtotal: number): boolean =>
  subtotal >= (deliveryPricingOf(world, id).free_delivery_from_usdt ?? Infinity)

/**
 * The price of a delivery to an address, for the shop, the till and the console alike. A map `link`
 * sent with the address is more exact, and counts instead: drivers follow it.
 */
export function quoteDelivery(
  world: World,
  store: StoredStore,
  address: string,
  subtotal: number,
  link?: string | null,
) {
  const from = pointOfStore(store)
  const coords = extractCoordsFromText(link ?? '') ?? placeOfAddress(address, from)
  const distance_km = roadKm(from, coords)
  const cost = deliveryCostFor(world, store, address, distance_km)
  const quote = {
    fee_usdt: isDeliveredFree(world, store, subtotal) ? 0 : cost,
    distance_km,
    duration_seconds: secondsFor(distance_km),
    coords,
  } satisfies DeliveryQuote
  return { quote, cost, from }
}
