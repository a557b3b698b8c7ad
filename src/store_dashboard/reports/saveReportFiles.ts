/*
 * Loads the export code only when an export is asked for, then waits for it, so that a failure of
 * either step reaches the caller.
 */
import { loadCode } from '@/core/loadCode'
import type { Store } from '@/store/records'
import type { ReportFilter } from '@/store/reportRecords'

export async function saveReportFiles(store: Store, reportInterval: string, filter: ReportFilter) {
  const { exportReportsCsvFromApi } = await loadCode(
    () => import('@/store_finance/exportReportsCsvFromApi'),
  )
  await exportReportsCsvFromApi({ store, reportInterval, filter })
}
