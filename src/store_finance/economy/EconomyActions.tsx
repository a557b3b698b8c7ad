/*
 * The row of actions above a store's economy: read again, export and open reports. The exports
 * share a local `ExportButton`, which runs a job through `useExport` and shows it as busy. Code
 * for the PDFs and for the sales dialog is loaded apart from this module, and data missing from
 * the query cache is fetched when a job needs it.
 */
import { useQueryClient } from '@tanstack/react-query'
import { RefreshCw } from 'lucide-react'
import { Link } from 'react-router'
import { dayOf } from '@/core/dates/dayRange'
import { type Export, useExport } from '@/core/files/useExport'
import { paths } from '@/core/links/paths'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { loadCode } from '@/core/screens/loadCode'
import { Button, buttonClass } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { exportEconomyCsvs } from './exportEconomyCsvs'
import { economyQueries } from './queries'
import type { Economy } from './useEconomy'

const SalesReportDialog = lazyPart(() =>
  import('./SalesReportDialog').then((m) => m.SalesReportDialog),
)
/**
 * A dynamic import, so the PDF code isn't part of this screen's first load. The profit and loss
 * and the balance share it.
 */
const loadStatements = () => loadCode(() => import('../files/statementPdfs'))

const SMALL = { look: 'quiet', size: 'small' } as const

/**
 * Each button has its own `useExport`, so one running export doesn't mark the others as busy.
 * Whatever isn't named here, such as `write`, `success` and `failure`, is passed on as the job.
 */
function ExportButton({
  children,
  disabled,
  ...job
}: Export & { children: string; disabled?: boolean }) {
  const { run, isRunning } = useExport(job)
  return (
    <Button {...SMALL} disabled={disabled} isBusy={isRunning} onClick={run}>
      {children}
    </Button>
  )
}

/** The buttons that read the period again, or save it as a file. */
export function EconomyActions({ economy }: { economy: Economy }) {
  const { store, range, summary } = economy
  const queryClient = useQueryClient()
  const dialogs = useDialogPile<{ salesReport: void }>()

  // `ensureQueryData` takes a list from the cache if it is there and fetches it otherwise. The
  // three waits run side by side, and if one fails `Promise.all` rejects, so no partial PDF is
  // written. The summary isn't awaited: the button stays disabled until its `kpis` have arrived.
  const saveProfitAndLoss = async () => {
    // Waits for all lists, as one that is still unread would be printed as empty.
    const [{ exportProfitAndLossPdf }, expenses, topProducts] = await Promise.all([
      loadStatements(),
      queryClient.ensureQueryData(economyQueries.expenses(store.id, range)),
      queryClient.ensureQueryData(economyQueries.topProducts(store.id, range)),
    ])
    await exportProfitAndLossPdf(store, { summary: summary.data ?? {}, expenses, topProducts })
  }
  // A balance is drawn up for one day, the end of the range, or `dayOf()` when the range has no
  // end. It doesn't use the summary, which is why its button isn't disabled without `kpis`.
  const saveBalance = async () =>
    (await loadStatements()).exportManagementBalancePdf(store, range.to || dayOf())

  return (
    <div className="flex flex-wrap items-center gap-2">
      <IconButton
        label="Actualizar"
        icon={<RefreshCw className={cx(summary.isFetching && 'motion-safe:animate-spin')} />}
        onClick={economy.refresh}
      />
      <ExportButton
        disabled={!summary.data?.kpis}
        write={() => exportEconomyCsvs(economy, queryClient)}
        success="CSVs exportados"
        failure="No se pudo exportar CSV"
      >
        Exportar CSV
      </ExportButton>
      <Link to={paths.batchClose(store.slug)} className={buttonClass(SMALL)}>
        Informe de cierre de lote
      </Link>
      <ExportButton
        disabled={!summary.data?.kpis}
        write={saveProfitAndLoss}
        failure="No se pudo exportar P&L en PDF"
      >
        Exportar P&L (PDF)
      </ExportButton>
      <ExportButton write={saveBalance} failure="No se pudo exportar Balance en PDF">
        Exportar Balance (PDF)
      </ExportButton>
      <Button {...SMALL} onClick={() => dialogs.open('salesReport')}>
        Informe de Ventas (PDF)
      </Button>
      <PiledDialog of={dialogs} name="salesReport">
        {(control) => <SalesReportDialog {...control} store={store} />}
      </PiledDialog>
    </div>
  )
}
