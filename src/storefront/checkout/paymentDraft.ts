import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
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
