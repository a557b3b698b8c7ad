import { formatAmount } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { Product } from '@/store/records'
import { measureOf } from '@/store/stock/stockUnits'
import { cleanAmount } from '@/ui/fields/cleanAmount'

type Unit = string | null | undefined

/** "2,50 kg"; without a unit, only the figure. */
export const withUnit = (quantity: unknown, unit: Unit): string =>
  unit ? `${formatAmount(quantity)} ${unit}` : formatAmount(quantity)

/** Whether a product is counted by variants. Then only their stock can be sold, not the product's own. */
export const isCountedByVariants = (product: Product | null | undefined): boolean =>
  product?.has_modifiers !== false &&
  (product?.modifiers ?? []).some(({ tracks_stock }) => tracks_stock)

const isInKilosOrLitres = (unit: Unit) => measureOf(unit)?.parts === 1

/** The decimals of a field with a known unit: "12,500" is 12.5 in litres, but over a thousand in pieces. */
export const decimalsIn = (unit: Unit) => (isInKilosOrLitres(unit) ? 3 : 2)

/**
 * Reads a typed quantity with the unit chosen beside it: "1.250" is 1.25 in kg, but 1250 in g. A comma always
 * begins decimals, as the unit may be chosen later.
 */
export const quantityIn = (typed: string, unit: Unit): string =>
  cleanAmount(typed, 6, isInKilosOrLitres(unit) ? '' : '.')

/** A stored quantity as text for a field, the same for every unit. */
export const typedQuantity = (quantity: unknown): string =>
  String(toNumber(quantity, '')).replace('.', ',')
