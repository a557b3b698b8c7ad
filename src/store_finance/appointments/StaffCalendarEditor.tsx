/*
 * Lets somebody choose an active member of the staff, then edit and save that member's calendar.
 * The staff are read first, the address decides who is chosen, and a form that begins anew for
 * each member holds the typing. The form remembers the calendar from which the typing began. A
 * save lays the differences from it over the calendar read at that moment, so that changes made
 * elsewhere in the meantime aren't undone. Unsaved typing is kept apart for each member and laid
 * over the calendar when the form begins again.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { like } from '@/core/kept'
import { useListAddress } from '@/core/links/useListAddress'
import { apiPath, http } from '@/core/net/http'
import { sameId, type WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { readNow } from '@/core/writes/storedNow'
import { UnsavedNote } from '@/core/writes/UnsavedNote'
import { useForm } from '@/core/writes/useForm'
import { AN_HOUR_MS, useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import { useWrite } from '@/core/writes/useWrite'
import type { AppointmentCalendar } from '@/store/people/appointmentRecords'
import { toldApart } from '@/store/people/toldApart'
import type { StoreStaffMember } from '@/store/records'
import { storeQueries } from '@/store/storeQueries'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { SelectField } from '@/ui/fields/SelectField'
import { Loaded, type Read } from '@/ui/lists/Loaded'
import { mayLeave } from '@/ui/overlays/unsavedWork'
import { QuietLine, TitledCard } from '@/ui/TitledCard'
import { BlockedDays, GeneralSettings, WeeklyHours } from './calendarFields'
import {
  calendarOf,
  type CalendarValues,
  calendarValuesOf,
  isSameCalendar,
  withChanges,
} from './calendarValues'
import { appointmentQueries } from './queries'

/**
 * An empty display name counts as missing too, so the username and then the user_id take its
 * place.
 */
const nameOf = ({ display_name, username, user_id }: StoreStaffMember) =>
  display_name || username || user_id

/**
 * Both halves are needed to tell what was changed: a typed value counts as an edit where it
 * differs from the one in seen. With typed alone, untouched fields would overwrite newer ones.
 */
interface TypedCalendar {
  typed: CalendarValues
  /** The calendar as it was when the typing began. */
  seen: AppointmentCalendar | undefined
}

/** The typed changes, laid over the calendar as it is now. */
const typedOver = (today: AppointmentCalendar | undefined, { typed, seen }: TypedCalendar) =>
  withChanges(calendarValuesOf(today), typed, calendarValuesOf(seen))

interface CalendarChange extends TypedCalendar {
  staffId: WireId
}

/**
 * Gives undefined both while the calendars are unread and when the member has none yet. In either
 * case calendarValuesOf turns that into the usual values.
 */
const calendarIn = (all: AppointmentCalendar[] = [], staffId?: WireId) =>
  all.find(({ staff_id }) => sameId(staff_id, staffId))

/**
 * Editor is drawn from the staff that were read, because it picks its first member once, when it
 * mounts. Inactive members are removed here, so an address that names one falls back to another
 * member.
 */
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

/** "Seleccionar staff…" in the address. An empty address chooses the first who takes appointments. */
const NOBODY = 'none'

/**
 * Holds the choice of member and the save. The save lives here and not in CalendarForm, since that
 * form is thrown away whenever its key changes, and the select must also be closed while a save
 * runs.
 */
function Editor({ storeId, staff }: { storeId: WireId; staff: StoreStaffMember[] }) {
  const queryClient = useQueryClient()
  const calendarsQuery = appointmentQueries.calendars(storeId)
  const calendars = useQuery(calendarsQuery)
  const chosen = useListAddress('calendar', { filters: { staff: '' } }).filter('staff')
  // Chosen once, so that a colleague who begins to take appointments doesn't replace the open calendar.
  const [first] = useState(() => staff.find((one) => one.accepts_appointments) ?? staff[0])
  const memberWith = (wanted?: WireId) => staff.find(({ id }) => sameId(id, wanted))
  // The address wins if it names somebody in the list, then the member picked on mounting, then
  // whoever is first now. The picked member is looked up again by id, so that the newest record is
  // used, and one who has left the list is passed over. With no staff at all this is undefined.
  const member =
    chosen.value === NOBODY
      ? undefined
      : (memberWith(chosen.value) ?? memberWith(first?.id) ?? staff[0])
  const called = toldApart(staff, nameOf)
  const save = useWrite({
    send: async ({ staffId, ...change }: CalendarChange) => {
      // The merge is made over this reading and not over the calendar on the screen. If the member
      // has no calendar yet, today is undefined and the changes are laid over the usual values.
      const today = calendarIn(await storedNow(calendarsQuery), staffId)
      const calendar = calendarOf(staffId, typedOver(today, change))
      // The lookup compares whole calendars, not just the staff member, so an older calendar of
      // the same member doesn't pass for the one just sent.
      await orFoundInPlace<unknown>(
        http.post(apiPath`/api/store/${storeId}/appointments/calendars`, calendar),
        async () => (await readNow(calendarsQuery)).find((one) => isSameCalendar(one, calendar)),
      )
      // The values sent win, but what calendarOf doesn't build, such as the id and the role that
      // the overview list shows, stays from the stored calendar.
      return { ...today, ...calendar }
    },
    refreshes: [calendarsQuery.queryKey],
    success: 'Calendario guardado',
    failure: 'No se pudo guardar el calendario',
    // Shown at once, so that a day opened again before the next read isn't still closed.
    onSuccess: (saved) =>
      queryClient.setQueryData(calendarsQuery.queryKey, (held = []) => [
        ...held.filter(({ staff_id }) => !sameId(staff_id, saved.staff_id)),
        saved,
      ]),
  })
  // Going back to the placeholder gives an empty id, which is written to the address as NOBODY. An
  // empty value there would choose the first member again.
  return (
    <div className="grid grid-cols-1 gap-5">
      <SelectField
        label="Staff"
        isLabelHidden
        placeholder="Seleccionar staff…"
        className="@2xl:max-w-sm"
        options={staff.map((one) => ({
          value: String(one.id),
          label: `${called(one)}${one.accepts_appointments ? ' (acepta citas)' : ''}`,
        }))}
        value={String(member?.id ?? '')}
        disabled={save.isRunning}
        onChange={(id) => mayLeave() && chosen.onChange(id || NOBODY)}
      />
      {member && !member.accepts_appointments && (
        <Notice tone="warning">
          Nadie puede reservar con {nameOf(member)} todavía: marca «Acepta citas» en Configuración,
          «Staff».
        </Notice>
      )}
      {/* The key begins the form anew once the calendars are read, with the changes kept from before. */}
      <CalendarForm
        key={`${member?.id} ${calendars.data !== undefined}`}
        {...{ storeId, member, calendars, save }}
      />
    </div>
  )
}

/**
 * Edits one member's calendar. Three versions meet here: stored is the latest one read, seen is
 * the one under the fields, and the form's values are what was typed over seen.
 */
function CalendarForm({
  storeId,
  member,
  calendars,
  save,
}: {
  storeId: WireId
  member: StoreStaffMember | undefined
  calendars: Read<AppointmentCalendar[]>
  save: { run: (change: CalendarChange) => Promise<boolean>; isRunning: boolean }
}) {
  const { data: appointments = [] } = useQuery(appointmentQueries.list(storeId))
  // Appointments carry the member's user_id, while calendars carry the staff id. Cancelled ones
  // are left out, as they need no warning when hours or days close.
  const booked = appointments.filter(
    ({ staff_user_id, status }) => sameId(staff_user_id, member?.user_id) && status !== 'cancelled',
  )
  const stored = calendarIn(calendars.data, member?.id)
  // The calendar over which the fields are typed. The save merges what others have changed since.
  const [seen, setSeen] = useState(stored)
  // The member's id is part of the name, so that one member's unsaved typing doesn't turn up in
  // another's form. There is no name until the calendars are read, as there is nothing yet to
  // compare the typing with.
  const workName = member && calendars.data ? `staff-calendar:${member.id}` : null
  const before = useWorkFromBefore(
    workName,
    like<TypedCalendar>({ typed: calendarValuesOf(seen), seen: undefined }),
    AN_HOUR_MS,
  )
  const form = useForm({
    initial: calendarValuesOf(seen),
    // Merged day by day, so that a colleague's new day doesn't replace the typed ones.
    typed: before && typedOver(seen, before),
    isReady: member !== undefined && calendars.data !== undefined,
    // This sends seen, not stored. Say seen has 90 days ahead and a colleague has since saved 30:
    // compared with stored, the untouched 90 would look like an edit and overwrite the 30.
    send: (typed) => save.run({ staffId: member!.id, typed, seen }),
  })
  useKeptWork<TypedCalendar>(workName, form.isChanged ? { typed: form.values, seen } : null)
  // While nothing is typed, the fields follow the newest calendar. Once something is, seen stays
  // put, as the typing is measured against it. Setting state while rendering ends after one more
  // pass, because seen then equals stored.
  if (seen !== stored && !form.isChanged) setSeen(stored)
  return (
    <Form
      form={form}
      label="Calendario"
      isClosed={save.isRunning}
      className="grid grid-cols-1 gap-5"
    >
      {form.isRestored && <UnsavedNote />}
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
