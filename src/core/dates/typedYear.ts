import { backendNow } from './backendClock'
import { dayOf, withCentury } from './dayRange'
import { clockInVenezuela } from './venezuela'

const MOST_DAYS_OFF = 300

/** A typed day. It is empty while its year is being typed: 2027 begins as 2, 20 and 202. */
export const typedDay = (typed = '') => (/^0+(2|20|202)-/.test(typed) ? '' : withCentury(typed))

/**
 * A hint below a day that is nearly a year off: in January many type the year that has just ended.
 */
export function yearDoubt(typed: string): string | false {
  const day = typedDay(typed)
  const daysOff = Math.abs(Date.parse(day) - Date.parse(dayOf())) / 86_400_000
  return daysOff > MOST_DAYS_OFF && `¿Del ${day.slice(0, 4)}? Revisa el año.`
}

/**
 * Whether a typed day is over in Venezuela. After midnight in Madrid, it is still yesterday there.
 */
export function hasPassed(typed?: string): boolean {
  const day = typedDay(typed)
  return day !== '' && day < clockInVenezuela(backendNow()).slice(0, 10)
}
