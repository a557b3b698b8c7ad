import { queryOptions, useQueryClient } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { sameId, type WireId } from '@/core/wire'
import { useWrite } from '@/core/writes/useWrite'
import type { Store, TravelPlan } from '@/store/records'
import { readsOfProducts } from '../productWrites'

export const travelPlansQuery = (storeId: WireId) =>
  queryOptions({
    queryKey: ['store-travel-plans', storeId],
    queryFn: ({ signal }) =>
      http
        .get<TravelPlan[]>(apiPath`/api/store/${storeId}/travel-plans`, {
          signal,
          __suppress403Toast: true,
        })
        .then((plans) => (Array.isArray(plans) ? plans : [])),
    // A save sends all of a plan: it would put back the departure that a colleague has moved
    // meanwhile, and its travellers would come on the wrong day.
    refetchInterval: pollEvery(60_000),
  })

interface PlanSave {
  productId: string
  data: TravelPlan
}

const pathOf = (productId: string) => apiPath`/api/store/product/${productId}/travel-plan`

/** Each shows in the list at once: the form, which follows the list, would else jump back. */
export function usePlanWrites(store: Store) {
  const queryClient = useQueryClient()
  const { queryKey } = travelPlansQuery(store.id)
  const refreshes = [queryKey, ...readsOfProducts(store)] as const
  const changeList = (step: (plans: TravelPlan[]) => TravelPlan[]) =>
    queryClient.setQueryData(queryKey, (plans) => plans && step(plans))
  return {
    create: useWrite({
      send: ({ productId, data }: PlanSave) => http.post<unknown>(pathOf(productId), data),
      refreshes,
      success: 'Plan de viaje creado',
      failure: 'Error al crear plan de viaje',
      onSuccess: (_, { productId, data }) =>
        changeList((plans) => [...plans, { ...data, product_id: productId }]),
    }),
    update: useWrite({
      send: ({ productId, data }: PlanSave) => http.put<unknown>(pathOf(productId), data),
      refreshes,
      success: 'Plan de viaje actualizado',
      failure: 'Error al actualizar plan de viaje',
      onSuccess: (_, { productId, data }) =>
        changeList((plans) =>
          plans.map((plan) => (sameId(plan.product_id, productId) ? { ...plan, ...data } : plan)),
        ),
    }),
    remove: useWrite({
      send: (productId: string) => http.delete<unknown>(pathOf(productId)),
      refreshes,
      success: 'Plan de viaje eliminado',
      failure: 'Error al eliminar plan de viaje',
    }),
  }
}
