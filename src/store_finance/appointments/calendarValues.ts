import { withCentury } from '@/core/dates/dayRange'
import { positive } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { fieldsWhere, isSame } from '@/core/writes/useForm'
import type { AppointmentCalendar } from '@/store/people/appointmentRecords'
import { emptyWeeklySchedule } from '@/store/people/weeklySchedule'

const USUAL = { daysAhead: 90, slotMinutes: 30, perDay: 50 }

const integerIn = (text: string | number) => Number.parseInt(String(text), 10)

/** A blocked day may be stored as its midnight in Greenwich, which here is the day before. */
function blockedDayOf(stored: string | null | undefined): string {
  const date = new Date(stored ?? '')
  return Number.isNaN(date.getTime()) ? '' : date.toISOString().slice(0, 10)
}

interface BlockedDay {
  date: string
  reason: string
}

/** The days with one more. One that is in the list stays there once, with the reason that was typed last. */
export function withDay(days: readonly BlockedDay[], typed: BlockedDay): BlockedDay[] {
  const date = withCentury(typed.date)
  const known = days.find((day) => day.date === date)
  if (!known) return [...days, { ...typed, date }]
  return days.map((day) => (day === known ? { date, reason: typed.reason || day.reason } : day))
}

/** A calendar as the editor's fields hold it; without one, the usual values and an empty week. */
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
  /** A day that is being typed and isn't in the list yet. It is saved all the same. */
  newBlocked: { date: '', reason: '' },
})

export type CalendarValues = ReturnType<typeof calendarValuesOf>

/**
 * What was edited over today's calendar, day by day: the hours and days that its owner has closed on a phone
 * since would else be sold again.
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

/** What a save sends. What can't be read falls back to the usual, or is left out. */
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

/** Whether a stored calendar is the one that was sent, however the back end writes its times. */
export const isSameCalendar = (stored: AppointmentCalendar, sent: AppointmentCalendar): boolean =>
  JSON.stringify(calendarOf(stored.staff_id, calendarValuesOf(stored))) === JSON.stringify(sent)
