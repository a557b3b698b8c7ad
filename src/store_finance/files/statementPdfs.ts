/*
 * Writes two statements as PDFs: a profit and loss statement from figures it is handed, and a
 * balance that it reads itself. Both draw through a Statement, which keeps the height of the next
 * line, so the calls have to come in reading order. The short opening parts use line, which
 * doesn't look for the end of the page; the lists use heading and row, which do. The file is saved
 * after the last line has been put.
 */
import { dayOf } from '@/core/dates/dayRange'
import { storeClock } from '@/core/dates/venezuela'
import { createPdf, type Pdf, type TextStyle } from '@/core/files/pdf'
import { positive, toAmountText, toNumber } from '@/core/numbers'
import type {
  EconomyKpis,
  EconomySummary,
  SalesByProductRow,
  StoreExpense,
} from '@/store/money/reportRecords'
import { salesReports } from '@/store/money/salesReports'
import type { Store } from '@/store/records'
import { storeCsvPrefix } from '@/store/storeTraits'
import { ratio } from '../economy/figures'
import { dateCell, percentCell } from './cells'

const TOP = 12
const LEFT = 10
const LOWEST_ROW = 280
/**
 * Smaller than LOWEST_ROW, so that a heading isn't left alone at the foot of a page: one at 260
 * still has room for rows at 266, 270, 274 and 278.
 */
const LOWEST_HEADING = 260
/**
 * Limits both the expenses and the top products; the stock list of the balance has its own limit
 * of 30.
 */
const MOST_LISTED = 18

/** Texts of a line; the key is the x at which a text ends. */
type Cells = Record<number, string | number>

/** A plain statement: lines one below the other, each with a text and figures to its right. */
class Statement {
  /**
   * Height of the next line, growing down the page. line and skip move it on, and breakBeyond
   * takes it back to the top.
   */
  private y = TOP
  private readonly pdf: Pdf

  constructor(pdf: Pdf, title: string, { name }: Store) {
    this.pdf = pdf
    this.line(title, {}, { size: 13, step: 6 })
    if (name) this.line(`Tienda: ${name}`)
  }

  /**
   * Puts the text and its figures at one height, then moves down by step. The style holds for the
   * figures too, apart from their alignment; step is taken out first, as it is about spacing and
   * not about the text.
   */
  line(
    text: string,
    cells: Cells = {},
    { step = 5, ...style }: TextStyle & { step?: number } = {},
  ) {
    this.pdf.put(text, LEFT, this.y, style)
    // Object keys come back as strings, so each x is turned into a number again.
    for (const [x, cell] of Object.entries(cells)) {
      this.pdf.put(String(cell), Number(x), this.y, { ...style, align: 'right' })
    }
    this.y += step
  }

  /**
   * The gap is added before the check, so a heading that moves to a new page starts at its very
   * top, without the gap.
   */
  heading(text: string, gap: number) {
    this.skip(gap)
    this.breakBeyond(LOWEST_HEADING)
    this.line(text, {}, { size: 11, step: 6 })
  }

  row(text: string, cells?: Cells) {
    this.breakBeyond(LOWEST_ROW)
    this.line(text, cells, { size: 9, step: 4 })
  }

  skip(gap: number) {
    this.y += gap
  }

  private breakBeyond(lowest: number) {
    // A line exactly at the limit still fits. With a limit of 280, one that would stand at 282
    // goes to 12 on a new page.
    if (this.y <= lowest) return
    this.pdf.addPage()
    this.y = TOP
  }
}

/**
 * The dots count towards the limit: at 70, a longer text keeps 67 characters and gets three dots.
 */
const cut = (text: string, most: number) =>
  text.length > most ? `${text.slice(0, most - 3)}...` : text
const nameCell = (name: string | null | undefined, most: number) =>
  cut(name?.trim() || 'Producto', most)
const usd = (amount: unknown) => `${toAmountText(amount)} USD`

/**
 * Sets the figures out as a calculation, though nothing is subtracted here: each result is printed
 * as it was received. The lines have to keep this order, or the signs in front of them no longer
 * make sense.
 */
function writeResults(sheet: Statement, kpis: EconomyKpis) {
  const less = (label: string, amount: unknown) => sheet.line(`(-) ${label}`, { 150: usd(amount) })
  const result = (label: string, amount: unknown) => {
    // The margin is measured against total sales, not against the result above it: 40 on sales of
    // 200 is a fifth.
    const margin = percentCell(ratio(amount, kpis.total_sales_usdt))
    sheet.line(`= ${label}`, { 150: usd(amount), 190: margin }, { isBold: true })
  }
  sheet.line('Ingresos (Ventas)', { 150: usd(kpis.total_sales_usdt) }, { isBold: true })
  less('Costo de ventas (COGS)', kpis.cogs_usdt)
  result('Utilidad Bruta', kpis.gross_profit_usdt)
  less('Comisión plataforma', kpis.commission_usdt)
  // Without this line, the others wouldn't add up for a store that pays its sellers.
  if (positive(kpis.seller_commission_usdt))
    less('Comisión vendedores', kpis.seller_commission_usdt)
  result('Utilidad Neta (antes de gastos)', kpis.net_profit_usdt)
  less('Gastos operativos', kpis.expenses_usdt)
  result('Utilidad Real', kpis.real_profit_usdt)
}

export async function exportProfitAndLossPdf(
  store: Store,
  {
    summary: { kpis, range, series },
    expenses,
    topProducts,
  }: {
    summary: EconomySummary
    expenses: StoreExpense[]
    topProducts: (SalesByProductRow & { name?: string })[]
  },
): Promise<void> {
  // Stops before a document is created, so no file is saved without figures.
  if (!kpis) throw new Error('Resumen económico no disponible')
  const pdf = await createPdf()
  const sheet = new Statement(pdf, 'Estado de Resultados (P&L) - Tienda', store)
  // With either end of the range missing, the whole line is left out.
  if (range?.from && range.to) {
    const period = `${dateCell(range.from)} → ${dateCell(range.to)}`
    sheet.line(`Periodo: ${period} (ventas válidas: payment_status='paid')`, {}, { step: 6 })
  }
  writeResults(sheet, kpis)

  sheet.heading('Detalle por periodo (Ventas)', 4)
  sheet.row('Fecha', { 85: 'Pedidos', 130: 'Ventas USD', 190: 'Comisión USD' })
  for (const { bucket, order_count, total_usdt, commission_usdt } of series?.sales ?? []) {
    sheet.row(dateCell(storeClock(bucket)), {
      85: toNumber(order_count),
      130: toAmountText(total_usdt),
      190: toAmountText(commission_usdt),
    })
  }

  sheet.heading('Gastos operativos (últimos registros)', 6)
  if (expenses.length === 0) sheet.line('No hay gastos en el periodo.', {}, { size: 9 })
  // Takes the first 18 in the order received. Nothing is sorted here, so the caller decides which
  // expenses are listed.
  for (const expense of expenses.slice(0, MOST_LISTED)) {
    const text = `${dateCell(expense.expense_date)}  [${expense.category || '-'}] ${expense.description ?? ''}`
    sheet.row(cut(text, 90), { 190: toAmountText(expense.amount_usdt) })
  }

  sheet.heading('Top productos (unidades vendidas)', 6)
  if (topProducts.length === 0) sheet.row('No hay datos de top productos.')
  for (const { product_name, name, units_sold, gross_usdt } of topProducts.slice(0, MOST_LISTED)) {
    sheet.row(nameCell(product_name || name, 70), {
      150: toNumber(units_sold),
      190: toAmountText(gross_usdt),
    })
  }
  pdf.save(`estado-resultados-${storeCsvPrefix(store)}.pdf`)
}

export async function exportManagementBalancePdf(store: Store, asOf: string): Promise<void> {
  // The balance is read before the document is created, so a failed read ends the export with no
  // file.
  const { assets, liabilities, totals } = await salesReports.balance(store.id, { as_of: asOf })
  const pdf = await createPdf()
  const sheet = new Statement(pdf, 'Balance General (Gerencial) - Tienda', store)
  const group = (name: string) => sheet.line(name, {}, { isBold: true })
  const amount = (label: string, value: unknown) => sheet.line(label, { 190: usd(value) })
  sheet.line(`Corte (as_of): ${dateCell(asOf)}`)
  // The stock of an earlier day isn't stored, so the report uses today's and says so.
  if (dayOf(asOf) < dayOf()) {
    sheet.line('El inventario es el de hoy, y la caja solo cuenta si sigue abierta.')
    sheet.line('Para un cierre, expórtalo ese mismo día.')
  }
  sheet.skip(2)

  group('Activos')
  amount('Inventario (último costo)', assets?.inventory?.total_value_usdt)
  // The null fallback keeps a missing figure apart from zero: cash of 0 is printed, while no
  // figure at all gets no line.
  const cash = toNumber(assets?.cash?.cash_usdt_estimated, null)
  if (cash !== null) amount('Caja (estimado, sesión abierta)', cash)
  sheet.skip(4)
  group('Pasivos')
  amount('Cuentas por pagar (proveedores)', liabilities?.payables?.outstanding_usdt)
  sheet.skip(3)
  group('Totales')
  amount('Activos', totals?.assets_usdt)
  amount('Pasivos', totals?.liabilities_usdt)
  amount('Patrimonio (gerencial)', totals?.equity_usdt)

  sheet.heading('Detalle inventario (último costo)', 3)
  // Items with a stock of zero or less are dropped. The highest value comes first, so that the cut
  // at 30 leaves out the least valuable ones.
  const inStock = (assets?.inventory?.items ?? [])
    .filter(({ stock }) => positive(stock))
    .toSorted((a, b) => toNumber(b.inventory_value_usdt) - toNumber(a.inventory_value_usdt))
  const mostValuable = inStock.slice(0, 30)
  // Says that the list is cut off, as its sum is less than the total above.
  if (inStock.length > mostValuable.length) {
    // With 45 items in stock this reads "Los 30 de mayor valor, de 45."
    sheet.row(`Los ${mostValuable.length} de mayor valor, de ${inStock.length}.`)
  }
  for (const { name, stock, last_unit_cost_usdt, inventory_value_usdt } of mostValuable) {
    sheet.row(nameCell(name, 85), {
      140: toNumber(stock),
      165: toAmountText(last_unit_cost_usdt),
      190: toAmountText(inventory_value_usdt),
    })
  }
  pdf.save(`balance-${storeCsvPrefix(store)}.pdf`)
}
