/*
 * Types that tie each inventory dialog to the value it is opened with, and the props that let a
 * section open them.
 */
import type { DialogPile } from '@/core/screens/dialogPile'
import type { Dashboard } from '@/store/dashboard'
import type { Recipe } from '@/store/stock/inventoryRecords'

export interface InventoryDialogs {
  fullInventory: void
  /** Null for a new recipe. */
  recipe: Recipe | null
  crafting: Recipe
}

export interface InventorySectionProps {
  dashboard: Dashboard
  dialogs: DialogPile<InventoryDialogs>
}
