import { sameId } from '@/core/wire'
import type { World } from '../server/world.ts'
import { correctionOf } from '../transport/corrections.ts'
import type { StoredOrder } from './storedOrder.ts'

/**
 * The letters and travellers that a buyer has entered for a cancelled order go to the one that
 * replaces it: the till can't ask for them again. A letter that was paid stays where its buyer has it.
 */
export function handOverEntered(world: World, order: StoredOrder): void {
  const next = correctionOf(world, order)
  for (const item of next?.items ?? []) {
    const before = order.items.filter(({ product_id }) => sameId(product_id, item.product_id))
    const documentsOf = (items: typeof before) =>
      world.documents.filter(({ order_item_id }) => items.some(({ id }) => id === order_item_id))
    if (order.payment_status !== 'paid' && documentsOf([item]).length === 0) {
      for (const document of documentsOf(before)) {
        Object.assign(document, { order_id: next!.id, order_item_id: item.id })
      }
    }
    const booking = item.travel_booking
    if (booking?.passengers.length === 0) {
      const travellers = before.flatMap(({ travel_booking }) => travel_booking?.passengers ?? [])
      booking.passengers = travellers.slice(0, item.quantity)
    }
  }
}
