import { toDate } from '@/core/format'
import { backendDate } from './backendClock'

/** From one local day to another, such as "2026-12-26", both included. An empty end is open. */
export interface DayRange {
  from: string
  to: string
}

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** The local day of a moment. `toISOString` would give tomorrow's from 20:00 on. */
export function dayOf(moment: Parameters<typeof toDate>[0] = backendDate()): string {
  const date = toDate(moment)
  if (!date) return ''
  const year = String(date.getFullYear()).padStart(4, '0')
  return `${year}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`
}

export function addDays(day: string, days: number): string {
  const date = toDate(day)
  return date ? dayOf(date.setDate(date.getDate() + days)) : ''
}

/** Turns the year 26 into 2026: a date field takes "27/12/26" for the year 26. */
export const withCentury = (day: string) => day.replace(/^00(?=[1-9]\d-)/, '20')

/**
 * The days on which to look for a record of `day`. If the back end chose the day, they are three:
 * its today may be this device's yesterday or tomorrow.
 */
export const daysAround = (day: string | null | undefined): DayRange =>
  day ? { from: day, to: day } : { from: addDays(dayOf(), -1), to: addDays(dayOf(), 1) }

export const PERIOD_NAMES = {
  today: 'Hoy',
  yesterday: 'Ayer',
  this_week: 'Esta semana',
  this_month: 'Este mes',
  last_30_days: 'Últimos 30 días',
  last_month: 'Mes pasado',
  this_year: 'Este año',
}
export type Period = keyof typeof PERIOD_NAMES

/** Weeks begin on Monday. The last 30 days include today. */
export function rangeOf(period: Period, now = backendDate()): DayRange {
  const today = dayOf(now)
  const firstOfMonth = (day: string) => `${day.slice(0, 8)}01`
  const yesterday = addDays(today, -1)
  const endOfLastMonth = addDays(firstOfMonth(today), -1)
  return {
    today: { from: today, to: today },
    yesterday: { from: yesterday, to: yesterday },
    this_week: { from: addDays(today, -((now.getDay() + 6) % 7)), to: today },
    this_month: { from: firstOfMonth(today), to: today },
    last_30_days: { from: addDays(today, -30), to: today },
    last_month: { from: firstOfMonth(endOfLastMonth), to: endOfLastMonth },
    this_year: { from: `${today.slice(0, 4)}-01-01`, to: today },
  }[period]
}

/** The first and the last moment of a range; an open end is left out. */
export function instantsOf({ from, to }: DayRange): Partial<DayRange> {
  const end = toDate(to)
  end?.setHours(23, 59, 59, 999)
  return { from: toDate(from)?.toISOString(), to: end?.toISOString() }
}

export function isInRange(moment: Parameters<typeof toDate>[0], { from, to }: DayRange): boolean {
  if (!from && !to) return true
  const day = dayOf(moment ?? null)
  return day !== '' && day >= from && (!to || day <= to)
}

const MONTHS = 'ene feb mar abr may jun jul ago sep oct nov dic'.split(' ')

/** "1 dic – 26 dic", "Desde 1 dic"; with the year when it is another one. */
export function formatRange(range: DayRange, now = backendDate()): string {
  const [from, to] = [toDate(range.from), toDate(range.to)].map((date) => {
    if (!date) return ''
    const year = date.getFullYear() === now.getFullYear() ? '' : ` ${date.getFullYear()}`
    return `${date.getDate()} ${MONTHS[date.getMonth()]}${year}`
  })
  if (from && to) return from === to ? from : `${from} – ${to}`
  return from ? `Desde ${from}` : to ? `Hasta ${to}` : ''
}
