import { formatBs, formatFires, formatUsd } from '@/core/format'
import { toCents, toNumber } from '@/core/numbers'
import { CURRENCIES } from '@/store/money/currencies'
import { PAYMENT_METHODS, type PaymentMethod } from '@/store/money/paymentMethods'
import { type Tender, tenderOf, totalsOf, worthOfTender } from '@/store/money/tender'
import type { PaymentMethodId } from '@/store/records'
import { bsRateOf } from './bsRate'
import type { Order, OrderPayment, OrderStatus } from './orderRecords'
import { chargedAnew, hasEnded } from './orderStatus'

/** Whether a store has the money of a method once an order stands at `status`. */
export const hasCome = ({ comesWith }: PaymentMethod, status: OrderStatus): boolean =>
  comesWith === 'order' ||
  status === 'completed' ||
  (comesWith === 'acceptance' && status !== 'pending')

export interface PaymentDue {
  comesWith: PaymentMethod['comesWith']
  text: string
}

export type Billed = Partial<Pick<Order, 'rates' | 'total_usdt' | 'total_bsv' | 'change_fires'>>

type Unpaid = Billed & Partial<Pick<Order, 'payment_status' | 'payment_method'>>

const rateIn = (order: Billed): number => order.rates?.bs ?? bsRateOf(order, null) ?? 0

const worthIn = (order: Billed, paid: Partial<Tender>): number =>
  worthOfTender(paid, { bs: rateIn(order), fires: order.rates?.fires ?? 0 })

/**
 * What is left to pay, in dollars. A buyer announces all that an order costs, so amounts that don't
 * cover it are parts that have come; the rest comes with the goods. Without any amount, staff have taken
 * out what never came, unless nobody has announced one: a field seller's client, or who pays by QR.
 */
export function restOf(order: Billed, paid: OrderPayment): number {
  const exact = worthIn(order, paid)
  const worth = toNumber(exact)
  const rest = toCents(toNumber(order.total_usdt) - worth)
  const isEmptied = exact === 0 && !paid.bs && !['seller', 'pos_qr'].includes(paid.source)
  // A cent may get lost on the way between the currencies.
  return (worth > 0 || isEmptied) && rest > 1 ? rest / 100 : 0
}

/** What has been sent for an order that isn't paid yet: transfers, and with parts all that was entered. */
export const sentFor = (order: Billed, paid: OrderPayment): Tender =>
  tenderOf(({ id, comesWith }) =>
    comesWith !== 'goods' || restOf(order, paid) > 0 ? toNumber(paid[id]) : 0,
  )

export const bolivarsSentFor = (order: Billed, paid: OrderPayment): number =>
  totalsOf(sentFor(order, paid)).ves

/**
 * The rate that also holds for the sale which corrects an order: that of the bolívares which were sent
 * for it. Whoever still has to pay owes dollars, whatever became of the rate since.
 */
export function bsRatePaid(order: Unpaid): number | null {
  const { payment_status, payment_method: paid } = order
  const isSent = paid && typeof paid === 'object' && bolivarsSentFor(order, paid) > 0
  return payment_status !== 'unpaid' || isSent ? bsRateOf(order, null) : null
}

/**
 * What comes back over the counter, as the cash box counts it: dollars first. Several ways to pay are
 * the rule where Fires buy the goods, since they pay no delivery.
 */
export function changeOf(
  order: Billed,
  paid: OrderPayment,
): Partial<Record<PaymentMethodId, number>> {
  const { total_usdt = 0, change_fires, rates } = order
  const bs = rateIn(order)
  const inFires = change_fires ? change_fires / (rates?.fires ?? 0) : 0
  // Without a rate there is no telling. What the currencies lose on their way is no change.
  const change = toNumber(worthIn(order, paid) - total_usdt - inFires)
  if (change < 0.005) return {}
  const inDollars = Math.min(change, toNumber(paid.cash_usdt))
  return { cash_usdt: inDollars, bs_cash: (change - inDollars) * bs }
}

/** What a buyer has announced, as far as it hasn't come. */
function announcedIn(order: Order, paid: OrderPayment): PaymentDue[] {
  const { change_fires, status } = order
  const changes = changeOf(order, paid)
  const due = PAYMENT_METHODS.flatMap((method): PaymentDue[] => {
    const { id, currency, comesWith, proof } = method
    const amount = toNumber(paid[id])
    if (amount === 0 || hasCome(method, status)) return []
    const { format } = CURRENCIES[currency]
    const sum = format(amount)
    const change = toCents(changes[id]) / 100
    const reference = proof && paid.meta?.[proof]
    const text =
      comesWith === 'goods'
        ? `Cobra ${sum} al entregar${id === 'bs_pos' ? ', por punto de venta' : ''}${change > 0 ? ` y da ${format(change)} de cambio` : ''}`
        : `Revisa el pago de ${sum}${reference ? `, ref. ${reference}` : ''}`
    return [{ comesWith, text }]
  })
  // Else the change would be handed over as cash too.
  if (change_fires && due.some(({ comesWith }) => comesWith === 'goods')) {
    const text = `No des cambio: recibe ${formatFires(change_fires)}`
    due.push({ comesWith: 'goods', text })
  }
  return due
}

/**
 * What a web order's buyer sent beyond its total, say since its price fell meanwhile. The cash box counts
 * it as given back; who takes bolívares over the counter reads it beside them.
 */
export function overpaidFor(order: Unpaid & Partial<Pick<Order, 'status'>>): string {
  const { payment_method: paid, status } = order
  if (!paid || typeof paid === 'string' || paid.source !== 'storefront') return ''
  if (toNumber(paid.bs_cash) > 0 || hasEnded(status)) return ''
  const back = toCents(changeOf(order, paid).bs_cash)
  return back > 0 ? formatBs(back / 100) : ''
}

function overpaidIn(order: Order): PaymentDue[] {
  const back = overpaidFor(order)
  return back ? [{ comesWith: 'acceptance', text: `Devuelve ${back}: pagó de más` }] : []
}

/** What the staff still has to see of an order's money: the transfer to look up, the cash to ask for. */
export function paymentsDue(order: Order): PaymentDue[] {
  const { payment_status, payment_method: paid } = order
  if (!paid || typeof paid === 'string') return []
  if (payment_status !== 'unpaid') return overpaidIn(order)
  // Whoever prepares it would take it for paid, as all else that the till sends.
  if (paid.source === 'pos_qr') return [{ comesWith: 'acceptance', text: 'Espera el pago por QR' }]
  const rest = restOf(order, paid)
  const due: PaymentDue[] =
    rest > 0
      ? [{ comesWith: 'goods', text: `Cobra ${formatUsd(rest)} al entregar` }]
      : [...announcedIn(order, paid), ...overpaidIn(order)]
  const charged = due.length > 0 && chargedAnew(order)
  return charged ? [{ comesWith: 'acceptance', text: charged }, ...due] : due
}

type Standing = Unpaid & Partial<Pick<Order, 'status'>>

/** What an unpaid order still brings its store, in dollars: without the parts and transfers that came. */
export function leftToPay(order: Standing): number {
  const { payment_method: paid, status = 'pending' } = order
  const total = toNumber(order.total_usdt)
  if (!paid || typeof paid === 'string' || paid.source === 'pos_qr') return total
  const rest = restOf(order, paid)
  if (rest > 0) return rest
  // Handed over and still unpaid: its cash is on the way.
  const reached = status === 'completed' ? 'ready' : status
  const come = tenderOf((method) => (hasCome(method, reached) ? toNumber(paid[method.id]) : 0))
  return Math.max(0, total - toNumber(worthIn(order, come)))
}

/** What has come for an order and stays once it is voided, in dollars: only Fires go back by themselves. */
export function paidOf(order: Standing): number {
  const { payment_method, payment_status, total_usdt } = order
  const paid = typeof payment_method === 'object' ? payment_method : null
  if (paid?.source === 'pos_qr') return 0
  const total = toNumber(total_usdt)
  // A price may have risen as it was charged: "paid" then stands on less than the total.
  const come =
    payment_status === 'paid'
      ? (paid && toNumber(worthIn(order, paid))) || total
      : total - leftToPay(order)
  const fires = toNumber(worthIn(order, { fires: paid?.fires }))
  return Math.max(0, Math.min(total, come) - fires)
}

const CASH = [
  ['cash_usdt', formatUsd],
  ['bs_cash', formatBs],
] as const

function comingWithGoods(
  order: Unpaid,
  methods: readonly (readonly [PaymentMethodId, typeof formatBs])[],
): string {
  const { payment_status, payment_method: paid } = order
  if (payment_status !== 'unpaid' || !paid || typeof paid === 'string') return ''
  const rest = restOf(order, paid)
  if (rest > 0) return formatUsd(rest)
  const changes = changeOf(order, paid)
  return methods
    .flatMap(([id, format]) => {
      const kept = toCents(toNumber(paid[id]) - toNumber(changes[id]))
      return kept > 0 ? format(kept / 100) : []
    })
    .join(' y ')
}

/** What a driver hands over of an unpaid order: cash alone, without the change they gave. */
export const cashFromDriver = (order: Unpaid): string => comingWithGoods(order, CASH)

/** What its buyer still has to pay then, whoever takes it. */
export const owedOnReceipt = (order: Unpaid): string =>
  comingWithGoods(order, [...CASH, ['bs_pos', formatBs]])
