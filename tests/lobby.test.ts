/*
 * Drives the /lobby page in a browser as different signed-in people, and checks what they see and
 * where the buttons lead. The back end's data is in `backend.world`, which tests change directly,
 * while `failNext` queues refusals or delays and `calls` lists the requests received. The page
 * learns of a change when it next reads, so the data is set up before the lobby opens, or a
 * reload, a click or a poll follows. Tests that depend on polling or on turning offers install the
 * page's clock first and move it by hand.
 */
import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE, type PersonName, STORES } from '../backend/server/people.ts'
import { storeDayOf } from '../backend/server/storeDays.ts'
import { storeIn } from '../backend/server/stores.ts'
import { totalOf } from '../backend/store/sales.ts'
import { SYSTEM_ROLES, type SystemRole } from '../backend/store/systemRoles.ts'
import { tradeOf } from '../backend/store/trade.ts'
import { formatUsd } from '../src/core/format.ts'
import { expect, signInAs, test } from './app.ts'

/**
 * Waits for the heading, so that the steps of a test start on a drawn page. Changes that the first
 * read must see have to be made before this call.
 */
async function openLobby(page: Page, name: PersonName = 'maria'): Promise<void> {
  await signInAs(page, name)
  await page.goto('/lobby')
  await expect(page.getByRole('heading', { name: 'Lobby' })).toBeVisible()
}

/** Today's sales, as the reports show them. */
function salesOfBakery(page: Page, { world }: Backend) {
  // There is no end to the range: it runs from the start of the current store day. The total comes
  // from the same `world` that the page is served from, so the expected text follows the data.
  const today = { from: storeDayOf(Date.now()) }
  const { sales } = tradeOf(world, STORES.espiga.id, today)
  // The first one: right after midnight the commission below is $0,00, too.
  return page.getByText(formatUsd(totalOf(sales))).first()
}

/**
 * The order matters: the role test drops the gift entry for non-owners and then takes the first
 * `count` of what is left. The till must therefore stay last.
 */
const SHORTCUTS = [
  [/^Regalos\/Pérdidas/, '/store/la-espiga/dashboard?openGiftLoss=1'],
  [/^Ingresos de la tienda/, '/store/la-espiga/dashboard?tab=reports'],
  [/^POS/, '/store/la-espiga/pos'],
] as const

// `count` is the number of shortcuts left to the role. An owner keeps all 3; a seller loses the
// gift entry and keeps 2, the income and the till; marketing keeps the first of those two.
for (const [role, count] of [
  ['owner', 3],
  ['seller', 2],
  ['marketing', 1],
] as const) {
  test(`a store's ${role} gets the shortcuts of that role`, async ({ page, backend }) => {
    // Must precede the sign-in, so that the lobby is drawn for the new role. The rest of the staff
    // record stays as it was.
    backend.world.staff.find(({ user_id }) => user_id === PEOPLE.luis.id)!.role = role
    await openLobby(page, 'luis')
    await expect(salesOfBakery(page, backend)).toBeVisible()
    // `String` gives the source text of the pattern, so 'Reg' is found in the first entry and in
    // neither of the others.
    const allowed = SHORTCUTS.filter(([name]) => role === 'owner' || !String(name).includes('Reg'))
    for (const [name, target] of allowed.slice(0, count)) {
      await page.getByRole('button', { name }).click()
      await expect(page).toHaveURL(target)
      // Back does not always lead here: one of them opens a dialog, which Back closes.
      await page.goto('/lobby')
    }
    for (const [name] of SHORTCUTS) {
      // Patterns are compared by identity. That works because `filter` and `slice` hand on the
      // same RegExp objects.
      const isAllowed = allowed.slice(0, count).some(([known]) => known === name)
      await expect(page.getByRole('button', { name })).toHaveCount(isAllowed ? 1 : 0)
    }
  })
}

test('staff find the screen of their job, in each of their stores', async ({ page, backend }) => {
  const { staff } = backend.world
  const sofia = staff.find(({ user_id }) => user_id === PEOPLE.sofia.id)!
  // The key of the store doubles as the record's id, which keeps the three copies apart. The
  // permissions come from the role itself, so that the two agree.
  const hire = (store: keyof typeof STORES, role: SystemRole) => {
    const { permissions } = SYSTEM_ROLES[role]
    return { ...sofia, id: store, store_id: STORES[store].id, role, permissions }
  }
  // Her first job goes, so she has exactly the three below. The removed object still serves as the
  // template that `hire` copies.
  staff.splice(staff.indexOf(sofia), 1)
  staff.push(hire('espiga', 'mesonero'), hire('brisa', 'delivery'), hire('aurora', 'marketing'))
  await openLobby(page, 'sofia')
  for (const [name, target] of [
    ['Cocina Panadería La Espiga', '/store/la-espiga/kitchen'],
    ['Entregas Brisa Spa y Viajes', '/transport'],
    ['Panel de tienda Salón Aurora', '/store/salon-aurora/dashboard'],
  ] as const) {
    await page.getByRole('button', { name }).click()
    await expect(page).toHaveURL(target)
    await page.goBack()
  }
  // Only her job as a waiter includes a till.
  const till = page.getByRole('button', { name: /^POS/ })
  await expect(till).toHaveCount(1)

  // The branches of a chain may have the same name.
  for (const { id } of [STORES.brisa, STORES.espiga]) storeIn(backend.world, id).name = 'El Trigal'
  // The names changed in the back end only, so the page has to read them again.
  await page.reload()
  await expect(page.getByRole('button', { name: /El Trigal \(@brisa-spa\)/ })).not.toHaveCount(0)
  await till.first().click()
  await expect(page).toHaveURL('/store/la-espiga/pos')
  await expect(page.getByText('El Trigal (@la-espiga)').first()).toBeVisible()
})

test('a failed read does not look like an empty list, and a failed refresh keeps the rows', async ({
  page,
  backend,
}) => {
  // Used twice: first for the read on opening, then for a later refresh.
  const rooms = { call: 'GET /api/rooms/active', status: 403 }
  backend.failNext(rooms)
  // Without an end to its failures, the offers' message can't be replaced by a successful read
  // during the test.
  backend.failNext({ call: 'GET /api/gran-tarvo-offers/lobby', status: 403, times: Infinity })
  // Has to come before the page opens, so that its polling timers run on the clock that is moved
  // below.
  await page.clock.install()
  await openLobby(page, 'maria')
  await expect(page.getByText('No pudimos leer las ofertas')).toBeVisible()
  // The offers fail as well, so the alert is picked by its text, and the retry button is looked up
  // inside it.
  const failure = page.getByRole('alert').filter({ hasText: 'No pudimos leer tus salas' })
  await expect(failure).toBeVisible()
  await expect(page.getByText(/No tienes salas|Aún no hay ofertas/)).toHaveCount(0)

  await failure.getByRole('button', { name: 'Reintentar' }).click()
  const list = page.getByRole('list', { name: 'Mis Salas Activas' })
  await expect(list).toBeVisible()
  // Queued only after the list is on screen, so the refusal meets the next poll and not the retry.
  backend.failNext(rooms)
  await page.clock.runFor(15_000)
  await expect(page.getByText('No se pudo actualizar.')).toBeVisible()
  await expect(list).toBeVisible()
})

test('a seller without access to the reports is told so, once', async ({ page }) => {
  await openLobby(page, 'sofia')
  await expect(page.getByText('Sin acceso a reportes')).toBeVisible()
  // The general refusal would tell her the same thing a second time.
  await expect(page.getByText('Acceso no permitido')).toHaveCount(0)
})

test('offers change by themselves and lead to their store', async ({ page }) => {
  await page.clock.install()
  await openLobby(page)
  // Exact, because a room's row with "1/2 jugadores" contains this text too.
  await expect(page.getByText('1/2', { exact: true })).toBeVisible()
  await page.clock.runFor(7000)
  await expect(page.getByText('2/2')).toBeVisible()
  // From the last of two offers the next one is the first again; the step back below wraps the
  // other way.
  await page.getByRole('button', { name: 'Siguiente' }).click()
  await expect(page.getByText('1/2', { exact: true })).toBeVisible()
  await page.getByRole('button', { name: 'Anterior' }).click()
  await page.getByRole('button', { name: /Los Roques/ }).click()
  await expect(page).toHaveURL('/store/brisa-spa?offer_id=offer-los-roques')
  // Opening an offer leaves a record in the browser, like a scan but without a short code.
  expect(
    await page.evaluate(() => JSON.parse(localStorage.getItem('ogt_last_scan')!)),
  ).toMatchObject({ offer_id: 'offer-los-roques', scope: 'store', short_code: null })
})

test('a single offer stays, and without its store it leads nowhere', async ({ page }) => {
  // The offer names no store, so the click at the end has no page to lead to.
  const offers = [{ id: 'one', title: 'Solo hoy', lobby_image_url: '/uploads/offer-cachitos.svg' }]
  // Answers in place of the back end, and must be set before the lobby asks for its offers.
  await page.route('**/gran-tarvo-offers/lobby', (route) => route.fulfill({ json: { offers } }))
  await openLobby(page)
  await expect(page.getByText('1/1', { exact: true })).toBeVisible()
  await expect(page.getByRole('button', { name: 'Siguiente' })).toHaveCount(0)
  await page.getByRole('button', { name: /Solo hoy/ }).click()
  await expect(page).toHaveURL('/lobby')
})

test('a code opens its room or raffle, or says why not', async ({ page, backend }) => {
  await openLobby(page)
  const field = page.getByLabel('Código de la sala')
  const search = page.getByRole('button', { name: 'Buscar' })
  // Everything but digits is dropped and the rest is cut to six: 1234567 becomes 123456.
  await field.fill('a1b2c3-4567')
  await expect(field).toHaveValue('123456')
  await field.fill('12345')
  await field.press('Enter')
  await expect(page.getByText('Ingresa un código válido de 6 dígitos')).toBeVisible()
  // Five digits are refused in the page itself, without asking the back end.
  expect(backend.calls('GET /api/rooms/find')).toEqual([])

  // The room is still found by its code, so the message is about its state. The field keeps the
  // code afterwards.
  backend.world.rooms.find(({ code }) => code === '115204')!.status = 'finished'
  await field.fill('115204')
  await search.click()
  await expect(page.getByText('Esta sala ya finalizó')).toBeVisible()
  await expect(field).toHaveValue('115204')

  await field.fill('730114')
  await field.press('Enter')
  await expect(page).toHaveURL('/raffles/730114')
  await page.goBack()
  await field.fill('482913')
  await search.click()
  await expect(page).toHaveURL('/bingo/v2/play/482913')
})

test('a driver sees the newest requests and the way to all', async ({ page, backend }) => {
  const [ride] = backend.world.rides
  // Four requests, one more than the preview shows. The second has no places, so its row falls
  // back to the words 'Origen → Destino'.
  backend.world.rides = [
    ride!,
    { ...ride!, id: '2', kind: 'delivery', from_location: null, to_location: null },
    { ...ride!, id: '3' },
    { ...ride!, id: '4' },
  ]
  await openLobby(page, 'carlos')
  const preview = page.getByRole('button', { name: /^Solicitudes de Transporte/ })
  await expect(preview).toContainText('Plaza Altamira → Centro Comercial El Recreo')
  await expect(preview).toContainText('📦Origen → Destino')
  // The copies share one price, so three matches among four requests prove the limit.
  await expect(preview.getByText('350,00 🔥')).toHaveCount(3)
  // The anchor keeps the preview out, whose name has the same word further on.
  await expect(page.getByRole('button', { name: /^Transporte/ })).toBeVisible()
  await preview.click()
  await expect(page).toHaveURL('/transport')
})

test("the lists show the user's own games and the open ones", async ({ page, backend }) => {
  await openLobby(page)
  await expect(page.getByRole('button', { name: /^Transporte|^Solicitudes/ })).toHaveCount(0)
  await page.getByRole('button', { name: 'Bingo #482913 Host: valeria En juego' }).click()
  await expect(page).toHaveURL('/bingo/v2/play/482913')
  await page.goBack()
  const ticTacToe = page.getByRole('button', { name: /^Sala 115204/ })
  await expect(ticTacToe).toContainText('Modo: coins • 1/2 jugadores')
  await expect(ticTacToe).toContainText('💰 50,00')
  await expect(page.getByRole('button', { name: /^Bingo de la tarde/ })).toContainText(
    'Host: valeria • 3/20 jugadores',
  )
  await expect(page.getByRole('button', { name: /^Bingo de la noche/ })).toContainText('🪙 10,00')
  await ticTacToe.click()
  await expect(page).toHaveURL('/tictactoe/room/115204')

  backend.world.rooms = []
  await page.goto('/lobby')
  // Waiting for this text first shows that the page has been drawn, so the count of 0 below means
  // more than an unfinished page.
  await expect(page.getByText('No tienes salas activas')).toBeVisible()
  await expect(page.getByText('Partidas Activas')).toHaveCount(0)
})

test("a new room is created in its game's lobby", async ({ page }) => {
  await openLobby(page)
  await page.getByRole('button', { name: 'Crear Sala' }).click()
  const chooser = page.getByRole('dialog', { name: 'Selecciona el Tipo de Sala' })
  await chooser.getByRole('button', { name: /Bingo/ }).click()
  // The next line takes whatever dialog is open, so the chooser must be gone or two would match.
  await expect(chooser).toBeHidden()
  await page.getByRole('dialog').getByRole('button', { name: 'Cerrar' }).click()
  await page.getByRole('button', { name: 'Crear Sala' }).click()
  await chooser.getByRole('button', { name: /TicTacToe/ }).click()
  await expect(page).toHaveURL('/tictactoe/lobby')
  await page.goBack()
  // The game's lobby has the same button, and stays on screen until the other page is drawn.
  await expect(page.getByRole('heading', { name: 'La Vieja - Lobby' })).toBeHidden()
  await page.getByRole('button', { name: 'Crear Sala' }).click()
  await chooser.getByRole('button', { name: /Póker/ }).click()
  await expect(page).toHaveURL('/poker/lobby')
})

test('a newcomer can pay at a till and order a ride from here', async ({ page }) => {
  await openLobby(page)
  await page.getByRole('button', { name: /^Pagar con QR/ }).click()
  await expect(page.getByRole('dialog').getByRole('button', { name: 'Escanear' })).toBeVisible()
  // Closes the scanner's dialog, so that the next one is the only match.
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: /^Pedir un viaje/ }).click()
  await expect(page.getByRole('dialog').getByText('Destino').first()).toBeVisible()
})

test('the guide leads through its four steps and begins anew', async ({ page }) => {
  await openLobby(page)
  const card = page.getByRole('button', { name: /¿Cómo ganar dinero\?/ })
  const guide = page.getByRole('dialog', { name: 'Cómo ganar dinero con TarvoQOR' })
  await card.click()
  await expect(guide.getByRole('button', { name: 'Atrás' })).toBeDisabled()
  await guide.getByRole('button', { name: 'Siguiente' }).click()
  await expect(guide.getByRole('heading', { name: 'Paso 2 · Deposita fuegos' })).toBeVisible()
  await guide.getByRole('button', { name: /^Paso 4/ }).click()
  await expect(guide.getByText('Paso 4 de 4')).toBeVisible()
  await guide.getByRole('button', { name: '¡Listo!' }).click()
  await expect(guide).toBeHidden()
  // It was closed on step 4, so step 1 shows that the guide does not keep its place.
  await card.click()
  await expect(guide.getByText('Paso 1 de 4')).toBeVisible()
})

/**
 * `counts` returns its numbers in this order, and the last loop pairs them up by index.
 */
const POLLS = [
  'GET /api/rooms/active',
  'GET /api/games/active',
  'GET /api/gran-tarvo-offers/lobby',
  'GET /api/transport/requests',
]
test('the lists are not read while the page is hidden or the back end asks for a pause', async ({
  page,
  backend,
}) => {
  const counts = () =>
    POLLS.map((call) => backend.calls(call).filter(({ query }) => !query.kind).length)
  const setVisibility = (state: string) =>
    page.evaluate((value) => {
      // Only the property changes; no event is sent. It is configurable because the test defines
      // it a second time.
      Object.defineProperty(document, 'visibilityState', { value, configurable: true })
    }, state)
  await page.clock.install()
  await openLobby(page, 'carlos')
  await expect(page.getByText('Partidas Activas')).toBeVisible()
  await expect.poll(counts).toEqual([1, 1, 1, 1])

  await setVisibility('hidden')
  await page.clock.runFor(70_000)
  expect(counts()).toEqual([1, 1, 1, 1])

  await setVisibility('visible')
  // The refused call is none of the four lists, yet they all have to wait for it.
  const quiet = { call: 'GET /api/economy/balance', status: 429, headers: { 'retry-after': '50' } }
  backend.failNext(quiet)
  await page.clock.runFor(30_000)
  // Compared with the page's own clock, which runs apart from the one of the test.
  await expect.poll(() => page.evaluate(() => window.__RATE_LIMIT_UNTIL__! > Date.now())).toBe(true)
  const atLimit = counts()
  // Shorter than the 50 seconds that the answer asked for.
  await page.clock.runFor(45_000)
  expect(counts()).toEqual(atLimit)

  for (const [index, call] of POLLS.entries()) {
    // Each try lets 15 more seconds pass, until this list has been read more often than at the
    // limit. The call is passed as the message, so a failure names the list.
    const countLater = async () => {
      await page.clock.runFor(15_000)
      return counts()[index]
    }
    await expect.poll(countLater, call).toBeGreaterThan(atLimit[index]!)
  }
})

for (const name of ['maria', 'luis', 'carlos'] as const) {
  test(`nothing moves while the answers arrive for ${name}`, async ({ page, backend }) => {
    // The different delays make the answers arrive one after another, when the page is already
    // drawn. Without a status they are late, not refused.
    for (const [call, delay] of [
      ['GET /api/admin/store-staff', 300],
      ['GET /api/economy/fiat-context', 400],
      ['GET /api/gran-tarvo-offers', 500],
      ['GET /api/transport/requests', 600],
      ['GET /api/store/', 700],
    ] as const) {
      backend.failNext({ call, delay, times: 9 })
    }
    // Runs before the page's own scripts, so shifts during the first drawing are counted too.
    await page.addInitScript(() => {
      const moved = { sum: 0 }
      Object.assign(window, { moved })
      new PerformanceObserver((list) => {
        for (const entry of list.getEntries()) {
          moved.sum += (entry as PerformanceEntry & { value: number }).value
        }
      }).observe({ type: 'layout-shift', buffered: true })
    })
    await openLobby(page, name)
    // These waits let the late answers arrive before the sum is read; otherwise it could be 0 for
    // lack of content.
    await expect(page.getByText('1/2', { exact: true })).toBeVisible()
    if (name === 'luis') await expect(salesOfBakery(page, backend)).toBeVisible()
    if (name === 'carlos') await expect(page.getByText('350,00 🔥')).toBeVisible()
    expect(await page.evaluate('moved.sum')).toBeLessThan(0.001)
  })
}
