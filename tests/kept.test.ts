/*
 * Fills a browser's storage with records taken from real use of an earlier release and checks that
 * the app carries on with the unfinished work. The tests open their page through `openOn`, which
 * signs in, registers a script that writes the records and only then navigates, so the app finds
 * them at its first start. Stored times are moved towards the present on the way. The first tests
 * expect stored work to be resumed, while the later ones damage the records through `change` and
 * expect the app to open, warn and still work.
 */
import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { PASSWORD, PEOPLE, walletOf } from '../backend/server/people.ts'
import { button, expect, signInAs, test } from './app.ts'
import { claimOffer } from './shopping.ts'

/**
 * What some phones and a till had stored when a release of January 2027 was closed during their
 * work.
 */
const DEVICES: Record<string, Record<'local' | 'session', Record<string, string>>> = JSON.parse(
  readFileSync('tests/keptDevices.json', 'utf8'),
)
/**
 * The moment that counts as "now" in the records. A time stored as 19:25 that day reaches the page
 * as one minute before the test runs.
 */
const TAKEN_AT = Date.parse('2027-01-01T19:26:00Z')

type Person = 'maria' | 'rosa' | 'sofia' | 'luis'
type Change = (text: string) => string

/**
 * Opens a page on a person's device. It holds the records whose keys match `only`, as if just
 * written.
 */
async function openOn(
  page: Page,
  person: Person,
  address: string,
  { only = /./, change = (text) => text }: { only?: RegExp; change?: Change } = {},
) {
  const passed = Date.now() - TAKEN_AT
  // `change` comes first, so its patterns see the text as it was stored, before any time is moved.
  // Of the 13-digit numbers only those starting with 17988 are moved, which as milliseconds run
  // from 10:40 on 1 January 2027 to 14:26 the next day (UTC). A stored time outside that span
  // stays as it is.
  const asOfNow = (text: string) =>
    change(text)
      .replaceAll(/\b17988\d{8}\b/g, (ms) => String(Number(ms) + passed))
      .replaceAll(/2027-01-01T[\d:.]+Z/g, (time) =>
        new Date(Date.parse(time) + passed).toISOString(),
      )
  // `only` must not have the `g` flag: `test` would then remember its position from one key to the
  // next and skip matching keys.
  const recordsIn = (area: 'local' | 'session') =>
    Object.entries(DEVICES[person]![area])
      .filter(([key]) => only.test(key))
      .map(([key, text]) => [key, asOfNow(text)] as const)
  await signInAs(page, person)
  await page.addInitScript(
    ([local, session]) => {
      // The script runs again at every navigation of the page. Without this mark a second `goto`
      // would write the old records over what the app has stored since.
      if (sessionStorage.getItem('is-filled')) return
      sessionStorage.setItem('is-filled', 'yes')
      for (const [key, text] of local!) localStorage.setItem(key, text)
      for (const [key, text] of session!) sessionStorage.setItem(key, text)
    },
    [recordsIn('local'), recordsIn('session')],
  )
  await page.goto(address)
}

const cartLines = (page: Page) => page.getByRole('list', { name: 'Carrito' }).getByRole('listitem')
/**
 * The colon ends the number, so that table 3 does not also match a table 30.
 */
const table = (page: Page, number: number) => button(page, new RegExp(`^Mesa ${number}:`))

test.describe('begun with an earlier release, it goes on in this one:', () => {
  test('a cart with an order that got no answer', async ({ page, backend }) => {
    claimOffer(backend)
    await openOn(page, 'maria', '/store/la-espiga', { only: /cart|v1:purchase|unanswered/ })
    await button(page, /^Abrir carrito/).click()
    await expect(page.getByText('4 productos en total')).toBeVisible()
    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText('Orden creada exitosamente')).toBeVisible()
    // The repeated order must carry the id it was first sent with. A fresh id would make it look
    // like a second order.
    expect(backend.calls('POST /api/store/order/create')[0]!.body.client_request_id).toBe(
      '563ba8d8-ee4f-4965-9659-0715c05cc8e6',
    )
  })

  test('a transfer and a purchase of Fires', async ({ page, backend }) => {
    await openOn(page, 'maria', '/lobby', {
      only: /v1:transfer|:purchase$|awaited/,
      // An earlier release told transfers apart by another text.
      change: (text) => text.replace(' 2500', ' 25.00'),
    })
    await expect(page.getByLabel('Referencia Bancaria')).toHaveValue('998877')
    await expect(page.getByText('700,00 🔥')).toBeVisible()
    await page.goto('/lobby?open=send')
    await button(page, 'Reintentar envío').click()
    await expect(page.getByText('25 fuegos enviados exitosamente')).toBeVisible()
    // The list must have exactly one entry. It keeps the stored operation id even though the text
    // that told transfers apart now reads 25.00 instead of 2500.
    expect(backend.calls('POST /api/economy/transfer').map(({ body }) => body)).toMatchObject([
      { amount: '25', client_operation_id: '63f4f6a5-c08b-4950-97f4-ead98aa1f899' },
    ])
  })

  test('a won game, a talk and what was typed', async ({ page, backend }) => {
    const { defenders } = backend.world
    // Starts the count at a known 0, so that 1 can only come from the stored game being reported.
    defenders[PEOPLE.maria.id] = { ...defenders[PEOPLE.maria.id]!, games_played: 0 }
    await openOn(page, 'maria', '/store/la-espiga', {
      only: /game|chat|message|post|wizard|raffle/,
    })
    await expect.poll(() => defenders[PEOPLE.maria.id]!.games_played).toBe(1)
    await page.getByTitle('Chat', { exact: true }).click()
    await expect(page.getByPlaceholder(/^Mensaje para/)).toHaveValue('Voy en')
    await button(page, 'Chat Global').click()
    await expect(page.getByRole('log')).toContainText('Hola a todos')
    await page.goto('/garage-sales')
    await page.getByRole('tab', { name: 'Productos' }).click()
    await button(page, 'Crear mi primera publicación').click()
    await expect(page.getByLabel('Título de la publicación')).toHaveValue('Silla')
    await page.goto('/raffles')
    await button(page, 'Crear Rifa').click()
    await expect(page.getByLabel('Nombre de la Rifa')).toHaveValue('Rifa de fin de año')
  })

  test('a ride for another day', async ({ page }) => {
    await openOn(page, 'maria', '/lobby', { only: /ride|transport/ })
    await button(page, /^Pedir un viaje/).click()
    await expect(page.getByRole('combobox', { name: 'Destino', exact: true })).toHaveValue(/Sambil/)
    // This date lies outside the patterns in `openOn`, so it arrives unmoved.
    await expect(page.getByLabel('Fecha')).toHaveValue('2099-01-02')
  })

  test('a sale at a till, its tables, and an invoice set aside', async ({ page, backend }) => {
    await page.setViewportSize({ width: 1280, height: 800 })
    const malta = { id: 'espiga-malta', name: 'Malta', price_usdt: 1.1, quantity: 1, modifiers: [] }
    const third = backend.world.tableTabs.find(({ table_label }) => table_label === 'Mesa 3')
    // Changes the tab in place if there is one, as a second tab with the same label would make
    // table 3 ambiguous. Otherwise the first tab serves as the pattern, so the world needs at
    // least one.
    if (third) Object.assign(third, { cart_items: [malta], version: 2 })
    else
      backend.world.tableTabs.push({
        ...backend.world.tableTabs[0]!,
        table_label: 'Mesa 3',
        cart_items: [malta],
        version: 2,
      })
    // Takes every record except those with `:change:` somewhere in their key.
    await openOn(page, 'sofia', '/store/la-espiga/pos', { only: /^(?!.*:change:)/ })
    await expect(cartLines(page)).toHaveText([/Golfeado/, /parchita/])
    await expect(page.getByText('Pago QR en espera')).toBeVisible()
    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText('Pago procesado con éxito')).toBeVisible()
    await table(page, 3).click()
    await expect(page.getByLabel('Nombre del cliente')).toHaveValue('Ana')
    await button(page, 'Recuperar facturas').click()
    await button(page, /Pedro/).click()
    await expect(cartLines(page)).toHaveText([/Quesillo/])
    // Only the confirmed sale was sent. Opening the table and fetching the invoice back created no
    // order.
    expect(backend.calls('POST /api/store/order/create')).toHaveLength(1)
  })
})

/** Removes the field at one place from every record, at any depth. */
const without = (place: number) => (text: string) => {
  // Arrays keep their length and only their items are searched. With place 0,
  // `{"id":7,"to":{"x":1,"y":2}}` becomes `{"to":{"y":2}}`; with place 1 it becomes `{"id":7}`. An
  // object with too few fields loses nothing at its own level.
  const lessOf = (value: unknown): unknown => {
    if (Array.isArray(value)) return value.map(lessOf)
    if (typeof value !== 'object' || value === null) return value
    const fields = Object.entries(value).toSpliced(place, 1)
    return Object.fromEntries(fields.map(([name, field]) => [name, lessOf(field)]))
  }
  // Records that are plain text have no fields, and parsing them could throw, so they pass
  // unchanged.
  return /^[[{]/.test(text) ? JSON.stringify(lessOf(JSON.parse(text))) : text
}

for (const place of [0, 1, 2, 3]) {
  test(`a phone whose records all lack their field ${place} opens, and keeps the rest`, async ({
    page,
  }) => {
    await openOn(page, 'maria', '/store/la-espiga', { change: without(place) })
    // How much of the cart survives may differ with the lost field, so any digit from 1 to 5 will
    // do.
    await expect(page.getByTitle('Mi Bolso')).toHaveText(/[1-5]/)
    await expect(page.getByText('Cachito de jamón').first()).toBeAttached()
    await page.goto('/lobby')
    await expect(page.getByText('Pedir un viaje')).toBeAttached()
    // An absent text passes at once, so this comes after the check that the lobby has been drawn.
    await expect(page.getByText('Error en la Aplicación')).toHaveCount(0)
  })

  test(`a till whose records all lack their field ${place} warns of the unanswered sale, and can sell`, async ({
    page,
  }) => {
    await page.setViewportSize({ width: 1280, height: 800 })
    await openOn(page, 'sofia', '/store/la-espiga/pos', { change: without(place) })
    await expect(page.getByText('Aún no sabemos si se realizó')).toBeVisible()
    await button(page, 'Descartar').click()
    await page.getByRole('list', { name: 'Productos' }).getByText('Malta').click()
    await button(page, /^Pagar/).click()
    await button(page, 'Insertar monto total en USD (efectivo)').click()
    await button(page, 'Confirmar Pago').click()
    await expect(page.getByText('Pago procesado con éxito')).toBeVisible()
  })
}

test('a new transfer asks first while an earlier one, stored without amount and time, is unanswered', async ({
  page,
  backend,
}) => {
  const sent = () => backend.calls('POST /api/economy/transfer').map(({ body }) => body.amount)
  // Each pattern takes one comma along with its field, which leaves the rest valid JSON.
  const change = (text: string) => text.replace(',"amount":"25"', '').replace(/"sentAt":\d+,/, '')
  await openOn(page, 'maria', '/lobby', { only: /v1:transfer/, change })
  await expect(page.getByRole('alert')).toContainText('Búscala en tu historial')
  await page.getByLabel('Dirección de Billetera Destino').fill(walletOf(PEOPLE.carlos.id))
  await page.getByLabel('Cantidad de Fuegos').fill('10')
  await button(page, 'Continuar').click()
  await page.getByLabel('Contraseña Actual').fill(PASSWORD)
  await button(page, 'Confirmar').click()
  // The first question is refused and the second accepted. The listener has to exist before the
  // click, because Playwright dismisses dialogs by itself when nobody listens.
  const answers = [false, true]
  page.on('dialog', (question) => (answers.shift() ? question.accept() : question.dismiss()))
  await button(page, 'Confirmar Envío').click()
  // One answer is left, so exactly one question was asked, and refusing it sent nothing.
  expect(answers).toEqual([true])
  expect(sent()).toEqual([])
  await button(page, 'Confirmar Envío').click()
  await expect(page.getByText('10 fuegos enviados exitosamente')).toBeVisible()
  expect(sent()).toEqual(['10'])
})
