import { formatDate, formatMoment, toDate } from '@/core/format'
import type { DayRange } from './dayRange'

/** Venezuela is four hours behind Greenwich all year: it has no summer time. */
const OFFSET_MINUTES = 240

/** Whether this device's clock shows another hour than one in Venezuela. */
export const isAbroad = (date = new Date()): boolean => date.getTimezoneOffset() !== OFFSET_MINUTES

/** Follows an hour of Venezuela, and is empty where this device's clock shows the same. */
export const clockNote = (date?: Date): string => (isAbroad(date) ? ' (hora de Venezuela)' : '')

/** A moment as a clock in Venezuela shows it: "2026-12-26T11:01". */
export const clockInVenezuela = (time: number): string =>
  new Date(time - OFFSET_MINUTES * 60_000).toISOString().slice(0, 16)

/**
 * A time that a store has set, as a clock in Venezuela shows it. Without a zone it is one already.
 */
export const storeClock = (time: string | null | undefined): string | null | undefined =>
  time && /(Z|[+-]\d\d:?\d\d)$/i.test(time) && toDate(time)
    ? clockInVenezuela(Date.parse(time))
    : time

/** The moment of a time that a store has set. */
export const storeTime = (time: string | null | undefined): Date | null =>
  toDate(time && /T[\d:.]+$/.test(time) ? `${time}-04:00` : time)

/** From the first moment of a day in Venezuela to the last of another; instants stay. */
export const instantsInVenezuela = ({ from, to }: Partial<DayRange>): Partial<DayRange> => ({
  from: storeTime(from?.length === 10 ? `${from}T00:00` : from)?.toISOString(),
  to: storeTime(to?.length === 10 ? `${to}T23:59:59.999` : to)?.toISOString(),
})

/**
 * "Serán las 03:00 en Venezuela": stands beside every hour that is chosen here for somebody in
 * Venezuela. Empty where both clocks show the same.
 */
export function hourInVenezuela(moment: Parameters<typeof toDate>[0]): string {
  const date = toDate(moment)
  if (!date || !isAbroad(date)) return ''
  const [day, hour] = clockInVenezuela(date.getTime()).split('T')
  const otherDay = Number(day!.slice(-2)) === date.getDate() ? '' : ` del ${formatDate(day)}`
  return `Serán las ${hour}${otherDay} en Venezuela`
}

/**
 * Stands beside a day's sales: abroad, the device's day begins at another hour than the store's.
 */
export const dayNote = (): string =>
  isAbroad()
    ? `Tu día empieza a las ${clockInVenezuela(new Date().setHours(0, 0, 0, 0)).slice(11)} en Venezuela`
    : ''

/** "29/12/2026, 11:00", abroad with "(hora de Venezuela)": for an hour that is passed on there. */
export function momentInVenezuela(moment: Parameters<typeof toDate>[0]): string {
  const date = toDate(moment)
  return date
    ? formatMoment(clockInVenezuela(date.getTime())) + clockNote(date)
    : formatMoment(date)
}

/** Marks the times in the back end's letters as Venezuela's, where this device shows others. */
export const lettersClock = (text: string | null) =>
  text?.replace(/\d\d\/\d\d\/\d{4}, \d\d:\d\d/g, `$&${clockNote()}`)
