import { queryOptions } from '@tanstack/react-query'
import { atName, withAside } from '@/core/format'
import { rowsOf, readKept, record, asText } from '@/core/kept'
import { apiPath, http } from '@/core/net/http'
import { untilItComes } from '@/core/net/polling'
import { sharedKey } from '@/core/net/queryClient'
import { writeStored } from '@/core/storage'
import { listOf } from '@/core/wire'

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

type NamedStore = Pick<StoreStaffEntry, 'store_slug' | 'store_name'>

/** A store's name, with its slug where another of these stores shares the name, as branches may. */
export function nameAmong(
  stores: readonly NamedStore[],
  { store_slug: slug, store_name: name }: NamedStore,
): string {
  const isShared = stores.some((one) => one.store_name === name && one.store_slug !== slug)
  return isShared ? withAside(name, atName(slug)) : name
}

/** The key of the stores where the user works. */
export const OWN_JOBS = sharedKey('staff-memberships')

export const membership = record<StoreStaffEntry>({
  id: asText,
  store_id: asText,
  store_slug: asText,
  store_name: asText,
  role: asText,
})
const memoryKey = (userId: string) => `staff_memberships_${userId}`
const remembered = (userId: string) => readKept(memoryKey(userId), rowsOf(membership))

/** The id of a store where the user worked at the last visit. */
export const rememberedStoreId = (userId: string, slug: string) =>
  remembered(userId)?.find(({ store_slug }) => store_slug === slug)?.store_id

/**
 * Every store where a user works or has worked. The device keeps the last answer, so that staff find the till
 * as soon as the application opens.
 */
export const allStaffMembershipsQuery = (userId: string | undefined) =>
  queryOptions({
    queryKey: [...OWN_JOBS, userId],
    enabled: Boolean(userId),
    placeholderData: () => (userId && remembered(userId)) || undefined,
    queryFn: async ({ signal }) => {
      const answer = await http.get<StoreStaffEntry[] | undefined>(
        apiPath`/api/admin/store-staff/user/${userId!}`,
        { signal, __suppress403Toast: true },
      )
      const entries = listOf(answer).filter(Boolean)
      writeStored(memoryKey(userId!), entries)
      return entries
    },
    // Without an answer, staff on a new phone would see no way to their store.
    refetchInterval: untilItComes,
  })

/** The stores where the user works now; none for everybody else. */
export const staffMembershipsQuery = (userId: string | undefined) => ({
  ...allStaffMembershipsQuery(userId),
  select: (entries: StoreStaffEntry[]) => entries.filter(({ is_active }) => is_active !== false),
})
