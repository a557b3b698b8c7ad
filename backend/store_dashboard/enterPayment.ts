import { toNumber } from '@/core/numbers'
import { PAYMENT_METHODS, type PaymentMethod } from '@/store/money/paymentMethods'
import { tenderOf, totalsOf, worthOfTender } from '@/store/money/tender'
import { isOnCredit } from '@/store/orders/debts'
import { amountBy, bolivarsSentFor, moneyOf, restOf } from '@/store/orders/orderMoney'
import type { OrderPayment } from '@/store/orders/orderRecords'
import { hasEnded } from '@/store/orders/orderStatus'
import { cents, sumOf } from '../server/money.ts'
import type { StoredOrder } from '../store/storedOrder.ts'

// The buyer's amounts at the checkout are only announced; those that staff enter have been paid.
// The rest is collected with the goods, in dollars.

const grownBy =
  (paid: OrderPayment, before: OrderPayment) =>
  ({ id }: PaymentMethod): number =>
    toNumber(paid[id]) - toNumber(before[id])

/**
 * How much of the bolívares came by transfer. The form has no field for that, only `bs` for all
 * bolívares. If `bs` is unchanged, an earlier transfer stays. If no other amount has grown, cash
 * that was announced may have come by transfer, up to the rest that is due.
 */
function transferIn(order: StoredOrder, typed: OrderPayment, isPromise: boolean): number {
  const { payment_method: before, payment_status, rates, total_usdt, fires_paid } = order
  const { bs_transfer: _, ...shown } = typed
  const left = Math.max(0, toNumber(shown.bs) - totalsOf(shown).ves)
  if (toNumber(shown.bs) !== toNumber(before.bs)) return cents(left)
  const isInstead = !PAYMENT_METHODS.some((one) => grownBy(shown, before)(one) > 0)
  const come = payment_status === 'unpaid' ? amountBy('bs_transfer', moneyOf(order).received) : 0
  // Another part has come since, as bolívares in cash.
  if (come > 0 && !isInstead) return come
  // Cash that was announced and hasn't come must not count beside a transfer: together they would
  // be too much.
  const others = isPromise ? withoutPromises(shown, before) : shown
  const paid = worthOfTender({ ...others, fires: fires_paid?.amount }, rates)
  const rest = (total_usdt - paid) * rates.bs
  const earlier = toNumber(before.bs_transfer)
  const most = Math.max(isPromise ? 0 : earlier, Math.min(rest, isInstead ? left : earlier))
  return cents(Math.max(0, Math.min(left, most)))
}

/** Leaves out announced cash when money has come in another way: it is part of the rest that is due. */
function withoutPromises(paid: OrderPayment, before: OrderPayment): OrderPayment {
  const growth = grownBy(paid, before)
  const grown = PAYMENT_METHODS.filter((one) => growth(one) > 0)
  const isTransfer = grown.some(({ comesWith }) => comesWith === 'acceptance')
  const kept = { ...paid }
  for (const method of PAYMENT_METHODS) {
    const isLeft = growth(method) === 0 || (isTransfer && growth(method) < 0)
    if (method.comesWith === 'goods' && isLeft) delete kept[method.id]
  }
  return grown.length > 0 ? kept : paid
}

type Bolivars = NonNullable<StoredOrder['bolivars']>

/**
 * The bolívares paid up to a sum. What is new came today, at `rate`; a lower sum removes the latest
 * part, as a correction does.
 */
function upTo(sum: number, came: Bolivars, rate: number): Bolivars {
  let left = sum
  const kept = came.map((part) => {
    const amount = Math.min(part.amount, left)
    left = cents(left - amount)
    return { ...part, amount }
  })
  return [...kept, { amount: left, rate }].filter(({ amount }) => amount > 0)
}

/**
 * The exchange rate for bolívares paid in parts. Each part counts at the rate of its day, and any
 * excess belongs to the last one. A sum that covers the whole rest at either rate pays it exactly.
 */
function rateOfParts(
  order: StoredOrder,
  paid: OrderPayment,
  came: Bolivars,
  other = order.rates.bs,
): number {
  const { rates, total_usdt } = order
  const { usdt, ves, fires } = totalsOf(paid)
  const owed = total_usdt - usdt - fires / rates.fires
  let dollars = 0
  let bolivars = 0
  for (const { amount, rate } of came) {
    const counted = Math.min(amount / rate, Math.max(0, owed - dollars))
    dollars += counted
    bolivars += counted * rate
  }
  if (dollars === 0) return rates.bs
  const ofTheirDays = bolivars / dollars
  const exact = ves / owed
  return exact >= Math.min(other, ofTheirDays)
    ? Math.min(exact, Math.max(other, ofTheirDays))
    : ofTheirDays
}

/**
 * Records the money that has come since the last part payment: it is in the drawer or on the
 * account before the order is paid.
 */
export function notePart(order: StoredOrder, at = new Date().toISOString()): void {
  const { parts = [] } = order
  const { received } = moneyOf(order)
  const come = tenderOf(({ id }) =>
    cents(amountBy(id, received) - sumOf(parts, (part) => part.paid[id])),
  )
  if (PAYMENT_METHODS.some(({ id }) => come[id] !== 0)) order.parts = [...parts, { at, paid: come }]
}

/** The changes to an order when staff enter its amounts, at today's rate. */
export function enterPayment(
  order: StoredOrder,
  typed: OrderPayment,
  today: number,
): Partial<StoredOrder> {
  const { payment_method: before, payment_status, status, rates, total_usdt } = order
  const isUnpaid = payment_status === 'unpaid'
  const isPromise = isUnpaid && restOf(order) === 0
  const withTransfer = { ...typed, bs_transfer: transferIn(order, typed, isPromise) }
  const paid = isPromise ? withoutPromises(withTransfer, before) : withTransfer
  const { ves } = totalsOf(paid)
  const payment_method = { ...paid, bs: cents(ves) }
  // A paid order may have been paid only by a typing error, at the rate of that day.
  const isOver = hasEnded(status) && !isOnCredit(order)
  if (!isUnpaid && (!order.bolivars || isOver)) return { payment_method }
  const earlier = isUnpaid ? bolivarsSentFor(order) : totalsOf(before).ves
  // Bolívares that replace dollars came on the day of those, or today.
  const isInstead = !isUnpaid && earlier === 0
  const came = upTo(earlier, order.bolivars ?? [], rates.bs)
  const bolivars = upTo(ves, came, isInstead ? rates.bs : today)
  const bs = rateOfParts(order, paid, bolivars, isInstead ? today : rates.bs)
  return { payment_method, bolivars, rates: { ...rates, bs }, total_bsv: cents(total_usdt * bs) }
}
