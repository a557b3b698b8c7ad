/*
 * Draws the sales charts of a report period: the trend with profit and expenses, two doughnuts of
 * shares, and sales by hour. Each panel gets its own read, so one can show its figures while
 * another still loads. The trend is the exception, as it joins two reports by the start of each
 * interval. Amounts pass through `toNumber` before they reach a chart.
 */
import { storeClock } from '@/core/dates/venezuela'
import { countOf, formatDate, formatUsd, toDate } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { Chart, DoughnutChart, type Slice } from '@/core/screens/Chart'
import type { EconomySummary, SalesSeriesPoint } from '@/store/money/reportRecords'
import { partOf, type Read } from '@/ui/lists/Loaded'
import { Nothing, Panel } from './Panel'
import type { Reports } from './useReports'

/**
 * A type that isn't listed here is shown under its own code, and a row with no type as 'Otro'.
 */
const TYPE_NAMES: Record<string, string> = {
  dine_in: 'Salón',
  pickup: 'Pickup',
  delivery: 'Delivery',
}

export function SalesPanels({
  reports: { kpi, overview, economy, expenses },
}: {
  reports: Reports
}) {
  // Once the key figures have come without totals, one message takes the place of all three
  // panels. While they are still loading, `kpi.data` is undefined and the panels are drawn with
  // their own loading state.
  if (kpi.data && !kpi.data.totals) {
    return (
      <div className="col-span-full">
        <Nothing>No se encontraron ventas para este rango.</Nothing>
      </div>
    )
  }
  return (
    <>
      <Panel
        title="Salud del negocio"
        note="Ventas, utilidad real y drenaje por gastos."
        aside={overview.data && countOf(overview.data.length, 'periodo')}
        read={overview}
        height="h-70"
        className="col-span-full"
      >
        {(rows) => <Health rows={rows} economy={economy.data} />}
      </Panel>
      <Shares
        title="Mix de ventas"
        aside="por tipo"
        empty="Sin composición disponible."
        read={partOf(kpi, ({ by_type }) =>
          (by_type ?? []).map(({ type, total_usdt }) => ({
            name: type ? (TYPE_NAMES[type] ?? type) : 'Otro',
            value: toNumber(total_usdt),
          })),
        )}
      />
      <Shares
        title="Gastos por categoría"
        aside="top 6"
        empty="No hay gastos en el periodo."
        read={partOf(expenses, (rows) =>
          rows.slice(0, 6).map(({ category, total_usdt }) => ({
            name: category || 'Sin categoría',
            value: toNumber(total_usdt),
          })),
        )}
      />
    </>
  )
}

/**
 * Sales set the intervals of the chart. `economy` is optional because it is a separate report: the
 * sales curve is drawn without waiting for it.
 */
function Health({ rows, economy }: { rows: SalesSeriesPoint[]; economy?: EconomySummary }) {
  if (rows.length === 0) return <Nothing>Sin datos para graficar.</Nothing>
  // Keyed by the time in milliseconds, as a Map compares Date objects by identity and would never
  // find an equal one. It also lets two spellings of the same moment match.
  const spentAt = new Map(
    economy?.series?.expenses?.map((row) => [toDate(row.bucket)?.getTime(), row.total_usdt]),
  )
  // Expenses of an interval that has no row in the sales are not drawn, since only sales rows are
  // looked up. A start that can't be read as a date counts as 0 spent.
  const spentIn = ({ bucket }: SalesSeriesPoint) => {
    const start = toDate(bucket)
    return start ? toNumber(spentAt.get(start.getTime())) : 0
  }
  // Sales of 100 with a commission of 10 and expenses of 20 leave 70. The result may be below
  // zero.
  const leftIn = (row: SalesSeriesPoint) =>
    toNumber(row.total_usdt) - toNumber(row.commission_usdt) - spentIn(row)
  return (
    <>
      <Chart
        title="Salud del negocio"
        labels={rows.map(({ bucket }, at) => formatDate(storeClock(bucket)) || `#${at + 1}`)}
        format={formatUsd}
        series={[
          { name: 'Ventas USD', values: rows.map(({ total_usdt }) => toNumber(total_usdt)) },
          { name: 'Utilidad real USD', values: rows.map(leftIn), kind: 'area', colour: 'good' },
          { name: 'Gastos USD', values: rows.map(spentIn), kind: 'line', colour: 'bad' },
        ]}
      />
      <p className="text-note text-faint">La curva de utilidad no descuenta el costo de venta.</p>
    </>
  )
}

/**
 * A doughnut of named amounts, or the `empty` text when the read gave no slices. The caller makes
 * the slices with `partOf`, so the panel still sees the state of the original read.
 */
function Shares({
  empty,
  ...panel
}: {
  title: string
  aside: string
  empty: string
  read: Read<Slice[]>
}) {
  return (
    <Panel {...panel} height="h-36">
      {(slices) =>
        slices.length > 0 ? (
          <DoughnutChart title={panel.title} slices={slices} format={formatUsd} />
        ) : (
          <Nothing>{empty}</Nothing>
        )
      }
    </Panel>
  )
}

/**
 * The hours 0 to 23, made once, since they are the same for any report.
 */
const HOURS = Array.from({ length: 24 }, (_, hour) => hour)

/**
 * The report may leave out hours, so the chart goes through all 24 and looks up each one. Labels
 * and values are both made from `HOURS` and so stay in step. The hour is converted before it is
 * compared, because `===` would not match the text '9' with the number 9.
 */
export function Hours({ hours }: Pick<Reports, 'hours'>) {
  return (
    <Panel
      title="Ritmo horario"
      note="Cómo se comporta la caja por franjas del día."
      aside="24 horas"
      read={hours}
      height="h-72"
    >
      {(rows) => (
        <Chart
          title="Ritmo horario"
          className="h-72"
          labels={HOURS.map((hour) => `${String(hour).padStart(2, '0')}:00`)}
          format={formatUsd}
          series={[
            {
              name: 'Ventas USD por hora',
              values: HOURS.map((hour) =>
                toNumber(rows.find((row) => toNumber(row.hour_of_day) === hour)?.total_usdt),
              ),
            },
          ]}
        />
      )}
    </Panel>
  )
}
