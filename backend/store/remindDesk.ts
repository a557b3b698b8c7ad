import { paths } from '@/core/links/paths'
import { isWaitingForItsHour } from '@/store/orders/schedule'
import type { Backend } from '../server/backend.ts'
import { storeInstantOf, storeMomentOf } from '../server/storeDays.ts'
import { atTheDeskOf, storeIn } from '../server/stores.ts'
import { deliver } from '../shell/inbox.ts'
import { correctionOf } from '../transport/corrections.ts'
import { itemName } from './itemName.ts'

const HOUR = 3_600_000

/**
 * An order for Monday is accepted on Wednesday, and lies below all that comes in between: an hour before
 * it is due, who runs the desk reads of it again, unless it is on its way already.
 */
export function remindDesk(backend: Pick<Backend, 'world' | 'emit'>, now = Date.now()): void {
  const { world } = backend
  for (const order of world.orders) {
    const dueAt = storeInstantOf(order.scheduled_order?.scheduled_for)
    if (!dueAt || order.is_desk_reminded || now < Date.parse(dueAt) - HOUR) continue
    order.is_desk_reminded = true
    // What was ordered for two hours later has only just been told.
    const isFresh = Date.parse(dueAt) - Date.parse(order.created_at) < 3 * HOUR
    if (isFresh || !isWaitingForItsHour(order) || correctionOf(world, order)) continue
    const { slug, name } = storeIn(world, order.store_id)
    for (const id of atTheDeskOf(world, order.store_id)) {
      deliver(backend, id, {
        title: `Pedido programado de ${name}`,
        content: [
          `Pedido #${order.invoice_number}, ${order.invoice.customer?.name ?? 'sin nombre'}: ${storeMomentOf(dueAt)}`,
          ...order.items.map((item) => `• ${item.quantity} × ${itemName(item)}`),
        ].join('\n'),
        category: 'commerce',
        message_type: 'pedido programado',
        metadata: {
          type: 'order_due',
          url: paths.dashboard(slug, 'orders'),
          invoice_number: order.invoice_number,
        },
        waiting: order.id,
      })
    }
  }
}
