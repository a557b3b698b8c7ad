/*
 * Drives the accounting screens of one store in a real browser and checks them from two sides: the
 * text on the page, and the request bodies and `world` state held by the backend. The tests sign
 * in through `openBooks`, move between sections with `show`, and fill forms by label with `field`.
 * A failure has to be ordered with `failNext` before the click that is to meet it. The tests then
 * show that an unclear answer leads to one booking, not to none or two.
 */
import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE, type PersonName, STORES } from '../backend/server/people.ts'
import { button, expect, passTimeUntil, putAway, signInAs, test } from './app.ts'

const BOOKS = `/api/store/${STORES.espiga.id}/accounting`
/**
 * Matching is exact, so `Banco` doesn't also find a longer label that contains it. The filter
 * leaves out fields that are in the page but not shown, so one label can serve several sections.
 */
const field = (page: Page, label: string) =>
  page.getByLabel(label, { exact: true }).filter({ visible: true })
const show = (page: Page, name: string) => page.getByRole('tab', { name }).click()
/**
 * The path also selects the calls below it: `payroll-periods/`, with its slash, gives the bodies
 * sent to a single period but not the one that created it.
 */
const sent = (backend: Backend, method: string, path: string) =>
  backend.calls(`${method} ${BOOKS}/${path}`).map(({ body }) => body)

/**
 * Waits for the first tab before it returns, so callers can use the sections at once. Signing in
 * has to come first, as the dashboard is opened as that person.
 */
async function openBooks(page: Page, person: PersonName = 'luis') {
  await signInAs(page, person)
  await page.goto('/store/la-espiga/dashboard?tab=accounting')
  await expect(page.getByRole('tab', { name: 'Libro Diario' })).toBeVisible()
}

/**
 * Fills a two-line entry and leaves it unsaved, so that the caller can change it and choose when
 * to press "Guardar". The line added by "+ Línea" is what makes `first()` and `last()` two
 * different lines.
 */
async function typeEntry(page: Page, debit: string, credit: string) {
  await button(page, 'Nuevo Asiento').click()
  await field(page, 'Descripción').fill('Venta de prueba')
  await button(page, '+ Línea').click()
  await field(page, 'Cuenta').first().selectOption('1.1.01 - Caja')
  // This 7 has to vanish when the debit is typed on the same line. The first test sees it: the
  // cash line is sent with a debit of 1234.5 and a credit of 0.
  await field(page, 'Crédito USD').first().fill('7')
  await field(page, 'Débito USD').first().fill(debit)
  await field(page, 'Cuenta').last().selectOption('4.1.01 - Ventas')
  await field(page, 'Crédito USD').last().fill(credit)
}

test('only a balanced entry is booked; the statements follow it and its reversal', async ({
  page,
  backend,
}) => {
  // Emptied before the page opens, so that the totals and the count of entries below come from
  // this test alone.
  backend.world.journal = []
  await openBooks(page)
  await expect(page.getByText('No hay asientos en este rango.')).toBeVisible()
  // The dot groups thousands and the comma marks decimals, so the debit is 1234.5 against a credit
  // of 1234. The difference of 0.5 is enough to refuse the entry.
  await typeEntry(page, '1.234,50', '1234')
  await button(page, 'Guardar').click()
  await expect(page.getByText('Asiento desbalanceado')).toBeVisible()
  // The balance sheet is not asked for until its section is opened.
  expect(backend.calls(`GET ${BOOKS}/balance-sheet`)).toEqual([])

  // A typed entry is kept while another section is open, even if the phone drops the page there.
  await show(page, 'Balance General')
  // A total of zero also shows that the refused entry left nothing in the books.
  await expect(page.getByRole('row', { name: 'Total Activos $0,00' })).toBeVisible()
  await putAway(page)
  // Has to be registered before the reload, which can't go on while a question about leaving is
  // unanswered. `once` keeps it from accepting later dialogs.
  page.once('dialog', (leaving) => void leaving.accept())
  await page.reload()
  await show(page, 'Libro Diario')
  // Only the credit is typed again. The description, the accounts and the debit have to come back
  // from the kept draft, or the body checked below would differ.
  await field(page, 'Crédito USD').last().fill('1234,5')
  await button(page, 'Guardar').click()
  await expect(page.getByText('Asiento contable creado')).toBeVisible()
  // A single body means that the unbalanced attempt was stopped in the page. Accounts go out as
  // ids and amounts as plain numbers, whatever way they were typed.
  expect(sent(backend, 'POST', 'journal-entries')).toEqual([
    {
      description: 'Venta de prueba',
      lines: [
        { account_id: 'cash', debit_usdt: 1234.5, credit_usdt: 0, description: '' },
        { account_id: 'sales', debit_usdt: 0, credit_usdt: 1234.5, description: '' },
      ],
    },
  ])

  await show(page, 'Balance General')
  // Nothing was posted to capital, so this equity is the income of the sale. Without counting it,
  // assets of 1234.5 would stand against zero.
  await expect(page.getByRole('row', { name: 'Total Patrimonio $1.234,50' })).toBeVisible()
  // Exact, as text is otherwise matched by substring and without regard to case, and "Asiento
  // desbalanceado" would do as well.
  await expect(page.getByText('Balanceado', { exact: true })).toBeVisible()
  await show(page, 'Estado Resultados')
  await expect(page.getByRole('row', { name: 'Total Ingresos $1.234,50' })).toBeVisible()
  await show(page, 'Mayor')
  await field(page, 'Cuenta').selectOption('1.1.01 - Caja')
  await expect(page.getByRole('row', { name: 'Venta de prueba' })).toContainText('$1.234,50')

  await show(page, 'Libro Diario')
  await page.getByRole('button', { name: 'Venta de prueba' }).click()
  await button(page, 'Reversar').click()
  // The reversal is carried out but its answer is dropped. The page has to find out that it
  // worked: two entries below mean the sale and one reversal, where a blind repeat could give
  // three.
  backend.failNext({ call: `POST ${BOOKS}/journal-entries/`, losesAnswer: true })
  await page.getByRole('dialog').getByRole('button', { name: 'Reversar' }).click()
  await expect(page.getByText('Asiento reversado')).toBeVisible()
  await expect(page.getByText('2 asientos')).toBeVisible()
  await expect(button(page, 'Reversar')).toBeHidden()
  await show(page, 'Estado Resultados')
  // The reversal takes the income back: 1234.5 - 1234.5 = 0.
  await expect(page.getByRole('row', { name: 'Total Ingresos $0,00' })).toBeVisible()
})

test('an entry whose answer got lost is looked for on its own day, and booked once', async ({
  page,
  backend,
}) => {
  await openBooks(page)
  await typeEntry(page, '100', '100')
  // A day outside the current month, so a search limited to the journal on screen would miss the
  // entry.
  await field(page, 'Fecha').fill('2024-03-15')
  const call = `POST ${BOOKS}/journal-entries`
  // This request never reaches the backend, so nothing is booked and the page can report a plain
  // error. The form keeps its text for the second try.
  backend.failNext({ call, neverArrives: true })
  await button(page, 'Guardar').click()
  await expect(page.getByText('Error al crear asiento')).toHaveCount(1)

  // Now the entry is booked, but the answer is lost and the network stays away until
  // `restoreNetwork`. The page can't tell success from failure, so "Guardar" has to stay disabled
  // or a second press could book it twice.
  backend.failNext({ call, losesAnswer: true, thenAwayFor: Infinity })
  await button(page, 'Guardar').click()
  await expect(page.getByText('Aún no sabemos si se realizó')).toBeVisible()
  await expect(button(page, 'Guardar')).toBeDisabled()
  await expect(field(page, 'Descripción')).toHaveValue('Venta de prueba')
  // The form is locked until then, as it is emptied on success.
  await expect(field(page, 'Descripción')).toBeDisabled()
  backend.restoreNetwork()
  // The outage is ordered through the backend and not the browser, so the test fires the event
  // that tells the page to look again.
  await page.evaluate(() => window.dispatchEvent(new Event('online')))
  // The journal on screen shows this month, so the notice names the entry's date.
  await expect(page.getByText('Asiento contable creado. Es del 15/03/2024')).toBeVisible()
  // One entry from two attempts: the first left nothing behind, and the second was found rather
  // than sent again.
  expect(
    backend.world.journal.filter(({ entry_date }) => entry_date === '2024-03-15'),
  ).toHaveLength(1)
})

// Each row becomes a test of its own. The keys of `typed` are field labels, and `path` is the end
// of the address that the form posts to.
for (const { section, opener, path, typed, done } of [
  {
    section: 'Bancos',
    opener: 'Nueva Cuenta',
    path: 'bank-accounts',
    typed: { Banco: 'Banco de Venezuela' },
    done: 'Cuenta bancaria creada',
  },
  {
    section: 'Nómina',
    opener: 'Nuevo Periodo',
    path: 'payroll-periods',
    typed: { Inicio: '2025-03-01', Fin: '2025-03-15' },
    done: 'Periodo de nómina creado',
  },
]) {
  test(`"${opener}" adds one, even if its answer gets lost`, async ({ page, backend }) => {
    await openBooks(page)
    await show(page, section)
    await button(page, opener).click()
    for (const [label, text] of Object.entries(typed)) await field(page, label).fill(text)
    const call = `POST ${BOOKS}/${path}`
    backend.failNext({ call, neverArrives: true })
    await button(page, 'Guardar').click()
    // The start of the message is enough to match the error of either form.
    await expect(page.getByText('Error al crear')).toHaveCount(1)

    backend.failNext({ call, losesAnswer: true, thenAwayFor: Infinity })
    await button(page, 'Guardar').click()
    await expect(page.getByText('Aún no sabemos si se realizó')).toBeVisible()
    await expect(button(page, 'Guardar')).toBeDisabled()
    backend.restoreNetwork()
    await page.evaluate(() => window.dispatchEvent(new Event('online')))
    await expect(page.getByText(done)).toBeVisible()
    // One item was there from the start and one is added. A repeated request would make three.
    await expect(page.getByRole('tabpanel').getByRole('listitem')).toHaveCount(2)
  })
}

test('the date presets end on the following day, and the balance sheet follows them', async ({
  page,
}) => {
  // Fixed before the page opens, as the presets are worked out from the current day. On 15 March
  // the month runs from the 1st to the 16th, and "Last Month" from 1 February to 1 March.
  await page.clock.setFixedTime('2025-03-15T10:00:00-04:00')
  await openBooks(page)
  await expect(field(page, 'Desde')).toHaveValue('2025-03-01')
  await expect(field(page, 'Hasta')).toHaveValue('2025-03-16')
  await button(page, 'Last Month').click()
  await expect(field(page, 'Desde')).toHaveValue('2025-02-01')
  await show(page, 'Balance General')
  await expect(page.getByText('Al 2025-03-01')).toBeVisible()
})

test('a bank account is registered, and a payroll is filled and closed', async ({
  page,
  backend,
}) => {
  await openBooks(page)
  await show(page, 'Bancos')
  await button(page, 'Nueva Cuenta').click()
  await button(page, 'Guardar').click()
  await expect(page.getByText('Nombre del banco requerido')).toBeVisible()
  // The spaces around the name are dropped before it is sent, and the number left empty goes out
  // as null.
  await field(page, 'Banco').fill(' Caja chica ')
  await field(page, 'Tipo').selectOption('Ahorro')
  await field(page, 'Saldo apertura USD').fill('100')
  await button(page, 'Guardar').click()
  await expect(page.getByText('savings • Sin número')).toBeVisible()
  expect(sent(backend, 'POST', 'bank-accounts')).toMatchObject([
    { bank_name: 'Caja chica', account_number: null, currency: 'usdt', opening_balance_bs: 0 },
  ])
  // Debits are positive and credits negative, so the postings of an entry add up to zero: 100 into
  // the bank, -100 for capital.
  expect(backend.world.journal.at(-1)!.postings).toEqual([
    ['banks', 100],
    ['capital', -100],
  ])
  // After a reload the account can only come from the backend, not from what the form left on
  // screen.
  await page.reload()
  await expect(page.getByText('savings • Sin número')).toBeVisible()
  await show(page, 'Libro Diario')
  await expect(page.getByText('Saldo de apertura: Caja chica')).toBeVisible()

  await show(page, 'Nómina')
  await button(page, 'Nuevo Periodo').click()
  await field(page, 'Inicio').fill('2025-03-01')
  await button(page, 'Guardar').click()
  await expect(page.getByText('Fechas requeridas')).toBeVisible()
  await field(page, 'Fin').fill('2025-03-15')
  await button(page, 'Guardar').click()
  // A locator is looked up anew at each use, so `march` still finds the period after its content
  // changes.
  const march = page.getByRole('listitem').filter({ hasText: 'Periodo 2025-03-01 a 2025-03-15' })
  await expect(march).toBeVisible()

  // Both buttons open the same form: its text goes to the period that was pressed last.
  await button(page, '+ Empleado').last().click()
  await field(page, 'Nombre').fill('Ana Rivas')
  await march.getByRole('button', { name: '+ Empleado' }).click()
  await field(page, 'Salario bruto USD').fill('200')
  // The lost answer must not add the employee twice: the gross below stays at 200, and one body
  // was sent.
  backend.failNext({ call: `POST ${BOOKS}/payroll-periods/`, losesAnswer: true })
  await button(page, 'Guardar').click()
  await expect(page.getByText('Entrada de nómina creada')).toBeVisible()
  // The net is 200 - 11 = 189. The form sends only the gross, so the deductions are not typed by
  // anyone. The texts join without spaces because the elements stand side by side.
  await expect(march).toContainText('Bruto$200,00Deducciones-$11,00Neto$189,00')
  expect(sent(backend, 'POST', 'payroll-periods/')).toEqual([
    { employee_name: 'Ana Rivas', gross_salary_usdt: 200 },
  ])

  await march.getByRole('button', { name: 'Cerrar' }).click()
  backend.failNext({ call: `PATCH ${BOOKS}/payroll-periods/`, losesAnswer: true })
  await button(page, 'Cerrar periodo').click()
  await expect(page.getByText('Periodo cerrado')).toBeVisible()
  await expect(march).toContainText('closed')
  // A closed period can't be changed, so it offers neither a new employee nor another closing.
  await expect(march.getByRole('button')).toHaveCount(0)
  // The expense is the gross of 200, not the 189 paid out.
  expect(backend.world.journal.at(-1)!.postings).toContainEqual(['wages', 200])
  await show(page, 'Libro Diario')
  await expect(page.getByText('Nómina 2025-03-01 a 2025-03-15')).toBeVisible()
})

test('tax settings are saved only once read, and the sales book follows them', async ({
  page,
  backend,
}) => {
  // Installed before the page loads, so that `passTimeUntil` can move its timers through the waits
  // between failed reads.
  await page.clock.install()
  await openBooks(page)
  backend.failNext({ call: `GET ${BOOKS}/tax-settings`, status: 500, times: 3 })
  await show(page, 'Config. Fiscal')
  await passTimeUntil(page, button(page, 'Reintentar'))
  // With no settings read, saving could overwrite the stored ones with values nobody chose.
  await expect(button(page, 'Guardar Configuración')).toBeHidden()
  await button(page, 'Reintentar').click()
  await expect(field(page, 'IVA (%)')).toBeVisible()
  await show(page, 'Reportes SENIAT')
  await field(page, 'Desde').fill('2020-01-01')
  // Row 0 is the header. The tax has to be above zero here, or the zero after the change would
  // prove nothing.
  await expect(page.getByRole('row').nth(1)).not.toContainText('$0,00')
  await show(page, 'Config. Fiscal')
  // An empty rate counts as 0, and the field shows that after saving. The untouched 1500 is sent
  // along with it.
  await field(page, 'IVA (%)').fill('')
  await field(page, 'RIF').fill('j-123')
  backend.failNext({ call: `PUT ${BOOKS}/tax-settings`, losesAnswer: true })
  await button(page, 'Guardar Configuración').click()
  await expect(page.getByText('Configuración fiscal guardada')).toBeVisible()
  await expect(field(page, 'IVA (%)')).toHaveValue('0')
  expect(sent(backend, 'PUT', 'tax-settings')).toMatchObject([
    { iva_rate_percent: 0, islr_applies_from_usdt: 1500, tax_id_rif: 'j-123' },
  ])

  await show(page, 'Reportes SENIAT')
  await expect(page.getByRole('row').nth(1)).toContainText('$0,00')
  // The sales are voided on another device.
  backend.world.orders = []
  // An event sent before the page listens is lost, so it is sent again on each round. The short
  // timeout leaves room for more rounds.
  await expect(async () => {
    const event = { storeId: STORES.espiga.id, orderId: 'any' }
    backend.emit(`store:${STORES.espiga.id}:orders`, 'store:order-updated', event)
    await expect(page.getByText('No hay registros en este rango.')).toBeVisible({ timeout: 2000 })
  }).toPass()
  await button(page, 'Libro de Compras').click()
  await expect(page.getByRole('row').nth(1)).toContainText(/J\d{9}/)
})

test('a bookkeeper reads every section and changes nothing', async ({ page, backend }) => {
  backend.world.taxSettings = {}
  const sofia = backend.world.staff.find(({ user_id }) => user_id === PEOPLE.sofia.id)!
  // Set before signing in, so the page starts with the reading permission alone.
  sofia.permissions = ['store.accounting.view']
  await openBooks(page, 'sofia')
  // `Nuev` covers both "Nuevo" and "Nueva". The `$` limits "Cerrar" to the whole name, so buttons
  // that merely begin with it don't count.
  const writes = page.getByRole('button', { name: /^(Nuev|Reversar|Guardar|Cerrar$|\+ Empleado)/ })
  // Opens the entry, as that is where "Reversar" would appear.
  await page.getByRole('button', { name: 'Desayunos para el Colegio' }).click()
  for (const [section, text] of [
    ['Libro Diario', '1.1.03 - Cuentas por cobrar'],
    ['Bancos', 'Banco de Venezuela'],
    ['Nómina', 'Deducciones'],
    ['Config. Fiscal', 'Configuración Fiscal SENIAT'],
  ] as const) {
    await show(page, section)
    // The content has to be there first: a count of zero would pass at once on a section that is
    // still loading.
    await expect(page.getByText(text).filter({ visible: true })).toBeVisible()
    await expect(writes).toHaveCount(0)
  }
  // A store without settings has the usual ones, and they are read only once.
  await expect(field(page, 'IVA (%)')).toHaveValue('16')
  expect(backend.calls(`GET ${BOOKS}/tax-settings`)).toHaveLength(1)

  const headers = { Authorization: 'Bearer token-sofia' }
  // Goes past the page to the backend itself. The empty body gets 403 and not a complaint about
  // its content, so the permission is what refuses it.
  const answer = await page.request.post(`${BOOKS}/journal-entries`, { headers, data: {} })
  expect(answer.status()).toBe(403)
})
