/*
 * Playwright tests that play roulette in real pages against a simulated backend, from placing
 * chips to the payout and through lost answers, reloads and stuck requests. Each test opens pages
 * through `player`, acts on the board by its Spanish accessible names, and checks the page against
 * the backend's rooms, recorded calls and balance history. A round runs in a fixed order: place
 * chips, `spin`, then `stopAt`, which picks the number and moves the backend's clock past the
 * spin. Balances start at 2.500, with the dot separating thousands.
 */
import type { Page } from '@playwright/test'
import { SPIN_MS, type StoredRoulette } from '../backend/games/roulette/play.ts'
import type { Backend } from '../backend/server/backend.ts'
import { putAway } from './app.ts'
import { expect, type Player, test } from './players.ts'

/**
 * The code of a table that the backend's world already holds, so tests can open it directly
 * without creating one in the lobby.
 */
const SEED = '640271'
const BET = `POST /api/roulette/session/${SEED}/bet`

/**
 * The name must end or go on with a comma, because a field with chips is renamed: "8" becomes "8,
 * apostado: 1". So "8" matches both forms, while "1" matches neither "17" nor "13-24".
 */
const field = ({ page }: Player, name: string) =>
  page
    .getByRole('group', { name: 'Tablero' })
    .getByRole('button', { name: RegExp(`^${name}(,|$)`) })
const total = ({ page }: Player) => page.getByRole('button', { name: 'Total:' })
/**
 * Without `exact`, Playwright matches substrings, and "1" would also find the "10" chip.
 */
const chooseChip = ({ page }: Player, name: string) =>
  page.getByRole('group', { name: 'Ficha' }).getByRole('button', { name, exact: true }).click()

/**
 * Returns only once the backend has the spin timer running with its full time left. If `stopAt`
 * passed the time before that, there would be no timer to fire and the round would stay open.
 */
async function spin({ page }: Player, { world }: Backend, room: StoredRoulette) {
  await page.getByRole('button', { name: '¡Girar!' }).click()
  await expect.poll(() => world.clock.timeLeft(`${room.id}:spin`)).toBe(SPIN_MS)
}

/**
 * The number is set before the clock moves, because the spin ends while the time passes. `chance`
 * keeps returning it until the next `stopAt`.
 */
function stopAt(number: number, { world }: Backend) {
  world.chance = () => number
  world.clock.pass(SPIN_MS)
}

/** Lets the next such call arrive, but holds its answer until the returned function is called. */
async function holdAnswer(page: Page, url: string) {
  // The promise's executor runs at once, so this placeholder is replaced before anyone can call
  // it.
  let letThrough = () => {}
  const isLetThrough = new Promise<void>((resolve) => (letThrough = resolve))
  await page.route(
    url,
    async (route) => {
      // The backend handles the request here, before the wait: its state changes at once and only
      // the page stays unaware.
      const response = await route.fetch()
      await isLetThrough
      await route.fulfill({ response })
    },
    { times: 1 },
  )
  return () => {
    // The held route resumes asynchronously, so `waitForResponse` is already listening when the
    // answer goes out.
    letThrough()
    return page.waitForResponse(url)
  }
}

test('two people play roulette from the lobby to the payout', async ({ player, backend }) => {
  const maria = await player('maria', '/roulette/lobby')
  await maria.page.getByRole('button', { name: 'Crear Mesa' }).click()
  await maria.page.getByLabel('Nombre de la mesa').fill('La de María')
  await maria.page.getByRole('dialog').getByRole('button', { name: 'Crear Mesa' }).click()
  await maria.page.getByRole('button', { name: '¡Girar!' }).click()
  await expect(maria.page.getByText('Coloca al menos una apuesta')).toBeVisible()
  const room = backend.world.rooms.at(-1) as StoredRoulette

  const luis = await player('luis', '/roulette/lobby')
  await luis.page.getByRole('link', { name: 'Entrar' }).last().click()
  await chooseChip(luis, '25')
  await field(luis, 'Rojo').press('Enter')
  await expect(luis.page.getByText('Tu balance: 2.475 💰')).toBeVisible()
  await Promise.all([maria.isIn(room.code), luis.isIn(room.code)])

  // The taps and the spin come faster than the answers.
  backend.failNext({ call: `POST /api/roulette/session/${room.code}/bet`, delay: 400, times: 4 })
  await chooseChip(maria, '10')
  // `dispatchEvent` skips Playwright's checks for a clickable element, so all four taps land while
  // the first answers are still delayed. Each puts down 10, which makes the total 40.
  for (const name of ['17', '17', '13-24', 'Par']) await field(maria, name).dispatchEvent('click')
  await expect(total(maria)).toContainText('40')
  await spin(maria, backend, room)
  // Maria started the spin, yet Luis's board must lock too, as the round is shared by the table.
  await expect(field(luis, '5')).toBeDisabled()
  stopAt(17, backend)

  // 17 pays 36 times the 20 on it, 720, and 13-24 pays 3 times 10, 30; Par loses. That gives 750,
  // and 2.500 - 40 + 750 = 3.210. Luis loses because 17 is black.
  await expect(maria.page.getByText('+750 💰')).toBeVisible()
  await expect(luis.page.getByText('Sin suerte esta vez')).toBeVisible()
  await maria.page.getByRole('button', { name: 'Continuar Jugando' }).click()
  await expect(maria.page.getByText('Tu balance: 3.210 💰')).toBeVisible()
  await expect(total(maria)).toHaveText('Total: 0')
  expect(maria.history().map(([, amount]) => amount)).toEqual([-10, -10, -10, -10, 750])
  expect(luis.history()).toEqual([['game_bet', -25]])

  // With the phone away, Luis finds his own result on coming back, even after the others' next
  // spins.
  await putAway(luis.page)
  await field(maria, '17').click()
  await spin(maria, backend, room)
  // A CSS selector finds the board without relying on the accessibility tree that `getByRole`
  // uses.
  const board = luis.page.locator('[aria-label="Tablero"] button').first()
  await expect(board).toBeDisabled()
  stopAt(17, backend)
  await expect(board).toBeEnabled()
  await expect(luis.page.getByText('Sin suerte esta vez')).toBeVisible()
})

test('lost answers, a reload and a lost signal leave the chips in their places', async ({
  player,
  backend,
}) => {
  const maria = await player('maria', `/roulette/room/${SEED}`)
  const { page } = maria
  const room = backend.world.rooms.find(({ code }) => code === SEED) as StoredRoulette
  await page.setViewportSize({ width: 360, height: 680 })
  await maria.isIn(SEED)
  const { width, height } = (await field(maria, '13-24').boundingBox())!
  // On a screen 360 pixels wide, fields must still be at least 44 pixels to tap.
  expect(
    Math.min(width, height, (await field(maria, '8').boundingBox())!.height),
  ).toBeGreaterThanOrEqual(44)

  // The backend takes the bet but the page hears nothing. After the network returns, the chip must
  // show up with still just one bet call, so the page learns of it without sending it again.
  backend.failNext({ call: BET, losesAnswer: true, thenAwayFor: Infinity })
  await field(maria, '8').click()
  await expect(page.getByText('Aún no sabemos si llegó tu última ficha')).toBeVisible()
  await expect(field(maria, '8')).toBeDisabled()
  backend.restoreNetwork()
  await expect(field(maria, '8')).toHaveAccessibleName('8, apostado: 1', { timeout: 20_000 })
  await expect(field(maria, '8')).toBeEnabled()
  expect(backend.calls(BET)).toHaveLength(1)

  await page.reload()
  await total(maria).click()
  await expect(page.getByRole('dialog').getByRole('listitem')).toHaveText(['straight (8)1'])
  await page.keyboard.press('Escape')

  await maria.isIn(SEED)
  await spin(maria, backend, room)
  await maria.loseSignal()
  await maria.isIn(SEED, false)
  // The round ends while Maria is cut off, so she can learn of the win only after coming back.
  stopAt(8, backend)
  await maria.comeBack()
  await expect(page.getByText('+36 💰')).toBeVisible({ timeout: 20_000 })
  await page.getByRole('button', { name: 'Continuar Jugando' }).click()

  // A page in the background may be dropped after it has heard the result, which must show again.
  await field(maria, '9').click()
  // 2.500 - 1 + 36 - 1 = 2.534.
  await expect(page.getByText('Tu balance: 2.534 💰')).toBeVisible()
  await page.evaluate(() => {
    Object.defineProperty(document, 'hidden', { value: true })
    Object.defineProperty(document, 'visibilityState', { value: 'hidden' })
  })
  await spin(maria, backend, room)
  stopAt(9, backend)
  await expect(page.getByText('+36 💰')).toBeVisible()
  await page.reload()
  await expect(page.getByText('+36 💰')).toBeVisible()
  await page.getByRole('button', { name: 'Continuar Jugando' }).click()

  await field(maria, 'Negro').click()
  // The leave succeeds though its answer is lost: the page still reaches the lobby, and the open
  // chip is refunded exactly once, which keeps the balance at 2.534 + 36 = 2.570.
  backend.failNext({ call: `POST /api/roulette/session/${SEED}/leave`, losesAnswer: true })
  await page.getByRole('button', { name: 'Salir de la mesa' }).click()
  await page.waitForURL('/roulette/lobby')
  await expect(page.getByText('Tu balance: 2.570 💰')).toBeVisible()
  expect(maria.history().slice(4)).toEqual([
    ['game_bet', -1],
    ['game_refund', 1],
  ])
})

test('the late answer to a spin clears no new chips and doesn’t end the next spin', async ({
  player,
  backend,
}) => {
  const maria = await player('maria', `/roulette/room/${SEED}`)
  const { page } = maria
  const room = backend.world.rooms.find(({ code }) => code === SEED) as StoredRoulette
  // Holds just the first spin's answer; the second spin's goes through normally.
  const letAnswerThrough = await holdAnswer(page, '**/spin')
  await maria.isIn(SEED)
  await field(maria, '3').click()
  await spin(maria, backend, room)
  stopAt(4, backend)
  await page.getByRole('button', { name: 'Continuar Jugando' }).click()
  await field(maria, '9').click()
  await expect(page.getByText('Tu balance: 2.498 💰')).toBeVisible()
  await spin(maria, backend, room)

  await letAnswerThrough()
  // Once this read has come, the page has handled the late answer.
  await page.waitForResponse(`**/session/${SEED}`)
  await expect(page.getByRole('button', { name: 'Girando...' })).toBeVisible()
  await expect(field(maria, '9')).toHaveAccessibleName('9, apostado: 1')
  await expect(page.getByRole('dialog')).toBeHidden()
  stopAt(9, backend)
  await expect(page.getByText('+36 💰')).toBeVisible()
})

test('a chip that got stuck holds up no later ones once the connection is back', async ({
  player,
  backend,
}) => {
  const maria = await player('maria', `/roulette/room/${SEED}`)
  const { page } = maria
  await maria.isIn(SEED)
  // This handler never answers, so the bet on 3 hangs and doesn't reach the backend. The chip on 5
  // waits behind it, and both must be gone after the connection drops: the only bet recorded is
  // the one on 4.
  await page.route('**/bet', () => {}, { times: 1 })
  await field(maria, '3').click()
  await field(maria, '5').click()
  backend.dropConnections(maria.id)
  await expect(total(maria)).toHaveText('Total: 0', { timeout: 20_000 })
  await field(maria, '4').click()
  await expect(page.getByText('Tu balance: 2.499 💰')).toBeVisible()
  expect(backend.calls(BET).map(({ body }) => body)).toMatchObject([{ bet_numbers: [4] }])
})

test('a spin that waits for a stuck chip is given up after 15 s, and not sent later', async ({
  player,
  backend,
}) => {
  const maria = await player('maria')
  const { page } = maria
  // The fake clock must be in place before the page loads, so that the page's own timers follow it
  // and 15 seconds can be skipped.
  await page.clock.install()
  await page.goto(`/roulette/room/${SEED}`)
  const letChipThrough = await holdAnswer(page, '**/bet')
  await field(maria, '3').click()
  await page.getByRole('button', { name: '¡Girar!' }).click()
  await expect(field(maria, '3')).toBeDisabled()
  await page.clock.fastForward(15_000)
  await expect(field(maria, '3')).toBeEnabled()

  await letChipThrough()
  await field(maria, '4').click()
  // Both chips count, 2.500 - 1 - 1 = 2.498. Seeing this also shows that the page has moved on
  // past the held chip, so a spin still waiting behind it would have been sent by now.
  await expect(page.getByText('Tu balance: 2.498 💰')).toBeVisible()
  expect(backend.calls(`POST /api/roulette/session/${SEED}/spin`)).toHaveLength(0)
})

test("arrow keys cross the board, and a spin keeps the keyboard's place", async ({
  player,
  backend,
}) => {
  const maria = await player('maria', `/roulette/room/${SEED}`)
  const { page } = maria
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key)
  }
  await maria.isIn(SEED)
  await field(maria, '0').focus()
  // The arrows end on 6, where Enter puts the first chip. Tab then leaves the whole board in one
  // step, and Shift+Tab returns to 6, not to 0, so Space adds the second chip there.
  await press('ArrowDown', 'ArrowDown', 'ArrowRight', 'Enter', 'Tab')
  await expect(page.getByRole('group', { name: 'Ficha' }).locator(':focus')).toHaveText('1')
  await press('Shift+Tab', 'Space')
  await expect(field(maria, '6')).toHaveAccessibleName('6, apostado: 2')

  const button = page.getByRole('button', { name: '¡Girar!' })
  await button.press('Enter')
  await expect.poll(() => backend.world.clock.timeLeft('room-roulette:spin')).toBe(SPIN_MS)
  stopAt(6, backend)
  await page.getByRole('button', { name: 'Continuar Jugando' }).press('Enter')
  // The button is named "Girando..." during the spin, so this finds it only once its old name is
  // back, and focus must have returned to it.
  await expect(button).toBeFocused()
})
