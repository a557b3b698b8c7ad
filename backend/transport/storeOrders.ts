/*
 * Lists the orders that drivers or store staff can take, and assigns one to the caller. Listing
 * only converts orders and opens no delivery; accepting opens one if the order has none yet. Both
 * routes apply `awaitsDriver` and `isOwnOrder`, since an order on a loaded list may have been
 * taken before somebody accepts it.
 */
import { formatInvoiceNumber } from '@/core/format'
import { isDriver } from '@/transport/drivers'
import type { StoreDeliveryOrder } from '@/transport/records'
import type { Family } from '../server/backend.ts'
import { cents } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { staffIn } from '../server/stores.ts'
import { personIn } from '../server/users.ts'
import { itemName } from '../store/itemName.ts'
import { duesAtTheDoor } from '../store/orderPayment.ts'
import { orderIn } from '../store/sales.ts'
import { dueAt, type StoredOrder } from '../store/storedOrder.ts'
import { ratesFor } from '../wallet/rates.ts'
import { awaitsDriver, deliveryCostOf, isOwnOrder, OWN_ORDER } from './callDrivers.ts'
import { sharesOf, USUAL_COMMISSION } from './fareRules.ts'
import { deliveryOf } from './state.ts'
import { toRequest } from './toRequest.ts'
import { assignDriver, destinationOf, openDelivery, placeOfStore } from './trips.ts'

/** The orders that wait for a driver, even if the store hasn't asked for one. */
export const waitingOrders: Family = {
  routes(router, backend) {
    const { world } = backend
    /** What the driver earns with an order: their part of the fare. */
    function earningOf(order: StoredOrder): number | undefined {
      // A delivery that exists has its price fixed, so its own figure counts, including any
      // commission terms stored with it.
      const asked = deliveryOf(world, order.id)
      if (asked) return asked.pricing_snapshot.driver_payout_usdt
      const cost = deliveryCostOf(order)
      const { fires } = ratesFor(world)
      // Without a delivery, this estimates the earnings from the order's delivery cost at the
      // present rate: a cost of 2.5 at 100 Fires gives 250 Fires to share out. An order without a
      // cost returns that empty value, with no calculation.
      return cost && sharesOf(cents(cost * fires), fires, USUAL_COMMISSION).driver_payout_usdt
    }

    // The status is `pending` even if a delivery is already open, because only orders without a
    // driver are listed. An order without a code shows its invoice number.
    const toWaiting = (order: StoredOrder): StoreDeliveryOrder => ({
      id: order.id,
      code: order.code ?? formatInvoiceNumber(order.invoice_number),
      status: 'pending',
      store_name: order.invoice.store_name,
      store_location: placeOfStore(backend.storeOf(order.store_id)),
      delivery_info: destinationOf(order),
      delivery_fee_usdt: earningOf(order),
      notes: duesAtTheDoor(order).join('\n'),
      items: order.items.map((item) => ({ name: itemName(item), quantity: item.quantity })),
      scheduled_at: dueAt(order),
      created_at: order.created_at,
    })

    router.get('/store/order/delivery/active', (req, res) => {
      const user = backend.userOf(req)
      const waiting = world.orders.filter(
        (order) =>
          awaitsDriver(world, order) &&
          (isDriver(user) || backend.worksAt(user, order.store_id)) &&
          !isOwnOrder(world, order, user),
      )
      // Reversed, so the order added last to `world.orders` comes first.
      res.json(waiting.toReversed().map(toWaiting))
    })

    router.post('/store/order/delivery/:id/accept-driver', (req, res) => {
      const driver = backend.userOf(req)
      const order = orderIn(world, req.params.id)
      // Called only for its refusal: somebody who isn't a driver must work at the order's store.
      if (!isDriver(driver)) backend.staffOf(req, order.store_id)
      // Nothing is awaited between this check and `assignDriver`, so no second call can take the
      // order in between.
      if (!awaitsDriver(world, order)) return refuse(409, 'Este pedido ya no espera un conductor')
      if (isOwnOrder(world, order, driver)) return refuse(409, OWN_ORDER)
      // A guest has no account for following the delivery, so the store's first employee does it.
      const requesterId = order.customer_id ?? staffIn(world, order.store_id)[0]?.user_id
      // Uses the delivery the store has already asked for, so that the order never gets two. A new
      // one isn't offered to other drivers, as it is assigned at once.
      const ride =
        deliveryOf(world, order.id) ?? openDelivery(world, personIn(world, requesterId), order)
      assignDriver(backend, ride, driver)
      res.json({ request: toRequest(world, ride) })
    })
  },
}
