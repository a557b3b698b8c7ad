/*
 * Lets staff pick a kind of sales report and a period, then reads the figures and saves them as a
 * PDF. The outer component is only the dialog's frame; the choices and the export live in the
 * inner one. An export goes in a fixed order: settle the range, read the data for the chosen mode,
 * write the file, close the dialog.
 */
import { useEffect, useState } from 'react'
import { instantsOf, PERIOD_NAMES, rangeOf } from '@/core/dayRange'
import { DayFields } from '@/core/DayFields'
import type { DialogControl } from '@/core/dialogPile'
import { preloadPdf } from '@/core/pdf'
import { useExport } from '@/core/useExport'
import type { Store } from '@/store/records'
import { salesReports } from '@/store/salesReports'
import { Button } from '@/ui/Button'
import { Dialog } from '@/ui/Dialog'
import { SegmentedChoice } from '@/ui/SegmentedChoice'
import { SelectField } from '@/ui/SelectField'
import { exportSalesReportDetailPdf, exportSalesReportSummaryPdf } from './files/salesReportPdf'

const MODES = [
  { value: 'summary', label: 'Resumen' },
  { value: 'detail', label: 'Detalle completo' },
] as const
/**
 * Preset labels come from the shared names. `as const` on "custom" keeps it a literal, so the
 * state below accepts only these five values.
 */
const PERIODS = [
  ...(['today', 'yesterday', 'this_week', 'this_month'] as const).map((value) => ({
    value,
    label: PERIOD_NAMES[value],
  })),
  { value: 'custom' as const, label: 'Rango personalizado' },
]

/** Asks which sales report is wanted, and saves it. Each opening begins with today's summary. */
export function SalesReportDialog({ store, ...control }: DialogControl & { store: Store }) {
  return (
    <Dialog {...control} title="Informe de Ventas" note="Exportar informe">
      <ReportChoice store={store} onClose={control.onClose} />
    </Dialog>
  )
}

/**
 * Apart from the frame so that its state lasts only as long as it is mounted.
 */
function ReportChoice({ store, onClose }: { store: Store; onClose: () => void }) {
  const [mode, setMode] = useState<(typeof MODES)[number]['value']>('summary')
  const [period, setPeriod] = useState<(typeof PERIODS)[number]['value']>('today')
  // Used for the custom period only. Export stays disabled until both ends are filled in.
  const [typed, setTyped] = useState({ from: '', to: '' })
  // Starts loading the PDF code as soon as the choices appear, so less is left to wait for on
  // export. The empty list makes it run on mounting, not on each change.
  useEffect(preloadPdf, [])
  const report = useExport({
    async write() {
      // Typed days are passed on as they are, while a preset is first turned into days and then
      // into instants.
      const range = period === 'custom' ? typed : instantsOf(rangeOf(period))
      if (mode === 'summary') {
        // The summary needs the store's economy by day; the detail below needs the orders
        // themselves, of every status.
        const summary = await salesReports.economy(store.id, { ...range, interval: 'day' })
        await exportSalesReportSummaryPdf(store, range, summary)
      } else {
        const orders = await salesReports.orders(store.id, { ...range, status: 'all' })
        await exportSalesReportDetailPdf(store, range, orders)
      }
      // Reached only when the file has been written. If a read or the PDF throws, the dialog stays
      // open with its choices, ready for another try.
      onClose()
    },
    success: 'PDF exportado',
    failure: 'No se pudo exportar el PDF',
  })
  return (
    <div className="grid gap-4">
      <SegmentedChoice label="Modo de informe" options={MODES} value={mode} onChange={setMode} />
      <SelectField label="Período" options={PERIODS} value={period} onChange={setPeriod} />
      {period === 'custom' && <DayFields value={typed} onChange={setTyped} />}
      <div className="grid grid-cols-2 gap-3">
        <Button look="quiet" onClick={onClose}>
          Cancelar
        </Button>
        <Button
          disabled={period === 'custom' && !(typed.from && typed.to)}
          isBusy={report.isRunning}
          onClick={report.run}
        >
          {report.isRunning ? 'Generando…' : 'Exportar PDF'}
        </Button>
      </div>
    </div>
  )
}
