/*
 * Drives the inventory tab of one store's dashboard in a browser and compares what the page shows
 * with what the test backend holds. The tests open the tab through one helper that signs a person
 * in and waits for the stock table, so records that must differ from the start are changed before
 * it is called. Playwright locators are looked up anew at each use, which lets a dialog or row be
 * named once and used again after it has closed or changed. Calls are failed on purpose through
 * the backend, with the answer lost in some cases, to show that stock moves once and that the form
 * tells the user what happened.
 */
import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { type PersonName, STORES } from '../backend/server/people.ts'
import { expect, signInAs, test } from './app.ts'

/**
 * Serves as the path of the corrections and as the beginning of the paths for batches, recipes,
 * gifts and losses. Calls are written as the method, a space and the path, the form in which
 * failNext and calls take them.
 */
const INVENTORY = `/api/store/inventory/${STORES.espiga.id}`
const MAKE = `POST ${INVENTORY}/production/batches`

test.use({ viewport: { width: 1280, height: 900 } })

/**
 * Waits for the first stock row because the page is usable for the tests only once the table is
 * filled. Without that wait, a count of zero could pass just because nothing had loaded yet.
 */
async function openTab(page: Page, person: PersonName = 'luis') {
  await signInAs(page, person)
  await page.goto('/store/la-espiga/dashboard?tab=inventory')
  await stockRows(page).first().waitFor()
}

/**
 * Takes the page or a locator, so that a button can be looked for inside one row or dialog.
 * Without exact, Playwright matches a part of the name and ignores case.
 */
const button = (within: Pick<Page, 'getByRole'>, name: string) =>
  within.getByRole('button', { name, exact: true })
/**
 * Going through tbody leaves out the header row, so nth(0) is the first article.
 */
const stockRows = (page: Page) =>
  page.getByRole('table', { name: 'Stock', exact: true }).locator('tbody tr')
/**
 * The name may match anywhere in the row's text, and first() then takes the first cell of the
 * first match. A name that also occurs in a row further up would therefore read the wrong stock.
 */
const stockOf = (page: Page, name: string) =>
  stockRows(page).filter({ hasText: name }).getByRole('cell').first()
/**
 * Returns the backend's own record, so a figure read after an action is the current one.
 */
const ingredient = ({ world }: Backend, name: string) =>
  world.ingredients.find(({ id }) => id === `ing-${name}`)!

test('the stock is filtered, sorted and paged, and a row goes to the shopping list', async ({
  page,
}) => {
  await openTab(page)
  await button(page, 'Siguiente').click()
  // The second page starts at 21 and holds one article, so a page has 20 rows.
  await expect(page.getByText('Mostrando 21 - 21 de 21')).toBeVisible()
  // The filter is changed while the second page is open. The list must start again from what the
  // filter leaves, here nothing, and the rows must come back with the next choice.
  await page.getByLabel('Tipo').selectOption('Servicios')
  await expect(page.getByText('No hay artículos en el inventario.')).toBeVisible()
  await page.getByLabel('Tipo').selectOption('Ingredientes')
  await page.getByLabel('Orden', { exact: true }).selectOption('Menor stock')
  // Index 1 is the second lowest stock in ascending order. The pattern allows for space between
  // the name and the figure, which stand in different parts of the row.
  await expect(stockRows(page).nth(1)).toContainText(/Mantequilla\s*2,40 kg/)

  await button(stockRows(page).nth(1), '+ Pedido').click()
  await expect(page.getByRole('dialog', { name: 'Mantequilla' })).toBeVisible()
  await button(page, 'Cancelar').click()
  await button(page, '⚙️ Columnas').click()
  // Hiding the column takes its button out of the rows, which is why the count has to be zero and
  // not just one less.
  await page.getByLabel('Visibilidad de columnas').getByText('Pedido').click()
  await expect(button(page, '+ Pedido')).toHaveCount(0)
})

test('without the right to change it, the inventory can only be read', async ({
  page,
  backend,
}) => {
  const sofia = backend.world.staff.find(({ id }) => id === 'staff-sofia')!
  // Set before signing in, so that the page starts with access to the dashboard and no right to
  // manage the stock.
  sofia.permissions = ['store.dashboard.access']
  // The clock has to be replaced before the page opens, or its timers could not be moved forward
  // later.
  await page.clock.install()
  await openTab(page, 'sofia')
  await expect(page.getByText('Tienes acceso de lectura al inventario')).toBeVisible()
  for (const name of ['Proveedores', '+ Nuevo producto', 'Nueva receta', '🎁 Regalos/Pérdidas']) {
    await expect(button(page, name)).toBeDisabled()
  }
  await button(page, 'Inventario completo').click()
  await expect(page.getByLabel('Unidad de Azúcar')).toBeDisabled()
  // The unit is shown but locked, whereas the control for the override is not there at all.
  await expect(page.getByTitle('Stock override de Azúcar')).toHaveCount(0)
  await page.keyboard.press('Escape')

  // The right to manage the stock is enough to open and use this page.
  sofia.permissions = ['store.inventory.manage']
  // Nothing is reloaded here. Two minutes of the page's timers have to be enough for it to notice
  // the new right and enable the button.
  await page.clock.fastForward(120_000)
  await expect(button(page, 'Proveedores')).toBeEnabled()
})

test('a gift needs the PIN, which is then remembered for a minute', async ({ page, backend }) => {
  await page.clock.install()
  await openTab(page)
  const dialog = page.getByRole('dialog')
  const pin = dialog.getByLabel('Clave de tienda')
  // Waits for the dialog to close first, so that the next opening is a fresh one. The quantity has
  // to be back at 1, whatever was typed the time before, and the loss below relies on it.
  const begin = async () => {
    await expect(dialog).toBeHidden()
    await button(page, '🎁 Regalos/Pérdidas').click()
    await expect(dialog.getByLabel('Cantidad')).toHaveValue('1')
    await dialog.getByLabel('Producto').selectOption('espiga-malta')
  }

  await begin()
  // A product is counted in whole units, so 2.7 is booked as 2 and the stock goes from 40 to 38.
  await dialog.getByLabel('Cantidad').fill('2.7')
  await pin.fill('0000')
  await button(dialog, 'Confirmar').click()
  await expect(page.getByText('Clave de tienda incorrecta')).toHaveCount(1)
  // The spaces around the PIN must not make it wrong.
  await pin.fill(' 2468 ')
  // A double press may book one gift only. Two would leave 36.
  await button(dialog, 'Confirmar').dblclick()
  await expect(stockOf(page, 'Malta')).toHaveText('38')

  await begin()
  await expect(dialog.getByText('Clave recordada por 1 minuto')).toBeVisible()
  await dialog.getByLabel('Tipo').selectOption('Pérdida')
  // No PIN is typed this time. The remembered one is used, and 38 becomes 37.
  await button(dialog, 'Confirmar').click()
  await expect(stockOf(page, 'Malta')).toHaveText('37')
  expect(backend.world.giftsAndLosses).toMatchObject([
    { type: 'gift', qty: 2, note: null },
    { type: 'loss', qty: 1 },
  ])

  await begin()
  // The minute runs out while the form is open. The PIN must go from the open form too, so
  // confirming asks for it again.
  await page.clock.fastForward(61_000)
  await expect(pin).toHaveValue('')
  await button(dialog, 'Confirmar').click()
  await expect(page.getByText('Clave de tienda requerida')).toBeVisible()
})

test('a loss whose answer got lost counts once, and its PIN is never stored', async ({
  page,
  backend,
}) => {
  await openTab(page)
  const dialog = page.getByRole('dialog')
  await button(page, '🎁 Regalos/Pérdidas').click()
  await dialog.getByLabel('Producto').selectOption('espiga-malta')
  await dialog.getByLabel('Clave de tienda').fill('2468')
  // The backend books the change but the page gets no answer, and the network then stays away
  // until restoreNetwork is called. The page can't tell in the meantime whether the call worked.
  backend.failNext({
    call: `POST ${INVENTORY}/gift-loss`,
    losesAnswer: true,
    thenAwayFor: Infinity,
  })
  await button(dialog, 'Confirmar').click()
  await expect(dialog).toContainText('Aún no sabemos si se realizó')
  await expect(button(dialog, 'Confirmar')).toBeDisabled()
  // The form is locked until the first loss is found, as it closes then.
  await expect(dialog.getByLabel('Producto')).toBeDisabled()
  // Looks at the whole storage while the outcome is still unknown, which is when details of the
  // pending call could have been kept there.
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('store_pin')

  backend.restoreNetwork()
  // After the reload the page must still know of the pending call. It finds that the stock went
  // from 40 to 39 and reports this, instead of booking a second time.
  await page.reload()
  await button(page, '🎁 Regalos/Pérdidas').click()
  await expect(page.getByText('el stock bajó de 40,00 a 39,00')).toBeVisible()
  expect(backend.world.giftsAndLosses).toHaveLength(1)
})

test('figures are corrected in place, and a failed correction can be repeated', async ({
  page,
  backend,
}) => {
  await openTab(page)
  await button(page, 'Inventario completo').click()
  const dialog = page.getByRole('dialog')
  const row = (name: string) => dialog.getByRole('row').filter({ hasText: name })
  // A price per base unit can be tiny, so it keeps its six decimals. With two it would read as
  // zero.
  await expect(row('Levadura')).toContainText('0,000012 USD/base')

  backend.failNext({ call: `PATCH ${INVENTORY}`, status: 400 })
  await dialog.getByTitle('Stock override de Azúcar').click()
  // The click has put the focus into the field, as the keyboard types wherever the focus is. The
  // line break presses Enter, which sends the figure.
  await page.keyboard.type('4,5\n')
  await expect(page.getByText('No se pudo actualizar')).toBeVisible()
  // After the refusal the field still has its text and its focus, so Enter alone repeats the
  // correction. That is why two equal bodies are expected below, with the comma turned into the
  // number 4.5.
  await page.keyboard.press('Enter')
  // The cells' texts run together here. The 12,50 kg counted before stays visible beside the 4,50
  // that now replaces it.
  await expect(row('Azúcar')).toContainText('12,50 kg4,50 kg4,50')
  await expect(row('Azúcar')).toHaveClass(/bg-coin/)
  await expect(dialog.getByTitle('Stock override de Azúcar')).toBeFocused()
  expect(backend.calls(`PATCH ${INVENTORY}`).map(({ body }) => body)).toEqual([
    { override_stock: 4.5 },
    { override_stock: 4.5 },
  ])

  await dialog.getByText('Stock de productos').click()
  await dialog.getByTitle('Stock override de Malta').click()
  await page.keyboard.type('6\n')
  await expect(page.getByText('El stock real se cambia en «Productos».')).toBeVisible()
  await dialog.getByTitle('Mínimo de alerta de Quesillo').click()
  await page.keyboard.type('10')
  // Leaving the field with Tab saves it, just as Enter does.
  await page.keyboard.press('Tab')
  await expect(page.getByText('Mínimo de alerta actualizado')).toBeVisible()
  await expect(dialog.getByTitle('Mínimo de alerta de Quesillo')).toHaveText('10,00')
})

test('a new recipe is saved, edited and made, and the stock follows', async ({ page, backend }) => {
  await openTab(page)
  await button(page, 'Nueva receta').click()
  const dialog = page.getByRole('dialog')
  await button(dialog, 'Crear receta').click()
  await expect(dialog.getByText('Agrega al menos un componente válido')).toBeVisible()
  await dialog.getByLabel('Nombre de la receta').fill('Golfeados')
  await dialog.getByLabel('Producto destino').selectOption('Golfeado')
  await dialog.getByLabel('Rendimiento', { exact: true }).fill('10')
  const component = dialog.getByRole('group', { name: 'Componente 1' })
  await component.getByLabel('Ingrediente', { exact: true }).selectOption('Azúcar (kg)')
  await component.getByLabel('Unidad').selectOption('g')
  await component.getByLabel('Cantidad').pressSequentially('250')
  // 250 g are 0,25 kg, and 10 units from 0,25 kg make 40 units per kg.
  await expect(dialog.getByText('10 unit desde 0,25 kg (40,0000 unit/kg)')).toBeVisible()
  const creation = `POST ${INVENTORY}/production/recipes`
  // The recipe is stored although the page is told of an error. Once the network is back, the form
  // must find the name taken and not create a second one.
  backend.failNext({ call: creation, losesAnswer: true, thenAwayFor: Infinity })
  await button(dialog, 'Crear receta').click()
  await expect(page.getByText('Error al crear receta de producción')).toBeVisible()
  backend.restoreNetwork()
  await expect(dialog.getByText('Ya tienes una receta con este nombre.')).toBeVisible()
  // Playwright dismisses a browser question that has no listener, so this one must be in place
  // before the click.
  page.once('dialog', (leaving) => void leaving.accept())
  await button(dialog, 'Cancelar').click()
  await expect(dialog).toBeHidden()
  expect(backend.calls(creation)).toHaveLength(1)

  await page.getByLabel('Receta', { exact: true }).selectOption('Golfeados')
  await button(page, 'Editar receta').click()
  await expect(button(dialog, 'Guardar receta')).toBeEnabled()
  await component.getByLabel('Cantidad').fill('500')
  await button(dialog, 'Guardar receta').click()
  await expect(dialog).toBeHidden()
  await button(page, 'Editar receta').click()
  await expect(component.getByLabel('Cantidad')).toHaveValue('500')

  await button(dialog, 'Craftear con esta receta').click()
  // 10 units now take 500 g, so one takes 50 g, and the 12,50 kg in stock are enough for 250.
  await expect(dialog.getByText('Producción máxima disponible: 250,00 unit')).toBeVisible()
  await dialog.getByLabel('Cantidad a producir', { exact: true }).fill('300')
  // 300 units need 15.000 g, and 12.500 g are there, so 2.500 g are missing.
  await expect(dialog.getByText('✗ Faltan 2.500,00 g')).toBeVisible()
  await button(dialog, 'Craftear ahora').click()
  await expect(page.getByText('Stock insuficiente de Azúcar')).toHaveCount(1)

  await dialog.getByText('Por ingredientes disponibles').click()
  // Works the other way round: 1000 g at 50 g each give 20 units, and the sugar falls from 12,50
  // to 11,50 kg.
  await dialog.getByLabel('Cantidad de Azúcar').fill('1000')
  await button(dialog, 'Craftear ahora').click()
  await expect(stockOf(page, 'Golfeado')).toHaveText('60')
  await expect(stockOf(page, 'Azúcar')).toHaveText('11,50 kg')
  expect(backend.world.batches[0]).toMatchObject({ planned_quantity: 20, total_cost_usdt: 1.3 })
})

test('a batch is made once, despite a double press and a lost answer', async ({
  page,
  backend,
}) => {
  await openTab(page)
  // Only the answer is lost and the network stays up, so the page has to find out by itself that
  // the batch was made. The single call counted below covers the double press as well.
  backend.failNext({ call: MAKE, losesAnswer: true })
  await page.getByLabel('Receta', { exact: true }).selectOption('Canillas')
  await page.getByLabel('Cantidad a producir').fill('60')
  await button(page, 'Ejecutar lote').dblclick()
  await expect(page.getByText('Lote de producción ejecutado')).toBeVisible()
  await expect(page.getByLabel('Cantidad a producir')).toHaveValue('')
  await expect(stockOf(page, 'Pan canilla')).toHaveText('100')
  expect(backend.calls(MAKE)).toHaveLength(1)
  expect(ingredient(backend, 'harina').current_stock).toBe(35)
})

test('for a product counted by variants, the page says where to change its stock', async ({
  page,
  backend,
}) => {
  // Changed before the tab opens, so that the page loads the recipe with its new target.
  backend.world.recipes.find(({ name }) => name === 'Canillas')!.target_product_id =
    'espiga-empanada'
  await openTab(page)
  await page.getByLabel('Receta', { exact: true }).selectOption('Canillas')
  await page.getByLabel('Cantidad a producir').fill('30')
  await button(page, 'Ejecutar lote').click()
  await expect(page.getByText(/^Empanada se cuenta por variantes. Para vender/)).toBeVisible()

  const dialog = page.getByRole('dialog')
  await button(page, '🎁 Regalos/Pérdidas').click()
  await dialog.getByLabel('Producto').selectOption('espiga-empanada')
  await dialog.getByLabel('Tipo').selectOption('Pérdida')
  await dialog.getByLabel('Clave de tienda').fill('2468')
  await button(dialog, 'Confirmar').click()
  await expect(
    page.getByText('Empanada se cuenta por variantes. Resta lo perdido en «Productos».'),
  ).toBeVisible()
})

test('a recipe whose product was deleted can be saved without one', async ({ page, backend }) => {
  const espiga = backend.world.stores.find(({ id }) => id === STORES.espiga.id)!
  // The recipe keeps the id of the deleted product, which the form can then show only as an
  // unknown one.
  espiga.products = espiga.products.filter(({ name }) => name !== 'Pan canilla')
  await openTab(page)
  await page.getByLabel('Receta', { exact: true }).selectOption('Canillas')
  await button(page, 'Editar receta').click()
  const dialog = page.getByRole('dialog')
  const target = dialog.getByLabel('Producto destino')
  await expect(target.getByRole('option', { selected: true })).toHaveText('Producto desconocido')
  await target.selectOption('Sin producto asociado')
  await button(dialog, 'Guardar receta').click()
  await expect(dialog).toBeHidden()
  // The batch must go through with no product whose stock could rise.
  await page.getByLabel('Cantidad a producir').fill('30')
  await button(page, 'Ejecutar lote').click()
  await expect(page.getByText('Lote de producción ejecutado')).toBeVisible()
})
