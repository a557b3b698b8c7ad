import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import { type Counter, soldTo } from './sale'

interface Shift {
  id: string
}

/** The shift that a till last saw open. */
export const shiftSeenAt = (storeId: WireId) =>
  privateDraft<Shift>(`shop:shift:${storeId}`, 'session')

/**
 * Whoever was named and ordered nothing has gone with their shift, also when its box was closed at the
 * order desk or another till: the next one's first sale is for others.
 */
export function noteShift(
  counter: Counter,
  seen: { read: () => Shift | null; write: (shift: Shift | null) => void },
  id: string | null,
): void {
  const last = seen.read()
  if (last && last.id !== id && counter.sale().cart.length === 0) {
    counter.change({ ...soldTo(null), delivery: null })
  }
  seen.write(id === null ? null : { id })
}
