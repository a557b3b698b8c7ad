import { formatFires, formatUsd } from '@/core/format'
import { toCents } from '@/core/numbers'
import { CURRENCIES } from '@/store/money/currencies'
import type { PaymentMethod } from '@/store/money/paymentMethods'
import type { PaymentMethodId } from '@/store/records'
import { debtOf, isOnCredit, overpaidFor, restWithGoods } from './debts'
import { amountBy, type Billed, isToLookUp, type Money, moneyOf } from './orderMoney'
import type { Order } from './orderRecords'
import { alsoPaying, chargedAnew } from './orderStatus'
import { sourceOf } from './paymentIn'
import { referencesBy } from './references'

export interface PaymentDue {
  /** Null for a debt that no step of the order counts as paid. */
  comesWith: PaymentMethod['comesWith'] | null
  text: string
}

function restIn(order: Order): PaymentDue[] {
  const rest = debtOf(order)
  if (rest === 0) return []
  return isOnCredit(order)
    ? [{ comesWith: null, text: `Debe ${formatUsd(rest)}` }]
    : [{ comesWith: 'goods', text: `Cobra ${formatUsd(rest)} al entregar` }]
}

/** Whether the buyer may have asked for change in Fires: some orders don't tell. Guests have no Fires. */
const mayGetFires = (order: Order): boolean =>
  sourceOf(order) === 'storefront' && order.customer_id !== null && order.change_fires == null

function toLookUp(order: Order, { way, amount }: Pick<Money, 'way' | 'amount'>): PaymentDue {
  const reference = referencesBy(order, way).join(', ')
  const sum = CURRENCIES[way.currency].format(amount)
  const text = `Revisa el pago de ${sum}${reference && `, ref. ${reference}${alsoPaying(order)}`}`
  return { comesWith: way.comesWith, text }
}

/** What the buyer has announced and the store hasn't received. */
function announcedIn(order: Order): PaymentDue[] {
  if (order.status === 'completed') return []
  const { announced, returned } = moneyOf(order)
  const unless = mayGetFires(order) ? ', si no lo pidió en Fuegos' : ''
  const due = announced.map(({ way, amount }): PaymentDue => {
    const { id, currency, comesWith } = way
    if (comesWith !== 'goods') return toLookUp(order, { way, amount })
    const { format } = CURRENCIES[currency]
    const change = toCents(amountBy(id, returned)) / 100
    const text = `Cobra ${format(amount)} al entregar${id === 'bs_pos' ? ', por punto de venta' : ''}${change > 0 ? ` y da ${format(change)} de cambio${unless}` : ''}`
    return { comesWith, text }
  })
  // Change in Fires must not be handed over in cash as well.
  const inFires = amountBy('fires', returned)
  if (inFires && due.some(({ comesWith }) => comesWith === 'goods')) {
    due.push({ comesWith: 'goods', text: `No des cambio: recibe ${formatFires(inFires)}` })
  }
  return due
}

function overpaidIn(order: Order): PaymentDue[] {
  const back = overpaidFor(order)
  return back ? [{ comesWith: 'acceptance', text: `Devuelve ${back}: pagó de más` }] : []
}

/** What staff still have to do about an order's money: look up a transfer, or collect cash. */
export function paymentsDue(order: Order): PaymentDue[] {
  if (order.payment_status !== 'unpaid') {
    // Cash entered beside a transfer may have paid the order while the transfer is still to be looked up.
    const unseen = moneyOf(order).received.filter(({ way }) => isToLookUp(order, way))
    return [...unseen.map((money) => toLookUp(order, money)), ...overpaidIn(order)]
  }
  // Other orders from the till are paid, so this one must say that it isn't.
  if (sourceOf(order) === 'pos_qr') {
    return [{ comesWith: 'acceptance', text: 'Espera el pago por QR' }]
  }
  const due = [...restIn(order), ...announcedIn(order), ...overpaidIn(order)]
  const charged = due.length > 0 && chargedAnew(order)
  return charged ? [{ comesWith: 'acceptance', text: charged }, ...due] : due
}

const CASH: readonly PaymentMethodId[] = ['cash_usdt', 'bs_cash']

function comingWithGoods(order: Billed, ways: readonly PaymentMethodId[]): string {
  if (order.payment_status !== 'unpaid') return ''
  const rest = restWithGoods(order)
  if (rest > 0) return formatUsd(rest)
  const { announced, returned } = moneyOf(order)
  return ways
    .flatMap((id) => {
      const coming = announced.find(({ way }) => way.id === id)
      const kept = coming ? toCents(coming.amount - amountBy(id, returned)) : 0
      return coming && kept > 0 ? CURRENCIES[coming.way.currency].format(kept / 100) : []
    })
    .join(' y ')
}

/** The cash that a driver brings for an unpaid order, less the change given. */
export const cashFromDriver = (order: Billed): string => comingWithGoods(order, CASH)

/** What the buyer still has to pay on receipt, in cash or by card. */
export const owedOnReceipt = (order: Billed): string => comingWithGoods(order, [...CASH, 'bs_pos'])
