/*
 * Keeps the ingredients of each store and records what it gives away or loses. Ingredients of all
 * stores share one list in the world, so reads go through ofStore and writes through ingredientIn,
 * which look at one store's share. Products keep their stock on their own record, and a gift or
 * loss lowers it there. Reading and recording a gift or loss are open to staff, while changes to
 * ingredients ask for hasInventoryManage; a gift or loss needs the store's PIN as well.
 */
import { randomUUID } from 'node:crypto'
import { toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import { hasInventoryManage } from '@/store/people/staffRights'
import type {
  GiftLossMovement,
  Ingredient,
  InventorySnapshot,
  NewIngredient,
} from '@/store/stock/inventoryRecords'
import { STOCK_UNITS, tidyQuantity } from '@/store/stock/stockUnits'
import type { Family } from '../server/backend.ts'
import { STORES } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { ofStore } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { tellOfGiftLoss } from '../store/tellJointOwners.ts'
import { seedIngredients } from './inventorySeed.ts'

export interface StoredIngredient extends Ingredient {
  store_id: WireId
}

/**
 * The PIN is checked when a movement comes in and isn't kept with it.
 */
export interface StoredGiftLoss extends Omit<GiftLossMovement, 'store_pin'> {
  store_id: WireId
  created_at: string
}

export interface InventoryState {
  ingredients: StoredIngredient[]
  giftsAndLosses: StoredGiftLoss[]
  /** By store id. Kept apart, as calls send the stores' records whole. */
  storePins: Record<string, string>
}

/**
 * Merges these fields into the World type, so that other modules can read world.ingredients with
 * its type. The values come from inventoryState.
 */
declare module '../server/world.ts' {
  interface World extends InventoryState {}
}

export const inventoryState = (): InventoryState => ({
  ingredients: seedIngredients(),
  giftsAndLosses: [],
  storePins: { [STORES.espiga.id]: '2468' },
})

/**
 * An id that belongs to another store's ingredient is refused like an unknown one.
 */
export const ingredientIn = (world: World, storeId: WireId, id: WireId | null | undefined) =>
  ofStore(world.ingredients, storeId).find((one) => sameId(one.id, id)) ??
  refuse(404, 'Ingrediente no encontrado')

/**
 * Gives back the value from the list and not the input, so the result has the type of a stock unit
 * without a cast.
 */
const knownUnit = (unit: unknown) =>
  STOCK_UNITS.find(({ value }) => value === unit)?.value ?? refuse(400, 'Unidad inválida')

/**
 * Zero passes. NaN compares false with everything, so it would be refused along with the negative
 * numbers.
 */
const figure = (value: unknown) =>
  toNumber(value) >= 0 ? toNumber(value) : refuse(400, 'El valor no puede ser negativo')

/** Ingredients, the goods in stock, and gifts and losses. */
export const inventory: Family = {
  state: inventoryState,
  routes(router, backend) {
    const { world } = backend

    router.get('/store/inventory/:id', (req, res) => {
      backend.staffOf(req, req.params.id)
      // Ingredients and products name their stock differently; here both come out as
      // stock_quantity.
      res.json({
        ingredients: ofStore(world.ingredients, req.params.id).map(({ id, current_stock }) => ({
          id,
          stock_quantity: current_stock,
        })),
        products: backend
          .storeOf(req.params.id)
          .products.map(({ id, stock }) => ({ id, stock_quantity: stock })),
      } satisfies InventorySnapshot)
    })

    router.get('/store/inventory/:id/ingredients', (req, res) => {
      backend.staffOf(req, req.params.id)
      res.json(ofStore(world.ingredients, req.params.id))
    })

    router.post('/store/inventory/:id/ingredient', (req, res) => {
      backend.staffOf(req, req.params.id, hasInventoryManage)
      const body = req.body as Partial<NewIngredient>
      // The checks run while the object is being built, so a refusal leaves nothing in the world.
      const ingredient: StoredIngredient = {
        id: randomUUID(),
        store_id: backend.storeOf(req.params.id).id,
        name: body.name?.trim() || refuse(400, 'El nombre es obligatorio'),
        unit: knownUnit(body.unit),
        cost_per_unit_usdt: figure(body.cost_per_unit_usdt),
        current_stock: figure(body.current_stock),
        min_stock_alert: figure(body.min_stock_alert),
      }
      world.ingredients.push(ingredient)
      res.json(ingredient)
    })

    router.patch('/store/inventory/:id/ingredient/:ingredientId', (req, res) => {
      backend.staffOf(req, req.params.id, hasInventoryManage)
      const ingredient = ingredientIn(world, req.params.id, req.params.ingredientId)
      const change = req.body as Partial<Ingredient>
      // The test with «in» tells a field that was left out from one that was sent empty. Fields
      // other than the three handled here are ignored.
      if ('unit' in change) ingredient.unit = knownUnit(change.unit)
      for (const field of ['override_stock', 'min_stock_alert'] as const) {
        if (field in change) ingredient[field] = figure(change[field])
      }
      res.json(ingredient)
    })

    router.post('/store/inventory/:id/gift-loss', (req, res) => {
      const user = backend.staffOf(req, req.params.id)
      const store = backend.storeOf(req.params.id)
      const { product_id, qty, type, note, store_pin } = req.body as GiftLossMovement
      // Without this refusal, a call that leaves out store_pin would match a store that has no
      // PIN, as both would be undefined.
      const pin =
        world.storePins[store.id] ??
        refuse(
          400,
          'La tienda aún no tiene una clave: quien la administra la pone en «Configuración»',
        )
      if (store_pin !== pin) return refuse(403, 'Clave de tienda incorrecta')
      const product =
        store.products.find(
          (one) => sameId(one.id, product_id) && one.product_type !== 'service',
        ) ?? refuse(404, 'Producto no encontrado')
      if (!Number.isInteger(qty) || qty < 1) return refuse(400, 'Cantidad inválida')
      // A stock of 10 and a qty of 3 leave 7, and taking all 10 leaves 0, which is allowed. The
      // stock is written after the check, so a refusal changes nothing.
      const left = tidyQuantity(toNumber(product.stock) - qty)
      if (left < 0) return refuse(400, `Stock insuficiente de ${product.name}`)
      product.stock = left
      const created_at = new Date().toISOString()
      world.giftsAndLosses.push({ store_id: store.id, product_id, qty, type, note, created_at })
      res.json({ success: true })
      tellOfGiftLoss(backend, store, product, user, { qty, type })
    })
  },
}
