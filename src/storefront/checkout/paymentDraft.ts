import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import type { Begun } from './keptPayment'

export const paymentDraft = (storeId: WireId) =>
  privateDraft<Begun>(`payment:${storeId}`, 'session')

/** When something was last ordered from a store, in any tab. */
const lastOrder = (storeId: WireId) => privateDraft<number>(`ordered:${storeId}`)

/** What a payment that was begun before then still holds, as its reference, is used up. */
export const wasOrderedSince = (storeId: WireId, time: number): boolean =>
  (lastOrder(storeId).read() ?? 0) > time

const endings = new Set<(storeId: WireId) => void>()

export function watchEndedPayments(hear: (storeId: WireId) => void): () => void {
  endings.add(hear)
  return () => endings.delete(hear)
}

/** The store has its order, whichever checkout sent it: the next one is paid afresh. */
export function endPayment(storeId: WireId): void {
  paymentDraft(storeId).write(null)
  lastOrder(storeId).write(Date.now())
  for (const hear of endings) hear(storeId)
}
