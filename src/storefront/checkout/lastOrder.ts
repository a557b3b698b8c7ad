import { like } from '@/core/kept'
import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import type { Order } from '@/store/orders/orderRecords'

export interface Ordered extends Pick<Order, 'invoice_number'> {
  at: number
}

/** What was last ordered from a store, in any tab. */
export const lastOrder = (storeId: WireId) =>
  privateDraft(`ordered:${storeId}`, like<Ordered>({ at: 0, invoice_number: null }))

/** What a payment that was begun before then still holds, as its reference, is used up. */
export const wasOrderedSince = (storeId: WireId, time: number): boolean =>
  (lastOrder(storeId).read()?.at ?? 0) > time
