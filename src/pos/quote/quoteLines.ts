import { formatAmount, formatBs } from '@/core/format'
import { toCents } from '@/core/numbers'
import { optionText } from '@/options/optionText'
import { pricingGroup } from '@/store/products/modifierSelection'
import { unitPriceUsd } from '@/store/products/prices'
import type { Product } from '@/store/records'

export interface QuoteLine {
  product: Product
  quantity: number
}

/** A pizza whose sizes carry the price stands once for each: by itself it would be offered for nothing. */
export function quotable(product: Product): Product[] {
  const sizes = pricingGroup(product)?.options
  if (!sizes) return [product]
  return sizes.map((option) => ({
    ...product,
    id: `${product.id} ${option.id}`,
    name: `${product.name}, ${optionText(option)}`,
    price_usdt: unitPriceUsd(product, [option]),
  }))
}

/** A quote as it is kept: the products come again, at today's price. */
export type Units = readonly (readonly [id: string, quantity: number])[]

export const unitsOf = (lines: readonly QuoteLine[]): Units =>
  lines.map(({ product, quantity }) => [String(product.id), quantity])

export function linesFrom(units: Units, products: readonly Product[]): QuoteLine[] {
  const offered = new Map(products.flatMap(quotable).map((one) => [String(one.id), one]))
  return units.flatMap(([id, quantity]) => {
    const product = offered.get(id)
    return product ? { product, quantity } : []
  })
}

/** A new product goes last; at 0 its line goes. */
export function withUnits(lines: readonly QuoteLine[], product: Product, by: number): QuoteLine[] {
  const isIt = (line: QuoteLine) => line.product.id === product.id
  return (lines.some(isIt) ? lines : [...lines, { product, quantity: 0 }])
    .map((line) => (isIt(line) ? { ...line, quantity: line.quantity + by } : line))
    .filter(({ quantity }) => quantity > 0)
}

export const centsOf = (...lines: QuoteLine[]): number =>
  lines.reduce((sum, { product, quantity }) => sum + toCents(product.price_usdt) * quantity, 0)

export const inUsd = (cents: number): string => `${formatAmount(cents / 100)} USD`

/** What a line comes to. Until the day's rate is read, in dollars alone. */
export function spokenLine(line: QuoteLine, bsPerUsd: number | null): string {
  const cents = centsOf(line)
  return bsPerUsd === null
    ? inUsd(cents)
    : `${formatBs((cents / 100) * bsPerUsd)} (${inUsd(cents)})`
}
