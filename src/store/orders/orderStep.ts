import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef } from 'react'
import { apiPath, http } from '@/core/net/http'
import { useReconnection, useSocket } from '@/core/net/socket'
import type { WireId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readFirst } from '@/core/writes/readFirst'
import { storedNow } from '@/core/writes/storedNow'
import { readNow } from '@/core/writes/storedNow'
import { orderQueries } from './orderQueries'
import type { Invoice, Order, OrderStatus } from './orderRecords'
import { hasEnded, isCancelled } from './orderStatus'

/** The list of open orders on the screen that offers the step. */
type OpenOrders = ReturnType<typeof orderQueries.active>

/** Moves an order to `status`. If the answer gets lost, the stored order tells whether it worked. */
export const sendStep = (
  storeId: WireId,
  list: OpenOrders,
  order: Pick<Invoice, 'id' | 'created_at'>,
  status: OrderStatus,
) =>
  orFoundInPlace<{ order?: Order } | undefined>(
    http.post(apiPath`/api/store/order/${order.id}/status`, { status }),
    async () => {
      const found = (await readNow(list)).find(({ id }) => id === order.id)
      if (found || !hasEnded(status)) return found?.status === status && {}
      // A colleague may have completed the order that was to be cancelled: then the step has failed.
      const ended = await storedNow(orderQueries.current(storeId, order))
      return ended && isCancelled(ended.status) === isCancelled(status) && { order: ended }
    },
  )

const ROAD: readonly OrderStatus[] = ['pending', 'confirmed', 'preparing', 'ready']

/**
 * Refuses a step if a colleague has moved the order at least as far since the screen showed it at `from`. An
 * order that was only accepted or paid meanwhile still takes the step.
 */
export function refuseOvertaken(from: OrderStatus, status: OrderStatus, now = status): void {
  const isAhead = !ROAD.slice(0, ROAD.indexOf(status) + 1).includes(now)
  if (hasEnded(status) || now === from || !isAhead) return
  throw new Error('Alguien más ya avanzó este pedido. Mira cómo va ahora.')
}

/**
 * Refuses steps that a colleague has overtaken, as a list may offer them while events are missed: a dish that
 * is ready would go back to the kitchen.
 */
export function useOvertaking(list: OpenOrders) {
  const { isLost } = useSocket()
  // A ref, as the kitchen's queue keeps the returned function and needs the connection's current state.
  const wasLost = useRef(isLost)
  useEffect(() => void (wasLost.current = isLost), [isLost])
  const backAt = useRef(0)
  useReconnection(() => void (backAt.current = Date.now()))
  const queryClient = useQueryClient()
  return async (shown: Pick<Order, 'id' | 'status'>, status: OrderStatus): Promise<void> => {
    const { dataUpdatedAt = 0 } = queryClient.getQueryState(list.queryKey) ?? {}
    if (hasEnded(status) || (!wasLost.current && dataUpdatedAt > backAt.current)) return
    const open = await readFirst(() => readNow(list)).catch(() => [])
    refuseOvertaken(shown.status, status, open.find(({ id }) => id === shown.id)?.status)
  }
}
