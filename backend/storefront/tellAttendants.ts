import { paths } from '@/core/links/paths'
import type { Backend } from '../server/backend.ts'
import { storeMomentOf } from '../server/storeDays.ts'
import { atTheDeskOf, soldProductIn, storeIn } from '../server/stores.ts'
import { deliver } from '../shell/inbox.ts'
import { isAtTheTill, type StoredOrder } from '../store/storedOrder.ts'
import type { StoredAppointment } from './appointments.ts'

/**
 * Whoever is to serve somebody, perhaps at their home, sees neither the desk nor the till before
 * they set out: what is booked with them, or no longer is, reaches their inbox.
 */
export function tellAttendants(
  backend: Pick<Backend, 'world' | 'emit'>,
  order: StoredOrder,
  hours: readonly StoredAppointment[],
  news: 'booked' | 'cancelled',
): void {
  const { world } = backend
  const store = storeIn(world, order.store_id)
  const { name, phone } = order.invoice.customer ?? {}
  // Who sold it knows it, and the desk reads of an order from home with all its hours.
  const desk = isAtTheTill(order.payment_method) ? [] : atTheDeskOf(world, store.id)
  const informed = news === 'booked' ? [order.seller_id, ...desk] : []
  for (const { staff_id, service_product_id, start_at, end_at } of hours) {
    const attendant = world.staff.find(({ id, is_active }) => is_active && id === staff_id)?.user_id
    if (!attendant || informed.includes(attendant) || Date.parse(end_at) < Date.now()) continue
    const client = [name, phone].filter(Boolean).join(' · ')
    deliver(backend, attendant, {
      title:
        news === 'booked'
          ? `Tienes una cita en ${store.name}`
          : `Ya no tienes esta cita en ${store.name}`,
      content: [
        `${soldProductIn(store, service_product_id)?.name ?? 'Servicio'}: ${storeMomentOf(start_at)}`,
        client && `Cliente: ${client}`,
      ]
        .filter(Boolean)
        .join('\n'),
      category: 'commerce',
      message_type: 'cita',
      metadata: { url: paths.invoice(store.slug, order.invoice_number) },
    })
  }
}
