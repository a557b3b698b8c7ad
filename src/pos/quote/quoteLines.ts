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

/**
 * What can be quoted of a product. If its sizes carry the price it stands once for each size,
 * since by itself it costs nothing.
 */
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

/** What is quoted: product ids with their quantities. Prices are looked up, because they may have changed. */
export type Units = readonly (readonly [id: string, quantity: number])[]

export function linesFrom(units: Units, products: readonly Product[]): QuoteLine[] {
  const offered = new Map(products.flatMap(quotable).map((one) => [String(one.id), one]))
  return units.flatMap(([id, quantity]) => {
    const product = offered.get(id)
    return product ? { product, quantity } : []
  })
}

/** Changes a product's quantity. A new product goes last, and one at 0 is removed. */
export function withUnits(units: Units, { id }: Product, by: number): Units {
  const added = String(id)
  return (units.some(([one]) => one === added) ? units : [...units, [added, 0] as const])
    .map(([one, quantity]) => [one, one === added ? quantity + by : quantity] as const)
    .filter(([, quantity]) => quantity > 0)
}

export const centsOf = (...lines: QuoteLine[]): number =>
  lines.reduce((sum, { product, quantity }) => sum + toCents(product.price_usdt) * quantity, 0)

export const inUsd = (cents: number): string => `${formatAmount(cents / 100)} USD`

/** What a line costs, as it is said. Until the day's rate is read, in dollars only. */
export function spokenLine(line: QuoteLine, bsPerUsd: number | null): string {
  const cents = centsOf(line)
  return bsPerUsd === null
    ? inUsd(cents)
    : `${formatBs((cents / 100) * bsPerUsd)} (${inUsd(cents)})`
}
