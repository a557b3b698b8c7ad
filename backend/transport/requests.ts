/*
 * Registers the routes that read and change the trips in `world.rides`. A handler finds the
 * caller, finds the trip, checks the caller's role and the trip's status, and only then hands the
 * change to a helper such as `assignDriver` or `moveOn`. The steps after acceptance share the
 * factory `step`, which is told who may take the step, from which statuses and to which one. All
 * of this relies on `refuse` ending the handler: where it stands behind `?:` or `??`, the code
 * after it uses the value as a valid one.
 */
import type { Request } from 'express'
import { formatInvoiceNumber } from '@/core/format'
import { isDriver } from '@/transport/drivers'
import { validPoint } from '@/transport/points'
import type {
  TransportCreateRequest,
  TransportLocationEvent,
  TransportQuoteRequest,
  TransportStatus,
} from '@/transport/records'
import { isOver } from '@/transport/statuses'
import type { Family } from '../server/backend.ts'
import { cents } from '../server/money.ts'
import { keepPicture } from '../server/pictures.ts'
import { refuse } from '../server/refusal.ts'
import { atTheDeskOf } from '../server/stores.ts'
import type { StoredUser } from '../server/world.ts'
import { isFree, takenWith } from '../store/corrections.ts'
import { orderIn } from '../store/sales.ts'
import { isAccepted } from '../store/storedOrder.ts'
import { isOwnOrder, isServedAtHome, OWN_ORDER } from './callDrivers.ts'
import { isArriving, noteDriver } from './driven.ts'
import { closeBills, holdFare } from './fares.ts'
import { quoteFor } from './pricing.ts'
import { transportState } from './seed.ts'
import { deliveryOf, fareFields, orderOn, rideIn, type StoredRide, toLatLon } from './state.ts'
import { callPassenger, tellDrivers, tellOfRaise } from './tellOfTrips.ts'
import { toRequest } from './toRequest.ts'
import { assignDriver, moveOn, openDelivery, openTrip, tellStore } from './trips.ts'

type Party = 'driver' | 'requester' | 'store'

/**
 * How many finished trips the list contains. Each open page loads it four times a minute, on the
 * driver's data plan.
 */
const MOST_OVER = 20

/** The life of a ride or delivery: priced, asked for, taken, carried out and confirmed. */
export const transportRequests: Family = {
  state: transportState,
  routes(router, backend) {
    const { world } = backend

    // Works out all the roles at once, since one person can have several, as a driver who also
    // works at the store. An open trip's driver is null and matches nobody; a trip without
    // `store_id` has no store party.
    const isParty = (user: StoredUser, ride: StoredRide, parties: Party[]) => {
      const is = {
        driver: ride.driver_user_id === user.id,
        requester: ride.requester_user_id === user.id,
        store: ride.store_id !== undefined && backend.worksAt(user, ride.store_id),
      }
      return parties.some((party) => is[party])
    }
    // Parties see their trip in every status. Other drivers see it only while `isFree` holds, so
    // it leaves their lists once it doesn't.
    const maySee = (user: StoredUser, ride: StoredRide) =>
      isParty(user, ride, ['driver', 'requester', 'store']) ||
      (isDriver(user) && isFree(world, ride))

    /** The trip that a call names. The caller must be one of these parties. */
    const rideOf = (req: Request<{ id: string }>, ...parties: Party[]) => {
      const user = backend.userOf(req)
      // An unknown id ends here with 404, before the role check can answer 403.
      const ride = rideIn(world, req.params.id)
      return isParty(user, ride, parties) ? ride : refuse(403, 'Esta solicitud no es tuya')
    }

    router.post('/transport/quote', (req, res) => {
      const asked = req.body as TransportQuoteRequest
      // The quote shows the store's balance.
      if (asked.kind === 'delivery') backend.staffOf(req, asked.store_id ?? '')
      else backend.userOf(req)
      res.json({ quote: quoteFor(world, asked) })
    })

    router.post('/transport/create', (req, res) => {
      const user = backend.userOf(req)
      let ride: StoredRide
      if (req.body.kind === 'delivery') {
        const order = orderIn(world, req.body.order_id)
        backend.staffOf(req, order.store_id)
        // A sale by QR has no delivery until it is paid; it is then offered to drivers automatically.
        if (!isAccepted(order) || isServedAtHome(world, order)) return void res.json({})
        // A repeated call gets the delivery that exists and opens no second one. `deliveryOf`
        // skips cancelled deliveries, so after a cancellation the store can ask again.
        const known = deliveryOf(world, order.id)
        if (known) return void res.json({ request: toRequest(world, known) })
        // If the goods are still under way with another invoice, the answer names that invoice, so
        // that no second driver is sent for them.
        const before = takenWith(world, order)
        if (before) {
          const number = formatInvoiceNumber(before.invoice_number)
          return refuse(
            409,
            `No saldrá otro delivery: esta venta sigue con el de la factura #${number}.`,
          )
        }
        ride = openDelivery(world, user, order)
      } else {
        // Time and notes are passed separately from what is asked. `kind` comes after the spread,
        // so whatever else the body gave as its kind, the trip is opened as a ride.
        const { scheduled_at, notes, ...asked } = req.body as TransportCreateRequest
        ride = openTrip(world, user, { ...asked, kind: 'ride' }, { scheduled_at, notes })
      }
      // Reached only by a trip opened in this call. The early answers above skip it, so repeating
      // the call doesn't notify anybody twice.
      tellStore(backend, ride)
      tellDrivers(backend, ride)
      res.json({ request: toRequest(world, ride) })
    })

    router.get('/transport/requests', (req, res) => {
      const user = backend.userOf(req)
      const { kind, status } = req.query
      // Counts the finished trips in the second filter. `over++` runs only for finished ones, and
      // only after the first filter has removed what the caller may not see. With 25 finished
      // trips, those counted 0 to 19 stay and 20 to 24 drop out; as `world.rides` is newest first,
      // the oldest go. Unfinished trips are never cut.
      let over = 0
      const listed = world.rides
        .filter(
          (ride) =>
            (!kind || ride.kind === kind) &&
            (!status || ride.status === status) &&
            maySee(user, ride),
        )
        .filter((ride) => !isOver(ride.status) || over++ < MOST_OVER)
      res.json({ requests: listed.map((ride) => toRequest(world, ride)) })
    })

    router.get('/transport/requests/by-order/:id', (req, res) => {
      const order = orderIn(world, req.params.id)
      backend.staffOf(req, order.store_id)
      const ride = deliveryOf(world, order.id)
      // Unlike the other routes, this one answers with the bare trip, not inside `request`, and
      // with an empty object if the order has no delivery or only cancelled ones.
      res.json(ride ? toRequest(world, ride) : {})
    })

    router.get('/transport/requests/:id', (req, res) => {
      const user = backend.userOf(req)
      const ride = rideIn(world, req.params.id)
      // The same status and text as for an unknown id, so the answer doesn't reveal that the trip
      // exists.
      if (!maySee(user, ride)) return refuse(404, 'Solicitud no encontrada')
      res.json({ request: toRequest(world, ride) })
    })

    router.post('/transport/:id/accept', (req, res) => {
      const user = backend.userOf(req)
      const ride = rideIn(world, req.params.id)
      // Staff may bring what their own store has sold, also at the till.
      const mayTake = isDriver(user) || (ride.kind === 'delivery' && isParty(user, ride, ['store']))
      if (!mayTake) return refuse(403, 'Solo para conductores')
      // Taken by its own passenger, the ride would disappear from all other drivers' lists.
      if (ride.kind === 'ride' && ride.requester_user_id === user.id) {
        return refuse(409, 'Es tu propio viaje: lo tomará otro transportista')
      }
      const order = orderOn(world, ride)
      if (order && isOwnOrder(world, order, user)) return refuse(409, OWN_ORDER)
      // A driver who sends the call again, as after a lost answer, gets the same result without a
      // second assignment. In every other case `assignDriver` is called.
      const isRepeated = ride.status === 'accepted' && ride.driver_user_id === user.id
      if (!isRepeated) assignDriver(backend, ride, user)
      res.json({ request: toRequest(world, ride) })
    })

    // `String` turns a missing body or photo into the text "undefined", which fails the test and
    // gives a 400 instead of an exception. Only a data URL reaches `keepPicture`.
    const photoOf = ({ body }: Request) =>
      String(body?.photo_base64).startsWith('data:')
        ? keepPicture(world, body.photo_base64)
        : refuse(400, 'Falta la foto')

    // Registers one status change. The order inside matters: role, status and the other conditions
    // come before `moveOn`, so a refused call leaves the status as it was.
    const step = (
      name: string,
      rule: {
        by: Party[]
        from: (ride: StoredRide) => TransportStatus[]
        to: TransportStatus
        photo?: 'pickup_photo_url' | 'delivery_photo_url'
      },
    ) =>
      router.post(`/transport/:id/${name}`, (req, res) => {
        const ride = rideOf(req, ...rule.by)
        // `from` is a function because the permitted statuses can depend on the kind of trip. An
        // empty list refuses the step in every status.
        if (!rule.from(ride).includes(ride.status)) {
          const why = isOver(ride.status) ? 'ya terminó' : 'no permite ese paso ahora'
          return refuse(409, `Esta solicitud ${why}`)
        }
        const user = backend.userOf(req)
        // Store staff may deliver their own store's orders, and would then be both driver and
        // confirming party. They may confirm their own delivery only if `atTheDeskOf` lists them.
        // The `!` relies on the accept route refusing passengers as drivers of their own ride: a
        // driver who gets this far has a delivery, which has a store.
        const isOwnTrip = rule.to === 'completed' && ride.driver_user_id === user.id
        if (isOwnTrip && !atTheDeskOf(world, ride.store_id!).includes(user.id)) {
          return refuse(409, 'Lo entregaste tú: pide en la tienda que lo verifiquen en «Pedidos»')
        }
        // Rides need no photo, even though `deliver` names one. For a delivery, a missing photo
        // refuses the step before the status changes.
        if (rule.photo && ride.kind === 'delivery') ride[rule.photo] = photoOf(req)
        const isPassenger = ride.requester_user_id === user.id
        // Holds back only the requester; the driver can still cancel. It matters because a ride
        // stays `accepted`, which permits cancelling, until the driver marks the arrival.
        if (rule.to === 'cancelled' && isPassenger && isArriving(ride)) {
          return refuse(
            409,
            'Ya estás llegando: confirma cuando tu transportista marque la llegada.',
          )
        }
        moveOn(backend, ride, rule.to, user)
        res.json({ request: toRequest(world, ride) })
      })

    step('arrive', {
      by: ['driver'],
      // A ride has no store to arrive at. It therefore never gets to `arrived_at_store` by these
      // steps, and `pickup` is closed to it too.
      from: ({ kind }) => (kind === 'delivery' ? ['accepted'] : []),
      to: 'arrived_at_store',
    })
    step('pickup', {
      by: ['driver'],
      from: () => ['arrived_at_store'],
      to: 'picked_up',
      photo: 'pickup_photo_url',
    })
    step('deliver', {
      by: ['driver'],
      // A delivery must have been picked up first; a ride goes straight from `accepted` to
      // `delivered_pending`.
      from: ({ kind }) => (kind === 'delivery' ? ['picked_up'] : ['accepted']),
      to: 'delivered_pending',
      photo: 'delivery_photo_url',
    })
    step('confirm', {
      by: ['requester', 'store'],
      // When the buyer confirms, the driver is paid. The store confirms again when it has the cash.
      from: () => ['delivered_pending', 'completed'],
      to: 'completed',
    })
    step('cancel', {
      by: ['requester', 'driver'],
      // Once the driver is at the store, a delivery can no longer be cancelled by this route.
      from: () => ['open', 'accepted'],
      to: 'cancelled',
    })

    router.post('/transport/:id/boost', (req, res) => {
      const ride = rideOf(req, 'requester')
      const added: unknown = req.body?.add_fires
      // Turns away text such as "5", fractions, zero and negative numbers, so a boost can only
      // raise the fare.
      if (typeof added !== 'number' || !Number.isInteger(added) || added < 1) {
        return refuse(400, 'El aumento debe ser un número entero de Fuegos')
      }
      // Once somebody has paid the driver's invoice, `payer_id` is set and the fare is fixed.
      if (ride.kind !== 'ride' || isOver(ride.status) || ride.payer_id) {
        return refuse(409, 'Esta oferta ya no se puede aumentar')
      }
      // Stands before the fare is written, so that a refusal here would leave fare and invoices as
      // they were.
      holdFare(world, ride, added)
      const { fires_per_usdt, boost_fires_total } = ride.pricing_snapshot
      // The new fare keeps the trip's own rate and commission terms. A fare of 350 with 20 already
      // added, raised by 50, becomes 400 with a boost total of 70.
      const fare = cents(ride.fare_fires + added)
      Object.assign(ride, fareFields(fare, fires_per_usdt, ride.terms, boost_fires_total + added))
      // Unpaid invoices show the old fare.
      closeBills(world, ride)
      // An open trip is offered to the drivers again with the new earnings. A taken one concerns
      // only its driver.
      if (ride.status === 'open') tellDrivers(backend, ride)
      else tellOfRaise(backend, ride, added)
      res.json({ request: toRequest(world, ride) })
    })

    router.post('/transport/:id/location', (req, res) => {
      const ride = rideOf(req, 'driver', 'requester')
      if (isOver(ride.status)) return refuse(409, 'Esta solicitud ya terminó')
      const point = validPoint(req.body) ?? refuse(400, 'Ubicación inválida')
      const position = toLatLon(point)
      // `rideOf` let in only these two parties, so a caller who isn't the driver is the requester.
      const who = ride.driver_user_id === backend.userOf(req).id ? 'driver' : 'requester'
      if (who === 'driver') {
        // The position is noted first, because `callPassenger` then asks whether the driver is
        // near the start or at the door.
        noteDriver(ride, point)
        callPassenger(backend, ride)
      }
      // Replaces only the caller's own position and keeps the line and the other person's
      // position.
      ride.route_snapshot = { ...ride.route_snapshot, [who]: position }
      backend.emit(
        [`user:${ride.requester_user_id}`, `user:${ride.driver_user_id}`],
        'transport:location',
        { request_id: ride.id, [who]: position } satisfies TransportLocationEvent,
      )
      res.json({ success: true })
    })
  },
}
