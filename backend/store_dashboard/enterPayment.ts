import { toNumber } from '@/core/numbers'
import { PAYMENT_METHODS, type PaymentMethod } from '@/store/money/paymentMethods'
import { tenderOf, totalsOf, worthOfTender } from '@/store/money/tender'
import { isOnCredit } from '@/store/orders/debts'
import { amountBy, bolivarsSentFor, moneyOf, restOf } from '@/store/orders/orderMoney'
import type { OrderPayment } from '@/store/orders/orderRecords'
import { hasEnded } from '@/store/orders/orderStatus'
import { cents, sumOf } from '../server/money.ts'
import type { StoredOrder } from '../store/storedOrder.ts'

// What a buyer says at the checkout is a promise; what the staff enters has come. The rest is asked for
// when the goods are handed over, in dollars.

const grownBy =
  (paid: OrderPayment, before: OrderPayment) =>
  ({ id }: PaymentMethod): number =>
    toNumber(paid[id]) - toNumber(before[id])

/**
 * The form shows no transfer, only `bs`, the sum of all bolívares. Where that comes back as it was, a
 * transfer that has come stays. Who announced cash may have transferred it, too: as much as the other
 * amounts leave to pay, if none has grown.
 */
function transferIn(order: StoredOrder, typed: OrderPayment, isPromise: boolean): number {
  const { payment_method: before, payment_status, rates, total_usdt, fires_paid } = order
  const { bs_transfer: _, ...shown } = typed
  const left = Math.max(0, toNumber(shown.bs) - totalsOf(shown).ves)
  if (toNumber(shown.bs) !== toNumber(before.bs)) return cents(left)
  const isInstead = !PAYMENT_METHODS.some((one) => grownBy(shown, before)(one) > 0)
  const come = payment_status === 'unpaid' ? amountBy('bs_transfer', moneyOf(order).received) : 0
  // Another part came beside it, say in bolívares over the counter.
  if (come > 0 && !isInstead) return come
  // Beside the cash that was announced and isn't coming, a transfer would pay too much.
  const others = isPromise ? withoutPromises(shown, before) : shown
  const paid = worthOfTender({ ...others, fires: fires_paid?.amount }, rates)
  const rest = (total_usdt - paid) * rates.bs
  const earlier = toNumber(before.bs_transfer)
  const most = Math.max(isPromise ? 0 : earlier, Math.min(rest, isInstead ? left : earlier))
  return cents(Math.max(0, Math.min(left, most)))
}

/** Cash that was announced, and isn't what came, is still to come: it is part of the rest. */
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

/** What is more has come today, at its `rate`; less takes out what came last, as a typing error does. */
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
 * Whoever pays in parts sends other bolívares for the same dollars later on: each part counts at the
 * rate of its day, and what is too much came last. A sum that pays all by either rate pays it exactly.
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
 * Notes what has come since the last part: it lies in the drawer, or on the account, long before the
 * order is paid.
 */
export function notePart(order: StoredOrder, at = new Date().toISOString()): void {
  const { parts = [] } = order
  const { received } = moneyOf(order)
  const come = tenderOf(({ id }) =>
    cents(amountBy(id, received) - sumOf(parts, (part) => part.paid[id])),
  )
  if (PAYMENT_METHODS.some(({ id }) => come[id] !== 0)) order.parts = [...parts, { at, paid: come }]
}

/** What an order's payment becomes by the amounts that the staff has entered, at today's rate. */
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
  // One zero too many may have paid it all, at the rate of the day when it was typed.
  const isOver = hasEnded(status) && !isOnCredit(order)
  if (!isUnpaid && (!order.bolivars || isOver)) return { payment_method }
  const earlier = isUnpaid ? bolivarsSentFor(order) : totalsOf(before).ves
  // Where dollars had paid it all, bolívares in their place came on that day, or today.
  const isInstead = !isUnpaid && earlier === 0
  const came = upTo(earlier, order.bolivars ?? [], rates.bs)
  const bolivars = upTo(ves, came, isInstead ? rates.bs : today)
  const bs = rateOfParts(order, paid, bolivars, isInstead ? today : rates.bs)
  return { payment_method, bolivars, rates: { ...rates, bs }, total_bsv: cents(total_usdt * bs) }
}
