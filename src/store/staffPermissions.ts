import { queryOptions, useQuery } from '@tanstack/react-query'
import { HttpFailure } from '@/core/failures'
import { apiPath, http } from '@/core/http'
import { useAuth } from '@/core/session'

/** What a member of a store's staff may do there. */
export interface StaffPermissions {
  role?: string
  /** "*" grants everything. */
  permissions?: string[]
  permission_flags?: Record<string, boolean>
}

type Staff = StaffPermissions | null | undefined

const UUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i
const SILENT = { __suppress403Toast: true }

async function storeIdOf(slugOrId: string): Promise<string | null> {
  if (UUID.test(slugOrId)) return slugOrId
  try {
    const store = await http.get<{ id?: string } | undefined>(
      apiPath`/api/store/by-slug/${slugOrId}`,
      { params: { _ts: Date.now() }, ...SILENT },
    )
    return store?.id ?? null
  } catch {
    return null
  }
}

const storeStaffQuery = (slugOrId: string, knownId: string | null | undefined) =>
  queryOptions({
    queryKey: ['storeStaff', slugOrId],
    enabled: slugOrId !== '',
    retry: false,
    queryFn: async (): Promise<StaffPermissions | null> => {
      const storeId = knownId || (await storeIdOf(slugOrId))
      if (!storeId) return null
      try {
        const staff = await http.get<StaffPermissions | undefined>(
          apiPath`/api/store/${storeId}/staff/me`,
          { params: { _ts: Date.now() }, ...SILENT },
        )
        return staff ?? null
      } catch (error) {
        // Not staff there, or not allowed to ask: no rights either way.
        if (error instanceof HttpFailure && [403, 404].includes(error.status!)) return null
        throw new Error('Failed to fetch staff roles', { cause: error })
      }
    },
  })

/** The signed-in user's rights in a store, by its slug or id; null when not on its staff. */
export function useStoreStaff(slugOrId: string) {
  const { user } = useAuth()
  // Finding a store by its slug downloads its catalogue; the user's own store is known already.
  const knownId = slugOrId === user?.home_store_slug ? user.home_store_id : null
  return useQuery(storeStaffQuery(slugOrId, knownId))
}

/** A right holds by its flag or by its permission; any of the given pairs is enough. */
const right =
  (...pairs: [flag: string, ...permissions: string[]][]) =>
  (staff: Staff): boolean => {
    const granted = Array.isArray(staff?.permissions) ? staff.permissions : []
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
