/*
 * Draws the three groups of fields in the calendar editor, all over one form that the caller owns.
 * What is typed stays as text here; calendarOf turns it into numbers and drops incomplete days
 * when the calendar is saved. The weekly hours and the blocked days also compare what is typed
 * with the appointments already booked, and warn of those that the change would leave out. The
 * warnings don't stop a save, and neither a change of hours nor a blocked day cancels an
 * appointment.
 */
import type { KeyboardEvent, ReactNode } from 'react'
import { hasPassed } from '@/core/dates/typedYear'
import { clockInVenezuela, clockNote, momentInVenezuela, storeClock } from '@/core/dates/venezuela'
import { formatDate, formatTime, toDate } from '@/core/format'
import type { FormOf } from '@/core/writes/useForm'
import type { Appointment } from '@/store/people/appointmentRecords'
import { WEEKDAY_NAMES, type WeekdaySchedule } from '@/store/people/weeklySchedule'
import { Button } from '@/ui/Button'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import { type CalendarValues, withDay } from './calendarValues'

interface Props {
  form: FormOf<CalendarValues>
}
interface PropsWithBooked extends Props {
  /** The appointments that this member of the staff has already. */
  booked: readonly Appointment[]
}

const Panel = ({
  title,
  end,
  children,
}: {
  title: string
  end?: ReactNode
  children: ReactNode
}) => (
  <div role="group" aria-label={title} className="grid min-w-0 grid-cols-1 gap-3">
    <div className="flex flex-wrap items-baseline justify-between gap-x-3">
      <h4 className="font-semibold">{title}</h4>
      {end}
    </div>
    {children}
  </div>
)

/** Warns before saving of appointments that the new hours leave out, or of a day that isn't in the list yet. */
const NotKept = ({ children }: { children: string }) => (
  <p role="status" className="col-span-full text-note text-coin">
    {children}
  </p>
)

/**
 * An empty or unreadable number isn't sent as such: calendarOf replaces it with 90 days, 30
 * minutes or 50 appointments. Reminder hours are one text, "24,2", which is split into a list on
 * saving.
 */
export const GeneralSettings = ({ form }: Props) => (
  <Panel title="Configuración general">
    <TextField
      label="Máx. días hacia adelante"
      type="number"
      min={1}
      {...form.field('max_days_ahead')}
    />
    <TextField
      label="Duración base (minutos)"
      type="number"
      min={5}
      {...form.field('default_slot_minutes')}
    />
    <TextField
      label="Máx. citas por día"
      type="number"
      min={1}
      {...form.field('max_appointments_per_day')}
    />
    <TextField
      label="Zona horaria (opcional)"
      placeholder="Ej: America/Caracas"
      {...form.field('timezone')}
    />
    <Checkbox label="Enviar recordatorios automáticos" {...form.toggle('reminder_enabled')} />
    <TextField
      label="Horas antes (lista separada por comas)"
      placeholder="24,2"
      {...form.field('reminder_hours_before')}
    />
    <TextArea
      label="Mensaje de recordatorio"
      placeholder="Texto que recibirá el cliente"
      {...form.field('reminder_message')}
    />
  </Panel>
)

/** Whether a sold appointment falls on this weekday outside the new working hours. */
function isLeftOut(sold: string, { weekday, start, end }: WeekdaySchedule): boolean {
  const moment = toDate(sold)
  // An appointment whose start can't be read gives no warning, as it can't be placed on a weekday.
  if (!moment) return false
  // Day and hour are both taken from Venezuela's clock, since an evening there is already the next
  // day in Greenwich: 2027-01-07T01:00Z is 21:00 on 2027-01-06.
  const [date, time] = clockInVenezuela(moment.getTime()).split('T') as [string, string]
  // A date without a time is read as midnight in Greenwich, so getUTCDay gives the right weekday
  // on a device in any zone; 2027-01-06 gives 3, a Wednesday. Times compare as text because they
  // have leading zeros. The end is excluded: with 09:00 to 12:00, an appointment at 11:30 fits and
  // one at 12:00 is left out. A day without a start or an end leaves out every appointment on it.
  return new Date(date).getUTCDay() === weekday && !(start && start <= time && time < end)
}

/**
 * The whole week is one field of the form, an array with a row for each weekday. Rows must keep
 * their places, because withChanges compares them by position.
 */
export function WeeklyHours({ form, booked }: PropsWithBooked) {
  const { value: week, onChange } = form.field('weekdays')
  // One line of text with the moment and the customer of each appointment left out. An empty text
  // means there are none, and the warning isn't drawn.
  const stillBooked = (day: WeekdaySchedule) =>
    booked
      .filter(({ start_at }) => isLeftOut(start_at, day))
      .map(({ start_at, customer_name }) =>
        [momentInVenezuela(start_at), customer_name].filter(Boolean).join(' '),
      )
      .join('; ')
  const cell = (day: WeekdaySchedule, part: 'start' | 'end' | 'breakMinutes', what: string) => ({
    label: `${WEEKDAY_NAMES[day.weekday]}: ${what}`,
    isLabelHidden: true,
    // A phone has no room for the clock sign; a tap opens the picker anyway.
    className:
      '[&_input]:px-2 @max-md:[&_input]:px-1 @max-md:[&_input::-webkit-calendar-picker-indicator]:hidden',
    value: day[part],
    // Only the edited row becomes a new object. It is found by identity, so day must come from the
    // same week that is mapped here.
    onChange: (text: string) =>
      onChange(week.map((one) => (one === day ? { ...day, [part]: text } : one))),
  })
  // A day with just one of its hours is warned about, since calendarOf sends days that have both.
  // The end must come after the start on the same day: 18:00 to 00:00 is warned about, as "00:00"
  // sorts before "18:00".
  return (
    <Panel
      title="Horarios por día"
      end={
        <p aria-hidden className="ml-auto text-note text-faint">
          Pausa entre citas (min)
        </p>
      }
    >
      {week.map((day) => (
        <div
          key={day.weekday}
          className="grid grid-cols-[1fr_auto_1fr_3rem] items-center gap-x-1.5 gap-y-1 @md:grid-cols-[5rem_1fr_auto_1fr_4.5rem]"
        >
          <span className="col-span-full text-soft @md:col-span-1">
            {WEEKDAY_NAMES[day.weekday]}
          </span>
          <TextField type="time" {...cell(day, 'start', 'inicio')} />
          <span className="text-soft">a</span>
          <TextField type="time" {...cell(day, 'end', 'fin')} />
          <TextField
            type="number"
            min={0}
            placeholder="Pausa"
            {...cell(day, 'breakMinutes', 'pausa')}
          />
          {Boolean(day.start) !== Boolean(day.end) && (
            <NotKept>
              {`Falta la hora de ${day.start ? 'fin' : 'inicio'}: sin ella, este día no se guarda.`}
            </NotKept>
          )}
          {day.start && day.end && day.end <= day.start && (
            <NotKept>Debe terminar el mismo día: si cierras a medianoche, pon 23:59.</NotKept>
          )}
          {stillBooked(day) && (
            <NotKept>
              {`Sigue reservado: ${stillBooked(day)}. El horario nuevo no lo cancela: hazlo en cada pedido.`}
            </NotKept>
          )}
        </div>
      ))}
    </Panel>
  )
}

/**
 * The same empty value with which calendarValuesOf begins newBlocked, so adding a day leaves the
 * two fields as they were at first.
 */
const NO_DAY = { date: '', reason: '' }

/**
 * The day being typed belongs to the form, not to this component, so a save includes it even if
 * "Agregar día" wasn't pressed.
 */
export function BlockedDays({ form, booked }: PropsWithBooked) {
  const { value: days, onChange } = form.field('blockedDates')
  const { value: next, onChange: setNext } = form.field('newBlocked')
  const add = () => {
    // Both fields change in one call, so the day moves from the inputs to the list in a single
    // step. withDay keeps the list free of duplicates: adding a listed day again changes its
    // reason, or keeps the old one if none is typed.
    if (next.date) form.set({ blockedDates: withDay(days, next), newBlocked: NO_DAY })
  }
  // Compares the first ten characters, the date, with the blocked day. A start without a readable
  // clock matches no day.
  const stillBooked = (day: string) =>
    booked
      .filter(({ start_at }) => storeClock(start_at)?.slice(0, 10) === day)
      .map(({ start_at, customer_name }) =>
        [formatTime(storeClock(start_at)) + clockNote(), customer_name].filter(Boolean).join(' '),
      )
      .join(', ')
  // Enter adds the day to the list instead of saving the calendar.
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Enter') return
    // Done even when no day is typed and add does nothing; otherwise Enter in the reason field
    // would submit the form.
    event.preventDefault()
    add()
  }
  // Rows are removed by place, from a copy of the list. The removal stays in the form until the
  // calendar is saved.
  return (
    <Panel title="Días bloqueados">
      {days.length === 0 && <p className="text-soft">No hay días bloqueados.</p>}
      {days.map(({ date, reason }, place) => (
        <div key={place} className="flex items-center justify-between gap-3">
          <div className="grid min-w-0 gap-1 wrap-anywhere">
            <span>
              {formatDate(date)}
              {reason && ` · ${reason}`}
            </span>
            {stillBooked(date) && (
              <NotKept>
                {`Sigue reservado: ${stillBooked(date)}. Bloquear el día no lo cancela: hazlo en cada pedido.`}
              </NotKept>
            )}
          </div>
          <Button
            look="quiet"
            size="small"
            data-weighty
            value={days.length}
            onClick={() => onChange(days.toSpliced(place, 1))}
          >
            Quitar
          </Button>
        </div>
      ))}
      <div className="grid grid-cols-2 gap-2 @md:grid-cols-[1fr_1fr_auto]">
        <TextField
          label="Día a bloquear"
          isLabelHidden
          type="date"
          value={next.date}
          onChange={(date) => setNext({ ...next, date })}
          onKeyDown={onKeyDown}
        />
        <TextField
          label="Motivo (opcional)"
          placeholder="Motivo (opcional)"
          isLabelHidden
          value={next.reason}
          onChange={(reason) => setNext({ ...next, reason })}
          onKeyDown={onKeyDown}
        />
        <Button look="quiet" className="@max-md:col-span-2" disabled={!next.date} onClick={add}>
          Agregar día
        </Button>
        {!next.date && next.reason.trim() && (
          <NotKept>Falta el día: sin él, este motivo no se guarda.</NotKept>
        )}
        {hasPassed(next.date) && <NotKept>Ese día ya pasó: revisa el año.</NotKept>}
      </div>
    </Panel>
  )
}
