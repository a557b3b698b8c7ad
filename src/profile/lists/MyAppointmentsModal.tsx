/*
 * Lists all of a user's appointments, marking whether the user attends as staff or comes as the
 * customer. The query result is passed in whole, so the list can show loading, failure and
 * emptiness by itself. The appointments are passed on as received, without the preview's step that
 * puts cancelled ones last.
 */
import { CalendarCheck } from 'lucide-react'
import { paths } from '@/core/links/paths'
import type { DialogControl } from '@/core/screens/dialogPile'
import { sameId } from '@/core/wire'
import { Badge } from '@/ui/Badge'
import { ListRow } from '@/ui/lists/List'
import { LoadedList, type Read } from '@/ui/lists/Loaded'
import { Sentence } from '../page/ProfileSection'
import type { MyAppointment } from '../records'
import { Lines } from './Lines'
import { ProfileSheetModal, TabLink } from './ProfileSheetModal'
import { appointmentLines, appointmentTitle } from './rowTexts'

export function MyAppointmentsModal({
  appointments,
  userId,
  ...control
}: DialogControl & { appointments: Read<MyAppointment[]>; userId: string }) {
  // Staff who booked for themselves count as customers. For user 7, an appointment with staff 7
  // and customer 9 is marked "Staff", while one with staff 7 and customer 7 is marked "Cliente".
  const attends = ({ staff_user_id, customer_id }: MyAppointment) =>
    sameId(staff_user_id, userId) && !sameId(customer_id, userId)
  // The count is undefined until the appointments have been read, so the title doesn't claim 0 too
  // early. The link to the store appears only on rows that have a slug.
  return (
    <ProfileSheetModal
      {...control}
      icon={<CalendarCheck />}
      title="Mis servicios"
      count={appointments.data?.length}
    >
      <LoadedList
        label="Servicios"
        read={appointments}
        skeleton={<Sentence>Cargando servicios...</Sentence>}
        failure="No se pudieron cargar tus servicios."
        empty="Aún no tienes servicios agendados próximamente."
      >
        {(one) => (
          <ListRow
            key={one.id}
            title={appointmentTitle(one)}
            note={<Lines of={appointmentLines(one)} />}
            end={
              <span className="grid justify-items-end gap-2">
                {attends(one) ? <Badge tone="accent">Staff</Badge> : <Badge>Cliente</Badge>}
                {one.store_slug && <TabLink href={paths.store(one.store_slug)}>Ver tienda</TabLink>}
              </span>
            }
          />
        )}
      </LoadedList>
    </ProfileSheetModal>
  )
}
