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
    // Its menu may have changed since a table ordered: the kitchen reads today's name.
    if (same) lines[at] = { ...same, name: line.name, quantity: same.quantity + line.quantity }
    else lines.push(line)
  }
  return lines
}

/** An hour is booked for one: whoever comes along needs their own. */
export const mostUnitsOf = (appointment: PosCartLine['appointment']): number =>
  appointment ? 1 : Infinity

/** At 0 the line goes. */
export const withQuantity = (cart: Cart, line: PosCartLine, quantity: number): PosCartLine[] =>
  cart.flatMap((one) =>
    one !== line ? one : quantity > 0 ? { ...one, quantity, typed: undefined } : [],
  )

export const WHOLE_ONLY = 'Solo cantidades enteras'

/** "1,35" of what is sold by the kilogram: the way on for who weighs the goods. */
export const isFraction = ({ typed }: PosCartLine): boolean =>
  /^\s*\d*[.,]\d+\s*$/.test(typed ?? '')

/** What isn't a whole number stays as typed: read as one, "1,5" would be 15. */
export function withTyped(cart: Cart, line: PosCartLine, typed: string): PosCartLine[] {
  const units = /^\s*\d+\s*$/.test(typed) ? Number(typed) : 0
  return units > 0
    ? withQuantity(cart, line, Math.min(units, mostUnitsOf(line.appointment)))
    : cart.map((one) => (one === line ? { ...one, typed } : one))
}

/** A field is emptied on the way to another number, so its line goes only once it is left so. */
export const isEmptied = ({ typed }: PosCartLine): boolean =>
  typed !== undefined && /^0*$/.test(typed.trim())

/** What is left of a cart, unit by unit, once these have gone from it. */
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

/** The units that both have. */
export const shared = (cart: Cart, other: Cart): PosCartLine[] =>
  without(cart, without(cart, other))

export const holdsAllOf = (cart: Cart, other: Cart): boolean => without(other, cart).length === 0
export const isSameGoods = (a: Cart, b: Cart): boolean => holdsAllOf(a, b) && holdsAllOf(b, a)

/** Does to a cart what was done to its account, where what others took is first what it left there. */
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

/** The cart at the prices that it will be invoiced at, and what has changed in it since. */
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
    // Neither a table's account nor an invoice keeps a price in Fires: the product's is right while
    // that in dollars is.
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

/** An invoice's lines as they are rung up again. */
export const linesOfInvoice = (
  sold: readonly SoldLine[],
  products: readonly Product[],
): PosCartLine[] =>
  sold.map(({ holds_discount: _, trip: __, ...line }) => ({
    ...products.find(({ id }) => sameId(id, line.id)),
    ...line,
  }))
