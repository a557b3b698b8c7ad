import { like, asNumber, or, record, asId } from '@/core/kept'
import { timedDraft } from '@/core/session/timedDraft'
import { sameId, type WireId } from '@/core/wire'
import { keepUnusedHold, unusedHoldFor } from '@/options/unusedHold'
import { type OfferPricing } from '@/store/orders/cartRecords'
import { keptPassengers } from '@/store/orders/keptGoods'
import { stillOffered } from '@/store/products/modifierSelection'
import { passengersFor } from '@/store/products/trips'
import type { Product } from '@/store/records'
import { hasLapsed } from '../globalCart/cartLines'
import type { ShownProduct } from '../useProductDialog'

type Entered = Pick<ShownProduct, 'typed' | 'passengers' | 'offer'>

const NOTHING: Entered = { typed: {}, passengers: passengersFor(1), offer: null }

export const keptEntries = record<Entered>({
  typed: like({}),
  passengers: keptPassengers,
  offer: or(record<OfferPricing>({ offer_id: asId, claim_id: asId }), null),
})

/** Kept for three days: after that it is mostly another letter or trip, and the offer has ended. */
const LASTS_MS = 3 * 86_400_000

const draftOf = (productId: WireId) =>
  timedDraft(`product:${productId}`, keptEntries, LASTS_MS, 'session')

type Chosen = Pick<ShownProduct, 'modifiers' | 'quantity'>

export const keptChosen = record<Chosen & { id: WireId }>({
  id: asId,
  modifiers: like({}),
  quantity: or(asNumber, 1),
})

/** Kept for an hour: after that, the product is mostly opened for something else. */
const OPEN_MS = 3_600_000

/**
 * The options of the open product. After a reload it opens with them again: with the usual
 * options, the buyer may order the wrong one.
 */
const openChoice = () => timedDraft('open-product', keptChosen, OPEN_MS, 'session')

export function keepChosen({ product: { id }, modifiers, quantity, line }: ShownProduct): void {
  openChoice().write(line === null ? { id, modifiers, quantity } : null)
}

export const forgetChosen = (): void => openChoice().write(null)

/**
 * The kept options of a product. `wanted` is the number of units that it opens for, if that is
 * known: options for two don't fit three travellers.
 */
export function readChosen(product: Product, wanted?: number): Partial<Chosen> {
  const open = openChoice().read()
  const isSame = open && sameId(open.id, product.id) && (wanted ?? open.quantity) === open.quantity
  return isSame && stillOffered(product, open.modifiers) ? open : {}
}

const holdsText = (texts: object[]) => texts.some((one) => Object.values(one).some(Boolean))

/**
 * What was typed for a product, its claimed offer and its held hour. They wait in this tab
 * until the product is in the cart: the buyer may look at another one first, and a cheap phone
 * drops the page behind its camera.
 */
export function keepEntered(shown: ShownProduct): void {
  const { product, documents, passengers, offer, appointment, line } = shown
  // A line of the cart keeps its own entries.
  if (line !== null) return
  // Confirmed answers are kept as typed text, too: a buyer who has just signed in brought them
  // along and typed none here.
  const answers = documents.map(({ template_id, field_values }) => [template_id, field_values])
  const typed: Entered['typed'] = { ...Object.fromEntries(answers), ...shown.typed }
  if (appointment) keepUnusedHold(appointment, product.id)
  const hasSeats = offer !== null || holdsText(passengers)
  const seats = hasSeats ? passengers : NOTHING.passengers
  const entered = { typed, offer, passengers: seats }
  draftOf(product.id).write(hasSeats || holdsText(Object.values(typed)) ? entered : null)
}

export function readEntered(productId: WireId): Entered & Pick<ShownProduct, 'appointment'> {
  const hour = unusedHoldFor(productId)
  const appointment = hasLapsed(hour, Date.now()) ? null : hour
  return { ...(draftOf(productId).read() ?? NOTHING), appointment }
}

export const forgetEntered = (productId: WireId): void => draftOf(productId).write(null)
