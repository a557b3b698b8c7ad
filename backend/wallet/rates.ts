import { randomUUID } from 'node:crypto'
import type { FiatRate, RateSource } from '@/admin/rateRecords'
import type { BcvDailyRate, FiatContext } from '@/core/money/fiat'
import { toNumber } from '@/core/numbers'
import { snapshotOf, RATES_HOLD_MS } from '@/store/money/rates'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import { cents } from '../server/money.ts'
import { DAY_MS, startOf, storeDayOf } from '../server/storeDays.ts'
import type { World } from '../server/world.ts'

interface StoredRate extends FiatRate {
  rate: number
  /** For official rates, the day on which it holds. */
  rate_date?: string
}

export interface RatesState {
  /** The rates for all conversions. */
  fiat: FiatContext
  /** All recorded rates, newest first. */
  fiatRates: StoredRate[]
  /** When a page was last given each pair of rates. */
  ratesToldAt: Map<string, number>
}

const HOUR_MS = 3_600_000
/** The official rate is published at 16:30 on the day before. */
const PUBLISHED_BEFORE_MS = 7.5 * HOUR_MS
const DAILY_RISE = 0.002
const MOST_DAYS = 365

const captured = (
  source: FiatRate['source'],
  rate: number,
  bcv: number,
  at: number,
  more?: Partial<StoredRate>,
): StoredRate => ({
  id: randomUUID(),
  source,
  pair: 'USD/VES',
  rate,
  spread_vs_bcv: source === 'bcv' ? undefined : rate / bcv - 1,
  is_degraded: false,
  captured_at: new Date(at).toISOString(),
  ...more,
})

function seededRates(bcv: number, binance: number): StoredRate[] {
  const now = Date.now()
  return [
    ...[0, 1, 2].flatMap((hoursAgo) =>
      (['tarvoqor', 'binance'] as const).map((source) =>
        captured(source, binance - hoursAgo / 2, bcv, now - hoursAgo * HOUR_MS),
      ),
    ),
    ...Array.from({ length: MOST_DAYS }, (_, daysAgo) => {
      const rate_date = storeDayOf(now - daysAgo * DAY_MS)
      const publishedAt = Date.parse(startOf(rate_date)) - PUBLISHED_BEFORE_MS
      const rate = cents(bcv * (1 - DAILY_RISE) ** daysAgo)
      return captured('bcv', rate, rate, publishedAt, { rate_date })
    }),
  ]
}

const newest = (rates: readonly StoredRate[], source: FiatRate['source']) =>
  rates.find((rate) => rate.source === source)!

/** Updates the rates for all conversions from Binance's or, if that is too old, from the official one. */
export function applyRates({ fiat, fiatRates }: Pick<World, 'fiat' | 'fiatRates'>): void {
  const [bcv, binance] = [newest(fiatRates, 'bcv'), newest(fiatRates, 'binance')]
  const { is_enabled, margin_percent, max_rate_age_minutes } = fiat.config!
  const age = Date.now() - Date.parse(binance.captured_at)
  const isDegraded = !is_enabled || age > toNumber(max_rate_age_minutes) * 60_000
  const { rate } = isDegraded ? bcv : binance
  const margin = toNumber(margin_percent) / 100
  Object.assign(fiat, {
    bcvRate: { rate: bcv.rate },
    operationalRate: { rate },
    buyRate: { rate: cents(rate * (1 - margin)) },
    sellRate: { rate: cents(rate * (1 + margin)) },
    isDegraded,
    usedFallback: isDegraded,
  } satisfies FiatContext)
}

/** Records a new rate from a source. The bolívar loses a little each time. */
export function captureRate(world: World, source: RateSource): void {
  const { fiat, fiatRates, chance } = world
  const rate = cents(newest(fiatRates, source).rate * (1 + (1 + chance(5)) / 1000))
  const now = Date.now()
  if (source === 'bcv') {
    fiatRates.unshift(captured(source, rate, rate, now, { rate_date: storeDayOf(now) }))
    return applyRates(world)
  }
  const bcv = newest(fiatRates, 'bcv').rate
  fiatRates.unshift(captured(source, rate, bcv, now))
  applyRates(world)
  const own = { is_degraded: fiat.isDegraded }
  fiatRates.unshift(captured('tarvoqor', toNumber(fiat.operationalRate?.rate), bcv, now, own))
}

/** Records the rates that are due: Binance's every hour, the official one every day. */
export function captureDueRates(world: World): void {
  const { fiat, fiatRates } = world
  const age = Date.now() - Date.parse(newest(fiatRates, 'binance').captured_at)
  if (newest(fiatRates, 'bcv').rate_date !== storeDayOf(Date.now())) captureRate(world, 'bcv')
  if (age > HOUR_MS) captureRate(world, 'binance')
  else if (!fiat.isDegraded && age > toNumber(fiat.config?.max_rate_age_minutes) * 60_000) {
    applyRates(world)
  }
}

export function ratesState(): RatesState {
  const fiat: FiatContext = {
    policy: {
      stores_internal_fx: { note: 'Contabilidad interna en USD.' },
      fiat_withdrawals_fx: { note: 'Retiros y conversiones.' },
    },
    config: {
      fires_per_usdt: 100,
      margin_percent: 2.21,
      max_rate_age_minutes: 90,
      is_enabled: true,
      shadow_mode_enabled: false,
      // Addresses without an owner: money sent there would be lost.
      usdt_official_wallet: 'TDemoNoEnviarDineroReal11111111111',
      usdt_wallet_bsc: '0x1111111111111111111111111111111111111111',
      usdt_network: 'TRON',
      usdt_auto_approve_max: 10,
    },
  }
  const fiatRates = seededRates(245.1, 248.5)
  applyRates({ fiat, fiatRates })
  return { fiat, fiatRates, ratesToldAt: new Map() }
}

const keyOf = ({ bs, fires }: CurrencySnapshot) => `${bs}:${fires}`

/** Remembers that a page was given the present rates, as somebody may be paying by them. */
export function noteRatesTold({ fiat, ratesToldAt }: World): void {
  ratesToldAt.set(keyOf(snapshotOf(fiat)), Date.now())
}

/** The rates that a buyer has paid by, if they were valid a short while ago; else the present ones. */
export function ratesFor(
  { fiat, ratesToldAt }: World,
  paidBy?: CurrencySnapshot,
): CurrencySnapshot {
  const toldAt = paidBy && ratesToldAt.get(keyOf(paidBy))
  return paidBy && toldAt && Date.now() - toldAt <= RATES_HOLD_MS ? paidBy : snapshotOf(fiat)
}

/** The official rate of a day or, if it has none, of the last day before. */
export function bcvRateOn({ fiat, fiatRates }: Pick<World, 'fiat' | 'fiatRates'>, day: string) {
  if (day >= storeDayOf(Date.now())) return toNumber(fiat.bcvRate?.rate)
  const official = fiatRates.filter(({ rate_date }) => rate_date)
  const held = official.find(({ rate_date }) => rate_date! <= day)
  return (held ?? official.at(-1))?.rate ?? toNumber(fiat.bcvRate?.rate)
}

/** The official rates of the last days, newest first. Of several on one day, the latest counts. */
export function bcvHistoryOf({ fiatRates }: World, days: number): BcvDailyRate[] {
  const byDay = new Map<string, BcvDailyRate>()
  for (const { rate_date, rate, captured_at } of fiatRates) {
    if (rate_date && !byDay.has(rate_date)) byDay.set(rate_date, { rate_date, rate, captured_at })
  }
  return [...byDay.values()].slice(0, Math.max(0, days))
}
