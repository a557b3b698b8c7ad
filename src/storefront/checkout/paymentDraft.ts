import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import type { DeliveryLocation } from '@/store/orders/cartRecords'
import type { Begun } from './keptPayment'

export const paymentDraft = (storeId: WireId) =>
  privateDraft<Begun>(`payment:${storeId}`, 'session')

const endings = new Set<(storeId: WireId) => void>()

export function watchEndedPayments(hear: (storeId: WireId) => void): () => void {
  endings.add(hear)
  return () => endings.delete(hear)
}

/** The store has its order, whichever checkout sent it: the next one is paid afresh. */
export function endPayment(storeId: WireId): void {
  paymentDraft(storeId).write(null)
  for (const hear of endings) hear(storeId)
}

/** A store's delivery can also be given up in another store, or in "Mi Bolso". */
export function keepPlace(storeId: WireId, place: DeliveryLocation | null): void {
  const draft = paymentDraft(storeId)
  const begun = draft.read()
  if (begun) draft.write({ ...begun, place })
}
