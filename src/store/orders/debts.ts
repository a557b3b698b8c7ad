import { formatBs } from '@/core/format'
import { toCents } from '@/core/numbers'
import { bsRateOf } from './bsRate'
import { amountBy, type Billed, bsRatePaid, moneyOf, restOf } from './orderMoney'
import { hasEnded, isCancelled } from './orderStatus'
import { sourceOf } from './paymentIn'

/** A field seller's client buys on credit, and pays in parts later. */
export const isOnCredit = (order: Billed): boolean => sourceOf(order) === 'seller'

/**
 * What the buyer hasn't announced. A sale by QR isn't in it: its own status says that it awaits its
 * payment.
 */
function unannouncedIn(order: Billed): number {
  const source = sourceOf(order)
  return source && source !== 'pos_qr' ? restOf(order) : 0
}

/** What staff collect as they hand over the goods, beyond announced payments, in dollars. */
export const restWithGoods = (order: Billed): number =>
  isOnCredit(order) ? 0 : unannouncedIn(order)

/** What an order still owes, in dollars, as shown beside its total. */
export const debtOf = (order: Billed): number =>
  isCancelled(order.status) ? 0 : unannouncedIn(order)

/**
 * Bs per dollar for showing an order's prices. Debts are in dollars, so an unpaid order shows today's rate:
 * the bolívares of last month would no longer pay it.
 */
export const bsRateBeside = (order: Billed, today: number | null): number | null =>
  debtOf(order) > 0 ? (bsRatePaid(order) ?? today) : bsRateOf(order, today)

/**
 * What the buyer of a web order sent beyond its total, for example after its price fell. The cash box counts
 * it as returned. Empty for cash in bolívares, whose change is shown beside the payment.
 */
export function overpaidFor(order: Billed): string {
  if (sourceOf(order) !== 'storefront' || hasEnded(order.status)) return ''
  const { announced, received, returned } = moneyOf(order)
  if (amountBy('bs_cash', [...announced, ...received]) > 0) return ''
  const back = toCents(amountBy('bs_cash', returned))
  return back > 0 ? formatBs(back / 100) : ''
}
