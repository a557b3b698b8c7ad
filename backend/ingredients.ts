/*
 * Seeds the ingredients of one store and serves a store's stock list to its staff.
 */
import { sameId } from '@/core/wire'
import type { Ingredient } from '@/store/ingredients'
import type { Family } from './backend.ts'
import { STORES } from './people.ts'

export interface IngredientsState {
  ingredients: Ingredient[]
}

/**
 * The order is id, name, unit, stock, alert level and cost, as ingredientsState unpacks it. Jamón
 * starts at 6.5, under its alert level of 8.
 */
const SEED = [
  ['harina', 'Harina de trigo', 'kg', 85, 20, 1.1],
  ['jamon', 'Jamón ahumado', 'kg', 6.5, 8, 9.4],
  ['leche', 'Leche entera', 'L', 24, 10, 1.6],
  ['huevos', 'Huevos', 'unit', 180, 60, 0.18],
] as const

export const ingredientsState = (): IngredientsState => ({
  ingredients: SEED.map(([id, name, unit, current_stock, min_stock_alert, cost_per_unit_usdt]) => ({
    id: `ingredient-${id}`,
    store_id: STORES.espiga.id,
    name,
    unit,
    current_stock,
    min_stock_alert,
    cost_per_unit_usdt,
  })),
})

export const ingredients: Family = {
  routes(router, backend) {
    router.get('/store/inventory/:id/ingredients', (req, res) => {
      // Comes before the answer, so a refusal here sends no stock.
      backend.staffOf(req, req.params.id)
      res.json(backend.world.ingredients.filter(({ store_id }) => sameId(store_id, req.params.id)))
    })
  },
}
