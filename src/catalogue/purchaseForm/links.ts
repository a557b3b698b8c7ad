import { plainText, searchIn } from '@/core/search'
import type { Product } from '@/store/records'
import type { Ingredient } from '@/store/stock/inventoryRecords'
import { measureOf } from '@/store/stock/stockUnits'
import {
  isInPackages,
  type LinePatch,
  normalizeUnit,
  type PurchaseInvoiceLine,
  UNLINKED,
} from './lines'

export const linkedToProduct = (line: PurchaseInvoiceLine, product: Product): LinePatch => ({
  ...UNLINKED,
  kind: 'product',
  product,
  searchTerm: product.name ?? '',
  sku: product.sku || line.sku,
})

export const linkedToIngredient = (ingredient: Ingredient): LinePatch => ({
  ...UNLINKED,
  kind: 'ingredient',
  ingredient,
  searchTerm: ingredient.name ?? '',
})

/** Whether a line's quantity can be converted to the unit, or both count pieces. */
const hasBaseOf = (line: PurchaseInvoiceLine, unit: Product['unit']) =>
  measureOf(line.unit)?.base === measureOf(unit)?.base

export const nameOf = (text: string | null | undefined) =>
  plainText(text ?? '')
    .trim()
    .replace(/\s+/g, ' ')

/** Links a line to the only product or ingredient of its name; to none if there are several. */
export function linkByName(
  line: PurchaseInvoiceLine,
  products: readonly Product[],
  ingredients: readonly Ingredient[],
): LinePatch {
  const wanted = nameOf(line.searchTerm)
  const isNamed = ({ name }: { name: string }) => wanted !== '' && nameOf(name) === wanted
  const [only, another] = [
    ...products.filter(isNamed).map((one) => ({ ...one, patch: linkedToProduct(line, one) })),
    ...ingredients.filter(isNamed).map((one) => ({ ...one, patch: linkedToIngredient(one) })),
  ]
  return only && !another && hasBaseOf(line, only.unit) ? only.patch : {}
}

export interface Suggestion {
  key: string
  name: string
  sku?: string | null
  kind: string
  patch: LinePatch
}

/** A linked line keeps its unit if that is a package or converts to the goods' own; else it takes that one. */
const unitFor = (line: PurchaseInvoiceLine, { unit }: Product | Ingredient) =>
  isInPackages(line) || (measureOf(line.unit) && hasBaseOf(line, unit))
    ? line.unit
    : normalizeUnit(unit)

const pickedIngredient = (line: PurchaseInvoiceLine, ingredient: Ingredient): LinePatch => ({
  ...linkedToIngredient(ingredient),
  unit: unitFor(line, ingredient),
})

/** Links a line to the ingredient that already has its name. */
export function knownIngredient(
  line: PurchaseInvoiceLine,
  ingredients: readonly Ingredient[],
): LinePatch | undefined {
  const namesakes = ingredients.filter(({ name }) => nameOf(name) === nameOf(line.searchTerm))
  const known = namesakes.find(({ unit }) => hasBaseOf(line, unit)) ?? namesakes[0]
  return known && pickedIngredient(line, known)
}

const MOST_SUGGESTIONS = 4
const searchByName = searchIn<{ name: string; sku?: string | null }>(({ name, sku }) => [name, sku])

/** Products and ingredients for a line's text, products first. */
export function suggestionsFor(
  line: PurchaseInvoiceLine,
  products: readonly Product[],
  ingredients: readonly Ingredient[],
): Suggestion[] {
  if (!line.searchTerm.trim()) return []
  const first = <Row>(rows: Row[]) => rows.slice(0, MOST_SUGGESTIONS)
  const fits = searchByName(line.searchTerm)
  return first<Suggestion>([
    ...first(products.filter(fits)).map((product) => ({
      key: `product-${product.id}`,
      name: product.name,
      sku: product.sku,
      kind: 'Producto',
      patch: { ...linkedToProduct(line, product), unit: unitFor(line, product) },
    })),
    ...first(ingredients.filter(fits)).map((ingredient) => ({
      key: `ingredient-${ingredient.id}`,
      name: ingredient.name,
      kind: 'Ingrediente',
      patch: pickedIngredient(line, ingredient),
    })),
  ])
}
