import { expect, signInAs, test } from './app.ts'

const LOBBY_CODE = '**/assets/MainLobby-*.js'

test('a screen whose code is gone after a release comes back by one reload', async ({ page }) => {
  let refusals = 0
  await page.route(LOBBY_CODE, (route) => {
    refusals += 1
    return refusals === 1 ? route.fulfill({ status: 404 }) : route.continue()
  })
  await signInAs(page, 'maria')
  await page.goto('/games')
  // This tab has come through an earlier release already.
  await page.evaluate(() => {
    sessionStorage.setItem('chunk_reload_done', '1')
    sessionStorage.setItem('chunk_reload_release', '/assets/index-earlier.js')
  })
  await page.getByRole('link', { name: 'Lobby', exact: true }).click()
  await expect(page.getByRole('heading', { name: 'Lobby', exact: true })).toBeVisible()
  expect(refusals).toBe(2)
})

test('code that stays away ends in a page that offers to start again', async ({
  page,
  pageErrors,
}) => {
  await page.route(LOBBY_CODE, (route) => route.fulfill({ status: 404 }))
  await signInAs(page, 'maria')
  await page.goto('/lobby')
  await expect(page.getByRole('heading', { name: '❌ Error en la Aplicación' })).toBeVisible()
  // Only the screen is broken: the frame leads on.
  await page.getByRole('link', { name: 'Juegos' }).click()
  await expect(page.getByText('Error en la Aplicación')).toBeHidden()
  await page.goBack()
  // A late return asks for the code once more, and would find it.
  const again = page.getByRole('button', { name: 'Recargar Página' })
  await expect(again).toBeVisible()
  await page.unroute(LOBBY_CODE)
  await again.click()
  await expect(page.getByRole('heading', { name: 'Lobby', exact: true })).toBeVisible()
  pageErrors.length = 0
})

test('without a network the application waits for it and goes on', async ({ page, context }) => {
  await signInAs(page, 'maria')
  await page.goto('/games')
  await expect(page.getByRole('heading').first()).toBeVisible()
  await context.setOffline(true)
  await page.getByRole('link', { name: 'Lobby', exact: true }).click()
  await expect(page.getByText('Sin conexión')).toBeVisible()
  await context.setOffline(false)
  await expect(page.getByRole('main').getByRole('heading').first()).toBeVisible()
})
