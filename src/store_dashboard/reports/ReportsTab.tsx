/*
 * Draws the analytics screen of one store and holds its choices: the period and the custom days
 * come from the address, the type of order from the dashboard. These are turned into one filter,
 * which feeds both the queries behind the panels and the CSV export, so the files cover the same
 * period and type as the screen. Changing a control changes the address or the dashboard's state;
 * the next render then works out a new range, and with it new query keys.
 */
import { Download } from 'lucide-react'
import { DayFields } from '@/core/dates/DayFields'
import { rangeOf } from '@/core/dates/dayRange'
import { dayNote } from '@/core/dates/venezuela'
import { useExport } from '@/core/files/useExport'
import { useListAddress } from '@/core/links/useListAddress'
import type { DashboardTabProps } from '@/store/dashboard'
import { REPORT_INTERVALS, type ReportInterval, reportRangeOf } from '@/store/money/reportPeriod'
import { REPORT_TYPES } from '@/store/orders/orderStatus'
import { saveReportFiles } from '@/store_finance/saveReportFiles'
import { Badge, Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { SelectField } from '@/ui/fields/SelectField'
import { TabTitle } from '@/ui/TabTitle'
import { CashCard } from '../dayClose/CashCard'
import { FinancialResult, KeyFigures } from './KeyFigures'
import { PacePanel } from './PacePanel'
import { Products, Sellers } from './rankings'
import { Hours, SalesPanels } from './salesPanels'
import { useReports } from './useReports'

/** A store's sales and profit in a period. Period and type of order are kept in the address. */
export function ReportsTab({ dashboard }: DashboardTabProps) {
  const { store, access, reportType, vesPerUsdt } = dashboard
  // The period is plain text here, since an address can hold anything; it is checked against the
  // known intervals below. Empty days mean that none was chosen.
  const { filters, setFilters } = useListAddress('reports', {
    filters: { period: 'day', from: '', to: '' },
  })
  // `typed` keeps the two days exactly as the address has them, for the date fields to show. The
  // defaults filled in below go only into `range`, so the user never sees a first day that nobody
  // typed.
  const { period: asked, ...typed } = filters
  // An address that was edited or is out of date may name an unknown period. The search finds
  // nothing then and the day is used, so `period` is a valid interval from here on.
  const period = REPORT_INTERVALS.find(({ value }) => value === asked)?.value ?? 'day'
  // With a custom period of from '' and to '2025-03-31', the range is 2000-01-01 to 2025-03-31. An
  // empty last day becomes undefined, not '', so that no empty date is passed on.
  const range =
    period === 'custom'
      ? // Without a first day, sales would be read for today and the profit for all years.
        { from: typed.from || '2000-01-01', to: typed.to || undefined }
      : reportRangeOf(period)
  const choosePeriod = (chosen: ReportInterval) => {
    // The address gets both days, so that a link to these figures keeps its period.
    const isFirst = chosen === 'custom' && !typed.from && !typed.to
    // The last 30 days are filled in only when both days are empty. If one was typed before,
    // `isFirst` is false, the spread adds nothing and the typed day stays as it was.
    setFilters({ period: chosen, ...(isFirst && rangeOf('last_30_days')) })
  }
  // An undefined type stands for all orders; the select field has to show it as 'all' and turn it
  // back when chosen.
  const filter = { ...range, type: reportType }
  // The period goes along beside the dates because the series are also split into intervals, which
  // two dates alone don't tell.
  const reports = useReports(store.id, period, filter)
  const files = useExport({
    write: () => saveReportFiles(store, period, filter),
    success: 'CSVs exportados con éxito',
    failure: 'No se pudo exportar el set completo de CSVs',
  })

  return (
    <>
      <TabTitle
        title="Centro analítico pro"
        note="Ventas, utilidad, caja, egresos y ritmo operativo en una sola vista ejecutiva."
      >
        <Badge tone="accent">Criterio: ventas cobradas y datos auditables</Badge>
      </TabTitle>
      <div className="grid grid-cols-2 items-start gap-2 sm:flex sm:flex-wrap">
        <SelectField
          isLabelHidden
          label="Período"
          hint={period !== 'custom' && dayNote()}
          options={REPORT_INTERVALS}
          value={period}
          onChange={choosePeriod}
        />
        {period === 'custom' && (
          <div className="col-span-2 max-sm:order-1">
            <DayFields value={typed} onChange={setFilters} />
          </div>
        )}
        <SelectField
          isLabelHidden
          label="Tipo de orden"
          options={[{ value: 'all', label: 'Todos los tipos' }, ...REPORT_TYPES]}
          value={reportType ?? 'all'}
          onChange={(type) => dashboard.setReportType(type === 'all' ? undefined : type)}
        />
        <Button
          look="quiet"
          icon={<Download />}
          isBusy={files.isRunning}
          onClick={files.run}
          className="col-span-2 max-sm:order-2 sm:ml-auto"
        >
          Exportar CSV
        </Button>
      </div>
      {!access.canManageInvoices && (
        <Notice>
          Modo lectura: puedes analizar toda la operación, pero no modificar facturas desde este
          módulo.
        </Notice>
      )}
      <div className="@container grid gap-4">
        <div className="grid gap-4 @3xl:grid-cols-3">
          <CashCard dashboard={dashboard} />
          <PacePanel kpi={reports.kpi} />
        </div>
        <div className="relative">
          {/* It stands in the gap between two cards, so that nothing moves. */}
          <p role="status" className="absolute -top-4 left-4 text-note leading-4 text-soft">
            {Object.values(reports).some(({ isLoading }) => isLoading) &&
              'Refrescando analítica ejecutiva...'}
          </p>
          <KeyFigures {...{ reports, vesPerUsdt }} isOfOneType={reportType !== undefined} />
        </div>
        <div className="grid grid-cols-1 gap-4 @3xl:grid-cols-2">
          <SalesPanels reports={reports} />
          <Hours hours={reports.hours} />
          <FinancialResult economy={reports.economy} />
          <Products products={reports.products} />
          <Sellers sellers={reports.sellers} />
        </div>
      </div>
    </>
  )
}
