/*
 * Gives a component the list of open appointments for the given services as one text, matched by
 * service name. It rests on a query, so the text changes when the appointments arrive.
 */
import { useQuery } from '@tanstack/react-query'
import { momentInVenezuela } from '@/core/dates/venezuela'
import type { Product, Store } from '@/store/records'
import { appointmentQueries } from './appointments/queries'

/** Who still comes for these services, which are about to be deleted: that calls nobody off. */
export function useStillBooked(store: Store, services: readonly Product[]): string {
  // Empty until loaded, so the text is empty then too. Nothing is fetched while no service is
  // chosen.
  const { data: appointments = [] } = useQuery({
    ...appointmentQueries.list(store.id),
    enabled: store.store_type === 'estetica' && services.length > 0,
  })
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
