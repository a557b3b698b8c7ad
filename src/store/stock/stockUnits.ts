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

/** The base unit of a weight or volume, and how many of the given unit make one; undefined for pieces. */
export const measureOf = (unit: Unit) => MEASURES.get(unit?.trim().toLowerCase() ?? '')

/** Rounds off what binary fractions leave over: 0.3 kg less three times 0.1 kg is 0. */
export const tidyQuantity = (quantity: number): number => Number(quantity.toFixed(6))

/** A quantity in another unit. Between weights, volumes and pieces it stays as it is: they have no rate. */
export function convertQuantity(quantity: number, from: Unit, to: Unit): number {
  const [source, target] = [measureOf(from), measureOf(to)]
  return source && source.base === target?.base
    ? (quantity * target.parts) / source.parts
    : quantity
}

/**
 * The unit in which a product is counted and priced, if an amount of it is given in `given`. Without a fitting
 * unit of its own, it is counted by the kilogram or litre.
 */
export function countedIn(own: Unit, given: Unit): Unit {
  const base = measureOf(given)?.base
  return measureOf(own)?.base === base ? own : base
}

/** An amount of a product, in the unit in which the product is counted. */
export const amountOfProduct = (quantity: number, given: Unit, own: Unit): number =>
  convertQuantity(quantity, given, countedIn(own, given))
