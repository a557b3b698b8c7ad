/*
 * Keeps the working hours of staff members and turns them into days and slots that can be booked.
 * A calendar holds weekly hours in local time; workdaysOf places them on real dates and uses
 * offsetOf to get exact moments. The routes list the calendars of active members and save one,
 * where offsetOf also serves to check the time zone. Existing appointments are not taken into
 * account here.
 */
import type { AppointmentCalendar, AppointmentSlot } from '@/store/people/appointmentRecords'
import { hasDashboardAccess } from '@/store/people/staffRights'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { DAY_MS } from '../server/storeDays.ts'
import { membersOf } from '../server/stores.ts'

export interface CalendarsState {
  /**
   * Holds one calendar per staff member at most, as saving one replaces the one before.
   */
  calendars: AppointmentCalendar[]
}

declare module '../server/world.ts' {
  interface World extends CalendarsState {}
}

const MINUTE = 60_000

/**
 * Weekdays are numbered as in JavaScript dates, with 0 for Sunday, so 1 to 6 is Monday to
 * Saturday.
 */
const seeded = (staff_id: string, weekdays: number[], opens = '09:00'): AppointmentCalendar => ({
  staff_id,
  max_days_ahead: 90,
  default_slot_minutes: 60,
  max_appointments_per_day: 8,
  timezone: 'America/Caracas',
  reminder_enabled: true,
  reminder_hours_before: [24, 2],
  schedules: weekdays.map((weekday) => ({
    weekday,
    start_time: `${opens}:00`,
    end_time: '17:00:00',
    break_minutes_between_appointments: 0,
  })),
  blocked_dates: [],
})

export const calendarsState = (): CalendarsState => ({
  calendars: [
    seeded('daniela', [1, 2, 3, 4, 5, 6]),
    seeded('patricia', [1, 2, 3, 4, 5, 6]),
    seeded('aurora-daniela', [1, 2, 3, 4, 5]),
    seeded('aurora-patricia', [4, 5, 6], '13:00'),
  ],
})

/** A time zone's offset at a moment, as "-04:00". */
function offsetOf(timeZone: string | null | undefined, moment: number): string {
  // Intl throws on a time zone it doesn't know, which becomes a 400 for the caller.
  try {
    const clock = new Intl.DateTimeFormat('en', {
      timeZone: timeZone || 'America/Caracas',
      timeZoneName: 'longOffset',
    })
    // The formatted text ends in something like GMT-04:00, and the part after GMT is the offset.
    // For UTC nothing follows GMT, so Z is used.
    return clock.format(moment).split('GMT')[1] || 'Z'
  } catch {
    return refuse(400, 'Zona horaria no válida')
  }
}

/**
 * The days around a period on which a staff member works and can be booked, with all their slots. A
 * slot begins as the calendar says, and lasts as long as the service.
 */
export function workdaysOf(
  calendar: AppointmentCalendar,
  from: number,
  to: number,
  serviceMinutes: number | null,
) {
  const usual = (calendar.default_slot_minutes ?? 30) * MINUTE
  // The service sets how long a slot lasts, the calendar how far apart slots begin. With 60
  // minutes in the calendar and a service of 90, slots run from 9:00 to 10:30, from 10:00 to 11:30
  // and so on, and overlap.
  const length = serviceMinutes ? serviceMinutes * MINUTE : usual
  const horizon = Date.now() + (calendar.max_days_ahead ?? 90) * DAY_MS
  const workdays: { opens: string; closes: string; pause: number; slots: AppointmentSlot[] }[] = []
  // One more day on each side, as a local day isn't a UTC day.
  const first = Math.floor(Math.max(from, Date.now()) / DAY_MS) * DAY_MS - DAY_MS
  // Each moment is midnight UTC and stands for one calendar date. Slots aren't cut to the period
  // or to the present, so the result can hold some that lie outside it or have already begun.
  for (let moment = first; moment <= Math.min(to + DAY_MS, horizon); moment += DAY_MS) {
    const date = new Date(moment)
    const day = date.toISOString().slice(0, 10)
    // The UTC weekday belongs to the same date as the text in day. A local weekday could be that
    // of the day before.
    const hours = calendar.schedules?.find(({ weekday }) => Number(weekday) === date.getUTCDay())
    if (!hours || calendar.blocked_dates?.some((blocked) => blocked.date === day)) continue
    // Taken at noon UTC, because at midnight UTC it is still the day before in zones to the west.
    const offset = offsetOf(calendar.timezone, moment + DAY_MS / 2)
    const opens = new Date(`${day}T${hours.start_time}${offset}`)
    // No form accepts 24:00, so 23:59 stands for midnight.
    const end = hours.end_time?.startsWith('23:59') ? '24:00' : hours.end_time
    // In a date string, 24:00 is the midnight that ends the day, so the last minute isn't lost.
    const closes = new Date(`${day}T${end}${offset}`)
    const pause = Math.max(0, hours.break_minutes_between_appointments ?? 0) * MINUTE
    const slots: AppointmentSlot[] = []
    // A slot may end exactly at closing time. From 9:00 to 17:00 with 60-minute steps and no
    // pause, a 60-minute service gets eight slots, and one of 90 minutes gets seven, the last at
    // 15:00.
    for (let start = opens.getTime(); start + length <= closes.getTime(); start += usual + pause) {
      slots.push({
        start_at: new Date(start).toISOString(),
        end_at: new Date(start + length).toISOString(),
      })
    }
    workdays.push({ opens: opens.toISOString(), closes: closes.toISOString(), pause, slots })
  }
  return workdays
}

export const calendars: Family = {
  state: calendarsState,
  routes(router, backend) {
    const { world } = backend

    router.get('/store/:id/appointments/calendars', (req, res) => {
      backend.staffOf(req, req.params.id)
      res.json(
        membersOf(world, req.params.id)
          .filter(({ is_active }) => is_active)
          .flatMap(({ id, role }) =>
            world.calendars
              .filter(({ staff_id }) => staff_id === id)
              .map((calendar): AppointmentCalendar => ({
                ...calendar,
                id: `calendar-${id}`,
                role,
              })),
          ),
      )
    })

    router.post('/store/:id/appointments/calendars', (req, res) => {
      const user = backend.staffOf(req, req.params.id)
      const calendar = req.body as AppointmentCalendar
      const member =
        membersOf(world, req.params.id).find(({ id }) => id === calendar.staff_id) ??
        refuse(404, 'No es parte del staff')
      // Staff may save their own calendar; for that of someone else they need access to the
      // dashboard.
      if (member.user_id !== user.id) backend.staffOf(req, req.params.id, hasDashboardAccess)
      // With a length of zero and no pause, the loop over the slots in workdaysOf would never move
      // on. The negated test also refuses a missing value or one that isn't a number.
      if (!(Number(calendar.default_slot_minutes) > 0)) return refuse(400, 'Duración no válida')
      // Times are compared as text, which works with leading zeros. A missing time makes the
      // comparison false, and so is refused too.
      if (calendar.schedules?.some(({ start_time, end_time }) => !(start_time! < end_time!))) {
        return refuse(400, 'La hora de cierre debe ser posterior a la de inicio')
      }
      // The result isn't needed: the call refuses an unknown time zone before the calendar is
      // saved, not later when slots are worked out.
      offsetOf(calendar.timezone, Date.now())
      world.calendars = [...world.calendars.filter((one) => one.staff_id !== member.id), calendar]
      res.json(calendar)
    })
  },
}
