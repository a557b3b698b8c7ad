import { formatDate, formatMoment, toDate } from '@/core/format'
import type { DayRange } from './dayRange'

/** Behind Greenwich, all year: there is no summer time. */
const OFFSET_MINUTES = 240

/** Whether the clock here shows another hour than one in Venezuela. */
export const isAbroad = (date = new Date()): boolean => date.getTimezoneOffset() !== OFFSET_MINUTES

/** Behind an hour of Venezuela's: whose clock it is, for whoever reads it by another one. */
export const clockNote = (date?: Date): string => (isAbroad(date) ? ' (hora de Venezuela)' : '')

/** "2026-12-26T11:01", as a clock in Venezuela shows it. */
export const clockInVenezuela = (time: number): string =>
  new Date(time - OFFSET_MINUTES * 60_000).toISOString().slice(0, 16)

/** The same for a time that a store has set: without a zone it was read off such a clock. */
export const storeClock = (time: string | null | undefined): string | null | undefined =>
  time && /(Z|[+-]\d\d:?\d\d)$/i.test(time) && toDate(time)
    ? clockInVenezuela(Date.parse(time))
    : time

/** The moment itself of a time that a store has set. */
export const storeTime = (time: string | null | undefined): Date | null =>
  toDate(time && /T[\d:.]+$/.test(time) ? `${time}-04:00` : time)

/** From the first moment of a day there to the last of another; a bound that is an instant stays so. */
export const instantsInVenezuela = ({ from, to }: Partial<DayRange>): Partial<DayRange> => ({
  from: storeTime(from?.length === 10 ? `${from}T00:00` : from)?.toISOString(),
  to: storeTime(to?.length === 10 ? `${to}T23:59:59.999` : to)?.toISOString(),
})

/**
 * "Serán las 03:00 en Venezuela": for every hour that is chosen for somebody there, who would else
 * come at another one. Empty where both clocks show the same.
 */
export function hourInVenezuela(moment: Parameters<typeof toDate>[0]): string {
  const date = toDate(moment)
  if (!date || !isAbroad(date)) return ''
  const [day, hour] = clockInVenezuela(date.getTime()).split('T')
  const otherDay = Number(day!.slice(-2)) === date.getDate() ? '' : ` del ${formatDate(day)}`
  return `Serán las ${hour}${otherDay} en Venezuela`
}

/** Beside the sales of a day that is counted by the clock here, which begins at another hour of the store's. */
export const dayNote = (): string =>
  isAbroad()
    ? `Tu día empieza a las ${clockInVenezuela(new Date().setHours(0, 0, 0, 0)).slice(11)} en Venezuela`
    : ''

/**
 * "29/12/2026, 11:00", and abroad whose clock that is: for what is passed on to somebody there, who
 * comes at the hour that it says.
 */
export function momentInVenezuela(moment: Parameters<typeof toDate>[0]): string {
  const date = toDate(moment)
  return date
    ? formatMoment(clockInVenezuela(date.getTime())) + clockNote(date)
    : formatMoment(date)
}

/**
 * The back end writes its letters by a clock in Venezuela. Read abroad, each moment in them says so. A gift
 * may come without a word.
 */
export const lettersClock = (text: string | null) =>
  text?.replace(/\d\d\/\d\d\/\d{4}, \d\d:\d\d/g, `$&${clockNote()}`)
