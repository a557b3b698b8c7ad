/*
 * Builds the ingredients, recipes and finished batches that one store starts with. Each call makes
 * new objects, which matters because the routes change stock and recipes in place. The parts refer
 * to each other through ids made from short names, so a name must be spelled alike in all three
 * lists.
 */
import type { RecipeItem } from '@/store/stock/inventoryRecords'
import { STORES } from '../server/people.ts'
import { DAY_MS } from '../server/storeDays.ts'
import type { StoredIngredient } from './inventory.ts'
import type { StoredBatch, StoredRecipe } from './production.ts'

const store_id = STORES.espiga.id

/**
 * The columns follow the order of the names in the map below. Mantequilla starts at 2.4, under its
 * alert level of 3, and vainilla at 0.
 */
export const seedIngredients = (): StoredIngredient[] =>
  (
    [
      ['harina', 'Harina de trigo', 'kg', 45, 20, 1.1],
      ['azucar', 'Azúcar', 'kg', 12.5, 5, 1.3],
      ['mantequilla', 'Mantequilla', 'kg', 2.4, 3, 7.8],
      ['levadura', 'Levadura', 'g', 900, 250, 0.012],
      ['leche', 'Leche entera', 'L', 18, 6, 1.6],
      ['huevos', 'Huevos', 'unit', 90, 30, 0.2],
      ['jamon', 'Jamón ahumado', 'kg', 6, 2, 8.5],
      ['vainilla', 'Esencia de vainilla', 'ml', 0, 100, 0.02],
    ] as const
  ).map(([id, name, unit, current_stock, min_stock_alert, cost_per_unit_usdt]) => ({
    id: `ing-${id}`,
    store_id,
    name,
    unit,
    current_stock,
    override_stock: 0,
    min_stock_alert,
    cost_per_unit_usdt,
    purchase_rate_usdt: id === 'harina' ? 238.4 : null,
  }))

/**
 * The short name «cachito» gives recipe-cachito, which makes the product espiga-cachito; its
 * component «harina» becomes ing-harina. An ingredient that seedIngredients doesn't list would
 * make every batch of the recipe fail with a 404.
 */
const recipe = (
  id: string,
  name: string,
  yields_quantity: number,
  components: [ingredient: string, quantity: number, unit: string][],
): StoredRecipe => ({
  id: `recipe-${id}`,
  store_id,
  name,
  target_product_id: `espiga-${id}`,
  yields_quantity,
  yields_unit: 'unit',
  metadata: { target_products: [`espiga-${id}`] },
  items: components.map(([ingredient, quantity, unit]): RecipeItem => ({
    id: `${id}-${ingredient}`,
    component_type: 'ingredient',
    ingredient_id: `ing-${ingredient}`,
    product_id: null,
    quantity,
    unit,
  })),
})

export const seedRecipes = (): StoredRecipe[] => [
  recipe('cachito', 'Cachitos de jamón', 20, [
    ['harina', 1, 'kg'],
    ['jamon', 600, 'g'],
    ['mantequilla', 120, 'g'],
    ['levadura', 20, 'g'],
  ]),
  recipe('canilla', 'Canillas', 30, [
    ['harina', 5, 'kg'],
    ['levadura', 75, 'g'],
  ]),
]

/**
 * The totals agree with the recipes above. 40 cachitos are two runs: 2.2 for harina, 10.2 for
 * jamón, 1.872 for mantequilla and 0.48 for levadura make 14.752, or 0.3688 each.
 */
export const seedBatches = (): StoredBatch[] =>
  (
    [
      ['cachito', 'Cachitos de jamón', 'Cachito de jamón', 40, 14.752],
      ['canilla', 'Canillas', 'Pan canilla', 60, 12.8],
    ] as const
  ).map(([id, recipe_name, target_product_name, quantity, total_cost_usdt], index) => {
    // The first batch is one day old and the second two, which keeps the list newest first.
    const at = new Date(Date.now() - (index + 1) * DAY_MS).toISOString()
    return {
      id: `batch-${index + 1}`,
      store_id,
      product_id: `espiga-${id}`,
      unit_cost_usdt: total_cost_usdt / quantity,
      recipe_name,
      target_product_name,
      planned_quantity: quantity,
      actual_quantity: quantity,
      unit: 'unit',
      total_cost_usdt,
      status: 'completado',
      notes: null,
      created_at: at,
      started_at: at,
      completed_at: at,
    }
  })
