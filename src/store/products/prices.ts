import { toCents, toNumber } from '@/core/numbers'
import type { CartLine, OfferPricing } from '@/store/orders/cartRecords'
import type { Product, ProductModifier } from '@/store/records'

const inDollars = (amount: number) => toCents(amount) / 100

export const basePriceUsd = (product: Pick<Product, 'price' | 'price_usdt'>): number =>
  Math.max(0, toNumber(product.price) || toNumber(product.price_usdt))

/** What an option adds to the price. It covers the whole linked quantity. */
export const modifierPriceUsd = (modifier: ProductModifier): number =>
  toNumber(modifier.price_adjustment_usdt ?? modifier.price_adjustment)

/**
 * The price of one unit in dollars, with options and offer, in whole cents. Card, dialog, cart, payment and
 * order all use it, so they agree.
 */
export function unitPriceUsd(
  product: Pick<Product, 'price' | 'price_usdt'>,
  modifiers: readonly ProductModifier[] = [],
  offer?: Pick<OfferPricing, 'unit_price_override_usdt' | 'discount_percent'> | null,
): number {
  const fixed = toNumber(offer?.unit_price_override_usdt, null)
  if (fixed !== null && fixed >= 0) return inDollars(fixed)
  const price = modifiers.reduce(
    (sum, modifier) => sum + modifierPriceUsd(modifier),
    basePriceUsd(product),
  )
  const discount = Math.min(100, Math.max(0, toNumber(offer?.discount_percent)))
  return inDollars(price * (1 - discount / 100))
}

export const cartLineUnitPrice = (line: CartLine): number =>
  line.is_delivery
    ? basePriceUsd(line.product)
    : unitPriceUsd(line.product, line.modifiers, line.extra?.ogt)

export const cartLineTotal = (line: CartLine): number =>
  inDollars(cartLineUnitPrice(line) * line.quantity)

export const sumOfLines = (lines: readonly CartLine[]): number =>
  inDollars(lines.reduce((sum, line) => sum + cartLineTotal(line), 0))
