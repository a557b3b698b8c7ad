import { privateDraft, tabArea } from '@/core/session/privateDraft'
import { tabUserId } from '@/core/session/storedSession'
import { readStoredJson, writeStored } from '@/core/storage'
import type { WireId } from '@/core/wire'
import type { AppointmentHold } from '@/store/orders/cartRecords'
import { passengersFor } from '@/store/products/trips'
import { hasLapsed } from '../globalCart/cartLines'
import type { ShownProduct } from '../useProductDialog'

type Entered = Pick<ShownProduct, 'typed' | 'passengers' | 'offer'>

const NOTHING: Entered = { typed: {}, passengers: passengersFor(1), offer: null }

const draftOf = (productId: WireId) => privateDraft<Entered>(`product:${productId}`, 'session')

interface HeldHour {
  hold: AppointmentHold
  /** Null for a visitor, who must sign in to buy it: a private draft would not outlast that. */
  holder: string | null
}

const hourKey = (productId: WireId) => `tq_held_hour_v1:${productId}`
const keepHour = (productId: WireId, hold: AppointmentHold | null) =>
  writeStored(hourKey(productId), hold && { hold, holder: tabUserId() }, tabArea())

function readHour(productId: WireId): AppointmentHold | null {
  const { hold, holder } = readStoredJson<HeldHour>(hourKey(productId), tabArea()) ?? {}
  const isTheirs = holder === null || holder === tabUserId()
  return hold && isTheirs && !hasLapsed(hold, Date.now()) ? hold : null
}

const holdsText = (texts: object[]) => texts.some((one) => Object.values(one).some(Boolean))

/**
 * What somebody typed for a product, the offer that they took and the hour that is held for them wait
 * in this tab until it is in the cart: they may look at another product first, and a cheap phone drops
 * the page behind its camera.
 */
export function keepEntered(shown: ShownProduct): void {
  const { product, typed, passengers, offer, appointment, line } = shown
  // The cart has what belongs to its line.
  if (line !== null) return
  keepHour(product.id, appointment)
  const hasSeats = offer !== null || holdsText(passengers)
  const entered = { typed, offer, passengers: hasSeats ? passengers : NOTHING.passengers }
  draftOf(product.id).write(hasSeats || holdsText(Object.values(typed)) ? entered : null)
}

export const readEntered = (productId: WireId): Entered & Pick<ShownProduct, 'appointment'> => ({
  ...(draftOf(productId).read() ?? NOTHING),
  appointment: readHour(productId),
})

export function forgetEntered(productId: WireId): void {
  draftOf(productId).write(null)
  keepHour(productId, null)
}
