import { useQueryClient } from '@tanstack/react-query'
import { useRef } from 'react'
import { apiPath, http } from '@/core/net/http'
import { useReconnection, useSocket } from '@/core/net/socket'
import type { WireId } from '@/core/wire'
import { doneWith } from '@/core/writes/doneWith'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readFirst } from '@/core/writes/readFirst'
import { readNow } from '@/core/writes/useCheckedWrite'
import { useWrite } from '@/core/writes/useWrite'
import { readAfterStep } from './liveOrders'
import { orderQueries, patchCachedOrder } from './orderQueries'
import type { Order, OrderStatus } from './orderRecords'
import { buyerOf, hasEnded, namesOf, questionBefore } from './orderStatus'
import { refundDue } from './refunds'
import { tellBackOnSale } from './tellBackOnSale'

const DONE: Partial<Record<OrderStatus, string>> = {
  confirmed: 'Pedido aceptado',
  preparing: 'Pedido enviado a cocina',
  ready: 'Pedido marcado como listo',
  completed: 'Pedido completado',
  cancelled: 'Pedido cancelado',
}

interface Step {
  order: Order
  status: OrderStatus
}

/**
 * While events are missed, the list offers steps that a colleague has taken: a dish that is ready would go
 * back to the kitchen, and its buyer home.
 */
function useOvertaking(storeId: WireId) {
  const { isLost } = useSocket()
  const backAt = useRef(0)
  useReconnection(() => void (backAt.current = Date.now()))
  const list = orderQueries.active(storeId)
  const queryClient = useQueryClient()
  return async ({ order, status }: Step): Promise<void> => {
    const { dataUpdatedAt = 0 } = queryClient.getQueryState(list.queryKey) ?? {}
    if (hasEnded(status) || (!isLost && dataUpdatedAt > backAt.current)) return
    const active = await readFirst(() => readNow(list)).catch(() => [])
    const now = active.find(({ id }) => id === order.id)?.status ?? status
    if (now !== order.status && now !== status) {
      throw new Error('Alguien más ya avanzó este pedido. Mira cómo va ahora.')
    }
  }
}

/** Moves orders on. Several may be on their way at once, each with one step at a time. */
export function useOrderSteps(storeId: WireId) {
  const queryClient = useQueryClient()
  const checkOvertaking = useOvertaking(storeId)

  const stepping = useWrite({
    rowOf: ({ order }) => order.id,
    send: async (step: Step) => {
      await checkOvertaking(step)
      const { order, status } = step
      return orFoundInPlace<{ order?: Order } | undefined>(
        http.post(apiPath`/api/store/order/${order.id}/status`, { status }),
        async () => {
          const active = await readNow(orderQueries.active(storeId))
          const found = active.find(({ id }) => id === order.id)
          return (found ? found.status === status : hasEnded(status)) && {}
        },
      )
    },
    refreshes: { nothingBecause: '`readAfterStep` reads for the step and its live event together' },
    success: (answer, { order, status }) => {
      const refund = status === 'cancelled' && refundDue(answer?.order ?? order, buyerOf(order))
      const done = doneWith(DONE[status] ?? '', ...namesOf(order))
      return [done, refund].filter(Boolean).join('. ')
    },
    failure: 'No se pudo actualizar el estado del pedido',
    onSuccess: (_, { order, status }) => {
      // Now, not before the answer: until then its row stays in its place.
      patchCachedOrder(queryClient, storeId, order.id, { status })
      readAfterStep(storeId, hasEnded(status))
      if (status === 'cancelled') tellBackOnSale(order.items)
    },
    onFailure: (_, { status }) => readAfterStep(storeId, hasEnded(status)),
  })

  const confirming = useWrite({
    rowOf: (order) => order.id,
    send: async (order: Order) => {
      const readDelivery = () =>
        http.get<{ id?: WireId; status?: string } | undefined>(
          apiPath`/api/transport/requests/by-order/${order.id}`,
        )
      const request = await readDelivery()
      if (!request?.id) throw new Error('No se encontró solicitud de transporte asociada')
      await orFoundInPlace<unknown>(
        http.post(apiPath`/api/transport/${request.id}/confirm`),
        async () => (await readDelivery())?.status === 'completed',
      )
    },
    refreshes: [orderQueries.active(storeId).queryKey],
    success: (_, order) => doneWith('Entrega confirmada y pago liberado', ...namesOf(order)),
    failure: 'Error al confirmar entrega',
    onSuccess: (_, order) => void stepping.run({ order, status: 'completed' }),
  })

  return {
    step: (order: Order, status: OrderStatus) => {
      const question = questionBefore(order, status)
      if (!question || window.confirm(question)) void stepping.run({ order, status })
    },
    confirmDelivery: confirming.run,
    isBusy: ({ id }: Order) => stepping.isRunningFor(id) || confirming.isRunningFor(id),
  }
}

export type OrderSteps = ReturnType<typeof useOrderSteps>
