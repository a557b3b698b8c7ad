import { type DayRange, instantsOf, rangeOf } from '@/core/dates/dayRange'

export const PRESETS = {
  today: 'Today',
  this_month: 'This Month',
  last_month: 'Last Month',
  this_year: 'This Year',
}
export type Preset = keyof typeof PRESETS

/**
 * A period's first and last day, in Greenwich's time. By Venezuela's clock it ends a day later; the
 * platform's back end may rely on that.
 */
export function presetRange(preset: Preset): DayRange {
  const { from = '', to = '' } = instantsOf(rangeOf(preset))
  return { from: from.slice(0, 10), to: to.slice(0, 10) }
}
