import { toCents } from '@/core/numbers'
import { sameId } from '@/core/wire'
import { isPlain, partedByPrice, type SoldLine } from '@/store/orders/soldLines'
import { goodsKey } from '@/store/products/goodsKey'
import { unitPriceUsd } from '@/store/products/prices'
import type { Product } from '@/store/records'
import type { PosCartLine } from '../tillRecords'

export type Cart = readonly PosCartLine[]

export const lineTotal = ({ price_usdt, quantity }: PosCartLine): number =>
  (toCents(price_usdt) * quantity) / 100
export const subtotalOf = (cart: Cart): number =>
  toCents(cart.reduce((sum, line) => sum + lineTotal(line), 0)) / 100
export const unitsIn = (cart: Cart): number => cart.reduce((sum, line) => sum + line.quantity, 0)

type Choice = Partial<
  Pick<PosCartLine, 'quantity' | 'typed' | 'modifiers' | 'doc_forms' | 'appointment'>
>

export const lineOf = (
  product: Product,
  { quantity = 1, typed, modifiers = [], doc_forms = [], appointment = null }: Choice = {},
): PosCartLine => ({
  ...product,
  price_usdt: unitPriceUsd(product, modifiers),
  quantity,
  typed,
  modifiers,
  doc_forms,
  appointment,
})

export function addToPosCart(cart: Cart, added: Cart): PosCartLine[] {
  const lines = [...cart]
  for (const line of added) {
    const at = lines.findIndex(
      (one) =>
        isPlain(line) &&
        isPlain(one) &&
        goodsKey(one) === goodsKey(line) &&
        one.price_usdt === line.price_usdt,
    )
    const same = lines[at]
    // The newer name counts, because the kitchen reads it: the menu may have changed since a table ordered.
    if (same) lines[at] = { ...same, name: line.name, quantity: same.quantity + line.quantity }
    else lines.push(line)
  }
  return lines
}

/** An appointment is for one person: each companion needs their own. */
export const mostUnitsOf = (appointment: PosCartLine['appointment']): number =>
  appointment ? 1 : Infinity

/** Sets a line's quantity. At 0 the line is removed. */
export const withQuantity = (cart: Cart, line: PosCartLine, quantity: number): PosCartLine[] =>
  cart.flatMap((one) =>
    one !== line ? one : quantity > 0 ? { ...one, quantity, typed: undefined } : [],
  )

export const WHOLE_ONLY = 'Solo cantidades enteras'

/** Whether a fraction such as "1,35" was typed. The till then says how to sell goods by weight. */
export const isFraction = ({ typed }: PosCartLine): boolean =>
  /^\s*\d*[.,]\d+\s*$/.test(typed ?? '')

/** Anything but a whole number stays as typed: read as a number, "1,5" becomes 15. */
export function withTyped(cart: Cart, line: PosCartLine, typed: string): PosCartLine[] {
  const units = /^\s*\d+\s*$/.test(typed) ? Number(typed) : 0
  return units > 0
    ? withQuantity(cart, line, Math.min(units, mostUnitsOf(line.appointment)))
    : cart.map((one) => (one === line ? { ...one, typed } : one))
}

/** An emptied field removes its line only once it is left: often another number follows. */
export const isEmptied = ({ typed }: PosCartLine): boolean =>
  typed !== undefined && /^0*$/.test(typed.trim())

/** What is left of a cart after these units are taken out. */
export function without(
  cart: Cart,
  gone: readonly Pick<PosCartLine, 'id' | 'modifiers' | 'quantity'>[],
): PosCartLine[] {
  const owed = new Map<string, number>()
  for (const line of gone) owed.set(goodsKey(line), (owed.get(goodsKey(line)) ?? 0) + line.quantity)
  return cart.flatMap((line) => {
    const due = owed.get(goodsKey(line)) ?? 0
    owed.set(goodsKey(line), Math.max(0, due - line.quantity))
    return due < line.quantity ? { ...line, quantity: line.quantity - due } : []
  })
}

/** The units that both carts have. */
export const shared = (cart: Cart, other: Cart): PosCartLine[] =>
  without(cart, without(cart, other))

export const holdsAllOf = (cart: Cart, other: Cart): boolean => without(other, cart).length === 0
export const isSameGoods = (a: Cart, b: Cart): boolean => holdsAllOf(a, b) && holdsAllOf(b, a)

/**
 * Makes the same change to a cart as was made to its table's account. Units that others took
 * off come first from those that the cart has left there.
 */
export const withChange = (cart: Cart, before: Cart, after: Cart): PosCartLine[] =>
  addToPosCart(
    without(cart, without(without(before, after), without(before, cart))),
    without(after, before),
  )

export interface PriceChange {
  name: string
  from: number
  to: number
}

/** The cart at the prices that it will be invoiced at, and which prices have changed. */
export function atTodaysPrices(
  cart: Cart,
  account: Cart,
  products: readonly Product[],
  sold: readonly SoldLine[] = [],
): { cart: PosCartLine[]; changes: PriceChange[] } {
  const changes: PriceChange[] = []
  const priced = partedByPrice(cart, account, sold).map(({ line, price }) => {
    const product = products.find(({ id }) => sameId(id, line.id))
    const modifiers = line.modifiers.map(
      (chosen) => product?.modifiers?.find(({ id }) => sameId(id, chosen.id)) ?? chosen,
    )
    const today = product && lineOf(product, { ...line, modifiers })
    // Table accounts and invoices hold no price in Fires. The product's is right as long as the
    // price in dollars is the same.
    const now =
      price === undefined || price === today?.price_usdt
        ? today
        : { ...line, price_fires: null, price_usdt: price }
    if (!now) return line
    const [from, to] = [line.price_usdt, now.price_usdt]
    if (from !== to) changes.push({ name: line.name, from, to })
    return now
  })
  return { cart: addToPosCart([], priced), changes }
}

/** An invoice's lines, as they stand on the counter again. */
export const linesOfInvoice = (
  sold: readonly SoldLine[],
  products: readonly Product[],
): PosCartLine[] =>
  sold.map(({ holds_discount: _, trip: __, ...line }) => ({
    ...products.find(({ id }) => sameId(id, line.id)),
    ...line,
  }))
