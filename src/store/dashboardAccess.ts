import {
  hasAccountingView,
  hasCashOpenClose,
  hasCustomersAccess,
  hasDashboardAccess,
  hasDeliveryManage,
  hasDocumentsManage,
  hasDocumentsView,
  hasInventoryManage,
  hasKitchenAccess,
  hasReportsView,
  hasSellerAccess,
  hasSettingsManage,
  opensDashboard,
  type StaffPermissions,
  type StaffRight,
} from '@/store/people/staffRights'

/** These roles of the platform see every tab in any store; the back end decides what they may read there. */
const OPENS_EVERY_STORE = ['mavo', 'admin', 'owner', 'store_owner']

/** What a user may do in a store's dashboard, by their platform roles and their place on its staff. */
export function dashboardAccessOf(
  roles: readonly string[],
  staff: StaffPermissions | null | undefined,
) {
  const storeRole = staff?.role?.toLowerCase() ?? ''
  const opensEveryStore = roles.some((role) => OPENS_EVERY_STORE.includes(role))
  const isStoreOwner = storeRole === 'owner'
  const byRight = (right: StaffRight) => opensEveryStore || right(staff)
  const asOwnerOr = (right: StaffRight) => isStoreOwner || byRight(right)
  return {
    isStoreOwner,
    canAccessReportsTab: asOwnerOr(hasReportsView),
    canSeeEconomyTab: byRight(hasReportsView),
    canSeeAccountingTab: byRight(hasAccountingView),
    canManageAccounting: opensEveryStore,
    canOpenCloseCash: byRight(hasCashOpenClose),
    canManageDocuments: byRight(hasDocumentsManage),
    canManageInvoices: byRight(hasDocumentsManage),
    canAccessDocumentsTab: asOwnerOr(hasDocumentsView),
    canAccessSettingsTab: asOwnerOr(hasSettingsManage),
    canAccessDeliveryTab: asOwnerOr(hasDeliveryManage),
    canAccessKitchenTab: asOwnerOr(hasKitchenAccess),
    canManageInventory: asOwnerOr(hasInventoryManage),
    canAccessSellerTab: asOwnerOr(hasSellerAccess),
    /** Staff without the right to the dashboard whose work has a tab there, such as a field seller. */
    seesOnlyOwnTabs: !asOwnerOr(hasDashboardAccess) && opensDashboard(staff),
    canAccessClientsTab: asOwnerOr(hasCustomersAccess),
    // Platform administrators see the balance on the overview, but can't open the wallet.
    canOpenStoreWallet: roles.includes('mavo') || ['owner', 'admin', 'manager'].includes(storeRole),
  }
}

export type DashboardAccess = ReturnType<typeof dashboardAccessOf>
