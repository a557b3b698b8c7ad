/*
 * Checks a store's settings and its appointment calendar: a save keeps what others have stored, a
 * refusal or a lost answer costs no typed text, and the page warns when the agent's texts or the
 * bookings no longer fit. Tests in the settings group start signed in on the settings tab, and
 * reload after changing stored data that the page should know from the start. The two calendar
 * tests sign in to another store themselves. Edits made straight to the backend during a test
 * stand for somebody else at work.
 */
import type { Page } from '@playwright/test'
import { PASSWORD, STORES } from '../backend/server/people.ts'
import { expect, passTimeUntil, putAway, signInAs, test } from './app.ts'
import { holdSlot } from './shopping.ts'

const STORE = `/api/store/${STORES.espiga.id}`
const AGENT = `/api/bexo/store/${STORES.espiga.id}/bexo`
const SAVE = 'Guardar configuración de tienda'
/**
 * A name given as a string matches any part of a label, whatever its case, so several buttons may
 * fit. The last one in the page is taken, where a plain lookup would fail on more than one match.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name }).last()

test.describe('the settings', () => {
  test.beforeEach(async ({ page }) => {
    await signInAs(page, 'luis')
    await page.goto('/store/la-espiga/dashboard?tab=settings')
  })

  test('save the changes and keep the rest, even after a refusal', async ({ page, backend }) => {
    const store = backend.storeOf(STORES.espiga.id)
    // With no product accepting fires, choosing them alone has to bring up the warnings further
    // down. The reload is needed as the page has already read the products.
    for (const product of store.products) product.accepts_fires = false
    await page.reload()
    const currencies = page.getByRole('group', { name: 'Monedas visibles' })
    // All three start out marked, so these clicks clear them all, and the save must stop before
    // any request.
    for (const name of ['USD / USDT', 'Bolívares (Bs)', 'Fuegos']) {
      await currencies.getByText(name).click()
    }
    await button(page, SAVE).click()
    await expect(page.getByText('Deja al menos una moneda')).toBeInViewport()
    expect(backend.calls('PATCH')).toEqual([])

    await currencies.getByText('Fuegos').click()
    // Shown while fires are the sole currency; marking dollars as well hides it again.
    const noDelivery = page.getByText('Un delivery no se paga en Fuegos: marca otra moneda.')
    await expect(noDelivery).toBeVisible()
    await expect(page.getByText('Ningún producto acepta Fuegos')).toBeVisible()
    await currencies.getByText('USD / USDT').click()
    await expect(noDelivery).toBeHidden()
    await expect(page.getByText(/^Tus clientes no ven: Bs en efectivo, [^$]+Marca/)).toBeVisible()
    const noLink = page.getByText('Pega también el link de Google Maps')
    await expect(noLink).toBeVisible()
    await page.getByLabel('Subir logo').setInputFiles('public/logo192.png')
    // The coordinates come from the part after the @ sign and are shown with six decimals, so
    // 10.4806 appears as 10.480600.
    await page.getByLabel('Link de Google Maps').fill('https://m.example/@10.4806,-66.9036,17z')
    await expect(page.getByText('10.480600, -66.903600')).toBeVisible()
    await expect(noLink).toBeHidden()
    await button(page, 'Configurar métodos de pago…').click()
    // The details are filled in for a method that is switched off; the save must keep them without
    // switching it on.
    await page.getByRole('group', { name: 'USD Tron' }).getByLabel('Datos').fill('T9x')
    await button(page, 'Listo').click()

    backend.failNext({ call: `PATCH ${STORE}/settings`, status: 500 })
    await button(page, SAVE).click()
    await expect(page.getByText('Error al actualizar configuración de tienda')).toHaveCount(1)
    await button(page, SAVE).click()
    await expect(page.getByText('Configuración actualizada')).toBeVisible()
    // Only the listed fields are compared. City, cover and the transfer details were not edited
    // here, so they must come through the save unchanged.
    expect(store).toMatchObject({
      logo_url: expect.stringMatching(/^\/uploads\/pictures\//),
      cover_url: '/uploads/espigacover.webp',
      location: { city: 'Caracas', lat: 10.4806, longitude: -66.9036 },
      settings: {
        catalog_display_currencies: ['fires', 'usdt'],
        payment_methods: {
          usdt_tron: { enabled: false, instructions: 'T9x' },
          bs_transfer: { instructions: expect.stringContaining('Banesco') },
        },
      },
    })
    await expect(page.getByLabel('URL del logo')).toHaveValue(store.logo_url!)
    const inFrame = page.getByRole('banner').getByAltText(`Logo de ${store.name}`)
    await expect(inFrame).toHaveAttribute('src', new RegExp(store.logo_url!))
    await expect(page.locator('[data-unsaved]')).toHaveCount(0)
  })

  test('keep what somebody else has saved meanwhile', async ({ page, backend }) => {
    const store = backend.storeOf(STORES.espiga.id)
    await page.getByLabel('Dirección pública').fill('Calle Nueva')
    await button(page, 'Configurar métodos de pago…').click()
    await page.getByRole('group', { name: 'USD Tron' }).getByLabel('Datos').fill('T9x')
    const transfer = page.getByRole('group', { name: 'Pago móvil' })
    await transfer.getByLabel('Nombre que verá').fill('Pago móvil')
    await button(page, 'Listo').click()
    // Stored by somebody else while this form holds unsaved edits. Both sides touch the transfer
    // method: the owner its label, the colleague its instructions.
    const payment_methods = {
      ...store.settings!.payment_methods,
      bs_transfer: { instructions: 'Cuenta nueva' },
    }
    store.settings = { ...store.settings, tables_count: 21, payment_methods }
    await button(page, SAVE).click()
    await expect(page.getByText('Configuración actualizada')).toBeVisible()
    // The merge goes down to single fields of one payment method. Taking either side's whole
    // bs_transfer would lose the new label or the new instructions.
    expect(store).toMatchObject({
      location: { address: 'Calle Nueva' },
      settings: {
        tables_count: 21,
        payment_methods: {
          usdt_tron: { instructions: 'T9x' },
          bs_transfer: { label: 'Pago móvil', instructions: 'Cuenta nueva' },
        },
      },
    })

    await page.getByLabel('Información Pública').fill('Abrimos a las 7')
    // The agent's other text changes in the backend after the page has read it; saving the public
    // information must leave it alone.
    store.agent_prompt = 'Sé breve'
    await button(page, 'Guardar Información').click()
    await expect(page.getByText('guardada correctamente')).toBeVisible()
    expect(store).toMatchObject({ public_info: 'Abrimos a las 7', agent_prompt: 'Sé breve' })
  })

  test("show a colleague's changes again once the own ones are saved or undone", async ({
    page,
    backend,
  }) => {
    const store = backend.storeOf(STORES.espiga.id)
    await page.clock.install()
    await page.getByLabel('Información Pública').fill('Abrimos a las 7')
    await button(page, 'Guardar Información').click()
    await expect(page.getByText('guardada correctamente')).toBeVisible()
    // One step up and one down return to the stored number. The field must then count as
    // unchanged, or the later refresh would leave it as it is.
    await button(page, 'Más: Número de mesas').click()
    await button(page, 'Menos: Número de mesas').click()

    store.public_info = 'El 31 cerramos a mediodía'
    store.settings = { ...store.settings, tables_count: 21 }
    // A desk's screen is never hidden, so the refresh can't wait for somebody's return.
    await page.clock.fastForward('01:00:00')
    await expect(page.getByLabel('Información Pública')).toHaveValue(store.public_info)
    await expect(page.getByRole('textbox', { name: 'Número de mesas' })).toHaveValue('21')
  })

  test('outlast an expired session', async ({ page, backend }) => {
    await page.getByLabel('Dirección pública').fill('Calle Nueva')
    backend.failNext({
      call: 'GET /api/store/owner',
      status: 401,
      body: { error: 'Token expired' },
    })
    await button(page, SAVE).click()
    await page.getByLabel('Tu contraseña').fill(PASSWORD)
    await button(page, 'Acceder').click()
    // The save goes on by itself after the sign-in; nobody presses the save button again.
    await expect(page.getByText('Configuración actualizada')).toBeVisible()
    expect(backend.storeOf(STORES.espiga.id).location?.address).toBe('Calle Nueva')
  })

  test('say where the agent still gives an old address, even after a dropped page', async ({
    page,
    backend,
  }) => {
    // The agent's public text names a street that the edit below leaves behind. The reload lets
    // the page read it first.
    backend.storeOf(STORES.espiga.id).public_info = 'Estamos en la Av. Francisco de Miranda'
    await page.reload()
    const address = page.getByLabel('Dirección pública')
    await address.fill('Calle Nueva')
    // The phone drops the page while the owner looks up the new place on a map.
    await putAway(page)
    await page.reload()
    await expect(address).toHaveValue('Calle Nueva')
    await expect(page.getByText('Tu agente aún da la dirección de antes.')).toBeVisible()
  })

  test('say what is known about a PIN whose answer got lost', async ({ page, backend }) => {
    // Starting without a PIN matters: when the first answer is lost, seeing that a PIN now exists
    // is enough to report success.
    delete backend.world.storePins[STORES.espiga.id]
    await page.reload()
    await expect(page.getByText('Sin clave')).toBeVisible()
    backend.failNext({ call: `POST ${STORE}/security/pin`, losesAnswer: true, times: 2 })
    const send = async (pin: string) => {
      // Exact, since this label is also part of the one for the confirmation.
      await page.getByLabel('Nueva clave', { exact: true }).fill(pin)
      await page.getByLabel('Confirmar nueva clave').fill(pin)
      await page.keyboard.press('Enter')
    }
    await send('1357')
    await expect(page.getByText('Clave de tienda configurada')).toBeVisible()
    await page.getByLabel('Clave actual').fill('1357')
    await send('9753')
    // A PIN existed before this change too, so its existence proves nothing. The page can only say
    // that it may have changed, and keeps the typed values for another try.
    await expect(page.getByText('Puede que la clave ya haya cambiado')).toHaveCount(1)
    await expect(page.getByLabel('Confirmar nueva clave')).toHaveValue('9753')
  })

  test("switch and delete the agent's documents, and start its analysis", async ({
    page,
    backend,
  }) => {
    await page.getByLabel('Usar Horario').uncheck()
    await expect(page.getByText('Documento deshabilitado')).toBeVisible()
    await expect(page.getByLabel('Usar Horario')).not.toBeChecked()

    // The document is gone although the answer never arrived, and the page must report that rather
    // than a failure.
    backend.failNext({ call: `DELETE ${AGENT}/wiki/encargos.md`, losesAnswer: true })
    const row = page.getByRole('listitem').filter({ hasText: 'Encargos' })
    await row.getByRole('button', { name: 'Eliminar' }).click()
    await page.getByRole('dialog').getByRole('button', { name: 'Eliminar' }).click()
    await expect(page.getByText('Documento eliminado')).toBeVisible()

    // A status of 200 with success false counts as a failure. It is used up by the first press, so
    // the second gets the backend's own answer.
    backend.failNext({
      call: `POST ${AGENT}/crm/analyze-batch`,
      status: 200,
      body: { success: false },
    })
    for (const outcome of ['Error al iniciar análisis por lote', 'Análisis por lote iniciado']) {
      await button(page, 'Analizar Todos').click()
      await expect(page.getByText(outcome)).toBeVisible()
    }
  })

  test("name the agent's document that still contains a replaced account", async ({ page }) => {
    await button(page, 'Añadir archivo .md').click()
    await page.getByLabel('Nombre del Archivo').fill('metodos_pago')
    // The number is written with spaces here and with a hyphen in the payment details, so the
    // comparison has to ignore such separators.
    await page.getByLabel('Contenido Inicial').fill('Pago móvil Banesco: 0414 555 0102')
    await button(page, 'Crear Documento').click()
    await expect(page.getByRole('dialog')).toHaveCount(0)

    await button(page, 'Configurar métodos de pago…').click()
    const data = page.getByRole('dialog').getByText('0414-5550102')
    await data.fill('Mercantil 0424-5550199')
    await button(page, 'Listo').click()
    const outdated = page.getByText('Tu agente aún da los datos de antes.')
    await expect(outdated).toContainText('«Base de Conocimiento»: metodos_pago.md.')

    const row = page.getByRole('listitem').filter({ hasText: 'metodos_pago' })
    await row.getByRole('button', { name: 'Editar' }).click()
    await page.getByLabel('Contenido Markdown').fill('Pago móvil Mercantil: 0424 555 0199')
    await button(page, 'Guardar Cambios').click()
    await expect(outdated).toBeHidden()
  })

  test('change the PIN only for users who know it', async ({ page, backend }) => {
    // A wrong PIN is refused, but the two new entries stay, so below only the current one is
    // corrected and Enter sends the form.
    await page.getByLabel('Clave actual').fill('0000')
    await page.getByLabel('Nueva clave', { exact: true }).fill('1357')
    await page.getByLabel('Confirmar nueva clave').fill('1357')
    await button(page, 'Cambiar clave').click()
    await expect(page.getByText('La clave actual no es correcta')).toBeVisible()
    await page.getByLabel('Clave actual').fill('2468')
    await page.keyboard.press('Enter')
    await expect(page.getByText('Clave de tienda actualizada')).toBeVisible()
    await expect(page.getByLabel('Confirmar nueva clave')).toHaveValue('')
    expect(backend.world.storePins[STORES.espiga.id]).toBe('1357')
  })

  test('give a member the rights of their role, and lose no quick change', async ({
    page,
    backend,
  }) => {
    const sofia = backend.world.staff.find(({ id }) => id === 'staff-sofia')!
    await button(page, 'Gestionar Roles / Staff…').click()
    await page.getByRole('tab', { name: 'Staff' }).click()
    await page.getByLabel('Rol de sofia').selectOption('delivery')
    await expect(page.getByText('Rol de staff actualizado')).toBeVisible()
    await page.getByRole('tab', { name: 'Permisos' }).click()
    // The slow read lets the second click arrive before the roles have been read back after the
    // first. A late answer must not undo either right.
    backend.failNext({ call: `GET ${STORE}/roles`, delay: 300 })
    await button(page, 'store.pos.access: delivery').click()
    await button(page, 'store.cash.open: delivery').click()
    await expect
      .poll(() => sofia.permissions)
      .toEqual(['store.delivery.manage', 'store.pos.access', 'store.cash.open'])
    // The first right is taken back on another device.
    const delivery = backend.world.storeRoles[STORES.espiga.id]!.find(
      ({ role_key }) => role_key === 'delivery',
    )!
    // The page may still show the removed right as on. Its next click must therefore change a
    // single right, not send its own outdated list, or store.pos.access would return.
    delivery.permissions = ['store.delivery.manage', 'store.cash.open']
    await button(page, 'store.kitchen.access: delivery').click()
    await expect
      .poll(() => sofia.permissions)
      .toEqual(['store.delivery.manage', 'store.cash.open', 'store.kitchen.access'])
    await button(page, '*: owner').click()
    await expect(page.getByText('El dueño conserva todos los permisos')).toBeVisible()
    // The last role with this right is switched off by mistake, and the right stays listed.
    await button(page, 'store.settings.manage: admin').click()
    await expect(button(page, 'store.settings.manage: admin')).toHaveAttribute(
      'aria-pressed',
      'false',
    )
    // Leaving the tab and coming back draws the list again. A list made just from the rights in
    // use would now lack this one, with no way to switch it back on.
    await page.getByRole('tab', { name: 'Roles' }).click()
    await page.getByRole('tab', { name: 'Permisos' }).click()
    await button(page, 'store.settings.manage: admin').click()
    await expect(button(page, 'store.settings.manage: admin')).toHaveAttribute(
      'aria-pressed',
      'true',
    )
  })

  test("save the agent's texts separately, and the agent answers from them", async ({
    page,
    backend,
  }) => {
    const info = 'Aceptamos mascotas en la terraza.'
    // Stays unsaved while the agent's text is saved, which lets the last check tell the two
    // requests apart.
    await page.getByLabel('Dirección pública').fill('Calle Nueva')
    await page.getByLabel('Información Pública').fill(info)
    await button(page, 'Guardar Información').click()
    await expect(page.getByText('guardada correctamente')).toBeVisible()
    await page.getByLabel('Mensaje de prueba').fill('¿Puedo llevar mascotas?')
    await page.keyboard.press('Enter')
    await expect(page.getByRole('log', { name: 'Mensajes de prueba' })).toContainText(info)
    await button(page, SAVE).click()
    await expect(page.getByText('Configuración actualizada')).toBeVisible()
    // Two requests and no more. The first carries nothing about the address, and the location part
    // of the second holds nothing but the new address and an emptied map link.
    expect(backend.calls(`PATCH ${STORE}/settings`).map(({ body }) => body)).toEqual([
      { public_info: info, agent_prompt: null },
      expect.objectContaining({
        public_info: info,
        location_patch: { address: 'Calle Nueva', maps_url: null },
      }),
    ])
  })

  test('ask before a new document replaces one, and say if that fails', async ({
    page,
    backend,
  }) => {
    await button(page, 'Añadir archivo .md').click()
    // Becomes envios.md: spaces are cut and the extension is added before the name is compared
    // with the existing documents.
    await page.getByLabel('Nombre del Archivo').fill(' envios ')
    await page.getByLabel('Contenido Inicial').fill('# Solo retiro')

    // The form closes for a look at the products' prices, and keeps its text.
    await button(page, 'Cancelar').click()
    page.once('dialog', (question) => void question.dismiss())
    await button(page, 'Productos').click()
    await button(page, 'Añadir archivo .md').click()
    await expect(page.getByLabel('Contenido Inicial')).toHaveValue('# Solo retiro')

    await button(page, 'Crear Documento').click()
    await expect(page.getByText('Ya existe un archivo "envios.md"')).toBeVisible()
    expect(backend.calls(`POST ${AGENT}`)).toEqual([])
    backend.failNext({ call: `POST ${AGENT}/wiki/save`, status: 200, body: { success: false } })
    await button(page, 'Reemplazar').click()
    await expect(page.getByText('No se pudo crear el documento')).toBeVisible()
    // The dialog is still open after the failure, so the same button serves for the second try.
    await button(page, 'Reemplazar').click()
    await expect(page.getByRole('dialog')).toHaveCount(0)

    // This document is listed by its heading, and saving a new heading renames the row. The exact
    // match below is needed as the old heading also contains the new word.
    const row = page.getByRole('listitem').filter({ hasText: 'Solo retiro' })
    await row.getByRole('button', { name: 'Editar' }).click()
    await page.getByLabel('Contenido Markdown').fill('# Retiro')
    await button(page, 'Guardar Cambios').click()
    await expect(page.getByTitle('Retiro', { exact: true })).toBeVisible()
  })

  test("never show one conversation's messages under another", async ({ page, backend }) => {
    await button(page, 'Ver Conversaciones').click()
    await button(page, '+584125550147').click()
    await expect(page.getByText('Apártame dos')).toBeVisible()
    backend.failNext({ call: `GET ${AGENT}/crm/chat/`, status: 500 })
    await button(page, '+584245550163').click()
    await expect(page.getByText('Error al cargar la conversación')).toBeVisible()
    // The first conversation's message must go even though nothing could be loaded in its place.
    await expect(page.getByText('Apártame dos')).toBeHidden()
    await button(page, 'Aprender').click()
    await expect(page.getByText('No hay suficiente historial para analizar')).toBeVisible()
    await button(page, '🗑️ Eliminar').click()
    await page
      .getByRole('dialog', { name: 'Eliminar conversación' })
      .getByRole('button', { name: 'Eliminar' })
      .click()
    await expect(page.getByText('Selecciona una conversación para ver.')).toBeVisible()
    await expect(button(page, '+584245550163')).toBeHidden()
  })
})

test('a calendar is saved only once it was read, and decides the free times', async ({
  page,
  backend,
}) => {
  const appointments = `/api/store/${STORES.aurora.id}/appointments`
  // The read fails three times in a row, and the page's clock is moved on until the error appears,
  // instead of waiting in real time.
  backend.failNext({ call: `GET ${appointments}/calendars`, status: 500, times: 3 })
  await page.clock.install()
  await signInAs(page, 'daniela')
  await page.goto('/store/salon-aurora/dashboard?tab=appointments')
  await passTimeUntil(page, page.getByText('No pudimos leer este calendario'))
  // Saving now would write a form over a calendar that nobody has seen.
  await expect(button(page, 'Guardar calendario')).toBeDisabled()
  await button(page, 'Reintentar').click()

  await page.getByLabel('Staff', { exact: true }).selectOption('Patricia León (acepta citas)')
  await expect(page.getByLabel('Jueves: inicio')).toHaveValue('13:00')
  await page.getByLabel('Máx. días').fill('9000')
  await page.getByLabel('Jueves: pausa').fill('30')
  await page.getByLabel('Lunes: inicio').fill('09:00')
  await expect(page.getByText('Falta la hora de fin')).toBeVisible()
  // Typed but not added with the button; the save has to include it all the same, as the date
  // listed below shows.
  await page.getByLabel('Día a bloquear').fill('2036-01-11')
  backend.failNext({ call: `POST ${appointments}/calendars`, losesAnswer: true })
  await button(page, 'Guardar calendario').click()
  await expect(page.getByText('Calendario guardado')).toBeVisible()
  await expect(page.getByText('11/01/2036')).toBeVisible()

  // On her own phone Patricia blocks one more day, which the next save here has to keep.
  await page.getByLabel('Día a bloquear').fill('2036-01-25')
  await button(page, 'Agregar día').click()
  const own = backend.world.calendars.find(({ staff_id }) => staff_id === 'aurora-patricia')!
  // Goes into the stored calendar after the page has read it. The save has to join both lists, so
  // that the 18th and the 25th are kept.
  own.blocked_dates!.push({ date: '2036-01-18' })
  await button(page, 'Guardar calendario').click()
  await expect(page.getByText('18/01/2036')).toBeVisible()
  await expect(page.getByText('25/01/2036')).toBeVisible()
  await page.getByLabel('Staff', { exact: true }).selectOption('Seleccionar staff…')
  await expect(page.getByText('No hay staff seleccionado.')).toBeVisible()

  // The range begins on a Wednesday, when she doesn't work, and ends on the blocked Friday.
  const free = await page.request.get(`${appointments}/availability`, {
    params: { staff_id: 'aurora-patricia', from: '2036-01-09T04:00Z', to: '2036-01-12T04:00Z' },
  })
  // At UTC-4 the slots are Thursday at 13:00, 14:30 and 16:00. They begin at the Thursday start
  // seen above, and 90 minutes between starts leave room for the 30-minute pause. The array must
  // match in length, so a slot on Wednesday or Friday would fail the check.
  expect(await free.json()).toMatchObject({
    slots: ['17:00', '18:30', '20:00'].map((time) => ({ start_at: `2036-01-10T${time}:00.000Z` })),
  })
})

test('a salon sees new bookings and cancelled orders without a reload', async ({
  page,
  request,
  backend,
}) => {
  await signInAs(page, 'daniela')
  await page.goto('/store/salon-aurora/dashboard?tab=appointments')
  await expect(page.getByText('Aún no hay citas registradas')).toBeVisible()

  // Acts as the customer, outside the salon's browser page, so the page learns of the booking only
  // from the backend.
  const post = async (path: string, data: object) =>
    (await request.post(path, { data, headers: { authorization: 'Bearer token-maria' } })).json()
  const store_id = STORES.aurora.id
  const appointment = holdSlot(backend, 'held', 'aurora-masaje')
  backend.world.appointments.at(-1)!.staff_id = 'aurora-daniela'
  const { order } = await post('/api/store/order/create', {
    store_id,
    items: [
      { product_id: 'aurora-masaje', quantity: 1, modifiers: [], doc_forms: [], appointment },
    ],
    type: 'pickup',
    payment_method: { source: 'storefront', cash_usdt: 25 },
  })
  await post(`/api/store/${store_id}/appointments/confirm`, {
    hold_ids: ['held'],
    order_id: order.id,
  })
  await expect(page.getByText('Masaje relajante • Confirmado')).toBeVisible()
  await expect(page.getByText('Atiende: Daniela Rojas')).toBeVisible()
  await page.getByLabel('Staff', { exact: true }).selectOption('Daniela Rojas (acepta citas)')
  // An end at 10:00 leaves the booking that starts at 10:00 on Monday 5 January 2099 outside the
  // hours. An end at 17:00 covers it again.
  await page.getByLabel('Lunes: fin').fill('10:00')
  await expect(page.getByText('Sigue reservado: 05/01/2099, 10:00 María Pérez.')).toBeVisible()
  await page.getByLabel('Lunes: fin').fill('17:00')
  await expect(page.getByText('Sigue reservado')).toHaveCount(0)
  await page.getByLabel('Día a bloquear').fill('2099-01-05')
  await button(page, 'Agregar día').click()
  await expect(page.getByText('Sigue reservado: 10:00 María Pérez')).toBeVisible()
  // Another day is blocked on another phone before this one drops the page.
  const own = backend.world.calendars.find(({ staff_id }) => staff_id === 'aurora-daniela')!
  // Replaces the stored list, while this page still holds the 5th unsaved. After the reload both
  // must count: the 12th as stored and the 5th as a draft.
  own.blocked_dates = [{ date: '2099-01-12' }]
  page.once('dialog', (question) => question.accept())
  await page.reload()
  await expect(page.getByText('12/01/2099')).toBeVisible()
  await expect(page.getByText('Sigue reservado: 10:00 María Pérez')).toBeVisible()
  const unsaved = page.getByText('Con los cambios que no guardaste')
  await expect(unsaved).toBeVisible()
  await button(page, 'Guardar calendario').click()
  await expect(page.getByText('Calendario guardado')).toBeVisible()
  await expect(unsaved).toBeHidden()
  // The notice is about changes brought back after a reload, so a fresh edit doesn't raise it.
  await page.getByLabel('Lunes: fin').fill('16:00')
  await expect(unsaved, 'it is being typed').toBeHidden()
  await page.getByLabel('Lunes: fin').fill('17:00')
  await button(page, 'Pedidos').click()
  // The appointment is still to come, so cancelling asks first.
  page.once('dialog', (question) => question.accept())
  await button(page, 'Cancelar').click()
  await expect(page.getByText('Pedido cancelado')).toBeVisible()
  await button(page, 'Mis citas').click()
  await expect(page.getByText('Masaje relajante • Cancelado')).toBeVisible()
  // The 5th is still blocked, but a cancelled booking no longer calls for a warning.
  await expect(page.getByText('Sigue reservado')).toHaveCount(0)
})
