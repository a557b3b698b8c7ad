import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import { passengersFor } from '@/store/products/trips'
import type { ShownProduct } from '../useProductDialog'

type Entered = Pick<ShownProduct, 'typed' | 'passengers'>

const NOTHING: Entered = { typed: {}, passengers: passengersFor(1) }

const draftOf = (productId: WireId) => privateDraft<Entered>(`product:${productId}`, 'session')

const holdsText = (texts: object[]) => texts.some((one) => Object.values(one).some(Boolean))

/**
 * What somebody typed for a product waits in this tab until it is in the cart: they may look at
 * another product first, and a cheap phone drops the page behind its camera.
 */
export function keepEntered({ product, typed, passengers, line }: ShownProduct): void {
  // The cart has what belongs to its line.
  if (line !== null) return
  const named = holdsText(passengers) ? passengers : NOTHING.passengers
  const isEntered = named === passengers || holdsText(Object.values(typed))
  draftOf(product.id).write(isEntered ? { typed, passengers: named } : null)
}

export const readEntered = (productId: WireId): Entered => draftOf(productId).read() ?? NOTHING

export const forgetEntered = (productId: WireId): void => draftOf(productId).write(null)
