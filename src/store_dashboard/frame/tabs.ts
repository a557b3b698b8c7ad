import {
  BookOpenText,
  Box,
  Boxes,
  CalendarClock,
  ChartColumn,
  ChartNoAxesCombined,
  CookingPot,
  FileText,
  LayoutDashboard,
  type LucideIcon,
  Megaphone,
  Motorbike,
  Plane,
  ReceiptText,
  Settings,
  UserRound,
  Users,
} from 'lucide-react'
import type { ComponentType } from 'react'
import { readAhead } from '@/core/net/readAhead'
import type { WireId } from '@/core/wire'
import type { Dashboard, DashboardTabId, DashboardTabProps } from '@/store/dashboard'
import { productQueries } from '@/store/products/productQueries'

/** Who looks at which store: what decides about the tabs. */
export type Viewing = Pick<Dashboard, 'store' | 'access' | 'isRestaurantMode' | 'isTravelStore'>

export interface DashboardTab {
  /** Its name in the address. */
  id: DashboardTabId
  label: string
  icon: LucideIcon
  /** Without it, the tab is there for everybody. */
  isPresent?: (viewing: Viewing) => boolean
  /** Loads its code when it is first shown: `() => import('…').then((m) => m.SomeTab)`. */
  content: () => Promise<ComponentType<DashboardTabProps>>
  /** Begins its largest read while its code is still on the way. */
  readFirst?: (storeId: WireId) => Promise<void>
}

export const DASHBOARD_TABS: readonly DashboardTab[] = [
  {
    id: 'overview',
    label: 'Resumen',
    icon: LayoutDashboard,
    content: () => import('../overview/OverviewTab').then((m) => m.OverviewTab),
  },
  {
    id: 'products',
    label: 'Productos',
    icon: Box,
    content: () => import('@/catalogue/ProductsTab').then((m) => m.ProductsTab),
    readFirst: (storeId) => readAhead(productQueries.full(storeId)),
  },
  {
    id: 'travel-plans',
    label: 'Viajes',
    icon: Plane,
    isPresent: ({ isTravelStore }) => isTravelStore,
    content: () => import('@/catalogue/TravelPlansTab').then((m) => m.TravelPlansTab),
  },
  {
    id: 'inventory',
    label: 'Inventario',
    icon: Boxes,
    content: () => import('@/catalogue/InventoryTab').then((m) => m.InventoryTab),
  },
  {
    id: 'kitchen',
    label: 'Cocina',
    icon: CookingPot,
    isPresent: ({ isRestaurantMode, access }) => isRestaurantMode && access.canAccessKitchenTab,
    content: () => import('@/pos/KitchenDisplay').then((m) => m.KitchenTab),
  },
  {
    id: 'appointments',
    label: 'Mis citas',
    icon: CalendarClock,
    isPresent: ({ store, isTravelStore }) => store.store_type === 'estetica' && !isTravelStore,
    content: () => import('@/store_finance/AppointmentsTab').then((m) => m.AppointmentsTab),
  },
  {
    id: 'orders',
    label: 'Pedidos',
    icon: ReceiptText,
    isPresent: ({ access }) => access.canAccessReportsTab,
    content: () => import('../orders/OrdersTab').then((m) => m.OrdersTab),
  },
  {
    id: 'seller',
    label: 'Vendedores',
    icon: UserRound,
    isPresent: ({ access }) => access.canAccessSellerTab,
    content: () => import('../sellers/SellerTab').then((m) => m.SellerTab),
  },
  {
    id: 'reports',
    label: 'Informes / Estadísticas',
    icon: ChartColumn,
    isPresent: ({ access }) => access.canAccessReportsTab,
    content: () => import('../reports/ReportsTab').then((m) => m.ReportsTab),
  },
  {
    id: 'economy',
    label: 'Estadísticas Pro',
    icon: ChartNoAxesCombined,
    isPresent: ({ access }) => access.canSeeEconomyTab,
    content: () => import('@/store_finance/EconomyTab').then((m) => m.EconomyTab),
  },
  {
    id: 'accounting',
    label: 'Contabilidad',
    icon: BookOpenText,
    isPresent: ({ access }) => access.canSeeAccountingTab,
    content: () => import('@/store_finance/AccountingTab').then((m) => m.AccountingTab),
  },
  {
    id: 'marketing',
    label: 'Marketing',
    icon: Megaphone,
    content: () => import('@/store_finance/MarketingTab').then((m) => m.MarketingTab),
  },
  {
    id: 'clients',
    label: 'Clientes',
    icon: Users,
    isPresent: ({ access }) => access.canAccessClientsTab,
    content: () => import('@/store_finance/ClientsTab').then((m) => m.ClientsTab),
  },
  {
    id: 'documents',
    label: 'Documentos',
    icon: FileText,
    isPresent: ({ access }) => access.canAccessDocumentsTab,
    content: () => import('@/documents/DocumentsTab').then((m) => m.DocumentsTab),
  },
  {
    id: 'delivery',
    label: 'Delivery',
    icon: Motorbike,
    isPresent: ({ access }) => access.canAccessDeliveryTab,
    content: () => import('../delivery/DeliveryTab').then((m) => m.DeliveryTab),
  },
  {
    id: 'settings',
    label: 'Configuración',
    icon: Settings,
    isPresent: ({ access }) => access.canAccessSettingsTab,
    content: () => import('@/store_finance/SettingsTab').then((m) => m.SettingsTab),
  },
]

/** The tabs that somebody sees, in their order. */
export function tabsFor(viewing: Viewing): DashboardTab[] {
  const { canAccessReportsTab, canAccessSettingsTab } = viewing.access
  // A tab stands beside the one that it belongs to; where that one is missing, it goes to the end.
  const strays = [
    !canAccessReportsTab && 'accounting',
    !canAccessSettingsTab && 'delivery',
    !canAccessReportsTab && 'seller',
  ]
  return DASHBOARD_TABS.filter(({ isPresent }) => isPresent?.(viewing) ?? true).toSorted(
    (a, b) => strays.indexOf(a.id) - strays.indexOf(b.id),
  )
}
