import { toDate } from '@/core/format'
import type { ChangelogEntry } from '../records'

const LONG_DAY = new Intl.DateTimeFormat('es-VE', {
  day: '2-digit',
  month: 'long',
  year: 'numeric',
})

export interface DayRun {
  /** Undefined for undated entries at the very top. */
  dateLabel?: string
  entries: ChangelogEntry[]
}

/** Groups entries by local day, in their order. An undated entry stays with the one before it. */
export function runsOfDays(entries: ChangelogEntry[]): DayRun[] {
  const runs: DayRun[] = []
  for (const entry of entries) {
    const date = toDate(entry.created_at)
    const last = runs.at(-1)
    const dateLabel = date ? LONG_DAY.format(date) : last?.dateLabel
    if (last && last.dateLabel === dateLabel) last.entries.push(entry)
    else runs.push({ dateLabel, entries: [entry] })
  }
  return runs
}
