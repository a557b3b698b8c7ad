/*
 * Drives the administrator's pages for users, gift rules, direct gifts and identity checks in a
 * browser, against a backend whose state the tests can read and change. A test signs in, opens a
 * page, acts through the visible labels, and then compares both the screen and the requests that
 * `backend.calls` has recorded. `backend.world` is the shared state: a test changes it to set up a
 * special case or another person's edit, and reads it for the result. Where an action must be seen
 * from the other side, `another` opens a second person's page beside the first. Failures are
 * arranged with `backend.failNext` before the click that is to meet them.
 */
import type { Page } from '@playwright/test'
import { LOCAL_SETTINGS } from '../backend/server/localSettings.ts'
import { PEOPLE, STORES } from '../backend/server/people.ts'
import { personIn } from '../backend/server/users.ts'
import { another, button, expect, passTimeUntil, signInAs, test } from './app.ts'
import { signIn } from './signInSteps.ts'

/**
 * `> li` takes only the list's own items, so a list nested inside a card adds no matches. The name
 * is matched as a part of the card's text, so it has to be distinctive among the cards shown.
 */
const card = (page: Page, name: string) =>
  page.getByRole('list', { name: 'Usuarios' }).locator('> li').filter({ hasText: name })

test.describe('users', () => {
  test('each typed letter starts a search, with the chosen role', async ({ page, backend }) => {
    await signInAs(page, 'admin')
    await page.goto('/admin/users')
    await expect(page.getByText('Usuarios totales 36')).toBeVisible()
    // An absence check passes at once on a page that is still loading, so it has to come after the
    // wait for the total. The next test finds these role buttons when signed in as "mavo".
    await expect(page.getByRole('button', { name: /^Roles/ })).toHaveCount(0)
    // Reads the recorded requests anew at each call, which lets `expect.poll` see those that
    // arrive later.
    const searched = () => backend.calls('GET /api/admin/users').map(({ query }) => query)
    // Pairs the key to press with the whole search text expected after it. The last pair shows
    // that a trailing space is sent too: "ma " is a search of its own.
    for (const [key, search] of Object.entries({ m: 'm', a: 'ma', Space: 'ma ' })) {
      await page.getByLabel('Buscar usuario...').press(key)
      // On a busy machine two quick letters may come as one search.
      await expect.poll(searched).toContainEqual({ search })
    }
    await expect(page.getByText('Usuarios totales 8')).toBeVisible()
    await page.getByLabel('Todos los roles').selectOption('Ruvo')
    await expect(page.getByText('Usuarios totales 1')).toBeVisible()
    await expect(card(page, 'Rosa Mata')).toContainText('@rosa • ID: ')
    // The complete list, in order: the unfiltered load first, then one request for each change.
    // Choosing a role keeps the typed text, and the option "Ruvo" is sent as "ruvo".
    expect(searched()).toEqual([
      {},
      { search: 'm' },
      { search: 'ma' },
      { search: 'ma ' },
      { search: 'ma ', role: 'ruvo' },
    ])
  })

  test('the owner gives a role and takes it away, and its holder sees the change', async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    // Maria's page is opened before her roles change, so that the test can see how a page that is
    // already loaded learns of it.
    const maria = await another(browser, baseURL, 'maria')
    // A locator is looked up again at each use, so this one can be defined before the link exists.
    // The name hides the global `console` inside this test.
    const console = maria.getByRole('link', { name: 'Admin', exact: true })
    // The clock has to be in place before the page loads, or the page's timers would escape the
    // jump made further down.
    await maria.clock.install()
    await maria.goto('/games')
    // Waits until her page knows who she is. Otherwise it might load her roles only after the
    // change and show the new link too early.
    await expect(maria.getByRole('link', { name: 'Perfil' })).toBeVisible()
    await signInAs(page, 'mavo')
    await page.goto('/admin/users')
    const editor = page.getByRole('dialog')
    const openRoles = (name: string) => button(card(page, name), `Roles de ${name}`).click()

    await openRoles('María Pérez')
    // The anchor `^` keeps this from matching the summary "➕ Agregar: admin", which also contains
    // the word.
    await editor.getByText(/^admin/).click()
    await expect(editor.getByText('➕ Agregar: admin')).toBeVisible()
    await button(editor, 'Guardar').click()
    await expect(page.getByText('Roles actualizados correctamente')).toBeVisible()
    await expect(card(page, 'María Pérez')).toContainText('⚙️ admin')
    const [call] = backend.calls('PATCH /api/admin/users/')
    // The request carries the complete new set of roles, not just the added one, so "user" must be
    // in it as well.
    expect(call!.body).toEqual({
      roles: ['user', 'admin'],
      reason: 'Actualización desde panel de gestión de usuarios',
    })
    // Her open page still works with the roles it loaded earlier; the link appears only after the
    // jump in time.
    await expect(console).toHaveCount(0)
    // 121 seconds, just over two minutes, pass at once for her page. The click below then waits
    // for the link to turn up without a reload.
    await maria.clock.fastForward(121_000)
    await console.click()
    await maria.getByRole('link', { name: 'Usuarios' }).click()
    await expect(card(maria, 'Luis Gil')).toBeVisible()

    // Taking away a staff role asks once more. A click elsewhere drops the question.
    await openRoles('María Pérez')
    // The same click now removes the role, because she holds it.
    await editor.getByText(/^admin/).click()
    await button(editor, 'Guardar').click()
    await expect(editor.getByText('¿Confirmas esta acción?')).toBeVisible()
    await page.getByRole('heading', { name: 'Gestión de Usuarios' }).click()
    await expect(editor).toBeHidden()
    // Only the question was dropped. The unsaved removal is still there on reopening, without
    // another click on "admin", but "Guardar" must be pressed again before "Confirmar" is offered.
    await openRoles('María Pérez')
    await expect(editor.getByText('➖ Remover: admin')).toBeVisible()
    await button(editor, 'Guardar').click()
    await button(editor, 'Confirmar').click()
    await expect(card(page, 'María Pérez')).not.toContainText('admin')
    // Her page has not been told yet and still offers the link. Following it takes her back to the
    // games instead of the identity checks.
    await maria.getByRole('link', { name: 'KYC' }).click()
    await expect(maria).toHaveURL('/games')

    // Here the signed-in person edits their own roles. Saving is refused with a message, and the
    // checkbox is locked from then on.
    await openRoles('Andrés Mavo')
    await editor.getByText(/^mavo/).click()
    await button(editor, 'Guardar').click()
    await expect(page.getByText('No puedes quitarte el rol mavo a ti mismo')).toBeVisible()
    await expect(editor.getByLabel('mavo')).toBeDisabled()
    await button(editor, 'Cancelar').click()
    // Two requests in all: one gave the role and one took it away. Neither the dropped question
    // nor the refused change to the own roles sent anything.
    expect(backend.calls('PATCH /api/admin/users/')).toHaveLength(2)
  })

  test("after a lost answer new roles can't be changed until the list shows them", async ({
    page,
    backend,
  }) => {
    // Installed before the page loads, so that its timers can be moved on near the end of the
    // test.
    await page.clock.install()
    await signInAs(page, 'mavo')
    // The list shows only "vip", so the change removes her from it.
    await page.goto('/admin/users?users.role=vip')
    // Opens the editor from the keyboard, then checks that Tab leads to its first checkbox and not
    // to something behind the dialog.
    await button(page, 'Roles de Valeria Soto').press('Enter')
    const editor = page.getByRole('dialog')
    await expect(editor.getByText(/^vip/)).toBeVisible()
    await page.keyboard.press('Tab')
    await expect(editor.getByRole('checkbox').first()).toBeFocused()
    await editor.getByText(/^vip/).click()
    // The change reaches the backend but its answer does not come back, and the network then stays
    // away until `restoreNetwork`. The page therefore can't find out yet whether the roles were
    // stored.
    backend.failNext({ call: 'PATCH /api/admin', losesAnswer: true, thenAwayFor: Infinity })
    await button(editor, 'Guardar').click()
    await expect(page.getByText(/Error al actualizar roles.*No llegó respuesta/)).toBeVisible()
    // The error is shown, yet saving stays locked, and so does the password reset of the same
    // user: the outcome is still open.
    await expect(button(editor, /Guardando/)).toBeDisabled()
    await expect(button(page, 'Reiniciar clave de Valeria Soto')).toBeDisabled()
    backend.restoreNetwork()
    // With the network back, the page reports success without being clicked.
    await passTimeUntil(page, page.getByText('Roles actualizados correctamente'))
    await expect(page.getByText('Ningún usuario coincide con la búsqueda.')).toBeVisible()
    // One request in total: the success was learned by reading the list again, not by sending the
    // change a second time.
    expect(backend.calls('PATCH /api/admin')).toHaveLength(1)
  })

  test('a password reset signs the user out, and only the code sent to them allows a new one', async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    // Maria is signed in before the reset, so that her reload further down can show that this
    // session has ended.
    const maria = await another(browser, baseURL, 'maria')
    await maria.goto('/profile')
    await signInAs(page, 'admin')
    await page.goto('/admin/users')
    const reset = button(page, 'Reiniciar clave de María Pérez')
    // The handler must be registered before the click, because the click does not finish while a
    // dialog is open. `once` limits this refusal to the first question; later ones are accepted.
    page.once('dialog', (question) => {
      expect(question.message()).toContain('¿Reiniciar clave y pregunta de seguridad para maria?')
      expect(question.message()).toContain(
        'El código llegará a maria@example.com y a Telegram 700100. Se entra por SMS con +584145550100.',
      )
      void question.dismiss()
    })
    await reset.click()
    // The phone number was changed a moment ago, maybe by a thief: the administrator is shown it
    // first.
    personIn(backend.world, PEOPLE.maria.id).phone = '+584240000666'
    // `on` rather than `once`: the first try below ends without a reset and a second one follows,
    // and whatever either of them asks is to be accepted.
    page.on('dialog', (question) => void question.accept())
    // This choice was made while the old number was on screen. It sends nothing; the page reports
    // the change and offers the new number instead.
    await button(page, 'Solo maria@example.com').click()
    await expect(page.getByText('Otra persona cambió estos datos')).toBeVisible()
    await expect(button(page, 'Solo +584240000666')).toBeVisible()
    // Covers both the dismissed question and the outdated try: neither has reached the backend.
    expect(backend.calls('POST /api/admin/users')).toHaveLength(0)
    // The same button works now, because the administrator has been shown the current data.
    await button(page, 'Solo maria@example.com').click()
    await expect(page.getByText('Credenciales reiniciadas correctamente')).toBeVisible()
    expect(backend.calls('POST /api/admin/users')[0]!.body).toEqual({ only: 'email' })

    await maria.reload()
    await expect(maria).toHaveURL(/login/)
    // The expected password is read from the backend's settings, so the test follows if that
    // setting changes.
    const temporary = LOCAL_SETTINGS.RESET_TEMPORARY_PASSWORD
    await expect(card(page, 'María Pérez')).toContainText(`Su clave temporal es ${temporary}.`)
    // The temporary password alone does not get her in. It leads to a dialog that wants the code
    // sent by email before it lets her choose a new password.
    await signIn(maria, 'maria', temporary)
    const dialog = maria.getByRole('dialog')
    await button(dialog, /Enviar por Email/).click()
    await dialog.getByLabel(/enviado por Email/).fill('123456')
    await button(dialog, 'Verificar Código').click()
    // `exact` is needed because "Confirmar Nueva Contraseña" contains this label as well.
    await dialog.getByLabel('Nueva Contraseña', { exact: true }).fill('cachito7')
    await dialog.getByLabel('Confirmar Nueva Contraseña').fill('cachito7')
    await button(dialog, 'Actualizar').click()
    await expect(maria.getByRole('link', { name: 'Lobby' })).toBeVisible()
  })

  test('the owner of a stolen account with one way to sign in gets back the Fires of open withdrawals', async ({
    page,
    backend,
  }) => {
    // Keeps the object from the backend's state, not a copy of its values, so the last line of the
    // test can see its status change.
    const [redeem] = backend.world.redeems.filter(({ status }) => status === 'pending')
    const owner = personIn(backend.world, redeem!.user_id)
    // Leaves the phone number as the only way to sign in, whatever the seeded person had before.
    Object.assign(owner, { email: null, tg_id: null, phone: '+584141112233' })
    await signInAs(page, 'admin')
    // The search in the address narrows the list to the owner, wherever they would stand in the
    // full one.
    await page.goto(`/admin/users?users.search=${owner.username}`)
    const name = owner.display_name || owner.username
    page.once('dialog', (question) => {
      expect(question.message()).toContain('Se entra por SMS con +584141112233.')
      // With a single way in, the question also tells the administrator how to refuse it and use
      // the "Solo …" button, which the next steps do.
      expect(question.message()).toContain('cancela y toca «Solo …»')
      void question.dismiss()
    })
    await button(page, `Reiniciar clave de ${name}`).click()
    page.once('dialog', (question) => void question.accept())
    await button(page, 'Solo +584141112233').click()
    await expect(page.getByText('Credenciales reiniciadas correctamente')).toBeVisible()
    // Nothing in the test touches the withdrawal after it was picked, so it is the reset that has
    // rejected it.
    expect(redeem!.status).toBe('rejected')
  })

  test('a new employee of a store finds its till, until the job is taken away', async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    const maria = await another(browser, baseURL, 'maria')
    await maria.goto('/profile')
    await expect(maria.getByText('No tienes tiendas asociadas')).toBeVisible()
    await signInAs(page, 'admin')
    await page.goto('/admin/users')
    await button(page, 'Tiendas de María Pérez').click()
    const dialog = page.getByRole('dialog', { name: 'Roles de tienda' })
    await expect(dialog.getByText('Este usuario no tiene tiendas asignadas.')).toBeVisible()
    // Saving without a chosen store only brings up a hint. The list of requests below confirms
    // that nothing was sent for it.
    await button(dialog, 'Guardar asignación').click()
    await expect(page.getByText('Selecciona tienda y rol')).toBeVisible()
    const store = dialog.getByLabel('Tienda', { exact: true })
    await store.selectOption('Salón Aurora (salon-aurora) • Estética')
    // A double click must not assign the job twice; the comparison below allows exactly one
    // request.
    await button(dialog, 'Guardar asignación').dblclick()
    await expect(page.getByText('Rol de tienda asignado')).toBeVisible()
    await expect(dialog.getByText('@salon-aurora • Vendedor')).toBeVisible()
    // The chosen store stays selected after saving. The option was picked by its label, but its
    // value is the store's id.
    await expect(store).toHaveValue(STORES.aurora.id)
    // No role was picked in the dialog, so "seller" is what it sends by default; the card calls it
    // "Vendedor".
    expect(backend.calls('POST /api/admin/store-staff/assign').map(({ body }) => body)).toEqual([
      { user_id: PEOPLE.maria.id, store_id: STORES.aurora.id, role: 'seller' },
    ])

    // The page that she has open shows the new job.
    await expect(maria.getByText('@salon-aurora · Vendedor')).toBeVisible()
    // Her address stays at the till, so the new job admits her without a new sign-in.
    await maria.goto('/store/salon-aurora/pos')
    await expect(maria).toHaveURL('/store/salon-aurora/pos')

    await button(dialog, 'Quitar Salón Aurora').click()
    await expect(page.getByText('Asignación eliminada')).toBeVisible()
    await maria.goto('/profile')
    await expect(maria.getByText('No tienes tiendas asociadas')).toBeVisible()
  })
})

test.describe('gift rules', () => {
  const ruleCard = (page: Page, name: string) =>
    page.getByRole('list', { name: 'Eventos' }).locator('> li').filter({ hasText: name })

  test('a new rule waits to be switched on, then greets the next visitors', async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    await signInAs(page, 'admin')
    await page.goto('/admin/welcome')
    await button(page, 'Crear Evento').click()
    const dialog = page.getByRole('dialog')
    // Typed, cancelled and found again on reopening: cancelling closes the dialog but keeps the
    // draft.
    await dialog.getByLabel('Nombre del Evento *').fill('Feria de juegos')
    await button(dialog, 'Cancelar').click()
    await expect(dialog).toBeHidden()
    await button(page, 'Crear Evento').click()
    await expect(dialog.getByLabel('Nombre del Evento *')).toHaveValue('Feria de juegos')
    await dialog.getByLabel('Mensaje').fill('Ven a jugar')
    // The dot separates thousands, as in Spanish notation: "1.250" must be sent as 1250, not as
    // 1.25.
    await dialog.getByLabel('🪙 Coins').fill('1.250')
    // An empty expiry does not go out as empty; the request below carries 72 hours.
    await dialog.getByLabel('Expira (hrs)').fill('')
    // Zero is refused, while the empty field further down is accepted and sent as null. The two
    // must not be mixed up.
    await dialog.getByLabel('Max x Usuario').fill('0')
    await button(dialog, 'Crear Evento').click()
    await expect(dialog.getByText('Debe ser 1 o más')).toBeVisible()
    await dialog.getByLabel('Max x Usuario').fill('')
    // Going to existing users and back leaves a `registered_before` date in the request, but its
    // type is "all", and that is what decides who gets the gift.
    await dialog.getByLabel('Segmento').selectOption('Solo Usuarios Existentes')
    await dialog.getByLabel('Segmento').selectOption('Todos')
    // Clicked twice, yet the comparison below allows only one new rule.
    await button(dialog, 'Crear Evento').dblclick()
    await expect(page.getByText('✅ Evento creado exitosamente')).toBeVisible()
    expect(backend.calls('POST /api/admin/welcome/events').map(({ body }) => body)).toEqual([
      {
        name: 'Feria de juegos',
        message: 'Ven a jugar',
        coins_amount: 1250,
        fires_amount: 0,
        event_type: 'manual',
        target_segment: { type: 'all', registered_before: expect.any(String) },
        max_claims: null,
        max_per_user: null,
        cooldown_hours: null,
        require_claim: true,
        auto_send: false,
        expires_hours: 72,
        priority: 0,
      },
    ])
    // After a success the draft is gone: the name is empty and the limit for each user is back at
    // 1, although it was cleared for the last rule.
    await button(page, 'Crear Evento').click()
    await expect(dialog.getByLabel('Nombre del Evento *')).toHaveValue('')
    await expect(dialog.getByLabel('Max x Usuario')).toHaveValue('1')
    await button(dialog, 'Cancelar').click()

    const rule = ruleCard(page, 'Feria de juegos')
    await expect(rule).toContainText('Inactivo')
    await button(rule, 'Activar evento Feria de juegos').click()
    await expect(page.getByText('✅ Evento activado')).toBeVisible()

    const maria = await another(browser, baseURL, 'maria')
    await maria.goto('/games')
    await expect(maria.getByText('Ven a jugar')).toBeVisible()
    await maria.getByRole('button', { name: /Aceptar/ }).click()
    // The balance includes the gift: 3750 less its 1250 coins leaves the 2500 she had before. The
    // user is looked up again on each poll, so a replaced object would be noticed too.
    await expect
      .poll(() => backend.world.users.find(({ id }) => id === PEOPLE.maria.id)!.coins_balance)
      .toBe(3750)

    // "Todos" includes the administrator, whose own gift covers the rules.
    await page.reload()
    await button(page, '🎁 Aceptar Regalo').click()
    await expect(page.getByText('🎉 ¡Felicidades!')).toBeVisible()
    await page.reload()
    // Maria and the administrator have both accepted: 2 claims of 1.250 coins make 2.500.
    await expect(rule).toContainText('👥 2 claims')
    await expect(rule).toContainText('💰 2.500 🪙 distribuidos')
  })

  test('an edit keeps the values that its form does not show, and asks only before deleting', async ({
    page,
    backend,
  }) => {
    // The first stored rule gets a priority and a waiting time that the form does not show. The
    // same object is compared after the save, which reveals whether those values were reset on the
    // way.
    const [stored] = backend.world.welcomeEvents
    Object.assign(stored!, { event_type: 'monthly', priority: 7, cooldown_hours: 12 })
    await signInAs(page, 'admin')
    await page.goto('/admin/welcome')
    await button(page, 'Editar evento Domingo de juegos').click()
    const dialog = page.getByRole('dialog')
    await expect(dialog.getByLabel('Tipo de Evento')).toHaveValue('monthly')
    // Clearing the limit is the only edit. It has to arrive as null.
    await dialog.getByLabel('Max Claims').fill('')
    // The first save fails. The dialog must stay open with the edit in it, so that a second click
    // is enough.
    backend.failNext({ call: 'PATCH /api/admin/welcome', status: 500 })
    await button(dialog, 'Guardar Cambios').click()
    await expect(page.getByText('Error al actualizar evento')).toBeVisible()
    await expect(button(dialog, 'Guardar Cambios')).toBeEnabled()
    await button(dialog, 'Guardar Cambios').click()
    await expect(page.getByText('✅ Evento actualizado')).toBeVisible()
    await expect(dialog).toBeHidden()
    expect(stored).toMatchObject({
      event_type: 'monthly',
      priority: 7,
      cooldown_hours: 12,
      max_claims: null,
    })
    const rule = ruleCard(page, 'Domingo de juegos')
    await expect(rule).toContainText('👥 500 claims')

    const remove = button(rule, 'Eliminar evento Domingo de juegos')
    // Each question gets its own handler. The first is refused and must send no request; the
    // second is accepted and removes the card.
    page.once('dialog', (question) => void question.dismiss())
    await remove.click()
    expect(backend.calls('DELETE /api/admin/welcome')).toHaveLength(0)
    page.once('dialog', (question) => void question.accept())
    await remove.click()
    await expect(rule).toBeHidden()
  })
})

test.describe('a direct gift', () => {
  const open = async (page: Page) => {
    await signInAs(page, 'admin')
    await page.goto('/admin/welcome')
    await page.getByRole('tab', { name: 'Envío Directo' }).click()
  }

  test('goes to the person who was found, and waits in their inbox', async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    await open(page)
    const search = page.getByLabel('Buscar Usuario')
    // One letter is too short to search for, and the list of requests below has no entry for it.
    // The next text contains `&?#`, which would cut the query short if it were put into the
    // address unencoded.
    await search.fill('l')
    await search.fill('luis&?#')
    // Waiting for this answer makes sure that the odd text was really searched for before it is
    // replaced.
    await expect(page.getByText('Ningún usuario coincide')).toBeVisible()
    await search.fill('luis')
    await page.getByRole('button', { name: /luis@example\.com/ }).click()
    expect(backend.calls('GET /api/gifts/users/search').map(({ query }) => query.q)).toEqual([
      'luis&?#',
      'luis',
    ])
    await page.getByLabel('Mensaje *').fill('Gracias por tu pan')
    await page.getByLabel('Fires').fill('20')

    // The chosen person stays chosen after a look at the other kinds of receivers.
    const receivers = page.getByLabel('Destinatario')
    await receivers.selectOption('Todos los Usuarios')
    await expect(search).toBeHidden()
    await receivers.selectOption('Usuario Específico')
    await expect(page.getByText('✓ luis')).toBeVisible()
    await button(page, 'Enviar Regalo').click()
    await expect(page.getByText('🎁 Regalo enviado exitosamente')).toBeVisible()
    // A sent gift empties the form and the chosen person with it, so the button is disabled and
    // the gift can't be repeated by accident.
    await expect(page.getByLabel('Mensaje *')).toHaveValue('')
    await expect(search).toHaveValue('')
    await expect(button(page, 'Enviar Regalo')).toBeDisabled()
    // The empty coins field is sent as 0, and an expiry of 48 hours goes out although the test
    // never set one.
    expect(backend.calls('POST /api/gifts/send').map(({ body }) => body)).toEqual([
      {
        target_type: 'single',
        target_segment: {},
        target_user_id: PEOPLE.luis.id,
        message: 'Gracias por tu pan',
        coins_amount: 0,
        fires_amount: 20,
        expires_hours: 48,
        auto_send: false,
      },
    ])

    const luis = await another(browser, baseURL, 'luis')
    await luis.goto('/games')
    await luis.getByRole('button', { name: /^Mensajes/ }).click()
    // `first()` because the message may stand in more than one place, and a locator that matches
    // several elements fails the check.
    await expect(luis.getByText('Gracias por tu pan').first()).toBeVisible()
    await button(luis, 'Aceptar Regalo').click()
    await expect(luis.getByText(/¡Regalo reclamado!/)).toBeVisible()
  })

  test('is listed as uncertain if its answer got lost, until it is confirmed or dismissed', async ({
    page,
    context,
    backend,
  }) => {
    await open(page)
    // Always the same receivers and the same 5 coins, so two calls with the same message describe
    // the same gift. The steps below depend on that.
    const fill = async (message: string) => {
      await page.getByLabel('Destinatario').selectOption('Todos los Usuarios')
      await page.getByLabel('Mensaje *').fill(message)
      await page.getByLabel('Coins').fill('5')
    }
    const untold = page.getByText('Este regalo puede haber salido')
    const send = 'POST /api/gifts/send'
    await fill('¡Feliz año!')
    backend.failNext({ call: send, losesAnswer: true })
    await button(page, 'Enviar Regalo').click()
    await expect(untold).toBeVisible()
    // The text stays in the form, since the gift may not have gone out.
    await expect(page.getByLabel('Mensaje *')).toHaveValue('¡Feliz año!')

    // A refused second try leaves the first one uncertain.
    await page.reload()
    // The notice outlives a reload and is visible before the tab for direct gifts is opened.
    await expect(untold).toBeVisible()
    await page.getByRole('tab', { name: 'Envío Directo' }).click()
    await fill('¡Feliz año!')
    backend.failNext({ call: send, status: 400 })
    await button(page, 'Enviar Regalo').click()
    await expect(page.getByText('Error al enviar regalo')).toBeVisible()
    // Exactly one: the refused try has neither cleared the notice nor added a second.
    await expect(untold).toHaveCount(1)

    // Another gift's success leaves it uncertain too; only the same gift's success settles it.
    await page.getByLabel('Coins').fill('7')
    await button(page, 'Enviar Regalo').click()
    await expect(page.getByLabel('Mensaje *')).toHaveValue('')
    await expect(untold).toHaveCount(1)
    // The same message and 5 coins again. This success removes the notice, unlike that of the gift
    // of 7.
    await fill('¡Feliz año!')
    await button(page, 'Enviar Regalo').click()
    await expect(untold).toHaveCount(0)
    await fill('¡Feliz año!')

    // The tab is closed before the answer comes.
    await page.route('**/api/gifts/send', () => undefined)
    // Set up before the click, or a quick request could pass unnoticed.
    const sent = page.waitForRequest('**/api/gifts/send')
    await button(page, 'Enviar Regalo').click()
    await sent
    // A second page of the same context shares its stored data and its sign-in. The blocked route
    // belongs to the first page only, so this one reaches the backend.
    const next = await context.newPage()
    await page.close()
    await next.goto('/admin/welcome')
    // The notice is there although the first page never learned of a result, so the gift must have
    // been noted down before its answer was due.
    await expect(next.getByRole('status').filter({ hasText: 'puede haber salido' })).toContainText(
      '5 🪙 a todos los usuarios',
    )
    await button(next, 'Entendido').click()
    await expect(next.getByText('puede haber salido')).toHaveCount(0)
  })
})

test('an identity that a colleague decides meanwhile leaves the queue, and its reader is told', async ({
  page,
  backend,
}) => {
  const { verifications } = backend.world
  const [seeded] = verifications
  // Twenty copies under another person's name join the seeded entry: 21 in all, one more than a
  // page of 20 holds. Miguel Díaz remains the only one of his name.
  for (let number = 1; number <= 20; number++) {
    verifications.unshift({ ...seeded!, id: `kyc-${number}`, user_id: PEOPLE.luis.id })
  }
  await signInAs(page, 'admin')
  await page.goto('/admin/kyc')
  await expect(page.getByText('Pendientes: 21')).toBeVisible()
  await expect(page.getByText('1 - 20 de 21')).toBeVisible()
  await button(page, 'Ver documentos: Miguel Díaz').click()
  await button(page, 'Rechazar').click()
  await page.getByLabel('Motivo del rechazo').fill('No se lee')
  // The colleague's decision, made while the reviewer is still writing a reason. The copies are
  // separate objects and stay pending.
  seeded!.status = 'verified'
  await button(page, 'Actualizar').click()
  await expect(page.getByText(/^Miguel Díaz ya no está en esta lista/)).toBeVisible()
  await expect(page.getByText('Pendientes: 20')).toBeVisible()
  // The 20 that are left fit on one page, so the pager disappears.
  await expect(page.getByText('1 - 20 de')).toBeHidden()
})
