/*
 * Describes shopping lists, their lines and purchase suggestions as they travel to and from the
 * back end. Most fields of what is read may be absent or null, so readers such as nameOf and
 * bySupplier carry their own fallbacks.
 */
import type { WireId, WireNumber } from '@/core/wire'
import type { InventoryItem } from '@/store/stock/inventoryRecords'

export type ShoppingListStatus = 'draft' | 'saved' | 'archived'

export interface NewShoppingListItem {
  /**
   * Also how useAddLine recognises a line that arrived although its answer was lost.
   */
  item_name: string
  item_type: InventoryItem['type']
  quantity: number
  unit: string | null
  suggested_supplier_id: WireId | null
  product_id: WireId | null
  ingredient_id: WireId | null
}

export interface ShoppingListItem {
  id: WireId
  item_name?: string | null
  product_name?: string | null
  ingredient_name?: string | null
  quantity?: WireNumber | null
  /**
   * Stands in only for a null or absent quantity; a quantity of 0 is kept.
   */
  suggested_quantity?: WireNumber | null
  unit?: string | null
  unit_price_usdt?: WireNumber | null
  suggested_supplier_name?: string | null
  selected_supplier_name?: string | null
}

export interface ShoppingList {
  id: WireId
  status?: ShoppingListStatus
  /** Only the read of a single list has them. */
  items?: ShoppingListItem[]
}

export interface SupplierPrice {
  supplier_id: WireId
  supplier_name?: string | null
  /**
   * A supplier without a cost is left out of priceExtremes.
   */
  unit_cost_usdt?: WireNumber | null
}

/** What a product's recent purchases suggest for the next one. */
export interface PurchaseSuggestion {
  suggested_quantity?: WireNumber | null
  best_supplier?: SupplierPrice | null
  suppliers_prices?: SupplierPrice[]
  last_purchase?: {
    invoice_date?: string | null
    quantity?: WireNumber
    unit_cost_usdt?: WireNumber | null
  } | null
}
