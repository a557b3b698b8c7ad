/*
 * Checks the way from stored prices to form text and back, through valuesOf and pricingOf. The
 * vehicle tests pass the result through JSON first, because there a missing key and a null mean
 * different things.
 */
import { expect, test } from 'vitest'
import type { TransportPricing } from '../priceRecords'
import { type CapMode, pricingOf, valuesOf } from './rideValues'

/**
 * JSON drops keys that are undefined and keeps those that are null, so an inherited limit
 * disappears while "no limit" stays.
 */
const onTheWire = (pricing: TransportPricing) =>
  JSON.parse(JSON.stringify(pricing)) as TransportPricing

test('an answer fills the form, with the usual values for what it lacks', () => {
  const values = valuesOf({ base_fee_usdt: 2.5, max_fee_usdt: null })
  expect(values).toMatchObject({ isOn: false, base_fee_usdt: '2.5', per_km_usdt: '0.5' })
  expect(values).toMatchObject({ max_fee_usdt: '', platform_commission_rate: '0.1' })
  // An emptied general amount is sent as 0, not as its usual value of 1.
  const emptied = { ...values, base_fee_usdt: '', max_fee_usdt: '8' }
  expect(pricingOf(emptied, ['moto'])).toMatchObject({ base_fee_usdt: 0, max_fee_usdt: 8 })
})

test.each<[object, CapMode, string]>([
  [{}, 'inherit', ''],
  [{ max_fee_usdt: null }, 'none', ''],
  [{ max_fee_usdt: 4 }, 'value', '4'],
])("a vehicle's limit in %j", (moto, mode, amount) => {
  const values = valuesOf({ vehicle_pricing: { moto } })
  expect(values.units.moto.max_fee_usdt).toEqual({ mode, amount })
  expect(onTheWire(pricingOf(values, ['moto'])).vehicle_pricing.moto).toEqual({
    enabled: true,
    ...moto,
  })
})

test('every opened vehicle gets an entry, and unknown ones are sent back unchanged', () => {
  const stored = { vehicle_pricing: { lancha: { per_km_usdt: 9 }, van: { per_min_usdt: 1 } } }
  const values = valuesOf(stored)
  // A limit of its own without an amount is left out, so the vehicle takes the general one again.
  Object.assign(values.units.moto, {
    per_km_usdt: '0.4',
    max_fee_usdt: { mode: 'value', amount: '' },
  })
  // The van has fields but isn't among the opened vehicles, so its stored entry goes back as it
  // was.
  const sent = onTheWire(pricingOf(values, ['moto', 'carro'], stored))
  expect(sent.vehicle_pricing).toEqual({
    lancha: { per_km_usdt: 9 },
    van: { per_min_usdt: 1 },
    moto: { enabled: true, per_km_usdt: 0.4 },
    carro: { enabled: true },
  })
})
