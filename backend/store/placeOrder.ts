import { randomUUID } from 'node:crypto'
import { formatInvoiceNumber } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import { discountPercentOf } from '@/store/money/discount'
import { stillOwed, termsWith } from '@/store/orders/corrections'
import type { OrderPayment } from '@/store/orders/orderRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import { TAKES_NO_ORDERS, takesOrders } from '@/store/storeTraits'
import { sellCvs } from '../documents/cvs.ts'
import { makeDocuments } from '../documents/documents.ts'
import { openSessionOf } from '../pos/cash.ts'
import { chargeTable } from '../pos/tables.ts'
import type { Backend, BackendCore } from '../server/backend.ts'
import { cents } from '../server/money.ts'
import { keepPicture } from '../server/pictures.ts'
import { refuse } from '../server/refusal.ts'
import { storeIn } from '../server/stores.ts'
import { userIn } from '../server/users.ts'
import type { StoredStore, World } from '../server/world.ts'
import { notePart } from '../store_dashboard/enterPayment.ts'
import { keptHolds, servedBy } from '../storefront/bookings.ts'
import { ratesFor } from '../wallet/rates.ts'
import { announce } from './announce.ts'
import { correctedOrder } from './corrections.ts'
import { checkDriverIsPaid, quoteDelivery } from './delivery.ts'
import { linesOf } from './orderLines.ts'
import {
  checkChange,
  checkPayment,
  checkTillFires,
  discountOnItems,
  hasMoney,
  markPaid,
  moveFires,
  worthOf,
  worthOfItems,
} from './orderPayment.ts'
import { sendPaidPapers } from './receiveMoney.ts'
import { register } from './register.ts'
import { percentagesOf, staffSharesOf } from './staffShares.ts'
import { takeStock } from './stock.ts'
import {
  isAtTheTill,
  type NewOrder,
  statusAtTheTill,
  type StoredItem,
  type StoredOrder,
} from './storedOrder.ts'
import { tellBuyer } from './tellBuyer.ts'
import { tellJointOwners } from './tellJointOwners.ts'
import { tellCharged } from './tellPaid.ts'
import { tellSellers } from './tellSellers.ts'
import { tellWhoVoids } from './tellWhoVoids.ts'
import { comingFor, termsOf } from './tillOrders.ts'

/**
 * The order that an earlier try of the same request has made: by the same buyer or, at the till,
 * for the same store.
 */
function placedBefore(world: World, order: NewOrder): StoredOrder | undefined {
  const { customer, seller, requestId } = order
  const known = world.orders.find(
    ({ client_request_id, store_id, customer_id }) =>
      requestId !== undefined &&
      client_request_id === requestId &&
      (seller ? sameId(store_id, order.storeId) : customer_id === (customer?.id ?? null)),
  )
  // The till must not take money again for an order that was cancelled since.
  if (known && seller && isCancelled(known.status)) {
    const number = formatInvoiceNumber(known.invoice_number)
    return refuse(
      409,
      `La factura #${number} de esta venta fue anulada. Para cobrarla, empieza con «Nueva facturación».`,
    )
  }
  return known
}

/** Stores the photo of a banknote apart from its order: desk, kitchen and till often read all open orders. */
function withPhotoAside(world: World, payment: OrderPayment): OrderPayment {
  const photo = payment.meta?.proof_cash_bill_image_base64
  if (!photo) return payment
  const address = keepPicture(world, `data:image/jpeg;base64,${photo}`)
  return { ...payment, meta: { ...payment.meta, proof_cash_bill_image_base64: address } }
}

/** An order's price by today's prices and rates, or by those of the order that it corrects. */
function priceOf(
  world: World,
  store: StoredStore,
  order: NewOrder,
  items: StoredItem[],
  corrected: StoredOrder | undefined,
) {
  const subtotal = worthOfItems(items)
  const { address, link } = order.place ?? {}
  const destination = order.type === 'delivery' && address
  const before = corrected && termsOf(world, corrected)
  const delivery = destination ? quoteDelivery(world, store, destination, subtotal, link) : null
  const isServedAtHome = order.items.every(({ appointment }) => appointment?.hold_id)
  // The driver of a corrected order may be paid already.
  if (delivery && !isServedAtHome && !before?.delivery) {
    checkDriverIsPaid(world, store, delivery.cost)
  }
  const today = ratesFor(world, order.rates)
  const fee = delivery?.quote.fee_usdt ?? 0
  const { fee: deliveryFee, bs } = termsWith(before, { address, fee, bs: today.bs })
  const discount = discountOnItems(items, order)
  const total = cents(subtotal - discount + deliveryFee)
  /** The corrected order, where its payment is still to come and now pays this one. */
  const takenOver = order.isUntyped && total > 0 ? corrected : undefined
  // The order may have been paid, voided or corrected since the till read it.
  if (takenOver && !stillOwed(before!, total)) return refuse(409, 'Falta completar el pago')
  const deliveryCost = delivery?.cost
  return {
    subtotal,
    discount,
    deliveryFee,
    deliveryCost,
    total,
    rates: { ...today, bs },
    takenOver,
  }
}

/** An order's invoice as its buyer reads it, except the goods. */
function invoiceOf(
  store: StoredStore,
  order: NewOrder,
  { subtotal, discount, deliveryFee, total }: ReturnType<typeof priceOf>,
) {
  const { customer, guest, seller } = order
  const { address, link, coords } = order.place ?? {}
  return {
    store_name: store.name,
    customer: {
      // The order may be for somebody other than the account's owner.
      name: guest?.name ?? customer?.display_name ?? undefined,
      phone: guest?.phone ?? customer?.phone ?? undefined,
      email: customer?.email ?? guest?.email ?? undefined,
      ci: guest?.ci ?? undefined,
    },
    seller: seller && { name: seller.display_name ?? undefined, username: seller.username },
    type: order.type,
    table_number: order.table,
    delivery_info: address ? { address, link, coords } : null,
    subtotal_usdt: subtotal,
    tax_usdt: 0,
    delivery_fee_usdt: deliveryFee,
    discount_usdt: discount,
    discount_percentage: isAtTheTill(order.payment) ? discountPercentOf(order) : undefined,
    total_usdt: total,
  }
}

/** Creates an order at the store's own prices, and only once for each checkout. */
export function placeOrder(backend: BackendCore, order: NewOrder): StoredOrder {
  const { world } = backend
  const { customer, seller, requestId } = order
  const known = placedBefore(world, order)
  if (known) return known
  const payment = withPhotoAside(world, order.payment)
  // A till sends its sale again after a lost answer; by then, another till may have charged the table.
  if (order.isPaidElsewhere) return refuse(409, 'Otra caja ya cobró esta mesa. Revisa la cuenta.')
  const store = storeIn(world, order.storeId)
  // Guests who have eaten can pay even where the store takes no new orders.
  const isOwed = order.earlier?.every(({ isEaten }) => isEaten)
  if (!isOwed && !takesOrders(store)) return refuse(409, TAKES_NO_ORDERS)
  if (isAtTheTill(payment) && !openSessionOf(world, store.id)) return refuse(409, 'Caja cerrada')
  if (order.items.length === 0) return refuse(400, 'El pedido no tiene productos')
  const lines = linesOf(world, store, order)
  const items = lines.map(({ item }) => item)
  const corrected = correctedOrder(world, order)
  const price = priceOf(world, store, order, items, corrected)
  const { total, rates, takenOver } = price
  const change = cents(worthOf(payment, rates) - total)
  checkPayment(world, order, total, change)
  checkTillFires(store, order, items, rates)
  const hours = keptHolds(
    world,
    order.items.flatMap(({ appointment }) => appointment?.hold_id ?? []),
    payment,
  )
  const changeFires = order.wantsChangeInFires && change > 0 ? cents(change * rates.fires) : 0
  checkChange(world, order, changeFires)
  const eaten = lines.flatMap(({ item, earlier }) => (earlier?.isEaten ? item : []))
  takeStock(
    store,
    lines.flatMap(({ item, earlier }) => (earlier?.isEaten ? [] : item)),
    {
      eaten,
      corrected: corrected && !isCancelled(corrected.status) ? corrected.items : [],
    },
  )
  const id = randomUUID()
  const named = {
    id,
    store_id: store.id,
    invoice_number: world.orders.filter(({ store_id }) => store_id === store.id).length + 1,
  }
  const firesMoved = moveFires(world, store, order, changeFires, named)
  const created_at = new Date().toISOString()
  // A correction is due on the same day as its order.
  const scheduled_order = order.scheduled ?? corrected?.scheduled_order
  const placed: StoredOrder = {
    ...named,
    status:
      payment.source === 'pos' ? statusAtTheTill(store, { ...order, scheduled_order }) : 'pending',
    payment_status: 'unpaid',
    type: order.type,
    scheduled_order,
    // The till has no field for notes, as "no salt", so a correction keeps those of its order.
    notes: corrected?.notes,
    created_at,
    total_usdt: total,
    total_bsv: cents(total * rates.bs),
    payment_method: payment,
    // The open payment that is taken over stays due with the goods or on credit, as the first
    // order's was. That order's later steps pass on when it is voided.
    ...(takenOver && {
      status: 'confirmed',
      payment_method: {
        ...payment,
        ...comingFor(takenOver, total, rates),
        source: takenOver.payment_method.source,
      },
      bolivars: structuredClone(takenOver.bolivars),
      takes_over: true,
    }),
    items,
    customer_id: customer?.id ?? null,
    guest_id: order.guestId,
    seller_id: seller?.id,
    served_by: servedBy(world, hours),
    commission_percentage: toNumber(store.commission_percentage),
    staff_percentages: corrected?.staff_percentages ?? percentagesOf(world, store.id),
    corrects: order.corrects,
    client_request_id: requestId,
    delivery_cost_usdt: price.deliveryCost,
    rates,
    ...firesMoved,
    invoice: { id, created_at, items, ...invoiceOf(store, order, price) },
  }
  placed.staff_shares = staffSharesOf(world, placed)
  world.orders.push(placed)
  if (corrected) corrected.is_corrected = true
  chargeTable(world, placed, eaten)
  if (customer) register(world, store.id, customer)
  makeDocuments(
    world,
    id,
    items,
    lines.map(({ asked }) => asked),
  )
  sellCvs(world, placed)
  const isPaid = order.isPaid || hasMoney(placed, order.hasCome ? 'completed' : placed.status)
  if (isPaid) markPaid(backend, placed)
  else notePart(placed)
  // The papers of a correction are sent once the first order is voided.
  if (isPaid && !order.corrects) sendPaidPapers(backend, placed)
  announce(backend, 'store:new-order', placed)
  // The person who charges at the counter needs no message.
  if (!takenOver) tellSellers(backend, placed, hours)
  // The buyer may have read that the order before this one was cancelled.
  if (seller && placed.type === 'delivery' && placed.status === 'confirmed') {
    tellBuyer(backend, placed, 'confirmed')
  }
  if (seller) tellCharged(backend, placed)
  if (placed.payment_status === 'paid') tellJointOwners(backend, placed, 'sold')
  tellWhoVoids(backend, placed)
  return placed
}

/** A copy of all that placing an order changes. The rest is shared, as a game under way can't be copied. */
const copyForOrder = (world: World): World => {
  const { users, movements, stores, storeAccounts, storeCustomers, documents, cvs } = world
  const touched = {
    users,
    movements,
    stores,
    storeAccounts,
    storeCustomers,
    orders: world.orders,
    documents,
    cvs,
  }
  // Messages of the rehearsal go nowhere.
  return { ...world, ...structuredClone(touched), inboxMessages: [] }
}

/** Places all orders or none: they are first tried on a copy of the world, where a refusal does no harm. */
export function placeAll(backend: Backend, orders: NewOrder[]): StoredOrder[] {
  const rehearsal = { world: copyForOrder(backend.world), emit: () => undefined }
  for (const order of orders) {
    const customer = userIn(rehearsal.world, order.customer?.id)
    placeOrder(rehearsal, { ...order, customer })
  }
  return orders.map((order) => placeOrder(backend, order))
}
