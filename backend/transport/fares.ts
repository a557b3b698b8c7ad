import { cents, move } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { ownersOf } from '../server/stores.ts'
import { personIn } from '../server/users.ts'
import type { World } from '../server/world.ts'
import { replacementOf } from '../store/corrections.ts'
import type { StoredOrder } from '../store/storedOrder.ts'
import { accountOf, moveStoreFires } from '../store/storeMoney.ts'
import { deliveryOf, type StoredRide } from './state.ts'

/**
 * Moves a trip's fare. Its payer is the store for a delivery and the passenger for a ride, or the
 * person who paid the driver's invoice.
 */
function movePayersFires(world: World, ride: StoredRide, fires: number): void {
  const isRefund = fires > 0
  if (ride.store_id && !ride.payer_id) {
    moveStoreFires(accountOf(world, ride.store_id), fires, 'delivery_fare', {
      description: isRefund ? 'Reembolso de un delivery' : 'Pago de un delivery',
      order_id: ride.order_id ?? undefined,
    })
  } else {
    const [type, what] = isRefund
      ? ['transfer_in', 'Reembolso de un viaje']
      : ['transfer_out', 'Pago de un viaje']
    const payer = personIn(world, ride.payer_id ?? ride.requester_user_id)
    move(world, payer, 'fires', fires, type, what)
  }
  ride.held_fires = cents(ride.held_fires - fires)
}

export function holdFare(world: World, ride: StoredRide, fires: number): void {
  const balance = ride.store_id
    ? accountOf(world, ride.store_id).balance
    : personIn(world, ride.requester_user_id).fires_balance
  if (balance < fires) {
    const who = ride.store_id ? 'La tienda no tiene' : 'No tienes'
    const missingFires = cents(fires - balance)
    refuse(402, `${who} Fuegos suficientes`, { code: 'INSUFFICIENT_FIRES', missingFires })
  }
  movePayersFires(world, ride, -fires)
}

/** Assigns an order's fare to its correction, as the store's books list fares by order. */
export function moveFare(world: World, from: StoredOrder, to: StoredOrder): void {
  for (const moved of accountOf(world, from.store_id).transactions) {
    if (moved.type === 'delivery_fare' && moved.order_id === from.id) moved.order_id = to.id
  }
}

/**
 * Gives the Fires back to somebody who paid the driver's invoice, if a correction's price already
 * includes the delivery. The store then pays the fare, as usual.
 */
export function repayFare(world: World, order: StoredOrder): void {
  const ride = deliveryOf(world, order.id)
  const next = replacementOf(world, order)
  const isPaidAgain = next?.type === 'delivery' && next.payment_method.source !== 'pos_qr'
  if (!ride?.payer_id || !isPaidAgain) return
  const { fare_fires, payer_id } = ride
  // Comes first, as it may refuse.
  moveStoreFires(accountOf(world, order.store_id), -fare_fires, 'delivery_fare', {
    description: 'Pago de un delivery',
    order_id: order.id,
  })
  const what = 'Reembolso de un delivery'
  move(world, personIn(world, payer_id), 'fires', fare_fires, 'transfer_in', what)
  ride.payer_id = undefined
}

export function releaseFare(world: World, ride: StoredRide): void {
  if (ride.held_fires > 0) movePayersFires(world, ride, ride.held_fires)
}

export function closeBills({ rideBills }: World, { id }: StoredRide): void {
  for (const bill of rideBills) {
    if (bill.request_id === id && !bill.payer_id) bill.expires_at = 0
  }
}

/** Pays the driver out of the fare that was held, only once for each trip. */
export function payDriver(world: World, ride: StoredRide): void {
  if (ride.held_fires === 0) return
  const payout = ride.pricing_snapshot.driver_payout_fires
  const what = `Ganancia de ${ride.kind === 'ride' ? 'un viaje' : 'un delivery'}`
  move(world, personIn(world, ride.driver_user_id), 'fires', payout, 'transfer_in', what)
  const fee = cents(ride.held_fires - payout)
  const payers = ride.store_id ? ownersOf(world, ride.store_id) : [ride.requester_user_id]
  world.treasury.collect('transport', 'transport', fee, payers)
  ride.held_fires = 0
  closeBills(world, ride)
}

export function callOff(world: World, ride: StoredRide): void {
  releaseFare(world, ride)
  closeBills(world, ride)
  ride.status = 'cancelled'
}
