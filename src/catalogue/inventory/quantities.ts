import { formatAmount } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { Product } from '@/store/records'
import { measureOf } from '@/store/stock/stockUnits'
import { cleanAmount } from '@/ui/fields/cleanAmount'

type Unit = string | null | undefined

/** "2,50 kg"; the figure alone for what has no unit. */
export const withUnit = (quantity: unknown, unit: Unit): string =>
  unit ? `${formatAmount(quantity)} ${unit}` : formatAmount(quantity)

/** Of such a product only its variants' own stock can be sold. */
export const isCountedByVariants = (product: Product | null | undefined): boolean =>
  product?.has_modifiers !== false &&
  (product?.modifiers ?? []).some(({ tracks_stock }) => tracks_stock)

const isInKilosOrLitres = (unit: Unit) => measureOf(unit)?.parts === 1

/** For a field whose unit is known: "12,500" are twelve and a half litres, and thousands of pieces. */
export const decimalsIn = (unit: Unit) => (isInKilosOrLitres(unit) ? 3 : 2)

/**
 * The amount in a quantity as it was typed, for a field beside which the unit is chosen: "1.250" are
 * 1.25 kg, but 1250 g. A comma always begins decimals, since the unit may follow.
 */
export const quantityIn = (typed: string, unit: Unit): string =>
  cleanAmount(typed, 6, isInKilosOrLitres(unit) ? '' : '.')

/** A stored quantity as somebody would type it, whatever the unit. */
export const typedQuantity = (quantity: unknown): string =>
  String(toNumber(quantity, '')).replace('.', ',')
