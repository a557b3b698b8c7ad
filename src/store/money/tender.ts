import { wholeFires } from '@/core/money/fiat'
import { toAmountText, toCents } from '@/core/numbers'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import type { PaymentMethodId } from '@/store/records'
import type { PaymentMethod } from './paymentMethods'

/** What each method pays, in its currency; 0 for one that isn't in use. */
export type Tender = Record<PaymentMethodId, number>

/** In dollars, unrounded. */
export const worthOfTender = (tender: Tender, rates: CurrencySnapshot): number =>
  tender.cash_usdt +
  tender.usdt_tron +
  (tender.bs_cash + tender.bs_pos + tender.bs_transfer) / rates.bs +
  tender.fires / rates.fires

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
    // A cent may get lost on the way between the currencies.
    isComplete: paid >= due - 1,
  }
}

/** The amount, as text, with which a method pays so many dollars. */
export function amountFor(
  { currency }: Pick<PaymentMethod, 'currency'>,
  dollars: number,
  { rates, cap }: { rates: CurrencySnapshot; cap: number },
): string {
  if (currency === 'fires') return String(Math.min(cap, wholeFires(dollars * rates.fires)))
  if (dollars <= 0) return ''
  return toAmountText(currency === 'ves' ? dollars * rates.bs : dollars)
}
