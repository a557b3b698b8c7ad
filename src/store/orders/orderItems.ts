import { listOf } from '@/core/wire'
import type { AppointmentHold, CartLine } from './cartRecords'
import type { OrderCreateItem } from './orderRecords'

/** What an order is told of the hour that is held for it. */
export const hourOf = (hold: AppointmentHold | null | undefined): OrderCreateItem['appointment'] =>
  hold?.hold_id
    ? {
        hold_id: hold.hold_id,
        staff_id: hold.staff_id ?? null,
        start_at: hold.start_at ?? null,
        end_at: hold.end_at ?? null,
      }
    : undefined

/** What an order is told about a line of the cart. */
export const toOrderCreateItem = (line: CartLine): OrderCreateItem => {
  const { appointment, extra, quantity } = line
  return {
    product_id: line.product.id,
    quantity,
    modifiers: line.modifiers,
    doc_forms: listOf(line.doc_forms),
    cv_builder_id: extra?.cv_builder_id ?? null,
    travel_booking: extra?.travel_booking,
    ogt_claim_id: extra?.ogt?.claim_id,
    appointment: hourOf(appointment),
  }
}
