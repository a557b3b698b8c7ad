import type { Backend } from '../backend/backend.ts'
import { SPIN_MS, type StoredRoulette } from '../backend/games/roulette/play.ts'
import { expect, type Player, test } from './players.ts'

const SEED = '640271'
const BET = `POST /api/roulette/session/${SEED}/bet`

const field = ({ page }: Player, name: string) =>
  page
    .getByRole('group', { name: 'Tablero' })
    .getByRole('button', { name: RegExp(`^${name}(,|$)`) })
const total = ({ page }: Player) => page.getByRole('button', { name: 'Total:' })
const chooseChip = ({ page }: Player, name: string) =>
  page.getByRole('group', { name: 'Ficha' }).getByRole('button', { name, exact: true }).click()

async function spin({ page }: Player, { world }: Backend, room: StoredRoulette) {
  await page.getByRole('button', { name: '¡Girar!' }).click()
  await expect.poll(() => world.clock.timeLeft(`${room.id}:spin`)).toBe(SPIN_MS)
}

function stopAt(number: number, { world }: Backend) {
  world.chance = () => number
  world.clock.pass(SPIN_MS)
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
  for (const name of ['17', '17', '13-24', 'Par']) await field(maria, name).dispatchEvent('click')
  await expect(total(maria)).toContainText('40')
  await spin(maria, backend, room)
  await expect(field(luis, '5')).toBeDisabled()
  stopAt(17, backend)

  await expect(maria.page.getByText('+750 💰')).toBeVisible()
  await expect(luis.page.getByText('Sin suerte esta vez')).toBeVisible()
  await maria.page.getByRole('button', { name: 'Continuar Jugando' }).click()
  await expect(maria.page.getByText('Tu balance: 3.210 💰')).toBeVisible()
  await expect(total(maria)).toHaveText('Total: 0')
  expect(maria.history().map(([, amount]) => amount)).toEqual([-10, -10, -10, -10, 750])
  expect(luis.history()).toEqual([['game_bet', -25]])
})

test('lost answers, a reload and a lost signal leave the chips as they lie', async ({
  player,
  backend,
}) => {
  const maria = await player('maria', `/roulette/room/${SEED}`)
  const { page } = maria
  const room = backend.world.rooms.find(({ code }) => code === SEED) as StoredRoulette
  await page.setViewportSize({ width: 360, height: 680 })
  await maria.isIn(SEED)
  const { width, height } = (await field(maria, '13-24').boundingBox())!
  expect(
    Math.min(width, height, (await field(maria, '8').boundingBox())!.height),
  ).toBeGreaterThanOrEqual(44)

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
  stopAt(8, backend)
  await maria.comeBack()
  await expect(page.getByText('+36 💰')).toBeVisible({ timeout: 20_000 })
  await page.getByRole('button', { name: 'Continuar Jugando' }).click()

  await field(maria, 'Negro').click()
  await page.getByRole('button', { name: 'Salir de la mesa' }).click()
  await expect(page.getByText('Tu balance: 2.535 💰')).toBeVisible()
  expect(maria.history().slice(2)).toEqual([
    ['game_bet', -1],
    ['game_refund', 1],
  ])
})

test('the late answer to a spin clears no new chips and opens no second result', async ({
  player,
  backend,
}) => {
  const maria = await player('maria', `/roulette/room/${SEED}`)
  const { page } = maria
  let letAnswerThrough = () => {}
  const isLetThrough = new Promise<void>((resolve) => (letAnswerThrough = resolve))
  await page.route('**/spin', async (route) => {
    const response = await route.fetch()
    await isLetThrough
    await route.fulfill({ response })
  })
  await maria.isIn(SEED)
  await field(maria, '3').click()
  await spin(
    maria,
    backend,
    backend.world.rooms.find(({ code }) => code === SEED) as StoredRoulette,
  )
  stopAt(4, backend)
  await page.getByRole('button', { name: 'Continuar Jugando' }).click()
  await field(maria, '9').click()
  await expect(page.getByText('Tu balance: 2.498 💰')).toBeVisible()

  letAnswerThrough()
  await page.waitForEvent('requestfinished', (request) => request.url().endsWith('/spin'))
  await field(maria, '9').click()
  await expect(field(maria, '9')).toHaveAccessibleName('9, apostado: 2')
  await expect(page.getByRole('dialog')).toBeHidden()
})
