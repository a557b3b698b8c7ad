import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from './http'

/** A store in which a user is staff. */
export interface StoreStaffEntry {
  id: string
  store_id: string
  store_slug: string
  store_name: string
  role: string
  is_active?: boolean
  logo_url?: string | null
  updated_at?: string
}

/** The stores where the user works now; none for everybody else. */
export const staffMembershipsQuery = (userId: string | undefined) =>
  queryOptions({
    queryKey: ['staff-memberships', userId],
    enabled: Boolean(userId),
    queryFn: async ({ signal }) => {
      const entries = await http.get<StoreStaffEntry[] | undefined>(
        apiPath`/api/admin/store-staff/user/${userId!}`,
        { signal, __suppress403Toast: true },
      )
      return Array.isArray(entries) ? entries.filter(({ is_active }) => is_active !== false) : []
    },
  })
