/*
 * Ranks products and sellers by drawing the rows of a report twice in one panel: as horizontal
 * bars, then as a short list with more figures. The shared component knows nothing about its rows;
 * each ranking passes functions that pick the name, the bar values and the text of a line. Rows
 * are shown in the order in which the report gives them, as nothing here sorts them.
 */
import type { ReactNode } from 'react'
import { formatCount, formatPercent, formatUsd } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { Chart } from '@/core/screens/Chart'
import { partOf, type Read } from '@/ui/lists/Loaded'
import { Nothing, Panel } from './Panel'
import type { Reports } from './useReports'

/**
 * The most bars in a chart; the count beside the title is taken after this cut.
 */
const IN_CHART = 8
/**
 * The most lines under the chart. It also decides the chart's height: up to four rows get the low
 * one, five to eight the tall one.
 */
const IN_LIST = 4

/** The first rows of a report as bars, and the top ones with their figures. */
function Ranking<Row>({
  read,
  empty,
  unnamed,
  nameOf,
  bars,
  lineOf,
  ...panel
}: {
  title: string
  note: string
  read: Read<Row[]>
  /**
   * Shown in place of both chart and list when the report was read but has no rows.
   */
  empty: string
  /** The label of a row without a name. */
  unnamed: string
  /**
   * An empty name counts as missing too. The chart then shows `unnamed`, the list a dash.
   */
  nameOf: (row: Row) => string | null | undefined
  /**
   * Each key is a series' name in the chart, and the order matters: the first series gets the
   * accent colour, the others the good one. Values may be of any kind, as they go through
   * `toNumber` before they are drawn.
   */
  bars: Record<string, (row: Row) => unknown>
  lineOf: (row: Row) => { detail: string; amount: ReactNode }
}) {
  // Cutting here and not in the chart keeps the title's count true: 20 rows give 'Top 8', 3 rows
  // give 'Top 3'. Before there is data, no count is shown.
  const top = partOf(read, (rows) => rows.slice(0, IN_CHART))
  return (
    <Panel {...panel} aside={top.data && `Top ${top.data.length}`} read={top} height="h-96">
      {(rows) =>
        rows.length === 0 ? (
          <Nothing>{empty}</Nothing>
        ) : (
          <>
            <Chart
              isHorizontal
              title={panel.title}
              className={rows.length > IN_LIST ? 'h-72' : 'h-44'}
              labels={rows.map((row) => nameOf(row) || unnamed)}
              format={formatUsd}
              series={Object.entries(bars).map(([name, amountOf], at) => ({
                name,
                values: rows.map((row) => toNumber(amountOf(row))),
                colour: at === 0 ? 'accent' : 'good',
              }))}
            />
            <ul className="divide-y divide-line">
              {rows.slice(0, IN_LIST).map((row, at) => {
                // The list takes the same rows as the chart, from the start, so its lines match
                // the first bars.
                const { detail, amount } = lineOf(row)
                // The position serves as key because the generic row type promises no id.
                return (
                  <li key={at} className="flex items-center justify-between gap-3 py-2">
                    <div className="min-w-0">
                      <div className="truncate font-semibold">{nameOf(row) || '-'}</div>
                      <div className="text-note text-faint">{detail}</div>
                    </div>
                    <div className="text-right font-semibold">{amount}</div>
                  </li>
                )
              })}
            </ul>
          </>
        )
      }
    </Panel>
  )
}

/**
 * A product without a name goes by its SKU. The profit under the income is coloured by its sign:
 * only a value below zero is shown as bad, so a profit of exactly 0 still looks good.
 */
export const Products = ({ products }: Pick<Reports, 'products'>) => (
  <Ranking
    title="Inteligencia de productos"
    note="Ingresos y utilidad de los productos que sostienen la tienda."
    read={products}
    empty="Sin productos vendidos."
    unnamed="Producto"
    nameOf={(row) => row.product_name || row.product_sku}
    bars={{ 'Ingresos USD': (row) => row.gross_usdt, 'Utilidad USD': (row) => row.profit_usdt }}
    lineOf={({ units_sold, profit_margin, gross_usdt, profit_usdt }) => ({
      detail: `${toNumber(units_sold).toLocaleString('es-VE')} uds · margen ${formatPercent(profit_margin)}`,
      amount: (
        <>
          {formatUsd(gross_usdt)}
          <div className={toNumber(profit_usdt) < 0 ? 'text-note text-bad' : 'text-note text-good'}>
            {formatUsd(profit_usdt)}
          </div>
        </>
      ),
    })}
  />
)

/**
 * With a single series, the bars have only the accent colour. A seller without a display name goes
 * by the username.
 */
export const Sellers = ({ sellers }: Pick<Reports, 'sellers'>) => (
  <Ranking
    title="Staff / fuerza de ventas"
    note="Quién sostiene el volumen y cuántos tickets está cerrando."
    read={sellers}
    empty="Carga de vendedores no disponible."
    unnamed="Staff"
    nameOf={(row) => row.seller_display_name || row.seller_username}
    bars={{ 'Ventas USD': (row) => row.total_usdt }}
    lineOf={({ order_count, commission_usdt, total_usdt }) => ({
      detail: `${formatCount(order_count)} tickets · comisión plataforma ${formatUsd(commission_usdt)}`,
      amount: formatUsd(total_usdt),
    })}
  />
)
