import { groupsOf } from '@/core/groups'
import { positive } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import { isCancelled } from '@/store/orders/orderStatus'
import type { AppointmentSlot } from '@/store/people/appointmentRecords'
import type { Product } from '@/store/records'
import { sumOf } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { storeDayOf, storeMomentOf } from '../server/storeDays.ts'
import { membersOf, soldProductIn, storeIn } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { isAtTheTill, type StoredOrder } from '../store/storedOrder.ts'
import { workdaysOf } from '../store_finance/calendars.ts'

export interface StoredAppointment {
  id: string
  staff_id: WireId
  service_product_id: WireId
  start_at: string
  end_at: string
  /** After this time, in ms, the hold lapses unless an order has confirmed it. */
  held_until: number
  /** The id of the hold that the customer changed into this one. */
  replaces?: string
  order_id?: string
  /** When the customer last got a message about it, in ms. */
  told_at?: number
}

export interface AppointmentsState {
  appointments: StoredAppointment[]
}

declare module '../server/world.ts' {
  interface World extends AppointmentsState {}
}

const HOUR = 3_600_000

/** María's massage: at ten, in three weeks. Never on a Sunday, when nobody works. */
function seededAppointment(): StoredAppointment {
  const inThreeWeeks = new Date(Date.now() + 21 * 24 * HOUR).setUTCHours(14, 0, 0, 0)
  const isSunday = new Date(inThreeWeeks).getUTCDay() === 0
  const start = inThreeWeeks + (isSunday ? 24 * HOUR : 0)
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

export const appointmentsState = (): AppointmentsState => ({
  appointments: [seededAppointment()],
})

export type AppointmentState = 'held' | 'confirmed' | 'cancelled'

/** An appointment's state follows its order: if that is cancelled or voided, the time is free. */
export function stateOf({ orders }: World, { order_id }: StoredAppointment): AppointmentState {
  if (!order_id) return 'held'
  return isCancelled(orders.find(({ id }) => id === order_id)?.status) ? 'cancelled' : 'confirmed'
}

/** The name of the messages that remind a customer of an appointment. */
export const reminderOf = ({ id }: Pick<StoredAppointment, 'id'>) => `reminder:${id}`

export function staffNameOf(world: World, storeId: WireId, staffId: WireId): string | undefined {
  const staff = membersOf(world, storeId).find(({ id }) => id === staffId)
  return staff?.display_name || staff?.username || undefined
}

/** Whether the person who should give an appointment has left: a colleague will, so no name is promised. */
const isGivenByAnother = ({ staff }: World, { staff_id, start_at }: StoredAppointment) =>
  Date.parse(start_at) > Date.now() && !staff.some((one) => one.id === staff_id && one.is_active)

export const hoursOf = ({ appointments }: World, { id }: StoredOrder): StoredAppointment[] =>
  appointments.filter(({ order_id }) => order_id === id)

/** The order's appointments that are still to come. */
export const hoursAhead = (world: World, order: StoredOrder): StoredAppointment[] =>
  hoursOf(world, order).filter(({ start_at }) => Date.parse(start_at) > Date.now())

/** An order's appointments, as its buyer sees them. */
export const bookedBy = (world: World, order: StoredOrder) =>
  hoursOf(world, order)
    .filter((one) => stateOf(world, one) === 'confirmed')
    .toSorted((a, b) => a.start_at.localeCompare(b.start_at))
    .map((one) => ({
      id: one.id,
      service_name: soldProductIn(storeIn(world, order.store_id), one.service_product_id)?.name,
      start_at: one.start_at,
      staff_name: isGivenByAnother(world, one)
        ? undefined
        : staffNameOf(world, order.store_id, one.staff_id),
    }))

/** A staff member's appointments, without lapsed holds. */
export const appointmentsOf = (world: World, staffId: WireId) =>
  world.appointments.filter(
    ({ staff_id, held_until, order_id }) =>
      staff_id === staffId && (order_id || held_until > Date.now()),
  )

/**
 * All that takes up somebody's time, also at other stores: many stylists work at two. Appointments
 * at a store that they have left don't count, as colleagues give those.
 */
function bookingsOf(world: World, staffId: WireId): StoredAppointment[] {
  const person = world.staff.find(({ id }) => id === staffId)?.user_id
  return world.staff
    .filter(({ id, user_id, is_active }) => id === staffId || (is_active && user_id === person))
    .flatMap(({ id }) => appointmentsOf(world, id))
    .filter((one) => stateOf(world, one) !== 'cancelled')
}

const overlap = (a: AppointmentSlot, b: AppointmentSlot) =>
  a.start_at < b.end_at && b.start_at < a.end_at

const isTaken = (world: World, staffId: WireId, slot: StoredAppointment) =>
  bookingsOf(world, staffId).some((booked) => booked.id !== slot.replaces && overlap(booked, slot))

/**
 * Whether a held time can still be sold: its staff may have left since, or the store may have
 * blocked the day.
 */
const isStillGiven = ({ staff, calendars }: World, { staff_id, start_at }: StoredAppointment) =>
  Date.parse(start_at) <= Date.now() ||
  (staff.some((one) => one.id === staff_id && one.is_active && one.accepts_appointments) &&
    !calendars
      .find((calendar) => calendar.staff_id === staff_id)
      ?.blocked_dates?.some(({ date }) => date === storeDayOf(start_at)))

/**
 * The held appointments for an order, or a refusal. A lapsed hold counts as long as its time is
 * free. At the till it may already have begun, as many customers pay afterwards.
 */
export function keptHolds(
  world: World,
  holdIds: string[],
  payment: StoredOrder['payment_method'],
  orderId?: string,
): StoredAppointment[] {
  const kept: StoredAppointment[] = []
  // A customer may have been offered their own lapsed time again, and hold it twice.
  const isKeptTwice = (hold: StoredAppointment) =>
    kept.some((one) => one !== hold && one.staff_id === hold.staff_id && overlap(one, hold))
  const isKept = (hold: StoredAppointment) =>
    hold.order_id
      ? hold.order_id === orderId
      : (isAtTheTill(payment) || Date.parse(hold.start_at) > Date.now()) &&
        isStillGiven(world, hold) &&
        (hold.held_until > Date.now() ||
          !(isTaken(world, hold.staff_id, hold) || isKeptTwice(hold)))
  for (const holdId of holdIds) {
    const hold = world.appointments.find(({ id }) => id === holdId)
    if (!hold || !isKept(hold)) {
      const which = hold ? ` del ${storeMomentOf(hold.start_at)}` : ''
      return refuse(409, `La cita${which} ya no está libre: quítala del carrito y elige otra hora`)
    }
    kept.push(hold)
  }
  return kept
}

/** The people who give an order's booked services; undefined if nothing is booked. */
export const servedBy = ({ staff }: World, hours: StoredAppointment[]): StoredOrder['served_by'] =>
  hours.length === 0
    ? undefined
    : hours.flatMap(({ staff_id, service_product_id: product_id }) => {
        const user_id = staff.find(({ id }) => id === staff_id)?.user_id
        return user_id ? { product_id, user_id } : []
      })

/** Refuses appointments for services that the order didn't sell, or more of them than it sold. */
export function checkSold(world: World, order: StoredOrder, holds: StoredAppointment[]): void {
  const booked = new Set([...holds, ...hoursOf(world, order)])
  for (const [service, hours] of groupsOf([...booked], (one) => one.service_product_id)) {
    const lines = order.items.filter(({ product_id }) => sameId(product_id, service))
    if (hours.length > sumOf(lines, ({ quantity }) => quantity)) {
      refuse(409, 'Este pedido no incluye esa cita')
    }
  }
}

/** The time with the pause that its staff take before and after. */
const withPause = ({ start_at, end_at }: AppointmentSlot, pause: number): AppointmentSlot => ({
  start_at: new Date(Date.parse(start_at) - pause).toISOString(),
  end_at: new Date(Date.parse(end_at) + pause).toISOString(),
})

/**
 * The free times for a service within a period, by a staff member's calendar. A customer who
 * changes their appointment can choose a time that overlaps it.
 */
export function freeSlots(
  world: World,
  staffId: WireId,
  service: Product | undefined,
  [from, to]: [number, number],
  replaced: readonly StoredAppointment[],
): AppointmentSlot[] {
  const calendar = world.calendars.find(({ staff_id }) => staff_id === staffId)
  if (!calendar) return []
  const bookings = bookingsOf(world, staffId).filter((one) => !replaced.includes(one))
  return workdaysOf(calendar, from, to, positive(service?.default_duration_minutes))
    .filter(({ opens, closes }) => {
      const booked = bookings.filter(
        ({ staff_id, start_at }) => staff_id === staffId && start_at >= opens && start_at < closes,
      )
      return booked.length < (calendar.max_appointments_per_day ?? Infinity)
    })
    .flatMap(({ slots, pause }) =>
      slots.filter((slot) => !bookings.some((one) => overlap(one, withPause(slot, pause)))),
    )
    .filter(({ start_at }) => {
      const start = Date.parse(start_at)
      return start >= from && start <= to && start > Date.now()
    })
}
