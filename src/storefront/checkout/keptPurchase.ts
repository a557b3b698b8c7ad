/*
 * Checks the shape of a kept purchase before it is used again. Both forms need their parts; a
 * `bulk` key then selects the request for several stores, and without it a single order is
 * expected.
 */
import {
  allOf,
  anyRecord,
  asId,
  asNumber,
  asText,
  present,
  record,
  type Shape,
  wireRecord,
} from '@/core/kept'
import type { BulkOrder, BulkRequest, OrderCreateRequest } from '@/store/orders/orderRecords'
import type { Part, Purchase } from './purchase'

const parts = allOf(
  record<Part>({
    storeId: asId,
    storeName: asText,
    total: asNumber,
    lines: allOf(record<Part['lines'][number]>({ signature: asText, quantity: asNumber })),
    holdIds: allOf(asText),
  }),
)
/**
 * Items and payment fields only have to be present; their contents aren't checked here.
 */
const order = wireRecord<OrderCreateRequest>({
  items: allOf(present),
  payment_method: present,
  scheduled_order: present,
})
const bulk = record<BulkRequest>({
  orders: allOf(wireRecord<BulkOrder>({ store_id: asId, items: allOf(present) })),
  payment_method: present,
})
/** An order that lacks something is unreadable: without a line, the line would be ordered again. */
export const keptPurchase: Shape<Purchase> = (kept) =>
  'bulk' in anyRecord(kept) ? record({ parts, bulk })(kept) : record({ parts, order })(kept)
