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
  /** A hold lapses then, unless an order confirms it. */
  held_until: number
  /** The hold that its holder changed into this one. */
  replaces?: string
  order_id?: string
  /** When its customer last heard of it, in ms. */
  told_at?: number
}

export interface AppointmentsState {
  appointments: StoredAppointment[]
}

declare module '../server/world.ts' {
  interface World extends AppointmentsState {}
}

const HOUR = 3_600_000

/** María's massage: in three weeks, at ten, never on a Sunday, when nobody works. */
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

/** It goes with its order: one that is cancelled or voided frees the hour. */
export function stateOf({ orders }: World, { order_id }: StoredAppointment): AppointmentState {
  if (!order_id) return 'held'
  return isCancelled(orders.find(({ id }) => id === order_id)?.status) ? 'cancelled' : 'confirmed'
}

/** What reminds a client of it. */
export const reminderOf = ({ id }: Pick<StoredAppointment, 'id'>) => `reminder:${id}`

export function staffNameOf(world: World, storeId: WireId, staffId: WireId): string | undefined {
  const staff = membersOf(world, storeId).find(({ id }) => id === staffId)
  return staff?.display_name || staff?.username || undefined
}

/** Others see to the clients of whoever has left, whose name would still be promised, or "Cuenta eliminada". */
const isGivenByAnother = ({ staff }: World, { staff_id, start_at }: StoredAppointment) =>
  Date.parse(start_at) > Date.now() && !staff.some((one) => one.id === staff_id && one.is_active)

export const hoursOf = ({ appointments }: World, { id }: StoredOrder): StoredAppointment[] =>
  appointments.filter(({ order_id }) => order_id === id)

/** Those for which its buyer still comes, or somebody to them. */
export const hoursAhead = (world: World, order: StoredOrder): StoredAppointment[] =>
  hoursOf(world, order).filter(({ start_at }) => Date.parse(start_at) > Date.now())

/** What an order has booked, for whoever bought it. */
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

/** Somebody's appointments, without the holds that have lapsed. */
export const appointmentsOf = (world: World, staffId: WireId) =>
  world.appointments.filter(
    ({ staff_id, held_until, order_id }) =>
      staff_id === staffId && (order_id || held_until > Date.now()),
  )

/**
 * What takes up somebody's time, also at another store: many a stylist works in two. In one that they have
 * left, others see to their clients.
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

/** Since it was held, whoever gives it may have left, or the store may have blocked the day. */
const isStillGiven = ({ staff, calendars }: World, { staff_id, start_at }: StoredAppointment) =>
  Date.parse(start_at) <= Date.now() ||
  (staff.some((one) => one.id === staff_id && one.is_active && one.accepts_appointments) &&
    !calendars
      .find((calendar) => calendar.staff_id === staff_id)
      ?.blocked_dates?.some(({ date }) => date === storeDayOf(start_at)))

/**
 * The held slots, or a refusal. One that has lapsed still counts while nobody else took its time; at
 * the till also once it has begun, since many pay when they were served.
 */
export function keptHolds(
  world: World,
  holdIds: string[],
  payment: StoredOrder['payment_method'],
  orderId?: string,
): StoredAppointment[] {
  const kept: StoredAppointment[] = []
  // Once the first had lapsed, its own holder may have been offered the same hour again.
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

/** Who gives these services; undefined where nothing is booked. */
export const servedBy = ({ staff }: World, hours: StoredAppointment[]): StoredOrder['served_by'] =>
  hours.length === 0
    ? undefined
    : hours.flatMap(({ staff_id, service_product_id: product_id }) => {
        const user_id = staff.find(({ id }) => id === staff_id)?.user_id
        return user_id ? { product_id, user_id } : []
      })

/** An order books the services that it sold, once each: no loaf takes up a stylist's week. */
export function checkSold(world: World, order: StoredOrder, holds: StoredAppointment[]): void {
  const booked = new Set([...holds, ...hoursOf(world, order)])
  for (const [service, hours] of groupsOf([...booked], (one) => one.service_product_id)) {
    const lines = order.items.filter(({ product_id }) => sameId(product_id, service))
    if (hours.length > sumOf(lines, ({ quantity }) => quantity)) {
      refuse(409, 'Este pedido no incluye esa cita')
    }
  }
}

/** The slot with the pause that its staff takes before and after it. */
const withPause = ({ start_at, end_at }: AppointmentSlot, pause: number): AppointmentSlot => ({
  start_at: new Date(Date.parse(start_at) - pause).toISOString(),
  end_at: new Date(Date.parse(end_at) + pause).toISOString(),
})

/**
 * The free slots for a service that begin within a span, by somebody's calendar. Whoever changes
 * their hour isn't barred by the one that they hold.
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
