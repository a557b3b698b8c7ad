import { type DayRange, dayOf, isInRange } from '@/core/dates/dayRange'
import { formatDate } from '@/core/format'

/** Follows "Gasto registrado" if the period on screen doesn't show it, so that it isn't added twice. */
export function notListed(day: string | null | undefined, { from, to }: DayRange): string {
  const own = day || dayOf()
  return isInRange(own, { from: dayOf(from), to: dayOf(to) })
    ? ''
    : `. Es del ${formatDate(own)}, fuera del período que ves.`
}
