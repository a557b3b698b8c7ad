import { paths } from '@/core/links/paths'
import { awaitsAcceptance } from '@/store/orders/orderStatus'
import { hourWith } from '@/store/orders/schedule'
import type { BackendCore, Family } from '../server/backend.ts'
import { storeMomentOf } from '../server/storeDays.ts'
import { storeIn } from '../server/stores.ts'
import { deliver, noteSettled, UNTIL_READ } from '../shell/inbox.ts'
import { replacementOf } from '../store/corrections.ts'
import { remindDesk } from '../store/remindDesk.ts'
import { tellEmptyWallets } from '../store/tellEmptyWallets.ts'
import { tellOwners } from '../store/tellOwners.ts'
import { tellUnaccepted } from '../store/tellUnaccepted.ts'
import { bookedBy, reminderOf } from './bookings.ts'
import { waitingFor } from './tellAttendants.ts'

const MINUTE = 60_000
const HOUR = 60 * MINUTE

/**
 * Reminds customers of their appointments, at the times set in the staff's calendar. A reminder
 * that was due before the booking is left out.
 */
export function remindCustomers(backend: BackendCore, now = Date.now()): void {
  const { appointments, calendars, orders } = backend.world
  for (const appointment of appointments) {
    const start = Date.parse(appointment.start_at)
    const waiting = reminderOf(appointment)
    if (Date.parse(appointment.end_at) < now) {
      // After the appointment, unread messages about it end: they would look like the next one.
      for (const told of [waiting, waitingFor(appointment)]) noteSettled(backend, told)
    }
    const calendar = calendars.find(({ staff_id }) => staff_id === appointment.staff_id)
    if (start <= now || !calendar || calendar.reminder_enabled === false) continue
    const isDue = (calendar.reminder_hours_before ?? []).some((hours) => {
      const due = start - hours * HOUR
      return due <= now && due > (appointment.told_at ?? 0)
    })
    const order = isDue && orders.find(({ id }) => id === appointment.order_id)
    const booked = order && bookedBy(backend.world, order).find(({ id }) => id === appointment.id)
    if (!booked || !order.customer_id) continue
    // If a correction has an appointment of its own, that one counts, even before the old invoice
    // is voided.
    const next = replacementOf(backend.world, order)
    if (next && bookedBy(backend.world, next).length > 0) continue
    appointment.told_at = now
    const { service_name = 'Servicio', staff_name } = booked
    const time = storeMomentOf(booked.start_at)
    const hour = `${service_name}: ${hourWith(time, staff_name)}`
    const store = storeIn(backend.world, order.store_id)
    const isUnanswered = awaitsAcceptance(order)
    if (isUnanswered) {
      tellOwners(backend, store, {
        title: `Cita sin aceptar en ${store.name}: ${time}`,
        content: `Pedido #${order.invoice_number}, ${hour}. Acéptalo o cancélalo: su cliente cuenta con él.`,
        message_type: 'pedido nuevo',
        metadata: {
          url: paths.dashboard(store.slug, 'orders'),
          invoice_number: order.invoice_number,
        },
        // Replaces the earlier message about this order: one is enough to accept it.
        replaces: order.id,
        sayFor: UNTIL_READ,
      })
    }
    deliver(backend, order.customer_id, {
      title: `Recuerda tu cita en ${order.invoice.store_name}: ${time}`,
      content: [
        hour,
        // The store may be closed on that day.
        isUnanswered && 'La tienda aún no ha aceptado tu pedido: pregúntale antes de ir.',
        calendar.reminder_message,
      ],
      category: 'commerce',
      message_type: 'cita',
      metadata: {
        store_slug: store.slug,
        invoice_number: order.invoice_number,
      },
      // Replaces the earlier reminder.
      replaces: waiting,
    })
  }
}

export const reminders: Family = {
  routes(_, backend) {
    setInterval(() => {
      remindCustomers(backend)
      remindDesk(backend)
      tellUnaccepted(backend)
      tellEmptyWallets(backend)
    }, MINUTE).unref()
  },
}
