/*
 * Lists up to five appointments that aren't cancelled, read with the till's own query for this
 * store. The query result passes through partOf, which narrows it to the rows to show, and
 * LoadedList gets the texts for loading, failure and an empty list.
 */
import { useQuery } from '@tanstack/react-query'
import { formatDateTime } from '@/core/format'
import type { WireId } from '@/core/wire'
import { stateText } from '@/store/stateText'
import { Badge } from '@/ui/Badge'
import { ListRow } from '@/ui/lists/List'
import { LoadedList, partOf } from '@/ui/lists/Loaded'
import { tillQueries } from '../queries'

/** The next appointments of the person who uses the till. Cancelled ones don't count. */
export function MyAppointments({ storeId }: { storeId: WireId }) {
  // Rows keep the order in which the query gives them. Cancelled ones must go before the cut to
  // five: with two of them among the first five of eight rows, cutting first would show three
  // instead of five.
  const appointments = useQuery(tillQueries.myAppointments(storeId))
  return (
    <section className="grid gap-2 py-2">
      <h3 className="font-semibold">Mis citas</h3>
      <LoadedList
        label="Mis citas"
        read={partOf(appointments, (all) =>
          all.filter(({ status }) => status !== 'cancelled').slice(0, 5),
        )}
        skeleton={<p className="text-note text-soft">Cargando…</p>}
        failure="No se pudieron cargar tus citas."
        empty={<p className="text-note text-soft">No tienes citas registradas en esta tienda.</p>}
      >
        {({ id, service_name, start_at, customer_name, status }) => (
          <ListRow
            key={id}
            title={service_name || 'Servicio'}
            note={`${formatDateTime(start_at)} · ${customer_name || 'Cliente sin nombre'}`}
            action={<Badge>{stateText(status, 'confirmed')}</Badge>}
          />
        )}
      </LoadedList>
    </section>
  )
}
