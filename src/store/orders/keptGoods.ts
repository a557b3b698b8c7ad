import { like, rowsOf, or, record, asText, asId } from '@/core/kept'
import type { Product, ProductModifier } from '@/store/records'
import type { AppointmentHold, DocFormEntry, Passenger } from './cartRecords'

// The shapes that a buyer's cart and a till's drafts have in common on a device.

export const keptProduct = record<Product>({ id: asId, name: asText })
export const keptOptions = or(rowsOf(record<ProductModifier>({ id: asId, name: asText })), [])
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
