/*
 * Moves a field seller's claim on an order to its correction: the client's order list, the seller,
 * the commission and the invoice's seller all follow.
 */
import { storeIn } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { correctionOf } from '../transport/corrections.ts'
import { sellerCommissionOn } from './sales.ts'
import type { StoredOrder } from './storedOrder.ts'
import { chargeCommissions, takeBackCommissions } from './storeMoney.ts'

/** What a field seller has taken down stays theirs when the till corrects it: nobody else sold it. */
export function keepInBook(world: World, order: StoredOrder): void {
  const next = correctionOf(world, order)
  const client = world.offlineClients.find(({ order_ids }) => order_ids.includes(order.id))
  const seller = world.users.find(({ id }) => id === client?.seller_id)
  if (!next || !client || !seller) return
  // The old id gives way to the new one, so a second call for the same order finds no client and
  // changes nothing.
  client.order_ids = client.order_ids.map((id) => (id === order.id ? next.id : id))
  const isPaid = next.payment_status === 'paid'
  // Must run before the seller and commission change below; the charge at the end then uses the
  // new values.
  if (isPaid) takeBackCommissions(world, next)
  const store = storeIn(world, next.store_id)
  next.seller_id = seller.id
  next.seller_commission_usdt = sellerCommissionOn(world, store, seller, next.total_usdt)
  next.invoice.seller = order.invoice.seller
  if (isPaid) chargeCommissions(world, next)
}
