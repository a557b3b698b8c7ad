import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import type { Order } from '@/store/orders/orderRecords'
import type { Begun } from './keptPayment'

export const paymentDraft = (storeId: WireId) =>
  privateDraft<Begun>(`payment:${storeId}`, 'session')

interface Ordered extends Pick<Order, 'invoice_number'> {
  at: number
}

/** What was last ordered from a store, in any tab. */
export const lastOrder = (storeId: WireId) => privateDraft<Ordered>(`ordered:${storeId}`)

/** What a payment that was begun before then still holds, as its reference, is used up. */
export const wasOrderedSince = (storeId: WireId, time: number): boolean =>
  (lastOrder(storeId).read()?.at ?? 0) > time

const endings = new Set<(storeId: WireId) => void>()

export function watchEndedPayments(hear: (storeId: WireId) => void): () => void {
  endings.add(hear)
  return () => endings.delete(hear)
}

/** The store has its order, whichever checkout sent it: the next one is paid afresh. */
export function endPayment(storeId: WireId, invoice_number: Ordered['invoice_number']): void {
  paymentDraft(storeId).write(null)
  lastOrder(storeId).write({ at: Date.now(), invoice_number })
  for (const hear of endings) hear(storeId)
}
