/*
 * Tests the exchange rates through the calls of an administrator and a customer: which rate
 * applies as the captured one ages, which settings are refused, and that recorded operations keep
 * their value. The age of a rate is set by moving `captured_at` back, which avoids waiting or a
 * fake clock.
 */
import { expect, test } from 'vitest'
import { cents } from '../server/money.ts'
import { ownBackend } from '../server/ownBackend.ts'

const { world, call } = await ownBackend()

const context = () => call('maria', 'GET /economy/fiat-context')
const save = (config: object) => call('admin', 'PATCH /admin/fiat/config', config)
const capture = (source: string) => call('admin', 'POST /admin/fiat/scrape', { source })

test('the platform uses Binance’s rate or, when that is old, the official one', async () => {
  expect(await capture('otro')).toMatchObject({ refused: 400 })
  await capture('binance')
  await save({ margin_percent: 4 })
  const binance = world.fiatRates.find(({ source }) => source === 'binance')!
  expect(binance.rate).toBeGreaterThan(248.5)
  // The margin of 4 % works in both directions: a rate of 250 would give 240 for buying and 260
  // for selling.
  expect(await context()).toMatchObject({
    operationalRate: { rate: binance.rate },
    buyRate: { rate: cents(binance.rate * 0.96) },
    sellRate: { rate: cents(binance.rate * 1.04) },
    isDegraded: false,
  })

  // At 20 minutes the rate is past the limit of 15 set next, so the official 245.1 takes over.
  binance.captured_at = new Date(Date.now() - 20 * 60_000).toISOString()
  await save({ max_rate_age_minutes: 15 })
  expect(await context()).toMatchObject({
    operationalRate: { rate: 245.1 },
    isDegraded: true,
    usedFallback: true,
  })
  // A new rate is due an hour after the last.
  binance.captured_at = new Date(Date.now() - 61 * 60_000).toISOString()
  expect(await context()).toMatchObject({ isDegraded: false })
})

test('invalid settings are refused, and change nothing', async () => {
  // A copy, because comparing the settings with themselves would pass even if they had been
  // changed in place. The third case pairs a valid margin with an invalid value, so it also shows
  // that nothing is saved in part.
  const before = { ...world.fiat.config }
  for (const config of [
    { margin_percent: 150 },
    { margin_percent: -1 },
    { margin_percent: 3, fires_per_usdt: 0.5 },
    { max_rate_age_minutes: 'mucho' },
  ]) {
    expect(await save(config)).toMatchObject({ refused: 400 })
  }
  expect(world.fiat.config).toEqual(before)
})

test('an operation keeps its worth when the rates change', async () => {
  const operations = async () => (await call('admin', 'GET /admin/fiat/operations')).operations
  const before = await operations()
  // Makes sure that the comparison below isn't between two empty lists.
  expect(before.length).toBeGreaterThan(5)
  await capture('binance')
  await save({ fires_per_usdt: 200 })
  expect(await operations()).toEqual(before)

  // A late approval doesn't change it either.
  await call('admin', 'PUT /economy/fire-requests/compra-valeria-1/approve', {})
  expect(world.movements[0]).toMatchObject({ type: 'fire_purchase', fiat_amount_ves: 869.75 })
})
