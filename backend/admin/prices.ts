/*
 * Lets administrators read and change the prices of rides and of each store's deliveries, and try
 * out a delivery quote. Each change is merged into the current prices and the result is checked as
 * a whole before it replaces them, so a refusal leaves the old prices standing. Ride prices are
 * shared by all stores and people, with exceptions by vehicle, while delivery prices are kept by
 * store. Trial quotes come from `quoteDelivery`, so they follow the store's saved settings.
 */
import {
  type AdminDeliveryQuote,
  type AdminDeliveryQuoteRequest,
  type DeliveryPricing,
  type DeliveryPricingChange,
  RIDE_AMOUNTS,
  RIDE_CAPS,
  type RideRates,
  type StoreDeliveryPricing,
  type TransportPricing,
} from '@/admin/priceRecords'
import { toNumber } from '@/core/numbers'
import { extractCoordsFromText } from '@/core/places/typedPlace'
import { validPoint } from '@/transport/points'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { deliveryPricingOf, quoteDelivery, setDeliveryPricing } from '../store/delivery.ts'
import { rideFareFor, sharesOf, USUAL_COMMISSION } from '../transport/fareRules.ts'
import { roadLine } from '../transport/roads.ts'

export interface PricesState {
  transportPricing: TransportPricing
  /** By store id, for stores whose prices an administrator has changed. */
  deliveryPricing: Partial<Record<string, DeliveryPricing>>
}

declare module '../server/world.ts' {
  interface World extends PricesState {}
}

/**
 * Builds a new object on each call, so that no two worlds share prices. Vehicles without an entry
 * use the shared rates. A car's shortest ride costs 2.5, as its minimum lifts the base fee of 2.
 */
export const pricesState = (): PricesState => ({
  transportPricing: {
    is_enabled: true,
    base_fee_usdt: 1,
    per_km_usdt: 0.25,
    per_min_usdt: 0,
    min_fee_usdt: 1,
    max_fee_usdt: null,
    ...USUAL_COMMISSION,
    vehicle_pricing: {
      carro: { enabled: true, base_fee_usdt: 2, per_km_usdt: 0.5, min_fee_usdt: 2.5 },
    },
  },
  deliveryPricing: {},
})

/**
 * The values come from a request body, where the types promise nothing: text such as `"5"` is
 * refused rather than converted.
 */
const isAmount = (value: unknown) =>
  typeof value === 'number' && Number.isFinite(value) && value >= 0
/**
 * `null` means no limit. A missing value isn't accepted in its place.
 */
const isCap = (value: unknown) => value === null || isAmount(value)

const exceeds = (least: number, most: number | null) => most !== null && least > most

/** Refuses impossible prices. `where` names the vehicle, as the form may be showing another one. */
function checkRates(rates: RideRates, where = ''): void {
  const isSound =
    RIDE_AMOUNTS.every((name) => isAmount(rates[name])) &&
    RIDE_CAPS.every((name) => isCap(rates[name]))
  if (!isSound) refuse(400, `Una tarifa no es válida${where}`)
  if (rates.platform_commission_rate > 1)
    refuse(400, `La comisión va de 0 a 1${where}: 0,10 es el 10 %`)
  if (exceeds(rates.min_fee_usdt, rates.max_fee_usdt)) {
    refuse(400, `La tarifa mínima supera la máxima${where}`)
  }
  if (exceeds(rates.platform_commission_min_usdt, rates.platform_commission_max_usdt)) {
    refuse(400, `La comisión mínima supera la máxima${where}`)
  }
  // Prices a ride of no distance and no duration, where a fixed commission weighs most. With a
  // fare of 1 and a minimum commission of 1, the driver would get 0, so the rates are refused. A
  // fare of 0 passes, since there is nothing to share.
  const shortest = sharesOf(rideFareFor(rates, 0, 0), 1, rates)
  if (shortest.gross_fare_fires > 0 && shortest.driver_payout_fires <= 0) {
    refuse(400, `La comisión no deja nada al transportista en un viaje corto${where}`)
  }
}

function checkDelivery(pricing: DeliveryPricing): void {
  const { bands } = pricing
  // Prices are checked whatever the mode, so those of a mode not in use must be valid too.
  const amounts = [
    pricing.flat_fee_usdt,
    pricing.base_fee_usdt,
    pricing.per_km_usdt,
    pricing.fallback_fee_usdt,
    ...bands.map(({ fee_usdt }) => fee_usdt),
  ]
  const caps = [
    pricing.max_fee_usdt,
    pricing.free_delivery_from_usdt,
    pricing.max_delivery_distance_km,
  ]
  if (!amounts.every(isAmount) || !caps.every(isCap)) refuse(400, 'Una tarifa no es válida')
  if (!['flat', 'per_km', 'bands'].includes(pricing.mode)) refuse(400, 'Ese modo no existe')
  // The console's form shows an empty band even if none is saved, and without bands nobody could order.
  if (pricing.mode === 'bands' && bands.length === 0) {
    refuse(400, 'Agrega al menos una banda o elige otro modo')
  }
  if (!bands.every(({ max_km }) => max_km > 0)) {
    refuse(400, 'Escribe hasta cuántos kilómetros llega cada banda')
  }
}

/** The prices of rides and deliveries. Changes hold from the next quote on. */
export const adminPrices: Family = {
  state: pricesState,
  routes(router, backend) {
    const { world } = backend

    router.get('/admin/transport/pricing', (_req, res) => {
      res.json({ config: world.transportPricing })
    })
    router.patch('/admin/transport/pricing', (req, res) => {
      // The merge is shallow: a patch with `vehicle_pricing` replaces the rates of all vehicles,
      // so it must include those that should stay.
      const next = { ...world.transportPricing, ...(req.body as Partial<TransportPricing>) }
      checkRates(next)
      for (const [vehicle, own] of Object.entries(next.vehicle_pricing)) {
        // Each vehicle is checked with the shared rates filled in, because the two can clash: a
        // maximum of 0.5 for one vehicle is impossible under a shared minimum of 1.
        checkRates({ ...next, ...own }, ` en «${vehicle}»`)
      }
      world.transportPricing = next
      res.json({ config: next })
    })

    router.get('/admin/ubicacion/config', (req, res) => {
      const { store_id = '' } = req.query as { store_id?: string }
      const store = backend.storeOf(store_id)
      res.json({
        config: deliveryPricingOf(world, store.id),
        store_location: validPoint(store.location) ?? undefined,
      } satisfies StoreDeliveryPricing)
    })
    router.patch('/admin/ubicacion/config', (req, res) => {
      const { store_id, config_patch } = req.body as DeliveryPricingChange
      const { id } = backend.storeOf(store_id)
      const next = { ...deliveryPricingOf(world, id), ...config_patch }
      checkDelivery(next)
      // Goes through `setDeliveryPricing` because a new price also ends the one that the store has
      // set itself, whereas a new limit leaves it in force.
      setDeliveryPricing(world, id, next)
      res.json({ config: next })
    })
    router.post('/admin/ubicacion/quote', (req, res) => {
      const { store_id, to_address, subtotal_usdt } = req.body as AdminDeliveryQuoteRequest
      const store = backend.storeOf(store_id)
      // Only a position gives an exact price to compare; an address would have to be looked up.
      if (!extractCoordsFromText(to_address)) {
        return refuse(400, 'El destino debe incluir coordenadas')
      }
      // The subtotal matters even for a trial, as it may reach the store's limit for free
      // delivery.
      const { quote, from } = quoteDelivery(world, store, to_address, toNumber(subtotal_usdt))
      res.json({
        distance_km: quote.distance_km,
        from,
        to: quote.coords,
        fee_usdt: quote.fee_usdt,
        route: {
          provider: 'local',
          durationSeconds: quote.duration_seconds,
          geometry: roadLine(from, quote.coords, 0.15),
        },
      } satisfies AdminDeliveryQuote)
    })
  },
}
