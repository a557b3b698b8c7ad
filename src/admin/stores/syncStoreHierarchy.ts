/*
 * Sends a store's franchise link first, then posts the places to add and deletes those to remove.
 * Calls that went through before a refusal stay done.
 */
import { apiPath, http } from '@/core/net/http'
import { appQueryClient } from '@/core/net/queryClient'
import type { WireId } from '@/core/wire'
import type { StoreFranchiseLink, StorePlaceMembership } from '../storeRecords'
import { storePlacesQuery } from './queries'
import { type PlaceChanges, without } from './storeValues'

/** Sets a store's franchise and places, one call after the other. The first refusal ends it. */
export async function syncStoreHierarchy(
  storeId: WireId,
  link: StoreFranchiseLink,
  { added, removed }: PlaceChanges,
): Promise<void> {
  await http.patch(apiPath`/api/store/${storeId}/franchise`, link)
  // Reads the cache without a request. With nothing cached, each added place is posted and none is
  // deleted.
  const linked = appQueryClient.getQueryData(storePlacesQuery(storeId).queryKey) ?? []
  for (const place_id of without(added, linked)) {
    const membership: StorePlaceMembership = { place_id, membership_type: 'primary' }
    await http.post(apiPath`/api/store/${storeId}/places`, membership)
  }
  // Walks the linked places, so a removed id that isn't linked causes no call.
  for (const placeId of linked.filter((id) => without([id], removed).length === 0)) {
    await http.delete(apiPath`/api/store/${storeId}/places/${placeId}`)
  }
}
