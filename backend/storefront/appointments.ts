import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
import { positive } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import type { StaffAppointment } from '@/pos/tillRecords'
import type { AppointmentHold } from '@/store/orders/cartRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import type {
  Appointment,
  AppointmentSlot,
  AppointmentStaff,
  HoldRequest,
} from '@/store/people/appointmentRecords'
import { hasPosAccess } from '@/store/people/staffRights'
import type { Product } from '@/store/records'
import type { Family } from '../server/backend.ts'
import { groupsOf } from '../server/groups.ts'
import { sumOf } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { storeDayOf, storeMomentOf } from '../server/storeDays.ts'
import { employmentOf, membersOf, soldProductIn, storeIn } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { calledBy, checkReader, orderIn } from '../store/sales.ts'
import { announce, isAtTheTill, type StoredOrder } from '../store/storedOrder.ts'
import { giveShareTo } from '../store/storeMoney.ts'
import { workdaysOf } from '../store_finance/calendars.ts'
import { tellAttendants } from './tellAttendants.ts'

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
const HOLD = HOUR / 4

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

/** What an order has booked, for whoever bought it. */
export const bookedBy = (world: World, order: StoredOrder) =>
  world.appointments
    .filter((one) => one.order_id === order.id && stateOf(world, one) === 'confirmed')
    .toSorted((a, b) => a.start_at.localeCompare(b.start_at))
    .map(({ id, service_product_id, start_at, staff_id }) => ({
      id,
      service_name: soldProductIn(storeIn(world, order.store_id), service_product_id)?.name,
      start_at,
      staff_name: staffNameOf(world, order.store_id, staff_id),
    }))

/** Somebody's appointments, without the holds that have lapsed. */
const appointmentsOf = (world: World, staffId: WireId) =>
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
function checkSold({ appointments }: World, order: StoredOrder, holds: StoredAppointment[]): void {
  const booked = new Set([
    ...holds,
    ...appointments.filter(({ order_id }) => order_id === order.id),
  ])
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
function freeSlots(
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

export const appointments: Family = {
  state: appointmentsState,
  routes(router, backend) {
    const { world } = backend
    const attendantsOf = (storeId: string) =>
      membersOf(world, storeId).filter((one) => one.is_active && one.accepts_appointments)

    /** With what it was changed into already: its holder, who got no answer, still names the first. */
    const unsoldHolds = (holdId: string | undefined) =>
      world.appointments.filter(
        ({ id, replaces, order_id }) => holdId && [id, replaces].includes(holdId) && !order_id,
      )

    /** The till also moves an hour that is sold: it is free once that invoice is voided. */
    const replacedBy = (req: Request, storeId: string, holdId: string | undefined) => {
      const holds = unsoldHolds(holdId)
      if (!holdId || !backend.worksAt(backend.visitorOf(req), storeId, hasPosAccess)) return holds
      const former = [holdId, ...holds.map(({ replaces }) => replaces)]
      const sold = world.appointments.filter((one) => one.order_id && former.includes(one.id))
      return [...holds, ...sold]
    }

    router.get('/store/:id/appointments', (req, res) => {
      backend.staffOf(req, req.params.id)
      const store = backend.storeOf(req.params.id)
      const members = membersOf(world, req.params.id)
      const coming = members
        .flatMap(({ id }) => appointmentsOf(world, id))
        .filter(({ end_at }) => Date.parse(end_at) > Date.now())
        .toSorted((a, b) => a.start_at.localeCompare(b.start_at))
        .map((appointment): Appointment => {
          const { id, staff_id, order_id, service_product_id, start_at } = appointment
          const order = world.orders.find((placed) => placed.id === order_id)
          return {
            id,
            staff_user_id: members.find((member) => member.id === staff_id)?.user_id,
            start_at,
            service_name: soldProductIn(store, service_product_id)?.name,
            status: stateOf(world, appointment),
            customer_name: order && calledBy(order),
          }
        })
      res.json({ appointments: coming })
    })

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
      // Also who takes no more of them: those that are sold still come.
      const me = employmentOf(world, user, req.params.id)
      const store = backend.storeOf(req.params.id)
      const mine = world.appointments
        .filter(
          // Until it is over: who comes late is still to be served.
          ({ staff_id, order_id, end_at }) => order_id && staff_id === me?.id && end_at > from,
        )
        .toSorted((a, b) => a.start_at.localeCompare(b.start_at))
        .map((appointment): StaffAppointment => {
          const order = world.orders.find(({ id }) => id === appointment.order_id)
          return {
            id: appointment.id,
            start_at: appointment.start_at,
            service_name: soldProductIn(store, appointment.service_product_id)?.name,
            customer_name: order && calledBy(order),
            status: stateOf(world, appointment),
          }
        })
      res.json({ appointments: mine })
    })

    router.get('/store/:id/appointments/availability', (req, res) => {
      const { staff_id, service_product_id, from, to, replaces_hold_id } = req.query as Record<
        string,
        string
      >
      const service = soldProductIn(backend.storeOf(req.params.id), service_product_id!)
      const span: [number, number] = [Date.parse(from!), Date.parse(to!)]
      res.json({
        slots: freeSlots(
          world,
          staff_id!,
          service,
          span,
          replacedBy(req, req.params.id, replaces_hold_id),
        ),
      } satisfies { slots: AppointmentSlot[] })
    })

    router.post('/store/:id/appointments/hold', (req, res) => {
      const { staff_id, service_product_id, start_at, replaces_hold_id } = req.body as HoldRequest
      const start = Date.parse(start_at)
      const isStaff = attendantsOf(req.params.id).some(({ id }) => id === staff_id)
      const service = soldProductIn(backend.storeOf(req.params.id), service_product_id)
      const replaced = replacedBy(req, req.params.id, replaces_hold_id)
      const [slot] = isStaff ? freeSlots(world, staff_id, service, [start, start], replaced) : []
      if (!slot) return refuse(409, 'Ese horario ya no está disponible')
      for (const former of replaced) former.held_until = 0
      const hold = {
        id: randomUUID(),
        staff_id,
        service_product_id,
        ...slot,
        held_until: Date.now() + HOLD,
        replaces: replaces_hold_id,
      }
      world.appointments.push(hold)
      const held: AppointmentHold = { hold_id: hold.id, ...slot }
      res.json({ ...held, expires_in_seconds: HOLD / 1000 })
    })

    router.post('/store/:id/appointments/confirm', (req, res) => {
      const { hold_ids, order_id } = req.body as { hold_ids: string[]; order_id: string }
      const order = orderIn(world, order_id)
      checkReader(backend, req, order)
      // Its buyer's line was dead meanwhile: nobody is to wait for them.
      if (isCancelled(order.status)) return refuse(409, 'Este pedido ya terminó')
      const holds = keptHolds(world, hold_ids, order.payment_method, order_id)
      checkSold(world, order, holds)
      const booked = holds.filter((hold) => !hold.order_id)
      for (const hold of booked) Object.assign(hold, { order_id, told_at: Date.now() })
      tellAttendants(backend, order, booked, 'booked')
      // A sale by QR has named its hours nowhere else.
      if (holds.length > 0 && order.payment_status !== 'paid') {
        const hours = world.appointments.filter((one) => one.order_id === order_id)
        giveShareTo(world, order, { served_by: servedBy(world, hours) })
      }
      // The order was announced before it had an appointment.
      announce(backend, 'store:order-updated', order)
      res.json({ success: true })
    })
  },
}
