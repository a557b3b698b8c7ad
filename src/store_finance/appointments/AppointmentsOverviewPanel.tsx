/*
 * Draws two read-only cards side by side: the calendars set up for the store's staff, and its
 * appointments. Each card gets its own query, so one can fail or still be loading while the other
 * shows its rows. A third query, for the staff, only supplies names; the cards don't wait for it,
 * and a row does without the name until it arrives. Both lists go through one generic card, which
 * deals with loading, failure and emptiness, while the caller says how a row looks.
 */
import { useQuery } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { clockNote } from '@/core/dates/venezuela'
import { sameId, type WireId } from '@/core/wire'
import { formatSchedule } from '@/store/orders/schedule'
import type { Appointment } from '@/store/people/appointmentRecords'
import { stateText } from '@/store/stateText'
import { storeQueries } from '@/store/storeQueries'
import { Loaded, type Read } from '@/ui/lists/Loaded'
import { QuietLine, TitledCard } from '@/ui/TitledCard'
import { appointmentQueries } from './queries'

/**
 * Row is inferred from the read, so the children function gets typed rows without a cast. An empty
 * list shows the empty text in place of the list, which is different from a failed read, shown by
 * Loaded.
 */
function ListCard<Row extends { id?: WireId }>({
  title,
  read,
  loading,
  failure,
  empty,
  children,
}: Record<'title' | 'loading' | 'failure' | 'empty', string> & {
  read: Read<Row[]>
  children: (row: Row) => ReactNode
}) {
  return (
    <TitledCard title={title}>
      <Loaded read={read} failure={failure} skeleton={<QuietLine>{loading}</QuietLine>}>
        {(rows) =>
          rows.length === 0 ? (
            <QuietLine>{empty}</QuietLine>
          ) : (
            // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- the keyboard scrolls it
            <ul tabIndex={0} className="-my-2 max-h-72 divide-y divide-line overflow-y-auto">
              {rows.map((row) => (
                <li key={row.id} className="grid py-2 text-note text-soft">
                  {children(row)}
                </li>
              ))}
            </ul>
          )
        }
      </Loaded>
    </TitledCard>
  )
}

const Lead = ({ children }: { children: ReactNode }) => (
  <span className="text-body font-semibold text-ink">{children}</span>
)

/**
 * Appointments are shown in the order in which the query returns them; nothing is sorted or
 * filtered here.
 */
export function AppointmentsOverviewPanel({ storeId }: { storeId: WireId }) {
  const calendars = useQuery(appointmentQueries.calendars(storeId))
  const appointments = useQuery(appointmentQueries.list(storeId))
  const { data: staff } = useQuery(storeQueries.staff(storeId))
  // A calendar refers to the staff record's own id. While the staff are unread this gives
  // undefined, and the row then shows the role alone, without a trailing dot.
  const nameOf = (staffId: WireId) => staff?.find(({ id }) => sameId(id, staffId))?.display_name
  // An appointment refers to the member's user_id, not to the id of the staff record, so the two
  // lookups can't be exchanged. Without a match the row says N/D.
  const attendant = (userId: Appointment['staff_user_id']) =>
    staff?.find(({ user_id }) => sameId(user_id, userId))?.display_name
  // Reminders count as switched on unless the value is exactly false, so a calendar without that
  // value reads "activados", just as the editor ticks its box.
  return (
    <div className="grid grid-cols-1 gap-4 @2xl:grid-cols-2">
      <ListCard
        title="Calendarios por staff"
        read={calendars}
        loading="Cargando calendarios..."
        failure="No pudimos leer los calendarios"
        empty="Aún no hay calendarios configurados para tu staff. Podrás configurarlos aquí más adelante."
      >
        {(calendar) => (
          <>
            <Lead>
              Staff:{' '}
              {[calendar.role || 'staff', nameOf(calendar.staff_id)].filter(Boolean).join(' · ')}
            </Lead>
            <span>
              Recordatorios: {calendar.reminder_enabled === false ? 'desactivados' : 'activados'}
            </span>
            <span>
              Máx. días: {calendar.max_days_ahead} • Slot: {calendar.default_slot_minutes} min •
              Citas/día: {calendar.max_appointments_per_day}
            </span>
          </>
        )}
      </ListCard>
      <ListCard
        title="Próximas citas"
        read={appointments}
        loading="Cargando citas..."
        failure="No pudimos leer las citas"
        empty="Aún no hay citas registradas para esta tienda."
      >
        {({ service_name, status, customer_name, staff_user_id, start_at }) => (
          <>
            <Lead>
              {service_name || 'Servicio'} • {stateText(status)}
            </Lead>
            <span>Cliente: {customer_name || 'N/D'}</span>
            <span>Atiende: {attendant(staff_user_id) || 'N/D'}</span>
            <span>
              Inicio: {formatSchedule(start_at)}
              {clockNote()}
            </span>
          </>
        )}
      </ListCard>
    </div>
  )
}
