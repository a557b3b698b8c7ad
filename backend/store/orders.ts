import { randomUUID } from 'node:crypto'
import { formatInvoiceNumber } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import { discountPercentOf } from '@/store/money/discount'
import type { Passenger } from '@/store/orders/cartRecords'
import { stillOwed, termsWith } from '@/store/orders/corrections'
import { toOrderCreateItem } from '@/store/orders/orderItems'
import type {
  BulkAnswer,
  BulkRequest,
  DeliveryQuoteRequest,
  Invoice,
  OrderCreateItem,
  OrderCreateRequest,
  PosOrderRequest,
} from '@/store/orders/orderRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import { type EarlierTerms } from '@/store/orders/soldLines'
import { hasPosAccess } from '@/store/people/staffRights'
import { unitPriceUsd } from '@/store/products/prices'
import { bookingOf, tripOf } from '@/store/products/trips'
import { TAKES_NO_ORDERS, takesOrders } from '@/store/storeTraits'
import { invoiceCvOf, sellCvs } from '../documents/cvs.ts'
import { makeDocuments } from '../documents/documents.ts'
import { isTakenDown } from '../market/garageSeed.ts'
import { openSessionOf } from '../pos/cash.ts'
import { chargeTable, tripAtTable } from '../pos/tables.ts'
import type { Backend, Family } from '../server/backend.ts'
import { cents } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { soldProductIn, storeIn } from '../server/stores.ts'
import type { StoredStore, World } from '../server/world.ts'
import { notePart } from '../store_dashboard/enterPayment.ts'
import { bookedBy, keptHolds, servedBy } from '../storefront/appointments.ts'
import { offerFor } from '../storefront/offers.ts'
import { correctedIn } from '../transport/corrections.ts'
import { deliveryOf } from '../transport/state.ts'
import { ratesFor } from '../wallet/rates.ts'
import { checkDriverIsPaid, quoteDelivery } from './delivery.ts'
import { isActive, pricedFor } from './onSale.ts'
import {
  amountsBy,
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
import { seededOrders } from './orderSeed.ts'
import { passOn } from './passOn.ts'
import { sendPaidPapers } from './receiveMoney.ts'
import { buyerOf, discountFor, register } from './register.ts'
import { checkReader, countedAs, enteredFor, staffSharesOf, toListed } from './sales.ts'
import { takeStock } from './stock.ts'
import {
  announce,
  isAtTheTill,
  type NewOrder,
  statusAtTheTill,
  type StoredItem,
  type StoredOrder,
} from './storedOrder.ts'
import { tellBuyer } from './tellBuyer.ts'
import { tellJointOwners } from './tellJointOwners.ts'
import { tellSellers } from './tellSellers.ts'
import { tellWhoVoids } from './tellWhoVoids.ts'
import { comingFor, termsOf, toTillOrder } from './tillOrders.ts'

export interface OrdersState {
  orders: StoredOrder[]
}

declare module '../server/world.ts' {
  interface World extends OrdersState {}
}

export const ordersState = (): OrdersState => ({ orders: seededOrders() })

/** Creates an order at the store's own prices, once for each checkout. */
export function placeOrder(backend: Pick<Backend, 'world' | 'emit'>, order: NewOrder): StoredOrder {
  const { world } = backend
  const { payment, customer, seller, requestId } = order
  // A retry finds its own order, and nobody else's: it is its buyer's or, at the till, the store's.
  const known = world.orders.find(
    ({ client_request_id, store_id, customer_id }) =>
      requestId !== undefined &&
      client_request_id === requestId &&
      (seller ? sameId(store_id, order.storeId) : customer_id === (customer?.id ?? null)),
  )
  // The till that never got its answer would take money again, for an invoice that no longer counts.
  if (known && seller && isCancelled(known.status)) {
    const number = formatInvoiceNumber(known.invoice_number)
    return refuse(
      409,
      `La factura #${number} de esta venta fue anulada. Para cobrarla, empieza con «Nueva facturación».`,
    )
  }
  if (known) return known
  // A till that got no answer sends its sale again, while its guests have paid at the next one.
  if (order.isPaidElsewhere) return refuse(409, 'Otra caja ya cobró esta mesa. Revisa la cuenta.')
  const store = storeIn(world, order.storeId)
  // Guests who have eaten still pay.
  const isOwed = order.earlier?.every(({ isEaten }) => isEaten)
  if (!isOwed && !takesOrders(store)) return refuse(409, TAKES_NO_ORDERS)
  if (isAtTheTill(payment) && !openSessionOf(world, store.id)) return refuse(409, 'Caja cerrada')
  if (order.items.length === 0) return refuse(400, 'El pedido no tiene productos')
  const lines = linesOf(world, store, order)
  const items = lines.map(({ item }) => item)
  const subtotal = worthOfItems(items)
  const { address, link, coords } = order.place ?? {}
  const destination = order.type === 'delivery' && address
  const corrected = correctedIn(world, order)
  const before = corrected && termsOf(world, corrected)
  const delivery = destination ? quoteDelivery(world, store, destination, subtotal, link) : null
  // The driver of a corrected one may be paid already.
  if (delivery && !before?.delivery) checkDriverIsPaid(world, store, delivery.cost)
  const today = ratesFor(world, order.rates)
  const fee = delivery?.quote.fee_usdt ?? 0
  const { fee: deliveryFee, ...terms } = termsWith(before, { address, fee, bs: today.bs })
  const discount = discountOnItems(items, order)
  const total = cents(subtotal - discount + deliveryFee)
  const rates = { ...today, bs: terms.bs }
  // It may have been paid, voided or charged anew since the till read of it.
  const isPaidLater = order.isUntyped && corrected && total > 0
  if (isPaidLater && !stillOwed(before!, total)) return refuse(409, 'Falta completar el pago')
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
  const placed: StoredOrder = {
    ...named,
    status: payment.source === 'pos' ? statusAtTheTill(store, order) : 'pending',
    payment_status: 'unpaid',
    type: order.type,
    // A bouquet for Sunday that is made larger is still for Sunday.
    scheduled_order: order.scheduled ?? corrected?.scheduled_order,
    // The till has no field for them: a plate, or "no salt" for the kitchen.
    notes: corrected?.notes,
    created_at,
    total_usdt: total,
    total_bsv: cents(total * rates.bs),
    payment_method: payment,
    // Whether its buyer owes it, or pays as they get it, hangs on where it was sold first. How far that
    // one had come passes on with the void.
    ...(isPaidLater && {
      status: 'confirmed',
      payment_method: {
        ...payment,
        ...comingFor(corrected, total, rates),
        source: corrected.payment_method.source,
      },
      bolivars: structuredClone(corrected.bolivars),
      takes_over: true,
    }),
    items,
    customer_id: customer?.id ?? null,
    guest_id: order.guestId,
    seller_id: seller?.id,
    served_by: servedBy(world, hours),
    commission_percentage: toNumber(store.commission_percentage),
    corrects: order.corrects,
    client_request_id: requestId,
    delivery_cost_usdt: delivery?.cost,
    rates,
    ...firesMoved,
    invoice: {
      id,
      store_name: store.name,
      created_at,
      customer: {
        // Who was named for this order may not be whose account it is.
        name: order.guest?.name ?? customer?.display_name ?? undefined,
        phone: order.guest?.phone ?? customer?.phone ?? undefined,
        email: customer?.email ?? order.guest?.email ?? undefined,
        ci: order.guest?.ci ?? undefined,
      },
      seller: seller && { name: seller.display_name ?? undefined, username: seller.username },
      type: order.type,
      table_number: order.table,
      delivery_info: address ? { address, link, coords } : null,
      items,
      subtotal_usdt: subtotal,
      tax_usdt: 0,
      delivery_fee_usdt: deliveryFee,
      discount_usdt: discount,
      discount_percentage: isAtTheTill(payment) ? discountPercentOf(order) : undefined,
      total_usdt: total,
    },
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
  // Those of a correction are told once the first invoice is voided.
  if (isPaid && !order.corrects) sendPaidPapers(backend, placed)
  announce(backend, 'store:new-order', placed)
  // Who charges at the counter knows of it.
  if (!isPaidLater) tellSellers(backend, placed, hours)
  // It may replace an order that its buyer reads is cancelled.
  if (seller && placed.type === 'delivery' && placed.status === 'confirmed') {
    tellBuyer(backend, placed, 'confirmed')
  }
  if (placed.payment_status === 'paid') tellJointOwners(backend, placed, 'sold')
  tellWhoVoids(backend, placed)
  return placed
}

interface PlacedLine {
  asked: OrderCreateItem
  earlier?: EarlierTerms
  item: StoredItem
}

const tripOn = ({ item }: PlacedLine) => item.travel_booking?.metadata.plan_id

/** Units that were parted by their price, but cost what the others do, stay one line with them. */
function linesOf(world: World, store: StoredStore, order: NewOrder): PlacedLine[] {
  const lines: PlacedLine[] = []
  const lineOf = (asked: OrderCreateItem, earlier?: EarlierTerms): PlacedLine => ({
    asked,
    earlier,
    item: toOrderItem(world, store, order, asked, earlier),
  })
  for (const [index, asked] of order.items.entries()) {
    const line = lineOf(asked, order.earlier?.[index])
    const before = lines.at(-1)
    const isSame =
      // Only the parts of one line share its options.
      before?.asked.modifiers === asked.modifiers &&
      before.item.price_usdt === line.item.price_usdt &&
      Boolean(before.item.holds_discount) === Boolean(line.item.holds_discount) &&
      before.earlier?.isEaten === line.earlier?.isEaten &&
      tripOn(before) === tripOn(line)
    if (isSame) {
      const quantity = before.asked.quantity + asked.quantity
      lines[lines.length - 1] = lineOf({ ...asked, quantity }, before.earlier)
    } else lines.push(line)
  }
  seatEachOnce(lines)
  return lines
}

/** The parts of a line all name whoever travels on it. */
function seatEachOnce(lines: PlacedLine[]): void {
  const seated = new Set<Passenger>()
  for (const { item } of lines) {
    const { travel_booking: booking, quantity } = item
    if (!booking) continue
    booking.passengers = booking.passengers.filter((one) => !seated.has(one)).slice(0, quantity)
    for (const one of booking.passengers) seated.add(one)
  }
}

/** One line at the store's own prices, whatever the client believes them to be. */
function toOrderItem(
  world: World,
  store: StoredStore,
  order: NewOrder,
  item: OrderCreateItem,
  earlier: EarlierTerms = {},
): StoredItem {
  // What a table has eaten or a customer has bought they may pay, whatever became of the product.
  const isKnown = earlier.price !== undefined
  const product =
    soldProductIn(store, item.product_id) ?? refuse(400, 'Un producto ya no está disponible')
  const isForSale = store.products.includes(product) && isActive(product)
  if (!isKnown && (!isForSale || isTakenDown(world, store))) {
    return refuse(400, `Ya no está disponible: ${product.name}`)
  }
  if (!(item.quantity > 0)) return refuse(400, `Cantidad inválida: ${product.name}`)
  const { seller, customer } = order
  const priced = seller ? product : pricedFor(product, discountFor(world, store.id, customer))
  const modifiers = item.modifiers.map((chosen) => ({
    ...(priced.modifiers?.find(({ id }) => sameId(id, chosen.id)) ??
      (isKnown ? chosen : refuse(400, `"${chosen.name}" ya no está disponible: ${product.name}`))),
  }))
  const offer = offerFor(world, order, item, product.name)
  const trip = tripOf(product)
  const booking = trip && bookingOf(trip, item.travel_booking?.passengers ?? [])
  return {
    id: randomUUID(),
    product_id: product.id,
    product_name: product.name,
    quantity: item.quantity,
    price_usdt: earlier.price ?? unitPriceUsd(priced, modifiers, offer),
    holds_discount: seller ? earlier.holds_discount : true,
    modifiers,
    // A cart may be older than the trip's date, and the market sends no travellers.
    travel_booking: booking && {
      ...booking,
      metadata:
        (earlier.isEaten ? tripAtTable(world, order, product) : earlier.trip) ?? booking.metadata,
      seats: item.quantity,
    },
    ogt_claim_id: item.ogt_claim_id,
    cv_builder_id: item.cv_builder_id,
  }
}

/** What an order changes. It only reads the rest, and a game that is under way can't be copied. */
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
  // What a rehearsal writes to a seller is never read.
  return { ...world, ...structuredClone(touched), inboxMessages: [] }
}

/** Places all orders or none: they are tried on a copy first, where a refusal does no harm. */
function placeAll(backend: Backend, orders: NewOrder[]): StoredOrder[] {
  const rehearsal = { world: copyForOrder(backend.world), emit: () => undefined }
  for (const order of orders) {
    const customer = rehearsal.world.users.find(({ id }) => id === order.customer?.id)
    placeOrder(rehearsal, { ...order, customer })
  }
  return orders.map((order) => placeOrder(backend, order))
}

export const orders: Family = {
  state: ordersState,
  routes(router, backend) {
    const { world } = backend

    router.post('/store/order/delivery-quote', (req, res) => {
      const { store_id, delivery_info, subtotal_usdt } = req.body as DeliveryQuoteRequest
      const store = backend.storeOf(store_id)
      const address = delivery_info?.address ?? ''
      const { quote, cost } = quoteDelivery(world, store, address, toNumber(subtotal_usdt))
      checkDriverIsPaid(world, store, cost)
      res.json(quote)
    })

    router.post('/store/order/create', (req, res) => {
      if (isAtTheTill(req.body.payment_method)) {
        const sale = req.body as PosOrderRequest
        const seller = backend.staffOf(req, sale.store_id, hasPosAccess)
        const order = placeOrder(backend, toTillOrder(world, sale, seller))
        const before = correctedIn(world, order)
        if (before && isCancelled(before.status)) passOn(backend, before)
        return void res.json({ order })
      }
      const body = req.body as OrderCreateRequest
      const { guest, ...place } = body.delivery_info ?? {}
      // An expired session is told so; its order never becomes a guest's.
      const caller = req.headers.authorization ? backend.userOf(req) : undefined
      if (!caller && !guest?.name) return refuse(401, 'Inicia sesión o indica tus datos')
      const order = placeOrder(backend, {
        storeId: body.store_id,
        items: body.items,
        payment: body.payment_method,
        type: body.type,
        customer: caller,
        guest,
        place,
        scheduled: body.scheduled_order,
        rates: body.currency_snapshot,
        requestId: body.client_request_id,
        isPaidInFull: body.payment_method.source === 'storefront',
        wantsChangeInFires: body.change_to_fires?.enabled,
      })
      res.json({ order })
    })

    router.post('/store/order/create-bulk', (req, res) => {
      const customer = backend.userOf(req)
      const { orders: wanted, payment_method } = req.body as BulkRequest
      const asked = wanted.map((order): NewOrder => {
        const place = order.delivery_info
        return {
          storeId: order.store_id,
          items: order.items.filter((line) => !line.is_delivery).map(toOrderCreateItem),
          payment: {
            ...payment_method,
            ...amountsBy(payment_method.method, order.total_usdt, ratesFor(world)),
          },
          type: place?.address ? 'delivery' : 'pickup',
          customer,
          place,
          agreedTotal: order.total_usdt,
          requestId: order.client_request_id,
        }
      })
      const placed = placeAll(backend, asked)
      res.json({ success: true, orders: placed } satisfies BulkAnswer)
    })

    router.get('/store/order/:storeId/invoice/:number', (req, res) => {
      const order =
        world.orders.find(
          ({ store_id, invoice_number }) =>
            sameId(store_id, req.params.storeId) && invoice_number === Number(req.params.number),
        ) ?? refuse(404, 'Factura no encontrada')
      checkReader(backend, req, order)
      const listed = toListed(world, order)
      const { status, qr_session_id, qr_expires_at, total_fires, same_reference } = listed
      const isStaff = backend.worksAt(backend.visitorOf(req), order.store_id)
      const { meta, reference } = order.payment_method
      const { corrects, scheduled_for, transfer_reference, usdt_tron_hash } = meta ?? {}
      // Whoever has a guest's link sees how it was paid, but no proof of it.
      const payment_method = {
        ...order.payment_method,
        meta: {
          corrects,
          scheduled_for,
          change_fires: meta?.change_fires,
          ...(isStaff && { transfer_reference, usdt_tron_hash }),
        },
        reference: isStaff ? reference : undefined,
        notes: undefined,
      }
      const { payment_status, total_bsv, rates, change_fires, scheduled_order } = order
      const state = {
        status,
        payment_status,
        total_bsv,
        rates,
        change_fires,
        payment_method,
        qr_session_id,
        qr_expires_at,
        total_fires,
        scheduled_order,
        corrected_by: countedAs(world, order),
        money_passed_on: listed.money_passed_on,
        same_reference: isStaff ? same_reference : undefined,
        appointments: bookedBy(world, order),
        transport_status: deliveryOf(world, order.id)?.status,
      }
      const customer_cv = invoiceCvOf(world, order)
      // Nor may it tell the travellers' documents, or a photo, to whoever counts up its number.
      const isOpen = !order.customer_id && !isStaff
      const items = order.items.map((item) => ({
        ...item,
        ...(isOpen
          ? { travel_booking: item.travel_booking && { ...item.travel_booking, passengers: [] } }
          : enteredFor(world, order, item)),
      }))
      const customer_id = isStaff ? buyerOf(order) : undefined
      res.json({
        order: { customer_cv, ...order.invoice, customer_id, items, ...state } satisfies Invoice,
      })
    })
  },
}
