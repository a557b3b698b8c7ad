/*
 * Plays the story mode in a browser as maria, from the list of missions through a fight to its
 * result, with keys on a desktop and with fingers on a phone. Progress is written straight into
 * `backend.world.storyPlayed`, which has to happen before the page that shows it loads. `enter`
 * answers the start of m1 with a mission of one room, so a fight there is short; tests that don't
 * use it play what the test backend sends.
 */
import type { Page } from '@playwright/test'
import { PEOPLE } from '../backend/server/people.ts'
import { button, expect, passTimeUntil, signInAs, test } from './app.ts'

test.beforeEach(({ page }) => signInAs(page, 'maria'))

test('the campaign opens mission by mission, and a refused start names its reason', async ({
  page,
  backend,
}) => {
  backend.world.storyPlayed[PEOPLE.maria.id] = { m1: { best_time_ms: 61_200 } }
  await page.goto('/story')
  await expect(page.getByText('0/2 Capítulos')).toBeVisible()
  await expect(page.getByText('1/5 Misiones')).toBeVisible()
  await expect(page.getByText('Mejor tiempo: 61.2s')).toBeVisible()
  await expect(button(page, 'Repetir')).toBeEnabled()

  const lockedChapter = page.getByRole('button', { name: /El valle sin luz/ })
  // `force` skips Playwright's wait for an enabled element, which a locked chapter might never
  // pass.
  await lockedChapter.click({ force: true })
  await expect(page.getByRole('heading', { name: 'El servidor dormido' })).toBeVisible()

  const said: string[] = []
  // With a listener in place Playwright no longer closes dialogs by itself, so without `accept`
  // the page would stay blocked.
  page.on('dialog', (dialog) => {
    said.push(dialog.message())
    void dialog.accept()
  })
  // The progress was reset elsewhere, and the list still shows the mission as open.
  backend.world.storyPlayed = {}
  await button(page, 'Jugar').click()
  await expect.poll(() => said).toEqual(['Completa antes la misión anterior'])
  await expect(page).toHaveURL(/\/story$/)
})

/** Enters the first mission with a single room, whose exit is straight ahead. */
async function enter(page: Page) {
  const mission = { id: 'm1', title: 'La sala fría', difficulty: 1, map_config: { rooms: 1 } }
  // The route has to be there before the mission's page loads and asks for its start.
  await page.route('**/api/story/mission/m1/start', (route) =>
    route.fulfill({ json: { success: true, mission } }),
  )
  await page.goto('/story/mission/m1')
  await expect(page.getByText('Salas: 1')).toBeVisible()
  await button(page, 'Entrar al Dungeon').click()
  await expect(page.getByText('Sala 0/1')).toBeVisible()
}

test.describe('on a desktop', () => {
  test.use({ viewport: { width: 1280, height: 800 } })

  test('a mission is won by keyboard, and its result opens the next one once the network is back', async ({
    page,
    backend,
  }) => {
    const call = '**/api/story/mission/m1/complete'
    await page.route(call, (route) => route.abort())
    await enter(page)
    // Neither key is released, so the hero walks and strikes until the mission ends.
    await page.keyboard.down('ArrowRight')
    await page.keyboard.down(' ')
    await expect(page.getByText('DUNGEON COMPLETADO')).toBeVisible({ timeout: 20_000 })
    await expect(page.getByText('Kills: 3 | Salas: 1')).toBeVisible()
    await expect(page.getByText(/^Guardando tu resultado/)).toBeVisible()
    await button(page, 'Continuar').click()
    // The result has not arrived yet, so the mission doesn't count: 0/5, although it is won.
    await expect(page.getByText('0/5 Misiones')).toBeVisible()
    await page.unroute(call)
    await expect(button(page, 'Repetir')).toBeVisible({ timeout: 10_000 })
    await expect(button(page, 'Jugar')).toBeEnabled()
    // Aborted requests don't reach the backend, so this counts deliveries: the retries must end
    // after the first that succeeds.
    expect(backend.calls('POST /api/story/mission/m1/complete')).toHaveLength(1)
  })

  test('Back pauses a mission, and leaving it returns to the story and then to the page before', async ({
    page,
  }) => {
    // This gives the history an entry before the story. The last `goBack` reaches it in one step
    // only if neither way out of the mission left an entry behind.
    await page.goto('/games')
    await page.goto('/story')
    const go = async () => {
      await button(page, 'Jugar').first().click()
      await button(page, 'Entrar al Dungeon').click()
      await expect(page.getByText('Sala 0/2')).toBeVisible()
    }
    await go()
    await page.goBack()
    await button(page, 'Reanudar Juego').click()
    await expect(page.getByRole('dialog')).toBeHidden()
    await page.goBack()
    await button(page.getByRole('dialog'), 'Salir').click()
    await expect(page).toHaveURL('/story')
    await go()
    await button(page, 'Salir').click()
    await expect(page).toHaveURL('/story')
    await page.goBack()
    await expect(page).toHaveURL('/games')
  })

  test('a player who falls can try again from the briefing, without a reload', async ({ page }) => {
    await page.clock.install()
    await enter(page)
    // A title set by script is lost on a reload, so finding it at the end proves that there was
    // none.
    await page.evaluate(() => (document.title = 'the same page'))
    // Without the attack key the hero walks into the enemies and falls.
    await page.keyboard.down('ArrowRight')
    await passTimeUntil(page, page.getByText('HAS CAÍDO'))
    await button(page, 'Reintentar').click()
    await expect(button(page, 'Entrar al Dungeon')).toBeVisible()
    await expect(page).toHaveTitle('the same page')
  })
})

test.describe('on a phone held sideways', () => {
  test.use({ hasTouch: true, isMobile: true, viewport: { width: 844, height: 390 } })

  test('a small phone shows the whole field of a defence', async ({ page, backend }) => {
    const won = { best_time_ms: 60_000 }
    backend.world.storyPlayed[PEOPLE.maria.id] = { m1: won, m2: won, m3: won }
    await page.setViewportSize({ width: 667, height: 375 })
    await page.goto('/story/mission/m4/defense')
    await button(page, 'Iniciar Misión').tap()
    await expect(page.getByLabel('Tablero')).toBeInViewport({ ratio: 0.98 })
    await expect(page.getByText(/^Antivirus: /)).toBeInViewport()
    await expect(button(page, /Explosiva/)).toBeInViewport({ ratio: 1 })
  })

  test('one thumb walks while the other one fights', async ({ page }) => {
    await enter(page)
    const middleOf = async (name: string) => {
      const { x, y, width, height } = (await page.getByLabel(name).boundingBox())!
      return { x: x + width / 2, y: y + height / 2 }
    }
    const left = { id: 1, ...(await middleOf('Moverse')) }
    const right = { id: 2, ...(await middleOf('Atacar')) }
    // Playwright's own touchscreen can only tap, so two fingers that stay down need the DevTools
    // protocol, which exists in Chromium alone.
    const devtools = await page.context().newCDPSession(page)
    const touch = (type: 'touchStart' | 'touchMove', touchPoints: (typeof left)[]) =>
      devtools.send('Input.dispatchTouchEvent', { type, touchPoints })
    await touch('touchStart', [left])
    await touch('touchMove', [{ ...left, x: left.x + 50 }])
    // The list holds all fingers on the screen. Without the left one, at its moved place, this
    // event would lift it and the walking would stop.
    await touch('touchStart', [{ ...left, x: left.x + 50 }, right])
    await expect(page.getByText('DUNGEON COMPLETADO')).toBeVisible({ timeout: 20_000 })
  })
})
