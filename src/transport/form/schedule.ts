import { backendNow } from '@/core/dates/backendClock'
import { withCentury } from '@/core/dates/dayRange'
import { toDate } from '@/core/format'

export interface RideSchedule {
  when: 'now' | 'later'
  /** "2026-12-26" and "18:30", by the device's clock. */
  date: string
  time: string
}

/** A departure may lie this far in the past: the hour was chosen before the button was pressed. */
const GRACE_MS = 300_000

export function departureOf(
  { when, date, time }: RideSchedule,
  now = backendNow(),
): { at: string | null; error?: string } {
  if (when === 'now') return { at: null }
  const moment = date && time && toDate(`${withCentury(date)}T${time}:00`)
  if (!moment) return { at: null, error: 'Selecciona fecha y hora para programar el viaje.' }
  return moment.getTime() < now - GRACE_MS
    ? { at: null, error: 'La fecha/hora programada no puede estar en el pasado.' }
    : { at: moment.toISOString() }
}
