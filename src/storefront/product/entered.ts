import { privateDraft, tabArea } from '@/core/session/privateDraft'
import { readStoredJson, writeStored } from '@/core/storage'
import type { WireId } from '@/core/wire'
import type { AppointmentHold } from '@/store/orders/cartRecords'
import { passengersFor } from '@/store/products/trips'
import { hasLapsed } from '../globalCart/cartLines'
import type { ShownProduct } from '../useProductDialog'

type Entered = Pick<ShownProduct, 'typed' | 'passengers' | 'offer'>

const NOTHING: Entered = { typed: {}, passengers: passengersFor(1), offer: null }

const draftOf = (productId: WireId) => privateDraft<Entered>(`product:${productId}`, 'session')

/** No private draft, which a sign-in drops: a visitor who holds an hour must sign in to buy it. */
const hourKey = (productId: WireId) => `tq_held_hour_v1:${productId}`
const keepHour = (productId: WireId, hold: AppointmentHold | null) =>
  writeStored(hourKey(productId), hold, tabArea())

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

export function readEntered(productId: WireId): Entered & Pick<ShownProduct, 'appointment'> {
  const hold = readStoredJson<AppointmentHold>(hourKey(productId), tabArea())
  const appointment = hasLapsed(hold, Date.now()) ? null : hold
  return { ...(draftOf(productId).read() ?? NOTHING), appointment }
}

export function forgetEntered(productId: WireId): void {
  draftOf(productId).write(null)
  keepHour(productId, null)
}
