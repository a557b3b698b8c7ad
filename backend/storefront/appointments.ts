import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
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
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { employmentOf, membersOf, soldProductIn } from '../server/stores.ts'
import type { StoredStore } from '../server/world.ts'
import { announce } from '../store/announce.ts'
import { calledBy, checkReader, orderIn } from '../store/sales.ts'
import { giveShareTo } from '../store/storeMoney.ts'
import {
  appointmentsOf,
  appointmentsState,
  hoursOf,
  checkSold,
  freeSlots,
  keptHolds,
  servedBy,
  stateOf,
  type StoredAppointment,
} from './bookings.ts'
import { tellAttendants } from './tellAttendants.ts'

const HOLD = 15 * 60_000

/** Appointments: the free times of a store's staff, and those that are held or sold. */
export const appointments: Family = {
  state: appointmentsState,
  routes(router, backend) {
    const { world } = backend
    const attendantsOf = (storeId: string) =>
      membersOf(world, storeId).filter((one) => one.is_active && one.accepts_appointments)

    /** An appointment as the store's staff see it. */
    const toListed = (store: StoredStore, appointment: StoredAppointment) => {
      const { id, start_at, service_product_id, order_id } = appointment
      const order = world.orders.find((placed) => placed.id === order_id)
      return {
        id,
        start_at,
        service_name: soldProductIn(store, service_product_id)?.name,
        customer_name: order && calledBy(order),
        status: stateOf(world, appointment),
      } satisfies StaffAppointment
    }

    /**
     * The unsold holds that an id stands for: the hold itself, or the one that replaced it. After a
     * lost answer, the customer still names the first.
     */
    const unsoldHolds = (holdId: string | undefined) =>
      world.appointments.filter(
        ({ id, replaces, order_id }) => holdId && [id, replaces].includes(holdId) && !order_id,
      )

    /**
     * The appointments that the new one will replace. At the till they may be sold already, and are
     * free once their invoice is voided.
     */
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
        .map((one): Appointment => ({
          ...toListed(store, one),
          staff_user_id: members.find(({ id }) => id === one.staff_id)?.user_id,
        }))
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
      // Also for staff who take no more appointments: those already sold still count.
      const me = employmentOf(world, user, req.params.id)
      const store = backend.storeOf(req.params.id)
      const mine = world.appointments
        .filter(
          // Listed until it is over, as the customer may come late.
          ({ staff_id, order_id, end_at }) => order_id && staff_id === me?.id && end_at > from,
        )
        .toSorted((a, b) => a.start_at.localeCompare(b.start_at))
        .map((one) => toListed(store, one))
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
      // The order may have been cancelled while its buyer's connection was lost.
      if (isCancelled(order.status)) return refuse(409, 'Este pedido ya terminó')
      const holds = keptHolds(world, hold_ids, order.payment_method, order_id)
      checkSold(world, order, holds)
      const booked = holds.filter((hold) => !hold.order_id)
      for (const hold of booked) Object.assign(hold, { order_id, told_at: Date.now() })
      tellAttendants(backend, order, booked, 'booked')
      // A sale by QR gets its appointments only here, and with them the people who earn from it.
      if (holds.length > 0 && order.payment_status !== 'paid') {
        giveShareTo(world, order, { served_by: servedBy(world, hoursOf(world, order)) })
      }
      // The desk was told of the order before it had an appointment.
      announce(backend, 'store:order-updated', order)
      res.json({ success: true })
    })
  },
}
