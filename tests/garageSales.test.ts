/*
 * Follows second-hand posts from both sides: a seller writes, edits and deletes them, and a buyer
 * finds, shares and orders them. Pages are operated as a person would, and the outcome is checked
 * in `backend.calls` for what was sent, in `backend.world` for what was stored, or on the other
 * person's page. Several tests make requests fail or lose their answers. Where the page waits
 * between attempts, the test installs a false clock before the first load and `passTimeUntil`
 * moves it on.
 */
import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { garageStoreId } from '../backend/market/garageSeed.ts'
import { PEOPLE, type PersonName } from '../backend/server/people.ts'
import { storedSession } from '../scripts/storedSession.ts'
import { another, expect, passTimeUntil, signInAs, test } from './app.ts'

/**
 * Method and path in one string is the form that both `failNext` and `calls` take.
 */
const CREATE = 'POST /api/user-garage-sales/products'
const DASHBOARD = 'GET /api/user-garage-sales/dashboard'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
const tab = (page: Page, name: string) => page.getByRole('tab', { name })
/**
 * Naming the list keeps the items of other lists, such as the notices, out of the count.
 */
const listings = (page: Page) =>
  page.getByRole('list', { name: 'Publicaciones' }).getByRole('listitem')

/** A picture like one from a phone's camera: grainy, and above 5 MB. */
async function cameraPhoto(page: Page, name: string) {
  const base64 = await page.evaluate(() => {
    const grain = new ImageData(2400, 1800)
    // One 32-bit number covers the four channels of a pixel, so a single assignment colours it.
    new Uint32Array(grain.data.buffer).forEach((_, at, pixels) => {
      // The top byte `ff` is the opacity on common processors, which store the lowest byte first.
      // Random bits below it make neighbours differ, which leaves JPEG little to compress.
      pixels[at] = 0xff808080 | (Math.random() * 0x3f3f3f)
    })
    const canvas = Object.assign(document.createElement('canvas'), { width: 2400, height: 1800 })
    canvas.getContext('2d')!.putImageData(grain, 0, 0)
    // Bytes can't be returned from the browser as they are, so they travel as text. The part
    // before the comma only describes the format.
    return canvas.toDataURL('image/jpeg', 1).split(',')[1]!
  })
  return { name, mimeType: 'image/jpeg', buffer: Buffer.from(base64, 'base64') }
}

/**
 * Leaves the form open and unsent, so that each test can decide what happens on publishing. The
 * spaces around the title are deliberate: they stay in the field but must not be sent.
 */
async function writePost(page: Page) {
  await signInAs(page, 'maria')
  await page.goto('/garage-sales')
  await tab(page, 'Productos').click()
  await button(page, 'Crear mi primera publicación').click()
  await page.getByLabel('Título de la publicación').fill(' Silla de mimbre ')
  // Typed key by key, so that the field has to cope with the comma while the number is still
  // incomplete.
  await page.getByLabel('Precio (USD)').pressSequentially('12,50')
}

test('a first post with three photos is in the community at once', async ({ page, backend }) => {
  test.slow()
  await writePost(page)
  const taken = await cameraPhoto(page, 'silla.jpg')
  // Makes sure that the generated picture really exceeds 5 MB, which is 5,242,880 bytes. Otherwise
  // the upload below would prove less than it seems to.
  expect(taken.buffer.length).toBeGreaterThan(5 * 2 ** 20)
  const picker = page.getByLabel('Subir Foto')
  await picker.setInputFiles([{ ...taken, mimeType: 'text/plain', buffer: Buffer.from('x') }])
  await expect(page.getByText('Tipo de archivo no válido')).toBeVisible()
  const ofAnIphone = { name: 'IMG_1.HEIC', mimeType: 'image/heic' }
  // The name and type are those of an iPhone's picture, but the content is WebP, which the browser
  // can decode. The form must not refuse such a file for its name or type.
  await picker.setInputFiles({ ...ofAnIphone, buffer: readFileSync('backend/uploads/cafe.webp') })
  await expect(page.getByRole('img', { name: 'Foto 1' })).toBeVisible()
  await picker.setInputFiles('backend/uploads/malta.webp')
  await expect(page.getByRole('img', { name: /^Foto/ })).toHaveCount(2)
  // Two photos are there and three are allowed, so the first file takes the last place. The second
  // is no picture at all, and has to be left out.
  await picker.setInputFiles([taken, { ...taken, name: 'sin-sitio.jpg', buffer: Buffer.from('x') }])
  await expect(page.getByRole('img', { name: /^Foto/ })).toHaveCount(3, { timeout: 20_000 })
  await page.getByLabel('Localidad').selectOption('Los Teques')
  // The second press of the double click must not send a second post, which the empty `more`
  // confirms below.
  await button(page, 'Publicar').dblclick()
  await expect(page.getByText('📍 Los Teques')).toBeVisible()

  const [sent, ...more] = backend.calls(CREATE).map(({ body }) => body)
  expect(more).toEqual([])
  // The title arrives without its spaces, and the stock is 1 although the test never entered one.
  expect(sent).toMatchObject({ name: 'Silla de mimbre', stock: 1, location_id: 4 })
  expect(sent.price_usdt).toMatch(/^12\.50?$/)
  // The first photo doubles as the one shown in lists.
  expect(sent.image_url).toBe(sent.image_urls[0])

  await page.goto('/community-lobby')
  const newest = listings(page).first()
  await expect(newest).toContainText(/Silla de mimbre.*Sin descripción.*US\$ 12,50/)
  // `naturalWidth` is 0 until a picture is loaded and decoded, so this also shows that the stored
  // file can be displayed.
  await expect(newest.locator('img')).toHaveJSProperty('naturalWidth', 1600)
})

test('a refused post keeps everything, and a lost answer never posts twice', async ({
  page,
  backend,
}) => {
  // Has to precede the first page, whose timers then obey this clock.
  await page.clock.install()
  await writePost(page)
  backend.failNext({ call: CREATE, status: 400, body: { error: 'Palabra no permitida' } })
  await button(page, 'Publicar').click()
  await expect(page.getByText('Palabra no permitida')).toBeVisible()
  // After a refusal the field still has the text as typed, including the spaces.
  await expect(page.getByLabel('Título de la publicación')).toHaveValue(' Silla de mimbre ')

  // The back end saves the post, the answer is lost, and the network stays away until
  // `restoreNetwork`.
  backend.failNext({ call: CREATE, losesAnswer: true, thenAwayFor: Infinity })
  await button(page, 'Publicar').click()
  await expect(page.getByText('Aún no sabemos si se realizó')).toBeVisible()
  // As long as the outcome is unknown, the form is locked. A changed price or another press could
  // otherwise lead to a second post.
  await expect(button(page, 'Publicar')).toBeDisabled()
  await expect(page.getByLabel('Precio (USD)')).toBeDisabled()
  backend.restoreNetwork()
  await passTimeUntil(page, page.getByText('Publicación creada con éxito'))
  await expect(page.getByRole('heading', { name: 'Silla de mimbre' })).toHaveCount(1)
  await expect(page.getByRole('dialog')).toBeHidden()
  // One is the refused post, the other the one whose answer was lost. A third would mean that the
  // page had sent it again.
  expect(backend.calls(CREATE)).toHaveLength(2)
})

test('a seller edits and deletes posts, and typed text outlasts a refresh', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'valeria')
  await page.goto('/garage-sales')
  await expect(page.getByText('Necesitas 50 vistas')).toBeVisible()
  await tab(page, 'Mis Datos').click()
  // Typed but not saved. Publishing and deleting on the other tab refreshes the data, and this
  // text has to be there afterwards.
  await page.getByLabel('Nombre de contacto').fill('Cosas de Vale')

  await tab(page, 'Productos').click()
  await button(page, 'Editar Bicicleta rin 26').click()
  // A service has no stock: the field disappears, and 0 is sent instead of the old number.
  await page.getByLabel('Tipo').selectOption('Servicio')
  await expect(page.getByLabel('Stock Disponible')).toBeHidden()
  await button(page, 'Quitar foto 1').click()
  await button(page, 'Publicar').click()
  await expect(page.getByText('Sin imagen')).toBeVisible()
  expect(
    backend.calls('PUT /api/user-garage-sales/products/garaje-bicicleta')[0]?.body,
  ).toMatchObject({ stock: 0, location_id: 1, image_url: '', image_urls: [] })

  await button(page, 'Editar Lámpara de mesa').click()
  const { stores } = backend.world
  const ownStore = stores.find(({ id }) => id === garageStoreId(PEOPLE.valeria.id))!
  // This is the stored product itself, so the change below reaches the back end while the open
  // form still shows the old values.
  const lamp = ownStore.products.find(({ id }) => id === 'garaje-lampara')!
  // Meanwhile the lamp is sold, and its price changes on another device.
  Object.assign(lamp, { stock: 0, price_usdt: 21 })
  await page.getByLabel('Descripción detallada').fill('Con bombillo nuevo.')
  await button(page, 'Publicar').click()
  await expect(page.getByText('Stock disponible: 0')).toBeVisible()
  // Only the description was edited. Had the form also sent the price and stock it had loaded, the
  // sale and the new price would be undone.
  expect(lamp).toMatchObject({ description: 'Con bombillo nuevo.', stock: 0, price_usdt: 21 })
  // Registered before the click, because Playwright dismisses a question that nobody handles, and
  // the lamp would stay.
  page.once('dialog', (question) => void question.accept())
  await button(page, 'Eliminar Lámpara de mesa').click()
  await expect(button(page, 'Editar Lámpara de mesa')).toBeHidden()

  await tab(page, 'Mis Datos').click()
  await expect(page.getByLabel('Nombre de contacto')).toHaveValue('Cosas de Vale')
  await page.getByRole('combobox', { name: 'Ubicación' }).fill('Altam')
  await page.getByRole('option', { name: 'Altamira' }).click()
  await button(page, 'Guardar Cambios').click()
  await expect(page.getByText('Datos actualizados con éxito')).toBeVisible()
  expect(backend.calls('PUT /api/user-garage-sales/store-info')[0]?.body).toMatchObject({
    contact_name: 'Cosas de Vale',
    contact_email: 'valeria@example.com',
    location: { name: 'Altamira' },
  })

  // A place outside the suggestions is accepted, too.
  await page.getByRole('combobox', { name: 'Ubicación' }).fill('Altamira, al lado del metro')
  await button(page, 'Guardar Cambios').click()
  // The message of the first save may still be on the page, so the test watches the stored
  // location instead.
  await expect.poll(() => ownStore.location?.label).toBe('Altamira, al lado del metro')
})

test('a buyer finds a product, its seller and its link', async ({ page, backend, context }) => {
  // Reading the copied link back needs a permission that a page doesn't have by default.
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await signInAs(page, 'maria')
  await page.goto('/community-lobby')
  await expect(listings(page)).toHaveCount(6)
  await tab(page, 'Productos').click()
  await expect(listings(page)).toHaveCount(4)
  // The tab asks the back end for products instead of hiding posts that are already loaded.
  expect(backend.calls('GET /api/communities/lobby').map(({ query }) => query.type)).toEqual([
    '',
    'product',
  ])
  await page.getByPlaceholder('Buscar en otra comunidad...').fill('Caracas')
  await page.getByRole('option', { name: 'Caracas' }).first().click()
  // Caracas is a valid suggestion without a matching post, so the page has to explain the empty
  // list and offer a way out.
  await expect(page.getByText('Ninguna publicación nombra «Caracas».')).toBeVisible()
  await expect(page.getByText('Prueba con una localidad, como Chacao.')).toBeVisible()
  await button(page, 'Ver todas').click()
  await expect(listings(page)).toHaveCount(4)
  await page.getByPlaceholder('Buscar en otra comunidad...').fill('Urbina')
  await page.getByRole('option', { name: 'La Urbina' }).click()
  await expect(listings(page)).toHaveCount(2)
  await button(page, 'La Urbina').click()

  const { viewers } = backend.world.postNotes.get('garaje-bicicleta')!
  // The set itself goes on changing, so its size is kept as a number.
  const viewsBefore = viewers.size
  await button(page, 'Bicicleta rin 26').click()
  await expect(page.getByRole('link', { name: 'Contactar por WhatsApp' })).toHaveAttribute(
    'href',
    /wa\.me\/58414/,
  )
  await page.keyboard.press('Escape')
  await button(page, 'Bicicleta rin 26').click()
  await button(page, 'Agregar al carrito').click()
  await expect(page.getByLabel('Avisos').getByRole('listitem')).toHaveText(['Agregado al carrito'])
  // The product was opened twice and both visits were reported, but the same person counts as one
  // viewer.
  await expect.poll(() => backend.calls('POST /api/communities/product').length).toBe(2)
  expect(viewers.size).toBe(viewsBefore + 1)

  await button(page, 'Compartir link de este producto').click()
  await expect(page.getByText('Link copiado')).toBeVisible()
  const link = await page.evaluate(() => navigator.clipboard.readText())
  expect(link).toContain(
    `/store/store-${garageStoreId(PEOPLE.valeria.id)}?product=garaje-bicicleta`,
  )
  await page.goto(link)
  await expect(page.getByRole('dialog', { name: 'Bicicleta rin 26' })).toBeVisible()

  // The chat offers WhatsApp and no text field, as the seller does not read messages there.
  await page.keyboard.press('Escape')
  await button(page, 'Chat').click()
  const chat = page.getByRole('dialog', { name: 'Chat' })
  await expect(chat.getByRole('link', { name: 'Contactar por WhatsApp' })).toHaveAttribute(
    'href',
    /wa\.me\/58414/,
  )
  await expect(chat.getByRole('textbox')).toHaveCount(0)
})

test("an order removes a used product from the lists and counts as the seller's income", async ({
  page,
  request,
  browser,
  baseURL,
}) => {
  // The seller's page is open before the order and isn't reloaded, so the US$ 85,00 below must
  // arrive by itself.
  const seller = await another(browser, baseURL, 'valeria')
  await seller.goto('/garage-sales')
  await expect(seller.getByText('Ingresos del Mes')).toBeVisible()
  await signInAs(page, 'maria')
  await page.goto('/community-lobby')
  await button(page, 'Bicicleta rin 26').click()
  await button(page, 'Agregar al carrito').click()
  // Closes the product's dialog, which lies over the page with the bag's button.
  await page.keyboard.press('Escape')
  await button(page, 'Mi Bolso').click()
  await button(page, 'PAGAR TODO GLOBAL').click()
  await expect(page.getByText('¡Gracias!')).toBeVisible()
  await expect(seller.getByText('US$ 85,00')).toBeVisible()
  await page.goto('/store/garage-sale-valeria/invoice/1')
  await expect(page.getByText('Acuerden la entrega')).toBeVisible()
  await expect(page.getByRole('link', { name: 'Contactar por WhatsApp' })).toBeVisible()
  await page.goto('/community-lobby')
  // Six posts were there before. The bicycle's stock is used up, so five remain.
  await expect(listings(page)).toHaveCount(5)

  // The `request` fixture doesn't share the page's sign-in, so each call carries the token of the
  // person it speaks for.
  const as = (name: PersonName) => ({
    headers: { authorization: `Bearer ${storedSession(name).token}` },
  })
  const panel = await request.get('/api/user-garage-sales/dashboard', as('valeria'))
  expect(await panel.json()).toMatchObject({ stats: { clicks: 1, revenue: 85 } })
  const inbox = await (await request.get('/api/messages', as('valeria'))).json()
  // The newest message comes first. It tells the seller what was ordered, the total, the way of
  // paying and how to reach the buyer.
  expect(inbox.messages[0].content).toMatch(
    /1 × Bicicleta rin 26\nTotal: \$85,00\nForma de pago: Efectivo .*\n.*\nCompra: María .* · \+58414/,
  )
  // Miguel's own pages aren't involved here: the back end itself has to refuse to delete another
  // person's post.
  const foreign = await request.delete(
    '/api/user-garage-sales/products/garaje-lampara',
    as('miguel'),
  )
  expect(foreign.status()).toBe(403)
})

test('a seller without a phone is asked by e-mail, and can take off what was sold elsewhere', async ({
  page,
  backend,
  browser,
  baseURL,
}) => {
  // Done before anybody opens a page, so that product, invoice, shared link and chat all have only
  // the e-mail address to offer.
  backend.world.users.find(({ id }) => id === PEOPLE.valeria.id)!.phone = ''
  await signInAs(page, 'maria')
  const byMail = page.getByRole('link', { name: 'Escribir por correo' })
  const address = 'mailto:valeria@example.com'
  await page.goto('/community-lobby')
  await button(page, 'Bicicleta rin 26').click()
  await expect(byMail).toHaveAttribute('href', address)
  await button(page, 'Agregar al carrito').click()
  await page.keyboard.press('Escape')
  await button(page, 'Mi Bolso').click()
  await button(page, 'PAGAR TODO GLOBAL').click()
  await expect(page.getByText('¡Gracias!')).toBeVisible()
  await page.goto('/store/garage-sale-valeria/invoice/1')
  await expect(byMail).toHaveAttribute('href', address)
  // The same holds behind a shared link.
  await page.goto('/store/garage-sale-valeria?product=garaje-lampara')
  await expect(byMail).toHaveAttribute('href', address)
  await button(page, 'Cerrar').click()
  await button(page, 'Chat').click()
  await expect(byMail).toHaveAttribute('href', address)

  const seller = await another(browser, baseURL, 'valeria')
  await seller.goto('/garage-sales')
  await expect(seller.getByText('solo pueden escribirte por correo')).toBeVisible()
  await tab(seller, 'Productos').click()
  await button(seller, 'Editar Lámpara de mesa').click()
  // A stock of 0 takes the post off the community's list without deleting it.
  await seller.getByLabel('Stock Disponible').fill('0')
  await button(seller, 'Publicar').click()
  await expect(seller.getByText('Publicación actualizada')).toBeVisible()
  await page.goto('/community-lobby')
  // Another post has to be visible first. Otherwise the missing lamp could just mean that the list
  // hasn't loaded yet.
  await expect(button(page, 'Clases de cuatro')).toBeVisible()
  await expect(button(page, 'Lámpara de mesa')).toBeHidden()
})

// A row names the page, the read that fails and a text that appears only once the read succeeds.
for (const [path, call, answer] of [
  ['/community-lobby', 'GET /api/communities/lobby', 'Bicicleta rin 26'],
  ['/garage-sales', DASHBOARD, 'Vistas Únicas'],
] as const) {
  test(`${path} tells a failed read from an empty one`, async ({ page, backend }) => {
    await page.clock.install()
    // Three failures use up the page's own attempts, so that it gives up and shows the button. The
    // press on it then gets a real answer.
    backend.failNext({ call, status: 500, times: 3 })
    await signInAs(page, 'maria')
    await page.goto(path)
    await passTimeUntil(page, button(page, 'Reintentar'))
    // The invitation to post first belongs to an empty list, and would be untrue after a failed
    // read.
    await expect(page.getByText('¡Sé el primero')).toBeHidden()
    await button(page, 'Reintentar').click()
    await expect(page.getByText(answer)).toBeVisible()
  })
}
