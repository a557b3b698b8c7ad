import { withCentury } from '@/core/dates/dayRange'
import { positive } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { fieldsWhere, isSame } from '@/core/writes/useForm'
import type { AppointmentCalendar } from '@/store/people/appointmentRecords'
import { emptyWeeklySchedule } from '@/store/people/weeklySchedule'

const USUAL = { daysAhead: 90, slotMinutes: 30, perDay: 50 }

const integerIn = (text: string | number) => Number.parseInt(String(text), 10)

/** A blocked day. It may be stored as midnight in Greenwich, which is still the day before in Venezuela. */
function blockedDayOf(stored: string | null | undefined): string {
  const date = new Date(stored ?? '')
  return Number.isNaN(date.getTime()) ? '' : date.toISOString().slice(0, 10)
}

interface BlockedDay {
  date: string
  reason: string
}

/** The days with another one. A day that is listed already gets the newly typed reason. */
export function withDay(days: readonly BlockedDay[], typed: BlockedDay): BlockedDay[] {
  const date = withCentury(typed.date)
  const known = days.find((day) => day.date === date)
  if (!known) return [...days, { ...typed, date }]
  return days.map((day) => (day === known ? { date, reason: typed.reason || day.reason } : day))
}

/** A calendar's values for the fields; for a new one, the usual values and an empty week. */
export const calendarValuesOf = (calendar: Partial<AppointmentCalendar> = {}) => ({
  max_days_ahead: String(calendar.max_days_ahead ?? USUAL.daysAhead),
  default_slot_minutes: String(calendar.default_slot_minutes ?? USUAL.slotMinutes),
  max_appointments_per_day: String(calendar.max_appointments_per_day ?? USUAL.perDay),
  timezone: calendar.timezone ?? '',
  reminder_enabled: calendar.reminder_enabled !== false,
  reminder_hours_before: Array.isArray(calendar.reminder_hours_before)
    ? calendar.reminder_hours_before.join(',')
    : '24,2',
  reminder_message: calendar.reminder_message ?? '',
  weekdays: emptyWeeklySchedule().map((day) => {
    const hours = calendar.schedules?.find(({ weekday }) => integerIn(weekday) === day.weekday)
    return {
      ...day,
      start: hours?.start_time?.slice(0, 5) ?? '',
      end: hours?.end_time?.slice(0, 5) ?? '',
      breakMinutes: String(hours?.break_minutes_between_appointments ?? 0),
    }
  }),
  blockedDates: (calendar.blocked_dates ?? []).reduce<BlockedDay[]>(
    (days, { date, reason }) => withDay(days, { date: blockedDayOf(date), reason: reason ?? '' }),
    [],
  ),
  /** A day that was typed and isn't in the list yet. It is saved too. */
  newBlocked: { date: '', reason: '' },
})

export type CalendarValues = ReturnType<typeof calendarValuesOf>

/**
 * Lays the edited days over today's calendar, day by day. Otherwise a save would open hours and days that were
 * closed on a phone since.
 */
export function withChanges(
  today: CalendarValues,
  edited: CalendarValues,
  before: CalendarValues,
): CalendarValues {
  const isIn = (days: BlockedDay[], { date }: BlockedDay) => days.some((day) => day.date === date)
  const isKept = (day: BlockedDay) =>
    isIn(edited.blockedDates, day) || !isIn(before.blockedDates, day)
  const isTyped = (day: BlockedDay) => !before.blockedDates.some((known) => isSame(known, day))
  return {
    ...today,
    ...fieldsWhere(edited, (name) => !isSame(edited[name], before[name])),
    weekdays: edited.weekdays.map((day, at) =>
      isSame(day, before.weekdays[at]) ? today.weekdays[at]! : day,
    ),
    blockedDates: edited.blockedDates
      .filter(isTyped)
      .reduce(withDay, today.blockedDates.filter(isKept)),
  }
}

/** The calendar as it is sent. Unreadable values become the usual ones, or are left out. */
export function calendarOf(staff_id: WireId, values: CalendarValues): AppointmentCalendar {
  const reminders = values.reminder_hours_before
    .split(/[,;\s]+/)
    .map(integerIn)
    .filter((hours) => hours > 0)
  return {
    staff_id,
    max_days_ahead: positive(integerIn(values.max_days_ahead)) ?? USUAL.daysAhead,
    default_slot_minutes: positive(integerIn(values.default_slot_minutes)) ?? USUAL.slotMinutes,
    max_appointments_per_day: positive(integerIn(values.max_appointments_per_day)) ?? USUAL.perDay,
    timezone: values.timezone || null,
    reminder_enabled: values.reminder_enabled,
    ...(reminders.length > 0 && { reminder_hours_before: reminders }),
    reminder_message: values.reminder_message || null,
    schedules: values.weekdays
      .filter(({ start, end }) => start && end)
      .map(({ weekday, start, end, breakMinutes }) => ({
        weekday,
        start_time: start,
        end_time: end,
        break_minutes_between_appointments: integerIn(breakMinutes) || 0,
      })),
    blocked_dates: withDay(values.blockedDates, values.newBlocked)
      .filter(({ date }) => date)
      .map(({ date, reason }) => ({ date, reason: reason || null })),
  }
}

/** Whether the stored calendar equals the one sent, in whatever form the back end writes its times. */
export const isSameCalendar = (stored: AppointmentCalendar, sent: AppointmentCalendar): boolean =>
  JSON.stringify(calendarOf(stored.staff_id, calendarValuesOf(stored))) === JSON.stringify(sent)
