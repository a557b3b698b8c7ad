import {
  hasAccountingView,
  hasCashOpenClose,
  hasCustomersAccess,
  hasDeliveryManage,
  hasDocumentsManage,
  hasDocumentsView,
  hasInventoryManage,
  hasKitchenAccess,
  hasReportsView,
  hasSellerAccess,
  hasSettingsManage,
  type StaffPermissions,
  type StaffRight,
} from '@/store/people/staffRights'

/** What somebody may do in a store's dashboard, by their platform roles and their place on its staff. */
export function dashboardAccessOf(
  roles: readonly string[],
  staff: StaffPermissions | null | undefined,
) {
  const storeRole = staff?.role?.toLowerCase() ?? ''
  const isMavo = roles.includes('mavo')
  const isAdmin = roles.some((role) => ['admin', 'owner', 'store_owner'].includes(role))
  const isStoreOwner = storeRole === 'owner'
  const byRight = (right: StaffRight) => isMavo || isAdmin || right(staff)
  const asOwnerOr = (right: StaffRight) => isStoreOwner || byRight(right)
  return {
    isMavo,
    isAdmin,
    isStoreOwner,
    canAccessReportsTab: asOwnerOr(hasReportsView),
    canSeeEconomyTab: byRight(hasReportsView),
    canSeeAccountingTab: byRight(hasAccountingView),
    canManageAccounting: isMavo || isAdmin,
    canOpenCloseCash: byRight(hasCashOpenClose),
    canManageDocuments: byRight(hasDocumentsManage),
    canManageInvoices: byRight(hasDocumentsManage),
    canAccessDocumentsTab: asOwnerOr(hasDocumentsView),
    canAccessSettingsTab: asOwnerOr(hasSettingsManage),
    canAccessDeliveryTab: asOwnerOr(hasDeliveryManage),
    canAccessKitchenTab: asOwnerOr(hasKitchenAccess),
    canManageInventory: asOwnerOr(hasInventoryManage),
    canAccessSellerTab: asOwnerOr(hasSellerAccess),
    canAccessClientsTab: asOwnerOr(hasCustomersAccess),
    // The store's money is not the business of the platform's administrators.
    canOpenStoreWallet: isMavo || ['owner', 'admin', 'manager'].includes(storeRole),
  }
}

export type DashboardAccess = ReturnType<typeof dashboardAccessOf>
