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
  /** For which service it is held, and by whom: null for a visitor, who must sign in to buy it. */
  productId?: WireId
  holder?: string | null
}

const keptWish = record<Wish>({ id: asText, hold: or(keptHold, undefined) })
const readWish = () => readKept(KEY, keptWish, tabArea())
const writeWish = (wish: Wish | null) => writeStored(KEY, wish, tabArea())

/**
 * Names the next hour before it is held, until an answer has. One whose answer got lost would else
 * read as taken, to nobody but whom it is kept for.
 */
export function wishedHour(): string {
  const wish = readWish() ?? { id: randomId() }
  writeWish(wish)
  return wish.id
}

/** One that is held, and is in no order: the next choice changes it, or it would read as taken. */
export function spareHour(hold: AppointmentHold, productId?: WireId): void {
  // The hour that it was to replace would be free for others with it.
  if (!hold.isMoved) writeWish({ id: hold.hold_id, hold, productId, holder: tabUserId() })
}

/** It waits for whoever looks at something else before they buy its service. */
export function spareHourFor(service: WireId): AppointmentHold | null {
  const { hold, productId, holder } = readWish() ?? {}
  const isTheirs = holder === null || holder === tabUserId()
  return hold && isTheirs && sameId(productId, service) ? hold : null
}

export function forgetWishedHour(id: string): void {
  if (readWish()?.id === id) writeWish(null)
}
