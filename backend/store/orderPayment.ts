import type { CurrencySnapshot, OrderPayment } from '@/store/orders/orderRecords'
import { cents, move } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import type { StoredStore, World } from '../server/world.ts'
import type { NewOrder, StoredOrder } from './orders.ts'
import { takeSale } from './storeMoney.ts'

/** What the amounts of a payment come to, in dollars. */
export function worthOf(payment: OrderPayment, rates: CurrencySnapshot): number {
  const { cash_usdt = 0, usdt_tron = 0, bs = 0, fires = 0 } = payment
  return cash_usdt + usdt_tron + bs / rates.bs + fires / rates.fires
}

export function checkPayment(
  { payment, customer, isPaidInFull, agreedTotal }: NewOrder,
  total: number,
  change: number,
): void {
  const { fires = 0 } = payment
  if (agreedTotal !== undefined && cents(agreedTotal) !== total)
    return refuse(409, 'Los precios cambiaron')
  // A cent may get lost on the way between the currencies.
  if (isPaidInFull && change < -0.01) return refuse(400, 'El pago no cubre el total')
  if (fires > 0 && !customer) return refuse(401, 'Inicia sesión para pagar con Fuegos')
  if (fires > 0 && customer!.fires_balance < fires) {
    return refuse(400, 'Saldo de fuegos insuficiente')
  }
}

/**
 * Fires go from the customer to the store. Change comes back at once only out of those: all other
 * money is just the customer's word so far. Gives what the order has to remember of both.
 */
export function moveFires(
  world: World,
  store: StoredStore,
  { payment: { fires = 0 }, customer }: NewOrder,
  change: number,
): Pick<StoredOrder, 'change_fires_due' | 'fires_paid'> {
  if (!customer) return {}
  const { name } = store
  const returned = Math.min(change, Math.max(0, fires))
  if (fires > 0) {
    move(world, customer, 'fires', -fires, 'store_purchase', `Compra en ${name}`)
    takeSale(world, store, cents(fires - returned))
  }
  if (returned > 0) move(world, customer, 'fires', returned, 'store_change', `Cambio de ${name}`)
  return {
    change_fires_due: cents(change - returned),
    fires_paid: { user_id: customer.id, amount: cents(fires - returned) },
  }
}

/** A store that accepts an order has seen its money. */
export function payChange(world: World, order: StoredOrder): void {
  const customer = world.users.find(({ id }) => id === order.customer_id)
  if (!customer || !order.change_fires_due) return
  const from = `Cambio de ${order.invoice.store_name}`
  move(world, customer, 'fires', order.change_fires_due, 'store_change', from)
  order.change_fires_due = 0
}
