import { formatFires } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { CURRENCIES } from '@/store/money/currencies'
import { type Discounted, discountOn, takesDiscount } from '@/store/money/discount'
import { PAYMENT_METHODS, paymentMethodOf } from '@/store/money/paymentMethods'
import { totalsOf, worthOfTotals } from '@/store/money/tender'
import { isOnCredit } from '@/store/orders/debts'
import { hasCome, isPaidByQr, moneyOf } from '@/store/orders/orderMoney'
import type {
  CurrencySnapshot,
  OrderItem,
  OrderPayment,
  OrderStatus,
} from '@/store/orders/orderRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import { paymentsDue } from '@/store/orders/paymentsDue'
import type { PaymentMethodId } from '@/store/records'
import { printCvs } from '../documents/cvs.ts'
import type { BackendCore } from '../server/backend.ts'
import { cents, move, sumOf } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { checkStoreLevel } from '../server/storeLevel.ts'
import { soldProductIn } from '../server/stores.ts'
import { userIn } from '../server/users.ts'
import type { StoredStore, World } from '../server/world.ts'
import { hasArrived } from '../transport/state.ts'
import type { NewOrder, StoredOrder } from './storedOrder.ts'
import {
  accountOf,
  chargeCommissions,
  moveStoreFires,
  takeBackCommissions,
  type NamedOrder,
  takeSale,
} from './storeMoney.ts'
import { tellPaid } from './tellPaid.ts'

/** The worth of a payment's amounts, in dollars. */
export const worthOf = (payment: OrderPayment, rates: CurrencySnapshot): number =>
  worthOfTotals({ ...totalsOf(payment), ves: payment.bs ?? 0 }, rates)

/** The amounts of a payment that one method covers whole. */
export function amountsBy(
  method: PaymentMethodId | undefined,
  total: number,
  rates: CurrencySnapshot,
): Partial<OrderPayment> {
  const { id, currency } = paymentMethodOf(method) ?? refuse(400, 'Elige un método de pago')
  const amount = cents(total * CURRENCIES[currency].perDollar(rates))
  return { [id]: amount, ...(currency === 'ves' && { bs: amount }) }
}

export const worthOfItems = (items: readonly OrderItem[]): number =>
  sumOf(items, (item) => item.price_usdt * item.quantity)

export const discountOnItems = (items: readonly OrderItem[], buyer: Discounted): number =>
  discountOn(worthOfItems(items.filter(takesDiscount)), buyer)

/** Whether a payment covers its total, by what it leaves over. Rounding between currencies may lose a cent. */
const isEnough = (change: number) => cents(change) >= -0.01

export function checkPayment(
  world: World,
  { payment, customer, isPaidInFull, agreedTotal }: NewOrder,
  total: number,
  change: number,
): void {
  const { fires = 0 } = payment
  if (agreedTotal !== undefined && cents(agreedTotal) !== total)
    return refuse(409, 'Los precios cambiaron')
  if (isPaidInFull && !isEnough(change)) return refuse(400, 'El pago no cubre el total')
  if (fires > 0 && !customer) return refuse(401, 'Inicia sesión para pagar con Fuegos')
  if (fires > 0) checkStoreLevel(world, customer, 'wallet')
  if (fires > 0 && customer!.fires_balance < fires) {
    return refuse(400, 'Saldo de fuegos insuficiente')
  }
}

/**
 * Limits a payment in Fires at the counter to the price of the goods sold for Fires. Staff enter
 * customer and amount there, so nothing else protects the customer's wallet.
 */
export function checkTillFires(
  store: StoredStore,
  order: NewOrder,
  items: readonly OrderItem[],
  rates: CurrencySnapshot,
): void {
  const { payment } = order
  if (payment.source !== 'pos' || !payment.fires) return
  const forFires = items.filter(({ product_id }) => soldProductIn(store, product_id)?.accepts_fires)
  const most = cents((worthOfItems(forFires) - discountOnItems(forFires, order)) * rates.fires)
  if (payment.fires > most) refuse(400, `Esta compra acepta hasta ${formatFires(most)}`)
}

/** Splits change in Fires: the customer's own Fires return at once, the store's wallet pays the rest. */
function splitChange({ fires = 0 }: OrderPayment, changeFires: number) {
  const returned = Math.min(changeFires, Math.max(0, fires))
  return { returned, due: cents(changeFires - returned) }
}

function checkStoreHas(world: World, storeId: WireId, fires: number, wayOn: string): void {
  if (accountOf(world, storeId).balance < fires) {
    refuse(409, `A la tienda le faltan Fuegos para este cambio. ${wayOn}`)
  }
}

/** At the counter the store gives change at once, as it already has the money. */
export function checkChange(world: World, { storeId, payment }: NewOrder, changeFires: number) {
  if (payment.source === 'pos') {
    const { due } = splitChange(payment, changeFires)
    checkStoreHas(world, storeId, due, 'Dalo en efectivo')
  }
}

/** Moves an order's Fires from the customer to the store, and gives what the order records of them. */
export function moveFires(
  world: World,
  store: StoredStore,
  { payment, customer }: NewOrder,
  changeFires: number,
  placed: NamedOrder,
): Pick<StoredOrder, 'change_fires' | 'change_fires_due' | 'fires_paid'> {
  if (!customer) return {}
  const { name } = store
  const { fires = 0 } = payment
  const { returned, due } = splitChange(payment, changeFires)
  if (fires > 0) {
    move(world, customer, 'fires', -fires, 'store_purchase', `Compra en ${name}`)
    takeSale(world, placed, cents(fires - returned))
  }
  if (returned > 0) move(world, customer, 'fires', returned, 'store_change', `Cambio de ${name}`)
  return {
    change_fires: changeFires,
    change_fires_due: due,
    fires_paid: { user_id: customer.id, amount: cents(fires - returned) },
  }
}

/** Refuses an order when its store can't pay the change in Fires. */
export function checkChangeDue(world: World, { store_id, change_fires_due = 0 }: StoredOrder) {
  if (change_fires_due > 0) {
    checkStoreHas(world, store_id, change_fires_due, 'Recarga su billetera')
  }
}

function payChange(backend: BackendCore, order: StoredOrder): void {
  const { world } = backend
  const customer = userIn(world, order.customer_id)
  const due = order.change_fires_due
  if (!customer || !due) return
  checkChangeDue(world, order)
  const account = accountOf(world, order.store_id)
  const description = `Cambio a Fuegos, factura #${order.invoice_number}`
  moveStoreFires(account, -due, 'pos_change_to_fires', { order_id: order.id, description })
  const why = `Cambio de ${order.invoice.store_name}`
  move(world, customer, 'fires', due, 'store_change', why)
  tellPaid(backend, customer, due, why)
  order.change_fires_due = 0
}

/** Whether the driver asks the buyer for the delivery's price at the door. */
export const isBilledAtTheDoor = (order: StoredOrder): boolean =>
  isPaidByQr(order) && toNumber(order.invoice.delivery_fee_usdt) > 0

/**
 * What the driver collects. The order counts as undelivered here: a store may complete it before
 * its delivery is confirmed.
 */
export const duesAtTheDoor = (order: StoredOrder): string[] =>
  paymentsDue({ ...order, status: 'ready' })
    .filter(({ comesWith }) => comesWith === 'goods')
    .map(({ text }) => text)

/** The money that a sale left with the store: change that wasn't given in Fires was given in cash. */
export function collectedIn(sale: StoredOrder): OrderPayment {
  const kept = { ...sale.payment_method }
  for (const { way, amount } of moneyOf(sale).returned) {
    kept[way.id] = cents(toNumber(kept[way.id]) - amount)
  }
  return kept
}

/** The worth of the amounts on an invoice. Fires that staff typed in count only if they were really moved. */
function enteredWorth({ payment_method: typed, rates, fires_paid }: StoredOrder): number {
  const entered = { ...typed, bs: Math.max(typed.bs ?? 0, totalsOf(typed).ves) }
  return worthOf({ ...entered, fires: fires_paid?.amount }, rates)
}

export const isCovered = (order: StoredOrder): boolean =>
  isEnough(enteredWorth(order) - order.total_usdt)

/** The change in Fires for the money that came, which may be less than the buyer announced. */
export function changeForEntered(order: StoredOrder) {
  const { rates, total_usdt, change_fires = 0, change_fires_due = 0 } = order
  const excess = cents((enteredWorth(order) - total_usdt) * rates.fires)
  const due = Math.min(change_fires_due, Math.max(0, excess))
  return { change_fires: cents(change_fires - change_fires_due + due), change_fires_due: due }
}

/** Whether the store has all the money for an order once that reaches `status`. */
export function hasMoney(order: StoredOrder, status: OrderStatus): boolean {
  const { bs: _, ...payment_method } = order.payment_method
  for (const method of PAYMENT_METHODS) {
    if (!hasCome(method, status)) payment_method[method.id] = 0
  }
  return isCovered({ ...order, payment_method })
}

/**
 * Marks an order as paid; nothing else does. The store pays the change, or refuses when it lacks
 * the Fires, and owes its commissions. The buyer's CV is printed.
 */
export function markPaid(backend: BackendCore, order: StoredOrder): void {
  if (order.payment_status === 'paid') return
  const { world } = backend
  payChange(backend, order)
  order.payment_status = 'paid'
  order.paid_at = new Date().toISOString()
  printCvs(world, order)
  chargeCommissions(world, order)
}

/**
 * Marks an order as unpaid again, when staff had entered too much. The missing money is asked for
 * with the goods, unless the buyer already has them and doesn't pay on credit. An order stays paid
 * if change in Fires was given, and so does a sale by QR, which costs fewer Fires than its total.
 */
export function takeBackPaid(world: World, order: StoredOrder): void {
  const { payment_status, payment_method, type, status, change_fires } = order
  if (payment_status !== 'paid' || isCancelled(status) || change_fires) return
  const { source } = payment_method
  if (source === 'pos_qr' || (source === 'pos' && type !== 'delivery')) return
  if (hasArrived(world, order) && !isOnCredit(order)) return
  takeBackCommissions(world, order)
  order.payment_status = 'unpaid'
  order.paid_at = undefined
}
