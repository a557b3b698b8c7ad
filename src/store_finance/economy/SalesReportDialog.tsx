/*
 * Lets the user pick a kind of sales report and a period, then fetches the data and saves it as a
 * PDF. The outer dialog is just a frame; the choices and the export live in `ReportChoice`. On
 * export the period becomes a range, the range goes to the matching report query, and the answer
 * goes to the matching PDF writer.
 */
import { useEffect, useState } from 'react'
import { DayFields } from '@/core/dates/DayFields'
import { instantsOf, PERIOD_NAMES, rangeOf } from '@/core/dates/dayRange'
import { preloadPdf } from '@/core/files/pdf'
import { useExport } from '@/core/files/useExport'
import type { DialogControl } from '@/core/screens/dialogPile'
import { salesReports } from '@/store/money/salesReports'
import type { Store } from '@/store/records'
import { Button } from '@/ui/Button'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { SelectField } from '@/ui/fields/SelectField'
import { Dialog } from '@/ui/overlays/Dialog'
import { exportSalesReportDetailPdf, exportSalesReportSummaryPdf } from '../files/salesReportPdf'

/**
 * `as const` keeps the values as literal types, from which the state of `ReportChoice` takes its
 * type. A mode added here is thereby accepted there, but `write` treats whatever isn't 'summary'
 * as the detailed report.
 */
const MODES = [
  { value: 'summary', label: 'Resumen' },
  { value: 'detail', label: 'Detalle completo' },
] as const
/**
 * The named periods take their labels from `PERIOD_NAMES`, so they read the same as elsewhere.
 * 'custom' has no fixed range and needs the two typed dates.
 */
const PERIODS = [
  ...(['today', 'yesterday', 'this_week', 'this_month'] as const).map((value) => ({
    value,
    label: PERIOD_NAMES[value],
  })),
  { value: 'custom' as const, label: 'Rango personalizado' },
]

/** Asks which sales report to save. Each opening begins with today's summary. */
export function SalesReportDialog({ store, ...control }: DialogControl & { store: Store }) {
  return (
    <Dialog {...control} title="Informe de Ventas" note="Exportar informe">
      <ReportChoice store={store} onClose={control.onClose} />
    </Dialog>
  )
}

/**
 * The state sits inside the dialog's content rather than beside it, so it begins afresh whenever
 * that content is mounted.
 */
function ReportChoice({ store, onClose }: { store: Store; onClose: () => void }) {
  const [mode, setMode] = useState<(typeof MODES)[number]['value']>('summary')
  const [period, setPeriod] = useState<(typeof PERIODS)[number]['value']>('today')
  // Kept apart from `period`, so typed dates survive a switch to 'today' and back.
  const [typed, setTyped] = useState({ from: '', to: '' })
  // Starts loading the PDF code when the choices appear, so that part of the wait is over by the
  // time of the export.
  useEffect(preloadPdf, [])
  const report = useExport({
    async write() {
      // Typed dates are passed on as they are, and the button stays disabled until both are filled
      // in. A named period is first worked out by `rangeOf` at the time of the click, not when the
      // dialog was opened.
      const range = period === 'custom' ? typed : instantsOf(rangeOf(period))
      if (mode === 'summary') {
        const summary = await salesReports.economy(store.id, { ...range, interval: 'day' })
        await exportSalesReportSummaryPdf(store, range, summary)
      } else {
        const orders = await salesReports.orders(store.id, { ...range, status: 'all' })
        await exportSalesReportDetailPdf(store, range, orders)
      }
      // Reached just when the file was written. An error in the query or the PDF skips it, so the
      // dialog stays open with the choices as they were.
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
