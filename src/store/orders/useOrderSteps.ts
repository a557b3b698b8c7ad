/*
 * Moves a store's orders from one status to the next and confirms deliveries. Both writes are
 * keyed by the order's id, so one order's request doesn't mark another as busy. A confirmed
 * delivery runs on into the step to `completed`, while a cancellation ends with notices about the
 * refund and the stock.
 */
import { useQueryClient } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import { doneWith } from '@/core/writes/doneWith'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import { toast } from '@/ui/overlays/toast'
import { readAfterStep } from './liveOrders'
import { orderQueries, patchCachedOrder } from './orderQueries'
import type { Order, OrderStatus } from './orderRecords'
import { buyerOf, hasEnded, namesOf } from './orderStatus'
import { sendStep, useOvertaking } from './orderStep'
import { questionBefore } from './questions'
import { refundDue } from './refunds'
import { tellBackOnSale } from './tellBackOnSale'

/**
 * A status that is missing here gives an empty text.
 */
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

/** Moves orders on. Several can be on their way at once, each with one step at a time. */
export function useOrderSteps(storeId: WireId) {
  const queryClient = useQueryClient()
  const list = orderQueries.active(storeId)
  const checkOvertaking = useOvertaking(list)

  const stepping = useWrite({
    rowOf: ({ order }) => order.id,
    send: async ({ order, status }: Step) => {
      // Awaited before the request, so that a check that throws keeps the step from being sent.
      await checkOvertaking(order, status)
      return sendStep(storeId, list, order, status)
    },
    refreshes: { nothingBecause: '`readAfterStep` reads for the step and its live event together' },
    success: (_, { order, status }) => doneWith(DONE[status] ?? '', ...namesOf(order)),
    failure: 'No se pudo actualizar el estado del pedido',
    // The cached status is patched before the lists are read again, so the screen needn't wait for
    // that read.
    onSuccess: (answer, { order, status }) => {
      // The order leaves its place in the list only once the answer has come.
      patchCachedOrder(queryClient, storeId, order.id, { status })
      readAfterStep(storeId, hasEnded(status))
      if (status !== 'cancelled') return
      // A toast of its own, as it stays until it is read. The id keeps apart two orders with the same text.
      const refund = refundDue(answer?.order ?? order, buyerOf(order))
      // The text is empty when nothing has to be paid back, and then no toast appears.
      if (refund) toast(refund, { id: `refund:${order.id}` })
      tellBackOnSale(order.items)
    },
    // Reads again after a failure too: a request can reach the server although its answer gets
    // lost.
    onFailure: (_, { status }) => readAfterStep(storeId, hasEnded(status)),
  })

  // Confirms the transport request that belongs to an order, which has an id of its own and must
  // be looked up first.
  const confirming = useWrite({
    rowOf: (order) => order.id,
    send: async (order: Order) => {
      const readDelivery = () =>
        http.get<{ id?: WireId; status?: string } | undefined>(
          apiPath`/api/transport/requests/by-order/${order.id}`,
        )
      // The same read serves twice: here for the request's id, and below to see whether its status
      // is already `completed`.
      const request = await readDelivery()
      if (!request?.id) throw new Error('No se encontró solicitud de transporte asociada')
      await orFoundInPlace<unknown>(
        http.post(apiPath`/api/transport/${request.id}/confirm`),
        async () => (await readDelivery())?.status === 'completed',
      )
    },
    refreshes: [list.queryKey],
    success: (_, order) => doneWith('Entrega confirmada y pago liberado', ...namesOf(order)),
    failure: 'Error al confirmar entrega',
    // Calls the write directly instead of `step`, so staff get no second question after they have
    // confirmed the delivery.
    onSuccess: (_, order) => void stepping.run({ order, status: 'completed' }),
  })

  return {
    step: (order: Order, status: OrderStatus) => {
      // Without a question the step runs at once; if staff dismiss the question, nothing is sent.
      const question = questionBefore(order, status)
      if (!question || window.confirm(question)) void stepping.run({ order, status })
    },
    confirmDelivery: confirming.run,
    // Checks both writes, since a delivery's confirmation and the step after it are separate
    // requests for the same order.
    isBusy: ({ id }: Order) => stepping.isRunningFor(id) || confirming.isRunningFor(id),
  }
}

export type OrderSteps = ReturnType<typeof useOrderSteps>
