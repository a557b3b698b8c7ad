/*
 * Lets a trip's driver bill somebody for it, shows the bill's state and takes the payment. Bills
 * live in `world.rideBills` and point to their trip through `request_id`, so the routes look up
 * the bill first and then its ride. A payment changes both records: the old hold goes back, the
 * payer is charged, and the ride then holds the new money under that payer's id. From there the
 * usual code for payouts and refunds carries on, without needing to know about the bill.
 */
import { randomUUID } from 'node:crypto'
import { formatFires } from '@/core/format'
import { positive } from '@/core/numbers'
import type { TransportPaymentSession } from '@/store/orders/orderRecords'
import type { StartedPayment } from '@/transport/records'
import { isOver } from '@/transport/statuses'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { personIn } from '../server/users.ts'
import { AN_HOUR } from '../shell/inbox.ts'
import { isBilledAtTheDoor } from '../store/orderPayment.ts'
import { collect, hasExpired, isDue, isPayer, payerOf } from '../wallet/bills.ts'
import { closeBills, payDriver, releaseFare } from './fares.ts'
import { isDelivered, orderOn, rideIn } from './state.ts'
import { tellOfTrip, whichOf } from './tellOfTrips.ts'

/**
 * A driver's invoice. Paying it pays for the trip, and releases the fare that was held for it.
 * Until the driver has arrived, the trip can be cancelled, which refunds the payment.
 */
export const transportInvoices: Family = {
  routes(router, backend) {
    const { world } = backend
    const billIn = (id: string) =>
      world.rideBills.find((bill) => bill.id === id) ?? refuse(404, 'Factura no encontrada')

    router.post('/transport/:id/payment/start', (req, res) => {
      const user = backend.userOf(req)
      const ride = rideIn(world, req.params.id)
      if (ride.driver_user_id !== user.id) return refuse(403, 'Solo su conductor puede facturarla')
      if (ride.payer_id) return refuse(409, 'Esta solicitud ya está pagada')
      if (isOver(ride.status)) return refuse(409, 'Esta solicitud ya terminó')
      const order = orderOn(world, ride)
      // A ride can be billed as it is, but a delivery needs an order that is to be billed at the
      // door. A delivery without an order is refused too.
      if (ride.kind === 'delivery' && !(order && isBilledAtTheDoor(order))) {
        return refuse(409, 'El cliente ya paga este delivery con su pedido')
      }
      // The bill copies the fare as it stands now. Its lifetime comes in seconds and is stored in
      // milliseconds: a request for 60 gives one minute, and without a usable number 900 gives 15
      // minutes.
      const bill = {
        id: randomUUID(),
        request_id: ride.id,
        total_fires: ride.fare_fires,
        expires_at: Date.now() + (positive(req.body?.expires_in_seconds) ?? 900) * 1000,
        payer_id: null,
      }
      world.rideBills.push(bill)
      res.json({
        session_id: bill.id,
        expires_at: new Date(bill.expires_at).toISOString(),
      } satisfies StartedPayment)
    })

    // Open to everybody with the link, so it doesn't show any addresses.
    router.get('/transport/payments/:id', (req, res) => {
      const bill = billIn(req.params.id)
      // `payer_id` is tested before the time, so a paid bill still shows as paid after its expiry
      // has passed.
      const session: TransportPaymentSession = {
        total_fires: bill.total_fires,
        status: bill.payer_id ? 'paid' : hasExpired(bill) ? 'expired' : 'pending',
        is_expired: !bill.payer_id && hasExpired(bill),
        is_payer: isPayer(backend, req, bill),
      }
      const { id, kind, status, requester_user_id } = rideIn(world, bill.request_id)
      res.json({ session, transport: { id, kind, status, requester_user_id } })
    })

    router.post('/transport/payments/:id/pay', (req, res) => {
      const bill = billIn(req.params.id)
      const ride = rideIn(world, bill.request_id)
      const payer = payerOf(backend, req)
      // A passenger who pays for their own ride gets the held fare back first, so it counts
      // towards what they can spend. With 10 Fires left and 40 held, they can pay a bill of 40.
      // For a store's trip the hold returns to the store, so it adds nothing here.
      const comesBack = !ride.store_id && ride.requester_user_id === payer.id ? ride.held_fires : 0
      if (isDue(bill, payer, payer.fires_balance + comesBack)) {
        // Must run before `payer_id` is set: the refund goes to `payer_id` if there is one, and
        // would otherwise reach the new payer instead of whoever held the fare. It also has to
        // precede the charge, which may need that money.
        releaseFare(world, ride)
        collect(
          world,
          payer,
          bill,
          `Viaje con ${personIn(world, ride.driver_user_id).display_name}`,
        )
        // The release left `held_fires` at 0; now it is the amount just paid. With `payer_id` set,
        // a later cancellation refunds this person, and starting another bill is refused.
        Object.assign(ride, { payer_id: payer.id, held_fires: bill.total_fires })
        closeBills(world, ride)
        const hasArrived = isDelivered(ride)
        // Needs the new hold, as `payDriver` does nothing when `held_fires` is 0. Before arrival
        // the money stays held.
        if (hasArrived) payDriver(world, ride)
        const earning = `Tu ganancia de ${formatFires(ride.pricing_snapshot.driver_payout_fires)}`
        const tell = (userId: string, title: string, content: string, sayFor?: number) =>
          tellOfTrip(backend, userId, ride, {
            title,
            content: `${content} ${whichOf(world, ride)}`,
            sayFor,
            // The message stays unread when the trip ends.
            waiting: undefined,
          })
        // The driver's screen shows the QR, and doesn't say that it was paid.
        tell(
          ride.driver_user_id!,
          `${payer.display_name} pagó tu factura`,
          `${payer.display_name} pagó ${formatFires(bill.total_fires)}. ${earning} ${hasArrived ? 'ya está en tu billetera' : 'te espera al confirmarse la llegada'}.`,
          AN_HOUR,
        )
        // Without a message, the passenger would take the refund for a cancellation, or pay again.
        if (ride.kind === 'ride' && ride.requester_user_id !== payer.id) {
          tell(
            ride.requester_user_id,
            `${payer.display_name} pagó tu viaje`,
            `Te devolvimos ${formatFires(bill.total_fires)}.`,
          )
        }
      }
      // Also the answer when `isDue` was false and nothing was moved.
      res.json({ success: true })
    })
  },
}
