import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import { passengersFor } from '@/store/products/trips'
import { hasLapsed } from '../globalCart/cartLines'
import type { ShownProduct } from '../useProductDialog'

type Entered = Pick<ShownProduct, 'typed' | 'passengers' | 'offer' | 'appointment'>

const NOTHING: Entered = {
  typed: {},
  passengers: passengersFor(1),
  offer: null,
  appointment: null,
}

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
  const hasSeats = offer !== null || holdsText(passengers)
  const isWorthKeeping = hasSeats || appointment !== null || holdsText(Object.values(typed))
  const entered = {
    typed,
    offer,
    appointment,
    passengers: hasSeats ? passengers : NOTHING.passengers,
  }
  draftOf(product.id).write(isWorthKeeping ? entered : null)
}

export function readEntered(productId: WireId): Entered {
  const entered = { ...NOTHING, ...draftOf(productId).read() }
  const isLost = hasLapsed(entered.appointment, Date.now())
  return isLost ? { ...entered, appointment: null } : entered
}

export const forgetEntered = (productId: WireId): void => draftOf(productId).write(null)
