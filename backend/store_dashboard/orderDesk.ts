import { formatInvoiceNumber } from '@/core/format'
import type { OrderHistoryFilters } from '@/store/orders/orderQueries'
import type { Order, OrderHistoryPage, OrderStatus } from '@/store/orders/orderRecords'
import { awaitsDeliveryCheck, hasEnded, isCancelled, kindOf } from '@/store/orders/orderStatus'
import { referencesOf } from '@/store/orders/references'
import type { Family } from '../server/backend.ts'
import { pageOf } from '../server/pages.ts'
import { refuse } from '../server/refusal.ts'
import { searchPeople } from '../server/searchPeople.ts'
import type { StoredUser, World } from '../server/world.ts'
import { announce } from '../store/announce.ts'
import { checkChangeDue } from '../store/orderPayment.ts'
import { receiveWith } from '../store/receiveMoney.ts'
import { orderIn, ordersOf, toListed } from '../store/sales.ts'
import { isAtTheTill, type StoredOrder } from '../store/storedOrder.ts'
import { tellBuyer } from '../store/tellBuyer.ts'
import { undoSale } from '../store/undoSale.ts'
import { bookedBy } from '../storefront/bookings.ts'
import { offerToDrivers } from '../transport/callDrivers.ts'
import { deliveryOf, isCarried } from '../transport/state.ts'
import { tellWhetherReady } from '../transport/tellOfTrips.ts'
import { endDelivery } from '../transport/trips.ts'
import { notePart } from './enterPayment.ts'

const ACCEPTED: OrderStatus[] = ['confirmed', 'preparing', 'ready', 'completed']
const ROOM = /^store:(.+):(?:orders|kitchen)$/

const search = searchPeople(({ invoice_number, invoice: { customer } }: StoredOrder) => [
  `#${invoice_number}`,
  formatInvoiceNumber(invoice_number),
  customer?.name,
  customer?.ci,
  customer?.phone,
])

/**
 * Finds orders by their transfer's reference, or by at least four of its digits; also by one that
 * was edited since.
 */
const hasReference = (typed: string) => {
  const bare = typed.replace(/\s/g, '')
  return (order: StoredOrder) =>
    bare.length >= 4 && referencesOf(order).some((one) => one.includes(bare))
}

function matching({ status, payment_status, type, seller_id, q }: Partial<OrderHistoryFilters>) {
  const isFound = search(q ?? '')
  const isPaidBy = hasReference(q ?? '')
  return (order: StoredOrder) =>
    (!status || (status === 'cancelled' ? isCancelled(order.status) : order.status === status)) &&
    (!payment_status || order.payment_status === payment_status) &&
    // Cancelled orders owe nothing, so the unpaid ones don't include them, unless the filter asks
    // for cancelled ones.
    (payment_status !== 'unpaid' || status === 'cancelled' || !isCancelled(order.status)) &&
    (!type || kindOf(order.type) === kindOf(type)) &&
    (!seller_id || order.seller_id === seller_id) &&
    (isFound(order) || isPaidBy(order))
}

/** Refuses a step that the order can't take. */
function checkStep(
  world: World,
  order: StoredOrder,
  status: OrderStatus,
  helper: StoredUser,
): void {
  if (status !== 'cancelled' && !ACCEPTED.includes(status)) refuse(400, 'Estado inválido')
  if (hasEnded(order.status) && order.status !== status) refuse(409, 'Este pedido ya terminó')
  // Two people must not both hand out the goods or give money back. The same person may press
  // again, as the first answer may be lost.
  const other = world.users.find(({ id }) => id === order.ended_by && id !== helper.id)
  if (hasEnded(order.status) && other) {
    const did = order.status === 'completed' ? 'entregó' : 'canceló'
    refuse(409, `${other.username} ya ${did} este pedido`)
  }
  // Its money is in the drawer. Only a credit note takes that out, which needs a right and a reason.
  if (
    status === 'cancelled' &&
    order.payment_status === 'paid' &&
    isAtTheTill(order.payment_method)
  ) {
    refuse(
      409,
      'Esta venta ya está pagada. Para deshacerla, usa «Anular». Si no lo ves, pídeselo a quien administra la tienda.',
    )
  }
  // Checked when the order is accepted, before the cash is taken.
  if (status !== 'cancelled') checkChangeDue(world, order)
}

/** A store's orders, for its desk, kitchen and till. */
export const orderDesk: Family = {
  routes(router, backend) {
    const { world } = backend

    router.get('/store/order/:storeId/orders/active', (req, res) => {
      backend.staffOf(req, req.params.storeId)
      const open = ordersOf(world, req.params.storeId).filter(
        (order) => !hasEnded(order.status) || awaitsDeliveryCheck(order),
      )
      res.json(
        open.map((order) => ({ ...toListed(world, order), appointments: bookedBy(world, order) })),
      )
    })

    router.get('/store/order/:storeId/orders/history', (req, res) => {
      backend.staffOf(req, req.params.storeId)
      const filters = req.query as Partial<OrderHistoryFilters>
      const found = ordersOf(world, req.params.storeId, filters).filter(matching(filters))
      const rows = pageOf(found, req.query).map((order) => toListed(world, order))
      res.json({ rows, total: found.length } satisfies OrderHistoryPage)
    })

    router.post('/store/order/:id/status', (req, res) => {
      const { status } = req.body as Pick<Order, 'status'>
      const order = orderIn(world, req.params.id)
      const helper = backend.staffOf(req, order.store_id)
      checkStep(world, order, status, helper)
      // A driver who has taken the order may never come, and the store then brings it itself.
      const isHandedOver = status === 'completed' && !isCarried(deliveryOf(world, order.id))
      if (status === 'cancelled') undoSale(backend, order, helper)
      // The driver's cash counts only when the delivery is confirmed.
      else receiveWith(backend, order, status === 'completed' && !isHandedOver ? 'ready' : status)
      if (isHandedOver) endDelivery(backend, order, helper)
      const before = order.status
      if (before !== status && (status === 'cancelled' || isHandedOver)) order.ended_by = helper.id
      order.status = status
      // Accepting an order confirms its transfer, even if the rest is paid in cash months later.
      if (status !== 'cancelled' && order.payment_status === 'unpaid') notePart(order)
      announce(backend, 'store:order-updated', order)
      // The first step accepts the order, whichever it is. An order that is set back isn't accepted
      // a second time.
      if (before === 'pending' && status !== 'cancelled' && !isAtTheTill(order.payment_method)) {
        tellBuyer(backend, order, 'confirmed', helper)
        offerToDrivers(backend, order)
      }
      // "Ready" isn't reported once the order is on its way or has arrived.
      const isNews =
        status !== 'confirmed' && !(status === 'ready' && order.invoice.pickup_photo_url)
      if (before !== status && isNews) tellBuyer(backend, order, status, helper)
      // The order was set to "ready" by mistake, and its buyer may already be on the way.
      const isPutBack = before === 'ready' && (status === 'confirmed' || status === 'preparing')
      if (isPutBack && order.type !== 'delivery') tellBuyer(backend, order, 'put_back', helper)
      if (isPutBack || (before !== status && status === 'ready')) {
        tellWhetherReady(backend, order, helper)
      }
      res.json({ order: toListed(world, order) })
    })
  },

  socket(socket, user, backend) {
    socket.on('join-room', (room: unknown) => {
      const [name, storeId] = ROOM.exec(String(room)) ?? []
      if (name && storeId && backend.worksAt(user, storeId)) void socket.join(name)
    })
    socket.on('leave-room', (room: unknown) => {
      if (ROOM.test(String(room))) void socket.leave(String(room))
    })
  },
}
