import { tabArea } from '@/core/session/privateDraft'
import { tabUserId } from '@/core/session/storedSession'
import { readStoredJson, writeStored } from '@/core/storage'
import type { WireId } from '@/core/wire'
import type { AppointmentHold } from '@/store/orders/cartRecords'
import { hasLapsed } from '../globalCart/cartLines'

interface HeldHour {
  hold: AppointmentHold
  /** Null for a visitor, who must sign in to buy it: a private draft would not outlast that. */
  holder: string | null
}

const hourKey = (productId: WireId) => `tq_held_hour_v1:${productId}`

/** The hour that is held for a service which isn't in the cart: whoever books it next may change it. */
export const keepHour = (productId: WireId, hold: AppointmentHold | null) =>
  writeStored(hourKey(productId), hold && { hold, holder: tabUserId() }, tabArea())

export function readHour(productId: WireId): AppointmentHold | null {
  const { hold, holder } = readStoredJson<HeldHour>(hourKey(productId), tabArea()) ?? {}
  const isTheirs = holder === null || holder === tabUserId()
  return hold && isTheirs && !hasLapsed(hold, Date.now()) ? hold : null
}
