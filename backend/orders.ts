/*
 * Turns checkouts into stored orders with invoices, and serves delivery quotes and those invoices.
 * The checkout routes translate a request into one common shape, and placeOrder prices it from the
 * store's products, weighs the payment against the total, takes stock, moves Fires and stores the
 * result. The checks on items and payment come before the first change to the world, so these
 * refusals leave it as it was. Several orders in one request first run against a copy of the
 * world. Orders live in the shared world, where the array also supplies retry detection and
 * invoice numbers.
 */
import { randomUUID } from 'node:crypto'
import { sameId, type WireId } from '@/core/wire'
import type {
  BulkOrder,
  Invoice,
  Order,
  OrderCreateItem,
  OrderCreateRequest,
  OrderItem,
  OrderPayment,
} from '@/store/orderRecords'
import { unitPriceUsd } from '@/store/prices'
import type { CartLine } from '@/store/cartRecords'
import type { Backend, Family } from './backend.ts'
import type { StoredStore } from './catalogue.ts'
import { cents, move } from './money.ts'
import { makeDocuments } from './documents.ts'
import { seededOrders } from './orderSeed.ts'
import { refuse } from './refusal.ts'
import { storeIn } from './stores.ts'
import { takeStock } from './stock.ts'
import type { StoredUser, World } from './world.ts'

export interface StoredOrder extends Order {
  invoice: Invoice
  /**
   * Null marks a guest's order, which the invoice route shows without comparing readers.
   */
  customer_id: string | null
  /** The checkout that made it, so that a retry finds it again. */
  client_request_id?: string
}

export interface OrdersState {
  orders: StoredOrder[]
}

export const ordersState = (): OrdersState => ({ orders: seededOrders() })

const DELIVERY_FEE = 1.5
/**
 * Added per kilometre to the base fee: 7.4 km costs 1.5 + 7.4 * 0.35 = 4.09. The remainder by 12
 * in distanceTo keeps distances between 1 and 9.8 km, so fees run from 1.85 to 4.93.
 */
const FEE_PER_KM = 0.35

/** The distance that an address stands for here: the longer its text, the farther. */
const distanceTo = (address: string) => cents(1 + (address.length % 12) * 0.8)

/**
 * Used both for the quote and when the order is created, so the same address costs the same in
 * both.
 */
function quoteDelivery(store: StoredStore, address: string) {
  // A store without this flag counts as delivering; it has to be false to refuse.
  if (store.can_do_delivery === false) return refuse(400, 'La tienda no hace delivery por ahora')
  if (/lejos|isla/i.test(address)) return refuse(400, 'La tienda no llega hasta esa dirección')
  // Trimmed, so that spaces around the address don't change its price. A text of 20 characters
  // gives 1 + 8 * 0.8 = 7.4 km, and 7.4 * 240 = 1776 seconds.
  const distance_km = distanceTo(address.trim())
  return {
    fee_usdt: cents(DELIVERY_FEE + distance_km * FEE_PER_KM),
    distance_km,
    duration_seconds: Math.round(distance_km * 240),
    coords: { lat: 10.4806, lng: -66.9036 },
  }
}

/**
 * What both checkout routes hand to placeOrder. Prices are absent on purpose of the type: items
 * carry ids and quantities, and toOrderItem looks the prices up.
 */
interface NewOrder {
  storeId: WireId
  items: OrderCreateItem[]
  payment: OrderPayment
  type: Order['type']
  customer: StoredUser | undefined
  guest?: { name: string | null; phone: string | null; email: string | null }
  address?: string
  /**
   * Added to the subtotal as it is; the caller has to work it out beforehand.
   */
  deliveryFee: number
  requestId?: string
  /**
   * Left out, it counts as paid; an explicit false makes the order unpaid.
   */
  isPaid?: boolean
  /** The amounts must cover the total; what is more comes back, as Fires when asked for. */
  isPaidInFull?: boolean
  wantsChangeInFires?: boolean
}

/** Creates an order at the store's own prices, once for each checkout. */
export function placeOrder(backend: Pick<Backend, 'world' | 'emit'>, order: NewOrder): StoredOrder {
  const { world } = backend
  const { payment, customer, requestId } = order
  // The search comes before any check or change, so a retry charges nothing twice. Without the
  // test for undefined, an order with no request id would match the first stored one that has none
  // either.
  const known = world.orders.find(
    ({ client_request_id }) => requestId !== undefined && client_request_id === requestId,
  )
  if (known) return known
  const store = storeIn(world, order.storeId)
  // A bulk order whose sole line was its delivery also ends here, because that line is filtered
  // out beforehand.
  if (order.items.length === 0) return refuse(400, 'El pedido no tiene productos')
  const items = order.items.map((item) => toOrderItem(world, store, payment, item))
  // Two units at 1.20 and one at 1.75 make 4.15; with a delivery fee of 4.09 the total is 8.24.
  const subtotal = cents(items.reduce((sum, item) => sum + item.price_usdt * item.quantity, 0))
  const total = cents(subtotal + order.deliveryFee)
  // Positive when too much was paid, negative when the payment falls short: 5.00 for a total of
  // 4.15 leaves 0.85.
  const change = cents(worthOf(world, payment) - total)
  // Has to precede the next two calls, which change stock and balances.
  checkPayment(order, change)
  takeStock(store, items)
  moveFires(world, store, order, change)
  const created_at = new Date().toISOString()
  const id = randomUUID()
  // The order and its invoice share one id, time and list of items. The invoice number is one more
  // than the store's orders so far, so a store with three gets number 4; this relies on orders
  // staying in the array. Account details take precedence over what a guest typed.
  const placed: StoredOrder = {
    id,
    store_id: store.id,
    invoice_number: world.orders.filter(({ store_id }) => store_id === store.id).length + 1,
    status: 'pending',
    payment_status: order.isPaid === false ? 'unpaid' : 'paid',
    type: order.type,
    created_at,
    total_usdt: total,
    payment_method: payment,
    items,
    customer_id: customer?.id ?? null,
    client_request_id: requestId,
    invoice: {
      id,
      store_name: store.name,
      created_at,
      customer: {
        name: customer?.display_name ?? order.guest?.name ?? undefined,
        phone: customer?.phone ?? order.guest?.phone ?? undefined,
        email: customer?.email ?? order.guest?.email ?? undefined,
      },
      type: order.type,
      delivery_info: order.address ? { address: order.address } : null,
      items,
      subtotal_usdt: subtotal,
      tax_usdt: 0,
      delivery_fee_usdt: order.deliveryFee,
      discount_usdt: 0,
      total_usdt: total,
    },
  }
  // Pushed after its number was counted, or the order would count itself.
  world.orders.push(placed)
  // The requested items go along because the priced ones no longer carry doc_forms.
  makeDocuments(world, id, items, order.items)
  // Sent once the order is stored, so a listener that reads it back finds it. The orders and
  // kitchen channels get the same event.
  const event = { store_id: store.id, order_id: id, status: placed.status }
  backend.emit(`store:${store.id}:orders`, 'store:new-order', event)
  backend.emit(`store:${store.id}:kitchen`, 'store:new-order', event)
  return placed
}

/**
 * The caller ignores the result, so it counts on a refusal to interrupt it. A change of -0.01
 * still passes, -0.02 doesn't.
 */
function checkPayment({ payment, customer, isPaidInFull }: NewOrder, change: number): void {
  const { fires = 0 } = payment
  // A cent may get lost on the way between the currencies.
  if (isPaidInFull && change < -0.01) return refuse(400, 'El pago no cubre el total')
  if (fires > 0 && !customer) return refuse(401, 'Inicia sesión para pagar con Fuegos')
  // The line before has turned guests away, which is why the customer can be asserted here.
  if (fires > 0 && customer!.fires_balance < fires) {
    return refuse(400, 'Saldo de fuegos insuficiente')
  }
}

/** Fires go from the customer to the store; change may come back as Fires. */
function moveFires(
  world: World,
  { id, name }: StoredStore,
  { payment: { fires = 0 }, customer, wantsChangeInFires }: NewOrder,
  change: number,
): void {
  // A guest has no balance to take Fires from or to return change to.
  if (!customer) return
  if (fires > 0) {
    move(world, customer, 'fires', -fires, 'store_purchase', `Compra en ${name}`)
    // Keyed by the id as text, so that a numeric and a textual id reach the same balance.
    const received = world.storeFires.get(String(id)) ?? 0
    world.storeFires.set(String(id), cents(received + fires))
  }
  if (wantsChangeInFires && change > 0) {
    // At 100 Fires to the dollar, change of 0.85 comes back as 85 Fires.
    const returned = cents(change * ratesOf(world).fires)
    move(world, customer, 'fires', returned, 'store_change', `Cambio de ${name}`)
  }
}

/** An offer's price holds only for the product that its claim is for. */
function offerOf(world: World, payment: OrderPayment, item: OrderCreateItem) {
  const offer = world.offerClaims.get(String(payment.ogt_claim_id))
  // Null for the other products, so one claim doesn't lower the price of a whole cart.
  return offer && sameId(offer.product_id, item.product_id) ? offer : null
}

/**
 * Bolívares and Fires to the dollar. With || a rate of 0 also falls through to the next source,
 * where ?? would keep it and worthOf would divide by it.
 */
const ratesOf = ({ fiat }: World) => ({
  bs: Number(fiat.bcvRate?.rate || fiat.operationalRate?.rate || 38.5),
  fires: Number(fiat.config?.fires_per_usdt || 100),
})

/** What the amounts of a payment come to, in dollars. */
function worthOf(world: World, payment: OrderPayment): number {
  const { cash_usdt = 0, usdt_tron = 0, bs = 0, fires = 0 } = payment
  const rates = ratesOf(world)
  // With rates of 38.5 and 100, 2 in cash, 77 bolívares and 50 Fires come to 2 + 2 + 0.5 = 4.5.
  return cash_usdt + usdt_tron + bs / rates.bs + fires / rates.fires
}

/** One line at the store's own prices, whatever the client believes them to be. */
function toOrderItem(
  world: World,
  store: StoredStore,
  payment: OrderPayment,
  item: OrderCreateItem,
): OrderItem {
  const product =
    store.products.find(({ id }) => sameId(id, item.product_id)) ??
    refuse(400, 'Un producto ya no está disponible')
  // Of the client's modifier just the id is used, and its name for the message. The store's own
  // record is copied, so the order holds separate modifier objects.
  const modifiers = item.modifiers.map((chosen) => ({
    ...(product.modifiers?.find(({ id }) => sameId(id, chosen.id)) ??
      refuse(400, `"${chosen.name}" ya no está disponible: ${product.name}`)),
  }))
  return {
    id: randomUUID(),
    product_id: product.id,
    product_name: product.name,
    quantity: item.quantity,
    price_usdt: unitPriceUsd(product, modifiers, offerOf(world, payment, item)),
    modifiers,
  }
}

/** Places all orders or none: they are tried on a copy first, where a refusal does no harm. */
function placeAll(backend: Backend, orders: NewOrder[]): StoredOrder[] {
  // The clone is deep, and its emit does nothing, so no screen hears of orders that may yet be
  // refused. All orders run on the same copy, one after another, and meet what the earlier ones
  // left.
  const rehearsal = { world: structuredClone(backend.world), emit: () => undefined }
  for (const order of orders) {
    // The customer has to be the copy's own record; passing the original would charge the real
    // balance during the trial.
    const customer = rehearsal.world.users.find(({ id }) => id === order.customer?.id)
    placeOrder(rehearsal, { ...order, customer })
  }
  // Reached when no trial threw. These are new orders with their own ids; the trial's are dropped
  // with the copy.
  return orders.map((order) => placeOrder(backend, order))
}

const toItem = (line: CartLine): OrderCreateItem => ({
  product_id: line.product.id,
  quantity: line.quantity,
  modifiers: line.modifiers,
  doc_forms: Array.isArray(line.doc_forms) ? line.doc_forms : [],
  cv_builder_id: null,
})

export const orders: Family = {
  routes(router, backend) {
    const { world } = backend

    router.post('/store/order/delivery-quote', (req, res) => {
      const { store_id, delivery_info } = req.body
      res.json(quoteDelivery(backend.storeOf(store_id), String(delivery_info?.address ?? '')))
    })

    router.post('/store/order/create', (req, res) => {
      const body = req.body as OrderCreateRequest
      const { address, guest } = body.delivery_info ?? {}
      // An expired session is told so; its order never becomes a guest's.
      const customer = req.headers.authorization ? backend.userOf(req) : undefined
      // A guest has to give a name at least.
      if (!customer && !guest?.name) return refuse(401, 'Inicia sesión o indica tus datos')
      // The fee is worked out again here instead of being read from the request, and stays 0 for a
      // delivery without address. A pos_qr order starts unpaid, and a storefront payment has to
      // cover the total.
      const order = placeOrder(backend, {
        storeId: body.store_id,
        items: body.items,
        payment: body.payment_method,
        type: body.type,
        customer,
        guest,
        address,
        deliveryFee:
          body.type === 'delivery' && address
            ? quoteDelivery(backend.storeOf(body.store_id), address).fee_usdt
            : 0,
        requestId: body.client_request_id,
        isPaid: body.payment_method.source !== 'pos_qr',
        isPaidInFull: body.payment_method.source === 'storefront',
        wantsChangeInFires: body.change_to_fires?.enabled,
      })
      res.json({ order })
    })

    router.post('/store/order/create-bulk', (req, res) => {
      const customer = backend.userOf(req)
      const { orders: wanted, payment_method } = req.body as {
        payment_method: OrderPayment
        orders: BulkOrder[]
      }
      const inFires = payment_method.method === 'fires'
      const asked = wanted.map((order): NewOrder => {
        // Delivery arrives as a line of the cart. Its price becomes the fee, and the line itself
        // is kept out of the items.
        const delivery = order.items.find((line) => line.is_delivery)
        const address = order.delivery_info?.address ?? delivery?.delivery_address
        // When paying in Fires, each order gets its own share: 4.15 at 100 to the dollar is 415
        // Fires. Otherwise the amount is set to 0. An offer's claim is read from the first line
        // that has one.
        return {
          storeId: order.store_id,
          items: order.items.filter((line) => !line.is_delivery).map(toItem),
          payment: {
            ...payment_method,
            fires: inFires ? cents(order.total_usdt * ratesOf(world).fires) : 0,
            ogt_claim_id: order.items.find(({ extra }) => extra?.ogt)?.extra?.ogt?.claim_id,
          },
          type: address ? 'delivery' : 'pickup',
          customer,
          address,
          deliveryFee: delivery?.totalPrice ?? order.delivery_fee_usdt,
          requestId: order.client_request_id,
        }
      })
      const placed = placeAll(backend, asked)
      res.json({ success: true, orders: placed })
    })

    // Whoever has the link of a guest's invoice may read it; a customer's is theirs and the store's.
    router.get('/store/order/:storeId/invoice/:number', (req, res) => {
      // Numbers repeat between stores, so the store has to match too. Text that isn't a number
      // becomes NaN, which equals nothing, and ends in the 404.
      const order =
        world.orders.find(
          ({ store_id, invoice_number }) =>
            sameId(store_id, req.params.storeId) && invoice_number === Number(req.params.number),
        ) ?? refuse(404, 'Factura no encontrada')
      const reader = backend.visitorOf(req)
      const isStaff = backend.worksAt(reader, order.store_id)
      if (order.customer_id && order.customer_id !== reader?.id && !isStaff) {
        return refuse(403, 'Esta factura es de otra persona')
      }
      res.json({ order: order.invoice })
    })
  },
}
