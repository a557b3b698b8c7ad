/*
 * Previews two of the user's appointments and opens the whole list in a dialog. One query result
 * serves the summary, the refetch on news and the dialog, so the three show the same data and the
 * same loading or failed state.
 */
import { useQuery } from '@tanstack/react-query'
import { CalendarCheck, Megaphone } from 'lucide-react'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { useRefetchOnNews } from '@/core/net/useRefetchOnNews'
import { lazyPart } from '@/core/screens/lazyPart'
import { buttonClass } from '@/ui/Button'
import { ListRow } from '@/ui/lists/List'
import { profileQueries } from '../queries'
import type { MyAppointment } from '../records'
import { Lines } from './Lines'
import { appointmentLines, appointmentTitle } from './rowTexts'
import { Summary } from './Summary'

const MyAppointmentsModal = lazyPart(() =>
  import('./MyAppointmentsModal').then((m) => m.MyAppointmentsModal),
)

export function MyAppointments({
  userId,
  offersPlanner,
}: {
  userId: string
  /**
   * Decided by the caller; it only adds the planner link and doesn't affect the list.
   */
  offersPlanner: boolean
}) {
  const appointments = useQuery(profileQueries.appointments(userId))
  useRefetchOnNews(appointments)
  // Cancelled appointments come last.
  const isCancelled = ({ status }: MyAppointment) => Number(status === 'cancelled')
  // `Number` turns the test into 0 or 1, so the subtraction moves cancelled ones back. The sort is
  // stable: A (cancelled), B, C becomes B, C, A, with B and C in the order received. `toSorted`
  // makes a copy, because the query's cached array must not be changed. Without this order, a
  // cancelled appointment could take one of the two preview places.
  const coming = (appointments.data ?? []).toSorted((a, b) => isCancelled(a) - isCancelled(b))
  return (
    <Summary
      icon={<CalendarCheck />}
      title="Mis servicios"
      read={appointments}
      count={appointments.data?.length ?? 0}
      failure="Error al cargar servicios"
      empty="Aún no tienes servicios agendados próximamente."
      action={
        offersPlanner && (
          <Link to={paths.planner} className={buttonClass({ look: 'quiet' })}>
            <Megaphone />
            Marketing Planner
          </Link>
        )
      }
      all={(control) => <MyAppointmentsModal {...control} {...{ appointments, userId }} />}
    >
      {coming.slice(0, 2).map((one) => (
        <ListRow
          key={one.id}
          title={appointmentTitle(one)}
          note={<Lines of={appointmentLines(one)} />}
        />
      ))}
    </Summary>
  )
}
