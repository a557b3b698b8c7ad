import type { CartLine } from './cartRecords'
import type { OrderCreateItem } from './orderRecords'

/** What an order is told about a line of the cart. */
export const toOrderCreateItem = (line: CartLine): OrderCreateItem => {
  const { appointment, extra, quantity } = line
  return {
    product_id: line.product.id,
    quantity,
    modifiers: line.modifiers,
    doc_forms: Array.isArray(line.doc_forms) ? line.doc_forms : [],
    cv_builder_id: extra?.cv_builder_id ?? null,
    travel_booking: extra?.travel_booking,
    ogt_claim_id: extra?.ogt?.claim_id,
    appointment: appointment?.hold_id
      ? {
          hold_id: appointment.hold_id,
          staff_id: appointment.staff_id ?? null,
          start_at: appointment.start_at ?? null,
          end_at: appointment.end_at ?? null,
        }
      : undefined,
  }
}
