import { listOf } from '@/core/wire'
/** The rights of a member of a store's staff. */
export interface StaffPermissions {
  role?: string
  /** "*" grants everything. */
  permissions?: string[]
  permission_flags?: Record<string, boolean>
}

export type StaffRight = (staff: StaffPermissions | null | undefined) => boolean

/** A right is granted by its flag or its permission; any of the given pairs is enough. */
const right =
  (...pairs: [flag: string, ...permissions: string[]][]): StaffRight =>
  (staff) => {
    const granted = listOf(staff?.permissions)
    const flags = typeof staff?.permission_flags === 'object' ? staff.permission_flags : {}
    return (
      granted.includes('*') ||
      pairs.some(
        ([flag, ...permissions]) =>
          Boolean(flags?.[flag]) || permissions.some((permission) => granted.includes(permission)),
      )
    )
  }

export const hasDashboardAccess = right(['dashboard', 'store.dashboard.access'])
export const hasPosAccess = right(['pos', 'store.pos.access'])
export const hasDocumentsView = right(['invoices', 'store.documents.view'])
export const hasKitchenAccess = right(['kitchen', 'store.kitchen.access'])
export const hasDeliveryManage = right(['delivery', 'store.delivery.manage'])
export const hasSettingsManage = right(['settings', 'store.settings.manage'])
export const hasReportsView = right(['reports', 'store.reports.view'])
export const hasCashOpenClose = right(['cashOpenClose', 'store.cash.open', 'store.cash.close'])
export const hasDocumentsManage = right(['documentsManage', 'store.documents.manage'])
export const hasInventoryManage = right(['inventoryManage', 'store.inventory.manage'])
export const hasAccountingView = right(['accountingView', 'store.accounting.view'])
export const hasSellerAccess = right(
  ['sellerClients', 'store.seller.clients.manage'],
  ['sellerOrders', 'store.seller.orders.create'],
  ['sellerCommissions', 'store.seller.commissions.view'],
)
export const hasCustomersAccess = right(
  ['customersView', 'store.customers.view'],
  ['customersManage', 'store.customers.manage'],
)

/**
 * Opens the dashboard, also to field sellers, accountants and stock keepers, who see only their own tabs there.
 */
export const opensDashboard: StaffRight = (staff) =>
  hasDashboardAccess(staff) ||
  hasSellerAccess(staff) ||
  hasAccountingView(staff) ||
  hasInventoryManage(staff)

/** Sees the store's order desk, and so can accept its orders and verify its deliveries. */
export const isAtTheDesk: StaffRight = (staff) => hasDashboardAccess(staff) && hasReportsView(staff)
