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
  /** In the currency of its way. */
  amount: number
  /** How much of that currency made a dollar on its day; 0 where nobody knows. */
  rate: number
}

export interface OrderMoney {
  /** What its buyer says they pay, and the store hasn't got. */
  announced: Money[]
  /** What the store has got. */
  received: Money[]
  /** What goes back of both as change, over the counter or in Fires. */
  returned: Money[]
}

/** Whether a store has the money of a way once an order stands at `status`. */
export const hasCome = ({ comesWith }: PaymentMethod, status: OrderStatus): boolean =>
  comesWith === 'order' ||
  status === 'completed' ||
  (comesWith === 'acceptance' && status !== 'pending')

/** In dollars, unrounded; infinite where a rate is missing. */
export const worthOf = (money: readonly Money[]): number =>
  money.reduce((sum, { amount, rate }) => sum + amount / rate, 0)

export const amountBy = (id: PaymentMethodId, money: readonly Money[]): number =>
  money.reduce((sum, { way, amount }) => sum + (way.id === id ? amount : 0), 0)

/** From the link of a sale by QR, which asks for what the goods cost in Fires and no more. */
export const isPaidByQr = (order: Billed): boolean =>
  sourceOf(order) === 'pos_qr' && toNumber(paymentIn(order)?.fires) > 0

/**
 * Beside what staff has entered, a transfer that its buyer names is still to be looked up. The till's
 * was seen by whoever charged it, also where its order waits for the kitchen as pending.
 */
export const isToLookUp = (order: Billed, { comesWith, proof }: PaymentMethod): boolean =>
  (order.status ?? 'pending') === 'pending' &&
  comesWith === 'acceptance' &&
  sourceOf(order) !== 'pos' &&
  Boolean(proof && paymentIn(order)?.meta?.[proof])

/** What `money` leaves to pay of a total, in cents. One may get lost on the way between currencies. */
function leftOf({ total_usdt }: Billed, money: readonly Money[]): number {
  const left = toCents(toNumber(total_usdt) - worthOf(money))
  return left > 1 ? left : 0
}

/**
 * What an order's payment says of a way. The till calls its transfer `bs`, which elsewhere is the sum of all
 * bolívares; older orders have nothing else.
 */
export function amountSaid(order: Paid, id: PaymentMethodId): number {
  const paid = paymentIn(order)
  if (!paid || id !== 'bs_transfer') return toNumber(paid?.[id])
  const isAsTyped = paid.source === 'pos' && paid.bs_transfer === undefined
  return toNumber(isAsTyped || totalsOf(paid).ves === 0 ? paid.bs : paid.bs_transfer)
}

/**
 * The one place that tells what became of an order's money; all else adds it up. An order only has its
 * amounts. Until it is paid they say either what its buyer announced, which is all that it costs, or, where
 * they don't cover it, the parts that staff has entered as they came.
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
  // Handed over and still unpaid: its cash is on the way.
  const reached = status === 'completed' ? 'ready' : status
  const isUnseen = (way: PaymentMethod) => payment_status !== 'paid' && isToLookUp(order, way)
  const received = all.filter(({ way }) => (isHere && !isUnseen(way)) || hasCome(way, reached))

  const inFires = change_fires ? change_fires / rates.fires : 0
  const over = toNumber(worthOf(all) - toNumber(order.total_usdt) - inFires)
  // What the currencies lose on their way is no change.
  const change = isPaidByQr(order) || over < 0.005 ? 0 : over
  // As the cash box counts it: dollars first.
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

/** What is left to pay beyond all that has come or was announced, in dollars. */
export function restOf(order: Billed): number {
  if (order.payment_status === 'paid') return 0
  const { announced, received } = moneyOf(order)
  return leftOf(order, [...announced, ...received]) / 100
}

/** What an unpaid order still brings its store, in dollars: without the parts and transfers that came. */
export const leftToPay = (order: Billed): number => leftOf(order, moneyOf(order).received) / 100

/** What has come for an order and stays once it is voided, in dollars: only Fires go back by themselves. */
export function paidOf(order: Billed): number {
  if (sourceOf(order) === 'pos_qr') return 0
  const { received } = moneyOf(order)
  const total = toNumber(order.total_usdt)
  const isUntold = order.payment_status === 'paid' && received.length === 0
  const fires = received.filter(({ way }) => way.comesWith === 'order')
  // A price may have risen as it was charged: "paid" then stands on less than the total.
  const come = isUntold ? total : Math.min(total, worthOf(received))
  return Math.max(0, come - toNumber(worthOf(fires)))
}

/** What its buyer has sent, whether anybody has seen it or not, and the parts that came. */
export function sentFor(order: Billed): Money[] {
  const { announced, received } = moneyOf(order)
  return [...received, ...announced.filter(({ way }) => way.comesWith === 'acceptance')]
}

export const bolivarsSentFor = (order: Billed): number =>
  sentFor(order).reduce((sum, { way, amount }) => sum + (way.currency === 'ves' ? amount : 0), 0)

/**
 * The rate that also holds for the sale which corrects an order: that of the bolívares which were sent
 * for it. Whoever still has to pay owes dollars, whatever became of the rate since.
 */
export const bsRatePaid = (order: Billed): number | null =>
  order.payment_status !== 'unpaid' || bolivarsSentFor(order) > 0 ? bsRateOf(order, null) : null
