import { paths } from '@/core/links/paths'
import { sameId } from '@/core/wire'
import { isCancelled } from '@/store/orders/orderStatus'
import type { Backend } from '../server/backend.ts'
import { storeMomentOf } from '../server/storeDays.ts'
import { atTheDeskOf, soldProductIn, storeIn } from '../server/stores.ts'
import type { StoredUser } from '../server/world.ts'
import { deliver, noteSettled } from '../shell/inbox.ts'
import { isAtTheTill, type StoredOrder } from '../store/storedOrder.ts'
import { correctedIn, correctionOf } from '../transport/corrections.ts'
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
  /** Who does it, and need not read of it. */
  by?: StoredUser,
): void {
  const { world } = backend
  // An invoice that is corrected keeps its hour: who read that it is gone would stay away.
  const others = [correctedIn(world, order), correctionOf(world, order)]
    .filter((one) => one && !isCancelled(one.status))
    .map((one) => one!.id)
  const isKept = ({ staff_id, service_product_id, start_at }: StoredAppointment) =>
    world.appointments.some(
      (one) =>
        others.includes(String(one.order_id)) &&
        one.staff_id === staff_id &&
        one.start_at === start_at &&
        sameId(one.service_product_id, service_product_id),
    )
  const store = storeIn(world, order.store_id)
  const { name, phone } = order.invoice.customer ?? {}
  // Who sold it knows it, and the desk reads of an order from home with all its hours.
  const desk = isAtTheTill(order.payment_method) ? [] : atTheDeskOf(world, store.id)
  const informed = news === 'booked' ? [order.seller_id, ...desk] : [by?.id]
  for (const hour of hours) {
    const { staff_id, service_product_id, start_at, end_at } = hour
    if (isKept(hour)) continue
    // A correction keeps the hour under another id.
    const waiting = `${staff_id} ${start_at}`
    // Unread beside the news that it is gone, it looks like one that was booked since.
    if (news === 'cancelled') noteSettled(world, waiting)
    const attendant = world.staff.find(({ id, is_active }) => is_active && id === staff_id)?.user_id
    if (!attendant || informed.includes(attendant) || Date.parse(end_at) < Date.now()) continue
    const client = [name, phone].filter(Boolean).join(' · ')
    deliver(backend, attendant, {
      title:
        news === 'booked'
          ? `Tienes una cita en ${store.name}`
          : `Ya no tienes la cita del ${storeMomentOf(start_at)} en ${store.name}`,
      content: [
        `${soldProductIn(store, service_product_id)?.name ?? 'Servicio'}: ${storeMomentOf(start_at)}`,
        client && `Cliente: ${client}`,
      ]
        .filter(Boolean)
        .join('\n'),
      category: 'commerce',
      message_type: news === 'booked' ? 'cita' : 'cita_cancelada',
      waiting: news === 'booked' ? waiting : undefined,
      metadata: {
        url: paths.invoice(store.slug, order.invoice_number),
        scheduled_at: start_at,
      },
    })
  }
}
