import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import { passengersFor } from '@/store/products/trips'
import type { ShownProduct } from '../useProductDialog'
import { keepHour, readHour } from './heldHour'

type Entered = Pick<ShownProduct, 'typed' | 'passengers' | 'offer'>

const NOTHING: Entered = { typed: {}, passengers: passengersFor(1), offer: null }

const draftOf = (productId: WireId) => privateDraft<Entered>(`product:${productId}`, 'session')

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
