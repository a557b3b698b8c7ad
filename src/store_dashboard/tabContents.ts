/*
 * Ties each dashboard tab to a component whose module is imported on demand, and turns a name from
 * the address into a tab id. The map doubles as the list of known names: `tabNamed` asks `isTab`,
 * which looks the name up there, so a new entry is recognised without a second list. Its `Record`
 * type makes the compiler demand an entry for every id.
 */
import { type LazyPart, lazyPart } from '@/core/screens/lazyPart'
import type { DashboardTabId, DashboardTabProps } from '@/store/dashboard'

/** The content of each tab. Its code loads when the tab is first shown. */
export const TAB_CONTENTS: Record<DashboardTabId, LazyPart<DashboardTabProps>> = {
  overview: lazyPart(() => import('./overview/OverviewTab').then((m) => m.OverviewTab)),
  products: lazyPart(() => import('@/catalogue/ProductsTab').then((m) => m.ProductsTab)),
  'travel-plans': lazyPart(() =>
    import('@/catalogue/TravelPlansTab').then((m) => m.TravelPlansTab),
  ),
  inventory: lazyPart(() => import('@/catalogue/InventoryTab').then((m) => m.InventoryTab)),
  kitchen: lazyPart(() => import('@/pos/KitchenDisplay').then((m) => m.KitchenTab)),
  appointments: lazyPart(() =>
    import('@/store_finance/AppointmentsTab').then((m) => m.AppointmentsTab),
  ),
  orders: lazyPart(() => import('./orders/OrdersTab').then((m) => m.OrdersTab)),
  seller: lazyPart(() => import('./sellers/SellerTab').then((m) => m.SellerTab)),
  reports: lazyPart(() => import('./reports/ReportsTab').then((m) => m.ReportsTab)),
  economy: lazyPart(() => import('@/store_finance/EconomyTab').then((m) => m.EconomyTab)),
  accounting: lazyPart(() => import('@/store_finance/AccountingTab').then((m) => m.AccountingTab)),
  marketing: lazyPart(() => import('@/store_finance/MarketingTab').then((m) => m.MarketingTab)),
  clients: lazyPart(() => import('@/store_finance/ClientsTab').then((m) => m.ClientsTab)),
  documents: lazyPart(() => import('@/documents/DocumentsTab').then((m) => m.DocumentsTab)),
  delivery: lazyPart(() => import('./delivery/DeliveryTab').then((m) => m.DeliveryTab)),
  settings: lazyPart(() => import('@/store_finance/SettingsTab').then((m) => m.SettingsTab)),
}

/**
 * Only the map's own keys count. With `in`, a name such as 'constructor' would be found on the
 * prototype and pass as a tab. Null is refused first, since `Object.hasOwn` would look it up as
 * the string 'null'.
 */
const isTab = (name: string | null): name is DashboardTabId =>
  name !== null && Object.hasOwn(TAB_CONTENTS, name)

/** The tab that the address names; an unknown name opens the overview. */
export const tabNamed = (name: string | null): DashboardTabId => (isTab(name) ? name : 'overview')
