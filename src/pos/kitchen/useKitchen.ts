import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import { displayText } from '@/core/format'
import { present, record, rowsOf, wireRecord } from '@/core/kept'
import { showFailure } from '@/core/net/failures'
import { pollEvery } from '@/core/net/polling'
import { readAgain, untilAnswered } from '@/core/net/queryClient'
import { timedDraft } from '@/core/session/timedDraft'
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

/** Long enough to be read from the stove. */
const READABLE_MS = 10_000

type CookedOrder = Pick<
  Order,
  'id' | 'invoice_number' | 'code' | 'status' | 'corrected_by' | 'notes'
>

/** Orders on the stove are remembered for this long. After that they are eaten, or thrown away. */
const COOKED_MS = 2 * 3_600_000
const stoveOf = (storeId: WireId) =>
  timedDraft(
    `shop:stove:${storeId}`,
    record({ orders: rowsOf(wireRecord<CookedOrder>({ id: present })) }),
    COOKED_MS,
    'local',
  )

function tellCancelled(
  storeId: WireId,
  { invoice_number, code, status, corrected_by: next }: CookedOrder,
): void {
  const text = `#${invoice_number ?? code} anulada`
  if (next) toast.error(`${text}: ahora es la #${next}`, { duration: READABLE_MS })
  // A cook who is busy with this order looks up late, so the message stays until it is answered.
  else if (status === 'preparing') sayUntilSeen(storeId, text, text)
  else toast.error(text, { duration: READABLE_MS })
}

/** Says that an order has a new note while it is being cooked: no cook reads the same card twice. */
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

/** Says that an order by QR is paid. It was announced before that, and no cook has begun with it. */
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
   * The orders that are being cooked, kept on the device. One that is cancelled while the page is
   * closed or offline just disappears from the board; this list tells which orders to ask about.
   */
  const stove = stoveOf(storeId)
  const cooking = () => stove.read()?.orders ?? []
  const takeOff = (id: string) =>
    stove.write({ orders: cooking().filter((card) => card.id !== id) })
  useStoreRoom(storeId, 'kitchen', readOrders)
  useStoreOrderEvents(storeId, ({ kind, orderId, changes }) => {
    if (kind === 'new') toast.success('¡Nueva Orden!', { icon: '🔔' })
    // The order as it was last shown: a dashboard around the board may have taken it off the list already.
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
      // Only a read tells why a card has left the board.
      const sale = await readIfCancelled(storeId, card.invoice_number, { retry: untilAnswered })
      // An event, or another look at the board, has said it already.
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
          // The queue may send a move late, when others have moved the order already.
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
        // Read after a failure, too: the answer may have been lost, or the order have ended elsewhere.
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
