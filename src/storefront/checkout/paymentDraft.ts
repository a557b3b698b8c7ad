import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import type { DeliveryLocation } from '@/store/orders/cartRecords'
import type { Begun } from './keptPayment'

export const paymentDraft = (storeId: WireId) =>
  privateDraft<Begun>(`payment:${storeId}`, 'session')

/** A store's delivery can also be given up in another store, or in "Mi Bolso". */
export function keepPlace(storeId: WireId, place: DeliveryLocation | null): void {
  const draft = paymentDraft(storeId)
  const begun = draft.read()
  if (begun) draft.write({ ...begun, place })
}
