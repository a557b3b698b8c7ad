import { listOf } from '@/core/wire'
import type { AppointmentHold, CartLine } from './cartRecords'
import type { OrderCreateItem } from './orderRecords'

/** A held hour, as the request for an order names it. */
export const hourOf = (hold: AppointmentHold | null | undefined): OrderCreateItem['appointment'] =>
  hold?.hold_id
    ? {
        hold_id: hold.hold_id,
        staff_id: hold.staff_id ?? null,
        start_at: hold.start_at ?? null,
        end_at: hold.end_at ?? null,
      }
    : undefined

/** A line of the cart, as the request for an order names it. */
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
