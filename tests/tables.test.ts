/*
 * Tests the tables and the sortable list of the `/controles` page: drawing of long lists, sorting,
 * filters, selection, cards on a phone and reordering. Two tables share one page and one address,
 * where each keeps its state under its own prefix, `orders.` or `latest.`. The tests therefore
 * change one table and then check that the other kept its place.
 */
import AxeBuilder from '@axe-core/playwright'
import type { Page } from '@playwright/test'
import { expect } from './app.ts'
import { test } from './builtGallery.ts'

// One worker, so one server is enough.
test.describe.configure({ mode: 'default' })

const TABLES = '/controles?only=Tables'
/**
 * Rows are taken from `tbody`, so the header is not counted.
 */
const rowsOf = (page: Page, name = 'Pedidos') =>
  page.getByRole('table', { name }).locator('tbody').getByRole('row')

test.describe('on a desktop', () => {
  test.use({ viewport: { width: 1280, height: 900 } })

  test('of 10,000 rows only those in view are drawn, down to the last', async ({ page }) => {
    await page.goto(TABLES)
    await expect(rowsOf(page).first()).toContainText('#0010000')
    const frame = page.getByRole('group', { name: 'Filas: Pedidos' })
    // One jump to the end: the last row is drawn only once it comes into view, so the frame must
    // already have its full height.
    await frame.evaluate((element) => element.scrollTo(0, element.scrollHeight))
    await expect(page.getByText('#0000001')).toBeInViewport()
    expect(await rowsOf(page).count()).toBeLessThan(40)

    // The first click sorts upwards, from $0,00, and the second downwards, from $100,06.
    await frame.getByRole('button', { name: 'Total' }).click()
    await expect(rowsOf(page).first()).toContainText('$0,00')
    await frame.getByRole('button', { name: 'Total' }).click()
    await expect(rowsOf(page).first()).toContainText('$100,06')
    expect((await new AxeBuilder({ page }).include('main').analyze()).violations).toEqual([])
  })

  test('each list has its own state in the address, without steps in the history', async ({
    page,
  }) => {
    // Page 100 doesn't exist. With 12 rows in pages of 5 the table falls back to the third, rows
    // 11 to 12, and one step back then gives page 2, rows 6 to 10.
    await page.goto(`${TABLES}&latest.page=100`)
    await expect(page.getByText('Mostrando 11 - 12 de 12')).toBeVisible()
    const steps = await page.evaluate(() => history.length)
    await page.getByRole('button', { name: 'Anterior' }).click()
    // Typed key by key, so a history step per key would show in the length. The words also lack
    // accents and stand in reverse order, and still have to find "Óscar Núñez".
    await page.getByRole('searchbox').pressSequentially('nunez oscar')
    await page.getByRole('combobox', { name: 'Estado' }).selectOption('Anulado')
    await expect(page).toHaveURL(/orders\.q=nunez\+oscar/)
    expect(await page.evaluate(() => history.length)).toBe(steps)

    await page.reload()
    await expect(rowsOf(page).first()).toContainText(/Óscar Núñez.*Anulado/)
    await expect(page.getByText('Mostrando 6 - 10 de 12')).toBeVisible()
    await page.getByRole('searchbox').fill('nadie')
    await expect(page.getByText('Sin resultados')).toBeVisible()
    await page.getByRole('button', { name: 'Limpiar' }).click()
    await expect(page.getByRole('searchbox')).toHaveValue('')
    // Clearing removes the search and the state of the orders, but leaves the page of the other
    // table.
    await expect(page).toHaveURL(`${TABLES}&latest.page=2`)
  })

  test("selecting all takes the filtered rows, and a row's controls do not open it", async ({
    page,
  }) => {
    await page.goto(`${TABLES}&orders.state=Anulado`)
    await page.getByLabel('Seleccionar todo').press('Space')
    // The count covers filtered rows that are not drawn, as fewer than 40 are drawn at a time.
    await expect(page.getByText('2.000 seleccionados')).toBeVisible()
    const row = rowsOf(page).first()
    await row.locator('label').click()
    await expect(page.getByText('1.999 seleccionados')).toBeVisible()
    await row.getByRole('button', { name: 'Acciones' }).click()
    await page.getByRole('menuitem', { name: 'Imprimir' }).click()
    await expect(page.getByText('Imprimir #0009998')).toBeVisible()
    await expect(page.getByText('Abrir #')).toBeHidden()
    // A click on plain text does open the row, which shows that the check for "Abrir #" above
    // could have failed.
    await row.getByText('Anulado').click()
    await expect(page.getByText('Abrir #0009998')).toBeVisible()
  })
})

test('on a phone rows are cards that can be sorted and filtered by local days', async ({
  page,
}) => {
  // In UTC this moment is already 02:30 on the 27th, so a filter that took days from UTC would
  // show the wrong ones.
  await page.clock.setFixedTime('2026-12-26T22:30:00-04:00')
  await page.goto(TABLES)
  await page.getByRole('button', { name: 'Período' }).click()
  await page.getByRole('button', { name: 'Hoy' }).click()
  // The counts fit one order an hour at half past: 00:30 to 22:30 makes 23 today, and two whole
  // days make 48 below.
  await expect(rowsOf(page)).toHaveCount(23)
  await page.getByLabel('Ordenar').first().selectOption('Fecha ↑')
  await expect(rowsOf(page).first()).toContainText('Hoy, 00:30')
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(390)

  await page.getByRole('button', { name: 'Período: Hoy' }).click()
  await page.getByLabel('Hasta').fill('2026-12-24')
  await page.getByRole('button', { name: 'Aplicar' }).click()
  await expect(page.getByText('Es anterior al inicio')).toBeVisible()
  // The date field turns "23/12/26" into the year 26.
  await page.getByLabel('Desde').fill('0026-12-23')
  await page.getByRole('button', { name: 'Aplicar' }).click()
  await expect(page.getByRole('button', { name: 'Período: 23 dic – 24 dic' })).toBeVisible()
  await expect(rowsOf(page)).toHaveCount(48)
})

test('rows can be reordered with the pointer and with the keys', async ({ page }) => {
  await page.goto('/controles?only=Lists')
  const rows = page.getByRole('list', { name: 'Orden del menú' }).getByRole('listitem')
  const handle = page.getByRole('button', { name: 'Mover Panes' })
  await rows.last().scrollIntoViewIfNeeded()
  const aim = (await rows.nth(2).boundingBox())!
  await handle.hover()
  await page.mouse.down()
  await page.mouse.move(aim.x + 20, aim.y + aim.height / 2, { steps: 4 })
  // During the drag the row at the target moves up by one height to make room.
  await expect(rows.nth(2)).toHaveCSS('translate', `0px -${aim.height}px`)
  await page.mouse.up()
  await expect(rows).toHaveText(['Dulces', 'Bebidas', 'Panes', 'Desayunos'])

  // Home puts Panes first, ArrowUp has to do nothing there, and ArrowDown makes it second. If
  // ArrowUp wrapped round to the end, the order below would differ.
  for (const key of ['Home', 'ArrowUp', 'ArrowDown']) await page.keyboard.press(key)
  await expect(rows).toHaveText(['Dulces', 'Panes', 'Bebidas', 'Desayunos'])
  await expect(handle).toBeFocused()
  await expect(page.getByText('Panes: posición 2 de 4')).toBeAttached()
})
