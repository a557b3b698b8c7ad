import { type DayRange, instantsOf, rangeOf } from '@/core/dates/dayRange'

export const PRESETS = {
  today: 'Today',
  this_month: 'This Month',
  last_month: 'Last Month',
  this_year: 'This Year',
}
export type Preset = keyof typeof PRESETS

/**
 * The days in Greenwich on which a period begins and ends. In Venezuela it thus ends on the
 * following day, and the platform's back end may count on that.
 */
export function presetRange(preset: Preset): DayRange {
  const { from = '', to = '' } = instantsOf(rangeOf(preset))
  return { from: from.slice(0, 10), to: to.slice(0, 10) }
}
