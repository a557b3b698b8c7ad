/*
 * Turns an order from a garage sale into one inbox message for its seller, with one line for each
 * fact.
 */
import { formatUsd } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { PAYMENT_METHODS } from '@/store/money/paymentMethods'
import { paymentsDue } from '@/store/orders/paymentsDue'
import type { Backend } from '../server/backend.ts'
import { deliver } from '../shell/inbox.ts'
import type { StoredOrder } from '../store/storedOrder.ts'
import { neighbourOf } from './garageSeed.ts'

/** A neighbour has no order desk: this message holds all that they need to hand a thing over. */
export function tellNeighbour(backend: Pick<Backend, 'world' | 'emit'>, order: StoredOrder): void {
  // Also decides whether to write at all: for an ordinary store it finds nobody, and no message is
  // sent.
  const seller = neighbourOf(backend.world, { id: order.store_id })
  if (!seller) return
  const { customer, delivery_info } = order.invoice
  const contact = [customer?.phone, customer?.email].filter(Boolean).join(' · ')
  // A payment can be split, so each method with an amount above 0 is named.
  const methods = PAYMENT_METHODS.filter(({ id }) => toNumber(order.payment_method[id]) > 0)
  // Missing parts, such as the address of an order without delivery, leave empty entries here,
  // which the filter below removes before the lines are joined.
  const lines = [
    ...order.items.map(({ quantity, product_name }) => `• ${quantity} × ${product_name}`),
    `Total: ${formatUsd(order.total_usdt)}`,
    `Forma de pago: ${methods.map(({ label }) => label).join(' + ')}`,
    ...paymentsDue(order).map(({ text }) => text),
    `Compra: ${customer?.name ?? 'Un vecino'}${contact && ` · ${contact}`}`,
    delivery_info?.address && `Entregar en: ${delivery_info.address}`,
  ]
  deliver(backend, seller.id, {
    title: 'Vendiste en tu venta de garaje',
    content: lines.filter(Boolean).join('\n'),
    category: 'commerce',
    message_type: 'venta de garaje',
  })
}
