/*
 * Stores recipes and turns them into batches of goods. A batch finds its recipe, takes the
 * components out of the stock of ingredients or other products, adds what was made to the target
 * product and records the cost. Whatever can be refused is checked before the first change to
 * stock, and that order must stay, as nothing here puts stock back. Recipes and batches of all
 * stores share the world's lists, each with its store_id.
 */
import { randomUUID } from 'node:crypto'
import { positive, toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import { hasInventoryManage } from '@/store/people/staffRights'
import type {
  BatchRequest,
  ProductionBatch,
  Recipe,
  RecipeBody,
  RecipeDetail,
  RecipeItem,
} from '@/store/stock/inventoryRecords'
import { amountOfProduct, convertQuantity, countedIn, tidyQuantity } from '@/store/stock/stockUnits'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { ofStore, storeIn } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { unitCostsOf } from '../store/trade.ts'
import { ingredientIn } from './inventory.ts'
import { seedBatches, seedRecipes } from './inventorySeed.ts'
import { productIn } from './products.ts'

export interface StoredRecipe extends Recipe {
  store_id: WireId
  items: RecipeItem[]
}

export interface StoredBatch extends ProductionBatch {
  store_id: WireId
  /** The product that was made, and the cost of one unit of it. */
  product_id: WireId | null
  /**
   * Null when the recipe has no target product.
   */
  unit_cost_usdt: number | null
  notes: string | null
  created_at: string
}

export interface ProductionState {
  recipes: StoredRecipe[]
  /** Newest first. */
  batches: StoredBatch[]
}

declare module '../server/world.ts' {
  interface World extends ProductionState {}
}

export const productionState = (): ProductionState => ({
  recipes: seedRecipes(),
  batches: seedBatches(),
})

const recipeIn = ({ recipes }: World, storeId: WireId, id: WireId) =>
  ofStore(recipes, storeId).find((recipe) => sameId(recipe.id, id)) ??
  refuse(404, 'Receta no encontrada')

/** The product or ingredient that a component is taken from. */
function sourceOf(world: World, storeId: WireId, item: RecipeItem) {
  // Products and ingredients keep their stock in different fields. The result hides that: «leave»
  // writes the new stock to the right one, so takeComponents treats both alike.
  if (item.component_type === 'product') {
    const record = productIn(storeIn(world, storeId), item.product_id)
    const leave = (stock: number) => (record.stock = stock)
    // A product has no fixed cost here, so its cost is looked up as of now; an ingredient carries
    // its own.
    const cost = unitCostsOf(world, storeId)(record.id, new Date().toISOString())
    return { record, unit: countedIn(record.unit, item.unit), stock: record.stock, cost, leave }
  }
  const record = ingredientIn(world, storeId, item.ingredient_id)
  const leave = (stock: number) => (record.current_stock = stock)
  const { unit, current_stock: stock, cost_per_unit_usdt: cost } = record
  return { record, unit, stock, cost, leave }
}

/**
 * Takes the components for a number of batches out of the stock, and gives their cost; or refuses
 * and takes nothing.
 */
function takeComponents(world: World, { store_id, items }: StoredRecipe, runs: number): number {
  // Keyed by the record, so that components which draw on the same stock are added up before the
  // check. With 1 kg in stock, two lines of 600 g would each pass alone, but together they need
  // 1.2 kg and are refused.
  const draws = new Map<object, ReturnType<typeof sourceOf> & { amount: number }>()
  for (const item of items) {
    const source = sourceOf(world, store_id, item)
    // Brings the amount into the unit of the stock: 600 g of jamón for two runs are 1200 g, taken
    // as 1.2 from a stock in kg.
    const amount = convertQuantity(toNumber(item.quantity) * runs, item.unit, source.unit)
    draws.set(source.record, {
      ...source,
      amount: amount + (draws.get(source.record)?.amount ?? 0),
    })
  }
  const all = [...draws.values()]
  const short = all.find(({ stock, amount }) => tidyQuantity(amount) > toNumber(stock))
  if (short) return refuse(400, `Stock insuficiente de ${short.record.name}`)
  // Runs after every component has passed the check. Taking stock inside the first loop would
  // leave it half taken when a later component falls short.
  for (const { stock, amount, leave } of all) leave(tidyQuantity(toNumber(stock) - amount))
  return tidyQuantity(all.reduce((sum, { cost, amount }) => sum + toNumber(cost) * amount, 0))
}

/**
 * Checks a recipe before it is stored, for new and changed ones alike. The items get new ids on
 * each save, so an item's id doesn't outlast an edit.
 */
function checkedRecipe(world: World, storeId: WireId, body: RecipeBody): RecipeBody {
  if (!body.name?.trim() || !positive(body.yields_quantity) || !body.items?.length) {
    return refuse(400, 'La receta necesita nombre, rendimiento y componentes')
  }
  // Called for its refusal alone: each component must exist in this store.
  for (const item of body.items) sourceOf(world, storeId, item)
  return { ...body, items: body.items.map((item) => ({ ...item, id: randomUUID() })) }
}

export const production: Family = {
  state: productionState,
  routes(router, backend) {
    const { world } = backend

    router.get('/store/inventory/:id/production/recipes', (req, res) => {
      backend.staffOf(req, req.params.id)
      res.json(ofStore(world.recipes, req.params.id))
    })

    router.get('/store/inventory/:id/production/recipes/:recipeId', (req, res) => {
      backend.staffOf(req, req.params.id)
      const { items, ...recipe } = recipeIn(world, req.params.id, req.params.recipeId)
      res.json({ recipe, items } satisfies RecipeDetail)
    })

    router.post('/store/inventory/:id/production/recipes', (req, res) => {
      backend.staffOf(req, req.params.id, hasInventoryManage)
      const store_id = backend.storeOf(req.params.id).id
      // The id and store_id come after the body's fields, so a body that contains them can't place
      // the recipe in another store.
      const recipe = { ...checkedRecipe(world, store_id, req.body), id: randomUUID(), store_id }
      world.recipes.push(recipe)
      res.json(recipe)
    })

    router.put('/store/inventory/:id/production/recipes/:recipeId', (req, res) => {
      backend.staffOf(req, req.params.id, hasInventoryManage)
      const recipe = recipeIn(world, req.params.id, req.params.recipeId)
      const { id, store_id } = recipe
      // The check runs before Object.assign, so a refused change leaves the recipe as it was.
      // Fields that the body leaves out stay, and the old id and store_id are put back last.
      res.json(Object.assign(recipe, checkedRecipe(world, store_id, req.body), { id, store_id }))
    })

    router.get('/store/inventory/:id/production/batches', (req, res) => {
      backend.staffOf(req, req.params.id)
      res.json(ofStore(world.batches, req.params.id))
    })

    router.post('/store/inventory/:id/production/batches', (req, res) => {
      backend.staffOf(req, req.params.id, hasInventoryManage)
      const { recipe_id, planned_quantity, notes } = req.body as BatchRequest
      const recipe = recipeIn(world, req.params.id, recipe_id)
      const { store_id, target_product_id, yields_quantity, yields_unit } = recipe
      const planned = positive(planned_quantity) ?? refuse(400, 'Cantidad de lote inválida')
      // Looked up before the components are taken: a missing product found later would cost the
      // store its ingredients.
      const target = target_product_id
        ? productIn(storeIn(world, store_id), target_product_id)
        : null
      // The runs may be a fraction: 30 planned from a recipe that yields 20 are 1.5 runs, and each
      // component is multiplied by that.
      const total_cost_usdt = takeComponents(world, recipe, planned / toNumber(yields_quantity))
      const made = amountOfProduct(planned, yields_unit, target?.unit)
      // The stock is read after the components have left it, so a product that is also a component
      // of its own recipe comes out right.
      if (target) target.stock = tidyQuantity(toNumber(target.stock) + made)
      const now = new Date().toISOString()
      // A batch is finished as soon as it is asked for: the actual quantity equals the planned
      // one, and the three times are the same.
      const batch: StoredBatch = {
        id: randomUUID(),
        store_id,
        product_id: target?.id ?? null,
        unit_cost_usdt: target && total_cost_usdt / made,
        recipe_name: recipe.name,
        target_product_name: target?.name ?? null,
        planned_quantity: planned,
        actual_quantity: planned,
        unit: yields_unit,
        total_cost_usdt,
        status: 'completado',
        notes,
        created_at: now,
        started_at: now,
        completed_at: now,
      }
      // Put in front, as the list is newest first.
      world.batches.unshift(batch)
      res.json(batch)
    })
  },
}
