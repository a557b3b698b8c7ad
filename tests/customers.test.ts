/*
 * Drives the store dashboard's customer register, its dialog and its tier settings in a real
 * browser, and checks both the Spanish text on screen and the requests that reached a test
 * backend. Each test starts signed in as luis, so they share the helpers for opening a tab,
 * finding rows and handing over a CSV. Through the backend fixture a test queues failures before
 * the click that should meet them, reads back the recorded calls, or edits the stored data
 * directly. The expected totals come from the seeded customers, so a change to that seed moves
 * many numbers here.
 */
import { readFile } from 'node:fs/promises'
import type { Page, Route } from '@playwright/test'
import { PEOPLE, STORES } from '../backend/server/people.ts'
import { neighbour } from '../backend/store_finance/customerSeed.ts'
import { expect, passTimeUntil, signInAs, test } from './app.ts'

const STORE = `/api/store/${STORES.espiga.id}`
const CUSTOMERS = `${STORE}/customers`
/**
 * Matches the whole name, and takes the first hit because a locator that finds several buttons
 * would make the click throw.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first()
const row = (page: Page, text: string) => page.getByRole('row').filter({ hasText: text })
const said = (page: Page, text: string) => expect(page.getByText(text).first()).toBeVisible()
/**
 * The query is pasted in after the tab name, so a caller can add further parameters, as the first
 * test does with clients.page.
 */
const open = (page: Page, query: string) => page.goto(`/store/la-espiga/dashboard?tab=${query}`)
/**
 * Builds the CSV in memory, one argument per line, so that no fixture file is needed.
 */
const pick = (page: Page, ...lines: string[]) =>
  page.locator('input[accept=".csv"]').setInputFiles({
    name: 'agenda.csv',
    mimeType: 'text/csv',
    buffer: Buffer.from(lines.join('\n')),
  })

test.beforeEach(({ page }) => signInAs(page, 'luis'))

test('the register is paged, searched and exported without a token', async ({ page, backend }) => {
  // Page 45 doesn't exist: 214 customers at 20 a page make 11 pages, so the register has to fall
  // back to the last one, rows 201 to 214. At 50 a page there are 5.
  await open(page, 'clients&clients.page=45')
  await said(page, 'Mostrando 201 - 214 de 214')
  await page.getByLabel('Clientes por página').first().selectOption('50')
  await said(page, 'Página 1 / 5')
  await page.getByLabel('Estado').selectOption('inactive')
  await page.getByLabel('Buscar clientes').fill('0412555')
  // Nobody matches both filters, which leaves a single row in the table and no "Mostrando" line.
  // The request must also ask for page 1 again, since the old position means nothing in a filtered
  // list.
  await expect(page.getByRole('row')).toHaveCount(1)
  await expect(page.getByText('Mostrando')).toHaveCount(0)
  expect(backend.calls(`GET ${CUSTOMERS}`).at(-1)!.query).toEqual({
    page: '1',
    limit: '50',
    search: '0412555',
    status: 'inactive',
  })

  // The wait starts before the click, otherwise a fast download could be over before anyone
  // listens for it.
  const saving = page.waitForEvent('download')
  await button(page, 'Exportar').click()
  expect(await readFile(await (await saving).path(), 'utf8')).toContain('Pedro Salas;V-12987654')
  // The export carries the search but not the status filter, which is why Pedro is in the file
  // although the filtered table showed nobody.
  expect(backend.calls(`GET ${CUSTOMERS}/export`)[0]!.query).toEqual({ search: '0412555' })
})

test('a failed read is not an empty register', async ({ page, backend }) => {
  // Two failures: the live connection may read once by itself.
  backend.failNext({ call: `GET ${CUSTOMERS}`, status: 403, times: 2 })
  await open(page, 'clients')
  await said(page, 'No pudimos cargar los clientes')
  // The button can vanish between attempts if the live connection reloads the list, so each round
  // clicks it only when it is there and then looks for the row.
  await expect(async () => {
    const retry = button(page, 'Reintentar')
    if (await retry.isVisible()) await retry.click()
    await expect(row(page, 'María Pérez')).toBeVisible({ timeout: 1000 })
  }).toPass()
  await row(page, 'María Pérez').getByTitle('Ver pedidos').click()
  await expect(page.getByRole('dialog')).toContainText(/Pedido #\d+/)
})

test('ticked customers change their tier, and stay ticked after a failure', async ({
  page,
  backend,
}) => {
  await open(page, 'clients')
  await page.getByLabel('Seleccionar fila 1', { exact: true }).check()
  await button(page, 'Siguiente').click()
  // María's absence proves that the second page has loaded; the tick made on the first page must
  // still count there.
  await expect(row(page, 'María Pérez')).toHaveCount(0)
  await said(page, '1 seleccionado')
  // Clicking the count selects the page on screen. It then reads 20 rather than 21, so the
  // customer ticked on the first page is no longer included.
  await page.getByText('1 seleccionado').click()
  await said(page, '20 seleccionados')
  backend.failNext({ call: `POST ${CUSTOMERS}/bulk-tier`, status: 500 })
  await button(page, 'Marcar como Clientes Antiguos').click()
  await said(page, 'Error al actualizar niveles')
  // No row is ticked again after the failure, so reaching 20 updated customers shows that the
  // selection survived it. Success then clears it.
  await page.getByLabel('Cambiar nivel').selectOption('Mayorista')
  await said(page, '20 clientes actualizados')
  await expect(row(page, 'Mayorista')).toHaveCount(20)
  await expect(page.getByText('20 seleccionados')).toHaveCount(0)
})

test('a customer is registered and verified', async ({ page, backend }) => {
  await open(page, 'clients')
  await button(page, 'Nuevo').click()
  await button(page, 'Guardar Cliente').click()
  await said(page, 'Nombre obligatorio')
  await page.getByLabel('Nombre completo').fill('Olga Ruiz')
  // Pedro's document written with dots. It must be recognised as the stored V-12987654 and refused
  // as a duplicate.
  await page.getByLabel('Cédula').fill('V-12.987.654')
  await page.getByLabel('Teléfono (opcional)').fill('0416 5550909')
  await page.getByLabel('Email (opcional)').fill('olga')
  await button(page, 'Guardar Cliente').click()
  await page.getByLabel('Email (opcional)').fill('')
  await button(page, 'Guardar Cliente').click()
  await said(page, 'Ya existe un cliente con ese documento')
  // Three clicks on save, one request: the missing name and the malformed email were both stopped
  // in the form.
  expect(backend.calls(`POST ${CUSTOMERS}`)).toMatchObject([{ body: { email: '' } }])
  await page.getByLabel('Cédula').fill('20555111')
  // The answer to this POST gets lost, and the screen must still end in success rather than an
  // error.
  backend.failNext({ call: `POST ${CUSTOMERS}`, losesAnswer: true })
  await button(page, 'Guardar Cliente').click()
  await said(page, 'Cliente registrado')

  await row(page, 'Olga Ruiz').getByTitle('Verificar').click()
  await button(page, 'Enviar código de verificación').click()
  await said(page, 'Código enviado')
  await page.getByPlaceholder('Código de 6 dígitos').fill('111111')
  await button(page, 'Confirmar').click()
  await said(page, 'Código incorrecto o expirado')
  await page.getByPlaceholder('Código de 6 dígitos').fill('123456')
  await button(page, 'Confirmar').click()
  // Both values are normalised: 20555111 gains the V- prefix, and 0416 5550909 loses its leading 0
  // and becomes +584165550909.
  await expect(row(page, 'Olga Ruiz')).toContainText(/V-20555111.*\+584165550909.*Verificado/)
})

test('an import waits out a rate limit, and accounts for every contact', async ({
  page,
  backend,
}) => {
  // The waits between attempts run on the page's clock, so it has to be replaced before the page
  // loads for passTimeUntil to move it on.
  await page.clock.install()
  await open(page, 'clients')
  const call = `POST ${CUSTOMERS}/import`
  // The failures are used up in this order. Batch 1 meets two 500s and is given up. Batch 2 waits
  // out two 429s, survives one 500 and then succeeds, so a rate limit doesn't use up the single
  // retry a server error gets.
  backend.failNext({ call, status: 500, times: 2 })
  backend.failNext({ call, status: 429, headers: { 'retry-after': '1' }, times: 2 })
  backend.failNext({ call, status: 500 })
  const contacts = Array.from(
    { length: 119 },
    (_, number) => `Amigo ${number},0424${1_000_000 + number}`,
  )
  // 119 friends plus Pedro make 120 contacts to send; the 0212 number is left out and reported.
  // Batches are 50, 50 and 20. The first is lost, and Pedro already exists, which gives 69 new, 1
  // existing and 50 errors.
  await pick(page, 'nombre,telefono', ...contacts, 'Pedro,0412-5550177', 'Oficina,0212-5550000')
  await said(page, '1 contacto sin importar')
  await page.getByLabel('Tipo de cliente para importar').selectOption('Frecuente')
  await button(page, 'Importar contactos').click()
  await said(page, 'Error en lote 1, continuando...')
  await passTimeUntil(
    page,
    page.getByText('Importación completa: 69 nuevos, 1 existentes, 50 errores'),
  )
  // Two attempts for batch 1, four for batch 2 and one for batch 3.
  expect(backend.calls(call).map(({ body }) => body.contacts.length)).toEqual([
    50, 50, 50, 50, 50, 50, 20,
  ])
  expect(backend.world.storeCustomers.at(-1)).toMatchObject({ tier_id: 'tier-frecuente' })
  await page.getByRole('dialog', { name: 'Importación completada' }).getByLabel('Cerrar').click()
  // 214 customers before, plus the 69 new ones.
  await said(page, 'Mostrando 1 - 20 de 283')
})

test('the dialog changes a tier in place and imports a Google export', async ({
  page,
  backend,
}) => {
  // Set before the page opens so that the dialog loads it. Changing the tier must send this
  // personal discount along unchanged, as the PATCH body below shows.
  backend.world.storeCustomers[0]!.discount_override_percentage = 7.5
  await open(page, 'overview')
  await page.getByRole('button', { name: /^Clientes registrados/ }).click()
  await said(page, '7,5% desc. aplicado')
  await page.getByLabel('Nivel de María Pérez').selectOption('Sin nivel')
  await said(page, 'Nivel actualizado')
  await expect(page.getByLabel('Nivel de María Pérez')).toHaveValue('')
  expect(backend.calls(`PATCH ${CUSTOMERS}/${PEOPLE.maria.id}/tier`)[0]!.body).toEqual({
    tier_id: '',
    discount_override_percentage: 7.5,
  })
  // The empty phonetic column also has "First Name" in its header, so names must come from the
  // right one of the two.
  await pick(
    page,
    'First Name,Phonetic First Name,Phone 1 - Value',
    'Olga,,04165550909',
    'Pedro,,04125550177',
    'Oficina,,02125550000',
  )
  await said(page, 'Importación completada: 1 nuevos, 1 existentes. 1 contacto sin importar.')
})

test('the dialog shows the first rows of a long register before the rest has come', async ({
  page,
  backend,
}) => {
  // Brings the 214 seeded customers to 1,000. The final aria-rowcount is 1001 because it includes
  // the header row.
  backend.world.storeCustomers.push(...Array.from({ length: 786 }, (_, n) => neighbour(1000 + n)))
  const held: Route[] = []
  // The pattern ends without a query string, so paged requests pass and only the read of the whole
  // register is held. It stays pending until continue is called.
  await page.route(`**${CUSTOMERS}`, (route) => void held.push(route))
  await open(page, 'overview')
  await page.getByRole('button', { name: /^Clientes registrados/ }).click()
  await said(page, 'Cargando 1.000 clientes…')
  await expect(row(page, 'María Pérez')).toBeVisible()
  await held.at(-1)!.continue()
  await expect(page.getByRole('table')).toHaveAttribute('aria-rowcount', '1001')
})

test('tiers are added, changed and deleted, and the built-in one keeps its name', async ({
  page,
  backend,
}) => {
  await open(page, 'settings')
  const adding = page.getByRole('form', { name: 'Nuevo nivel' })
  // The spaces must be trimmed: the lookup further down finds the tier by the exact name VIP.
  await adding.getByLabel('Agregar nuevo nivel').fill(' VIP ')
  await adding.getByLabel('Descuento').fill('120')
  await button(page, 'Agregar').click()
  await said(page, 'El descuento debe estar entre 0 y 100')
  await adding.getByLabel('Descuento').fill('12,5')
  await button(page, 'Agregar').click()
  await said(page, '12,5% desc.')
  await expect(adding.getByLabel('Agregar nuevo nivel')).toHaveValue('')

  await button(page, 'Editar Clientes Antiguos').click()
  // An emptied discount is saved as 0, and the PATCH holds that field alone because the name
  // wasn't changed.
  await page
    .getByRole('form', { name: /^Editar/ })
    .getByLabel('Descuento')
    .fill('')
  await button(page, 'Guardar nivel').click()
  await said(page, 'Nivel actualizado')
  expect(backend.calls('PATCH')[0]!.body).toEqual({ discount_percentage: 0 })
  await expect(button(page, 'Eliminar Clientes Antiguos')).toHaveCount(0)

  await button(page, 'Editar VIP').click()
  await page.getByLabel('Nombre del nivel', { exact: true }).fill('Vecinos')
  // The discount changes on another device.
  const vip = backend.world.customerTiers[STORES.espiga.id]!.find(({ name }) => name === 'VIP')!
  // The open form still shows 12,5. Saving the new name must not send that stale discount back, so
  // 5 has to survive.
  vip.discount_percentage = 5
  await button(page, 'Guardar nivel').click()
  await said(page, '5% desc.')
  expect(vip).toMatchObject({ name: 'Vecinos', discount_percentage: 5 })

  // Registered before the click, because Playwright dismisses a dialog nobody listens for, and the
  // tier would then stay.
  page.once('dialog', (question) => void question.accept())
  await button(page, 'Eliminar Vecinos').click()
  await expect(button(page, 'Eliminar Vecinos')).toHaveCount(0)
})
