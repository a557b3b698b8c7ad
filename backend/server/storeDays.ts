import { storeTime } from '@/core/dates/venezuela'
import type { ReportRange } from '@/store/money/reportRecords'

/** Stores count days in Venezuela's time, wherever this machine is. Venezuela has no summer time. */
const OFFSET = '-04:00'
const OFFSET_MS = -4 * 3_600_000
export const DAY_MS = 86_400_000

export const hoursAgo = (hours: number) => new Date(Date.now() - hours * 3_600_000).toISOString()
export const inDays = (days: number) => new Date(Date.now() + days * DAY_MS).toISOString()

/** A date whose UTC fields show the time in Venezuela. */
const onTheWall = (moment: string | number) => new Date(new Date(moment).getTime() + OFFSET_MS)

export const storeDayOf = (moment: string | number) => onTheWall(moment).toISOString().slice(0, 10)
export const storeHourOf = (moment: string) => onTheWall(moment).getUTCHours()

const clock = new Intl.DateTimeFormat('es-VE', {
  timeZone: 'America/Caracas',
  day: '2-digit',
  month: '2-digit',
  year: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
  hourCycle: 'h23',
})
/** "03/01/2027, 08:30" in Venezuela's time, for texts that are written here. */
export const storeMomentOf = (moment: string) => clock.format(new Date(moment))

/** The moment of "2027-01-03T08:30" in Venezuela's time. A text with a time zone keeps its own. */
export const storeInstantOf = (moment: string | null | undefined): string | undefined =>
  storeTime(moment)?.toISOString()

const instantOf = (bound: string, time: string) =>
  new Date(/^\d{4}-\d{2}-\d{2}$/.test(bound) ? `${bound}T${time}${OFFSET}` : bound).toISOString()

/** The first and the last moment of a plain day; an exact moment stays as it is. */
export const startOf = (bound: string) => instantOf(bound, '00:00:00.000')
export const endOf = (bound: string) => instantOf(bound, '23:59:59.999')

/** The period of a report: by default, the last 30 days and today. */
export const periodOf = ({ from, to }: ReportRange): Required<ReportRange> => ({
  from: startOf(from || storeDayOf(Date.now() - 30 * DAY_MS)),
  to: endOf(to || storeDayOf(Date.now())),
})

/** The start of the day, week (from Monday), fortnight or month that a moment belongs to. */
export function bucketOf(moment: string, interval = 'day'): string {
  const date = onTheWall(moment)
  const day = date.getUTCDate()
  const firstDays: Record<string, number> = {
    week: day - ((date.getUTCDay() + 6) % 7),
    quincena: day > 15 ? 16 : 1,
    month: 1,
  }
  date.setUTCDate(firstDays[interval] ?? day)
  return startOf(date.toISOString().slice(0, 10))
}
