import { toCents, toNumber } from '@/core/numbers'
import { CURRENCIES } from '@/store/money/currencies'
import { PAYMENT_METHODS, type PaymentMethod } from '@/store/money/paymentMethods'
import { totalsOf } from '@/store/money/tender'
import type { PaymentMethodId } from '@/store/records'
import { bsRateOf } from './bsRate'
import type { Order, OrderStatus } from './orderRecords'
import { type Paid, paymentIn, sourceOf } from './paymentIn'

export type Billed = Partial<
  Pick<
    Order,
    | 'payment_method'
    | 'payment_status'
    | 'status'
    | 'rates'
    | 'total_usdt'
    | 'total_bsv'
    | 'change_fires'
  >
>

export interface Money {
  way: PaymentMethod
  /** In the currency of `way`. */
  amount: number
  /** How much of that currency made a dollar on the order's day; 0 if unknown. */
  rate: number
}

export interface OrderMoney {
  /** What the buyer says they pay, and the store hasn't received. */
  announced: Money[]
  /** What the store has received. */
  received: Money[]
  /** The change given for both, in cash or in Fires. */
  returned: Money[]
}

/** Whether a payment of this kind has reached the store once its order stands at `status`. */
export const hasCome = ({ comesWith }: PaymentMethod, status: OrderStatus): boolean =>
  comesWith === 'order' ||
  status === 'completed' ||
  (comesWith === 'acceptance' && status !== 'pending')

/** In dollars, unrounded; infinite where a rate is missing. */
export const worthOf = (money: readonly Money[]): number =>
  money.reduce((sum, { amount, rate }) => sum + amount / rate, 0)

export const amountBy = (id: PaymentMethodId, money: readonly Money[]): number =>
  money.reduce((sum, { way, amount }) => sum + (way.id === id ? amount : 0), 0)

/** Whether an order was paid by QR. That asks for the exact price in Fires, so there is no change. */
export const isPaidByQr = (order: Billed): boolean =>
  sourceOf(order) === 'pos_qr' && toNumber(paymentIn(order)?.fires) > 0

/**
 * Whether staff still have to look up a transfer that the buyer names. A sale at the till may be pending too,
 * for the kitchen, but its transfer was seen as it was charged.
 */
export const isToLookUp = (order: Billed, { comesWith, proof }: PaymentMethod): boolean =>
  (order.status ?? 'pending') === 'pending' &&
  comesWith === 'acceptance' &&
  sourceOf(order) !== 'pos' &&
  Boolean(proof && paymentIn(order)?.meta?.[proof])

/** What `money` leaves to pay of an order, in cents. One cent is ignored: converting currencies may lose it. */
function leftOf({ total_usdt }: Billed, money: readonly Money[]): number {
  const left = toCents(toNumber(total_usdt) - worthOf(money))
  return left > 1 ? left : 0
}

/**
 * The amount of one way to pay. In sales at the till and in older orders `bs` is the transfer, elsewhere the
 * sum of all bolívares.
 */
export function amountSaid(order: Paid, id: PaymentMethodId): number {
  const paid = paymentIn(order)
  if (!paid || id !== 'bs_transfer') return toNumber(paid?.[id])
  const isAsTyped = paid.source === 'pos' && paid.bs_transfer === undefined
  return toNumber(isAsTyped || totalsOf(paid).ves === 0 ? paid.bs : paid.bs_transfer)
}

/**
 * The one place that tells what became of an order's money; all sums are made from it. The amounts of an
 * unpaid order are announced if they cover its total; if not, they are parts that have come.
 */
export function moneyOf(order: Billed): OrderMoney {
  const { payment_status, status = 'pending', change_fires } = order
  const paid = paymentIn(order)
  if (!paid) return { announced: [], received: [], returned: [] }
  const rates = {
    bs: order.rates?.bs ?? bsRateOf(order, null) ?? 0,
    fires: order.rates?.fires ?? 0,
  }
  const moneyBy = (amountOf: (way: PaymentMethod) => number): Money[] =>
    PAYMENT_METHODS.flatMap((way) => {
      const amount = amountOf(way)
      return toCents(amount) > 0
        ? { way, amount, rate: CURRENCIES[way.currency].perDollar(rates) }
        : []
    })

  const all = moneyBy(({ id }) => amountSaid(order, id))
  const isHere = payment_status === 'paid' || leftOf(order, all) > 0
  // An order that was completed unpaid has its cash still on the way.
  const reached = status === 'completed' ? 'ready' : status
  const isUnseen = (way: PaymentMethod) => payment_status !== 'paid' && isToLookUp(order, way)
  const received = all.filter(({ way }) => (isHere && !isUnseen(way)) || hasCome(way, reached))

  const inFires = change_fires ? change_fires / rates.fires : 0
  const over = toNumber(worthOf(all) - toNumber(order.total_usdt) - inFires)
  // Less than a cent is lost in converting, and no change.
  const change = isPaidByQr(order) || over < 0.005 ? 0 : over
  // The cash box gives change in dollars first.
  const inDollars = Math.min(change, toNumber(paid.cash_usdt))
  const back: Partial<Record<PaymentMethodId, number>> = {
    cash_usdt: inDollars,
    bs_cash: (change - inDollars) * rates.bs,
    fires: change_fires,
  }
  return {
    announced: all.filter((money) => !received.includes(money)),
    received,
    returned: moneyBy(({ id }) => toNumber(back[id])),
  }
}

/** What is left to pay beyond all payments, announced or received, in dollars. */
export function restOf(order: Billed): number {
  if (order.payment_status === 'paid') return 0
  const { announced, received } = moneyOf(order)
  return leftOf(order, [...announced, ...received]) / 100
}

/** What an unpaid order still brings its store, in dollars: its total without the payments received. */
export const leftToPay = (order: Billed): number => leftOf(order, moneyOf(order).received) / 100

/** What the store keeps of a voided order's money, in dollars: all but the Fires, which go back. */
export function paidOf(order: Billed): number {
  if (sourceOf(order) === 'pos_qr') return 0
  const { received } = moneyOf(order)
  const total = toNumber(order.total_usdt)
  const isUntold = order.payment_status === 'paid' && received.length === 0
  const fires = received.filter(({ way }) => way.comesWith === 'order')
  // If the price rose while the order was charged, less than its total was paid.
  const come = isUntold ? total : Math.min(total, worthOf(received))
  return Math.max(0, come - toNumber(worthOf(fires)))
}

/** What the buyer has sent: the payments received, and transfers that are still to be looked up. */
export function sentFor(order: Billed): Money[] {
  const { announced, received } = moneyOf(order)
  return [...received, ...announced.filter(({ way }) => way.comesWith === 'acceptance')]
}

export const bolivarsSentFor = (order: Billed): number =>
  sentFor(order).reduce((sum, { way, amount }) => sum + (way.currency === 'ves' ? amount : 0), 0)

/**
 * The rate that a correction keeps: that of the bolívares already sent. Null while nothing was sent, as the
 * buyer then owes dollars.
 */
export const bsRatePaid = (order: Billed): number | null =>
  order.payment_status !== 'unpaid' || bolivarsSentFor(order) > 0 ? bsRateOf(order, null) : null
