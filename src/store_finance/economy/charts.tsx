/*
 * Turns the economy summary into charts: sales against purchases over time, then the period's
 * money split by use, category, payment method and seller. Amounts from the server pass through
 * `toNumber` or `paymentSlicesOf` before they are drawn. Sections that may lack data show a
 * sentence in place of an empty chart. `Shares` gives the doughnut charts a common card.
 */
import { storeClock } from '@/core/dates/venezuela'
import { ExportableCard } from '@/core/files/ExportableCard'
import { formatDate, formatUsd } from '@/core/format'
import { DEFAULT_BS_PER_USD, PLATFORM_FIRES_PER_USD } from '@/core/money/fiat'
import { positive, toNumber } from '@/core/numbers'
import { Chart, DoughnutChart, type Slice } from '@/core/screens/Chart'
import type { DashboardTabProps } from '@/store/dashboard'
import type { EconomySummary } from '@/store/money/reportRecords'
import { EconomyCard } from './EconomyCard'
import { paymentSlicesOf } from './figures'

const NoData = ({ children }: { children: string }) => (
  <p className="my-auto py-10 text-center text-soft">{children}</p>
)

export function Trend({ summary, slug }: { summary: EconomySummary; slug: string }) {
  const title = 'Tendencia: Ventas vs Compras'
  // The sales buckets set the axis. Purchases are read at the same position, not matched by date,
  // so both series must list the same buckets in the same order. A position without a purchase
  // goes through `toNumber` like the others.
  const sales = summary.series?.sales ?? []
  const days = sales.map(({ bucket }) => formatDate(storeClock(bucket)))
  // Dates are shown as 05/03/2025, so `slice(6)` is the year and `slice(0, 5)` the day and month.
  // If the first and last day share a year, the labels shorten to 05/03; from 28/12/2024 to
  // 03/01/2025 they keep it. Comparing the ends is enough for days in order. With no days both
  // sides are undefined, hence equal, and the labels are empty.
  const isOfOneYear = days[0]?.slice(6) === days.at(-1)?.slice(6)
  return (
    <ExportableCard
      title={title}
      note={summary.interval}
      fileName={`store-economy-ventas-vs-compras-${slug || 'store'}.svg`}
    >
      <Chart
        title={title}
        className="h-44"
        format={formatUsd}
        labels={isOfOneYear ? days.map((day) => day.slice(0, 5)) : days}
        series={[
          {
            name: 'Ventas (USD)',
            kind: 'area',
            colour: 'good',
            values: sales.map(({ total_usdt }) => toNumber(total_usdt)),
          },
          {
            name: 'Compras (USD)',
            kind: 'area',
            colour: 'accent',
            values: sales.map((_, at) =>
              toNumber(summary.series?.purchases?.[at]?.total_cost_usdt),
            ),
          },
        ]}
      />
    </ExportableCard>
  )
}

/**
 * The sentence replaces the chart just when the caller gives `empty` and there are no slices. The
 * cost card gives none, as its four slices are always there, even at zero.
 */
function Shares({
  title,
  note,
  empty,
  ...chart
}: {
  title: string
  note: string
  empty?: string
  slices: Slice[]
  hole: number
}) {
  return (
    <EconomyCard {...{ title, note }}>
      {empty && chart.slices.length === 0 ? (
        <NoData>{empty}</NoData>
      ) : (
        <DoughnutChart {...chart} title={title} format={formatUsd} />
      )}
    </EconomyCard>
  )
}

const slice = (name: string, amount: unknown): Slice => ({ name, value: toNumber(amount) })

/** The period's money by use, product, way of payment and seller. */
export function Breakdowns({
  summary,
  dashboard,
}: DashboardTabProps & { summary: EconomySummary }) {
  const { kpis, fx } = summary
  // A missing list counts as no staff. The bars share the chart's height, so more than five
  // sellers get the taller one: five fit in `h-36`, six use `h-72`.
  const staff = summary.by_staff ?? []
  // Needed to bring payments in different currencies to dollars, so that their slices can be
  // compared. The summary's own rate comes first; `positive` turns a zero or missing one into
  // null, and `??` then moves on to the dashboard's rate and at last to the constant.
  const rates = {
    bs: positive(fx?.ves_per_usd) ?? dashboard.vesPerUsdt ?? DEFAULT_BS_PER_USD,
    fires: dashboard.firesPerUsdt ?? PLATFORM_FIRES_PER_USD,
  }
  return (
    <>
      <Shares
        title="Distribución de Costos (USD)"
        note="Totales en el periodo"
        hole={75}
        slices={[
          slice('Ventas', kpis?.total_sales_usdt),
          slice('COGS', kpis?.cogs_usdt),
          slice('Comisión', kpis?.commission_usdt),
          slice('Compras', kpis?.purchases_total_usdt),
        ]}
      />
      <Shares
        title="Ventas por Categoría"
        note="Top 10"
        empty="Sin datos de categoría"
        hole={65}
        slices={(summary.by_category ?? []).map(({ category, total_usdt }) =>
          slice(category || 'Sin categoría', total_usdt),
        )}
      />
      <Shares
        title="Métodos de Pago Utilizados"
        note="Volumen por moneda"
        empty="Sin datos de pago"
        hole={0}
        slices={paymentSlicesOf(summary.by_payment_method ?? [], rates)}
      />
      <EconomyCard title="Rendimiento por Staff / Vendedor" note="Ventas totales (USD)">
        {staff.length === 0 ? (
          <NoData>Sin datos de staff</NoData>
        ) : (
          <Chart
            isHorizontal
            title="Ventas por vendedor"
            className={staff.length > 5 ? 'h-72' : 'h-36'}
            format={formatUsd}
            labels={staff.map(({ staff_name }) => staff_name || '-')}
            series={[
              { name: 'Ventas (USD)', values: staff.map(({ total_usdt }) => toNumber(total_usdt)) },
            ]}
          />
        )}
      </EconomyCard>
    </>
  )
}
