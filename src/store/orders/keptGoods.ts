import { allOf, asId, asText, like, or, record, rowsOf, type Shape } from '@/core/kept'
import { listOf } from '@/core/wire'
import type { Product, ProductModifier } from '@/store/records'
import type { AppointmentHold, DocFormEntry, Passenger } from './cartRecords'

// The shapes that a buyer's cart and a till's drafts have in common on a device.

export const keptProduct = record<Product>({ id: asId, name: asText })
const option = record<ProductModifier>({ id: asId, name: or(asText, '') })
/** All options or none: without one, the goods and their price would be others. */
export const keptOptions: Shape<ProductModifier[]> = (kept) =>
  allOf(option)(listOf(kept as object).filter(Boolean))
export const keptHold = record<AppointmentHold>({ hold_id: asText })
export const keptForms = or(
  rowsOf(
    record<DocFormEntry>({
      template_id: asId,
      template_name: or(asText, ''),
      trigger_keyword: or(asText, ''),
      field_values: like({}),
    }),
  ),
  [],
)
export const keptPassengers = or(rowsOf(like<Passenger>({ full_name: '', document_id: '' })), [])
