/** The units in which stock is bought, counted and used. */
export const STOCK_UNITS = [
  { value: 'unit', label: 'Unidad' },
  { value: 'kg', label: 'Kilogramos (kg)' },
  { value: 'g', label: 'Gramos (g)' },
  { value: 'L', label: 'Litros (L)' },
  { value: 'ml', label: 'Mililitros (ml)' },
] as const

type Unit = string | null | undefined

const MEASURES = new Map<string, { base: 'kg' | 'L'; parts: number }>([
  ['kg', { base: 'kg', parts: 1 }],
  ['g', { base: 'kg', parts: 1000 }],
  ['l', { base: 'L', parts: 1 }],
  ['ml', { base: 'L', parts: 1000 }],
])

/** A weight's or volume's base unit, and how many of it make one; nothing for what is counted. */
export const measureOf = (unit: Unit) => MEASURES.get(unit?.trim().toLowerCase() ?? '')

/** Without the dust of binary fractions: 0.3 kg less three times 0.1 kg is none. */
export const tidyQuantity = (quantity: number): number => Number(quantity.toFixed(6))

/** A quantity in another unit. Between a weight, a volume and a count there is no rate: it stays. */
export function convertQuantity(quantity: number, from: Unit, to: Unit): number {
  const [source, target] = [measureOf(from), measureOf(to)]
  return source && source.base === target?.base
    ? (quantity * target.parts) / source.parts
    : quantity
}

/**
 * The unit in which a product is counted and priced, where an amount of it is given in another. One
 * without such a unit goes by the kilogram or litre: nobody counts cheese by the gram.
 */
export function countedIn(own: Unit, given: Unit): Unit {
  const base = measureOf(given)?.base
  return measureOf(own)?.base === base ? own : base
}

/** An amount of a product, as it is counted. */
export const amountOfProduct = (quantity: number, given: Unit, own: Unit): number =>
  convertQuantity(quantity, given, countedIn(own, given))
