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
import { readAhead } from '@/core/net/readAhead'
import type { WireId } from '@/core/wire'
import type { Dashboard, DashboardTabId } from '@/store/dashboard'
import type { DashboardAccess } from '@/store/dashboardAccess'
import { productQueries } from '@/store/products/productQueries'
import { readDesk } from '../orders/queries'

/** The store and the user's rights in it, which decide about the tabs. */
type Viewing = Pick<Dashboard, 'store' | 'access' | 'isRestaurantMode' | 'isTravelStore'>

export interface DashboardTab {
  /** Its name in the address. */
  id: DashboardTabId
  label: string
  icon: LucideIcon
  /** Whether the tab is shown; without this, everybody sees it. */
  isPresent?: (viewing: Viewing) => boolean
  /** Starts the tab's first reads while its code still loads. Only the user's roles are known by then. */
  readFirst?: (storeId: WireId, access: DashboardAccess) => unknown
}

export const DASHBOARD_TABS: readonly DashboardTab[] = [
  {
    id: 'overview',
    label: 'Resumen',
    icon: LayoutDashboard,
  },
  {
    id: 'products',
    label: 'Productos',
    icon: Box,
    readFirst: (storeId) => readAhead(productQueries.full(storeId)),
  },
  {
    id: 'travel-plans',
    label: 'Viajes',
    icon: Plane,
    isPresent: ({ isTravelStore }) => isTravelStore,
  },
  {
    id: 'inventory',
    label: 'Inventario',
    icon: Boxes,
  },
  {
    id: 'kitchen',
    label: 'Cocina',
    icon: CookingPot,
    isPresent: ({ isRestaurantMode, access }) => isRestaurantMode && access.canAccessKitchenTab,
  },
  {
    id: 'appointments',
    label: 'Mis citas',
    icon: CalendarClock,
    isPresent: ({ store, isTravelStore }) => store.store_type === 'estetica' && !isTravelStore,
  },
  {
    id: 'orders',
    label: 'Pedidos',
    icon: ReceiptText,
    readFirst: (storeId, { canAccessReportsTab }) => canAccessReportsTab && readDesk(storeId),
    isPresent: ({ access }) => access.canAccessReportsTab,
  },
  {
    id: 'seller',
    label: 'Vendedores',
    icon: UserRound,
    isPresent: ({ access }) => access.canAccessSellerTab,
  },
  {
    id: 'reports',
    label: 'Informes / Estadísticas',
    icon: ChartColumn,
    isPresent: ({ access }) => access.canAccessReportsTab,
  },
  {
    id: 'economy',
    label: 'Estadísticas Pro',
    icon: ChartNoAxesCombined,
    // These reads need the tab's own code. If that can't be loaded, the tab says so itself.
    readFirst: (storeId, { canSeeEconomyTab }) =>
      canSeeEconomyTab &&
      import('@/store_finance/EconomyTab')
        .then((m) => m.readEconomy(storeId))
        .catch(() => undefined),
    isPresent: ({ access }) => access.canSeeEconomyTab,
  },
  {
    id: 'accounting',
    label: 'Contabilidad',
    icon: BookOpenText,
    isPresent: ({ access }) => access.canSeeAccountingTab,
  },
  {
    id: 'marketing',
    label: 'Marketing',
    icon: Megaphone,
  },
  {
    id: 'clients',
    label: 'Clientes',
    icon: Users,
    isPresent: ({ access }) => access.canAccessClientsTab,
  },
  {
    id: 'documents',
    label: 'Documentos',
    icon: FileText,
    isPresent: ({ access }) => access.canAccessDocumentsTab,
  },
  {
    id: 'delivery',
    label: 'Delivery',
    icon: Motorbike,
    isPresent: ({ access }) => access.canAccessDeliveryTab,
  },
  {
    id: 'settings',
    label: 'Configuración',
    icon: Settings,
    isPresent: ({ access }) => access.canAccessSettingsTab,
  },
]

/** The tabs of staff who only see their own, the first one first; null for the whole dashboard. */
export function ownTabsOf(access: DashboardAccess): DashboardTabId[] | null {
  if (!access.seesOnlyOwnTabs) return null
  const own: DashboardTabId[] = []
  // Accountants also see the inventory, as only that shows the tax on purchases.
  if (access.canSeeAccountingTab) own.push('accounting', 'inventory')
  if (access.canAccessSellerTab) own.push('seller')
  if (access.canManageInventory) own.push('products', 'inventory')
  return own
}

/** The tabs that the user sees, in their order. */
export function tabsFor(viewing: Viewing): DashboardTab[] {
  const { canAccessReportsTab, canAccessSettingsTab } = viewing.access
  const own = ownTabsOf(viewing.access)
  if (own) return DASHBOARD_TABS.filter(({ id }) => own.includes(id))
  // These tabs follow another one. Where that is missing, they stand at the end.
  const strays = [
    !canAccessReportsTab && 'accounting',
    !canAccessSettingsTab && 'delivery',
    !canAccessReportsTab && 'seller',
  ]
  return DASHBOARD_TABS.filter(({ isPresent }) => isPresent?.(viewing) ?? true).toSorted(
    (a, b) => strays.indexOf(a.id) - strays.indexOf(b.id),
  )
}
