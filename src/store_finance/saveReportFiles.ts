/*
 * Loads the export code only when reports are to be saved, then waits for it; if either step
 * rejects, so does the returned promise.
 */
import { loadCode } from '@/core/screens/loadCode'
import type { ReportFilter } from '@/store/money/reportRecords'
import type { Store } from '@/store/records'

export async function saveReportFiles(store: Store, reportInterval: string, filter: ReportFilter) {
  const { exportReportsCsvFromApi } = await loadCode(
    () => import('./files/exportReportsCsvFromApi'),
  )
  await exportReportsCsvFromApi({ store, reportInterval, filter })
}
