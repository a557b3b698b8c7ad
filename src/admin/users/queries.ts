import { type Query, queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import { type WireId, sameId } from '@/core/wire'
import { readNow } from '@/core/writes/storedNow'
import type { StoreStaffEntry } from '@/store/people/staffMemberships'
import type { AdminUserRow, AvailableRole, UsersAnswer } from '../userRecords'

export const USERS = sharedKey('admin-users')

export interface UserFilters {
  search: string
  role: string
}

export const usersQuery = ({ search, role }: UserFilters) =>
  queryOptions({
    queryKey: [...USERS, search, role],
    queryFn: async ({ signal }) =>
      (await http.get<UsersAnswer | undefined>('/api/admin/users', {
        params: { search: search || undefined, role: role || undefined },
        signal,
      })) ?? {},
    // Always read again, as another section may just have changed a balance.
    staleTime: 0,
  })

/** A user as stored now. They are also searched by name, as a new role may have filtered them out. */
export async function readUser(user: AdminUserRow, shown: UserFilters): Promise<AdminUserRow> {
  for (const filters of [shown, { search: user.username, role: '' }]) {
    const { users } = await readNow(usersQuery(filters))
    const found = users?.find(({ id }) => sameId(id, user.id))
    if (found) return found
  }
  throw new Error('The user is in neither list')
}

export const availableRolesQuery = queryOptions({
  queryKey: ['admin-available-roles'],
  // An empty answer isn't kept, and is asked for again at the next opening.
  staleTime: ({ state }: Query<AvailableRole[]>) => (state.data?.length ? Infinity : 0),
  queryFn: async ({ signal }) => {
    const answer = await http.get<{ data?: AvailableRole[] } | undefined>(
      '/api/admin/roles/available',
      { signal },
    )
    return answer?.data ?? []
  },
})

export const userJobsQuery = (userId: WireId) =>
  queryOptions({
    queryKey: ['store-staff-user', userId],
    queryFn: async ({ signal }) => {
      const entries = await http.get<StoreStaffEntry[] | undefined>(
        apiPath`/api/admin/store-staff/user/${userId}`,
        { signal },
      )
      return Array.isArray(entries) ? entries.filter(({ is_active }) => is_active !== false) : []
    },
  })
