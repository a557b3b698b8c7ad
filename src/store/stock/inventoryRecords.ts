import type { WireId, WireNumber } from '@/core/wire'

/** What a store buys and uses up, and never sells. Its amounts are in its `unit`. */
export interface Ingredient {
  id: WireId
  store_id?: WireId
  name: string
  /** One of `STOCK_UNITS`. */
  unit?: string | null
  current_stock?: WireNumber | null
  /** For emergencies: above 0 it replaces the counted stock. */
  override_stock?: WireNumber | null
  min_stock_alert?: WireNumber | null
  cost_per_unit_usdt?: WireNumber | null
  /** Bs per dollar of the purchase that last set the cost. */
  purchase_rate_usdt?: WireNumber | null
}

export interface NewIngredient {
  name: string
  unit: string
  cost_per_unit_usdt: number
  current_stock: number
  min_stock_alert: number
}

/** How a shortage is shown: `bad` when nothing is left, `warning` when little is. */
export type Shortage = 'bad' | 'warning'

/** One row of the table that holds products, services and ingredients together. */
export interface InventoryItem {
  /** A product and an ingredient may have the same id. */
  id: WireId
  type: 'product' | 'service' | 'ingredient'
  name: string
  stock: number
  unit: string | null
  is_menu_item: boolean
  min_stock_alert: number
  shortage: Shortage | null
}

type StockEntry = { id: WireId; stock_quantity?: WireNumber | null }

export interface InventorySnapshot {
  ingredients?: StockEntry[]
  products?: StockEntry[]
}

export interface GiftLossMovement {
  product_id: WireId
  qty: number
  type: 'gift' | 'loss'
  note: string | null
  store_pin: string
}

export interface RecipeItem {
  id?: WireId
  component_type: 'ingredient' | 'product'
  ingredient_id?: WireId | null
  product_id?: WireId | null
  /** The amount for one run of the recipe. */
  quantity?: WireNumber | null
  unit?: string | null
}

export interface RecipeMetadata {
  /** The main product comes first. */
  target_products?: WireId[]
  /** The weight or volume that one run consumes. */
  base_input_quantity?: WireNumber | null
  base_input_unit?: string | null
  yield_notes?: string | null
  [other: string]: unknown
}

export interface Recipe {
  id: WireId
  name: string
  description?: string | null
  target_product_id?: WireId | null
  yields_quantity?: WireNumber | null
  yields_unit?: string | null
  items?: RecipeItem[] | null
  metadata?: RecipeMetadata | null
}

export type RecipeBody = Omit<Recipe, 'id'> & { items: RecipeItem[] }

export interface RecipeDetail {
  recipe?: Recipe | null
  items?: RecipeItem[] | null
}

export interface BatchRequest {
  recipe_id: WireId
  /** In the recipe's `yields_unit`. */
  planned_quantity: number
  notes: string | null
}

export interface ProductionBatch {
  id: WireId
  recipe_name?: string | null
  target_product_name?: string | null
  planned_quantity?: WireNumber | null
  actual_quantity?: WireNumber | null
  unit?: string | null
  total_cost_usdt?: WireNumber | null
  status?: string | null
  created_at?: string | null
  started_at?: string | null
  completed_at?: string | null
}
