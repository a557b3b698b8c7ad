/*
 * Draws the summary of all expenses: three totals, four charts and the latest rows. The statistics
 * are computed once per render and passed to chartsOf, which settles each chart's order and names.
 * plotOf then reshapes three of those lists for Chart, while the doughnut takes its slices as name
 * and value pairs. The table bypasses the statistics and gets its rows from gastos through
 * latestOf.
 */
import { DollarSign, ReceiptText, Store } from 'lucide-react'
import { ExportableCard } from '@/core/files/ExportableCard'
import { formatCount, formatUsd } from '@/core/format'
import { Chart, DoughnutChart, type Series } from '@/core/screens/Chart'
import { Section } from '@/ui/Card'
import { DataTable } from '@/ui/lists/DataTable'
import { atHand } from '@/ui/lists/Loaded'
import { IconStat } from '../planner/IconStat'
import { EXPENSE_COLUMNS } from './columns'
import { useMarketingExpenses } from './MarketingExpensesProvider'
import { type Amounts, chartsOf, latestOf } from './overview'

/**
 * These are the same column objects that the full list uses, so a date or an amount looks alike in
 * both tables.
 */
const LATEST_COLUMNS = [EXPENSE_COLUMNS.date, EXPENSE_COLUMNS.description, EXPENSE_COLUMNS.usd]

/**
 * Splits the pairs into two arrays whose positions must match: [['ENERO', 0.3], ['ABRIL', 60.3]]
 * gives the labels ENERO and ABRIL and the values 0.3 and 60.3. The type leaves out values because
 * they are filled in here from the amounts.
 */
const plotOf = (amounts: Amounts, series: Omit<Series, 'values'>) => ({
  labels: amounts.map(([name]) => name),
  series: [{ ...series, values: amounts.map(([, usd]) => usd) }],
  format: formatUsd,
  className: 'h-80',
})

export function ExpenseOverviewTab() {
  const { gastos, getEstadisticas } = useMarketingExpenses()
  // Each call adds up all rows again, so one result serves both the totals and the charts.
  const statistics = getEstadisticas()
  const { totalGastosUSD, totalTiendas, totalGastos } = statistics
  // These lists are ready to show: locations in capitals, months without a sum left out, and at
  // most ten stores, with long names cut. Their order is final too, so the charts must be given
  // them as they are.
  const { categories, locations, months, stores } = chartsOf(statistics)
  return (
    <>
      <div className="grid grid-cols-2 gap-2 sm:grid-cols-[3fr_2fr_2fr] sm:gap-4 lg:grid-cols-3">
        <IconStat
          icon={<DollarSign />}
          label="Total Gastos USD"
          value={formatUsd(totalGastosUSD)}
          className="max-sm:col-span-2"
        />
        <IconStat icon={<Store />} label="Total Tiendas" value={formatCount(totalTiendas)} />
        <IconStat icon={<ReceiptText />} label="Registros" value={formatCount(totalGastos)} />
      </div>
      <div className="grid gap-4 lg:grid-cols-2">
        <ExportableCard title="Gastos por Categoría" fileName="mercadeo-gastos-por-categoria.svg">
          <Chart
            title="Gastos por Categoría"
            isColourful
            {...plotOf(categories, { name: 'Gastos USD' })}
          />
        </ExportableCard>
        <ExportableCard
          title="Distribución por Estado"
          fileName="mercadeo-distribucion-por-estado.svg"
        >
          <DoughnutChart
            title="Distribución por Estado"
            isListBelow
            slices={locations.map(([name, value]) => ({ name, value }))}
            format={formatUsd}
          />
        </ExportableCard>
        <ExportableCard title="Evolución Mensual" fileName="mercadeo-evolucion-mensual.svg">
          <Chart
            title="Evolución Mensual"
            {...plotOf(months, { name: 'Gastos Mensuales USD', kind: 'line', colour: 'good' })}
          />
        </ExportableCard>
        <ExportableCard title="Top 10 Tiendas" fileName="mercadeo-top-10-tiendas.svg">
          <Chart title="Top 10 Tiendas" isHorizontal {...plotOf(stores, { name: 'Gastos USD' })} />
        </ExportableCard>
      </div>
      <Section title="Últimos Gastos Registrados" className="mt-2">
        <DataTable
          label="Últimos Gastos Registrados"
          read={atHand(latestOf(gastos))}
          columns={LATEST_COLUMNS}
          keyOf={({ id }) => id}
          empty="Aún no hay gastos"
        />
      </Section>
    </>
  )
}
