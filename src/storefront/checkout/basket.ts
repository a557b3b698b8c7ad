import { storeClock } from '@/core/dates/venezuela'
import { formatDate, formatDateTime, formatTime, formatUsd } from '@/core/format'
import { getBackendErrorMessage } from '@/core/net/failures'
import { toCents } from '@/core/numbers'
import { plainText } from '@/core/search'
import { sameId, type WireId } from '@/core/wire'
import { withoutTags } from '@/documents/triggers'
import { amountText, optionText } from '@/options/optionText'
import type { CartLine } from '@/store/orders/cartRecords'
import { isGivenAway } from '@/store/products/modifierSelection'
import { basePriceUsd, sumOfLines, unitPriceUsd } from '@/store/products/prices'
import { bookingOf, tripOf } from '@/store/products/trips'
import type { Product } from '@/store/records'
import { demandsOf, shortages } from '@/store/stock/stock'
import type { StoreCatalogue } from '@/store/storeBySlug'
import { TAKES_NO_ORDERS, takesOrders } from '@/store/storeTraits'
import { changeQuantity, hasLapsed, priced } from '../globalCart/cartLines'
import type { Place } from './keptPlaces'
import { PICKUP, placeAt } from './places'
import type { QuotedDelivery } from './useDeliveryQuote'

/** A line that has changed since it was chosen: it has another name, or no offer any more. */
export interface Changed {
  /** Its text among the obstacles. */
  text: string
  /** The line as it is sold today. */
  line: CartLine
}

/** The goods of one store in the cart, as the store sells them today. */
export interface Goods {
  storeId: WireId
  /** The lines without the delivery. */
  items: CartLine[]
  deliveryLine: CartLine | undefined
  /** What the items cost, in dollars. */
  subtotal: number
  /** What the store is known not to accept, each as a sentence. */
  obstacles: string[]
  /** The obstacles that the buyer can accept. */
  changed: Changed[]
}

/** The order for one store's lines. Cart, payment and "Mi Bolso" all show and send this. */
export interface Basket extends Goods {
  /** The items and the delivery line. */
  lines: CartLine[]
  place: Place
  quote: QuotedDelivery
  /** What the delivery costs, in dollars. */
  fee: number
  total: number
  /** Why it can't be ordered as it is; null when it can. */
  refusal: string | null
}

function asSold(line: CartLine, product: Product, modifiers = line.modifiers): CartLine {
  const sold = { ...line, product, modifiers, name: product.name, price: basePriceUsd(product) }
  const [trip, booking] = [tripOf(product), line.extra?.travel_booking]
  if (!trip || !booking) return priced(sold)
  // The ticket shows the trip's current times.
  const travel_booking = { ...booking, metadata: bookingOf(trip, []).metadata }
  return priced({ ...sold, extra: { ...line.extra, travel_booking } })
}

/** What a traveller plans by: day, times and places. */
function itineraryOf(product: Product): (string | null | undefined)[] {
  const { destination, meeting_point, ...plan } = tripOf(product) ?? {}
  const [departure, ending] = [plan.departure_at, plan.return_at].map(storeClock)
  return [
    formatDate(departure),
    departure && `Salida ${formatTime(departure)}`,
    ending && `Retorno ${formatDate(ending)}`,
    destination,
    meeting_point,
  ]
}

/** The line at the store's current price, and what of it is no longer sold. Lines may be days old. */
function renewed(line: CartLine, products: readonly Product[]): { line: CartLine; gone: string[] } {
  const product = products.find(({ id }) => sameId(id, line.product.id))
  if (!product) return { line, gone: [line.name] }
  const gone: string[] = []
  const modifiers = line.modifiers.map((chosen) => {
    const option = product.modifiers?.find(({ id }) => sameId(id, chosen.id))
    if (!option) gone.push(`${product.name} (${chosen.name})`)
    return option ?? chosen
  })
  // A trip without a date any more may have been called off.
  const [day] = itineraryOf(line.product)
  if (day && !itineraryOf(product)[0]) gone.push(`${product.name} (${day})`)
  // If it is sold by weight since then, it costs nothing without an option.
  const isFree = !line.extra?.ogt && isGivenAway(product, [{ ...line, modifiers }])
  if (isFree && gone.length === 0) gone.push(product.name)
  return { line: asSold(line, product, modifiers), gone }
}

/**
 * What has another name now, as when a store writes tomorrow's dish over today's. Accents and "#"
 * commands don't count. For a trip, a new day, time or place counts, too: its traveller would miss it.
 */
function renamedIn(chosen: CartLine, line: CartLine): Changed[] {
  const change = (from: string, to: string, of = ` (${line.name})`) =>
    plainText(from).trim() === plainText(to).trim() ? [] : [`${from} → ${to}${of}`]
  const [before, now] = [itineraryOf(chosen.product), itineraryOf(line.product)]
  const changes = [
    ...change(withoutTags(chosen.product.name), withoutTags(line.name), ''),
    ...before.flatMap((term, index) => {
      const next = now[index]
      return term && next ? change(term, next) : []
    }),
    ...chosen.modifiers.flatMap((option, index) => {
      const next = line.modifiers[index]!
      // An amount that the store has only now added to the option is no change.
      const isWeighed = amountText(option) !== '' && amountText(next) !== ''
      const [was, is] = [option, next].map((one) =>
        isWeighed ? optionText(one) : withoutTags(one.name),
      )
      return change(was!, is!)
    }),
  ]
  return changes.length > 0 ? [{ text: `Cambió lo que elegiste: ${changes.join(', ')}`, line }] : []
}

/** An ended offer can be accepted without its discount, so that nothing has to be entered again. */
function endedOfferIn(
  chosen: CartLine,
  { name, product, modifiers }: CartLine,
  endedOffers: readonly WireId[],
): Changed[] {
  const { ogt, ...extra } = chosen.extra ?? {}
  if (!ogt || !endedOffers.includes(ogt.offer_id)) return []
  const price = formatUsd(unitPriceUsd(product, modifiers))
  const text = `La oferta de ${name} terminó: ahora cuesta ${price}.`
  return [{ text, line: { ...chosen, extra } }]
}

/** The chosen line with the names that its buyer accepts. Prices are asked about separately. */
export const asAccepted = (
  chosen: CartLine,
  { name, modifiers, product, extra }: CartLine,
): CartLine => ({
  ...chosen,
  name,
  extra: chosen.extra && { ...chosen.extra, ogt: extra?.ogt },
  product: {
    ...chosen.product,
    name,
    travel_plan_details: product.travel_plan_details,
  },
  modifiers,
})

function lapsedAppointment({ name, appointment }: CartLine, now: number): string[] {
  if (!hasLapsed(appointment, now)) return []
  const slot = `${name} (${formatDateTime(appointment?.start_at)})`
  return [`La reserva de ${slot} venció. Quítala del carrito y elige otro horario.`]
}

/** One store's goods. Without its catalogue the lines count as stored, and the back end decides. */
export function goodsOf(
  storeId: WireId,
  lines: readonly CartLine[],
  catalogue: StoreCatalogue | undefined,
  now: number,
  endedOffers: readonly WireId[] = [],
): Goods {
  const chosen = lines.filter((line) => !line.is_delivery)
  const today = chosen.map((line) =>
    catalogue ? renewed(line, catalogue.products) : { line, gone: [] },
  )
  const items = today.map(({ line }) => line)
  const changed = items.flatMap((line, index) => [
    ...renamedIn(chosen[index]!, line),
    ...endedOfferIn(chosen[index]!, line, endedOffers),
  ])
  const obstacles = new Set([
    ...(catalogue && !takesOrders(catalogue.store) ? [TAKES_NO_ORDERS] : []),
    ...today.flatMap(({ gone }) => gone.map((name) => `Ya no está disponible: ${name}`)),
    ...changed.map(({ text }) => text),
    ...shortages(demandsOf(catalogue?.products ?? [], items)),
    ...items.flatMap((line) => lapsedAppointment(line, now)),
  ])
  return {
    storeId,
    items,
    deliveryLine: lines.find((line) => line.is_delivery),
    subtotal: sumOfLines(items),
    obstacles: [...obstacles],
    changed,
  }
}

/** Where the goods go. If a fee was accepted, its line holds the place, also after a reload. */
export const placeOf = ({ deliveryLine }: Goods, chosen: Place = PICKUP): Place =>
  deliveryLine
    ? placeAt(deliveryLine.delivery_address ?? '', deliveryLine.delivery_quote?.coords)
    : chosen

function refusalOf({ items, obstacles }: Goods, { state, error }: QuotedDelivery): string | null {
  if (items.length === 0) return 'No hay productos de esta tienda en el carrito'
  if (obstacles[0]) return obstacles[0]
  if (state === 'asking') return 'Calculando el costo del delivery. Espera un momento.'
  if (state === 'failed') return getBackendErrorMessage(error, 'No se pudo cotizar el delivery')
  return null
}

/** The goods with their delivery. `quote` is the store's for exactly this place. */
export function basketOf(goods: Goods, place: Place, quote: QuotedDelivery): Basket {
  const accepted = goods.deliveryLine
  // The latest quote counts, because the goods may have changed since a fee was accepted.
  const fee = quote.fee ?? (accepted ? basePriceUsd(accepted.product) : 0)
  const deliveryLine = accepted && asSold(accepted, { ...accepted.product, price_usdt: fee })
  return {
    ...goods,
    deliveryLine,
    lines: deliveryLine ? [...goods.items, deliveryLine] : goods.items,
    place,
    quote,
    fee,
    total: toCents(goods.subtotal + fee) / 100,
    refusal: refusalOf(goods, quote),
  }
}

/** The cart without what was ordered. What was added while the order was on its way stays. */
export const withoutOrdered = (
  cart: CartLine[],
  ordered: readonly Pick<CartLine, 'signature' | 'quantity'>[],
): CartLine[] =>
  ordered.reduce(
    (rest, { signature, quantity }) => changeQuantity(rest, signature, -quantity),
    cart,
  )
