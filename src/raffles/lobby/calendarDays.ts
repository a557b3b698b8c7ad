/*
 * Turns raffles into dated events and works out which days a calendar shows. Days travel as
 * strings: those from daysShown can be handed to eventsOn, which compares them with dayOf of each
 * event. The title of a week is built from the same daysShown, so it names the first and last day
 * on display.
 */
import { addDays, dayOf, rangeOf } from '@/core/dates/dayRange'
import { capitalized, toDate } from '@/core/format'
import type { Raffle } from '../records'

export type CalendarView = 'month' | 'week'

export interface RaffleCalendarEvent {
  id: string
  type: 'start' | 'draw'
  date: Date
  code: string
  name: string
}

type Dated = Pick<Raffle, 'id' | 'code' | 'name' | 'startsAt' | 'scheduledDrawAt'>

export const eventsOf = (raffles: readonly Dated[]): RaffleCalendarEvent[] =>
  raffles.flatMap(({ id, code, name, startsAt, scheduledDrawAt }) =>
    (['start', 'draw'] as const).flatMap((type) => {
      const date = toDate(type === 'start' ? startsAt : scheduledDrawAt)
      // The type is part of the id because one raffle may give two events. A date that toDate
      // can't read gives an empty list, which flatMap drops.
      return date ? [{ id: `${type}-${id}`, type, date, code, name }] : []
    }),
  )

export const eventsOn = (day: string, events: readonly RaffleCalendarEvent[]) =>
  events.filter(({ date }) => dayOf(date) === day)

/** A week, or the six weeks around a month; both begin on a Monday. */
export function daysShown(view: CalendarView, around: Date): string[] {
  const first = view === 'week' ? around : new Date(around.getFullYear(), around.getMonth(), 1)
  const monday = rangeOf('this_week', first).from
  // Six weeks hold any month: 31 days that begin on a Sunday need 6 + 31 = 37 places of the 42.
  return Array.from({ length: view === 'week' ? 7 : 42 }, (_, days) => addDays(monday, days))
}

/** A month after 31 January is the last day of February. */
export function moved(view: CalendarView, from: Date, steps: number): Date {
  const [year, month, day] = [from.getFullYear(), from.getMonth(), from.getDate()]
  // Date carries the surplus over: 31 January plus 7 is "38 January", which is 7 February.
  if (view === 'week') return new Date(year, month, day + 7 * steps)
  // Day 0 of a month is the last day of the one before. One step from 31 January 2027 asks for day
  // 0 of March, which gives 28; without that cap, "31 February" would become 3 March.
  const lastDay = new Date(year, month + steps + 1, 0).getDate()
  return new Date(year, month + steps, Math.min(day, lastDay))
}

export const dayName = (day: string, more?: Intl.DateTimeFormatOptions) =>
  toDate(day)!.toLocaleDateString('es-VE', { day: '2-digit', month: 'short', ...more })

export function periodTitle(view: CalendarView, around: Date): string {
  if (view === 'month') {
    return capitalized(around.toLocaleDateString('es-VE', { month: 'long', year: 'numeric' }))
  }
  const days = daysShown(view, around)
  return `Semana del ${dayName(days[0]!)} al ${dayName(days[6]!, { year: 'numeric' })}`
}
