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

/** As on a bank's statement, or its last digits. Edited since, it is still found. */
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
    // Nobody owes what was cancelled: it isn't listed among the unpaid, unless it is asked for.
    (payment_status !== 'unpaid' || status === 'cancelled' || !isCancelled(order.status)) &&
    (!type || kindOf(order.type) === kindOf(type)) &&
    (!seller_id || order.seller_id === seller_id) &&
    (isFound(order) || isPaidBy(order))
}

/** Refuses a step that the order can't take any more. */
function checkStep(
  world: World,
  order: StoredOrder,
  status: OrderStatus,
  helper: StoredUser,
): void {
  if (status !== 'cancelled' && !ACCEPTED.includes(status)) refuse(400, 'Estado inválido')
  if (hasEnded(order.status) && order.status !== status) refuse(409, 'Este pedido ya terminó')
  // Two at one door would each let a group in, and two who cancel would each give the money back; the
  // same person only repeats a lost answer.
  const other = world.users.find(({ id }) => id === order.ended_by && id !== helper.id)
  if (hasEnded(order.status) && other) {
    const did = order.status === 'completed' ? 'entregó' : 'canceló'
    refuse(409, `${other.username} ya ${did} este pedido`)
  }
  // Its money is in the drawer: only a credit note, with its right and reason, takes it out.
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
  // Told when the order is accepted, not when its cash is at the counter.
  if (status !== 'cancelled') checkChangeDue(world, order)
}

/** A store's orders as its desk, its kitchen and its till list them and move them on. */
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
      // Whoever has taken an order may never come, and the store brings it in time.
      const isHandedOver = status === 'completed' && !isCarried(deliveryOf(world, order.id))
      if (status === 'cancelled') undoSale(backend, order, helper)
      // What its driver collects is in the box once the delivery is confirmed.
      else receiveWith(backend, order, status === 'completed' && !isHandedOver ? 'ready' : status)
      if (isHandedOver) endDelivery(backend, order, helper)
      const before = order.status
      if (before !== status && (status === 'cancelled' || isHandedOver)) order.ended_by = helper.id
      order.status = status
      // Whoever accepts it has seen the transfer, though its cash may come months later.
      if (status !== 'cancelled' && order.payment_status === 'unpaid') notePart(order)
      announce(backend, 'store:order-updated', order)
      // Whichever step comes first accepts it; a card that is put back doesn't do so again.
      if (before === 'pending' && status !== 'cancelled' && !isAtTheTill(order.payment_method)) {
        tellBuyer(backend, order, 'confirmed', helper)
        offerToDrivers(backend, order)
      }
      // Nobody reads that it is ready once it is on its way, or has come.
      const isNews =
        status !== 'confirmed' && !(status === 'ready' && order.invoice.pickup_photo_url)
      if (before !== status && isNews) tellBuyer(backend, order, status, helper)
      // The wrong card was moved: whoever fetches it may be on the way.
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
