/*
 * Drives the economy tab of one store in a browser and checks its figures, its expense form, its
 * failure messages and the files it exports. Tests that need special data write it straight into
 * the backend's world before the tab is opened, so that the first read finds it. Sums are checked
 * over two fixed days in March 2025 and can be worked out by hand. The screen shows a decimal
 * comma, while the CSV records use a point.
 */
import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { STORES } from '../backend/server/people.ts'
import { button, expect, signInAs, test } from './app.ts'
import { recordsOf, savedBy, textOfPdf } from './savedFiles.ts'

const STORE = `/api/store/${STORES.espiga.id}`
const MARCH_14_TO_15 = '&economy.period=custom&economy.from=2025-03-14&economy.to=2025-03-15'

test.use({ viewport: { width: 1280, height: 900 } })

async function open(page: Page, query = '') {
  await signInAs(page, 'luis')
  await page.goto(`/store/la-espiga/dashboard?tab=economy${query}`)
}

const totals = (page: Page) => page.getByRole('group', { name: 'Totales del período' })
/**
 * Goes from the label up to its parent, so that a check sees the label, the figure and its note as
 * one text, such as "20,00Abonado: 30,00 USD" with no space between them.
 */
const total = (page: Page, name: string) => totals(page).getByText(name).locator('..')

/**
 * On the 14th, goods are bought for 50, 2 each, of which 30 are paid. On the 15th, some are sold
 * for 100.
 */
function twoDays(backend: Backend) {
  const { world } = backend
  const order = { ...world.orders[1]!, commission_percentage: 5 }
  const items = [{ ...order.items[0]!, product_id: 'espiga-malta', quantity: 10, price_usdt: 10 }]
  // Two in the morning UTC on the 16th is ten in the evening of the 15th at UTC-4, and the trend
  // table must list the sale under the 15th. Ten pieces at 10 make the total of 100.
  const sale = { ...order, items, total_usdt: 100, created_at: '2025-03-16T02:00:00.000Z' }
  // The voided copy has the same total, so sales would read 200 instead of 100 if it were counted.
  world.orders = [sale, { ...sale, id: 'voided', status: 'void' }]
  const purchase = world.purchases[1]!
  world.purchases = [
    // This later purchase is dearer, and changes no past profit.
    purchase,
    {
      ...purchase,
      id: 'march',
      invoice_date: '2025-03-14',
      created_at: '2025-03-14T15:00:00.000Z',
      items: [{ ...purchase.items[0]!, quantity: 25, unit_cost_usdt: 2, total_cost_usdt: 50 }],
      payments: [
        { ...purchase.payments[0]!, amount_usdt: 30, paid_at: '2025-03-14T15:00:00.000Z' },
      ],
    },
  ]
}

async function fillExpense(page: Page) {
  const form = page.getByRole('form', { name: 'Nuevo gasto' })
  await form.getByLabel('Fecha').fill('2025-03-15')
  await form.getByLabel('Categoría').fill('Energía')
  await form.getByLabel('Monto USD').fill('12,5')
  return form
}

test('orders, purchases and a new expense add up, on screen and in the files', async ({
  page,
  backend,
}) => {
  twoDays(backend)
  // More expenses than the list shows, but no more than the file holds.
  const small = { store_id: STORES.espiga.id, expense_date: '2025-03-14', amount_usdt: 0 }
  // An amount of 0 lets them fill the list without moving the profit.
  for (let id = 0; id < 90; id++) backend.world.expenses.push({ ...small, id: `small-${id}` })
  await open(page, MARCH_14_TO_15)
  await expect(total(page, 'Ventas (USD)')).toContainText('100,00')
  await expect(total(page, 'Compras (USD)')).toContainText(/50,00.*1 factura\(s\)/)
  await expect(total(page, 'Costo vendido')).toContainText('20,00')
  await expect(total(page, 'Saldo pendiente')).toContainText('20,00Abonado: 30,00 USD')
  // Sales of 100, less 20 for ten pieces bought at 2 each, less 5 percent commission on 100, leave
  // 75. The expense of 12.50 added further down brings this to 62.50.
  await expect(total(page, 'Utilidad real')).toContainText(/75,00$/)
  await expect(page.getByRole('table', { name: 'Tendencia' }).locator('tr')).toHaveText([
    '14/03Ventas (USD): $0,00Compras (USD): $50,00',
    '15/03Ventas (USD): $100,00Compras (USD): $0,00',
  ])

  const form = await fillExpense(page)
  await expect(form.getByText('¿Del 2025? Revisa el año.')).toBeVisible()
  await button(page, 'Agregar').click()
  await expect(total(page, 'Utilidad real')).toContainText(/62,50$/)
  await expect(page.getByRole('table', { name: 'Gastos operativos' })).toContainText('15/03/2025')
  await expect(form.getByLabel('Categoría')).toHaveValue('')

  const files = await savedBy(button(page, 'Exportar CSV'), 8)
  const rowOf = async (name: string) => (await recordsOf(files, name))[0]
  expect(await rowOf('kpis')).toMatchObject({
    from: '2025-03-14',
    to: '2025-03-15',
    total_sales_usdt: '100',
    real_profit_usdt: '62.5',
  })
  expect(await rowOf('gastos')).toMatchObject({ category: 'Energía', amount_usdt: '12.5' })
  expect(await recordsOf(files, 'gastos')).toHaveLength(91)
})

test('an expense is kept after a refusal, and booked once after a lost answer', async ({
  page,
  backend,
}) => {
  await open(page, MARCH_14_TO_15)
  const form = await fillExpense(page)
  backend.failNext({
    call: `POST ${STORE}/economy/expenses`,
    status: 400,
    body: { error: 'Mes cerrado' },
  })
  await button(page, 'Agregar').click()
  await expect(page.getByText('Mes cerrado')).toHaveCount(1)
  await expect(form.getByLabel('Categoría')).toHaveValue('Energía')

  // The server books this one but its answer is lost, so the page has to find out by reading the
  // expenses. Delaying that read by half a second keeps the form locked long enough to be
  // observed.
  backend.failNext({ call: `POST ${STORE}/economy/expenses`, losesAnswer: true })
  backend.failNext({ call: `GET ${STORE}/economy/expenses`, delay: 500 })
  await button(page, 'Agregar').click()
  // The form is locked until then, as it is emptied on success.
  await expect(form.getByLabel('Categoría')).toBeDisabled()
  await expect(page.getByText('Gasto registrado')).toBeVisible()
  // The refused attempt booked nothing, and the lost answer must not lead to a second booking.
  expect(backend.world.expenses.filter(({ category }) => category === 'Energía')).toHaveLength(1)
})

test('a summary that cannot be read shows no figure, and can be read again', async ({ page }) => {
  // Set before the tab opens and kept until unrouteAll, so repeated reads fail too, not just the
  // first.
  await page.route(`**${STORE}/economy/summary*`, (route) => route.fulfill({ status: 403 }))
  await open(page)
  await expect(page.getByText('No se pudo cargar el resumen económico.')).toBeVisible()
  // An unread figure must not look like a real zero.
  await expect(page.getByRole('group', { name: 'Métricas de Valor' })).not.toContainText('0')
  await expect(button(page, 'Exportar P&L (PDF)')).toBeDisabled()
  await page.unrouteAll()
  // The panel also reads again by itself, and may be faster than the press.
  await Promise.race([button(page, 'Reintentar').click(), totals(page).waitFor()])
  await expect(totals(page)).toBeVisible()
})

test('charts and the PDF writer load only when they are needed', async ({ page }) => {
  const loaded: string[] = []
  page.on('request', (request) => {
    // The loaded file's name starts with the chunk's name. Other requests give no match, and the
    // empty array then leaves name undefined.
    const [, name] = /assets\/(ChartCanvas|Pdf)-/.exec(request.url()) ?? []
    if (name) loaded.push(name)
  })
  await signInAs(page, 'luis')
  // Waiting for an idle network gives a chunk that loads too early the time to show up in the
  // list.
  await page.goto('/store/la-espiga/dashboard?tab=settings', { waitUntil: 'networkidle' })
  expect(loaded).toEqual([])
  await button(page, 'Estadísticas Pro').click()
  await expect.poll(() => loaded).toEqual(['ChartCanvas'])
  await savedBy(button(page, 'Exportar P&L (PDF)'))
  expect(loaded).toEqual(['ChartCanvas', 'Pdf'])
})

test('the statements and the sales report are saved as PDF files', async ({ page, backend }) => {
  await open(page)
  const saved = async (name: string) => (await savedBy(button(page, name)))[0]!.suggestedFilename()
  expect(await saved('Exportar P&L (PDF)')).toBe('estado-resultados-la-espiga.pdf')
  const [balance] = await savedBy(button(page, 'Exportar Balance (PDF)'))
  expect(balance!.suggestedFilename()).toBe('balance-la-espiga.pdf')
  expect(await textOfPdf(balance!)).toMatch(/Corte \(as_of\): \d+\/\d+\/\d{4}\|/)
  await button(page, 'Informe de Ventas (PDF)').click()
  expect(await saved('Exportar PDF')).toMatch(/\.pdf$/)

  backend.failNext({ call: `GET ${STORE}/financial/balance`, status: 500 })
  await button(page, 'Exportar Balance (PDF)').click()
  await expect(page.getByText('No se pudo exportar Balance en PDF')).toBeVisible()

  // The balance saved first was for the default period and lacks this note. One that ends on a
  // past day must say that its stock is today's.
  expect(await textOfPdf(balance!)).not.toContain('El inventario es el de hoy')
  await page.goto(`/store/la-espiga/dashboard?tab=economy${MARCH_14_TO_15}`)
  const [earlier] = await savedBy(button(page, 'Exportar Balance (PDF)'))
  expect(await textOfPdf(earlier!)).toContain('El inventario es el de hoy')
})
