import { wholeFires } from '@/core/money/fiat'
import type { DisplayCurrency } from '@/core/money/PriceDisplay'
import { toAmountText, toCents, toNumber } from '@/core/numbers'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import type { PaymentMethodId } from '@/store/records'
import { ALL_CURRENCIES, CURRENCIES, dollarsOf } from './currencies'
import { PAYMENT_METHODS, type PaymentMethod } from './paymentMethods'

/** What each method pays, in its currency; 0 for one that isn't in use. */
export type Tender = Record<PaymentMethodId, number>

export const tenderOf = (amountBy: (method: PaymentMethod) => number): Tender =>
  Object.fromEntries(PAYMENT_METHODS.map((method) => [method.id, amountBy(method)])) as Tender

/** All that was paid in each currency. */
export function totalsOf(tender: Partial<Tender>): Record<DisplayCurrency, number> {
  const totals = { usdt: 0, ves: 0, fires: 0 }
  for (const { id, currency } of PAYMENT_METHODS) totals[currency] += toNumber(tender[id])
  return totals
}

/** The amounts as an order's payment stores them, where `bs` is the sum of all bolívares. */
export const inPayment = <Amounts extends Partial<Tender>>(amounts: Amounts) => ({
  ...amounts,
  bs: totalsOf(amounts).ves,
})

export const worthOfTotals = (
  totals: Record<DisplayCurrency, number>,
  rates: CurrencySnapshot,
): number => ALL_CURRENCIES.reduce((sum, one) => sum + dollarsOf(totals[one], one, rates), 0)

/** In dollars, unrounded. */
export const worthOfTender = (tender: Partial<Tender>, rates: CurrencySnapshot): number =>
  worthOfTotals(totalsOf(tender), rates)

export interface PaymentFigures {
  amounts: Tender
  /** In dollars, as all that follow. */
  total: number
  paid: number
  remaining: number
  change: number
  isComplete: boolean
}

export function figuresOfTender(
  amounts: Tender,
  total: number,
  rates: CurrencySnapshot,
): PaymentFigures {
  const due = toCents(total)
  const paid = toCents(worthOfTender(amounts, rates))
  return {
    amounts,
    total: due / 100,
    paid: paid / 100,
    remaining: Math.max(0, due - paid) / 100,
    change: Math.max(0, paid - due) / 100,
    // Converting between currencies may lose a cent.
    isComplete: paid >= due - 1,
  }
}

/** The amount that pays so many dollars by a given method, as text for its field. */
export function amountFor(
  { currency }: Pick<PaymentMethod, 'currency'>,
  dollars: number,
  { rates, cap }: { rates: CurrencySnapshot; cap: number },
): string {
  if (currency === 'fires') return String(Math.min(cap, wholeFires(dollars * rates.fires)))
  if (dollars <= 0) return ''
  return toAmountText(dollars * CURRENCIES[currency].perDollar(rates))
}
