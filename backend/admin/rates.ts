/*
 * Serves the administrators' pages on exchange rates: recent rates, a joint list of Fires bought
 * and withdrawn, a capture on demand, and the settings. The handlers share the one world and hold
 * no state of their own. Reading the rates first captures those that are due, and a change of
 * settings is checked, merged into the world and then applied to the rates, in that order.
 */
import type { FiatOperation, FiatRate, RateSource } from '@/admin/rateRecords'
import type { FiatConfig } from '@/core/money/fiat'
import { toNumber } from '@/core/numbers'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import type { World } from '../server/world.ts'
import { applyRates, captureDueRates, captureRate } from '../wallet/rates.ts'
import { ownerOf } from '../wallet/requests.ts'

/** The newest rate of each source first, then all others. */
function latestRates({ fiatRates }: World, limit: number): FiatRate[] {
  // `find` takes the first match, so `fiatRates` must hold newer rates before older ones. A source
  // without a rate gives [], which `flatMap` drops.
  const newest = ['tarvoqor', 'binance', 'bcv'].flatMap(
    (source) => fiatRates.find((rate) => rate.source === source) ?? [],
  )
  // The set drops the second mention of each newest rate. Cutting before sorting keeps a source
  // whose newest rate is old: with a limit of 6 and three sources, 3 others follow.
  return [...new Set([...newest, ...fiatRates])]
    .slice(0, limit)
    .toSorted((a, b) => b.captured_at.localeCompare(a.captured_at))
}

/** Purchases and withdrawals of Fires. */
function operationsOf(world: World): FiatOperation[] {
  const bought = world.fireRequests.map(
    ({ id, username, amount, worth, status, created_at }): FiatOperation => ({
      id,
      username,
      direction: 'compra',
      status,
      tokens_amount: amount,
      ...worth,
      created_at,
    }),
  )
  // A completed withdrawal is listed as approved, so that both directions share one word for
  // success.
  const cashedOut = world.redeems.map((redeem): FiatOperation => ({
    id: redeem.id,
    username: ownerOf(world, redeem),
    direction: 'retiro',
    status: redeem.status === 'completed' ? 'approved' : redeem.status,
    tokens_amount: redeem.fires_amount,
    ...redeem.worth,
    created_at: redeem.created_at,
  }))
  return [...bought, ...cashedOut].toSorted((a, b) => b.created_at.localeCompare(a.created_at))
}

const LIMITS = {
  margin_percent: [0, 100, 'El margen va de 0 a 100'],
  max_rate_age_minutes: [1, Infinity, 'Las tasas valen al menos 1 minuto'],
  fires_per_usdt: [1, Infinity, 'Un dólar vale al menos 1 fuego'],
} as const

/** The changed settings, checked. Those that weren't sent stay out. */
function checkedConfig(sent: FiatConfig): FiatConfig {
  const config: FiatConfig = {}
  for (const name of ['margin_percent', 'max_rate_age_minutes', 'fires_per_usdt'] as const) {
    if (sent[name] === undefined) continue
    const [least, most, objection] = LIMITS[name]
    // NaN fails both comparisons below, so the negated test also refuses what isn't a number.
    // Testing `value < least || value > most` would let it through.
    const value = toNumber(sent[name], Number.NaN)
    if (!(value >= least && value <= most)) return refuse(400, objection)
    config[name] = value
  }
  for (const name of ['is_enabled', 'shadow_mode_enabled'] as const) {
    // Anything but a real boolean is skipped without a refusal, so the old setting stays.
    if (typeof sent[name] === 'boolean') config[name] = sent[name]
  }
  return config
}

/** The exchange rates for all conversions, and their settings. */
export const adminRates: Family = {
  routes(router, { world }) {
    router.get('/admin/fiat/rates', (req, res) => {
      captureDueRates(world)
      res.json({ rates: latestRates(world, toNumber(req.query.limit, 6)) })
    })
    router.get('/admin/fiat/operations', (req, res) => {
      res.json({ operations: operationsOf(world).slice(0, toNumber(req.query.limit, 50)) })
    })
    router.post('/admin/fiat/scrape', (req, res) => {
      const { source } = req.body as { source?: RateSource }
      if (source !== 'bcv' && source !== 'binance') return refuse(400, 'Fuente desconocida')
      captureRate(world, source)
      res.json({ success: true })
    })
    router.patch('/admin/fiat/config', (req, res) => {
      // The check is an argument, so it ends before the first setting is written. `applyRates`
      // comes after the merge because it must find the new settings in the world.
      const config = Object.assign(world.fiat.config!, checkedConfig(req.body as FiatConfig))
      applyRates(world)
      res.json({ config })
    })
  },
}
