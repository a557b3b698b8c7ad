import { tabArea } from '@/core/session/privateDraft'
import { tabUserId } from '@/core/session/storedSession'
import { readStoredJson, storedKeys, writeStored } from '@/core/storage'
import type { WireId } from '@/core/wire'
import { spareHour } from '@/options/wishedHour'
import type { AppointmentHold } from '@/store/orders/cartRecords'
import { hasLapsed } from '../globalCart/cartLines'

interface HeldHour {
  hold: AppointmentHold
  /** Null for a visitor, who must sign in to buy it: a private draft would not outlast that. */
  holder: string | null
}

const HOURS = 'tq_held_hour_v1:'
const hourKey = (productId: WireId) => HOURS + productId

/** The hour that is held for a service which isn't in the cart: whoever books it next may change it. */
export function keepHour(productId: WireId, hold: AppointmentHold | null): void {
  writeStored(hourKey(productId), hold && { hold, holder: tabUserId() }, tabArea())
  // Also for another service.
  if (hold) spareHour(hold)
}

/** Another one was taken in its place, maybe for another service. */
export function endHour(holdId: string | undefined): void {
  for (const key of storedKeys(HOURS, tabArea())) {
    const { hold } = readStoredJson<HeldHour>(key, tabArea()) ?? {}
    if (hold?.hold_id === holdId) writeStored(key, null, tabArea())
  }
}

export function readHour(productId: WireId): AppointmentHold | null {
  const { hold, holder } = readStoredJson<HeldHour>(hourKey(productId), tabArea()) ?? {}
  const isTheirs = holder === null || holder === tabUserId()
  return hold && isTheirs && !hasLapsed(hold, Date.now()) ? hold : null
}
