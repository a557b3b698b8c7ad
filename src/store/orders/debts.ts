import { formatBs } from '@/core/format'
import { toCents } from '@/core/numbers'
import { bsRateOf } from './bsRate'
import { amountBy, type Billed, bsRatePaid, moneyOf, restOf } from './orderMoney'
import { hasEnded, isCancelled } from './orderStatus'
import { sourceOf } from './paymentIn'

/** A field seller's client may owe what they have, and pays in parts long after. */
export const isOnCredit = (order: Billed): boolean => sourceOf(order) === 'seller'

/** What nobody has announced. A sale by QR says for itself what it waits for. */
function unannouncedIn(order: Billed): number {
  const source = sourceOf(order)
  return source && source !== 'pos_qr' ? restOf(order) : 0
}

/** What whoever hands over the goods asks for besides, in dollars: that step counts it as paid. */
export const restWithGoods = (order: Billed): number =>
  isOnCredit(order) ? 0 : unannouncedIn(order)

/** What is still to pay of an order, in dollars, wherever somebody reads its total. */
export const debtOf = (order: Billed): number =>
  isCancelled(order.status) ? 0 : unannouncedIn(order)

/**
 * Bs per dollar beside an order's prices. What is still owed are dollars: who reads last month's bolívares
 * would send those, and go on owing.
 */
export const bsRateBeside = (order: Billed, today: number | null): number | null =>
  debtOf(order) > 0 ? (bsRatePaid(order) ?? today) : bsRateOf(order, today)

/**
 * What a web order's buyer sent beyond its total, say since its price fell meanwhile. The cash box counts
 * it as given back; who takes bolívares over the counter reads it beside them.
 */
export function overpaidFor(order: Billed): string {
  if (sourceOf(order) !== 'storefront' || hasEnded(order.status)) return ''
  const { announced, received, returned } = moneyOf(order)
  if (amountBy('bs_cash', [...announced, ...received]) > 0) return ''
  const back = toCents(amountBy('bs_cash', returned))
  return back > 0 ? formatBs(back / 100) : ''
}
