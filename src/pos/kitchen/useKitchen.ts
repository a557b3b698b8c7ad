import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import { displayText } from '@/core/format'
import { record, rowsOf, wireRecord } from '@/core/kept'
import { showFailure } from '@/core/net/failures'
import { pollEvery } from '@/core/net/polling'
import { readAgain, untilAnswered } from '@/core/net/queryClient'
import { lastingDraft } from '@/core/session/lastingDraft'
import { sameId, type WireId } from '@/core/wire'
import { useStoreOrderEvents, useStoreRoom } from '@/store/orders/liveOrders'
import { orderQueries, patchCachedOrder, readIfCancelled } from '@/store/orders/orderQueries'
import type { Order, OrderStatus } from '@/store/orders/orderRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import { refuseOvertaken, sendStep, useOvertaking } from '@/store/orders/orderStep'
import { sourceOf } from '@/store/orders/paymentIn'
import { questionBefore } from '@/store/orders/questions'
import { partOf } from '@/ui/lists/Loaded'
import { useRowsInPlace } from '@/ui/lists/useRowsInPlace'
import { toast } from '@/ui/overlays/toast'
import { sayUntilSeen, unsay, useUnseen } from '../sale/untilSeen'
import { KitchenStatusQueue } from './KitchenStatusQueue'

/** From the stove. */
const READABLE_MS = 10_000

type CookedOrder = Pick<
  Order,
  'id' | 'invoice_number' | 'code' | 'status' | 'corrected_by' | 'notes'
>

/** By then it has been eaten, or thrown away. */
const COOKED_MS = 2 * 3_600_000
const stoveOf = (storeId: WireId) =>
  lastingDraft(
    `shop:stove:${storeId}`,
    record({ orders: rowsOf(wireRecord<CookedOrder>()) }),
    COOKED_MS,
    'local',
  )

function tellCancelled(
  storeId: WireId,
  { invoice_number, code, status, corrected_by: next }: CookedOrder,
): void {
  const text = `#${invoice_number ?? code} anulada`
  if (next) toast.error(`${text}: ahora es la #${next}`, { duration: READABLE_MS })
  // Whoever is cooking it looks up once it is done.
  else if (status === 'preparing') sayUntilSeen(storeId, text, text)
  else toast.error(text, { duration: READABLE_MS })
}

/** "Sin nueces" is written while the cook looks at the pan: nobody reads their card a second time. */
function tellNewNotes(
  storeId: WireId,
  { id, invoice_number, code, notes }: Order,
  cooking: readonly CookedOrder[],
): void {
  const begun = cooking.find((card) => card.id === id)
  const text = displayText(notes)
  if (!begun || text === displayText(begun.notes)) return
  if (text) sayUntilSeen(storeId, `notes:${id}`, `#${invoice_number ?? code}: ${text}`)
  else unsay(storeId, `notes:${id}`)
}

/** It rang before its customer had paid, and nobody has begun with it. */
function tellPaid(order: Order): void {
  if (order.status !== 'pending' || sourceOf(order) !== 'pos_qr') return
  toast.success(`#${order.invoice_number ?? order.code} pagada`, {
    icon: '🔔',
    duration: READABLE_MS,
  })
}

export type Kitchen = ReturnType<typeof useKitchen>

/** One store's active orders, kept current, and the way to move them. */
export function useKitchen(storeId: WireId) {
  const queryClient = useQueryClient()
  const list = orderQueries.kitchen(storeId)
  const orders = useQuery({ ...list, refetchInterval: pollEvery(10_000) })
  const readOrders = () => readAgain([list.queryKey])
  useUnseen(storeId)

  /**
   * What is on the stove: cancelled while the line is dead, or the cook looks at another tab, it leaves
   * without a word. A phone that lies dark beside it forgets the page, too.
   */
  const stove = stoveOf(storeId)
  const cooking = () => stove.read()?.orders ?? []
  const takeOff = (id: string) =>
    stove.write({ orders: cooking().filter((card) => card.id !== id) })
  useStoreRoom(storeId, 'kitchen', readOrders)
  useStoreOrderEvents(storeId, ({ kind, orderId, changes }) => {
    if (kind === 'new') toast.success('¡Nueva Orden!', { icon: '🔔' })
    // As last shown: a dashboard around the board may have taken it off the list already.
    const card = orders.data?.find(({ id }) => sameId(id, orderId))
    if (card && kind === 'paid') tellPaid(card)
    if (card && isCancelled(changes.status)) {
      takeOff(card.id)
      tellCancelled(storeId, card)
    }
    readOrders()
  })

  const watch = useEffectEvent(async (shown: readonly Order[]) => {
    const before = cooking()
    for (const order of shown) tellNewNotes(storeId, order, before)
    const gone = before.filter((card) => !shown.some(({ id }) => id === card.id))
    const onStove = shown
      .filter(({ status }) => status === 'preparing')
      .map(({ id, invoice_number, code, status, notes }) => ({
        id,
        invoice_number,
        code,
        status,
        notes,
      }))
    stove.write({ orders: [...onStove, ...gone] })
    for (const card of gone) {
      // Nothing else tells of a card that has left the board.
      const sale = await readIfCancelled(storeId, card.invoice_number, { retry: untilAnswered })
      // An event, or another look at the board, was quicker.
      if (!cooking().some(({ id }) => id === card.id)) continue
      takeOff(card.id)
      if (sale) tellCancelled(storeId, { ...card, corrected_by: sale.corrected_by })
    }
  })
  useEffect(() => void (orders.data && watch(orders.data)), [orders.data])

  const checkOvertaking = useOvertaking(list)
  const [waitingIds, setWaitingIds] = useState<string[]>([])
  const [queue] = useState(
    () =>
      new KitchenStatusQueue({
        send: async ({ orderId, status, from }) => {
          await checkOvertaking({ id: orderId, status: from }, status)
          // Its turn comes after others', and each of them may have had the list read again.
          const now = queryClient.getQueryData(list.queryKey)?.find(({ id }) => id === orderId)
          refuseOvertaken(from, status, now?.status)
          return sendStep(storeId, list, now ?? { id: orderId }, status)
        },
        onMoved: ({ orderId, status }) =>
          patchCachedOrder(queryClient, storeId, orderId, { status }),
        onRateLimited: (seconds) =>
          toast.error(`Demasiadas solicitudes. Reintentando en ${seconds}s...`, {
            id: 'kds-rate-limit',
          }),
        onFailure: (error) => showFailure(error, 'Error al actualizar estado del pedido'),
        onWaiting: setWaitingIds,
        // After a failure too: it may be a lost answer, or an order that ended elsewhere.
        onDrained: readOrders,
      }),
  )

  const isMoving = ({ id }: Order) => waitingIds.includes(id)
  const data = useRowsInPlace(orders.data, { keyOf: ({ id }) => id, isChanging: isMoving })
  return {
    orders: { ...partOf(orders, (all) => all), data },
    move: (order: Order, status: OrderStatus) => {
      const question = questionBefore(order, status)
      if (!question || window.confirm(question)) {
        queue.enqueue({ orderId: order.id, status, from: order.status })
      }
    },
    isMoving,
  }
}
