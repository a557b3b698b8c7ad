/*
 * Lists the periods a report can cover and turns a named one into a range, counting back from the
 * day of `now`. `custom` is offered as a choice but excluded from `reportRangeOf` by type, so
 * callers must supply its days themselves.
 */
import { backendDate } from '@/core/dates/backendClock'
import { addDays, dayOf, instantsOf } from '@/core/dates/dayRange'
import type { ReportRange } from './reportRecords'

export const REPORT_INTERVALS = [
  { value: 'day', label: 'Hoy' },
  { value: 'yesterday', label: 'Ayer' },
  { value: 'week', label: 'Semanal' },
  { value: 'quincena', label: 'Quincenal' },
  { value: 'month', label: 'Mensual' },
  { value: 'custom', label: 'Rango personalizado' },
] as const
export type ReportInterval = (typeof REPORT_INTERVALS)[number]['value']

/** Every period ends with today, except yesterday alone. */
export function reportRangeOf(
  interval: Exclude<ReportInterval, 'custom'>,
  now = backendDate(),
): ReportRange {
  const today = dayOf(now)
  // The copy keeps `setMonth` from changing the caller's `now`.
  const from = {
    day: today,
    yesterday: addDays(today, -1),
    week: addDays(today, -7),
    quincena: addDays(today, -15),
    month: dayOf(new Date(now).setMonth(now.getMonth() - 1)),
  }[interval]
  return instantsOf({ from, to: interval === 'yesterday' ? from : today })
}
