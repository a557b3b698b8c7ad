/*
 * Fills the backend with one day of sales whose totals were worked out by hand, then reads those
 * totals from the dashboard and from the files it saves. The data has to be in place and the clock
 * fixed before the sign-in, as the pages are loaded after that. One test covers the economy tab,
 * the other the reports and the day close. CSV columns are added up row by row and PDF files are
 * searched as plain text, so a figure that is rounded or filtered differently in one place shows
 * up.
 */
import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE } from '../backend/server/people.ts'
import { expect, signInAs, test } from './app.ts'
import { recordsOf, savedBy, textOfPdf } from './savedFiles.ts'

/** Late in the evening in Caracas, when the next day has begun in Greenwich. */
const NOW = '2025-03-15T22:30:00-04:00'
/**
 * Takes a Caracas time without its year and month: '15T22:00:00' becomes 2025-03-16T02:00:00.000Z,
 * which is already the next day in UTC.
 */
const at = (localTime: string) => new Date(`2025-03-${localTime}-04:00`).toISOString()

test.use({ viewport: { width: 1280, height: 900 } })

/**
 * Makes more sales than a page of the history holds: 125 of 1,15 and 125 of 3,45 (three units),
 * 575,00 in all. By hand: 500 units at 0,37 cost 185,00; the platform's 3% are 0,03 and 0,10 a
 * sale, 16,25; the seller's 2% are 0,02 and 0,07, 11,25. That leaves 362,50, and 350,15 after 12,35
 * of expenses.
 */
function busyDay(backend: Backend) {
  const { world } = backend
  // 575 × 245,111 is 140.938,825. Every figure has to round the half cent in the same way.
  world.fiat.bcvRate!.rate = 245.111
  const sample = world.orders[1]!
  const sale = (number: number, time: string, quantity = 1) => {
    // Counted in cents first, as 1.15 * 3 gives 3.4499999999999997 in floating point, while 345 /
    // 100 gives 3.45.
    const total_usdt = (115 * quantity) / 100
    return {
      ...sample,
      commission_percentage: 3,
      id: `order-${number}`,
      invoice_number: number,
      created_at: at(time),
      seller_id: PEOPLE.sofia.id,
      staff_shares: { [PEOPLE.sofia.id]: Math.round(total_usdt * 2) / 100 },
      items: [{ ...sample.items[0]!, product_id: 'espiga-malta', quantity, price_usdt: 1.15 }],
      total_usdt,
      total_bsv: total_usdt * 240,
      invoice: { ...sample.invoice, discount_usdt: 0 },
      payment_method: { source: sample.payment_method.source, cash_usdt: total_usdt },
    }
  }
  // The counted sales sit at the edges of the day: at midnight exactly, and at 22:00, when the UTC
  // date has moved on. Number 251 is one second too early. The last three fall within the day but
  // are cancelled, void or unpaid, so they must not add to the 575,00.
  world.orders = [
    ...Array.from({ length: 125 }, (_, index) => sale(index + 1, '15T00:00:00')),
    ...Array.from({ length: 125 }, (_, index) => sale(index + 126, '15T22:00:00', 3)),
    sale(251, '14T23:59:59'),
    { ...sale(252, '15T10:00:00'), status: 'cancelled' },
    { ...sale(253, '15T10:00:00'), status: 'void' },
    { ...sale(254, '15T10:00:00'), status: 'pending', payment_status: 'unpaid' },
  ]
  world.purchases = []
  world.unitCosts['espiga-malta'] = 0.37
  const expense = { ...world.expenses[0]!, amount_usdt: 12.35 }
  // Three equal expenses on neighbouring days: only the one of the 15th belongs to the period.
  // With a second day let in, the total would read 24,70 instead of 12,35.
  world.expenses = ['14', '15', '16'].map((day) => ({
    ...expense,
    id: day,
    expense_date: `2025-03-${day}`,
  }))
}

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
const panel = (page: Page, name: string) => page.getByRole('group', { name })
const pdfOf = async (page: Page, name: string) => textOfPdf((await savedBy(button(page, name)))[0]!)
/**
 * Adds whole cents, so that 250 small amounts can't drift: 1.15 * 100 is 114.99999999999999 and
 * rounds to 115. A missing cell turns the sum into NaN, which fails the comparison instead of
 * passing as zero.
 */
const sum = (amounts: (string | undefined)[]) =>
  amounts.reduce((cents, amount) => cents + Math.round(Number(amount) * 100), 0) / 100
const sumOf = (rows: Record<string, string>[], column: string) =>
  sum(rows.map((row) => row[column]))
/** The sum of the last cells in a PDF's table of sales. */
function listedIn(pdf: string) {
  // Cuts out the text between the two headings, so amounts elsewhere in the document don't count.
  // The lookahead below leaves the closing "|" unread, because the next cell needs it as its own
  // start.
  const table = /VENTAS COMPLETADAS(.*)DETALLE DE ANULACIONES/s.exec(pdf)![1]!
  return sum([...table.matchAll(/\|\$(\d+\.\d\d)(?=\|)/g)].map(([, amount]) => amount))
}

test.beforeEach(async ({ page, backend }) => {
  busyDay(backend)
  await page.clock.setFixedTime(NOW)
  await signInAs(page, 'luis')
})

test("the economy tab and its files give the day's figures to the cent", async ({ page }) => {
  await page.goto('/store/la-espiga/dashboard?tab=economy&economy.period=today')
  // The figures must come in this order: 575,00 less 185,00 of cost, 16,25 and 11,25 leaves
  // 362,50, and less 12,35 of expenses 350,15. The `$` makes this the last text of the panel.
  await expect(panel(page, 'Totales del período')).toContainText(
    /Ventas \(USD\)575,00Bs 140\.938,83.*COGS\)185,00.*neta \(USD\)362,50.*16,25.*11,25.*Gastos \(USD\)12,35.*350,15$/,
  )
  await expect(page.getByRole('table', { name: 'Gastos operativos' })).toContainText('12,35')
  await expect(page.getByText('500 unidades')).toBeVisible()

  const files = await savedBy(button(page, 'Exportar CSV'), 8)
  expect(await recordsOf(files, 'kpis')).toMatchObject([
    { total_sales_usdt: '575', cogs_usdt: '185', real_profit_usdt: '350.15' },
  ])
  expect(sumOf(await recordsOf(files, 'series-ventas'), 'total_usdt')).toBe(575)
  expect(sumOf(await recordsOf(files, 'gastos'), 'amount_usdt')).toBe(12.35)

  const statement = await pdfOf(page, 'Exportar P&L (PDF)')
  expect(statement).toContain('15/3/2025 → 15/3/2025')
  // Collects the numbers that stand before " USD". The third, 390.00, is 575.00 less 185.00,
  // before the two commissions.
  expect(statement.match(/[\d.]+(?= USD)/g)?.join(' ')).toBe(
    '575.00 185.00 390.00 16.25 11.25 362.50 12.35 350.15',
  )

  await button(page, 'Informe de Ventas (PDF)').click()
  // The two in "Anulados" are the cancelled and the void sale. The pending one is not among them.
  expect(await pdfOf(page, 'Exportar PDF')).toMatch(
    /\$575,00\|Bs 140\.938,83.*\$16,25.*\$11,25.*\$185,00.*\$12,35.*\$362,50.*\$350,15.*Anulados\|2\|/,
  )
  await button(page, 'Informe de Ventas (PDF)').click()
  await page.getByText('Detalle completo').click()
  const detail = await pdfOf(page, 'Exportar PDF')
  expect(listedIn(detail)).toBe(575)
  expect(detail).toMatch(/ANULACIONES.*#0000253.*Efectivo \(USD\)\|\$575,00 USD/)
})

test('the reports, the day close and their files give the same figures', async ({ page }) => {
  await page.goto('/store/la-espiga/dashboard?tab=reports')
  // Here each sale keeps its own bolívares. The economy tab converts all at one rate, which it
  // names.
  await expect(panel(page, 'Cifras del período')).toContainText('$575,00Bs 138.000,00')
  await expect(panel(page, 'Resultado financiero')).toContainText(
    /\$575,00.*185,00.*16,25.*11,25.*12,35Utilidad real\$350,15/,
  )

  const files = await savedBy(button(page, 'Exportar CSV'), 5)
  for (const [file, column, total] of [
    ['kpis', 'Ventas Totales (USD)', 575],
    ['kpis', 'Comisión Plataforma (USD)', 16.25],
    ['temporal', 'Ventas (USD)', 575],
    ['vendedor', 'Total Ventas (USD)', 575],
    ['producto', 'Venta Bruta (USD)', 575],
    ['producto', 'Costo Total (USD)', 185],
  ] as const) {
    expect(sumOf(await recordsOf(files, file), column), column).toBe(total)
  }
  const history = await recordsOf(files, 'historial')
  // The pending sale is unpaid, so only the rows marked as paid are added up here.
  expect(
    sumOf(
      history.filter((row) => row['Estado Pago'] === 'PAGADO'),
      'Total (USD)',
    ),
  ).toBe(575)

  await button(page, /^Estado de caja/).click()
  await expect(page.getByRole('dialog')).toContainText('Ventas completadas (USD)575,00')
  const close = await pdfOf(page, 'Descargar PDF')
  // The 250 tickets are the two groups of 125 sales. The list below has to hold them all to reach
  // 575.
  expect(close).toMatch(/\$575\.00 USD\|Tickets Liquidados\|250\|.*Plataforma\|\$16\.25/)
  expect(listedIn(close)).toBe(575)
})
