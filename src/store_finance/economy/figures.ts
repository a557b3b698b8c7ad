/*
 * Does the economy page's calculations without reading or storing anything. A chosen preset
 * becomes a range of instants, and the range becomes the arguments of a request. The records that
 * come back become metrics, payment slices, a ranking and a line about the rate, with amounts
 * turned into text here so that the components just place them.
 */
import { backendDate } from '@/core/dates/backendClock'
import { type DayRange, instantsOf, PERIOD_NAMES, rangeOf } from '@/core/dates/dayRange'
import { formatAmount, formatDate, formatDateTime, formatDecimals } from '@/core/format'
import { positive, toNumber } from '@/core/numbers'
import type { Slice } from '@/core/screens/Chart'
import { CURRENCIES, dollarsOf } from '@/store/money/currencies'
import { paymentMethodOf } from '@/store/money/paymentMethods'
import type {
  EconomyKpis,
  EconomySummary,
  PaymentMethodTotal,
  ReportRange,
  SalesByProductRow,
} from '@/store/money/reportRecords'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'

export const ECONOMY_PRESETS = [
  ...(['today', 'yesterday', 'this_week', 'this_month', 'last_30_days'] as const).map((value) => ({
    value,
    label: PERIOD_NAMES[value],
  })),
  { value: 'custom' as const, label: 'Personalizado' },
]
export type EconomyRangePreset = (typeof ECONOMY_PRESETS)[number]['value']

export const ECONOMY_INTERVALS = [
  { value: 'day', label: 'Diario (por día)' },
  { value: 'week', label: 'Semanal' },
  { value: 'quincena', label: 'Quincenal' },
  { value: 'month', label: 'Mensual' },
]

/** A preset's first and last instant; for a custom period, empty ends to fill in. */
export function economyRangeOf(preset: EconomyRangePreset, now = backendDate()): DayRange {
  // A custom period skips the calculation, so both ends fall back to empty texts, which
  // `askedRangeOf` later leaves out of the request.
  const { from = '', to = '' } = preset === 'custom' ? {} : instantsOf(rangeOf(preset, now))
  return { from, to }
}

/** The range as it is sent; the back end chooses an end that is left out. */
export const askedRangeOf = ({ from, to }: DayRange): ReportRange => ({
  from: from || undefined,
  to: to || undefined,
})

/**
 * `toSorted` works on a copy, so the report's own array keeps its order, and it is stable, so
 * products with equal units stay as the report had them.
 */
export const mostSold = (products: SalesByProductRow[]) =>
  products.toSorted((a, b) => toNumber(b.units_sold) - toNumber(a.units_sold)).slice(0, 10)

/** A part of a whole as a fraction; 0 if the whole is 0. */
export const ratio = (part: unknown, whole: unknown) =>
  positive(whole) ? toNumber(part) / toNumber(whole) : 0

export const inDollars = (amount: unknown) => `${formatAmount(amount)} USD`

export function valueMetricsOf(kpis: EconomyKpis = {}) {
  const sales = positive(kpis.total_sales_usdt) ?? 0
  // Counts at least one order, so that none completed does not divide by zero: sales of 100 with 0
  // orders give an average of 100.
  const orders = Math.max(1, toNumber(kpis.order_count_completed))
  // Takes a fraction, as `ratio` returns it: 0.4 with one decimal is written "40,0%".
  const percent = (fraction: number, decimals: number) =>
    `${formatDecimals(fraction * 100, decimals)}%`
  return [
    { label: 'Ticket Promedio', value: inDollars(sales / orders) },
    { label: 'Margen Bruto', value: percent(ratio(kpis.gross_profit_usdt, sales), 1) },
    { label: 'Comisión Plataforma', value: inDollars(kpis.commission_usdt) },
    { label: 'ROI Estimado', value: percent(ratio(kpis.net_profit_usdt, kpis.cogs_usdt), 0) },
  ]
}

export function bcvLineOf({ ves_per_usd, rate_date, captured_at }: EconomySummary['fx'] = {}) {
  // Without a positive rate there is no line at all, even if a date is known. Otherwise the rate's
  // own day goes before the moment of capture.
  if (!positive(ves_per_usd)) return null
  const line = `BCV: 1 USD = ${formatAmount(ves_per_usd)} Bs`
  if (rate_date) return `${line} (día ${formatDate(rate_date)})`
  return captured_at ? `${line} (capturado ${formatDateTime(captured_at)})` : line
}

/** Slices are sized in dollars, as bolívares would dwarf the others; each is written in its own currency. */
export const paymentSlicesOf = (methods: PaymentMethodTotal[], rates: CurrencySnapshot): Slice[] =>
  methods.flatMap(({ method, label, total_usdt, total_currency }) => {
    const known = paymentMethodOf(method)
    // The dollar total wins if it is positive; the total in the method's own currency is the
    // fallback. A method with neither gives no slice.
    const amount = positive(total_usdt) ?? positive(total_currency)
    if (!amount) return []
    // The currency must follow the amount chosen above. For a point-of-sale method with 0 dollars
    // and 3500 bolívares it is the method's currency, so at a rate of 350 the slice has size 10
    // and the text "Bs 3.500,00". A dollar total, or a method that is not known, is taken as
    // 'usdt'.
    const currency = (!positive(total_usdt) && known?.currency) || 'usdt'
    return {
      name: label || known?.label || method || '-',
      value: dollarsOf(amount, currency, rates),
      text: CURRENCIES[currency].format(amount),
    }
  })
