import { like, asNumber, or, record, asId } from '@/core/kept'
import { lastingDraft } from '@/core/session/lastingDraft'
import { sameId, type WireId } from '@/core/wire'
import { spareHour, spareHourFor } from '@/options/wishedHour'
import { type OfferPricing } from '@/store/orders/cartRecords'
import { keptPassengers } from '@/store/orders/keptGoods'
import { stillOffered } from '@/store/products/modifierSelection'
import { passengersFor } from '@/store/products/trips'
import type { Product } from '@/store/records'
import { hasLapsed } from '../globalCart/cartLines'
import type { ShownProduct } from '../useProductDialog'

type Entered = Pick<ShownProduct, 'typed' | 'passengers' | 'offer'>

const NOTHING: Entered = { typed: {}, passengers: passengersFor(1), offer: null }

const keptEntries = record<Entered>({
  typed: like({}),
  passengers: keptPassengers,
  offer: or(record<OfferPricing>({ offer_id: asId, claim_id: asId }), null),
})

/** By then it is another letter, another trip, and no offer. */
const LASTS_MS = 3 * 86_400_000

const draftOf = (productId: WireId) =>
  lastingDraft(`product:${productId}`, keptEntries, LASTS_MS, 'session')

type Chosen = Pick<ShownProduct, 'modifiers' | 'quantity'>

const keptChosen = record<Chosen & { id: WireId }>({
  id: asId,
  modifiers: like({}),
  quantity: or(asNumber, 1),
})

/** By then whoever opens it wants another. */
const OPEN_MS = 3_600_000

/**
 * What is chosen of the product that is open. A page that the phone has dropped opens it again, and who
 * had asked somebody which one they want would buy the usual one.
 */
const openChoice = () => lastingDraft('open-product', keptChosen, OPEN_MS, 'session')

export function keepChosen({ product: { id }, modifiers, quantity, line }: ShownProduct): void {
  openChoice().write(line === null ? { id, modifiers, quantity } : null)
}

export const forgetChosen = (): void => openChoice().write(null)

/** `wanted`: for how many it opens, where that was said before. A third traveller needs a seat, too. */
export function readChosen(product: Product, wanted?: number): Partial<Chosen> {
  const open = openChoice().read()
  const isSame = open && sameId(open.id, product.id) && (wanted ?? open.quantity) === open.quantity
  return isSame && stillOffered(product, open.modifiers) ? open : {}
}

const holdsText = (texts: object[]) => texts.some((one) => Object.values(one).some(Boolean))

/**
 * What somebody typed for a product, the offer that they took and the hour that is held for them wait
 * in this tab until it is in the cart: they may look at another product first, and a cheap phone drops
 * the page behind its camera.
 */
export function keepEntered(shown: ShownProduct): void {
  const { product, documents, passengers, offer, appointment, line } = shown
  // The cart has what belongs to its line.
  if (line !== null) return
  // Whoever signed in to buy has brought their confirmed answers along, and typed none here.
  const answers = documents.map(({ template_id, field_values }) => [template_id, field_values])
  const typed: Entered['typed'] = { ...Object.fromEntries(answers), ...shown.typed }
  if (appointment) spareHour(appointment, product.id)
  const hasSeats = offer !== null || holdsText(passengers)
  const seats = hasSeats ? passengers : NOTHING.passengers
  const entered = { typed, offer, passengers: seats }
  draftOf(product.id).write(hasSeats || holdsText(Object.values(typed)) ? entered : null)
}

export function readEntered(productId: WireId): Entered & Pick<ShownProduct, 'appointment'> {
  const hour = spareHourFor(productId)
  const appointment = hasLapsed(hour, Date.now()) ? null : hour
  return { ...(draftOf(productId).read() ?? NOTHING), appointment }
}

export const forgetEntered = (productId: WireId): void => draftOf(productId).write(null)
