import { queryOptions, useQuery } from '@tanstack/react-query'
import { isOutcomeUnknown, statusOf } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { appQueryClient, readAgain, sharedKey } from '@/core/net/queryClient'
import { readAhead } from '@/core/net/readAhead'
import { useAuth } from '@/core/session/session'
import { storedUser } from '@/core/session/storedSession'
import type { UserRecord } from '@/core/session/user'
import type { WireId } from '@/core/wire'
import { allStaffMembershipsQuery, OWN_JOBS, rememberedStoreId } from './staffMemberships'
import type { StaffPermissions } from './staffRights'

const UUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i
const TWO_MINUTES = 120_000
const SILENT = { __suppress403Toast: true }

async function storeIdOf(slugOrId: string): Promise<string | null> {
  if (UUID.test(slugOrId)) return slugOrId
  try {
    const store = await http.get<{ id?: string } | undefined>(
      apiPath`/api/store/by-slug/${slugOrId}`,
      { params: { _ts: Date.now() }, ...SILENT },
    )
    return store?.id ?? null
  } catch (error) {
    // Only a refusal says that there is no such store; a passing failure must not take known rights away.
    if (isOutcomeUnknown(error) || statusOf(error) === 429) throw error
    return null
  }
}

/** Finds a store's id in the user's list of jobs: looking it up by slug would read the whole catalogue. */
async function idFromJobs(userId: string | undefined, slug: string): Promise<string | undefined> {
  if (!userId || UUID.test(slug)) return undefined
  const jobs = await readAhead(allStaffMembershipsQuery(userId))
  return jobs?.find(({ store_slug }) => store_slug === slug)?.store_id
}

/** The key of the user's own rights in stores. */
export const OWN_RIGHTS = sharedKey('storeStaff')

/** `knownId` is called at each read, as the list of jobs may come only after the first one. */
const storeStaffQuery = (
  slugOrId: string,
  knownId: () => WireId | null | undefined,
  userId?: string,
) =>
  queryOptions({
    queryKey: [...OWN_RIGHTS, slugOrId],
    enabled: slugOrId !== '',
    // An owner may change rights while a till or dashboard stays open for days.
    refetchInterval: ({ state }) => Boolean(state.data) && pollEvery(TWO_MINUTES)(),
    retry: (failures, error) => failures < 2 && isOutcomeUnknown(error.cause),
    queryFn: async (): Promise<StaffPermissions | null> => {
      const left = () => {
        // A dismissed member must no longer see the store's chat, so the list of jobs is read again.
        if (appQueryClient.getQueryData([...OWN_RIGHTS, slugOrId])) readAgain([OWN_JOBS])
        return null
      }
      try {
        const storeId =
          knownId() || (await idFromJobs(userId, slugOrId)) || (await storeIdOf(slugOrId))
        if (!storeId) return null
        const staff = await http.get<StaffPermissions | undefined>(
          apiPath`/api/store/${storeId}/staff/me`,
          { params: { _ts: Date.now() }, ...SILENT },
        )
        return staff ?? null
      } catch (error) {
        // The user isn't on the staff, or may not ask. Either way there are no rights.
        if (statusOf(error) === 403 || statusOf(error) === 404) return left()
        throw new Error('Failed to fetch staff roles', { cause: error })
      }
    },
  })

/** The store's id, if the device already knows it: finding a store by its slug reads its whole catalogue. */
const knownIdOf = (slug: string, user: UserRecord | null) =>
  (slug === user?.home_store_slug && user.home_store_id) ||
  (user?.id && rememberedStoreId(user.id, slug))

/** The signed-in user's rights in a store, by its slug or id; null for a user who isn't on its staff. */
export function useStoreStaff(slugOrId: string) {
  const { user } = useAuth()
  return useQuery(storeStaffQuery(slugOrId, () => knownIdOf(slugOrId, user), user?.id))
}

/**
 * Reads the rights of the last visit's user while the session is still being checked. For a store that is new
 * to this device, the caller must give the id.
 */
export async function readStoreStaff(slug: string, storeId?: WireId) {
  const knownId = knownIdOf(slug, storedUser()) || storeId
  return knownId ? readAhead(storeStaffQuery(slug, () => knownId)) : undefined
}
