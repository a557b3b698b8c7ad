import { useQuery } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { sharedKey } from '@/core/net/queryClient'
import { normalizeRoles } from './account/roles'
import { useAuth } from './session'
import type { WireRole } from './user'

const TWO_MINUTES = 120_000

export const OWN_ROLES = sharedKey('own-roles')

/**
 * Reads the roles every two minutes, and the whole user when they have changed. So a new
 * administrator sees the way to the console without a reload.
 */
export function useRolesPoll(): void {
  const { user, refreshUser } = useAuth()
  useQuery({
    queryKey: [...OWN_ROLES, user?.id],
    queryFn: async ({ signal }) => {
      const answer = await http.get<{ roles?: WireRole[] } | undefined>('/api/roles/me', { signal })
      const roles = normalizeRoles(answer?.roles ?? [])
      if (String(roles) !== String(user?.roles)) await refreshUser()
      return roles
    },
    enabled: user !== null,
    // The session has just read them.
    initialData: user?.roles,
    staleTime: TWO_MINUTES,
    refetchInterval: pollEvery(TWO_MINUTES),
    notifyOnChangeProps: [],
  })
}
