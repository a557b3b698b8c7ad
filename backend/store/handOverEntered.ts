import { sameId } from '@/core/wire'
import type { Passenger } from '@/store/orders/cartRecords'
import type { OrderItem } from '@/store/orders/orderRecords'
import type { World } from '../server/world.ts'
import { correctionOf } from '../transport/corrections.ts'
import type { StoredOrder } from './storedOrder.ts'

/**
 * The letters and travellers that a buyer has entered for a cancelled order go to the one that
 * replaces it: the till can't ask for them again. A letter that was paid stays where its buyer has it.
 */
export function handOverEntered(world: World, order: StoredOrder): void {
  const next = correctionOf(world, order)
  const items = next?.items ?? []
  const hasSeat = (traveller: Passenger) =>
    items.some(({ travel_booking }) => travel_booking?.passengers.includes(traveller))
  const documentsOf = (lines: OrderItem[]) =>
    world.documents.filter(({ order_item_id }) => lines.some(({ id }) => id === order_item_id))

  for (const item of items) {
    const isSame = ({ product_id }: OrderItem) => sameId(product_id, item.product_id)
    const before = order.items.filter(isSame)
    if (order.payment_status !== 'paid' && documentsOf([item]).length === 0) {
      // Each line has one of its own. Where fewer are left, the last one takes the others too.
      const waiting = before.filter((line) => documentsOf([line]).length > 0)
      const given = items.findLast(isSame) === item ? waiting : waiting.slice(0, 1)
      for (const document of documentsOf(given)) {
        Object.assign(document, { order_id: next!.id, order_item_id: item.id })
      }
    }
    const booking = item.travel_booking
    if (booking?.passengers.length === 0) {
      const travellers = before.flatMap(({ travel_booking }) => travel_booking?.passengers ?? [])
      booking.passengers = travellers.filter((one) => !hasSeat(one)).slice(0, item.quantity)
    }
  }
}
