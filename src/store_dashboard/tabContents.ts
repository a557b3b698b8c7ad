import type { ComponentType } from 'react'
import type { DashboardTabId, DashboardTabProps } from '@/store/dashboard'

/** Each tab's code: `() => import('…').then((m) => m.SomeTab)`. It loads when it is first shown. */
export const TAB_CONTENTS: Record<DashboardTabId, () => Promise<ComponentType<DashboardTabProps>>> =
  {
    overview: () => import('./overview/OverviewTab').then((m) => m.OverviewTab),
    products: () => import('@/catalogue/ProductsTab').then((m) => m.ProductsTab),
    'travel-plans': () => import('@/catalogue/TravelPlansTab').then((m) => m.TravelPlansTab),
    inventory: () => import('@/catalogue/InventoryTab').then((m) => m.InventoryTab),
    kitchen: () => import('@/pos/KitchenDisplay').then((m) => m.KitchenTab),
    appointments: () => import('@/store_finance/AppointmentsTab').then((m) => m.AppointmentsTab),
    orders: () => import('./orders/OrdersTab').then((m) => m.OrdersTab),
    seller: () => import('./sellers/SellerTab').then((m) => m.SellerTab),
    reports: () => import('./reports/ReportsTab').then((m) => m.ReportsTab),
    economy: () => import('@/store_finance/EconomyTab').then((m) => m.EconomyTab),
    accounting: () => import('@/store_finance/AccountingTab').then((m) => m.AccountingTab),
    marketing: () => import('@/store_finance/MarketingTab').then((m) => m.MarketingTab),
    clients: () => import('@/store_finance/ClientsTab').then((m) => m.ClientsTab),
    documents: () => import('@/documents/DocumentsTab').then((m) => m.DocumentsTab),
    delivery: () => import('./delivery/DeliveryTab').then((m) => m.DeliveryTab),
    settings: () => import('@/store_finance/SettingsTab').then((m) => m.SettingsTab),
  }

const isTab = (name: string | null): name is DashboardTabId =>
  name !== null && Object.hasOwn(TAB_CONTENTS, name)

/** The tab that a word in the address names; any other word opens the first. */
export const tabNamed = (name: string | null): DashboardTabId => (isTab(name) ? name : 'overview')
