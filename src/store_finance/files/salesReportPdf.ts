/*
 * Builds two PDFs of a period's sales: a summary from figures already added up, and a detail from
 * the orders themselves. Both open the document with begin, put their tables in reading order and
 * save last, under a name made from the same range. The summary leaves out the tables by day, by
 * seller and by payment method when their part of the EconomySummary is missing or empty. The
 * detail first splits the orders by status, and only the completed ones count towards what was
 * collected.
 */
import { storeClock } from '@/core/dates/venezuela'
import { formatBs, formatUsd } from '@/core/format'
import { positive, toNumber } from '@/core/numbers'
import type { EconomySummary, ReportOrder, ReportRange } from '@/store/money/reportRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import type { Store } from '@/store/records'
import { storeCsvPrefix } from '@/store/storeTraits'
import { dateCell, dollarsCell, evenMomentCell, invoiceCell, typeCell } from './cells'
import { amountBy, collectedRows, isInDollars, paymentCell } from './payments'
import { AMOUNT, noSalesRow, ReportPdf, RIGHT } from './ReportPdf'

const begin = (store: Store, kind: string, { from, to }: ReportRange) =>
  ReportPdf.begin(store, `INFORME DE VENTAS - ${kind}`, [
    `Período: ${dateCell(from)} → ${dateCell(to)}`,
  ])

const fileNameOf = (store: Store, kind: string, { from, to }: ReportRange) =>
  `informe-ventas-${kind}-${storeCsvPrefix(store)}-${from}-${to}.pdf`

/**
 * Makes rows of label, dollars and bolívares. Missing kpis are read as an empty object, so the
 * fixed rows are still there; the rows for sellers and cancellations come in only when they have
 * something to show.
 */
function figuresOf({ kpis: known, fx }: EconomySummary) {
  const kpis = known ?? {}
  const rate = positive(fx?.ves_per_usd)
  // At a rate of 36.5, an amount of 10 USD gets Bs 365 beside it. Without a positive rate the
  // second cell is a dash, as a zero would look like a real amount.
  const inBoth = (amount: unknown) => [
    formatUsd(amount),
    rate ? formatBs(toNumber(amount) * rate) : '-',
  ]
  // Also guards the average below: with 0 completed, the && yields 0 and nothing is divided, while
  // 300 USD over 4 tickets gives 75.
  const completed = toNumber(kpis.order_count_completed)
  const cancelled = toNumber(kpis.order_count_cancelled)
  const toSellers = positive(kpis.seller_commission_usdt)
  return [
    ['Total Ventas (USD)', ...inBoth(kpis.total_sales_usdt)],
    ['Tickets Completados', completed, '-'],
    ['Ticket Promedio', formatUsd(completed && toNumber(kpis.total_sales_usdt) / completed), '-'],
    ['Comisión Plataforma', ...inBoth(kpis.commission_usdt)],
    // Without this line, the profit of a store that pays its sellers couldn't be worked out from the others.
    ...(toSellers ? [['Comisión Vendedores', ...inBoth(toSellers)]] : []),
    ['Costo Vendido (COGS)', ...inBoth(kpis.cogs_usdt)],
    ['Gastos Operativos', ...inBoth(kpis.expenses_usdt)],
    ['Utilidad Neta', ...inBoth(kpis.net_profit_usdt)],
    ['Utilidad Real', ...inBoth(kpis.real_profit_usdt)],
    ...(cancelled ? [['Tickets Anulados', cancelled, formatUsd(kpis.cancelled_total_usdt)]] : []),
  ]
}

function putPayments(pdf: ReportPdf, { by_payment_method: methods }: EconomySummary) {
  // The dollar total is taken first, and total_currency only when that one is zero. Methods
  // without a positive amount get no row.
  const used = (methods ?? [])
    .map((row) => ({ ...row, amount: toNumber(row.total_usdt) || toNumber(row.total_currency) }))
    .filter(({ amount }) => amount > 0)
  if (used.length === 0) return
  // Bolívares and Fuegos have rows of their own but aren't converted into this sum: 40 and 10 in
  // dollar methods beside Bs 365 make 50.
  const dollars = used
    .filter(({ method }) => isInDollars(method))
    .reduce((sum, { total_usdt }) => sum + toNumber(total_usdt), 0)
  // The total is the last row of the same body; each of its cells is an object, so that it can
  // carry the bold style.
  pdf.table('PAGOS POR MÉTODO', {
    head: ['Método', 'Monto recaudado'],
    body: [
      ...used.map(({ label, method, amount }) => [
        label || method || '-',
        amountBy(method, amount),
      ]),
      ['Total recaudado (USD)', `${formatUsd(dollars)} USD`].map((content) => ({
        content,
        styles: { fontStyle: 'bold' as const },
      })),
    ],
    size: 9,
    columnStyles: { 1: RIGHT },
  })
}

/** Saves a period's figures, and its sales by day, seller and way of payment. */
export async function exportSalesReportSummaryPdf(
  store: Store,
  range: ReportRange,
  summary: EconomySummary,
): Promise<void> {
  const pdf = await begin(store, 'RESUMEN', range)
  // Read in the same way as in figuresOf, so the heading names a rate exactly when the amounts
  // beneath it could be converted.
  const rate = positive(summary.fx?.ves_per_usd)
  pdf.figures('MÉTRICAS PRINCIPALES', {
    head: ['Métrica', 'USD', `Equivalente Bs${rate ? ` (a ${formatBs(rate)} por USD)` : ''}`],
    body: figuresOf(summary),
  })
  if (summary.series?.sales?.length) {
    // The profit of a day is its sales less the commission alone: 100 with a commission of 5 gives
    // 95, before costs and expenses.
    pdf.table('VENTAS POR DÍA', {
      head: ['Fecha', 'Tickets', 'Ventas USD', 'Comisión USD', 'Utilidad USD'],
      body: summary.series.sales.map(({ bucket, order_count, total_usdt, commission_usdt }) => [
        dateCell(storeClock(bucket)),
        toNumber(order_count),
        formatUsd(total_usdt),
        formatUsd(commission_usdt),
        formatUsd(toNumber(total_usdt) - toNumber(commission_usdt)),
      ]),
      columnStyles: { 2: RIGHT, 3: RIGHT, 4: RIGHT },
    })
  }
  if (summary.by_staff?.length) {
    pdf.table('VENTAS POR VENDEDOR', {
      head: ['Vendedor', 'Tickets', 'Ventas USD'],
      body: summary.by_staff.map(({ staff_name, order_count, total_usdt }) => [
        staff_name || 'Sistema',
        toNumber(order_count),
        formatUsd(total_usdt),
      ]),
      columnStyles: { 2: AMOUNT },
    })
  }
  putPayments(pdf, summary)
  pdf.save(fileNameOf(store, 'resumen', range))
}

/**
 * Gives an empty result when there is no name, because sellers and customers have different
 * fallbacks in DETAILS.
 */
const nameOf = (party: ReportOrder['seller']) => party?.display_name || party?.username
/**
 * Reads like "Arepa x2, Café x1". An empty list joins to an empty text, so it ends as a dash just
 * as a missing list does.
 */
const goodsOf = ({ items }: ReportOrder) =>
  items?.map((item) => `${item.product_name || 'Producto'} x${item.quantity}`).join(', ') || '-'

/**
 * The order here is the order on paper, and headings, widths and cells are all taken from it. Two
 * titles are also looked up by their text, 'Pago' to leave that column out and 'Total' to style
 * it, so renaming either needs the same change there.
 */
const DETAILS: [title: string, width: number | 'auto', cell: (order: ReportOrder) => string][] = [
  ['Fecha/Hora', 22, (order) => evenMomentCell(order.created_at)],
  ['Factura', 18, invoiceCell],
  ['Tipo', 16, typeCell],
  ['Vendedor', 24, (order) => nameOf(order.seller) || 'S/V'],
  ['Cliente', 24, (order) => nameOf(order.customer) || 'Anónimo'],
  ['Productos', 'auto', goodsOf],
  ['Pago', 30, paymentCell],
  ['Total', 18, (order) => dollarsCell(order.total_usdt)],
]

/**
 * Styles are keyed by a column's place in the list given, not in DETAILS: Total is number 7 with
 * all the columns and 6 once Pago is gone.
 */
const detailsOf = (orders: ReportOrder[], columns: typeof DETAILS) => ({
  head: columns.map(([title]) => title),
  body: orders.map((order) => columns.map(([, , cell]) => cell(order))),
  size: 7,
  margin: 10,
  columnStyles: Object.fromEntries(
    columns.map(([title, cellWidth], at) => [at, { cellWidth, ...(title === 'Total' && AMOUNT) }]),
  ),
})

/** Saves every sale and cancellation of a period, and what each way of payment collected. */
export async function exportSalesReportDetailPdf(
  store: Store,
  range: ReportRange,
  orders: ReportOrder[],
): Promise<void> {
  const completed = orders.filter(({ status }) => !isCancelled(status))
  const cancelled = orders.filter(({ status }) => isCancelled(status))
  const pdf = await begin(store, 'DETALLE', range)
  // When there are no sales, the later spread replaces the empty body with a single row made for
  // the full number of columns; otherwise it spreads false, which adds nothing.
  pdf.table('DETALLE DE VENTAS COMPLETADAS', {
    ...detailsOf(completed, DETAILS),
    ...(completed.length === 0 && { body: [noSalesRow(DETAILS.length)] }),
  })
  const withoutPayment = DETAILS.filter(([title]) => title !== 'Pago')
  pdf.cancellations(detailsOf(cancelled, withoutPayment))
  // Sums the completed orders only, although the cancelled ones have a table above.
  const collected = collectedRows(completed)
  if (collected.length > 0) {
    pdf.table('RESUMEN DE PAGOS POR MÉTODO', {
      head: ['Método de pago', 'Monto total recaudado'],
      body: collected,
      size: 9,
      lowestStart: 220,
      columnStyles: { 1: AMOUNT },
    })
  }
  pdf.save(fileNameOf(store, 'detalle', range))
}
