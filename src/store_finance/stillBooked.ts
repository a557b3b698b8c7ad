/*
 * Builds one line of text from the appointments that aren't cancelled and whose service has the
 * name of one of the given products. The list is read at the time of the call.
 */
import { momentInVenezuela } from '@/core/dates/venezuela'
import { storedNow } from '@/core/writes/storedNow'
import type { Product, Store } from '@/store/records'
import { appointmentQueries } from './appointments/queries'

/** Names the appointments for services that are about to be deleted: deleting doesn't cancel them. */
export async function stillBooked(store: Store, services: readonly Product[]): Promise<string> {
  if (store.store_type !== 'estetica') return ''
  // A failed read counts as an empty list, so an empty result can also mean that nothing could be
  // read.
  const appointments = await storedNow(appointmentQueries.list(store.id)).catch(() => [])
  return appointments
    .filter(
      ({ service_name, status }) =>
        status !== 'cancelled' && services.some(({ name }) => name === service_name),
    )
    .map(({ service_name, start_at, customer_name }) =>
      [`${service_name}:`, momentInVenezuela(start_at), customer_name].filter(Boolean).join(' '),
    )
    .join('; ')
}
