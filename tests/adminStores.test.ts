/*
 * Browser tests drive the admin pages for stores, sale plans, places, franchises and leads, and
 * then look at the same data as a customer, seller or owner would. A test signs a person in, opens
 * a page and works through its dialogs by their Spanish labels. Results are checked in what the
 * pages show, in the calls that the back end recorded, and in its `world`, which tests also read
 * and change directly. Further people get browsers of their own through `another`. Failures are
 * ordered with `failNext` before the press that should meet them, and clocks are installed before
 * a page opens.
 */
import type { Page } from '@playwright/test'
import { STORES } from '../backend/server/people.ts'
import { manyStores } from '../scripts/bigStore.ts'
import { another, button, expect, passTimeUntil, signInAs, test } from './app.ts'

/**
 * The common start of this store's calls: it names the call that is to fail, and is cut from the
 * recorded paths so that they compare as short ones like `PATCH /settings`.
 */
const ESPIGA = `/api/store/${STORES.espiga.id}`

/**
 * Needs the stores page to be open already, and the name as it is shown now: after a rename the
 * new one must be passed. The result is a locator, which looks the dialog up again at each use.
 */
async function openSettings(page: Page, name: string) {
  await button(page, `Configurar ${name}`).click()
  return page.getByRole('dialog', { name: 'Configuración de tienda' })
}

test.describe('stores', () => {
  // The three refusals come in the order name and slug, currencies, slug already taken. Just the
  // last of them needs the back end's answer.
  test('a new store has a slug of its own, and opens for customers', async ({ page, backend }) => {
    await signInAs(page, 'admin')
    await page.goto('/admin/stores')
    await button(page, 'Crear tienda').click()
    const dialog = page.getByRole('dialog', { name: 'Crear tienda' })
    const create = button(dialog, 'Crear tienda')
    const [name, slug] = [dialog.getByLabel('Nombre'), dialog.getByLabel('Slug')]
    // The name is filled in here, yet the form is refused: no character of it can be part of a
    // slug, so there is none.
    await name.fill('¡¡!!')
    await create.click()
    await expect(page.getByText('Nombre y slug son obligatorios')).toBeVisible()
    await name.fill('Papelería Central')
    // An accented letter is not turned into its plain one: "í" and the space each become a hyphen,
    // which gives "papeler-a-central".
    await expect(slug).toHaveValue('papeler-a-central')
    // A typed slug is put into form too: lower case, a hyphen for the space, none at the end. Once
    // typed by hand it is no longer derived, so the change of name on the next line must leave it
    // as "la-espiga".
    await slug.fill('La Espiga-')
    await name.fill('Papelería del Centro')
    await expect(slug).toHaveValue('la-espiga')

    const currencies = dialog.getByRole('group', { name: 'Monedas permitidas' })
    // A click switches a currency over. After one click on all four none is left, which means that
    // they start out selected.
    for (const code of ['Coins', 'Fires', 'USD', 'VES']) await currencies.getByText(code).click()
    await create.click()
    await expect(page.getByText('Selecciona al menos una moneda permitida')).toBeVisible()
    // Clicked in the order VES, Fires, but expected in the body as fires, ves: the order of the
    // clicks does not count here.
    for (const code of ['VES', 'Fires']) await currencies.getByText(code).click()
    // "Galerías" is clicked three times, so it goes on, off and on again, and ends up last. With
    // places the order of choosing does count: the body must list Marina, Feria, Samán.
    for (const place of ['Paseo', 'Galerías', 'Feria', 'Galerías', 'Galerías']) {
      await dialog.getByText(place).click()
    }
    // An emptied commission is sent as the number 0, not as an empty text or null.
    await dialog.getByLabel('Comisión plataforma (%)').fill('')
    // Both refusals so far came from the page itself. Without this check, a form that sends
    // incomplete data and shows the server's error could pass too.
    expect(backend.calls('POST /api/store/create')).toHaveLength(0)
    await create.click()
    await expect(page.getByText('Ya hay una tienda en @la-espiga')).toBeVisible()
    await slug.fill('del-centro')
    await create.click()
    await expect(page.getByText('Tienda creada correctamente')).toBeVisible()
    await expect(dialog).toBeHidden()
    // The attempt with the taken slug was recorded as well, so the last call is the one to
    // compare. `toEqual` also fails on a field too many.
    expect(backend.calls('POST /api/store/create').at(-1)!.body).toEqual({
      name: 'Papelería del Centro',
      slug: 'del-centro',
      description: '',
      currency_config: 'coins',
      store_type: 'papeleria',
      commission_percentage: 0,
      level: 3,
      allowed_currencies: ['fires', 'ves'],
      place_ids: ['place-marina', 'place-feria', 'place-saman'],
      location: {},
    })
    // The list has to show the new store without a reload.
    await expect(button(page, 'Configurar Papelería del Centro')).toBeVisible()
    await page.goto('/store/del-centro')
    await expect(page.getByRole('heading', { name: 'Papelería del Centro' })).toBeVisible()
    // The platform's support looks into the store's books through this link.
    await page.goto('/admin/stores')
    await page.getByRole('link', { name: '@del-centro' }).click()
    await expect(page).toHaveURL('/store/del-centro/dashboard')
    await expect(page.getByRole('heading', { name: 'Resumen' })).toBeVisible()
  })

  test("the browser's own search finds every store", async ({ page, backend }) => {
    const { stores } = backend.world
    // The stores must be in the world before the page opens, since the page reads its list from
    // there.
    stores.push(...manyStores(stores, 300))
    await signInAs(page, 'admin')
    await page.goto('/admin/stores')
    const last = button(page, 'Configurar Tienda 299')
    // The row must be in the document although it is far off the screen, because the browser's
    // search finds nothing that is not rendered. The check that it is out of view gives the later
    // one its meaning: the search itself has scrolled there.
    await expect(last).toBeAttached()
    await expect(last).not.toBeInViewport()
    // `find` is outdated, but the only way to use the browser's search from here.
    await expect.poll(() => page.evaluate("find('Tienda 299')")).toBe(true)
    await expect(last).toBeInViewport()
  })

  test('one save sends settings, franchise and places in turn, and the market follows', async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    await signInAs(page, 'admin')
    await page.goto('/admin/stores')
    const dialog = await openSettings(page, STORES.espiga.name)
    await expect(dialog.getByText('Solo Mavo puede modificar estos valores.')).toBeVisible()
    // The admin sees the subscription's fields but can't change them. The test of ending a
    // subscription therefore signs in as "mavo", for whom the same field is open.
    await expect(dialog.getByLabel('Estado')).toBeDisabled()
    await dialog.getByLabel('Nombre').fill('La Espiga Dorada')
    // An emptied city is left out of the patch, as checked below, and not sent as an empty text.
    await dialog.getByLabel('Ciudad').fill('')
    // The two clicks work in opposite directions: the store is in El Samán and leaves it, and it
    // joins La Marina. That is why one DELETE and one POST are expected.
    await dialog.getByText('Galerías El Samán').click()
    await dialog.getByText('Paseo La Marina').click()
    // The button's name contains the present state, "Global", so the press turns the global
    // listing off.
    await button(dialog, 'Mostrar en Global: Global').click()

    // If a later call fails, no success is shown, and the ticks stay.
    backend.failNext({ call: `POST ${ESPIGA}/places`, status: 500 })
    const save = button(dialog, 'Guardar cambios')
    // The places come after settings and franchise, so this save fails when part of it has already
    // gone through. The dialog must stay open with its ticks, as the next press has to send the
    // rest.
    await save.click()
    await expect(page.getByText('Error al actualizar tienda')).toBeVisible()
    await expect(dialog.getByLabel(/Paseo La Marina/)).toBeChecked()
    // Forgets the calls of the failed save, so that the list below holds just those of the next
    // one.
    backend.received.length = 0
    // The second press of the double click must send nothing: otherwise the list below would have
    // more than four writes.
    await save.dblclick()
    await expect(page.getByText('Configuración de tienda actualizada')).toBeVisible()
    await expect(dialog).toBeHidden()
    // Reads are left out, as the pages may send them at any moment between the writes.
    const writes = backend.received.filter(({ method }) => method !== 'GET')
    // The order is part of the check: the new place is added before the old one is removed.
    // Settings and franchise are sent again, although they went through the first time.
    expect(writes.map(({ method, path }) => `${method} ${path.replace(ESPIGA, '')}`)).toEqual([
      'PATCH /settings',
      'PATCH /franchise',
      'POST /places',
      'DELETE /places/place-saman',
    ])
    // Fields that this person may not change must not be sent at all, not even with their old
    // values.
    expect(writes[0]!.body).not.toHaveProperty('subscription_status')
    expect(writes[0]!.body.location_patch).not.toHaveProperty('city')
    expect(writes[1]!.body).toEqual({ franchise_id: null, is_global_listing: false })
    expect(writes[2]!.body).toEqual({ place_id: 'place-marina', membership_type: 'primary' })

    // This page stays open, so that the reload further down can show the difference once the store
    // is hidden.
    const customer = await another(browser, baseURL, 'maria')
    await customer.goto('/market/lugar/la-marina')
    await expect(customer.getByText('La Espiga Dorada')).toBeVisible()

    const owner = await another(browser, baseURL, 'luis')
    // The clock has to be installed before the page opens: the leap of 31 seconds below moves just
    // the timers and dates that it controls.
    await owner.clock.install()
    await owner.goto('/store/la-espiga/dashboard')
    await expect(owner.getByRole('heading', { name: 'Resumen' })).toBeVisible()
    const again = await openSettings(page, 'La Espiga Dorada')
    // The dialog was opened anew, so this tick comes from saved data and not from what was clicked
    // earlier.
    await expect(again.getByLabel(/Paseo La Marina/)).toBeChecked()
    await button(again, /^Ocultar tienda/).click()
    await button(again, 'Guardar cambios').click()
    await expect(again).toBeHidden()
    // The store's owner reads it on coming back to the page.
    await owner.clock.runFor(31_000)
    // The page hears just this event, on a clock that has moved 31 seconds on. It is not reloaded,
    // so it has to ask for the store's state by itself.
    await owner.evaluate(() =>
      document.dispatchEvent(new Event('visibilitychange', { bubbles: true })),
    )
    await expect(owner.getByText(/^La plataforma ocultó esta tienda/)).toBeVisible()
    await customer.reload()
    // Waits for the place's page first: the next check would also hold on a page that is still
    // empty.
    await expect(customer.getByRole('heading', { name: 'Paseo La Marina' })).toBeVisible()
    await expect(customer.getByText('La Espiga Dorada')).toBeHidden()
  })

  test('the later of two changes to a store keeps what the first changed', async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    // This dialog must be opened before the other person saves, as it has to hold the old values
    // when its own save is sent.
    const owner = await another(browser, baseURL, 'mavo')
    await owner.goto('/admin/stores')
    const late = await openSettings(owner, STORES.aurora.name)
    await late.getByLabel('Ciudad').fill('Mérida')

    await signInAs(page, 'admin')
    await page.goto('/admin/stores')
    const first = await openSettings(page, STORES.aurora.name)
    await first.getByLabel('Comisión plataforma (%)').fill('12')
    await button(first, 'Guardar cambios').click()
    await expect(first).toBeHidden()

    await button(late, 'Guardar cambios').click()
    // The first save is refused, and the dialog takes over the other person's commission of 12, a
    // field that was not touched here. The typed city stays, so a second press is enough to store
    // both.
    await expect(owner.getByText(/Otra persona cambió estos datos/)).toBeVisible()
    await expect(late.getByLabel('Comisión plataforma (%)')).toHaveValue('12')
    await button(late, 'Guardar cambios').click()
    await expect(late).toBeHidden()
    expect(backend.storeOf(STORES.aurora.id)).toMatchObject({
      commission_percentage: 12,
      location: { city: 'Mérida' },
    })
  })

  test('the owner ends a subscription, and customers and sellers read it', async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    // Needed for `passTimeUntil` below, and before the page opens.
    await page.clock.install()
    await signInAs(page, 'mavo')
    await page.goto('/admin/stores')
    const dialog = await openSettings(page, STORES.espiga.name)
    await dialog.getByLabel('Estado').selectOption('Inactiva')
    // Two emptied fields with different results: the date is sent as null, the days of grace as 0.
    await dialog.getByLabel('Próxima fecha de vencimiento').fill('')
    await dialog.getByLabel('Días de gracia').fill('')
    // The answer gets lost: the store is read again before anything else is sent.
    backend.failNext({ call: 'PATCH /api/store', losesAnswer: true, thenAwayFor: Infinity })
    await button(dialog, 'Guardar cambios').click()
    // While the outcome is open, the dialog says so and its button stays disabled, so the same
    // change can't be sent by a second press.
    await expect(dialog.getByText('Aún no sabemos si se realizó')).toBeVisible()
    await expect(button(dialog, /Guardando/)).toBeDisabled()
    // The failure was ordered without an end, so the network stays away until this call. Letting
    // time pass before it would bring no answer.
    backend.restoreNetwork()
    await passTimeUntil(page, page.getByText('Configuración de tienda actualizada'))
    // Takes the first call, the one whose answer was lost. The 7 days of notice were not touched
    // and are sent along as they were.
    const [call] = backend.calls('PATCH /api/store')
    expect(call!.body).toMatchObject({
      subscription_status: 'inactive',
      subscription_next_due_date: null,
      subscription_grace_period_days: 0,
      subscription_notify_days_before: 7,
    })
    const seller = await another(browser, baseURL, 'luis')
    await seller.goto('/store/la-espiga/dashboard?tab=orders')
    await expect(seller.getByText('Esta tienda está inactiva. No recibe órdenes.')).toBeVisible()
    const customer = await another(browser, baseURL, 'maria')
    await customer.goto('/store/la-espiga')
    // Accepts several wordings, but just one element may match, since Playwright fails this check
    // when there are more.
    await expect(
      customer.getByText(/no está recibiendo pedidos|inactiva|suspendida/i),
    ).toBeVisible()
    await customer.goto('/market')
    // Another store's name shows that the list has loaded. Without it, the count of 0 on the next
    // line would also hold on an empty page.
    await expect(customer.getByText(STORES.brisa.name).first()).toBeVisible()
    await expect(customer.getByText(STORES.espiga.name)).toHaveCount(0)
  })

  test('plans on sale can be saved only once they were read', async ({ page, backend }) => {
    await signInAs(page, 'admin')
    // Three failures in a row, so that the page's own repeated attempts fail as well before it
    // shows the error. "Reintentar" then gets an answer.
    backend.failNext({ call: 'GET /api/market/store-plans', status: 500, times: 3 })
    await page.clock.install()
    await page.goto('/admin/stores')
    const card = page.getByRole('group', { name: 'Venta de tiendas en el Market' })
    const save = button(card, 'Guardar configuración de venta de tiendas')
    // The stores are usable and in view although the plans can't be read.
    await expect(button(page, `Configurar ${STORES.espiga.name}`)).toBeInViewport()
    await button(card, 'Ver los planes').click()
    await passTimeUntil(page, card.getByText('No pudimos cargar los planes de venta'))
    // Without plans that were read there is nothing to save, and blank fields must not replace the
    // real prices.
    await expect(save).toBeDisabled()
    await button(card, 'Reintentar').click()

    const starter = card.getByRole('group', { name: 'Starter' })
    await expect(starter.getByLabel('Precio USD')).toHaveValue('29')
    // An emptied price counts as 0, the spaces around the description are cut, and the click on
    // "Activada" switches the sale off. The enterprise plan was not touched and must keep its 199.
    await starter.getByLabel('Precio USD').fill('')
    await starter.getByLabel('Descripción').fill(' Para empezar ')
    await card.getByText('Activada').click()
    await save.click()
    await expect(page.getByText('Configuración de venta de tiendas actualizada')).toBeVisible()
    expect(backend.world.storePlans).toMatchObject({
      is_enabled: false,
      plans: {
        starter: { price_usd: 0, description: 'Para empezar' },
        enterprise: { price_usd: 199 },
      },
    })
    // The field takes over the saved text, so it no longer shows the spaces that were typed.
    await expect(starter.getByLabel('Descripción')).toHaveValue('Para empezar')

    // A colleague's change raises a question only in fields that were also changed here.
    await starter.getByLabel('Precio USD').fill('35')
    await starter.getByLabel('Descripción').fill('Lo básico')
    // Replaces the plans behind the page's back, as a colleague's save would. The starter's price
    // differs on both sides, 31.5 there and 35 here; the professional price and the switch were
    // changed there alone.
    const { plans } = backend.world.storePlans
    backend.world.storePlans = {
      is_enabled: true,
      plans: {
        ...plans,
        starter: { ...plans.starter, price_usd: 31.5 },
        professional: { ...plans.professional, price_usd: 90 },
      },
    }
    await save.click()
    // The first save stops at the one field in dispute and tells there what the other person
    // entered, written with a decimal comma. The count of 1 shows that the other changes raise no
    // question.
    await expect(starter.getByLabel('Precio USD')).toHaveAccessibleDescription(/puso «31,50»/)
    await expect(card.getByText(/Otra persona/)).toHaveCount(1)
    // Pressing again decides for the own entry: 35 replaces 31.5, while the colleague's 90 and the
    // switched-on sale stay.
    await save.click()
    // Asks the back end until it agrees, through a function because the plans may be a new object
    // after the save.
    await expect
      .poll(() => backend.world.storePlans)
      .toMatchObject({
        is_enabled: true,
        plans: {
          starter: { price_usd: 35, description: 'Lo básico' },
          professional: { price_usd: 90 },
        },
      })
  })
})

test.describe('market', () => {
  test("a fair's times are those of its place, in the form, the card and the market", async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    await signInAs(page, 'admin')
    await page.goto('/admin/places')
    await button(page, 'Crear lugar').click()
    const dialog = page.getByRole('dialog', { name: 'Nuevo lugar' })
    await dialog.getByLabel('Nombre del lugar').fill('Feria del Café')
    // The "é" at the end becomes no letter of the slug and leaves no hyphen behind either.
    await expect(dialog.getByLabel('Slug')).toHaveValue('feria-del-caf')
    // The times belong to fairs: they appear once that type is chosen on the next line, and can't
    // be filled before.
    await expect(dialog.getByLabel('Comienza')).toBeHidden()
    await dialog.getByLabel('Tipo').selectOption('Feria')
    await dialog.getByLabel('Comienza').fill('2031-05-02T08:00')
    await dialog.getByLabel('Finaliza').fill('2031-05-03T22:30')
    // The file is handed over from memory, so the test needs none on disk.
    await dialog.getByLabel('Subir logo').setInputFiles({
      name: 'logo.png',
      mimeType: 'image/png',
      buffer: Buffer.from(
        'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==',
        'base64',
      ),
    })
    await expect(dialog.getByText('Imagen lista para guardar')).toBeVisible()
    // The place is made once, although the answer gets lost.
    backend.failNext({ call: 'POST /api/admin/places', losesAnswer: true })
    await button(dialog, 'Guardar').click()
    await expect(page.getByText('Lugar creado')).toBeVisible()
    await expect(dialog).toBeHidden()
    const [sent] = backend.calls('POST /api/admin/places')
    // Fields left empty are sent as null. The start is sent just as typed, without a zone, so it
    // can be read as the time at the place.
    expect(sent!.body).toMatchObject({
      slug: 'feria-del-caf',
      place_type: 'fair',
      status: 'active',
      description: null,
      capacity: null,
      location: { city: null, address: null },
      event_start_date: '2031-05-02T08:00',
    })

    await page.getByLabel('Buscar por nombre o slug').fill('caf')
    // Counts direct children alone, so a list inside a card would not be taken for further places.
    const card = page.getByRole('list', { name: 'Lugares' }).locator('> li')
    await expect(card).toHaveCount(1)
    await expect(card).toContainText('FAIR')
    // The late hour makes a wrong conversion visible: in a zone two or more hours behind UTC,
    // 22:30 on 3 May is already 4 May in UTC.
    await expect(card).toContainText('Finaliza: 03/05/2031')
    const customer = await another(browser, baseURL, 'maria')
    await customer.goto('/market/lugar/feria-del-caf')
    await expect(customer.getByText('Inicio: 02/05/2031, 08:00')).toBeVisible()

    await button(page, 'Configurar Feria del Café').click()
    const editor = page.getByRole('dialog', { name: 'Editar lugar' })
    // The time has gone to the back end and come back, and must fill the field with the very text
    // that was typed.
    await expect(editor.getByLabel('Comienza')).toHaveValue('2031-05-02T08:00')
    await editor.getByLabel('Estado').selectOption('Archivado')
    await button(editor, 'Guardar').click()
    await expect(page.getByText('Lugar actualizado')).toBeVisible()
    await customer.reload()
    await expect(customer.getByText('Inicio: 02/05/2031, 08:00')).toBeHidden()
  })

  test('a franchise keeps its slug as typed, and a refused one stays in its form', async ({
    page,
    backend,
  }) => {
    await signInAs(page, 'admin')
    // The market is opened first, so that its list is read without the new franchise. From here on
    // the test moves by links alone, as a `goto` would load the application anew and hide a list
    // that was not refreshed.
    await page.goto('/market')
    await expect(button(page, /Arepera Doña Petra/)).toBeVisible()
    await page.getByRole('link', { name: 'Admin', exact: true }).click()
    await page.getByRole('link', { name: 'Franquicias', exact: true }).click()
    const card = page.getByRole('list', { name: 'Franquicias' }).locator('> li')
    await expect(card).toContainText('Sucursales: 3')
    await button(page, 'Crear franquicia').click()
    const dialog = page.getByRole('dialog', { name: 'Nueva franquicia' })
    await dialog.getByLabel('Nombre de la franquicia').fill('Café Ávila')
    // Unlike in the forms for stores and places, no slug is derived from the name here.
    await expect(dialog.getByLabel('Slug')).toHaveValue('')
    await dialog.getByLabel('Slug').fill(' dona-petra ')
    await page.keyboard.press('Enter')
    await expect(page.getByText('El slug "dona-petra" ya está en uso')).toBeVisible()
    // After the refusal the dialog is still open, with the cursor in the field that has to change.
    await expect(dialog.getByLabel('Slug')).toBeFocused()
    await dialog.getByLabel('Slug').fill(' Cafe Avila ')
    await button(dialog, 'Guardar').click()
    await expect(page.getByText('Franquicia creada')).toBeVisible()
    // Just the spaces at the ends are cut; the capitals and the space in the middle stay as typed.
    expect(backend.calls('POST /api/admin/franchises').at(-1)!.body).toEqual({
      slug: 'Cafe Avila',
      name: 'Café Ávila',
      description: null,
      logo_url: null,
      cover_url: null,
      website_url: null,
      contact_email: null,
      contact_phone: null,
      status: 'active',
    })
    // The stores' dialogs offer the new franchise at once.
    await page.getByRole('link', { name: 'Tiendas', exact: true }).click()
    const settings = await openSettings(page, STORES.espiga.name)
    // Choosing the option proves that it is there. The dialog is then cancelled, so the store
    // itself keeps its franchise.
    await settings.getByLabel('Franquicia').selectOption('Café Ávila')
    await button(settings, 'Cancelar').click()
    // The market shows it too, although its list was read a moment ago.
    await page.getByRole('link', { name: 'Mercado', exact: true }).click()
    await expect(button(page, /Café Ávila/)).toBeVisible()
  })

  test('a save whose answer comes late leaves the next dialog open, with its typed text', async ({
    page,
  }) => {
    // Does nothing until the request comes; then it is replaced by the function that lets that
    // request go on.
    let answer = () => {}
    // The last `*` stands for one part of the path, so saving a single place is held back, while
    // reading the list at `/api/admin/places` is not.
    await page.route('**/api/admin/places/*', (route) => {
      answer = () => void route.continue()
    })
    await signInAs(page, 'admin')
    await page.goto('/admin/places')
    // Both places are edited in a dialog of the same name, so this one locator finds whichever is
    // open.
    const editor = page.getByRole('dialog', { name: 'Editar lugar' })
    await button(page, 'Configurar Galerías El Samán').click()
    await button(editor, 'Guardar').click()
    await button(editor, 'Cancelar').click()
    await button(page, 'Configurar Paseo La Marina').click()
    await editor.getByLabel('Descripción').fill('Frente al mar')
    answer()
    // The message proves that the late answer has been handled. Before that, an open dialog with
    // its text would prove nothing.
    await expect(page.getByText('Lugar actualizado')).toBeVisible()
    await expect(editor.getByLabel('Descripción')).toHaveValue('Frente al mar')
    // The press works, so the dialog is not about to close.
    await button(editor, 'Guardar').click()
  })

  test('a request for a store, sent from the market, is in the list of leads', async ({
    page,
    backend,
  }) => {
    // Keeps the first lead alone, since `lead` below has to match exactly one list item.
    backend.world.storeLeads.splice(1)
    await signInAs(page, 'admin')
    await page.goto('/admin/store-leads')
    const lead = page.getByRole('list', { name: 'Solicitudes' }).getByRole('listitem')
    await expect(lead).toContainText('quesera.losandes@example.com')
    await expect(lead).toContainText('Usuario: @valeria')
    await expect(lead).toContainText('Origen: otro · En la Feria del Productor')
    // Changes the stored lead directly; the page learns of it through the reload.
    Object.assign(backend.world.storeLeads[0]!, {
      user_username: null,
      heard_from: 'amigo',
      interested_services: '',
    })
    await page.reload()
    // Waits for the new text before checking what is absent. Empty details must take their labels
    // with them, so neither "Usuario" nor "Servicios" may stand there without a value.
    await expect(lead).toContainText('Origen: amigo')
    await expect(lead).not.toContainText(/Usuario|Productor|Servicios/)
  })
})
