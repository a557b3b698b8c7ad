import { randomUUID } from 'node:crypto'
import { sameId } from '@/core/wire'
import type { Passenger } from '@/store/orders/cartRecords'
import type { OrderCreateItem } from '@/store/orders/orderRecords'
import type { EarlierTerms } from '@/store/orders/soldLines'
import { unitPriceUsd } from '@/store/products/prices'
import { bookingOf, tripOf } from '@/store/products/trips'
import { isTakenDown } from '../market/garageSeed.ts'
import { tripAtTable } from '../pos/tables.ts'
import { refuse } from '../server/refusal.ts'
import { soldProductIn } from '../server/stores.ts'
import type { StoredStore, World } from '../server/world.ts'
import { offerFor } from '../storefront/offers.ts'
import { isActive, pricedFor } from './onSale.ts'
import { discountFor } from './register.ts'
import { type NewOrder, type StoredItem } from './storedOrder.ts'

export interface PlacedLine {
  asked: OrderCreateItem
  earlier?: EarlierTerms
  item: StoredItem
}

const tripOn = ({ item }: PlacedLine) => item.travel_booking?.metadata.plan_id

/**
 * An order's lines. Neighbouring units with different earlier terms become one line again where
 * their price is the same.
 */
export function linesOf(world: World, store: StoredStore, order: NewOrder): PlacedLine[] {
  const lines: PlacedLine[] = []
  const lineOf = (asked: OrderCreateItem, earlier?: EarlierTerms): PlacedLine => ({
    asked,
    earlier,
    item: toOrderItem(world, store, order, asked, earlier),
  })
  for (const [index, asked] of order.items.entries()) {
    const line = lineOf(asked, order.earlier?.[index])
    const before = lines.at(-1)
    const isSame =
      // Only parts of one line share the same options object.
      before?.asked.modifiers === asked.modifiers &&
      before.item.price_usdt === line.item.price_usdt &&
      Boolean(before.item.holds_discount) === Boolean(line.item.holds_discount) &&
      before.earlier?.isEaten === line.earlier?.isEaten &&
      tripOn(before) === tripOn(line)
    if (isSame) {
      const quantity = before.asked.quantity + asked.quantity
      lines[lines.length - 1] = lineOf({ ...asked, quantity }, before.earlier)
    } else lines.push(line)
  }
  seatEachOnce(lines)
  return lines
}

/** Names each traveller on one line only: the parts of a split line all list every traveller. */
function seatEachOnce(lines: PlacedLine[]): void {
  const seated = new Set<Passenger>()
  for (const { item } of lines) {
    const { travel_booking: booking, quantity } = item
    if (!booking) continue
    booking.passengers = booking.passengers.filter((one) => !seated.has(one)).slice(0, quantity)
    for (const one of booking.passengers) seated.add(one)
  }
}

/** One line of an order at the store's own prices, never the client's. */
function toOrderItem(
  world: World,
  store: StoredStore,
  order: NewOrder,
  item: OrderCreateItem,
  earlier: EarlierTerms = {},
): StoredItem {
  // A table pays what it has eaten, and a corrected invoice what was bought, even if the product is gone.
  const isKnown = earlier.price !== undefined
  const product =
    soldProductIn(store, item.product_id) ?? refuse(400, 'Un producto ya no está disponible')
  const isForSale = store.products.includes(product) && isActive(product)
  if (!isKnown && (!isForSale || isTakenDown(world, store))) {
    return refuse(400, `Ya no está disponible: ${product.name}`)
  }
  if (!(item.quantity > 0)) return refuse(400, `Cantidad inválida: ${product.name}`)
  const { seller, customer } = order
  const priced = seller ? product : pricedFor(product, discountFor(world, store.id, customer))
  const modifiers = item.modifiers.map((chosen) => ({
    ...(priced.modifiers?.find(({ id }) => sameId(id, chosen.id)) ??
      (isKnown ? chosen : refuse(400, `"${chosen.name}" ya no está disponible: ${product.name}`))),
  }))
  const offer = offerFor(world, order, item, product.name)
  const trip = tripOf(product)
  const booking = trip && bookingOf(trip, item.travel_booking?.passengers ?? [])
  return {
    id: randomUUID(),
    product_id: product.id,
    product_name: product.name,
    quantity: item.quantity,
    price_usdt: earlier.price ?? unitPriceUsd(priced, modifiers, offer),
    holds_discount: seller ? earlier.holds_discount : true,
    modifiers,
    // The trip's current data count: a cart may be older than its date, and the market sends no travellers.
    travel_booking: booking && {
      ...booking,
      metadata:
        (earlier.isEaten ? tripAtTable(world, order, product) : earlier.trip) ?? booking.metadata,
      seats: item.quantity,
    },
    ogt_claim_id: item.ogt_claim_id,
    cv_builder_id: item.cv_builder_id,
  }
}
