import { sameId, type WireId } from '@/core/wire'
import type { Product } from '@/store/records'
import { changeQuantity, isOfStore } from '../cartLines'
import { sumOfLines } from '@/store/prices'
import type { CartLine } from '@/store/cartRecords'

/** One store's share of the cart: what its checkout is about. */
export interface Basket {
  lines: CartLine[]
  /** The lines without the delivery. */
  items: CartLine[]
  deliveryLine: CartLine | undefined
  /** What the items cost, in dollars. */
  subtotal: number
}

export function basketOf(cart: readonly CartLine[], storeId: WireId): Basket {
  const lines = cart.filter(isOfStore(storeId))
  const items = lines.filter((line) => !line.is_delivery)
  return {
    lines,
    items,
    deliveryLine: lines.find((line) => line.is_delivery),
    subtotal: sumOfLines(items),
  }
}

/** The cart at what a store asks now: its prices may have changed since a line was added. */
export const atCurrentPrices = (
  cart: readonly CartLine[],
  storeId: WireId,
  products: readonly Product[],
): CartLine[] =>
  cart.map((line) => {
    const product = products.find(({ id }) => sameId(id, line.product.id))
    if (!product || !isOfStore(storeId)(line)) return line
    const modifiers = line.modifiers.map(
      (chosen) => product.modifiers?.find(({ id }) => sameId(id, chosen.id)) ?? chosen,
    )
    return { ...line, product, modifiers }
  })

/** The cart without what was ordered. What was added while the order was on its way stays. */
export const withoutOrdered = (cart: CartLine[], ordered: readonly CartLine[]): CartLine[] =>
  ordered.reduce(
    (rest, { signature, quantity }) => changeQuantity(rest, signature, -quantity),
    cart,
  )
