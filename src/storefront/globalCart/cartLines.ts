import { timeHere } from '@/core/dates/backendClock'
import { groupsOf } from '@/core/groups'
import { toCents } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import type {
  AppointmentHold,
  CartLine,
  CartStoreGroup,
  DocFormEntry,
  LineExtra,
} from '@/store/orders/cartRecords'
import { goodsKey } from '@/store/products/goodsKey'
import { basePriceUsd, cartLineTotal, cartLineUnitPrice } from '@/store/products/prices'
import type { Product, ProductModifier, StoreSettings } from '@/store/records'
import { displayCurrenciesOf } from '@/store/storeTraits'

/** A store, as far as it is known where something is added to the cart. */
export interface CartStore {
  id?: WireId
  name?: string
  slug?: string
  settings?: StoreSettings
}

/** What goes into the cart. By default that is one unit of a product without options. */
export interface CartAddition {
  product: Product
  quantity?: number
  modifiers?: ProductModifier[]
  /** The store; by default the one that the product names. */
  store?: CartStore
  docForms?: DocFormEntry[]
  appointment?: AppointmentHold | null
  extra?: LineExtra | null
  /** The signature of the line that it replaces, in the same place. */
  replaces?: string
  /** The toast's text, if it says more than that the product was added. */
  notice?: string
}

const randomEnding = () =>
  Array.from({ length: 5 }, () => Math.floor(Math.random() * 36).toString(36)).join('')

/** Lines with answers, a slot, passengers, a CV or an offer of their own never merge. */
const isUnique = ({ docForms, appointment, extra }: CartAddition): boolean =>
  Boolean(docForms?.length) ||
  Boolean(appointment?.hold_id) ||
  Boolean(extra?.travel_booking || extra?.cv_builder_id || extra?.ogt)

export const priced = (line: CartLine): CartLine => ({
  ...line,
  unitPrice: cartLineUnitPrice(line),
  totalPrice: cartLineTotal(line),
})

/** Adds a product, to the line that holds the same choice when there is one. */
export function addLine(
  lines: CartLine[],
  addition: CartAddition,
): { lines: CartLine[]; merged: boolean } {
  const { product, quantity = 1, modifiers = [], store = {}, docForms = [] } = addition
  const plain = goodsKey({ id: product.id, modifiers })
  const replaced = lines.find((line) => line.signature === addition.replaces)
  const others = lines.filter((line) => line !== replaced)
  const signatureOf = () => {
    if (!isUnique(addition)) return plain
    // The same goods keep their signature: an order of them may be on its way.
    const isSame =
      replaced && goodsKey({ id: replaced.product_id, modifiers: replaced.modifiers }) === plain
    return isSame ? replaced.signature : `${plain}-${randomEnding()}`
  }
  const signature = signatureOf()
  if (others.some((line) => line.signature === signature)) {
    const grown = (line: CartLine) =>
      line.signature === signature ? priced({ ...line, quantity: line.quantity + quantity }) : line
    return { lines: others.map(grown), merged: true }
  }
  const line: CartLine = {
    signature,
    product,
    product_id: product.id,
    name: product.name,
    image_url: product.image_url ?? null,
    image_thumb_url: product.image_thumb_url ?? null,
    price: basePriceUsd(product),
    unitPrice: 0,
    quantity,
    modifiers,
    doc_forms: docForms.length > 0 ? docForms : {},
    appointment: addition.appointment ?? null,
    extra: addition.extra ?? null,
    totalPrice: 0,
    currency: product.currency ?? 'USD',
    store_id: store.id ?? product.store_id ?? '',
    store_slug: store.slug ?? product.store_slug ?? '',
    store_name: store.name ?? product.store_name ?? '',
    store_display_currencies: displayCurrenciesOf(store.settings),
    // A corrected line keeps its time: it may have been paid by transfer already.
    added_at: replaced?.added_at ?? new Date().toISOString(),
  }
  const next = replaced
    ? lines.map((one) => (one === replaced ? priced(line) : one))
    : [...lines, priced(line)]
  return { lines: next, merged: false }
}

/** The highest quantity of a line: each unit more needs an hour, a passenger or an offer of its own. */
export const maxQuantity = ({ appointment, extra, quantity }: CartLine): number | undefined =>
  appointment?.hold_id || extra?.travel_booking
    ? quantity
    : extra?.ogt && (extra.ogt.quantity ?? quantity)

/** A trip's booking follows the quantity: a seat that is given up takes its passenger along. */
function withQuantity(line: CartLine, quantity: number): CartLine {
  const trip = line.extra?.travel_booking
  if (!trip) return priced({ ...line, quantity })
  const travel_booking = {
    ...trip,
    seats: quantity,
    passengers: trip.passengers.slice(0, quantity),
  }
  return priced({ ...line, quantity, extra: { ...line.extra, travel_booking } })
}

/** Changes a line's quantity. At 0 the line is removed, and a store's delivery with the last of its goods. */
export function changeQuantity(lines: CartLine[], signature: string, delta: number): CartLine[] {
  const changed = lines.flatMap((line) => {
    if (line.signature !== signature) return [line]
    const quantity = Math.min(line.quantity + delta, maxQuantity(line) ?? Infinity)
    return quantity > 0 ? [withQuantity(line, quantity)] : []
  })
  const goods = changed.filter(({ is_delivery }) => !is_delivery)
  return changed.filter((line) => !line.is_delivery || goods.some(isOfStore(line.store_id)))
}

/** Puts removed lines back, with their store's delivery, unless they are there again. */
export const putBack = (lines: CartLine[], gone: readonly CartLine[]): CartLine[] => [
  ...lines,
  ...gone.filter(
    (line) =>
      !lines.some(({ signature, is_delivery, store_id }) =>
        line.is_delivery ? is_delivery && store_id === line.store_id : signature === line.signature,
      ),
  ),
]

export const hasBegun = (appointment: AppointmentHold | null, now: number): boolean =>
  timeHere(appointment?.start_at) <= now

/** Whether somebody else may have taken the hour, or it has begun. */
export const hasLapsed = (appointment: AppointmentHold | null, now: number): boolean =>
  (appointment?.held_until ?? Infinity) <= now || hasBegun(appointment, now)

export const isOfStore =
  (storeId: WireId) =>
  (line: CartLine): boolean =>
    sameId(line.store_id, storeId)

/** Whether the cart still holds any of a store's goods from before `since`. */
export const isStillInCart = (cart: readonly CartLine[], storeId: WireId, since: number): boolean =>
  cart.filter(isOfStore(storeId)).some(({ added_at }) => !(Date.parse(added_at) > since))

/** How many of each product the cart holds, with any options. */
export function unitsByProduct(lines: readonly CartLine[]): Map<string, number> {
  const units = new Map<string, number>()
  for (const { product, product_id, quantity } of lines) {
    const id = String(product?.id ?? product_id)
    units.set(id, (units.get(id) ?? 0) + quantity)
  }
  return units
}

/** The lines by store, in the order in which the stores came into the cart. */
export const groupByStore = (lines: readonly CartLine[]): CartStoreGroup[] =>
  groupsOf(lines, ({ store_id }) => store_id || 'unknown').map(([store_id, items]) => ({
    store_id,
    store_slug: items[0]!.store_slug,
    store_name: items[0]!.store_name,
    items,
    subtotal: items.reduce((sum, line) => toCents(sum + cartLineTotal(line)) / 100, 0),
  }))

/** Whether a line takes more than a press to add again: it has forms, travellers or an offer. */
export const isHardToReplace = ({ doc_forms, extra }: CartLine): boolean =>
  (Array.isArray(doc_forms) && doc_forms.length > 0) || Boolean(extra?.travel_booking || extra?.ogt)
