/*
 * Plays the tower defence game in a browser and checks that results, towers and purchases survive
 * lost answers, reloads, the Back button and an ended session. A test gets a signed-in player,
 * opens the game, plays by pressing cells of the board, and then compares the page with the
 * backend's world. That world is shared state: tests change it directly to set a starting point or
 * to act as another device. Where a game must run to its end, the page's clock is installed before
 * the page loads and then moved by hand.
 */
import type { Page } from '@playwright/test'
import { PEOPLE } from '../backend/server/people.ts'
import { button, passTimeUntil, signInAs } from './app.ts'
import { expect, test } from './players.ts'
import { signIn } from './signInSteps.ts'

/** Presses a cell of the board, by its column and row. */
async function press(page: Page, column: number, row: number) {
  const board = page.getByRole('img', { name: 'Tablero' })
  const { width, height } = (await board.boundingBox())!
  // The board has 15 columns and 10 rows, and the added half aims at the middle of a cell. On a
  // board 600 pixels wide, column 14 is pressed at 14.5 * 600 / 15 = 580. The size is measured at
  // each press, so it holds at any scale.
  const position = { x: ((column + 0.5) * width) / 15, y: ((row + 0.5) * height) / 10 }
  await board.click({ position })
}
/**
 * The label and its value sit side by side in one parent, so the step up gives a text that holds
 * both.
 */
const figure = (page: Page, name: string) => page.getByText(name, { exact: true }).locator('..')

test('a lost game counts once, even if the answer got lost, and the next one begins with the improved towers', async ({
  player,
  backend,
}) => {
  const { page, id } = await player('luis')
  const { defenders } = backend.world
  const towers = [{ tower_type: 'basica', grid_x: 14, grid_y: 0, level: 1 }]
  // The score starts from zero, so the 2 waves and the 1 game at the end can come from this game
  // alone. Assigning into the object keeps the defender's other fields.
  Object.assign(defenders[id]!, { waves_survived: 0, games_played: 0, towers })
  await page.clock.install()
  await page.goto('/defender')
  await page.getByText('Mi Planeta').click()
  await button(page, 'MODIFICAR DEFENSAS (TD)').click()
  await button(page, 'EMPEZAR DEFENSA AHORA').click()
  await page.clock.runFor(100)
  await press(page, 14, 0)
  await button(page, 'Mejorar (💰 40)').click()
  await page.clock.runFor(100)
  // A game begins with 150, and the improvement costs 40.
  await expect(figure(page, '💰 DC:')).toContainText('110')

  // The result reaches the backend but the page doesn't hear of it, so it has to send it again.
  // The check of `games_played` at the end fails if the repeat is counted as a second game.
  backend.failNext({ call: 'POST /api/games/td/score', losesAnswer: true })
  // Fast-forwarding draws only some of the frames: all would take minutes on a busy machine.
  await expect(async () => {
    await page.clock.fastForward(1000)
    await expect(page.getByText('¡Servidor Comprometido!')).toBeVisible({ timeout: 20 })
  }).toPass({ intervals: [20] })
  await expect(page.getByText('Oleadas sobrevividas: 2')).toBeVisible()
  await button(page, 'REINTENTAR').click()
  // The improved tower has to be stored for the new game to begin with it. The money, in contrast,
  // starts again at 150 instead of the 110 that was left.
  await expect.poll(() => defenders[id]!.towers[0]!.level).toBe(2)
  await page.clock.runFor(4000)
  await expect(figure(page, '💰 DC:')).toContainText('150')
  await expect(figure(page, '❤️ Vida:')).toContainText('20')
  await press(page, 14, 0)
  await expect(page.getByRole('group', { name: 'Antivirus - Nivel 2' })).toBeVisible()
  await expect.poll(() => backend.calls('GET /api/games/td/my-score').length).toBeGreaterThan(2)
  expect(defenders[id]).toMatchObject({ waves_survived: 2, games_played: 1 })
})

test('a lost game counts even if its page was closed without signal, and the phone held sideways shows the way out', async ({
  player,
  backend,
}) => {
  const { page, id } = await player('luis')
  const { defenders } = backend.world
  Object.assign(defenders[id]!, { waves_survived: 0, games_played: 0 })
  await page.clock.install()
  await page.goto('/defender')
  await page.getByText('Jugar Solo').click()
  await page.clock.runFor(100)
  await press(page, 14, 0)
  const call = '**/api/games/td/score'
  // Unlike a lost answer, an aborted request doesn't reach the backend at all, so `games_played`
  // is still 0 below while the page says that it is saving.
  await page.route(call, (route) => route.abort())
  await expect(async () => {
    await page.clock.fastForward(1000)
    await expect(page.getByText('¡Servidor Comprometido!')).toBeVisible({ timeout: 20 })
  }).toPass({ intervals: [20] })
  await expect(page.getByText(/^Guardando tu resultado/)).toBeVisible()
  expect(defenders[id]!.games_played).toBe(0)

  // The next page that has signal sends the result.
  await page.unroute(call)
  // Some back ends send an empty answer for a player without a score.
  await page.route('**/api/games/td/my-score', (route) => route.fulfill({ json: {} }))
  // A page other than the game is opened on purpose: the kept result must be sent from there,
  // without a return to the game.
  await page.goto('/lobby')
  await passTimeUntil(page, () => defenders[id]!.games_played === 1)
  // The size of a phone held sideways is set before the game loads, so the way out must be within
  // reach on the first layout.
  await page.setViewportSize({ width: 740, height: 360 })
  await page.goto('/defender')
  await button(page, 'Volver a los juegos').click()
  await expect(page).toHaveURL('/games')
  expect(defenders[id]!.games_played).toBe(1)
})

test('a tower can be improved and sold, and a pause keeps everything', async ({ player }) => {
  const { page } = await player('maria', '/defender')
  await page.getByText('Jugar Solo').click()
  // The first press builds a tower on the free cell, and the second selects it and opens its menu.
  await press(page, 14, 0)
  await press(page, 14, 0)
  await button(page, 'Mejorar (💰 40)').click()
  const menu = page.getByRole('group', { name: 'Antivirus - Nivel 2' })
  // The tower cost 50 and its improvement 40, so 60 of the 150 are left, too few for 72. Selling
  // returns 45, half of the 90 spent, which makes the 105 at the end.
  await expect(button(menu, 'Mejorar (💰 72)')).toBeDisabled()
  await button(page, 'Pausar').click()
  await expect(menu).toBeHidden()
  await button(page, 'Reanudar Juego').click()
  // This is the menu of before the pause. The tower wasn't pressed again, so the selection must
  // have outlived it.
  await button(menu, 'Vender (💰 +45)').click()
  await expect(menu).toBeHidden()
  await expect(figure(page, '💰 DC:')).toContainText('105')
})

test('Back pauses a game, then opens the menu, and then leaves', async ({ player }) => {
  const { page } = await player('rosa', '/games')
  await button(page, /Revavuzu/).click()
  await page.getByText('Jugar Solo').click()
  await button(page, '💰 +100 DC').click()
  // The start of 150 plus the 100 bought.
  await expect(figure(page, '💰 DC:')).toContainText('250')
  await page.goBack()
  await button(page, 'Reanudar Juego').click()
  await expect(figure(page, '💰 DC:')).toContainText('250')
  // After a resume, Back must pause again as it did the first time. If the first press had used up
  // the step for good, this one would leave the game.
  await page.goBack()
  await expect(page.getByText('Juego Pausado')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('Jugar Solo')).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL('/games')
})

test('after a reload during a game, Back leaves at the first press', async ({ player }) => {
  const { page } = await player('rosa', '/games')
  await button(page, /Revavuzu/).click()
  await page.getByText('Jugar Solo').click()
  await button(page, '💰 +100 DC').click()
  await expect(figure(page, '💰 DC:')).toContainText('250')
  await page.reload()
  // Opening a view of the menu and closing it again must not leave a step behind either.
  await page.getByText('Glosario').click()
  await button(page, 'Volver al menú').click()
  await expect(page.getByText('Jugar Solo')).toBeVisible()
  // The game before the reload had its own steps in the history. One that remained would catch
  // this press, and the page would stay on the menu.
  await page.goBack()
  await expect(page).toHaveURL('/games')
})

test('a game whose page the phone dropped can be continued, with its Coins', async ({ player }) => {
  const { page } = await player('rosa', '/defender')
  await page.getByText('Jugar Solo').click()
  await button(page, '💰 +100 DC').click()
  await expect(figure(page, '💰 DC:')).toContainText('250')
  await press(page, 14, 0)
  // The tower costs 50, so 200 marks the state after the last move. The same amount after the
  // reload shows that the game was kept as it stood then, not as it was at the purchase.
  await expect(figure(page, '💰 DC:')).toContainText('200')
  // The kept game is offered before the upgrades have loaded: later, it could replace a new one.
  await page.route('**/td-planet/upgrades', () => {})
  await page.reload()
  await page.getByText('Tu partida te espera en pausa').click()
  await button(page, 'Reanudar Juego').click()
  await expect(figure(page, '💰 DC:')).toContainText('200')
  await press(page, 14, 0)
  await expect(page.getByRole('group', { name: 'Antivirus - Nivel 1' })).toBeVisible()
})

test('a planet keeps towers built elsewhere after its defence was dropped', async ({
  player,
  backend,
}) => {
  const { page, id } = await player('luis')
  const { defenders } = backend.world
  const tower = { tower_type: 'basica', grid_x: 14, grid_y: 0, level: 1 }
  defenders[id]!.towers = [tower]
  // Opens the planet's defence from the menu. Depending on what was kept, this continues a dropped
  // game or begins a new one, and the money tells which.
  const defend = async () => {
    await page.getByText('Mi Planeta').click()
    await button(page, 'MODIFICAR DEFENSAS (TD)').click()
  }
  await page.goto('/defender')
  await defend()
  await button(page, '💰 +100 DC').click()
  await expect(figure(page, '💰 DC:')).toContainText('250')
  await page.reload()
  // Stands for a tower built on another device while the dropped game was waiting. The kept game
  // knows just the tower at column 14.
  defenders[id]!.towers.push({ ...tower, grid_x: 13 })
  await defend()
  // 250 means that the dropped defence was continued, since a new one would begin with 150.
  // Leaving it must not write its older list of towers over the longer one.
  await expect(figure(page, '💰 DC:')).toContainText('250')
  await button(page, 'SALIR AL MENÚ').click()
  await defend()
  // Back at 150, this is a new defence, and it was built from the stored towers: the one at column
  // 13 can be selected.
  await expect(figure(page, '💰 DC:')).toContainText('150')
  await press(page, 13, 0)
  await expect(page.getByRole('group', { name: 'Antivirus - Nivel 1' })).toBeVisible()
  expect(defenders[id]!.towers).toHaveLength(2)
})

test('a purchase in the game or the laboratory is paid once, even if its answer gets lost', async ({
  player,
  backend,
}) => {
  const { world } = backend
  const { id, page, history } = await player('maria')
  const maria = world.users.find((user) => user.id === id)!
  // The balances are chosen to run out: 150 coins pay for one purchase of 100, and 60 fires for
  // the first improvement at 25 but not for the next at 50.
  maria.coins_balance = 150
  maria.fires_balance = 60
  const said: string[] = []
  page.on('dialog', (dialog) => said.push(dialog.message()))
  await page.goto('/defender')
  await page.getByText('Jugar Solo').click()
  // The purchase is booked, but its answer is lost. The page must still end at 250, and the next
  // attempt reports 50 coins left, which proves that the repeat wasn't charged again.
  backend.failNext({ call: 'POST /api/games/td/buy-money', losesAnswer: true })
  await button(page, '💰 +100 DC').click()
  await expect(figure(page, '💰 DC:')).toContainText('250')
  await button(page, '💰 +100 DC').click()
  await expect
    .poll(() => said)
    .toEqual(['No tienes suficientes TarvoQOR Coins. Necesitas 100 pero tienes 50.'])

  await button(page, 'Pausar').click()
  await button(page, 'SALIR AL MENÚ').click()
  await page.getByText('Laboratorio').click()
  backend.failNext({ call: 'POST /api/games/td-planet/upgrades/buy', losesAnswer: true })
  await button(page, 'Mejorar (🔥 25)').click()
  await expect(button(page, 'Mejorar (🔥 50)')).toBeDisabled()
  expect(world.defenders[id]!.levels.damage_level).toBe(2)

  // The next level was bought on another of her devices.
  world.defenders[id]!.levels.range_level = 2
  await button(page, 'Mejorar (🔥 30)').click()
  await expect(button(page, 'Mejorar (🔥 60)')).toBeDisabled()
  expect(said.at(-1)).toMatch(/^El precio cambió y no se cobró nada/)
  expect(history()).toEqual([
    ['td_money', -100],
    ['td_upgrade', -25],
  ])
})

test('money bought for a game that has ended goes to the next game, even on another day', async ({
  player,
}) => {
  const { page, balance } = await player('maria', '/defender')
  let answer = () => {}
  // The promise hands its `resolve` to `answer`. The route below holds the purchase back until the
  // test calls it, so the booking takes place after the player has left the game.
  const isOver = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/api/games/td/buy-money', async (route) => {
    await isOver
    await route.continue()
  })
  const coins = balance('coins')
  await page.getByText('Jugar Solo').click()
  await button(page, '💰 +100 DC').click()
  await page.goBack()
  await expect(page.getByText('Laboratorio')).toBeVisible()
  // The wait is set up before the purchase is let through, as the response could otherwise pass
  // unnoticed. Once the balance has been read again, the purchase has been dealt with and the
  // coins can be compared.
  const isTold = page.waitForResponse(/economy\/balance/)
  answer()
  await isTold
  expect(balance('coins')).toBe(coins - 100)
  await page.reload()
  await page.getByText('Jugar Solo').click()
  // 150 plus the 100 that the earlier game could no longer receive. It also had to survive the
  // reload.
  await expect(figure(page, '💰 DC:')).toContainText('250')
})

test('a purchase that is booked after a timeout is paid once, and so is a double tap', async ({
  player,
  backend,
}) => {
  const { id, page, history } = await player('maria')
  // There is enough for several levels, so a second purchase from the double tap would go through,
  // and the history would show it.
  backend.world.users.find((user) => user.id === id)!.fires_balance = 500
  const said: string[] = []
  page.on('dialog', (dialog) => said.push(dialog.message()))
  await page.goto('/defender')
  await page.getByText('Laboratorio').click()
  await button(page, 'Mejorar (🔥 25)').dblclick({ delay: 50 })
  await expect(button(page, 'Mejorar (🔥 50)')).toBeEnabled()

  const call = '**/api/games/td-planet/upgrades/buy'
  await page.route(call, async (route) => {
    const request = route.request()
    // The page is told of a timeout first, and the same request reaches the backend three seconds
    // later. `page.request` isn't caught by this route, so it doesn't end up here again. If the
    // page repeats the purchase, the repeat is forwarded too, and the history may still hold one
    // entry of -50.
    await route.fulfill({ status: 504, body: '{}' })
    setTimeout(() => void page.request.fetch(request), 3000)
  })
  await button(page, 'Mejorar (🔥 50)').click()
  await expect(page.getByText(/^Aún no llegó respuesta/)).toBeVisible()
  // While the outcome is open, the button is locked, so the player can't buy the level a second
  // time. The price of 75 appears once the late booking is known.
  await expect(button(page, /Mejorar \(🔥 50\)/)).toBeDisabled()
  await expect(button(page, 'Mejorar (🔥 75)')).toBeEnabled({ timeout: 15_000 })
  expect(said).toEqual([])
  expect(history()).toEqual([
    ['td_upgrade', -25],
    ['td_upgrade', -50],
  ])
})

test("a game that could not read a planet's towers replaces none, and a lost save is repeated", async ({
  player,
  backend,
}) => {
  const { defenders } = backend.world
  const { id, page } = await player('luis', '/defender')
  // A type and level that the presses below don't create, so a replaced or rebuilt tower can't be
  // mistaken for it.
  const stored = { tower_type: 'aoe', grid_x: 5, grid_y: 3, level: 4 }
  defenders[id]!.towers = [stored]
  const types = () => defenders[id]!.towers.map(({ tower_type }) => tower_type)
  backend.failNext({ call: 'GET /api/games/td-planet/defenses', status: 400 })
  await page.getByText('Mi Planeta').click()
  await button(page, 'MODIFICAR DEFENSAS (TD)').click()
  await expect(page.getByText('No pudimos leer tus torres')).toBeVisible()
  await button(page, 'SALIR AL MENÚ').click()
  // The page doesn't know the stored towers at this point. A save on the way out would replace
  // them with an empty list.
  expect(backend.calls('POST /api/games/td-planet/save-defenses')).toHaveLength(0)

  backend.failNext({ call: 'GET /api/games/td-planet/defenses', status: 400 })
  await page.getByText('Mi Planeta').click()
  await button(page, 'MODIFICAR DEFENSAS (TD)').click()
  await button(page, 'Reintentar').click()
  await expect(button(page, 'EMPEZAR DEFENSA AHORA')).toBeVisible()

  // The first save after the towers were read is lost on its way. The tower from before and both
  // new ones must still arrive, in this order, so the page has to send the list again.
  backend.failNext({ call: 'POST /api/games/td-planet/save-defenses', neverArrives: true })
  await press(page, 3, 4)
  await press(page, 6, 4)
  await expect(button(page, 'EMPEZAR DEFENSA AHORA')).toBeHidden()
  await expect.poll(types, { timeout: 10_000 }).toEqual(['aoe', 'basica', 'basica'])
  expect(defenders[id]!.towers[0]).toEqual(stored)
})

test('a session that ends during a game leads to the login, and the new tower is kept', async ({
  player,
  backend,
}) => {
  const { id, page } = await player('luis', '/defender')
  const defender = backend.world.defenders[id]!
  defender.towers = []
  // Waiting for the start button makes sure that the defence is ready before a cell is pressed.
  const defend = async () => {
    await page.getByText('Mi Planeta').click()
    await button(page, 'MODIFICAR DEFENSAS (TD)').click()
    await button(page, 'EMPEZAR DEFENSA AHORA').waitFor()
  }
  await defend()
  // The backend forgets its sessions while the game is open, so the new tower can't be stored
  // until the player has signed in again.
  backend.world.tokens.clear()
  await press(page, 3, 4)
  await expect(page.getByText('Tu sesión venció')).toBeVisible()
  await signIn(page, 'luis')
  await defend()
  // No cell is pressed after the login: the one tower stored is the one from before it, kept by
  // the page.
  await expect.poll(() => defender.towers).toHaveLength(1)
})

test("Back pauses a mission's defence, and its result is sent despite a bad connection", async ({
  player,
  backend,
}) => {
  const { id, page } = await player('maria')
  const won = { best_time_ms: 60_000 }
  // The three missions before m4 count as won. The start of m4 is answered by the test itself,
  // with one wave of one enemy, so the defence is soon over.
  backend.world.storyPlayed[id] = { m1: won, m2: won, m3: won }
  const waves_config = [{ enemies: [{ type: 'mite_scrap' }] }]
  const mission = { id: 'm4', title: 'La subestación', difficulty: 1, waves_config }
  await page.route('**/api/story/mission/m4/start', (route) =>
    route.fulfill({ json: { success: true, mission } }),
  )
  await page.clock.install()
  await page.goto('/story/mission/m4/defense')
  await expect(page.getByText('Oleadas: 1')).toBeVisible()
  await button(page, 'Iniciar Misión').click()
  await page.clock.runFor(100)
  await press(page, 5, 3)
  await page.goBack()
  await button(page, 'Reanudar Juego').click()
  // The first report of the victory is lost. The page has already moved on to the story when the
  // repeat is awaited, so the result must be kept beyond the game's own page.
  backend.failNext({ call: 'POST /api/story/mission/m4/complete', neverArrives: true })
  await passTimeUntil(page, page.getByText('MISIÓN COMPLETADA'))
  await expect(page.getByText('Oleadas superadas: 1')).toBeVisible()
  await button(page, 'Continuar').click()
  await expect(page).toHaveURL('/story')
  await passTimeUntil(page, () => backend.world.storyPlayed[id]!.m4?.best_time_ms !== undefined)
})

test("the navigation asks before it ends a planet's defence, and keeps the improved towers", async ({
  page,
  backend,
}) => {
  const { defenders } = backend.world
  const { id } = PEOPLE.luis
  defenders[id]!.towers = [{ tower_type: 'basica', grid_x: 5, grid_y: 3, level: 1 }]
  const asked: string[] = []
  let agrees = false
  page.on('dialog', (question) => {
    asked.push(question.message())
    // `agrees` is read when a question appears, so one listener refuses the first and accepts the
    // second. The question has to be answered either way, as an open dialog blocks the page.
    void (agrees ? question.accept() : question.dismiss())
  })
  await signInAs(page, 'luis')
  await page.goto('/defender')
  await page.getByText('Mi Planeta').click()
  await button(page, 'MODIFICAR DEFENSAS (TD)').click()
  await expect(button(page, 'EMPEZAR DEFENSA AHORA')).toBeVisible()
  await press(page, 5, 3)
  await button(page, /^Mejorar/).click()
  await expect(figure(page, '💰 DC:')).toContainText('110')
  const toLobby = page.getByRole('link', { name: 'Lobby' })
  await toLobby.click()
  await expect.poll(() => asked).toEqual([expect.stringContaining('Tu defensa sigue en marcha')])
  // The refusal leaves the defence as it was, with the 110 left after the improvement. The store
  // of towers is looked at after the player has agreed to leave.
  await expect(figure(page, '💰 DC:')).toContainText('110')
  agrees = true
  await toLobby.click()
  await expect(page).toHaveURL('/lobby')
  await expect.poll(() => defenders[id]!.towers[0]!.level).toBe(2)
  expect(asked).toHaveLength(2)
})

test("Back out of a planet's defence keeps the improved towers, like its exit", async ({
  player,
  backend,
}) => {
  const { defenders } = backend.world
  const { id, page } = await player('luis', '/defender')
  // Set after the page was opened, which is early enough: the towers are read when the planet's
  // defence opens.
  defenders[id]!.towers = [{ tower_type: 'basica', grid_x: 5, grid_y: 3, level: 1 }]
  await page.getByText('Mi Planeta').click()
  await button(page, 'MODIFICAR DEFENSAS (TD)').click()
  await expect(button(page, 'EMPEZAR DEFENSA AHORA')).toBeVisible()
  await press(page, 5, 3)
  await button(page, /^Mejorar/).click()
  await expect(figure(page, '💰 DC:')).toContainText('110')
  await page.goBack()
  await expect(page.getByText('Juego Pausado')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('Jugar Solo')).toBeVisible()
  // The menu can appear before the save has arrived, so the level is polled instead of read once.
  await expect.poll(() => defenders[id]!.towers[0]!.level).toBe(2)
})
