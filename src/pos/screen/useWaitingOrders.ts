import { useQuery } from '@tanstack/react-query'
import { orderQueries } from '@/store/orders/orderQueries'
import { awaitsAcceptance } from '@/store/orders/orderStatus'
import type { Till } from './useTill'

/** The orders that wait to be accepted, and how many of them nobody has seen on this device. */
export function useWaitingOrders({ store, seenOrders }: Till) {
  const { data = [] } = useQuery(orderQueries.active(store.id))
  const waiting = data.filter(awaitsAcceptance)
  return { waiting, newOnes: waiting.filter(({ id }) => !seenOrders.includes(id)).length }
}
