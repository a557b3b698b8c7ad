import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import type { InventorySnapshot, Recipe } from '@/store/stock/inventoryRecords'
import { convertQuantity, countedIn, tidyQuantity } from '@/store/stock/stockUnits'
import type { Stock } from '../inventory/useStock'

/** How much one run of a recipe needs of a material, and how much there is. Both are in `unit`. */
export interface Material {
  key: string
  name: string
  unit: string
  required: number
  available: number
}

const KINDS = {
  ingredient: { list: 'ingredients', id: 'ingredient_id', unknown: 'Ingrediente desconocido' },
  product: { list: 'products', id: 'product_id', unknown: 'Producto desconocido' },
} as const

/** The materials of a recipe. Rows that use the same stock are added up, or each would seem covered. */
export function materialsOf(recipe: Recipe, stock: Stock, snapshot: InventorySnapshot): Material[] {
  const materials = new Map<string, Material>()
  for (const item of recipe.items ?? []) {
    if (!Object.hasOwn(KINDS, item.component_type)) continue
    const kind = KINDS[item.component_type]
    const isIt = ({ id }: { id: Recipe['id'] }) => sameId(id, item[kind.id])
    const record = stock[kind.list].find(isIt)
    const onHand = toNumber(snapshot[kind.list]?.find(isIt)?.stock_quantity)
    const key = `${item.component_type}_${item[kind.id]}`
    const earlier = materials.get(key)
    const unit = earlier?.unit ?? (item.unit || 'unit')
    const own = kind.list === 'products' ? countedIn(record?.unit, unit) : record?.unit
    materials.set(key, {
      key,
      name: record?.name ?? kind.unknown,
      unit,
      required: tidyQuantity(
        (earlier?.required ?? 0) + convertQuantity(toNumber(item.quantity), item.unit, unit),
      ),
      available: tidyQuantity(convertQuantity(onHand, own, unit)),
    })
  }
  return [...materials.values()]
}

/** How many runs the scarcest material allows; null if nothing sets a limit. */
function runsWith(materials: readonly Material[], amountOf: (material: Material) => number) {
  const runs = materials
    .filter(({ required }) => required > 0)
    .map((material) => amountOf(material) / material.required)
  return runs.length > 0 ? Math.min(...runs) : null
}

export const mostRuns = (materials: readonly Material[]) =>
  runsWith(materials, ({ available }) => Math.max(0, available))

/** The typed amount of a material; at first, all there is. */
export const amountOf = ({ key, available }: Material, typed: Record<string, string>): string =>
  typed[key] ?? String(Math.max(0, available))

/** How many runs the typed amounts allow. An empty amount, or 0, sets no limit. */
export function runsFromAmounts(materials: readonly Material[], typed: Record<string, string>) {
  const used = (material: Material) => toNumber(amountOf(material, typed))
  return runsWith(
    materials.filter((material) => used(material) > 0),
    used,
  )
}

export const shortfallOf = ({ required, available }: Material, runs: number): number =>
  Math.max(0, tidyQuantity(required * runs - available))

/** What so many runs make. It is cut and not rounded up, so that it never needs more than there is. */
export const outputOf = (recipe: Recipe, runs: number): number =>
  Math.floor(tidyQuantity(toNumber(recipe.yields_quantity) * runs * 1e4)) / 1e4
