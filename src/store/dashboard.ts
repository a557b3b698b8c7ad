import type { DialogControl, DialogPile } from '@/core/screens/dialogPile'
import type { WireId } from '@/core/wire'
import type { OrderType } from '@/store/orders/orderRecords'
import type { InventoryItem } from '@/store/stock/inventoryRecords'
import type { DashboardAccess } from './dashboardAccess'
import type { Product, ProductCategory, Store } from './records'

export type DashboardTabId =
  | 'overview'
  | 'products'
  | 'travel-plans'
  | 'inventory'
  | 'kitchen'
  | 'appointments'
  | 'orders'
  | 'seller'
  | 'reports'
  | 'economy'
  | 'accounting'
  | 'marketing'
  | 'clients'
  | 'documents'
  | 'delivery'
  | 'settings'

/** Dialogs that several tabs open, or that belong to another feature than their tab. */
export interface DashboardDialogs {
  giftLoss: void
  storeWallet: void
  addToShoppingList: InventoryItem
  shoppingLists: void
  customers: void
  categoryManager: void
  productEditor: { mode: 'create'; product?: Partial<Product> } | { mode: 'edit'; product: Product }
  conversation: { id: WireId; customer_name?: string | null; label?: string | null }
}

/** All that the dashboard gives a tab. A tab reads everything else by itself. */
export interface Dashboard {
  store: Store
  categories: ProductCategory[]
  access: DashboardAccess
  isRestaurantMode: boolean
  isTravelStore: boolean
  /** Null while no rate is known: there is no default. */
  vesPerUsdt: number | null
  firesPerUsdt: number | null
  /** Limits reports, day close and their files to one type of order. A change of tab keeps it. */
  reportType: OrderType | undefined
  setReportType: (type: OrderType | undefined) => void
  goToTab: (tab: DashboardTabId) => void
  dialogs: DialogPile<DashboardDialogs>
}

export interface DashboardTabProps {
  dashboard: Dashboard
}

export type DashboardDialogProps<Name extends keyof DashboardDialogs> = DashboardTabProps &
  DialogControl & { payload: DashboardDialogs[Name] }
