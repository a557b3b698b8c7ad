/*
 * Builds the React Query options for a store's owner record, loyalty settings, metrics, PIN
 * status, roles and staff. Each query puts its slug or store id in the key and passes on the abort
 * signal. Single records fall back to {} because a query function may not resolve to undefined;
 * the lists go through `listOf`.
 */
import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { noneYet } from '@/core/net/noneYet'
import { listOf, type WireId } from '@/core/wire'
import { salesOf } from './orders/salesKey'
import type {
  OwnedStore,
  StoreLoyaltyConfig,
  StoreMetrics,
  StoreRole,
  StoreStaffMember,
} from './records'

/** What staff read about their store. If they lack a right, the screen says so, without a toast. */
export const storeQueries = {
  owner: (slug: string) =>
    queryOptions({
      queryKey: ['store-owner', slug],
      // `_ts` makes each request's URL new, so an HTTP cache can't answer with an older copy. It
      // stays out of the key, where a changing time would start a new query on each render.
      queryFn: async ({ signal }) =>
        (await http.get<OwnedStore | undefined>(apiPath`/api/store/owner/${slug}`, {
          params: { _ts: Date.now() },
          signal,
          __suppress403Toast: true,
        })) ?? {},
    }),

  loyalty: (storeId: WireId) =>
    queryOptions({
      queryKey: ['store-loyalty', storeId],
      queryFn: async ({ signal }): Promise<StoreLoyaltyConfig> => {
        const path = apiPath`/api/store/${storeId}/loyalty`
        const options = { signal, __suppress403Toast: true }
        // The `catch` comes before `??`: if `noneYet` turns a failure into null or undefined, the
        // result is {}, and if it throws, the query fails.
        return (await http.get<StoreLoyaltyConfig | undefined>(path, options).catch(noneYet)) ?? {}
      },
    }),

  // Lies under the sales key, so invalidating `salesOf(storeId)` refreshes the metrics too.
  metrics: (storeId: WireId) =>
    queryOptions({
      queryKey: [...salesOf(storeId), 'metrics'],
      queryFn: async ({ signal }) =>
        (await http.get<StoreMetrics | undefined>(apiPath`/api/store/${storeId}/metrics`, {
          signal,
        })) ?? {},
    }),

  pinStatus: (storeId: WireId) =>
    queryOptions({
      queryKey: ['store-pin-status', storeId],
      // After an empty answer `has_pin` is undefined, not false.
      queryFn: async ({ signal }) =>
        (await http.get<{ has_pin?: boolean } | undefined>(
          apiPath`/api/store/${storeId}/security/pin-status`,
          { signal },
        )) ?? {},
    }),

  roles: (storeId: WireId) =>
    queryOptions({
      queryKey: ['store-roles', storeId],
      queryFn: async ({ signal }) => {
        const roles = await http.get<StoreRole[] | undefined>(
          apiPath`/api/store/${storeId}/roles`,
          {
            signal,
            __suppress403Toast: true,
          },
        )
        return listOf(roles)
      },
    }),

  // Keys match by whole elements, so invalidating ['store-roles', storeId] doesn't reach this
  // list.
  staff: (storeId: WireId) =>
    queryOptions({
      queryKey: ['store-roles-staff', storeId],
      queryFn: async ({ signal }) => {
        const staff = await http.get<StoreStaffMember[] | undefined>(
          apiPath`/api/store/${storeId}/roles/staff`,
          { params: { _ts: Date.now() }, signal, __suppress403Toast: true },
        )
        return listOf(staff)
      },
    }),
}
