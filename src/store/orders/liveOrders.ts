import { useQueryClient } from '@tanstack/react-query'
import { useEffect } from 'react'
import { appQueryClient, type ReadKey, readAgain, readWhenShown } from '@/core/net/queryClient'
import { createRefresher } from '@/core/net/refresher'
import { useSocketEvent, useSocketRoom } from '@/core/net/socket'
import { sameId, type WireId } from '@/core/wire'
import { orderQueries, patchCachedOrder, readsOfOrders, readsOfSteps } from './orderQueries'
import type { Order, StoreOrderEvent } from './orderRecords'
import { hasEnded } from './orderStatus'
import { takingsOf } from './salesKey'

const readAll = (keys: readonly ReadKey[]) =>
  Promise.all(keys.map((queryKey) => appQueryClient.invalidateQueries({ queryKey })))

/** The lists have a refresher of their own: a new order can't wait until all of a day's payments are read. */
const createRefreshers = (storeId: WireId) => ({
  lists: createRefresher(() => readAll(readsOfSteps(storeId))),
  takings: createRefresher(() => readAll([takingsOf(storeId)])),
})
const refreshers = new Map<string, ReturnType<typeof createRefreshers>>()

/** Reads a store's orders again after a step. The live event about that step starts no second read. */
export function readAfterStep(storeId: WireId, withTakings: boolean): void {
  const key = String(storeId)
  const { lists, takings } = refreshers.get(key) ?? createRefreshers(storeId)
  refreshers.set(key, { lists, takings })
  lists.soon()
  if (withTakings) takings.soon()
}

/**
 * Whether an event says that an order was paid or has ended. One that isn't in the list counts as
 * unpaid before.
 */
function isPaidOrEnded(known: Order | undefined, { kind, changes }: OrderNews) {
  // The lists may already show the payment, if they were read again for another order.
  if (kind === 'paid') return true
  const { status, payment_status } = changes
  const before = known?.payment_status ?? 'unpaid'
  const now = payment_status ?? (known ? before : 'paid')
  return hasEnded(status) || now !== before
}

interface OrderNews {
  kind: 'new' | 'updated' | 'paid'
  orderId: WireId | undefined
  /** Only the fields that the event carries. */
  changes: Partial<Pick<Order, 'status' | 'payment_status'>>
}

/** Listens to one store's order events, without joining a room. Events that name no store count too. */
export function useStoreOrderEvents(storeId: WireId, handler: (news: OrderNews) => void): void {
  const hear = (kind: OrderNews['kind']) => (event: StoreOrderEvent | null | undefined) => {
    if (!sameId(event?.storeId ?? event?.store_id ?? storeId, storeId)) return
    const status = kind === 'paid' ? undefined : event?.status
    const payment_status =
      event?.paymentStatus ?? event?.payment_status ?? (kind === 'paid' ? 'paid' : undefined)
    handler({
      kind,
      orderId: event?.orderId ?? event?.order_id,
      changes: { ...(status && { status }), ...(payment_status && { payment_status }) },
    })
  }
  useSocketEvent('store:new-order', hear('new'))
  useSocketEvent('store:order-updated', hear('updated'))
  useSocketEvent('store:order-paid', hear('paid'))
}

/** Joins one of a store's rooms; `catchUp` runs whenever events may have been missed. */
export function useStoreRoom(storeId: WireId, room: 'orders' | 'kitchen', catchUp: () => void) {
  const name = `store:${storeId}:${room}`
  useSocketRoom(['join-room', name], ['leave-room', name], catchUp)
}

/** Keeps a store's order lists and sales figures current without polling. */
export function useStoreOrderLiveUpdates(storeId: WireId): void {
  const queryClient = useQueryClient()
  const catchUp = () => readAgain(readsOfOrders(storeId))
  // Without events these reads grow stale, so they are read again when next shown.
  useEffect(() => () => readWhenShown(readsOfOrders(storeId)), [storeId])
  // Both rooms are joined at the same moment, so one `catchUp` serves both.
  useStoreRoom(storeId, 'orders', () => undefined)
  useStoreRoom(storeId, 'kitchen', catchUp)
  useStoreOrderEvents(storeId, (news) => {
    const { kind, orderId, changes } = news
    const open = queryClient.getQueryData(orderQueries.active(storeId).queryKey)
    const known = open?.find(({ id }) => sameId(id, orderId))
    if (kind !== 'new' && orderId !== undefined) {
      patchCachedOrder(queryClient, storeId, orderId, changes)
    }
    readAfterStep(storeId, isPaidOrEnded(known, news))
  })
}
