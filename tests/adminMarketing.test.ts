/*
 * Checks the marketing section of the console: the plan kept in the browser's `localStorage`, and
 * the platform offers kept by the backend. The plan test writes damaged text straight into the
 * storage and reloads, while the offer tests fill in the form and compare the request body with
 * what was typed. An offer is then followed to a customer's lobby in a second session, or probed
 * through the API with another person's token.
 */
import type { Page } from '@playwright/test'
import { another, button, expect, signInAs, test } from './app.ts'

/**
 * The tests read and write this storage key themselves, so it must stay equal to the one the page
 * uses.
 */
const PLAN = 'tq_marketing_planner_v1'
/**
 * 2 × 1024 × 1024 bytes, the largest picture the form takes. One byte more is refused.
 */
const MOST_BYTES = 2_097_152

/**
 * `Buffer.alloc` fills the file with zeros, so it is a PNG by name and type only. That is enough
 * here, where just the size matters.
 */
const imageOf = (bytes: number) => ({
  name: 'oferta.png',
  mimeType: 'image/png',
  buffer: Buffer.alloc(bytes),
})

async function openOffers(page: Page) {
  await signInAs(page, 'admin')
  await page.goto('/admin/marketing')
  await page.getByRole('tab', { name: 'Ofertas Gran Tarvo' }).click()
}

test('the summary shows the stored plan, even if the storage is damaged', async ({ page }) => {
  await signInAs(page, 'admin')
  const summary = page.getByRole('group', { name: 'Centro de comando' })
  // Call it only once the summary is visible, because the page itself writes the first plan.
  // Before that `getItem` gives null.
  const stored = () => page.evaluate((key) => JSON.parse(localStorage.getItem(key)!), PLAN)
  await page.goto('/admin/marketing')
  await expect(summary).toContainText(/Planificador de marketing.*Acciones0.*Operativo/)
  expect(await stored()).toMatchObject({ plannerDraft: { objective: '', items: [] } })

  // Two empty items still count as 2, and an empty title falls back to a general one. A text in
  // place of the list counts as 0, although `'x'` has a length of 1. Text that is not JSON gives
  // the same summary as a fresh plan.
  for (const [text, shown] of [
    ['{"plannerDraft":{"title":"","items":[{},{}]}}', /Plan de marketing.*Acciones2/],
    ['{"plannerDraft":{"title":"Navidad","items":"x"}}', /Navidad.*Acciones0/],
    ['{broken', /Planificador de marketing.*Acciones0/],
  ] as const) {
    // The function runs in the browser and can't see the constants of this file, so key and value
    // are handed over as an argument.
    await page.evaluate(([key, value]) => localStorage.setItem(key, value), [PLAN, text] as const)
    await page.reload()
    await expect(summary).toContainText(shown)
  }
  await page.getByRole('tab', { name: 'Plan de marketing' }).click()
  await expect(page.getByRole('tab', { name: 'Reto 20 Días' })).toBeVisible()
})

test('a platform offer is in the lobby while it is active, and leads to its store', async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  await openOffers(page)
  await expect(page.getByText('Aún no hay ofertas mavo.')).toBeVisible()
  await page.getByLabel('Título').fill(' Maltas para todos ')
  await page.getByLabel('product_id').fill(' espiga-malta ')
  await page.getByLabel('Tienda (solo').selectOption('brisa-spa')
  // Choosing the lobby locks the store field, and the store picked just before plays no part: the
  // body below names none, and the customer ends in `la-espiga`, not `brisa-spa`.
  await page.getByLabel('Destino (ruta interna)').selectOption('Lobby')
  await expect(page.getByLabel('Tienda (solo')).toBeDisabled()
  await page.getByLabel('Descripción').fill('  ')
  await page.getByLabel('Cantidad').fill('')
  await page.getByLabel('Prioridad').fill('7')
  const picture = page.getByLabel('Imagen lobby (carrusel)')
  await picture.setInputFiles(imageOf(MOST_BYTES))
  await expect(page.getByText('Imagen cargada')).toBeVisible()
  // The refused picture doesn't push out the accepted one, as the body below still carries an
  // image.
  await picture.setInputFiles(imageOf(MOST_BYTES + 1))
  await expect(page.getByText('Imagen muy pesada (máx 2MB)')).toBeVisible()
  // A look at another tab keeps what was typed.
  await page.getByRole('tab', { name: 'Marketing', exact: true }).click()
  await page.getByRole('tab', { name: 'Ofertas Gran Tarvo' }).click()
  // The offer is made once, although the answer gets lost.
  backend.failNext({ call: 'POST /api/gran-tarvo-offers/mavo', losesAnswer: true })
  await button(page, 'Crear oferta').click()
  await expect(page.getByText('Oferta Gran Tarvo (mavo) creada')).toBeVisible()
  const sent = backend.calls('POST /api/gran-tarvo-offers/mavo')
  expect(sent).toHaveLength(1)
  // Texts are trimmed, a blank description becomes null, and an emptied quantity becomes 1.
  expect(sent[0]!.body).toEqual({
    title: 'Maltas para todos',
    body: null,
    product_id: 'espiga-malta',
    quantity: 1,
    priority: 7,
    is_active: true,
    hero_image_url: null,
    lobby_image_url: expect.stringMatching(/^data:image\/png;base64,/),
    target_path: '/lobby',
  })
  await expect(page.getByLabel('Título')).toHaveValue('')
  await expect(page.getByLabel('Prioridad')).toHaveValue('0')
  // The product and the destination survive for the next offer. The product still has its spaces,
  // so trimming touches only what is sent.
  await expect(page.getByLabel('product_id')).toHaveValue(' espiga-malta ')
  await expect(page.getByLabel('Destino (ruta interna)')).toHaveValue('lobby')

  // The highest priority comes first.
  const customer = await another(browser, baseURL, 'maria')
  await customer.goto('/lobby')
  // The offer is one of three slides. Once it is switched off below, the same counter reads `1/2`.
  await expect(customer.getByText('1/3', { exact: true })).toBeVisible()
  await customer.getByRole('button', { name: /Maltas para todos/ }).click()
  await expect(customer).toHaveURL(/\/store\/la-espiga\?offer_id=/)
  await expect(customer.getByRole('dialog', { name: 'Maltas para todos' })).toBeVisible()

  const row = page.getByRole('listitem').filter({ hasText: 'Maltas para todos' })
  await expect(row).toContainText('Prioridad: 7')
  await button(row, /^Activa/).click()
  // Waiting for the button to be usable again makes sure the change is stored before the customer
  // loads the lobby.
  await expect(button(row, /^Inactiva/)).toBeEnabled()
  await customer.goto('/lobby')
  await expect(customer.getByText('1/2', { exact: true })).toBeVisible()
})

test('a refused offer stays in the form, and only administrators switch a platform offer on or off', async ({
  page,
  backend,
}) => {
  await openOffers(page)
  await page.getByLabel('Título').fill('Nada')
  await page.getByLabel('product_id').fill('no-existe')
  await button(page, 'Crear oferta').click()
  await expect(page.getByText('Producto no encontrado')).toBeVisible()
  await expect(page.getByLabel('Título')).toHaveValue('Nada')
  // With no destination chosen the path is sent as null, not as an empty text.
  expect(backend.calls('POST /api/gran-tarvo-offers/mavo')[0]!.body).toMatchObject({
    target_path: null,
  })
  await page.getByLabel('product_id').fill('espiga-malta')
  await button(page, 'Crear oferta').click()
  await expect(page.getByText('Oferta Gran Tarvo (mavo) creada')).toBeVisible()

  // These requests skip the page and go to the API as Luis, so the refusal has to come from the
  // backend and not from a hidden button.
  const headers = { Authorization: 'Bearer token-luis' }
  const { id } = backend.world.offers[0]!
  const refused = await page.request.patch(`/api/gran-tarvo-offers/${id}`, {
    headers,
    data: { is_active: false },
  })
  expect(refused.status()).toBe(403)
  const path = `/api/gran-tarvo-offers/store/${backend.world.offers[0]!.store_id}`
  // The store's own list must not reveal the platform offer either, even though it is for a
  // product.
  expect(await (await page.request.get(path, { headers })).text()).not.toContain(id)
})
