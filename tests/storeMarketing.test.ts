/*
 * Checks the marketing tab of one store: offers with their short link, the loyalty form, the
 * marketing plan and the tickets that open a chat. A test prepares the backend's data or its next
 * failure, acts on the page, and then looks at the page, the backend or both. Changes made to the
 * backend while the page is open stand for a colleague or another device. Direct reads of the
 * backend don't retry, so they are polled or come after a check that waits for the page.
 */
import type { Page } from '@playwright/test'
import { STORES } from '../backend/server/people.ts'
import { addOffer } from '../backend/store_finance/storeOffers.ts'
import { button, expect, signInAs, test } from './app.ts'

const { id: STORE_ID } = STORES.espiga

test.use({
  viewport: { width: 1280, height: 900 },
  permissions: ['clipboard-read', 'clipboard-write'],
})

async function open(page: Page) {
  await signInAs(page, 'luis')
  await page.goto('/store/la-espiga/dashboard?tab=marketing')
}

const copied = (page: Page) => page.evaluate(() => navigator.clipboard.readText())

test('an offer creates its short link, and is in the lobby while it is active', async ({
  page,
  backend,
}) => {
  // Without a code the store has no short link yet: the QR can't be downloaded, and the copied
  // link is the long one with the offer's id.
  backend.world.offerCodes = {}
  await open(page)
  const rows = page.getByRole('table', { name: 'Ofertas actuales' }).locator('tbody tr')
  await expect(button(page, 'Descargar QR')).toBeDisabled()
  await rows.getByRole('button', { name: 'Copiar link' }).click()
  await expect
    .poll(() => copied(page))
    .toMatch(/^https?:\/\/.+\/store\/la-espiga\?offer_id=offer-cachitos$/)

  // The spaces around the title must be cut off; the lobby check below looks for the title
  // directly between quotes.
  await page.getByLabel('Título').fill(' Tres maltas ')
  await button(page, 'Crear oferta').click()
  await expect(page.getByText('Título y producto son obligatorios')).toBeVisible()
  await page.getByRole('combobox', { name: 'Producto' }).selectOption('espiga-malta')
  // A quantity is cut to whole pieces: 3.7 is stored as 3, not rounded to 4.
  await page.getByLabel('Qty').fill('3.7')
  await page.getByLabel('% off').fill('15')
  const picture = { name: 'maltas.png', mimeType: 'image/png', buffer: Buffer.alloc(9) }
  await page.getByLabel('Subir lobby').setInputFiles(picture)
  await expect(page.getByText('Imagen lobby cargada')).toBeVisible()
  const call = 'POST /api/gran-tarvo-offers/store'
  // The offer is created, but its answer is lost and the network stays away until restoreNetwork.
  // The page can't know the outcome, so it names the offer in doubt and blocks a second creation
  // until it has checked.
  backend.failNext({ call, losesAnswer: true, thenAwayFor: Infinity })
  await button(page, 'Crear oferta').click()
  await expect(page.getByText('La oferta «Tres maltas».')).toBeVisible()
  await expect(button(page, 'Crear oferta')).toBeDisabled()
  backend.restoreNetwork()
  await button(page, 'Comprobar ahora').click()
  await expect(rows.first()).toContainText(/Tres maltas.*Malta.*Activa/)
  await expect(page.getByLabel('Título')).toHaveValue('')
  await expect(page.getByRole('img', { name: 'QR de oferta' })).toBeVisible()
  const offer = backend.world.offerTerms[0]!
  expect(offer).toMatchObject({ quantity: 3, discount_percent: 15, price_override_usdt: null })

  const inLobby = async () => (await page.request.get('/api/gran-tarvo-offers/lobby')).text()
  // A function, as the link is looked up again after each change: the store's code leads to the
  // short link, and that to its target.
  const target = () => backend.world.shortLinks.get(backend.world.offerCodes[STORE_ID]!)?.target_url
  expect(await inLobby()).toContain('"Tres maltas"')
  expect(target()).toContain(offer.id)
  await rows.first().getByRole('button', { name: 'Desactivar' }).click()
  await expect(rows.first()).toContainText('Inactiva')
  expect(await inLobby()).not.toContain('Tres maltas')
  // Ending the newer offer turns the short link to the older one, which is still active.
  expect(target()).toContain('offer-cachitos')
})

test('an offer can still be ended after twenty newer ones', async ({ page, backend }) => {
  const texts = { body: null, hero_image_url: null, lobby_image_url: null }
  // Twenty offers on top of the one already there make 21. A page holds 20, so the oldest stands
  // alone on the second.
  for (let n = 1; n <= 20; n++) {
    const offer = { ...texts, title: `Oferta ${n}` }
    const terms = { product_id: 'espiga-malta' }
    addOffer(backend.world, backend.storeOf(STORE_ID), 'store', offer, terms)
  }
  await open(page)
  const rows = page.getByRole('table', { name: 'Ofertas actuales' }).locator('tbody tr')
  await expect(rows).toHaveCount(20)
  await button(page, 'Siguiente').click()
  await expect(rows).toHaveCount(1)
  await rows.getByRole('button', { name: 'Desactivar' }).click()
  await expect(rows).toContainText('Inactiva')
  const oldest = backend.world.offerTerms.find(({ id }) => id === 'offer-cachitos')
  expect(oldest?.is_active).toBe(false)
})

test('loyalty settings can be saved only once they were read', async ({ page, backend }) => {
  backend.failNext({ call: `GET /api/store/${STORE_ID}/loyalty`, status: 403 })
  await open(page)
  await expect(button(page, 'Reintentar')).toBeVisible()
  // Without a successful read there is no form to save, so defaults can't replace the real
  // settings.
  await expect(button(page, 'Guardar fidelización')).toHaveCount(0)
  await button(page, 'Reintentar').click()

  await page.getByLabel('Tipo de fidelización').selectOption('per_share')
  await expect(page.getByLabel('Fuegos por compartir')).toHaveValue('5')
  await page.getByLabel('Límite de compartidos').fill('0')
  // The reward changes on another device.
  backend.world.loyalty[STORE_ID]!.loyalty_fires_reward = 3
  await button(page, 'Guardar fidelización').click()
  await expect(page.getByLabel('Límite de compartidos')).toHaveValue('10')
  // The form had shown a reward of 5. The stored 3 has to survive, because an untouched field must
  // not overwrite a newer value.
  expect(backend.world.loyalty[STORE_ID]).toMatchObject({
    loyalty_enabled: true,
    loyalty_type: 'per_share',
    loyalty_fires_reward: 3,
  })
})

test('a store without a loyalty programme gets the form', async ({ page, backend }) => {
  // Unlike the 403 above, a 404 means that there is no programme yet, so the form appears,
  // switched off, instead of an error.
  backend.failNext({ call: `GET /api/store/${STORE_ID}/loyalty`, status: 404 })
  await open(page)
  await expect(page.getByLabel('Activar programa')).not.toBeChecked()
  await expect(page.getByLabel('Fuegos por evento')).toBeDisabled()
})

test('the plan can be saved and emptied, and a ticket opens its chat', async ({
  page,
  backend,
}) => {
  await open(page)
  const plan = () => backend.storeOf(STORE_ID).settings?.marketing_plan
  // A line break is kept as typed, while a plan of only spaces is stored as null and brings back
  // the hint that there is none.
  for (const [typed, saved] of [
    ['Pan de jamón\nen diciembre', 'Pan de jamón\nen diciembre'],
    ['  ', null],
  ]) {
    await page.getByLabel('Editor de plan').fill(typed!)
    await button(page, 'Guardar plan de marketing').click()
    await expect.poll(plan).toBe(saved)
    await expect(page.getByText('Aún no hay un plan')).toHaveCount(saved ? 0 : 1)
  }
  await page.getByRole('table', { name: 'Tickets' }).getByText('Serían doce personas').click()
  await expect(page.getByRole('dialog', { name: /^Chat con Valeria/ })).toContainText(
    '¿hacen tortas por encargo',
  )
})

test("a half-written plan outlasts a dropped page, but gives way to a colleague's newer one", async ({
  page,
  backend,
}) => {
  // Leaving with unsaved text can make the browser ask; accepting lets both reloads go on.
  page.on('dialog', (leaving) => void leaving.accept())
  await open(page)
  const editor = page.getByLabel('Editor de plan')
  await editor.fill('Pan de jam')
  await page.reload()
  await expect(editor).toHaveValue('Pan de jam')
  // The draft was begun on the older plan, so the newer one takes its place after the reload.
  Object.assign(backend.storeOf(STORE_ID).settings!, { marketing_plan: 'Hallacas' })
  await page.reload()
  await expect(editor).toHaveValue('Hallacas')
})

test("a colleague's newer plan is replaced only after it was shown", async ({ page, backend }) => {
  // Installed before the page loads, so that its timers follow the test's clock.
  await page.clock.install()
  await open(page)
  const { settings } = backend.storeOf(STORE_ID)
  await page.getByLabel('Editor de plan').fill('Pan de jamón')
  Object.assign(settings!, { marketing_plan: 'Hallacas' })
  // A refresh during typing does not count as having seen the new plan.
  await page.clock.fastForward('00:10:00')
  await expect(page.getByText('Hallacas')).toBeVisible()
  // The first press is refused and only reports the conflict. The second counts as a decision and
  // replaces the plan.
  await button(page, 'Guardar plan de marketing').click()
  await expect(page.getByText('Otra persona guardó este plan')).toBeVisible()
  expect(settings).toMatchObject({ marketing_plan: 'Hallacas' })
  await button(page, 'Guardar plan de marketing').click()
  await expect
    .poll(() => backend.storeOf(STORE_ID).settings)
    .toMatchObject({ marketing_plan: 'Pan de jamón' })
})

test("a customer's ticket opens only that customer's chat", async ({ page, request }) => {
  await open(page)
  const tickets = page.getByRole('table', { name: 'Tickets' })
  const [valeria, maria] = [/Valeria Soto/, /María Pérez/].map((name) => tickets.getByText(name))
  await valeria!.click()
  const chat = page.getByRole('dialog', { name: /^Chat con/ })
  await button(chat, 'Archivar').click()
  await button(page, 'Sí, cerrar').click()
  // Archiving must not slide the dialog on to another customer's chat; it stays empty until one is
  // chosen.
  await expect(chat).toContainText('Selecciona una conversación de la lista')
  await expect(chat.getByRole('article')).toHaveCount(0)
  await chat.getByLabel('Cliente', { exact: true }).selectOption({ label: 'María Pérez' })
  await expect(chat).toHaveAccessibleName('Chat con María Pérez')
  await button(chat, 'Cerrar').click()
  await expect(valeria!).toHaveCount(0)

  // A colleague closes María's conversation.
  await request.post(`/api/store/messaging/${STORE_ID}/conversations/espiga-maria/status`, {
    headers: { authorization: 'Bearer token-sofia' },
    data: { status: 'closed' },
  })
  await expect(maria!).toHaveCount(0)
  // María writes again.
  await request.post(`/api/store/messaging/${STORE_ID}/customer/messages`, {
    headers: { authorization: 'Bearer token-maria' },
    data: { message: '¿Y mañana?' },
  })
  await expect(tickets.getByText('¿Y mañana?')).toBeVisible()
})
