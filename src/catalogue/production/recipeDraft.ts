import { formatDecimals } from '@/core/format'
import { positive, randomId, toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import type { Product } from '@/store/records'
import type { Recipe, RecipeBody, RecipeItem } from '@/store/stock/inventoryRecords'
import { amountOfProduct, measureOf } from '@/store/stock/stockUnits'
import { quantityIn, typedQuantity } from '../inventory/quantities'

export interface ComponentRow {
  key: WireId
  type: RecipeItem['component_type']
  /** The id of an ingredient or a product, depending on `type`. */
  sourceId: string
  quantity: string
  unit: string
}

interface BaseInput {
  quantity: number
  unit: string
}

/** A recipe as typed. */
export interface RecipeDraft {
  name: string
  description: string
  /** The products that the recipe makes, the main one first; "" where none is chosen. */
  targets: string[]
  yieldsQuantity: string
  yieldsUnit: string
  yieldNotes: string
  components: ComponentRow[]
  /** A stored base input that differs from the sum of the components: it was measured, so it stays. */
  measuredInput: BaseInput | null
}

const EMPTY_ROW = { type: 'ingredient', sourceId: '', quantity: '' } as const

export const newComponentRow = (): ComponentRow => ({ ...EMPTY_ROW, key: randomId(), unit: 'kg' })

const amountIn = ({ quantity, unit }: Pick<ComponentRow, 'quantity' | 'unit'>) =>
  toNumber(quantityIn(quantity, unit))
const yieldOf = ({ yieldsQuantity: quantity, yieldsUnit: unit }: RecipeDraft) =>
  amountIn({ quantity, unit })

/**
 * Says how much one run adds to a stock that isn't counted by weight: 10 kg of cheese add 10 to a stock of
 * pieces, though it may be sold by 100 g.
 */
export function stockNote(draft: RecipeDraft, products: readonly Product[]): string | null {
  const product = products.find(({ id }) => sameId(id, draft.targets[0]))
  const base = measureOf(draft.yieldsUnit)?.base
  const made = yieldOf(draft)
  if (!product || !base || made <= 0 || measureOf(product.unit)) return null
  const added = amountOfProduct(made, draft.yieldsUnit, product.unit).toLocaleString('es-VE')
  return `Suma ${added} al stock de «${product.name}»: uno por ${base}. Si lo cuentas por 100 g o por pieza, elige «Unidad».`
}

function rowOf(item: RecipeItem, position: number): ComponentRow {
  const isProduct = item.component_type === 'product'
  return {
    key: item.id ?? `stored-${position}`,
    type: isProduct ? 'product' : 'ingredient',
    sourceId: String((isProduct ? item.product_id : item.ingredient_id) ?? ''),
    quantity: typedQuantity(item.quantity),
    unit: item.unit || 'unit',
  }
}

/** The weight of all components, a litre counting as a kilogram; in litres if all are liquid. */
function sumOfComponents(rows: readonly ComponentRow[]): BaseInput {
  const weighed = rows.flatMap((row) => {
    const [measure, quantity] = [measureOf(row.unit), amountIn(row)]
    return measure && quantity > 0 ? [{ ...measure, quantity }] : []
  })
  const total = weighed.reduce((sum, { quantity, parts }) => sum + quantity / parts, 0)
  const isLiquid = weighed.length > 0 && weighed.every(({ base }) => base === 'L')
  return { quantity: Number(total.toFixed(3)), unit: isLiquid ? 'L' : 'kg' }
}

export function draftOf(recipe: Recipe | null): RecipeDraft {
  const { target_products, base_input_quantity, base_input_unit, yield_notes } =
    recipe?.metadata ?? {}
  const components = recipe?.items?.length
    ? recipe.items.map(rowOf)
    : [{ ...EMPTY_ROW, key: 'first', unit: 'unit' }]
  const stored = { quantity: toNumber(base_input_quantity), unit: base_input_unit || 'kg' }
  const sum = sumOfComponents(components)
  const isTheSum = stored.unit === sum.unit && Math.abs(stored.quantity - sum.quantity) <= 0.001
  const targets = target_products?.length ? target_products : [recipe?.target_product_id ?? '']
  return {
    name: recipe?.name ?? '',
    description: recipe?.description ?? '',
    targets: targets.map(String),
    yieldsQuantity: typedQuantity(recipe?.yields_quantity),
    yieldsUnit: recipe?.yields_unit || 'unit',
    yieldNotes: yield_notes ?? '',
    components,
    measuredInput: stored.quantity > 0 && !isTheSum ? stored : null,
  }
}

const baseInputOf = (draft: RecipeDraft) => draft.measuredInput ?? sumOfComponents(draft.components)

/** "18 L desde 22 kg (0,8182 L/kg)"; null until both sides are known. */
export function technicalYieldOf(draft: RecipeDraft): string | null {
  const output = yieldOf(draft)
  const input = baseInputOf(draft)
  if (!output || !input.quantity) return null
  const [made, used] = [output, input.quantity].map((figure) => figure.toLocaleString('es-VE'))
  const ratio = `${formatDecimals(output / input.quantity, 4)} ${draft.yieldsUnit}/${input.unit}`
  return `${made} ${draft.yieldsUnit} desde ${used} ${input.unit} (${ratio})`
}

const itemsOf = (rows: readonly ComponentRow[]): RecipeItem[] =>
  rows
    .map((row) => ({ ...row, quantity: amountIn(row) }))
    .filter(({ sourceId, quantity }) => sourceId && quantity > 0)
    .map(({ type, sourceId, quantity, unit }) => ({
      component_type: type,
      ingredient_id: type === 'ingredient' ? sourceId : null,
      product_id: type === 'product' ? sourceId : null,
      quantity,
      unit,
    }))

export const checkRecipe = (draft: RecipeDraft) => ({
  name: !draft.name.trim() && 'El nombre de la receta es obligatorio',
  yieldsQuantity: yieldOf(draft) <= 0 && 'El rendimiento debe ser mayor a 0',
  components: itemsOf(draft.components).length === 0 && 'Agrega al menos un componente válido',
})

/** The recipe as it is sent. Metadata that the editor doesn't know is kept. */
export function bodyOf(draft: RecipeDraft, stored: Recipe['metadata']): RecipeBody {
  const targets = draft.targets.filter(Boolean)
  const input = baseInputOf(draft)
  return {
    target_product_id: targets[0] ?? null,
    name: draft.name.trim(),
    description: draft.description.trim() || null,
    yields_quantity: yieldOf(draft),
    yields_unit: draft.yieldsUnit,
    items: itemsOf(draft.components),
    metadata: {
      ...stored,
      base_input_quantity: positive(input.quantity),
      base_input_unit: input.unit,
      yield_notes: draft.yieldNotes.trim() || null,
      target_products: targets.length > 0 ? targets : undefined,
    },
  }
}
