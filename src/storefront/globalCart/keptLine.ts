/*
 * Rebuilds a cart line from stored data of unknown shape. The product is completed first, since
 * the line takes its id, name and price from it; the other fields are then checked one by one, and
 * the unit and total prices are worked out anew.
 */
import {
  anyRecord,
  asId,
  asNumber,
  asText,
  like,
  or,
  present,
  record,
  type Shape,
} from '@/core/kept'
import { randomId } from '@/core/numbers'
import type { CartLine, LineExtra, OfferPricing, TravelBooking } from '@/store/orders/cartRecords'
import { keptForms, keptHold, keptOptions, keptPassengers } from '@/store/orders/keptGoods'
import { basePriceUsd } from '@/store/products/prices'
import type { Product } from '@/store/records'
import { priced } from './cartLines'

const trip = record<TravelBooking>({
  seats: asNumber,
  passengers: keptPassengers,
  metadata: like({}),
})
const offer = record<OfferPricing>({ offer_id: asId, claim_id: asId })
/**
 * A trip or an offer that can't be read becomes undefined by itself, so the other one is kept.
 */
const extra = record<LineExtra>({ travel_booking: or(trip, undefined), ogt: or(offer, undefined) })

/** The line's product, completed from the line. A line without any price is dropped: it would cost nothing. */
const productOf: Shape<Product> = (line) => {
  const { product_id: id, name, price: price_usdt, product } = anyRecord(line)
  // The stored product is spread last, so its own fields win and the line's only fill gaps.
  const known = record<Product>({ id: asId, name: or(asText, '') })({
    id,
    name,
    price_usdt,
    ...or(anyRecord, {})(product),
  })
  present(known.price_usdt ?? known.price)
  return known
}

const rest = like({
  image_url: null,
  image_thumb_url: null,
  currency: 'USD',
  store_slug: '',
  store_name: '',
  store_display_currencies: ['usdt'],
  added_at: '',
})

/** A line of the cart, as an earlier release may have stored it. */
export const keptLine: Shape<CartLine> = (kept) => {
  const line = anyRecord(kept)
  const product = productOf(line)
  // The checked fields come after the loosely read rest and override it. Both prices start at 0
  // only to complete the type, until priced fills them in.
  return priced({
    ...rest(line),
    signature: or(asText, randomId())(line.signature),
    product,
    product_id: product.id,
    name: product.name,
    price: basePriceUsd(product),
    unitPrice: 0,
    quantity: asNumber(line.quantity),
    modifiers: keptOptions(line.modifiers),
    doc_forms: Array.isArray(line.doc_forms) ? keptForms(line.doc_forms) : {},
    appointment: or(keptHold, null)(line.appointment),
    extra: or(extra, null)(line.extra),
    totalPrice: 0,
    store_id: or(asId, '')(line.store_id),
  })
}
