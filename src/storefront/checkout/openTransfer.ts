import { useSyncExternalStore } from 'react'
import { asNumber } from '@/core/kept'
import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import { PAYMENT_KEPT_MS } from '@/store/money/rates'
import type { CartLine } from '@/store/orders/cartRecords'
import { isStillInCart } from '../globalCart/cartLines'

/** When a transfer to a store was begun. All tabs know it, while the payment itself stays in its own tab. */
const openTransfer = (storeId: WireId) => privateDraft(`transfer:${storeId}`, asNumber)

/** Noted for all tabs: a buyer may return from their bank in another one, or in the installed application. */
export const beginTransfer = (storeId: WireId): void => openTransfer(storeId).write(Date.now())

export const endTransfer = (storeId: WireId): void => openTransfer(storeId).write(null)

export function hasOpenTransfer(storeId: WireId, cart: readonly CartLine[]): boolean {
  const begunAt = openTransfer(storeId).read() ?? 0
  return Date.now() - begunAt <= PAYMENT_KEPT_MS && isStillInCart(cart, storeId, begunAt)
}

function watchOtherTabs(hear: () => void): () => void {
  window.addEventListener('storage', hear)
  return () => window.removeEventListener('storage', hear)
}

/** Which of these stores are being paid by transfer, also if that begins in another tab now. */
export function useOpenTransfers(storeIds: readonly WireId[], cart: readonly CartLine[]): WireId[] {
  const read = () => storeIds.map((id) => Number(hasOpenTransfer(id, cart))).join('')
  const marks = useSyncExternalStore(watchOtherTabs, read, read)
  return storeIds.filter((_, index) => marks[index] === '1')
}
