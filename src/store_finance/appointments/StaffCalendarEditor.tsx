import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { apiPath, http } from '@/core/net/http'
import { sameId, type WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/useCheckedWrite'
import { useForm } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import type { AppointmentCalendar } from '@/store/people/appointmentRecords'
import type { StoreStaffMember } from '@/store/records'
import { storeQueries } from '@/store/storeQueries'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { SelectField } from '@/ui/fields/SelectField'
import { Loaded } from '@/ui/lists/Loaded'
import { QuietLine, TitledCard } from '@/ui/TitledCard'
import { BlockedDays, GeneralSettings, WeeklyHours } from './calendarFields'
import { calendarOf, calendarValuesOf, isSameCalendar } from './calendarValues'
import { appointmentQueries } from './queries'

const nameOf = ({ display_name, username, user_id }: StoreStaffMember) =>
  display_name || username || user_id

const optionOf = (member: StoreStaffMember) => ({
  value: String(member.id),
  label: `${nameOf(member)}${member.accepts_appointments ? ' (acepta citas)' : ''}`,
})

export function StaffCalendarEditor({ storeId }: { storeId: WireId }) {
  const staff = useQuery(storeQueries.staff(storeId))
  return (
    <TitledCard
      title="Editor de calendario por staff"
      note="Selecciona un miembro del staff que acepta citas y configura su disponibilidad."
    >
      <Loaded
        read={staff}
        failure="No pudimos leer el staff"
        skeleton={<QuietLine>Cargando staff…</QuietLine>}
      >
        {(members) => <Editor storeId={storeId} staff={members.filter((one) => one.is_active)} />}
      </Loaded>
    </TitledCard>
  )
}

function Editor({ storeId, staff }: { storeId: WireId; staff: StoreStaffMember[] }) {
  const calendarsQuery = appointmentQueries.calendars(storeId)
  const calendars = useQuery(calendarsQuery)
  const { data: appointments = [] } = useQuery(appointmentQueries.list(storeId))
  const [chosenId, setChosenId] = useState(
    () => (staff.find((one) => one.accepts_appointments) ?? staff[0])?.id,
  )
  const member = staff.find(({ id }) => sameId(id, chosenId))
  const booked = appointments.filter(
    ({ staff_user_id, status }) => sameId(staff_user_id, member?.user_id) && status !== 'cancelled',
  )
  const save = useWrite({
    send: (calendar: AppointmentCalendar) =>
      orFoundInPlace(
        http.post<AppointmentCalendar>(
          apiPath`/api/store/${storeId}/appointments/calendars`,
          calendar,
        ),
        async () => (await readNow(calendarsQuery)).find((one) => isSameCalendar(one, calendar)),
      ),
    refreshes: [calendarsQuery.queryKey],
    success: 'Calendario guardado',
    failure: 'No se pudo guardar el calendario',
  })
  const form = useForm({
    initial: calendarValuesOf(calendars.data?.find(({ staff_id }) => sameId(staff_id, chosenId))),
    isReady: member !== undefined && calendars.data !== undefined,
    send: (values) => save.run(calendarOf(member!.id, values)),
  })
  return (
    <Form form={form} label="Calendario" className="grid grid-cols-1 gap-5">
      <SelectField
        label="Staff"
        isLabelHidden
        placeholder="Seleccionar staff…"
        className="@2xl:max-w-sm"
        options={staff.map(optionOf)}
        value={String(member?.id ?? '')}
        disabled={form.isSending}
        onChange={(id) => form.leave(() => setChosenId(id))}
      />
      {member && !member.accepts_appointments && (
        <Notice tone="warning">
          Nadie puede reservar con {nameOf(member)} todavía: marca «Acepta citas» en Configuración,
          «Staff».
        </Notice>
      )}
      {member ? (
        <Loaded read={calendars} failure="No pudimos leer este calendario">
          {() => (
            <div className="grid grid-cols-1 items-start gap-x-8 gap-y-5 @3xl:grid-cols-[2fr_3fr]">
              <GeneralSettings form={form} />
              <div className="grid min-w-0 grid-cols-1 gap-5">
                <WeeklyHours form={form} booked={booked} />
                <BlockedDays form={form} booked={booked} />
              </div>
            </div>
          )}
        </Loaded>
      ) : (
        <QuietLine>
          No hay staff seleccionado. Asegúrate de asignar roles de tienda y marcar "Acepta citas" en
          la sección de roles.
        </QuietLine>
      )}
      <Button {...form.submitButton} className="@md:justify-self-end">
        {form.isSending ? 'Guardando…' : 'Guardar calendario'}
      </Button>
    </Form>
  )
}
