/*
 * Takes named browser APIs away and then walks through user journeys, to check that the site works
 * without them. Each journey is a function that gets a page, acts on it and makes its own checks.
 * A table pairs journeys with the names to delete, and the loop at the end turns each pair into a
 * test. The deletion is registered before the journey starts, so the site's scripts meet the
 * reduced browser from their first load.
 */
import type { Page } from '@playwright/test'
import { button, expect, signInAs, test } from './app.ts'

const leadTo = (page: Page, name: string) =>
  page.getByRole('navigation', { name: 'Principal' }).getByRole('link', { name })

async function backClosesWhatIsOnTop(page: Page) {
  await signInAs(page, 'luis')
  await page.goto('/games')
  // The dialog opens as by a link from another site, where Back leads out.
  await page.goto('/lobby?tab=fires&open=send')
  const [send, wallet] = [
    page.getByRole('dialog', { name: 'Enviar Fuegos' }),
    page.getByRole('dialog', { name: 'Historial de Wallet' }),
  ]
  await send.getByRole('heading').first().click()
  // The reload must keep both dialogs and their order. Afterwards the first Back uncovers the
  // wallet, the second closes it with the lobby still open, and the third reaches /games.
  await page.reload()
  await expect(send).toBeVisible()
  await page.goBack()
  await expect(wallet).toBeVisible()
  await page.goBack()
  await expect(wallet).toBeHidden()
  await expect(page).toHaveURL(/lobby/)

  await page.goBack()
  await expect(page).toHaveURL('/games')

  await leadTo(page, 'Perfil').click()
  await leadTo(page, 'Lobby').click()
  const inbox = page.getByRole('dialog', { name: 'Buzón' })
  await button(page, /^Mensajes/).click()
  // Closed by its button, the inbox must leave no step behind in the history, or the single Back
  // below would stop in the lobby instead of at /profile.
  await inbox.getByRole('button', { name: 'Cerrar' }).click()
  await expect(inbox).toBeHidden()
  await page.goBack()
  await expect(page, 'a closed dialog takes no press of Back').toHaveURL('/profile')
  await page.goForward()
  await expect(page).toHaveURL('/lobby')
}

async function backStaysInATabWithNothingBefore(opener: Page) {
  // The script that the loop adds belongs to one page, and the popup is another. A script on the
  // context reaches the popup too.
  await opener.context().addInitScript('delete window.CloseWatcher')
  await signInAs(opener, 'luis')
  await opener.goto('/games')
  const opened = opener.waitForEvent('popup')
  await opener.evaluate(() => void window.open('/lobby'))
  const page = await opened
  const lobby = page.getByRole('heading', { name: 'Lobby' })
  await leadTo(page, 'Perfil').click()
  await page.goBack()
  await page.reload()
  await lobby.click()
  await page.goBack()
  await leadTo(page, 'Perfil').click()
  await expect(page).toHaveURL('/profile')
  await page.goBack()
  await expect(lobby).toBeVisible()
}

async function typedWorkIsNotLostUnasked(page: Page) {
  const person = { agrees: false, asked: 0 }
  // Once a listener is set, Playwright leaves the answer to it, and an unanswered question would
  // block the page. Back, a link and another tab must each ask once, so the count goes 1, 2, 3.
  page.on('dialog', (question) => {
    person.asked += 1
    void (person.agrees ? question.accept() : question.dismiss())
  })
  await signInAs(page, 'luis')
  await page.goto('/games')
  await page.goto('/store/la-espiga/dashboard?tab=settings')
  const address = page.getByLabel('Dirección pública')
  await address.click()
  await address.fill('Al lado de')
  await page.goBack()
  await expect.poll(() => person.asked).toBe(1)
  await leadTo(page, 'Lobby').click()
  await expect.poll(() => person.asked).toBe(2)
  await button(page, 'Productos').click()
  await expect.poll(() => person.asked).toBe(3)
  await expect(page).toHaveURL(/tab=settings/)
  await expect(address).toHaveValue('Al lado de')
  person.agrees = true
  await page.goBack()
  await expect(page).toHaveURL('/games')
  expect(person.asked).toBe(4)
}

async function aDungeonCanBeLeft(page: Page) {
  await signInAs(page, 'maria')
  // The phone is held sideways: upright, the page asks to turn it.
  await page.setViewportSize({ width: 760, height: 390 })
  await page.goto('/story/mission/m1')
  await button(page, 'Entrar al Dungeon').click()
  await page.waitForFunction(() => document.fullscreenElement)
  await button(page, 'Salir').click()
  await expect(button(page, 'Jugar').first()).toBeVisible()
}

async function notificationsAreNotOffered(page: Page) {
  await signInAs(page, 'maria')
  await page.addInitScript(() => localStorage.removeItem('push_permission_modal_shown'))
  await page.goto('/games')
  await expect(page.getByRole('heading', { name: 'Juegos', exact: true })).toBeVisible()
  // The code that offers notifications loads after the page's.
  await page.waitForLoadState('networkidle')
  // This check passes at once while no dialog is there, so it proves something only after the wait
  // above.
  await expect(page.getByRole('dialog')).toBeHidden()
}

async function aCallKeepsItsQuery(page: Page) {
  const call = page.waitForRequest(/market\/franchises\?limit=/, { timeout: 15_000 })
  await page.goto('/market')
  await call
}

/** What some browsers lack, and what has to work without it. Newer browsers come first. */
const CASES: [lacks: string[], works: (page: Page) => Promise<void>][] = [
  [['CloseWatcher'], backClosesWhatIsOnTop],
  [['CloseWatcher', 'navigation'], backClosesWhatIsOnTop],
  [['CloseWatcher'], backStaysInATabWithNothingBefore],
  [['CloseWatcher'], typedWorkIsNotLostUnasked],
  [['CloseWatcher', 'navigation'], typedWorkIsNotLostUnasked],
  [['ScreenOrientation.prototype.unlock'], aDungeonCanBeLeft],
  [['PushManager'], notificationsAreNotOffered],
  [['URLSearchParams.prototype.size'], aCallKeepsItsQuery],
]
for (const [lacks, works] of CASES) {
  test(`without ${lacks.join(' and ')}: ${works.name}`, async ({ page }) => {
    // Two names give two `delete` lines in one script, which runs again before the page's scripts
    // at every navigation and reload.
    await page.addInitScript(lacks.map((name) => `delete window.${name}`).join('\n'))
    await works(page)
  })
}
