/*
 * Reads a store's travel plans and writes the plan of one product. The query polls the list; the
 * writes share its key and one set of reads to refresh, and create and update also patch the
 * cached list on success. Both of these look at the stored plans while sending: create to find a
 * plan that is already in place, update to get the base for the typed changes.
 */
import { queryOptions, useQueryClient } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { listOf, sameId, type WireId } from '@/core/wire'
import { orFoundInPlace, orSentAgain } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import type { Store, TravelPlan } from '@/store/records'
import { readsOfProducts } from '../productWrites'
import type { TravelPlanChange } from '../records'
import { bodyOf, draftOf, planIn, type TravelPlanDraft } from './planDraft'

export const travelPlansQuery = (storeId: WireId) =>
  queryOptions({
    queryKey: ['store-travel-plans', storeId],
    queryFn: ({ signal }) =>
      http
        .get<TravelPlan[]>(apiPath`/api/store/${storeId}/travel-plans`, {
          signal,
          __suppress403Toast: true,
          isPolled: true,
        })
        .then(listOf),
    // Seats may be sold meanwhile, and the question before moving a departure needs their number.
    refetchInterval: pollEvery(60_000),
  })

interface NewPlan {
  productId: string
  data: TravelPlan
}

interface PlanChange {
  productId: string
  /**
   * The base for the changes if the stored list has no plan for this product.
   */
  shown: TravelPlan
  /**
   * Holds just the changed fields; update lays them over the stored plan.
   */
  changes: Partial<TravelPlanDraft>
  /**
   * If false, the flag is left out of the body rather than sent as false.
   */
  keepsTravellers: boolean
}

const pathOf = (productId: string) => apiPath`/api/store/product/${productId}/travel-plan`

/** Each change shows in the list at once, as the form follows the list and would otherwise jump back. */
export function usePlanWrites(store: Store) {
  const queryClient = useQueryClient()
  const query = travelPlansQuery(store.id)
  const { queryKey } = query
  const refreshes = [queryKey, ...readsOfProducts(store)] as const
  // While no list is cached, the updater returns undefined, which leaves the cache as it is.
  const changeList = (step: (plans: TravelPlan[]) => TravelPlan[]) =>
    queryClient.setQueryData(queryKey, (plans) => plans && step(plans))
  return {
    create: useWrite({
      send: ({ productId, data }: NewPlan) =>
        orFoundInPlace<unknown>(http.post(pathOf(productId), data), async () =>
          planIn(await storedNow(query), productId),
        ),
      refreshes,
      success: 'Plan de viaje creado',
      failure: 'Error al crear plan de viaje',
      // The product's id is added because update finds a plan in the list by it.
      onSuccess: (_, { productId, data }) =>
        changeList((plans) => [...plans, { ...data, product_id: productId }]),
    }),
    update: useWrite({
      // The whole plan is sent, so it is made from the stored one: otherwise a departure that a colleague
      // has moved would be moved back.
      send: ({ productId, shown, changes, keepsTravellers }: PlanChange) =>
        orSentAgain(async () => {
          const today = planIn(await storedNow(query), productId) ?? shown
          // If the changes hold only a capacity of 50 and the stored plan has a newly moved
          // departure, the body gets the 50 and that new departure.
          const data = bodyOf({ ...draftOf(today), ...changes })
          const body: TravelPlanChange = keepsTravellers
            ? { ...data, keeps_travellers: true }
            : data
          await http.put<unknown>(pathOf(productId), body)
          return data
        }),
      refreshes,
      success: 'Plan de viaje actualizado',
      failure: 'Error al actualizar plan de viaje',
      // `data` is the plan as sent but without `keeps_travellers`, so the flag doesn't get into
      // the list.
      onSuccess: (data, { productId }) =>
        changeList((plans) =>
          plans.map((plan) => (sameId(plan.product_id, productId) ? { ...plan, ...data } : plan)),
        ),
    }),
    remove: useWrite({
      send: (productId: string) => orSentAgain(() => http.delete<unknown>(pathOf(productId))),
      refreshes,
      success: 'Plan de viaje eliminado',
      failure: 'Error al eliminar plan de viaje',
    }),
  }
}
