import { formatBs, formatFires, formatUsd } from '@/core/format'
import type { DisplayCurrency } from '@/core/money/PriceDisplay'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'

interface Currency {
  sign: string
  format: (amount: unknown) => string
  /** How many of it make a dollar; null while the rate is unknown. */
  perDollar: <Rate>(rates: Record<keyof CurrencySnapshot, Rate>) => Rate | 1
}

/** Every currency that a store takes money in. */
export const CURRENCIES: Record<DisplayCurrency, Currency> = {
  usdt: { sign: '$', format: formatUsd, perDollar: () => 1 },
  ves: { sign: 'Bs', format: formatBs, perDollar: ({ bs }) => bs },
  fires: { sign: '🔥', format: formatFires, perDollar: ({ fires }) => fires },
}

export const ALL_CURRENCIES = Object.keys(CURRENCIES) as DisplayCurrency[]

/** What an amount is worth in dollars; 0 is 0 even without a rate. */
export const dollarsOf = (
  amount: number,
  currency: DisplayCurrency,
  rates: CurrencySnapshot,
): number => (amount === 0 ? 0 : amount / CURRENCIES[currency].perDollar(rates))
