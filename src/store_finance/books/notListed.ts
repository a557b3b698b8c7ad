import { type DayRange, dayOf, isInRange } from '@/core/dates/dayRange'
import { formatDate } from '@/core/format'

/** Follows "Gasto registrado" where the period on screen leaves it out: somebody would add it twice. */
export function notListed(day: string | null | undefined, { from, to }: DayRange): string {
  const own = day || dayOf()
  return isInRange(own, { from: dayOf(from), to: dayOf(to) })
    ? ''
    : `. Es del ${formatDate(own)}, fuera del período que ves.`
}
