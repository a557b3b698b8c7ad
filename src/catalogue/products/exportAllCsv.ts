import { runExport } from '@/core/files/useExport'
import { pause } from '@/core/pause'
import type { Dashboard } from '@/store/dashboard'
import { reportRangeOf } from '@/store/money/reportPeriod'
import { saveReportFiles } from '@/store_finance/saveReportFiles'
import { toast } from '@/ui/overlays/toast'

/** The pause between downloads: browsers drop one that follows too soon. */
const PAUSE_MS = 180

/** Exports the catalogue's files one after the other, then today's reports to users who may read them. */
export async function handleExportAllCsv(
  { store, access, reportType }: Dashboard,
  catalogueWriters: readonly (() => unknown)[],
): Promise<void> {
  toast.success('Exportando CSVs...')
  const isCatalogueSaved = await runExport({
    async write() {
      for (const writeFile of catalogueWriters) {
        await writeFile()
        await pause(PAUSE_MS)
      }
    },
    failure: 'No se pudo exportar todos los CSV',
  })
  if (!isCatalogueSaved) return
  await runExport({
    write: async () =>
      access.canAccessReportsTab &&
      saveReportFiles(store, 'day', { ...reportRangeOf('day'), type: reportType }),
    success: 'CSVs exportados',
    failure: 'No se pudo exportar CSV',
  })
}
