import { formatDate } from '@/core/format'
import { backendNow } from './backendClock'
import { dayOf, withCentury } from './dayRange'
import { clockInVenezuela } from './venezuela'

const MOST_DAYS_OFF = 300

/**
 * In January many type the year that has just ended, or the new one for December's bills. Asked about
 * what can't be taken back.
 */
export function isYearMeant(typed: string): boolean {
  const day = withCentury(typed)
  const daysOff = Math.abs(Date.parse(day) - Date.parse(dayOf())) / 86_400_000
  const question = `¿Es del ${formatDate(day)}? Revisa el año: después no se puede cambiar.`
  return !(daysOff > MOST_DAYS_OFF) || window.confirm(question)
}

/**
 * In December, who types "05/01" over today's date leaves its year. While that is being typed, it is the
 * year 2, 20 and 202, which doesn't count. What is typed is a day in Venezuela: past midnight in Madrid, an
 * order for tonight is still one for yesterday.
 */
export function hasPassed(typed = ''): boolean {
  const day = withCentury(typed)
  return day > '1' && day < clockInVenezuela(backendNow()).slice(0, 10)
}
