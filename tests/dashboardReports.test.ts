/*
 * Checks that the overview, the order desk, the reports, the day close and the saved files agree
 * on which orders count and on which day. `trade` first fills the backend with orders at chosen
 * local times, then `open` fixes the clock, signs in and loads the dashboard. The tests compare
 * what is on screen with sums worked out from those orders, and read the downloads through `saved`
 * or `exportedCsvs`. Failures are queued with `failNext` before the step that should meet them.
 */
import { readFile } from 'node:fs/promises'
import type { Download, Page } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { type PersonName, STORES } from '../backend/server/people.ts'
import { DAY_MS, endOf, storeDayOf } from '../backend/server/storeDays.ts'
import { announce } from '../backend/store/announce.ts'
import type { StoredOrder } from '../backend/store/storedOrder.ts'
import { readCsv } from '../src/core/files/csv.ts'
import { expect, signInAs, test } from './app.ts'
import { savedBy } from './savedFiles.ts'

const HISTORY = `GET /api/store/order/${STORES.espiga.id}/orders/history`
const DASHBOARD = '/store/la-espiga/dashboard'
const STORE = `GET /api/store/${STORES.espiga.id}`
/** Late in the evening in Caracas, when the next day has begun in Greenwich. */
const NOW = '2025-03-15T22:30:00-04:00'

test.use({ viewport: { width: 1280, height: 900 } })

type Trade = [localTime: string, total: number, fields?: Partial<StoredOrder>]

/**
 * Replaces the world's orders with copies of one sample order. The position in the list gives the
 * id and the invoice number, counted from 1, so a test can find an order by its place. Times are
 * read at UTC-4: '14T23:30' is stored as 2025-03-15T03:30:00.000Z. The extra fields are spread
 * last, so they override the sample's.
 */
function trade({ world }: Backend, orders: Trade[]) {
  const sample = world.orders[1]!
  world.orders = orders.map(([time, total_usdt, fields], index) => ({
    ...sample,
    id: `order-${index + 1}`,
    invoice_number: index + 1,
    created_at: new Date(`2025-03-${time}:00-04:00`).toISOString(),
    total_usdt,
    ...fields,
  }))
}

/**
 * The orders that count give 7 + 3.5 = 10.5 on the 14th and 10.1 + 20.2 + 30.3 = 60.6 on the 15th,
 * 71.1 together. The others are large, so that one counted by mistake shows at once: 1000 falls a
 * minute before the 14th, 400 and 500 are cancelled or void, and 600 is unpaid.
 */
const TWO_DAYS: Trade[] = [
  ['13T23:59', 1000],
  ['14T00:00', 7],
  ['14T23:30', 3.5, { type: 'delivery' }],
  ['15T08:00', 10.1],
  ['15T09:00', 20.2, { type: 'table', status: 'preparing' }],
  ['15T10:00', 400, { status: 'cancelled' }],
  ['15T11:00', 500, { status: 'void' }],
  ['15T12:00', 600, { status: 'pending', payment_status: 'unpaid' }],
  ['15T21:00', 30.3, { type: 'delivery' }],
]

async function open(page: Page, query: string, person: PersonName = 'luis') {
  // The time is fixed before the first page loads, so the page takes 15 March as today from its
  // start. Timers keep running under a fixed time.
  await page.clock.setFixedTime(NOW)
  await signInAs(page, person)
  await page.goto(DASHBOARD + query)
}

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
const panel = (page: Page, name: string) => page.getByRole('group', { name })
const figures = (page: Page) => panel(page, 'Cifras del período')
const rowsOf = (page: Page, name: string) => page.getByRole('table', { name }).locator('tbody tr')

async function saved(page: Page, name: string) {
  // The wait for the download starts before the click. In the other order, a quick download could
  // be over before anyone listened.
  const [download] = await Promise.all([page.waitForEvent('download'), button(page, name).click()])
  return download
}

async function exportedCsvs(page: Page) {
  const downloads = await savedBy(button(page, 'Exportar CSV'), 5)
  // Each file is keyed by the middle of its name: 'reporte-kpis-la-espiga.csv' becomes 'kpis'. The
  // header row is dropped, so row counts and indexes below concern data alone.
  const files = downloads.map(async (download) => [
    download.suggestedFilename().replace(/^reporte-(.*)-la-espiga\.csv$/, '$1'),
    readCsv(await readFile(await download.path(), 'utf8')).slice(1),
  ])
  return Object.fromEntries(await Promise.all(files)) as Record<string, string[][]>
}

test("the overview shows the store's figures, and saves its QR code", async ({ page, backend }) => {
  const store = backend.storeOf(STORES.espiga.id)
  store.subscription_next_due_date = endOf(storeDayOf(Date.now() + 2 * DAY_MS))
  await open(page, '')
  await expect(page.getByText('Suscripción vence en 2 días', { exact: true })).toBeVisible()
  await expect(button(page, /^Clientes registrados/)).toContainText('214')
  await expect(page.getByText('Productos en menú').locator('..')).toHaveText(
    `Productos en menú${store.products.length}`,
  )
  const qr = await saved(page, 'Descargar QR de la tienda')
  expect(qr.suggestedFilename()).toBe('tienda-la-espiga-qr.png')
  await button(page, /^Billetera Fuegos/).click()
  await expect(page.getByRole('dialog')).toBeVisible()
})

test("a seller's overview opens neither wallet nor gifts", async ({ page, backend }) => {
  backend.world.staff.find(({ id }) => id === 'staff-sofia')!.permissions = [
    'store.dashboard.access',
  ]
  await open(page, '', 'sofia')
  await expect(page.getByText('Billetera Fuegos (tienda)')).toBeVisible()
  await expect(button(page, /Billetera Fuegos|Regalos/)).toHaveCount(0)
})

test('desk, reports and day close count the same day, and a voided order leaves all of them', async ({
  page,
  backend,
}) => {
  trade(backend, TWO_DAYS)
  await open(page, '?tab=orders')
  await expect(button(page, /^Ventas de hoy/)).toContainText('$60,60')
  await button(page, 'Informes / Estadísticas').click()
  await expect(figures(page)).toContainText('Ventas brutas$60,60')
  await expect(panel(page, 'Resultado financiero')).toContainText('Ventas$60,60')
  // The texts of neighbouring elements join without a space: this is $60,60 followed by 3 settled
  // orders. The 2 are the cancelled and the void order of the day; the unpaid one is in neither
  // count.
  await expect(button(page, /^Estado de caja/)).toContainText('$60,603 liquidadas · 2 anuladas')

  await button(page, /^Estado de caja/).click()
  await expect(rowsOf(page, 'Ventas completadas')).toHaveText([/10,10/, /20,20/, /30,30/])
  // These are the invoice numbers that `trade` gave by position: the sixth and seventh entries of
  // TWO_DAYS are the cancelled and the void order.
  await expect(rowsOf(page, 'Cancelados')).toHaveText([/0000006/, /0000007/])
  const pdf = await saved(page, 'Descargar PDF')
  expect(pdf.suggestedFilename()).toBe('cierre-del-dia-la-espiga-2025-03-15.pdf')

  // The last order is the delivery of 30.3 at 21:00. Once it is void, 10.1 + 20.2 = 30.3 remains,
  // which happens to be the same amount, so the third cancelled row is what shows which order
  // left.
  const last = backend.world.orders.at(-1)!
  last.status = 'void'
  // The world was changed directly, so the open dialog learns of it through this message. The page
  // isn't reloaded.
  announce(backend, 'store:order-updated', last)
  await expect(rowsOf(page, 'Cancelados')).toHaveCount(3)
  await expect(page.getByRole('dialog')).toContainText('Ventas completadas (USD)30,30')
})

test.describe('in Bogotá', () => {
  // The store's days count, not those of the device.
  test.use({ timezoneId: 'America/Bogota' })

  test('a typed range includes its first and last day, on screen and in every file', async ({
    page,
    backend,
  }) => {
    trade(backend, TWO_DAYS)
    await open(page, '?tab=reports')
    await page.getByLabel('Período', { exact: true }).selectOption('Rango personalizado')
    // The date field turns "14/03/25" into the year 25.
    await page.getByLabel('Desde').fill('0025-03-14')
    // Moving the focus takes it out of the first field, which ends the typing there. The year 25
    // is then expected in the address as 2025.
    await page.getByLabel('Hasta').focus()
    await expect(page).toHaveURL(/reports.from=2025-03-14&reports.to=2025-03-15/)
    // After the reload the range can come back from the address, and the sum of both days, 10.5 +
    // 60.6 = 71.1, proves that it did.
    await page.reload()
    await expect(figures(page)).toContainText('Ventas brutas$71,10')

    const files = await exportedCsvs(page)
    // The average is 71.10 / 5 = 14.22. The rate is 5 completed orders out of 7, the 5 plus the 2
    // cancelled or void ones, so the unpaid order isn't part of it. The 2.14 is the sum of the
    // daily 0.32 and 1.82 below.
    expect(files.kpis!.map(String)).toEqual([
      'Panadería La Espiga,custom,todos,71.10,5,2,14.22,2.14,71.4%',
    ])
    expect(files['resumen-temporal']!.map(String)).toEqual([
      '14/3/2025,2,10.50,0.32',
      '15/3/2025,3,60.60,1.82',
    ])
    expect(files['ventas-vendedor']![0]!.slice(2)).toEqual(['5', '71.10', '2.14'])
    // The history keeps cancelled, void and unpaid orders too: eight of the nine, without the one
    // from the 13th.
    expect(files['historial-ventas']).toHaveLength(8)
    // The newest order comes first, so the last row is the one at midnight, the very first moment
    // of the range.
    expect(files['historial-ventas']!.at(-1)![0]).toMatch(/^14\/3\/2025, 12:00:00/)
    // Midnight at UTC-4 is 04:00 in UTC. The device's own midnight in Bogotá would be 05:00, and
    // the order placed at 00:00 would be lost.
    expect(backend.calls(HISTORY).at(-1)!.query).toMatchObject({ from: '2025-03-14T04:00:00.000Z' })
    // The rows marked as paid must add up to the sales on screen, so the orders of 400, 500 and
    // 600 can't be among them.
    const paid = files['historial-ventas']!.filter((row) => row[5] === 'PAGADO')
    expect(paid.reduce((sum, row) => sum + Number(row[6]), 0)).toBeCloseTo(71.1)
  })
})

test('the type of order filters sales and day close, and stays chosen after a look at another tab', async ({
  page,
  backend,
}) => {
  trade(backend, TWO_DAYS)
  await open(page, '?tab=reports&reports.period=week')
  await page.getByLabel('Tipo de orden').selectOption('En salón')
  await button(page, 'Resumen').click()
  await button(page, 'Informes / Estadísticas').click()
  // The visit to the other tab puts the period back from the week in the address to the day, while
  // the type of order stays chosen. The 20.20 below is the single table order of the 15th.
  await expect(page.getByLabel('Período', { exact: true })).toHaveValue('day')
  await expect(figures(page)).toContainText('Ventas brutas$20,20')
  await expect(figures(page)).toContainText('abarcan todos los tipos')
  await button(page, /^Estado de caja/).click()
  await expect(rowsOf(page, 'Ventas completadas')).toHaveText([/0000005/])
})

test('on a busy day the lists say how many rows they leave out, and the file has all', async ({
  page,
  backend,
}) => {
  // With 230 orders of 1 each, the total equals the number of orders. A dialog that summed just
  // the 200 rows it lists would show 200,00.
  trade(
    backend,
    Array.from({ length: 230 }, () => ['15T10:00', 1]),
  )
  await open(page, '?tab=reports')
  expect((await exportedCsvs(page))['historial-ventas']).toHaveLength(230)
  await button(page, /^Estado de caja/).click()
  await expect(page.getByRole('dialog')).toContainText('Ventas completadas (USD)230,00')
  await expect(page.getByText(/últimos 200 de 230 pedidos/)).toBeVisible()
})

test('with the cash box closed, the day close shows its last shift', async ({ page, backend }) => {
  trade(backend, TWO_DAYS)
  // The shift runs across midnight, from 20:00 on the 14th to 08:30 on the 15th. It holds the
  // orders of 3.5 at 23:30 and 10.1 at 08:00, which make 13.6 in two rows; neither calendar day
  // gives that sum.
  Object.assign(backend.world.cashSessions[0]!, {
    status: 'closed',
    opened_at: '2025-03-14T20:00:00-04:00',
    closed_at: '2025-03-15T08:30:00-04:00',
  })
  await open(page, '?tab=reports')
  await button(page, /^Estado de caja/).click()
  await expect(page.getByRole('dialog')).toContainText('Ventas completadas (USD)13,60')
  await expect(rowsOf(page, 'Ventas completadas')).toHaveCount(2)

  // The failure is used up by the first click, so the same button works on the second. The file is
  // named after the cash session here, and after the day when the box is open.
  backend.failNext({ call: `${STORE}/cash/sessions/espiga-cash-0/pdf`, status: 404 })
  await button(page, 'Descargar PDF').click()
  await expect(page.getByText('No se pudo generar el PDF')).toBeVisible()
  const pdf = await saved(page, 'Descargar PDF')
  expect(pdf.suggestedFilename()).toBe('cierre-lote-la-espiga-espiga-cash-0.pdf')
})

test("figures that can't be read are not shown as zero, and no file is written of them", async ({
  page,
  backend,
}) => {
  trade(backend, TWO_DAYS)
  // Nine failures in a row also cover repeated reads, so these two figures stay unreadable while
  // the test looks at them. The sales come from elsewhere and still show $60,60.
  backend.failNext({ call: `${STORE}/economy/summary`, status: 403, times: 9 })
  backend.failNext({ call: `${STORE}/cash/status`, status: 403, times: 9 })
  await open(page, '?tab=reports')
  await expect(figures(page)).toContainText('Utilidad real–No se pudo cargar')
  await expect(figures(page)).toContainText('Ventas brutas$60,60')
  await expect(button(page, /^Estado de caja/)).toContainText('No se pudo cargar el cierre')

  const downloads: Download[] = []
  // Listening starts before the click and collects whatever is saved. The list is checked after
  // the error message has appeared, so a file written before the history failed would be in it.
  page.on('download', (download) => downloads.push(download))
  backend.failNext({ call: HISTORY, status: 404 })
  await button(page, 'Exportar CSV').click()
  await expect(page.getByText('No se pudo exportar el set completo de CSVs')).toBeVisible()
  expect(downloads).toEqual([])
})
