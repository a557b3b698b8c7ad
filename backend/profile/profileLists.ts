/*
 * Answers what one user may read about their own games, appointments, orders and booked trips.
 * Each route picks the caller's records from the shared world, reshapes them for the app and
 * changes none of them. Paths with a profile id refuse any other caller, while the order paths
 * carry no id and go by the caller alone. Appointments, orders and trips are put in order before
 * `pageOf` cuts out a page, since sorting afterwards would mix up the pages.
 */
import type { Request } from 'express'
import { clockInVenezuela, storeClock } from '@/core/dates/venezuela'
import { sameId } from '@/core/wire'
import type {
  MyAppointment,
  MyOrder,
  MyTravelBooking,
  UserActiveGames,
  UserStats,
} from '@/profile/records'
import { hasEnded } from '@/store/orders/orderStatus'
import type { TravelPlan } from '@/store/records'
import { isBingoRoom } from '../games/bingo/room.ts'
import { cardCount } from '../games/bingo/rules.ts'
import { isOpen } from '../games/room.ts'
import type { Family } from '../server/backend.ts'
import { pageOf } from '../server/pages.ts'
import { refuse } from '../server/refusal.ts'
import { soldProductIn } from '../server/stores.ts'
import { dueAt, type StoredOrder } from '../store/storedOrder.ts'
import { stateOf } from '../storefront/bookings.ts'

/**
 * The thresholds add up: with 5 wins a user has the first two, and with 25 all three.
 */
const ACHIEVEMENTS = [
  { wins: 1, icon: '🎉', name: 'Primer bingo', description: 'Ganaste tu primer bingo' },
  { wins: 5, icon: '🔥', name: 'En racha', description: 'Ganaste cinco bingos' },
  { wins: 25, icon: '👑', name: 'Leyenda', description: 'Ganaste veinticinco bingos' },
]

/** A user's own orders, trips and other records, which other families keep. */
export const profileLists: Family = {
  routes(router, backend) {
    const { world } = backend
    const selfOf = (req: Request) => {
      const user = backend.userOf(req)
      return user.id === req.params.id ? user : refuse(403, 'Este perfil es de otra persona')
    }
    const ordersOf = (req: Request) => {
      const { id } = backend.userOf(req)
      // Newest first. The times are compared as text, which works only while they share one
      // format.
      return world.orders
        .filter(({ customer_id }) => customer_id === id)
        .toSorted((a, b) => b.created_at.localeCompare(a.created_at))
    }
    const placeOf = ({ store_id }: StoredOrder) => {
      const { name, slug } = backend.storeOf(store_id)
      return { store_name: name, store_slug: slug }
    }
    // May find nothing, as a store can drop a product that was ordered earlier, so callers read
    // the result with `?.`.
    const productOf = ({ store_id }: StoredOrder, productId: string | number) =>
      soldProductIn(backend.storeOf(store_id), productId)

    router.get('/profile/:id/stats', (req, res) => {
      // A user with no bingo record gets zeros, and therefore no achievements.
      const bingo = world.bingoStats[selfOf(req).id] ?? { played: 0, won: 0 }
      res.json({
        games: { bingo },
        achievements: ACHIEVEMENTS.filter(({ wins }) => bingo.won >= wins),
      } satisfies UserStats)
    })

    router.get('/profile/:id/games', (req, res) => {
      const user = selfOf(req)
      // `isBingoRoom` has to come first: it narrows the type, and the mapping below reads the
      // room's `bingo`.
      const bingo = world.rooms
        .filter(isBingoRoom)
        .filter((room) => isOpen(room) && room.player_ids.includes(user.id))
        .map(({ id, name, code, bingo: game }) => ({
          id,
          name,
          code,
          cards_count: cardCount(game.round, user.id),
        }))
      res.json({ bingo } satisfies UserActiveGames)
    })

    router.get('/profile/:id/appointments', (req, res) => {
      const user = selfOf(req)
      // Compared as text with `start_at`, so a caller must send the same time format.
      const { from = '' } = req.query as Record<string, string>
      const coming = world.appointments
        .filter(({ start_at }) => start_at >= from)
        .toSorted((a, b) => a.start_at.localeCompare(b.start_at))
        .flatMap((appointment): MyAppointment[] => {
          const { id, order_id, staff_id, service_product_id, start_at } = appointment
          const order = world.orders.find((placed) => placed.id === order_id)
          // A member who has left no longer matches. `staffUserId` is then undefined, and the
          // appointment remains visible to the customer alone.
          const staffUserId = world.staff.find(
            (member) => member.is_active && sameId(member.id, staff_id),
          )?.user_id
          // Both sides see the appointment: the customer who ordered it and the employee who gives
          // it. The empty list drops it for everyone else, and also when its order can't be found.
          if (!order || ![order.customer_id, staffUserId].includes(user.id)) return []
          return [
            {
              id,
              ...placeOf(order),
              service_name: productOf(order, service_product_id)?.name,
              start_at,
              status: stateOf(world, appointment),
              customer_id: order.customer_id,
              staff_user_id: staffUserId,
            },
          ]
        })
      res.json({ appointments: pageOf(coming, req.query) })
    })

    router.get('/store/order/my', (req, res) => {
      // Whether a scheduled order is still to come. After a day it isn't: many stores never mark an
      // order as completed.
      const isComing = (order: StoredOrder) =>
        !hasEnded(order.status) && Date.parse(dueAt(order) ?? '') > Date.now() - 86_400_000
      const own = ordersOf(req)
      // Splits the list without sorting it again, so both halves stay newest first by creation,
      // not by due time. An open order that was due 23 hours ago is still in the first half; one
      // due 25 hours ago is in the second.
      const sorted = [...own.filter(isComing), ...own.filter((order) => !isComing(order))]
      const orders = sorted.map((order): MyOrder => {
        const {
          id,
          status,
          payment_status,
          total_usdt,
          invoice_number,
          created_at,
          scheduled_order,
        } = order
        // Fields are picked by name, so the rest of the order, such as the customer's details on
        // its invoice, stays out of the reply.
        const figures = { total_usdt, invoice_number, created_at, scheduled_order }
        return { id, ...placeOf(order), status, payment_status, ...figures }
      })
      res.json({ orders: pageOf(orders, req.query) })
    })

    router.get('/store/order/travel-bookings/my', (req, res) => {
      // Gives one row per trip, not per order: an order with two trips gives two rows with the
      // same status and invoice number.
      const bookings = ordersOf(req).flatMap((order) =>
        order.items.flatMap((item): MyTravelBooking[] => {
          const { id, product_id, product_name, quantity, travel_booking } = item
          // The product's plan may have changed to the next departure, or be gone.
          const trip: TravelPlan | null | undefined =
            travel_booking?.metadata ?? productOf(order, product_id)?.travel_plan_details
          // An item with neither a saved plan nor one on its product isn't a trip, or can no
          // longer be described, and is left out.
          if (!trip) return []
          const { status, invoice_number } = order
          return [
            {
              id,
              ...placeOf(order),
              destination: trip.destination,
              departure_at: trip.departure_at,
              product_name,
              status,
              invoice_number,
              seats: quantity,
            },
          ]
        }),
      )
      // Departures are judged by Venezuela's clock, whatever the server's time zone. The
      // comparison is between texts, so `storeClock` and `clockInVenezuela` must write times
      // alike.
      const now = clockInVenezuela(Date.now())
      const isAhead = ({ departure_at }: MyTravelBooking) => (storeClock(departure_at) ?? '') > now
      // Trips still ahead come first. Within each group the order is that of the purchases, newest
      // first, not that of the departures.
      const sorted = [...bookings.filter(isAhead), ...bookings.filter((one) => !isAhead(one))]
      res.json({ bookings: pageOf(sorted, req.query) })
    })
  },
}
