import { or, readKept, record, asText } from '@/core/kept'
import { randomId } from '@/core/numbers'
import { tabArea } from '@/core/session/privateDraft'
import { tabUserId } from '@/core/session/storedSession'
import { writeStored } from '@/core/storage'
import { sameId, type WireId } from '@/core/wire'
import type { AppointmentHold } from '@/store/orders/cartRecords'
import { keptHold } from '@/store/orders/keptGoods'

const KEY = 'tq_spare_hour_v1'

interface Wish {
  id: string
  hold?: AppointmentHold
  /** The service for which it is held, and the user; null for a visitor, who must sign in to buy it. */
  productId?: WireId
  holder?: string | null
}

export const keptWish = record<Wish>({ id: asText, hold: or(keptHold, undefined) })
const readWish = () => readKept(KEY, keptWish, tabArea())
const writeWish = (wish: Wish | null) => writeStored(KEY, wish, tabArea())

/**
 * The id under which the next hour is requested, until an answer names its hold. If an answer got lost, the
 * next request replaces that hour by this id; otherwise it would look taken to its own holder.
 */
export function nextHoldId(): string {
  const wish = readWish() ?? { id: randomId() }
  writeWish(wish)
  return wish.id
}

/** Remembers a held hour that is in no order, so that the next choice replaces it. */
export function keepUnusedHold(hold: AppointmentHold, productId?: WireId): void {
  // A hold that moves a sold hour isn't remembered: replacing it would release the sold hour, too.
  if (!hold.isMoved) writeWish({ id: hold.hold_id, hold, productId, holder: tabUserId() })
}

/** The remembered hour for a service, if the same user returns to buy it. */
export function unusedHoldFor(service: WireId): AppointmentHold | null {
  const { hold, productId, holder } = readWish() ?? {}
  const isTheirs = holder === null || holder === tabUserId()
  return hold && isTheirs && sameId(productId, service) ? hold : null
}

export function forgetUnusedHold(id: string): void {
  if (readWish()?.id === id) writeWish(null)
}
