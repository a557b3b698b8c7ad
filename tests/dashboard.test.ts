/*
 * Checks how the dashboard's address picks a tab or opens a dialog, and what the page shows when a
 * right is missing or the store can't be read. Each test signs in, goes to DASHBOARD with or
 * without a query, and reads the outcome from the tab bar, the address or the dialog. Changes to
 * the backend's world or its next answers are made before the page is opened.
 */
import type { Page } from '@playwright/test'
import { expect, signInAs, test } from './app.ts'

const DASHBOARD = '/store/la-espiga/dashboard'
const tabs = (page: Page) => page.getByRole('navigation', { name: 'Panel de tienda' })
const activeTab = (page: Page) => tabs(page).locator('[aria-current]')

test('every tab has its address, and adds no step to the history', async ({ page }) => {
  await signInAs(page, 'luis')
  await page.goto(`${DASHBOARD}?tab=nada`)
  await expect(activeTab(page)).toHaveText('Resumen')
  // Taken before the click and compared after a reload. A tab change that pushed an entry, instead
  // of replacing the current one, would make the history longer.
  const steps = await page.evaluate(() => history.length)
  await tabs(page).getByRole('button', { name: 'Clientes' }).click()
  await expect(page).toHaveURL(`${DASHBOARD}?tab=clients`)
  await page.reload()
  await expect(activeTab(page)).toHaveText('Clientes')
  expect(await page.evaluate(() => history.length)).toBe(steps)
})

test('an address opens no tab that the user has no right to', async ({ page, backend }) => {
  backend.world.staff.find(({ id }) => id === 'staff-sofia')!.permissions = [
    'store.dashboard.access',
  ]
  await signInAs(page, 'sofia')
  await page.goto(`${DASHBOARD}?tab=orders`)
  await expect(tabs(page).getByRole('button')).toHaveText([
    'Resumen',
    'Productos',
    'Inventario',
    'Marketing',
  ])
  // An unknown tab name falls back to Resumen, but a known one without the right marks no tab at
  // all. The empty call list shows that its orders weren't requested either.
  await expect(activeTab(page)).toHaveCount(0)
  expect(backend.calls('GET /api/store/order/')).toEqual([])
})

test('a link opens its dialog once', async ({ page }) => {
  await signInAs(page, 'luis')
  await page.goto(`${DASHBOARD}?openWallet=1`)
  await expect(page.getByRole('dialog')).toContainText('Billetera de tienda')
  // The parameter that opened the dialog leaves the address, so a reload can't open it again. A
  // tab named beside it stays, as the second visit shows.
  await expect(page).toHaveURL(DASHBOARD)
  await page.goto(`${DASHBOARD}?openGiftLoss=1&tab=inventory`)
  await expect(page.getByRole('dialog')).toBeVisible()
  await expect(page).toHaveURL(`${DASHBOARD}?tab=inventory`)
  await page.getByRole('dialog').getByRole('button', { name: 'Cerrar' }).first().click()
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(activeTab(page)).toHaveText('Inventario')
})

test('a store that cannot be read says so, and can be tried again', async ({ page, backend }) => {
  // The page reads the store early, and the dashboard repeats a read that failed.
  backend.failNext({ call: 'GET /api/store/owner/', status: 403, times: 2 })
  await signInAs(page, 'luis')
  await page.goto(DASHBOARD)
  await expect(page.getByText('No se pudo cargar la información de la tienda.')).toBeVisible()
  await page.getByRole('button', { name: 'Reintentar' }).click()
  await expect(page.getByRole('heading', { name: 'Panadería La Espiga' })).toBeVisible()
})
