/*
 * Plays a planet-building game in a browser and checks what the page shows against the back end's
 * own records. Every test founds a base first, since later steps act on that planet, and then
 * works through buttons, keys or touches. The tests also read and change `backend.world` directly,
 * to set balances, stock and time. Several arm `failNext` just before an action and then compare
 * the player's whole history, so a repeated charge would show as an extra entry.
 */
import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { button } from './app.ts'
import { expect, type Player, test } from './players.ts'

/**
 * Returns the record itself, so writing to it changes the back end's state. The `!` only quiets
 * the type checker: without a planet the result is undefined, and reading a property of it throws.
 */
const own = ({ world }: Backend, { id }: Player) =>
  world.planets.find(({ user_id }) => user_id === id)!
/**
 * Overwrites both balances in place rather than adding to them. This leaves no history entry, so
 * later checks list only what the player did.
 */
const rich = ({ world }: Backend, { id }: Player) =>
  Object.assign(
    world.users.find((user) => user.id === id)!,
    {
      coins_balance: 9000,
      fires_balance: 500,
    },
  )
const sectors = (page: Page) => button(page, /^Mapa de sectores/)

/**
 * Uses nothing but `page`, which lets a test pass the same player with a different page.
 */
const openPlanet = ({ page }: Player) => page.getByRole('button', { name: /^Mi Planeta/ }).click()

/** Founds a base by keyboard: the arrows begin in the middle of the map. */
async function found(player: Player) {
  const { page } = player
  await openPlanet(player)
  // One step right of the middle puts the base at [31, 15], so the next sector to the right is
  // [32, 15], as later tests expect.
  await sectors(page).press('ArrowRight')
  await sectors(page).press('Enter')
  await button(page, 'FUNDAR BASE').click()
  // A click resolves before the back end has answered; waiting for the heading lets callers read
  // the planet straight away.
  await expect(page.getByRole('heading', { name: 'NUEVA MARIA' })).toBeVisible()
}

/** Collects the texts of the browser's dialogs. */
function listen({ page }: Player) {
  // The array is returned empty and fills as dialogs open, so listen before the action and poll
  // for what it brings.
  const said: string[] = []
  page.on('dialog', (dialog) => said.push(dialog.message()))
  return said
}

test('a newcomer founds a base, explores, builds and mines, and lost answers cost nothing', async ({
  player,
  backend,
}) => {
  const maria = await player('maria', '/defender')
  const { page } = maria
  const said = listen(maria)
  rich(backend, maria)

  // Only the next read of the map fails, which is why the retry below succeeds.
  backend.failNext({ call: 'GET /api/games/td-planet/map', status: 403 })
  await openPlanet(maria)
  await expect(page.getByText('No pudimos leer el mapa de tu planeta')).toBeVisible()
  await button(page, 'Reintentar').click()
  await expect(sectors(page)).toBeVisible()
  // `found` opens the planet from the menu, so the page has to be back there first.
  await button(page, 'Volver al menú').click()
  await found(maria)

  // The page counts down by its own clock. With the back end's clock an hour ahead, the expedition
  // lasts long enough for a slow machine.
  const { clock } = backend.world
  // The difference brings both clocks level before the hour is added: with the back end at 10:00
  // and the page at 12:00, it passes three hours and lands on 13:00.
  clock.pass(Date.now() - clock.now() + 3_600_000)
  const advice = page.getByText('Envía tu vehículo: toca EXPLORAR')
  await expect(advice).toBeVisible()
  await button(page, 'EXPLORAR').click()
  await sectors(page).press('ArrowRight')
  await expect(page.getByText('Sector [32, 15]')).toBeVisible()
  await sectors(page).press('Enter')
  await expect(button(page, /^MAPA \(ESCANEANDO: \d+h \d+m \d+s\)/)).toBeVisible()
  await expect(advice).toBeHidden()
  expect(own(backend, maria).explorations).toHaveLength(1)

  backend.failNext({ call: 'POST /api/games/td-planet/build', losesAnswer: true })
  await button(page, 'Slot 12: Construir').click()
  await button(page, /^NODO MINERÍA/).click()
  await expect(button(page, 'Slot 12: NODE Lvl 1')).toBeVisible()
  // Comparing the whole list proves a single charge of 1000, even though the answer to the build
  // was lost.
  expect(maria.history()).toEqual([['td_planet', -1000]])

  await button(page, 'Slot 12: NODE Lvl 1').click()
  await button(page, 'MEJORAR INSTALACIÓN').click()
  await expect(button(page, 'Slot 12: NODE Lvl 2')).toBeVisible()

  // The expedition is back by the page's clock, and shows so after the next read.
  Object.assign(own(backend, maria).explorations[0]!, { endsAt: Date.now() - 1, isLost: false })
  // A day on the back end's clock gives the node time to produce something to withdraw.
  clock.pass(24 * 3_600_000)
  await button(page, 'RETIRAR').click()
  await button(page, 'OK').click()
  await expect.poll(() => said).toHaveLength(2)
  expect(said[0]).toMatch(/^¡Éxito! Has retirado [\d,.]+ DC$/)
  expect(said[1]).toMatch(/^¡Exploración exitosa! Hallazgos: \d+ COINS, \d+ /)
  await expect(page.getByText('Buscando señal...')).toBeVisible()
  // Only the types and their order are compared: build, upgrade, withdrawal, expedition.
  expect(maria.history().map(([type]) => type)).toEqual([
    'td_planet',
    'td_planet',
    'td_production',
    'td_exploration',
  ])

  // Waits for a non-zero tenth after the decimal comma: "0,4/100" matches, "0,0/100" does not.
  await expect(page.getByText(/^\d,[1-9]\/\d+$/)).toBeVisible()
  clock.pass(3_600_000)
  backend.failNext({ call: 'POST /api/games/td-planet/claim', losesAnswer: true })
  await button(page, 'RETIRAR').click()
  // Until the new dialog opens, the last entry is still the expedition's message, so this has to
  // poll.
  await expect.poll(() => said.at(-1)).toBe('¡Éxito! Tus DC ya están en tu balance')
})

test('by touch, the first tap shows a sector and the second one sends a vehicle there', async ({
  browser,
  baseURL,
  player,
  backend,
}) => {
  const maria = await player('maria', '/defender')
  await found(maria)
  // Touch and mobile behaviour are fixed when a context is created, so a second one is needed; the
  // copied storage state carries the session over.
  const phone = await browser.newContext({
    baseURL,
    hasTouch: true,
    isMobile: true,
    viewport: { width: 390, height: 844 },
    storageState: await maria.page.context().storageState(),
  })
  const page = await phone.newPage()
  await page.goto('/defender')
  await openPlanet({ ...maria, page })
  await button(page, 'EXPLORAR').tap()
  const map = await sectors(page).boundingBox()
  // Thumbs land a little beside the sector to the right of the base.
  const tap = () => page.touchscreen.tap(map!.x + 32 * 15 + 15, map!.y + 15 * 15 + 4)
  // The offsets are 32 * 15 + 15 = 495 across and 15 * 15 + 4 = 229 down. At 15 pixels a sector,
  // 495 is the far edge of column 32, yet [32, 15] must be chosen.
  await tap()
  await expect(page.getByText('Toca otra vez para explorar')).toBeVisible()
  expect(own(backend, maria).explorations).toEqual([])
  await tap()
  // Matching against an array also checks its length, so two expeditions would fail.
  await expect.poll(() => own(backend, maria).explorations).toMatchObject([{ x: 32, y: 15 }])
})

test('forging, placing, selling, sending and researching each happen once', async ({
  player,
  backend,
}) => {
  const maria = await player('maria', '/defender')
  const { page } = maria
  const said = listen(maria)
  await found(maria)
  const { world } = backend
  // A function, because each check needs the stock as it is then. It gives an object such as {
  // violet_alloy: 2 }.
  const held = () =>
    Object.fromEntries(
      world.heldItems
        .filter(({ user_id }) => user_id === maria.id)
        .map(({ item_key, quantity }) => [item_key, quantity]),
    )
  rich(backend, maria)
  // The kit is put straight into the inventory, so placing it adds no charge to the history
  // checked at the end.
  world.heldItems.push({ id: 'kit', user_id: maria.id, item_key: 'node', quantity: 1 })

  await button(page, 'INVESTIGACIÓN').click()
  // Several projects can carry the same price, and a click on more than one match is an error.
  await button(page, 'INVESTIGAR (💰 500)').first().click()
  await expect(page.getByText('Progreso: 1 / 5')).toBeVisible()
  await page.keyboard.press('Escape')

  await button(page, 'LA FORJA').click()
  const alloy = page.getByRole('article', { name: 'Aleación Violeta' })
  await button(alloy, 'Más: Aleación Violeta').click()
  backend.failNext({ call: 'POST /api/games/td-planet/forge', losesAnswer: true })
  await button(alloy, 'ENSAMBLAR').click()
  // Once the button reports too few resources, the page has taken in the forging, so the stock can
  // be read without polling.
  await expect(button(alloy, 'RECURSOS INSUFICIENTES')).toBeDisabled()
  expect(held()).toMatchObject({ violet_alloy: 2 })
  await page.keyboard.press('Escape')

  await button(page, 'INVENTARIO').click()
  await button(page, 'CONSTRUIR').click()
  await button(page, 'Slot 12: CONSTRUIR AQUÍ').click()
  await expect(button(page, 'Slot 12: NODE Lvl 1')).toBeVisible()
  await expect(page.getByText('MODO CONSTRUCCIÓN')).toBeHidden()

  await button(page, 'INVENTARIO').click()
  const ore = page.getByRole('listitem', { name: 'SCRAP' })
  await button(ore, 'VEND').click()
  // More than the maximum is typed on purpose: 250 must be listed as 100, and the price "2,5" must
  // arrive as 2.5.
  await page.getByRole('textbox', { name: 'Cantidad (Máx: 100)' }).fill('250')
  await page.getByLabel('Precio (💰 Monedas)').fill('2,5')
  await button(page, 'PUBLICAR').click()
  await expect
    .poll(() => world.itemListings[0])
    .toMatchObject({ item_key: 'scrap', quantity: 100, price: 2.5 })
  await expect(ore).toBeHidden()

  const glass = page.getByRole('listitem', { name: 'VIOLET ALLOY' })
  await button(glass, 'ENV').click()
  // The unknown name must leave the form open and the item unsent, so the second try takes the
  // stock from two to one.
  await page.getByPlaceholder('Ej: ruvo').fill('nadie')
  await button(page, 'ENVIAR').click()
  await expect.poll(() => said.at(-1)).toBe('Usuario no encontrado')
  await page.getByPlaceholder('Ej: ruvo').fill('@luis')
  await button(page, 'ENVIAR').click()
  await expect(glass.getByText('x1')).toBeVisible()
  expect(maria.history()).toEqual([
    ['td_planet', -500],
    ['td_forge', -100],
  ])
})

test('an offer is bought once, in the confirmed quantity', async ({ player, backend }) => {
  const maria = await player('maria', '/defender')
  const { page } = maria
  const said = listen(maria)
  await found(maria)
  rich(backend, maria)
  await button(page, 'MERCADO NFT').click()
  const scrap = page.getByRole('article', { name: 'SCRAP' })
  // The second click of the pair must not buy anything; the empty history below confirms it.
  await button(scrap, 'COMPRAR').dblclick()
  const question = page.getByRole('dialog', { name: 'Confirmar Compra' })
  await expect(question.getByText('Estás comprando scrap de @valeria.')).toBeVisible()
  expect(maria.history()).toEqual([])
  await question.getByRole('textbox', { name: 'CANTIDAD' }).fill('50')
  await expect(question.getByText('💰 100')).toBeVisible()
  backend.failNext({ call: 'POST /api/games/td-planet/market/buy', losesAnswer: true })
  // A double click and a lost answer together must still make one purchase: 50 at 2 coins each is
  // 100, with one dialog.
  await button(question, 'Confirmar').dblclick()
  await expect(question).toBeHidden()
  expect(said).toEqual(['¡Compra exitosa! Has adquirido 50x scrap'])
  await expect(scrap.getByText('Cantidad: 150')).toBeVisible()
  expect(maria.history()).toEqual([['game_spend', -100]])

  await button(scrap, 'COMPRAR').click()
  // The page still shows the old offer, so the purchase is refused only on confirming.
  backend.world.itemListings = []
  await button(question, 'Confirmar').click()
  await expect
    .poll(() => said.at(-1))
    .toBe('Error al comprar: Esta publicación ya no está disponible')
  await expect(page.getByText('No hay activos en esta categoría actualmente.')).toBeVisible()
})

test('a market with hundreds of offers draws only those in view, and reaches the last one', async ({
  player,
  backend,
}) => {
  const maria = await player('maria', '/defender')
  const { page } = maria
  await found(maria)
  rich(backend, maria)
  const [offer] = backend.world.itemListings
  // Quantities run from 1 to 500 in list order, so the text of an offer tells its place.
  backend.world.itemListings = Array.from({ length: 500 }, (_, place) => ({
    ...offer!,
    id: `offer-${place}`,
    quantity: place + 1,
  }))
  await button(page, 'MERCADO NFT').click()
  const offers = page.getByRole('list', { name: 'Ofertas' })
  // Without `exact`, "Cantidad: 1" would also match 10 or 100.
  await expect(offers.getByText('Cantidad: 1', { exact: true })).toBeVisible()
  expect(await offers.getByRole('article').count()).toBeLessThan(60)

  const last = offers.getByRole('article').filter({ hasText: 'Cantidad: 500' })
  // Wheel events go to whatever lies under the pointer.
  await offers.hover()
  // One turn of the wheel may not reach the end while offers are still being drawn, so scroll and
  // check repeat together; the short timeout keeps the rounds quick.
  await expect(async () => {
    await page.mouse.wheel(0, 50_000)
    await expect(last).toBeInViewport({ timeout: 500 })
  }).toPass()
  await button(last, 'COMPRAR').click()
  await button(page, 'Confirmar').click()
  // Another offer already reads 499, so `last()` picks the lowest match. Finding it in view shows
  // that the list kept its position.
  await expect(offers.getByText('Cantidad: 499', { exact: true }).last()).toBeInViewport()
})

test('an attack takes its loot once, and a shield prevents the next one', async ({
  player,
  backend,
}) => {
  const [maria, luis] = [await player('maria', '/defender'), await player('luis', '/defender')]
  await openPlanet(luis)
  await expect(luis.page.getByText('ALMACÉN (100%)')).toBeVisible()
  await found(maria)
  const { page } = maria
  await button(page, 'ATACAR (PVP)').click()
  const target = page.getByRole('region', { name: 'Objetivo' })
  await button(page, /^Radar/).press('ArrowRight')
  await expect(target.getByText('@luis')).toBeVisible()
  const attack = '**/td-planet/attack'
  // Answered inside the browser, this attack never reaches the back end, so the history later
  // holds just the successful one.
  await page.route(attack, (route) => route.fulfill({ json: { success: false } }))
  await button(target, 'ATACAR AHORA').click()
  await expect(target.getByText('❌ ATAQUE FALLIDO')).toBeVisible()
  // Left in place, the route would make the second attack fail too.
  await page.unroute(attack)
  await button(target, 'ATACAR AHORA').click()
  await expect(target.getByText('⚔️ ATAQUE EXITOSO')).toBeVisible()
  expect(maria.history()).toEqual([['td_attack', expect.any(Number)]])
  await button(target, 'INSPECCIONAR').click()
  await expect(button(target, 'ATACAR AHORA')).toBeDisabled()

  // The loss shows at once, not only when the events are read again.
  await expect(luis.page.getByText('ALMACÉN (90%)')).toBeVisible()
  await button(luis.page, 'Buzón de Eventos').click()
  await expect(luis.page.getByText(/^@maria se llevó/)).toBeVisible()
  await luis.page.keyboard.press('Escape')
  // `every` is true for an empty list, but the event seen above rules that out.
  await expect.poll(() => own(backend, luis).events.every(({ is_read }) => is_read)).toBe(true)
})

test('a small phone held sideways shows every button that leads on', async ({ player }) => {
  const maria = await player('maria', '/defender')
  const { page } = maria
  await found(maria)
  await page.setViewportSize({ width: 667, height: 375 })
  // A ratio of 1 demands the whole button, and the check does not scroll to find it.
  await expect(button(page, 'INVESTIGACIÓN')).toBeInViewport({ ratio: 1 })
  await page.goto('/story')
  await expect(button(page, 'Jugar').first()).toBeInViewport({ ratio: 1 })
})
