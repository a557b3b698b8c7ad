import { backendNow } from '@/core/dates/backendClock'
import { clockInVenezuela, storeClock } from '@/core/dates/venezuela'
import type { Place } from '../records'

/** Whether a fair has closed for good: its stores are still found by its own address. */
export const isOver = ({ event_end_date: end }: Pick<Place, 'event_end_date'>): boolean =>
  Boolean(end) && storeClock(end)! < clockInVenezuela(backendNow())
