/*
 * Takes orders in over HTTP and gives invoices out, for the till and the shop's page alike. A
 * delivery can be priced first; then a single order or a bulk request is turned into the shape
 * that `placeOrder` or `placeAll` takes, and the stored result is sent back. The invoice route
 * reads from the same `world.orders` list and trims its answer to whoever asks. Pricing, stock and
 * payment rules sit in the imported helpers, so the handlers mostly check the caller, translate
 * fields and keep the steps in order.
 */
import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import { toOrderCreateItem } from '@/store/orders/orderItems'
import type {
  BulkAnswer,
  BulkRequest,
  DeliveryQuoteRequest,
  Invoice,
  OrderCreateRequest,
  PosOrderRequest,
} from '@/store/orders/orderRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import { hasPosAccess } from '@/store/people/staffRights'
import { invoiceCvOf } from '../documents/cvs.ts'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { bookedBy } from '../storefront/bookings.ts'
import { deliveryOf } from '../transport/state.ts'
import { ratesFor } from '../wallet/rates.ts'
import { correctedOrder, countedAs } from './corrections.ts'
import { checkDriverIsPaid, quoteDelivery } from './delivery.ts'
import { enteredFor } from './enteredLines.ts'
import { amountsBy } from './orderPayment.ts'
import { seededOrders } from './orderSeed.ts'
import { passOn } from './passOn.ts'
import { placeAll, placeOrder } from './placeOrder.ts'
import { buyerIdOf } from './register.ts'
import { checkReader, toListed } from './sales.ts'
import { isAtTheTill, type NewOrder, type StoredOrder } from './storedOrder.ts'
import { toTillOrder } from './tillOrders.ts'

export interface OrdersState {
  orders: StoredOrder[]
}

/**
 * Merges the order list into the shared `World` type, so that helpers given a `World` can read
 * `world.orders`. This is type information only: the value itself comes from `ordersState`.
 */
declare module '../server/world.ts' {
  interface World extends OrdersState {}
}

export const ordersState = (): OrdersState => ({ orders: seededOrders() })

export const orders: Family = {
  state: ordersState,
  // The handlers keep the `world` object taken here at registration, but look up `world.orders` on
  // every request. The list inside may be replaced; a new `world` on the backend would go
  // unnoticed.
  routes(router, backend) {
    const { world } = backend

    router.post('/store/order/delivery-quote', (req, res) => {
      const { store_id, delivery_info, subtotal_usdt } = req.body as DeliveryQuoteRequest
      const store = backend.storeOf(store_id)
      const address = delivery_info?.address ?? ''
      const { quote, cost } = quoteDelivery(world, store, address, toNumber(subtotal_usdt))
      // The check uses the cost of the trip, not the quote shown to the buyer. Its result is
      // ignored, so it can hold back the quote only by throwing, and must run before the answer is
      // sent.
      checkDriverIsPaid(world, store, cost)
      res.json(quote)
    })

    router.post('/store/order/create', (req, res) => {
      if (isAtTheTill(req.body.payment_method)) {
        const sale = req.body as PosOrderRequest
        // Rights at the till are checked before anything is placed, and the same person is then
        // recorded as seller and as the one who passes a corrected order on.
        const seller = backend.staffOf(req, sale.store_id, hasPosAccess)
        const order = placeOrder(backend, toTillOrder(world, sale, seller))
        const before = correctedOrder(world, order)
        // `passOn` looks up the replacement by itself, so the new order has to be placed first. A
        // corrected order that isn't cancelled yet hands nothing over here.
        if (before && isCancelled(before.status)) passOn(backend, before, seller)
        return void res.json({ order })
      }
      const body = req.body as OrderCreateRequest
      const { guest, ...place } = body.delivery_info ?? {}
      // With an expired session the call is refused; the order never becomes a guest's.
      const caller = req.headers.authorization ? backend.userOf(req) : undefined
      // An empty guest name counts as none. A signed-in buyer needs no guest details.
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
      // The buyer sends one payment method for the whole request, so the amounts are worked out
      // again from each order's own total and spread last to win over the shared ones. Delivery
      // lines are dropped from the goods, and an empty address means pickup.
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
      // The whole request has been converted by now, so an error in one order's data leaves none
      // of them placed.
      const placed = placeAll(backend, asked)
      res.json({ success: true, orders: placed } satisfies BulkAnswer)
    })

    router.get('/store/order/:storeId/invoice/:number', (req, res) => {
      // Invoice numbers are looked up within one store. A number that isn't numeric becomes NaN,
      // which equals nothing, and so ends in the same 404.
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
      // A guest's link shows how the order was paid, but no proof of payment.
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
      // A visitor's invoice shows neither travellers nor photos, as order numbers can be guessed.
      const isOpen = !order.customer_id && !isStaff
      const items = order.items.map((item) => ({
        ...item,
        ...(isOpen
          ? { travel_booking: item.travel_booking && { ...item.travel_booking, passengers: [] } }
          : enteredFor(world, order, item)),
      }))
      const customer_id = isStaff ? buyerIdOf(order) : undefined
      // Order matters in these spreads: `customer_id`, `items` and `state` come after the stored
      // invoice and replace its fields of the same name. For a reader who isn't staff,
      // `customer_id` is thus overwritten with undefined, even if the invoice holds one.
      res.json({
        order: { customer_cv, ...order.invoice, customer_id, items, ...state } satisfies Invoice,
      })
    })
  },
}
