/*
 * Checks the shopping list of a store from the inventory page, as Luis. Lists live in the
 * simulated back end, where a test can plant them, break a call or read the final state. The tests
 * cover failed calls, lost answers and changes made on another device.
 */
import { STORES } from '../backend/server/people.ts'
import { expect, signInAs, test } from './app.ts'

const LISTS = `/api/store/${STORES.espiga.id}/shopping-lists`

test('a list is filled, printed and archived, and a failure loses nothing', async ({
  page,
  backend,
}) => {
  // The exact match matters: 'Exportar PDF' is also part of '📄 Exportar PDF', and a partial match
  // could find both buttons.
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await signInAs(page, 'luis')
  await page.goto('/store/la-espiga/dashboard?tab=inventory')
  await button('📄 Exportar PDF').click()
  await expect(page.getByText('No hay ítems en la lista activa')).toBeVisible()

  await button('+ Pedido').first().click()
  await expect(page.getByText('Cantidad sugerida')).toBeVisible()
  await page
    .getByRole('dialog')
    .getByLabel(/^Cantidad/)
    .fill('7')
  // Only the first attempt fails. The second press must still have the 7 that was typed, as the
  // list shows afterwards.
  backend.failNext({ call: `POST ${LISTS}`, status: 500 })
  await button('Agregar a lista').click()
  await expect(page.getByText('No se pudo agregar a la lista de compras')).toBeVisible()
  await button('Agregar a lista').click()
  await button('🧾 Mis listas (1)').click()
  await expect(page.getByRole('dialog').getByRole('listitem')).toContainText('— 7')

  // Registered before the click, so that a quick download isn't missed.
  const download = page.waitForEvent('download')
  await button('Exportar PDF').click()
  expect((await download).suggestedFilename()).toBe('lista-compras.pdf')

  backend.failNext({ call: `PATCH ${LISTS}`, status: 500 })
  await button('Guardar y nueva lista').click()
  await expect(page.getByText('No se pudo actualizar la lista')).toBeVisible()
  await button('Guardar y nueva lista').click()
  await expect(page.getByText('Borrador activo (0 ítems)')).toBeVisible()
  await button('Archivar').click()
  await expect(page.getByText('Sin lista creada aún')).toBeVisible()
  // The newer list stands first: the filled one was saved, and the empty one that replaced it was
  // archived.
  expect(backend.world.shoppingLists.map(({ status }) => status)).toEqual(['archived', 'saved'])
})

test('a line whose answer got lost is on the list once', async ({ page, backend }) => {
  backend.world.shoppingLists = [
    { id: 'draft', store_id: STORES.espiga.id, status: 'draft', items: [] },
  ]
  await signInAs(page, 'luis')
  await page.goto('/store/la-espiga/dashboard?tab=inventory')
  await page.getByRole('button', { name: '+ Pedido' }).first().click()
  await expect(page.getByText('Cantidad sugerida')).toBeVisible()
  // The back end keeps the line but its answer never arrives. A repeated request must therefore
  // not add a second line.
  backend.failNext({ call: `POST ${LISTS}/draft/items`, losesAnswer: true })
  await page.getByRole('button', { name: 'Agregar a lista' }).click()
  await expect(page.getByText('Agregado a la lista de compras')).toBeVisible()
  expect(backend.world.shoppingLists[0]!.items).toHaveLength(1)
})

test('lines added on a phone are printed by the computer, and named before they are added again', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'luis')
  await page.goto('/store/la-espiga/dashboard?tab=inventory')
  // Waits until the page has read that there are no lists. The draft planted next is unknown to
  // it, so printing must read the lists again.
  await expect(page.getByRole('button', { name: '🧾 Mis listas (0)' })).toBeVisible()
  const items = [{ id: '1', item_name: 'Azúcar', quantity: 5, unit: 'kg' }]
  backend.world.shoppingLists = [
    { id: 'draft', store_id: STORES.espiga.id, status: 'draft', items },
  ]
  const download = page.waitForEvent('download')
  await page.getByRole('button', { name: '📄 Exportar PDF' }).click()
  await download
  await page.getByRole('button', { name: '+ Pedido' }).first().click()
  // The sugar has 5 kg on the list already, and the dialog says so before more is added.
  await expect(page.getByRole('dialog', { name: 'Azúcar' })).toContainText('en la lista: 5 kg')
})
