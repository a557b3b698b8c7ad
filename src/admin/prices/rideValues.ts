import { toNumber } from '@/core/numbers'
import { isRecord } from '@/core/wire'
import {
  RIDE_AMOUNTS,
  RIDE_CAPS,
  type RideAmount,
  type RideCap,
  type TransportPricing,
  type VehiclePricingOverride,
} from '../priceRecords'

export const VEHICLES = [
  { value: 'moto', label: 'Moto' },
  { value: 'carro', label: 'Carro' },
  { value: 'bicicleta', label: 'Bicicleta' },
  { value: 'van', label: 'Van' },
] as const
export type Vehicle = (typeof VEHICLES)[number]['value']

/** The values for amounts that an answer lacks. */
const USUAL: Record<RideAmount, number> = {
  base_fee_usdt: 1,
  per_km_usdt: 0.5,
  per_min_usdt: 0,
  min_fee_usdt: 1,
  platform_commission_rate: 0.1,
  platform_commission_fixed_usdt: 0,
  platform_commission_min_usdt: 0,
}

/** A vehicle's limit: the general one, none, or one of its own. */
export type CapMode = 'inherit' | 'none' | 'value'

/** A vehicle's own prices as typed. An empty field takes the general price. */
export type UnitValues = { isOn: boolean } & Record<RideAmount, string> &
  Record<RideCap, { mode: CapMode; amount: string }>

export type RideValues = { isOn: boolean } & Record<RideAmount | RideCap, string> & {
    units: Record<Vehicle, UnitValues>
  }

const forEach = <Name extends string, Value>(
  names: readonly Name[],
  valueOf: (name: Name) => Value,
) => Object.fromEntries(names.map((name) => [name, valueOf(name)])) as Record<Name, Value>

/** The stored prices by vehicle, including kinds that have no fields here. */
const ownPricesIn = ({ vehicle_pricing }: Partial<TransportPricing>) =>
  isRecord(vehicle_pricing) ? vehicle_pricing : {}

function unitOf(stored: VehiclePricingOverride | undefined): UnitValues {
  const own: VehiclePricingOverride = isRecord(stored) ? stored : {}
  return {
    isOn: own.enabled !== false,
    ...forEach(RIDE_AMOUNTS, (name) => String(own[name] ?? '')),
    ...forEach(RIDE_CAPS, (name) => ({
      mode: own[name] === undefined ? 'inherit' : own[name] === null ? 'none' : 'value',
      amount: String(own[name] ?? ''),
    })),
  }
}

export const valuesOf = (pricing: Partial<TransportPricing> = {}): RideValues => ({
  isOn: pricing.is_enabled ?? false,
  ...forEach(RIDE_AMOUNTS, (name) => String(pricing[name] ?? USUAL[name])),
  ...forEach(RIDE_CAPS, (name) => String(pricing[name] ?? '')),
  units: forEach(
    VEHICLES.map(({ value }) => value),
    (vehicle) => unitOf(ownPricesIn(pricing)[vehicle]),
  ),
})

/** The number in a field; undefined for an empty one, which leaves it out of the record. */
const typed = (text: string) => toNumber(text, null) ?? undefined

const overrideOf = (unit: UnitValues): VehiclePricingOverride => ({
  enabled: unit.isOn,
  ...forEach(RIDE_AMOUNTS, (name) => typed(unit[name])),
  ...forEach(RIDE_CAPS, (name) => {
    const { mode, amount } = unit[name]
    return { inherit: undefined, none: null, value: typed(amount) }[mode]
  }),
})

/** The whole record, with an entry for every opened vehicle. All others stay as stored. */
export const pricingOf = (
  values: RideValues,
  seen: readonly Vehicle[],
  stored: Partial<TransportPricing> = {},
): TransportPricing => ({
  is_enabled: values.isOn,
  ...forEach(RIDE_AMOUNTS, (name) => toNumber(values[name])),
  ...forEach(RIDE_CAPS, (name) => toNumber(values[name], null)),
  vehicle_pricing: {
    ...ownPricesIn(stored),
    ...forEach(seen, (vehicle) => overrideOf(values.units[vehicle])),
  },
})
