import { like } from '@/core/kept'
import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import type { Order } from '@/store/orders/orderRecords'

export interface Ordered extends Pick<Order, 'invoice_number'> {
  at: number
}

/** The last order from a store, in any tab. */
export const lastOrder = (storeId: WireId) =>
  privateDraft(`ordered:${storeId}`, like<Ordered>({ at: 0, invoice_number: null }))

/**
 * Whether an order was placed after this time. If so, what is kept of a payment begun before
 * belongs to that order.
 */
export const wasOrderedSince = (storeId: WireId, time: number): boolean =>
  (lastOrder(storeId).read()?.at ?? 0) > time
