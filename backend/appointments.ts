/*
 * Offers free hours with a store's attendants, holds one for a customer and confirms it once there
 * is an order. Holds and confirmed appointments are the same records in the shared world: a new
 * hold has an expiry time, and an order ID turns it into an appointment. Availability is worked
 * out from these records on each request, and holding a slot runs the same calculation again.
 * keptHolds then decides whether a hold may still be used, also for callers elsewhere.
 */
import { randomUUID } from 'node:crypto'
import { sameId, type WireId } from '@/core/wire'
import type { StaffAppointment } from '@/pos/tillRecords'
import type { AppointmentSlot, AppointmentStaff, HoldRequest } from '@/store/appointmentRecords'
import type { AppointmentHold } from '@/store/cartRecords'
import type { Family } from './backend.ts'
import { STORES } from './people.ts'
import { refuse } from './refusal.ts'
import type { World } from './world.ts'

/**
 * Has no user ID: a signed-in user is matched to their attendant by username.
 */
interface StaffMember {
  id: string
  store_id: string
  display_name: string
  username: string
}

/**
 * Serves both as a hold and as an appointment; order_id tells which.
 */
interface StoredAppointment {
  id: string
  staff_id: WireId
  service_product_id: WireId
  /**
   * Written by toISOString, so equal times are equal strings and the order of the strings is the
   * order in time.
   */
  start_at: string
  end_at: string
  /** A hold lapses then, unless an order confirms it. */
  held_until: number
  /**
   * Once set, the slot stays taken and held_until no longer counts.
   */
  order_id?: string
}

export interface AppointmentsState {
  appointmentStaff: StaffMember[]
  appointments: StoredAppointment[]
}

const HOUR = 3_600_000
/**
 * A quarter of an hour, 900,000 ms.
 */
const HOLD = HOUR / 4
/** From 9 to 17 o'clock in Caracas, told in UTC. */
const OPENS = 13
/**
 * The hour at which nothing starts any more: the last slot begins at 20 UTC and ends at 21, which
 * is 17 o'clock in Caracas.
 */
const CLOSES = 21

/** María's massage: in three weeks, at ten. */
function seededAppointment(): StoredAppointment {
  // setUTCHours returns the time in milliseconds, so start is a number. OPENS + 1 is 14 UTC, ten
  // in the morning in Caracas.
  const start = new Date(Date.now() + 21 * 24 * HOUR).setUTCHours(OPENS + 1, 0, 0, 0)
  return {
    id: 'masaje-maria',
    staff_id: 'patricia',
    service_product_id: 'brisa-masaje',
    start_at: new Date(start).toISOString(),
    end_at: new Date(start + HOUR).toISOString(),
    held_until: 0,
    order_id: 'brisa-order-1',
  }
}

/**
 * A function, so each call makes its own arrays, and appointments pushed to one world don't appear
 * in another.
 */
export const appointmentsState = (): AppointmentsState => ({
  appointmentStaff: [
    {
      id: 'daniela',
      store_id: STORES.brisa.id,
      display_name: 'Daniela Rojas',
      username: 'daniela',
    },
    { id: 'patricia', store_id: STORES.brisa.id, display_name: 'Patricia León', username: 'patri' },
  ],
  appointments: [seededAppointment()],
})

/**
 * Comparing the start alone is enough, since slots begin on the hour and last one hour. A lapsed
 * hold without an order doesn't count, so its time is free again without any cleanup.
 */
const isTaken = (world: World, staffId: WireId, start: string) =>
  world.appointments.some(
    ({ staff_id, start_at, held_until, order_id }) =>
      staff_id === staffId && start_at === start && (order_id || held_until > Date.now()),
  )

/** The held slots, or a refusal. One that has lapsed still counts while nobody else took its time. */
export function keptHolds(world: World, holdIds: string[], orderId?: string): StoredAppointment[] {
  // A hold with an order is kept for that same order only, so confirming twice does no harm;
  // without an orderId it is refused. A hold without one must start in the future. If it has
  // lapsed, isTaken no longer counts the hold itself, so only somebody else's booking can stand in
  // its way.
  const isKept = ({ order_id, held_until, staff_id, start_at }: StoredAppointment) =>
    order_id
      ? order_id === orderId
      : Date.parse(start_at) > Date.now() &&
        (held_until > Date.now() || !isTaken(world, staff_id, start_at))
  // One unusable or unknown hold refuses the whole request, and no hold is changed here. An empty
  // list gives an empty result.
  return holdIds.map(
    (holdId) =>
      world.appointments.find((hold) => hold.id === holdId && isKept(hold)) ??
      refuse(409, 'La reserva del horario venció'),
  )
}

/** The free hours of somebody within a span; nobody works on Sundays. */
function freeSlots(world: World, staffId: WireId, from: number, to: number) {
  const slots: { start_at: string; end_at: string }[] = []
  // Rounds up to a whole hour and includes the end: from 13:20 to 15:00 gives 14:00 and 15:00. A
  // date that can't be read is NaN, which ends the loop at once, with no slots.
  for (let start = Math.ceil(from / HOUR) * HOUR; start <= to; start += HOUR) {
    const day = new Date(start)
    const hour = day.getUTCHours()
    // The UTC weekday is also the one in Caracas during opening hours, as 13 to 21 UTC is 9 to 17
    // there on the same date.
    const isOpen = day.getUTCDay() !== 0 && hour >= OPENS && hour < CLOSES
    const start_at = day.toISOString()
    if (isOpen && start > Date.now() && !isTaken(world, staffId, start_at)) {
      slots.push({ start_at, end_at: new Date(start + HOUR).toISOString() })
    }
  }
  return slots
}

export const appointments: Family = {
  routes(router, backend) {
    const { world } = backend
    const attendantsOf = (storeId: string) =>
      world.appointmentStaff.filter(({ store_id }) => sameId(store_id, storeId))

    router.get('/store/:id/appointments/public-staff', (req, res) => {
      res.json(
        attendantsOf(req.params.id).map(({ id, display_name, username }) => ({
          id,
          display_name,
          username,
        })) satisfies AppointmentStaff[],
      )
    })

    router.get('/store/:id/appointments/mine', (req, res) => {
      const user = backend.staffOf(req, req.params.id)
      const { from = '' } = req.query as Record<string, string>
      // Staff who take no appointments aren't found; me is then undefined, no staff_id equals it,
      // and the list comes out empty.
      const me = attendantsOf(req.params.id).find(({ username }) => username === user.username)
      const { products } = backend.storeOf(req.params.id)
      // Unconfirmed holds are left out. Without "from" the comparison is with an empty text, which
      // no start precedes, so past appointments are included too.
      const mine = world.appointments
        .filter(
          ({ staff_id, order_id, start_at }) => order_id && staff_id === me?.id && start_at >= from,
        )
        .toSorted((a, b) => a.start_at.localeCompare(b.start_at))
        .map(({ id, start_at, service_product_id, order_id }): StaffAppointment => ({
          id,
          start_at,
          service_name: products.find((product) => sameId(product.id, service_product_id))?.name,
          customer_name: world.orders.find((order) => order.id === order_id)?.invoice.customer
            ?.name,
          status: 'confirmed',
        }))
      res.json({ appointments: mine })
    })

    router.get('/store/:id/appointments/availability', (req, res) => {
      const { staff_id, from, to } = req.query as Record<string, string>
      res.json({
        slots: freeSlots(world, staff_id!, Date.parse(from!), Date.parse(to!)),
      } satisfies { slots: AppointmentSlot[] })
    })

    router.post('/store/:id/appointments/hold', (req, res) => {
      const { staff_id, service_product_id, start_at } = req.body as HoldRequest
      const start = Date.parse(start_at)
      const isStaff = attendantsOf(req.params.id).some(({ id }) => id === staff_id)
      // With start as both ends, at most one slot comes back. A time off the hour gives none:
      // 14:20 is rounded up to 15:00, which is already past the end.
      const [slot] = isStaff ? freeSlots(world, staff_id, start, start) : []
      // The same answer covers an attendant of another store, a past or closed hour and a slot
      // that somebody took meanwhile.
      if (!slot) return refuse(409, 'Ese horario ya no está disponible')
      // Nothing is awaited between the check above and the push, so two requests can't both get
      // the slot. The times come from the slot, not the request, which keeps their format uniform
      // for isTaken.
      const hold = {
        id: randomUUID(),
        staff_id,
        service_product_id,
        ...slot,
        held_until: Date.now() + HOLD,
      }
      world.appointments.push(hold)
      const held: AppointmentHold = { hold_id: hold.id, ...slot }
      // Told as a duration, 900 seconds, so a countdown doesn't depend on the customer's clock.
      res.json({ ...held, expires_in_seconds: HOLD / 1000 })
    })

    router.post('/store/:id/appointments/confirm', (req, res) => {
      const { hold_ids, order_id } = req.body as { hold_ids: string[]; order_id: string }
      // keptHolds has checked all the holds before the first one is changed, so an order never
      // gets just some of them. It returns the stored records, so setting the ID here is what
      // confirms them.
      for (const hold of keptHolds(world, hold_ids, order_id)) hold.order_id = order_id
      res.json({ success: true })
    })
  },
}
