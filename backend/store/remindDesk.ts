import { formatInvoiceNumber } from '@/core/format'
import { isWaitingForItsHour } from '@/store/orders/schedule'
import type { BackendCore } from '../server/backend.ts'
import { storeMomentOf } from '../server/storeDays.ts'
import { AN_HOUR } from '../shell/inbox.ts'
import { replacementOf } from './corrections.ts'
import { itemName } from './itemName.ts'
import { calledBy } from './sales.ts'
import { dueAt, type StoredOrder } from './storedOrder.ts'
import { tellDesk } from './tellDesk.ts'

const HOUR = 3_600_000

/**
 * An order that was placed less than three hours ahead needs no reminder: its desk has only just
 * read of it.
 */
const isFresh = (order: StoredOrder) =>
  Date.parse(dueAt(order)!) - Date.parse(order.created_at) < 3 * HOUR

const inWords = (order: StoredOrder): string => {
  const { invoice_number, items } = order
  const goods = items.map((item) => `${item.quantity} × ${itemName(item)}`).join(' · ')
  const buyer = calledBy(order) ?? 'Cliente'
  return `• #${invoice_number}, ${buyer}, ${storeMomentOf(dueAt(order)!)}: ${goods}`
}

/**
 * Reminds a store's desk of orders an hour before they are due, unless somebody is preparing them.
 * Orders for the same time come in one message.
 */
export function remindDesk(backend: BackendCore, now = Date.now()): void {
  const { world } = backend
  const near = world.orders.filter((order) => {
    const due = dueAt(order)
    return due && !order.is_desk_reminded && now >= Date.parse(due) - HOUR
  })
  for (const order of near) order.is_desk_reminded = true
  for (const { id: storeId, name } of near.length > 0 ? world.stores : []) {
    const due = near.filter(
      (order) =>
        order.store_id === storeId &&
        !isFresh(order) &&
        isWaitingForItsHour(order) &&
        !replacementOf(world, order),
    )
    const [first, ...others] = due
    if (!first) continue
    tellDesk(backend, storeId, {
      title:
        others.length > 0
          ? `${due.length} pedidos programados de ${name}`
          : `Pedido programado #${formatInvoiceNumber(first.invoice_number)} de ${name}`,
      content: due.map(inWords),
      message_type: 'pedido programado',
      metadata: { invoice_number: first.invoice_number },
      waiting: others.length > 0 ? undefined : first.id,
      sayFor: AN_HOUR,
    })
  }
}
