import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import { PAYMENT_KEPT_MS } from '@/store/money/rates'

/** When a transfer to a store was begun: for all tabs, while the payment itself stays in its own. */
const openTransfer = (storeId: WireId) => privateDraft<number>(`transfer:${storeId}`)

export const endTransfer = (storeId: WireId): void => openTransfer(storeId).write(null)

/** Whoever comes back from the bank by another tab, or by the installed application, hears of it. */
export function beginTransfer(storeId: WireId): () => void {
  openTransfer(storeId).write(Date.now())
  return () => endTransfer(storeId)
}

export const hasOpenTransfer = (storeId: WireId): boolean =>
  Date.now() - (openTransfer(storeId).read() ?? 0) <= PAYMENT_KEPT_MS
