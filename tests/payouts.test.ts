/*
 * Browser tests of the places where a user moves money: withdrawing Fires, receiving them, buying
 * experience, and following or scanning payment links. They act through labels and buttons, then
 * compare the page with `backend`, whose `world` holds the balances and whose `calls` lists what
 * arrived. `failNext` makes a call fail, lose its answer or never arrive, and `restoreNetwork`
 * ends an outage. Many of the tests turn on a request whose outcome the page doesn't know, and
 * count the calls to show that nothing is paid twice.
 */
import type { Page } from '@playwright/test'
import QRCode from 'qrcode'
import { PEOPLE, walletOf } from '../backend/server/people.ts'
import { expect, signInAs, test } from './app.ts'

const MARIA = PEOPLE.maria.id
/**
 * The code that passes the check. The first withdrawal also tries 999999, which is refused.
 */
const CODE = '123456'
/**
 * `calls` and `failNext` want the method before the path, whereas `page.route` takes the path
 * alone.
 */
const REDEEM = 'POST /api/market/redeem-100-fire'

/** Lets the call do its work, but loses the answer. */
const loseAnswer = (page: Page, call: string) =>
  page.route(call, async (route) => {
    // The fetch waits until the backend has answered, so the work is done before the page sees a
    // network error. The handler stays in place, so a repeated call would lose its answer as well.
    await route.fetch()
    await route.abort()
  })

test.describe('withdrawing Fires', () => {
  const openWithdrawal = async (page: Page) => {
    await signInAs(page, 'maria')
    await page.goto('/profile?open=withdraw')
    // Waiting for the saved ID number means that the account has loaded. A test that typed sooner
    // would race with it.
    await expect(page.getByLabel('Cédula')).toHaveValue('V18452310')
  }
  const confirmWithCode = async (page: Page, code = CODE) => {
    // The field only shows once a code was requested, so the callers press "Confirmar Retiro"
    // first.
    await page.getByPlaceholder('000000').fill(code)
    await page.getByRole('button', { name: 'Verificar y Confirmar' }).click()
  }

  test('pays out to the saved bank, behind a code', async ({ page, backend }) => {
    await openWithdrawal(page)
    const amount = page.getByLabel('Cantidad de Fuegos *')
    // One below 100, one with a fraction and one empty. The click takes the focus to the button,
    // so finding it on the amount shows that the page put it back there.
    for (const refused of ['99', '150,5', '']) {
      await amount.fill(refused)
      await page.getByRole('button', { name: 'Confirmar Retiro' }).click()
      await expect(amount).toBeFocused()
    }
    // None of the refused amounts may cost the user a code.
    expect(backend.calls('POST /api/auth/otp/request')).toHaveLength(0)

    await amount.fill('200')
    // The fee of 5% comes on top: 200 Fires take 210 from the balance. The bolívares are reckoned
    // from the 200 alone, at 2.451 each, which gives 490.20.
    await expect(page.getByText('210,00 🔥')).toBeVisible()
    await expect(page.getByText('Recibirás 490,20 Bs.')).toBeVisible()
    await page.getByRole('button', { name: 'Confirmar Retiro' }).click()
    await expect(page.getByText('Código enviado por Telegram')).toBeVisible()
    await confirmWithCode(page, '999999')
    await expect(page.getByText('Código inválido o expirado')).toBeVisible()
    // The right code still works after a wrong one, without asking for another.
    await confirmWithCode(page)

    await expect(page.getByText('Solicitud de retiro creada exitosamente')).toBeVisible()
    await expect(page.getByRole('dialog')).toBeHidden()
    // Comparing the whole list also shows that the wrong code led to no withdrawal. A payout in
    // bolívares still carries the network, with an empty wallet address.
    expect(backend.calls('POST /api/market/redeem-100-fire').map(({ body }) => body)).toEqual([
      {
        cedula: 'V18452310',
        telefono: '+584145550100',
        bank_code: '0134',
        bank_name: 'Banesco',
        fires_amount: 200,
        wallet_address: '',
        network: 'TRON',
        payout_method: 'bs',
      },
    ])
    // Maria began with 500, and 200 plus the fee of 10 leaves 290.
    expect(backend.world.users.find(({ id }) => id === MARIA)!.fires_balance).toBe(290)
    await page.goto('/profile?open=withdraw')
    await expect(page.getByText('Disponible 290,00')).toBeVisible()
  })

  test('a change of method asks for a new code', async ({ page }) => {
    await openWithdrawal(page)
    await page.getByRole('button', { name: 'Confirmar Retiro' }).click()
    // A code typed halfway must not survive the change of method. At the end of the test its field
    // is empty again.
    await page.getByPlaceholder('000000').fill('12')
    await page.getByText('USDT (TRON)').click()
    await expect(page.getByPlaceholder('000000')).toBeHidden()
    const address = page.getByLabel('Wallet Address (TRC-20)')
    // An address that begins with 0x belongs to another kind of network. The refusal has to be
    // tied to the field as its description, and has to come before a code is requested.
    await address.fill(`0x${'a'.repeat(40)}`)
    await page.getByRole('button', { name: 'Confirmar Retiro' }).click()
    await expect(address).toHaveAccessibleDescription(/no es de TRON/)
    await expect(page.getByPlaceholder('000000')).toBeHidden()
    await address.fill('TLsample')
    // The phone drops the page while the address is copied from another application.
    await page.reload()
    await expect(address).toHaveValue('TLsample')
    await page.getByRole('button', { name: 'Confirmar Retiro' }).click()
    await expect(page.getByPlaceholder('000000')).toHaveValue('')
  })

  test('is paid to the account that was shown when the code was sent, even if the saved one loads late', async ({
    page,
    backend,
  }) => {
    await page.clock.install()
    await openWithdrawal(page)
    const phone = page.getByLabel('Teléfono')
    // `pushState` fires no popstate of its own, so the event is sent by hand. The page then
    // changes dialogs without a reload, and whatever it holds in memory stays.
    const open = (dialog: string) =>
      page.evaluate((name) => {
        history.pushState({ key: String(performance.now()) }, '', `?open=${name}`)
        dispatchEvent(new PopStateEvent('popstate', { state: history.state }))
      }, dialog)
    const closeAndOpen = async (pause = 0) => {
      await page.getByRole('button', { name: 'Cerrar', exact: true }).click()
      // Without this wait, the old form could be taken for the newly opened one.
      await expect(phone).toBeHidden()
      await page.clock.fastForward(pause)
      await open('withdraw')
    }
    await phone.fill('+584129998877')
    // Does nothing until the route below catches the request for the saved account. From then on,
    // calling it lets that request go.
    let answer = () => {}
    await page.route('**/payout-data', (route) => void (answer = () => void route.continue()))
    await closeAndOpen()
    // The saved account is still held back, so the ID number and the bank are entered by hand. The
    // phone number typed before the form was closed is kept.
    await page.getByLabel('Cédula').fill('V18452310')
    await page.getByLabel('Banco').selectOption('0102 - Venezuela')
    await page.getByRole('button', { name: 'Confirmar Retiro' }).click()
    await expect(page.getByPlaceholder('000000')).toBeVisible()
    // The wait has to begin before the request is let go, or a quick answer would be missed.
    const late = page.waitForResponse('**/payout-data')
    answer()
    await (await late).finished()
    // The phone number is already the expected one, so the page gets a moment in which it could
    // wrongly replace it with the saved one.
    await page.waitForTimeout(300)
    await expect(phone).toHaveValue('+584129998877')

    // On the next day the form begins with the saved account again.
    await page.unroute('**/payout-data')
    // A whole day in milliseconds, after which neither the typed account nor the request for a
    // code may be left.
    await closeAndOpen(24 * 3_600_000)
    await expect(phone).toHaveValue('+584145550100')
    await expect(page.getByPlaceholder('000000')).toBeHidden()

    // After a look at another dialog the form is as it was. Opened anew, it waits for the saved
    // account.
    const failure = { call: `GET /api/profile/${MARIA}/payout-data`, status: 500 }
    // The next read of the saved account fails, so a phone number seen after it can only be the
    // one the form had kept.
    backend.failNext(failure)
    await open('receive')
    await expect(phone).toBeHidden()
    // Set up before Escape, as going back to the form is what starts the read.
    const unread = page.waitForResponse('**/payout-data')
    await page.keyboard.press('Escape')
    await unread
    await expect(phone).toHaveValue('+584145550100')
    backend.failNext(failure)
    await closeAndOpen(1000)
    // Opened anew after one second, the form stays empty when the read fails. It doesn't fall back
    // on the number it showed before.
    await expect(phone).toHaveValue('')
  })

  test('waits for its code over a reload, with its amount and account', async ({
    page,
    backend,
  }) => {
    await openWithdrawal(page)
    await page.getByRole('button', { name: 'Cerrar', exact: true }).click()
    await page.goto('/profile?tab=fires')
    await page.getByRole('button', { name: 'Retirar', exact: true }).click()
    await expect(page.getByLabel('Cédula')).toHaveValue('V18452310')
    await page.getByLabel('Cantidad de Fuegos *').fill('300')
    // The saved bank is 0134. Choosing another makes it visible later whether the form kept the
    // user's choice.
    await page.getByLabel('Banco').selectOption('0102 - Venezuela')
    await page.getByRole('button', { name: 'Confirmar Retiro' }).click()
    const panel = page.getByRole('region', { name: 'Verificación de seguridad' })
    // 300 Fires and the 5% fee make 315, and 300 times 2.451 gives 735.30 bolívares.
    await expect(panel).toContainText('315,00 🔥')
    await expect(panel).toContainText('735,30 Bs')

    const asked = page.waitForResponse('**/payout-data')
    await page.getByRole('button', { name: 'Volver' }).click()
    await page.getByRole('button', { name: 'Retirar', exact: true }).click()
    // The saved account has been read again by now, with its other bank, and must not replace the
    // one the code was requested for.
    await asked
    // The address names no dialog here, so the panel comes back only because a code is still
    // awaited.
    await page.goto('/profile')
    await expect(panel).toContainText('315,00 🔥')
    await confirmWithCode(page)
    await expect(page.getByText('Solicitud de retiro creada exitosamente')).toBeVisible()
    expect(backend.calls(REDEEM)[0]!.body).toMatchObject({ fires_amount: 300, bank_code: '0102' })
    // Neither the way back nor the new load of the page may send a second code.
    expect(backend.calls('POST /api/auth/otp/request')).toHaveLength(1)

    await page.reload()
    // A page that is still empty has no panel either, so the test first waits for something that
    // shows it has loaded.
    await expect(page.getByRole('button', { name: 'Chat' })).toBeVisible()
    await expect(panel).toBeHidden()
  })

  test('is requested once although its answer got lost', async ({ page, backend }) => {
    await openWithdrawal(page)
    // The code was sent although the answer got lost, so its field has to show.
    backend.failNext({ call: 'POST /api/auth/otp/request', losesAnswer: true })
    await page.getByRole('button', { name: 'Confirmar Retiro' }).click()
    await loseAnswer(page, '/api/market/redeem-100-fire')
    await confirmWithCode(page)
    await expect(page.getByText('Solicitud de retiro creada exitosamente')).toBeVisible()
    // The route loses the answer to every such call, so the page can't have learned of its success
    // by repeating it.
    expect(backend.calls('POST /api/market/redeem-100-fire')).toHaveLength(1)
  })

  test('stays closed until the list shows the outcome, even after a reload', async ({
    page,
    backend,
  }) => {
    await page.clock.install()
    await openWithdrawal(page)
    const withdraw = page.getByRole('button', { name: 'Confirmar Retiro' })
    await withdraw.click()
    // The withdrawal is carried out, its answer is lost, and the network then stays away until
    // `restoreNetwork`.
    backend.failNext({ call: REDEEM, losesAnswer: true, thenAwayFor: Infinity })
    await confirmWithCode(page)
    await expect(page.getByText('Aún no sabemos si se realizó')).toBeVisible()
    await expect(withdraw).toBeDisabled()

    // Blocked before the network returns, so that everything else works again but the list that
    // could show the outcome.
    await page.route('**/my-redeems', (route) => route.abort())
    backend.restoreNetwork()
    await page.goto('/lobby')
    await page.getByRole('button', { name: 'Comprobar ahora' }).click()
    // An unanswered check proves nothing, so the button stays locked.
    await expect(withdraw).toBeDisabled()
    // Minutes and seconds: ten minutes pass, and the page still can't read the list.
    await page.clock.fastForward('10:00')
    await page.unroute('**/my-redeems')
    // Sent by hand, as the browser itself never went offline. It makes the page look at the list
    // again.
    await page.evaluate(() => window.dispatchEvent(new Event('online')))
    // The notice names the time, as the user may want another withdrawal by now.
    await expect(page.getByText(/Solicitud de retiro creada exitosamente \(a las/)).toBeVisible()
    expect(backend.calls(REDEEM)).toHaveLength(1)
  })

  test('that arrives after it was reported as failed is not made again', async ({
    page,
    backend,
  }) => {
    await openWithdrawal(page)
    const withdraw = async () => {
      await page.getByRole('button', { name: 'Confirmar Retiro' }).click()
      await confirmWithCode(page)
    }
    await page.getByLabel('Cantidad de Fuegos *').fill('100')
    // Only the first attempt is stopped, before it reaches the backend. A second one would get
    // through.
    await page.route('**/redeem-100-fire', (route) => route.abort(), { times: 1 })
    // Keeps the stopped request, so that it can be delivered later just as the page had built it.
    const broken = page.waitForRequest('**/redeem-100-fire')
    await withdraw()
    await expect(page.getByText('Error al crear solicitud')).toBeVisible()
    // Requests made by the test itself pass by the page's routes, so the stopped withdrawal now
    // arrives late, after the page has called it failed.
    await page.request.fetch(await broken)
    await withdraw()
    await expect(page.getByText('Solicitud de retiro creada exitosamente')).toBeVisible()
    // The one call is the late one. The second attempt has to find that withdrawal and report it
    // as its own success, without sending another.
    expect(backend.calls(REDEEM)).toHaveLength(1)
  })

  test('that is being sent during a reload gets time to arrive', async ({ page }) => {
    await page.clock.install()
    await openWithdrawal(page)
    await page.getByLabel('Cantidad de Fuegos *').fill('100')
    // A handler that neither continues nor aborts leaves the request hanging without an answer.
    await page.route('**/redeem-100-fire', () => undefined)
    const sent = page.waitForRequest('**/redeem-100-fire')
    await page.getByRole('button', { name: 'Confirmar Retiro' }).click()
    await confirmWithCode(page)
    // The page may only be left once the request is on its way, or there would be nothing to wait
    // for.
    await sent
    await page.goto('/profile?open=withdraw')
    await page.getByRole('button', { name: 'Comprobar ahora' }).click()
    // The list doesn't show the withdrawal yet, but it may still be under way, so the page must
    // not call it failed.
    await expect(page.getByText('Seguimos sin respuesta')).toBeVisible()
    // After 35 seconds without a trace, the page may say that it wasn't made.
    await page.clock.fastForward(35_000)
    await expect(page.getByText('La operación anterior no se realizó')).toBeVisible()
  })

  test("is not confused with another device's withdrawal", async ({ page, backend }) => {
    await openWithdrawal(page)
    await page.getByRole('button', { name: 'Confirmar Retiro' }).click()
    // Unlike a lost answer, this withdrawal is never carried out, so the list will not contain it.
    backend.failNext({ call: REDEEM, neverArrives: true, thenAwayFor: Infinity })
    await confirmWithCode(page)
    await expect(page.getByText('Aún no sabemos si se realizó')).toBeVisible()
    await expect(page.getByLabel('Cantidad de Fuegos *')).toBeDisabled()
    // The list has its newest entry first, which is why the new ones are put at its front.
    const earlier = backend.world.redeems[0]!
    const created_at = new Date().toISOString()
    // Both were made just now and come close: one is for 101 Fires instead of 100, the other has
    // the right amount but goes to bank 0102 instead of the saved 0134. Neither may count as the
    // lost withdrawal.
    backend.world.redeems.unshift(
      { ...earlier, created_at, fires_amount: 101 },
      { ...earlier, created_at, fires_amount: 100, order: { ...earlier.order, bank_code: '0102' } },
    )
    // Only after both entries are in place, so that the first list the page reads already has
    // them.
    backend.restoreNetwork()
    await page.evaluate(() => window.dispatchEvent(new Event('online')))
    await expect(page.getByText('La operación anterior no se realizó')).toBeVisible()
    // Once it is settled that nothing was paid, the form has to be free for another attempt.
    await page.getByRole('button', { name: 'Confirmar Retiro' }).click()
    await confirmWithCode(page)
    await expect(page.getByText('Solicitud de retiro creada exitosamente')).toBeVisible()
  })

  test('says what is missing before a code is sent, and wants a fresh one', async ({
    page,
    backend,
  }) => {
    await signInAs(page, 'luis')
    await page.goto('/profile?open=withdraw')
    const confirm = page.getByRole('button', { name: 'Confirmar Retiro' })
    await expect(
      page.getByText('Llega a 150 puntos de experiencia (120/150). O compra 3.000 🔥 en total.'),
    ).toBeVisible()
    await expect(confirm).toBeDisabled()

    const luis = backend.world.users.find(({ id }) => id === PEOPLE.luis.id)!
    // This changes the backend's own record. The page learns of it from the visit that follows.
    Object.assign(luis, { experience: 150, fires_balance: 1050 })
    await page.goto('/profile?open=withdraw')
    // 1001 and its fee make 1051.05, which is 1.05 more than the balance of 1050. The most that
    // fits is 1000, as it costs exactly 1050.
    await page.getByLabel('Cantidad de Fuegos *').fill('1001')
    await expect(page.getByText('Te faltan 1,05 🔥')).toBeVisible()
    await expect(page.getByText('Puedes retirar hasta 1.000 🔥.')).toBeVisible()
    await expect(confirm).toBeDisabled()
    // The dot separates thousands here, so this is one thousand and not one.
    await page.getByLabel('Cantidad de Fuegos *').fill('1.000')
    await page.getByLabel('Cédula').fill('V12000111')
    await page.getByLabel('Teléfono').fill('+584125550000')
    await page.getByLabel('Banco').selectOption('0102 - Venezuela')
    const panel = page.getByRole('region', { name: 'Verificación de seguridad' })
    const withdraw = async () => {
      await confirm.click()
      await confirmWithCode(page)
    }
    // The code itself is accepted, but the withdrawal is answered with the demand for one, so the
    // page has to start over with a fresh code.
    backend.failNext({
      call: 'POST /api/market/redeem-100-fire',
      status: 403,
      body: { error: 'Falta el código', requiresOtp: true },
    })
    await withdraw()
    await expect(page.getByText('Requiere verificación OTP para confirmar el retiro')).toBeVisible()

    const cancel = panel.getByRole('button', { name: 'Cancelar' })
    await cancel.click()
    // While the code is checked, the form can't be changed, but the withdrawal can be cancelled.
    let answer = () => {}
    // Each check of a code waits for this one promise. Once it is resolved, the held ones go on
    // and later ones pass at once.
    const answered = new Promise<void>((resolve) => (answer = resolve))
    await page.route('**/otp/verify', async (route) => {
      await answered
      await route.continue()
    })
    await withdraw()
    await expect(page.getByLabel('Banco')).toBeDisabled()
    // The check is still held back here. Cancelling has to unlock the form without waiting for it.
    await cancel.click()
    await expect(page.getByLabel('Banco')).toBeEnabled()
    await withdraw()
    // Closing the dialog differs from cancelling: the withdrawal goes on and a notice says so.
    await page.getByRole('button', { name: 'Cerrar' }).click()
    await expect(page.getByText('Tu retiro sigue en camino.')).toBeVisible()
    // Lets both held checks go, that of the cancelled withdrawal as well as that of the current
    // one.
    answer()
    await expect(page.getByText('Solicitud de retiro creada exitosamente')).toBeVisible()
    // One is the refused call from before and the other is the last withdrawal. The cancelled one
    // must not send any, even though its code was checked in the end.
    expect(backend.calls(REDEEM)).toHaveLength(2)
  })

  test("sends no code to a user who can't be reached or asks too often", async ({
    page,
    backend,
  }) => {
    await openWithdrawal(page)
    backend.failNext({ call: 'POST /api/auth/otp/request', status: 429 })
    await page.getByRole('button', { name: 'Confirmar Retiro' }).click()
    await expect(
      page.getByText('Demasiadas solicitudes. Intenta de nuevo en 1 hora.'),
    ).toBeVisible()

    const maria = backend.world.users.find(({ id }) => id === MARIA)!
    // With neither Telegram nor an e-mail, there is no way left to send a code.
    Object.assign(maria, { tg_id: null, email: null })
    await page.reload()
    await expect(page.getByLabel('Cédula')).toHaveValue('V18452310')
    const advice = page.getByText('Configura un email o vincula Telegram para recibir códigos OTP')
    // The advice is on the page once before the button is pressed, so only a second one shows that
    // the press was answered.
    await expect(advice).toHaveCount(1)
    await page.getByRole('button', { name: 'Confirmar Retiro' }).click()
    await expect(advice).toHaveCount(2)
    // The one request is that which was refused as one too many. The later press sent none.
    expect(backend.calls('POST /api/auth/otp/request')).toHaveLength(1)

    // Both forms that need a code lead to the field for the e-mail.
    const wayOut = page.getByRole('button', { name: 'Ir a Mis Datos → Contacto' })
    const email = page.getByLabel('Correo Electrónico')
    await wayOut.click()
    await expect(email).toBeVisible()
    await page.getByRole('tab', { name: 'Datos de Retiro' }).click()
    await wayOut.click()
    await expect(email).toBeVisible()
  })
})

test('the wallet address is shown and copied', async ({ page, context, backend }) => {
  // The test reads the clipboard itself, which the browser only allows with this permission.
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await signInAs(page, 'maria')
  await page.goto('/profile?open=receive')
  const { wallet_address } = backend.world.users.find(({ id }) => id === MARIA)!
  await expect(page.getByText(wallet_address!)).toBeVisible()
  await page.getByRole('button', { name: 'Copiar Dirección' }).click()
  await expect(page.getByText('Dirección copiada al portapapeles')).toBeVisible()
  // The notice alone would not prove that the right text was copied.
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(wallet_address)
  await page.getByRole('button', { name: 'Mostrar QR' }).click()
  await expect(page.getByRole('img', { name: 'Código QR de tu dirección' })).toBeVisible()
})

test.describe('buying experience', () => {
  test.beforeEach(async ({ page }) => {
    await signInAs(page, 'maria')
    await page.goto('/profile?open=buy_experience')
  })
  const points = (page: Page) => page.getByRole('textbox', { name: '¿Cuántos puntos' })

  test('costs Coins and Fires, once', async ({ page, backend }) => {
    await points(page).fill('5')
    // A point costs 50 Coins and 1 Fire, so five cost 250 and 5.
    await page.getByRole('button', { name: 'Comprar XP' }).click()
    await expect(page.getByText('Gastarás 250 coins y 5 fires para obtener 5 XP')).toBeVisible()
    await loseAnswer(page, '/api/experience/buy')
    await page.getByRole('button', { name: 'Confirmar' }).click()
    await expect(page.getByText('Con esta experiencia transforma tu camino..!')).toBeVisible()
    await expect(page.getByRole('dialog')).toBeHidden()
    expect(backend.calls('POST /api/experience/buy')).toHaveLength(1)
    // Maria began with 120 points, 2500 Coins and 500 Fires. A purchase made twice would show in
    // all three numbers.
    expect(backend.world.users.find(({ id }) => id === MARIA)).toMatchObject({
      experience: 125,
      coins_balance: 2250,
      fires_balance: 495,
    })
  })

  test('waits with a second purchase until the first is confirmed', async ({ page, backend }) => {
    await page.getByRole('button', { name: 'Comprar XP' }).click()
    // The purchase goes through, but the page can't learn of it before the network is back.
    backend.failNext({ call: 'POST /api/experience/buy', losesAnswer: true, thenAwayFor: Infinity })
    const confirm = page.getByRole('button', { name: 'Confirmar' })
    await confirm.click()
    await expect(page.getByText('Aún no sabemos si se realizó')).toBeVisible()
    await expect(confirm).toBeDisabled()
    backend.restoreNetwork()
    // A new load of another page has to remember the open purchase, find out how it ended and
    // report it, without sending it again.
    await page.goto('/lobby')
    await expect(page.getByText('Con esta experiencia transforma tu camino..!')).toBeVisible()
    expect(backend.calls('POST /api/experience/buy')).toHaveLength(1)
  })

  test('needs enough of both, and whole points', async ({ page }) => {
    // Fractions are dropped, so 2.7 counts as 2, and anything below one counts as 1. For 51 points
    // 2550 Coins are needed, 50 more than Maria has, while her 500 Fires are enough.
    for (const [typed, total] of [
      ['2.7', '+2'],
      ['-4', '+1'],
      ['0', '+1'],
      ['51', '+51'],
    ] as const) {
      await points(page).fill(typed)
      await expect(page.getByText(total, { exact: true })).toBeVisible()
    }
    await expect(page.getByText('Te faltan 50 coins')).toBeVisible()
    // Checked after the missing Coins have shown, so the page has already done its sums.
    await expect(page.getByText(/Te faltan .* fires/)).toBeHidden()
    await expect(page.getByRole('button', { name: 'Comprar XP' })).toBeDisabled()
  })
})

test.describe('payment links', () => {
  const openDialog = async (page: Page) => {
    await page.getByTitle('Botón principal QOR y usuarios conectados').click()
    await expect(page.getByRole('dialog', { name: 'Pagar con QR (Fuegos)' })).toBeVisible()
  }
  const link = (page: Page) => page.getByPlaceholder(/^https/)

  test.beforeEach(async ({ page }) => {
    await signInAs(page, 'maria')
    // What the main button does is read from a setting kept for each user. The init script writes
    // it before the page's own code runs, on every load.
    await page.addInitScript(
      (key) => localStorage.setItem(key, 'pay'),
      `green_button_action_${MARIA}`,
    )
    await page.goto('/lobby')
    await openDialog(page)
  })

  test('a typed link opens here or in a new tab, and can be opened again', async ({
    page,
    context,
  }) => {
    const use = page.getByRole('button', { name: 'Usar link' })
    await use.click()
    await expect(page.getByText('Pega el link de pago QR primero')).toBeVisible()
    // A well-formed address, but not one of a web page, so it has to be refused.
    await link(page).fill('mailto:ana@example.com')
    await use.click()
    await expect(page.getByText('Link de pago QR inválido')).toBeVisible()

    // A path of this site opens in the same tab and closes the dialog.
    await link(page).fill('/transport/pay/abc')
    await use.click()
    await expect(page).toHaveURL('/transport/pay/abc')
    await expect(page.getByRole('dialog')).toBeHidden()

    await page.goto('/lobby')
    await openDialog(page)
    // The route is set on the context, as one set on the page would not apply to the new tab.
    await context.route('https://otra.example/**', (route) => route.fulfill({ body: 'Otra' }))
    await link(page).fill('https://otra.example/482913')
    // Begins to wait before the click, or the tab could open unnoticed.
    const tab = context.waitForEvent('page')
    await use.click()
    await expect(await tab).toHaveURL('https://otra.example/482913')

    await openDialog(page)
    await expect(link(page)).toHaveValue('https://otra.example/482913')
    // The click has to select the whole old link, as the inserted text then replaces it instead of
    // being added to it.
    await link(page).click()
    await page.keyboard.insertText('/store/la-espiga')
    await expect(link(page)).toHaveValue('/store/la-espiga')
    const recent = page.getByRole('list', { name: 'Links recientes' }).getByRole('listitem')
    // The newest link comes first. The refused one is not in the list, nor is the one that was
    // typed but never opened.
    await expect(recent).toHaveText([/\/482913/, /\/transport\/pay\/abc/])
    await recent.nth(1).getByRole('button', { name: 'Abrir' }).click()
    await expect(page).toHaveURL('/transport/pay/abc')
  })

  test('a wallet address opens a transfer, and other text leads nowhere', async ({ page }) => {
    await link(page).fill('Pagar en caja')
    // Enter has to do the same as the button.
    await page.keyboard.press('Enter')
    await expect(page.getByText('Link de pago QR inválido')).toBeVisible()
    const address = walletOf(PEOPLE.carlos.id)
    await link(page).fill(address)
    await page.keyboard.press('Enter')
    await expect(page.getByLabel('Dirección de Billetera Destino')).toHaveValue(address)
    await page.getByRole('button', { name: 'Volver' }).click()
    await expect(link(page)).toBeVisible()
    // Neither the refused text nor the wallet address may be kept as a recent link.
    await expect(page.getByText('Links recientes')).toBeHidden()
  })

  test('the camera reads a short link and leads to its offer', async ({ page }) => {
    // The camera sees a printed code.
    const picture = await QRCode.toDataURL('https://q.example/305070', { width: 400 })
    await page.evaluate((src) => {
      // Stands in for the camera. The replacement lasts as long as this document, and the second
      // scan below uses it too.
      navigator.mediaDevices.getUserMedia = async () => {
        const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 })
        const image = Object.assign(new Image(), { src })
        await image.decode()
        const draw = () => {
          // The code is 400 wide and the canvas 640 by 480, so 120 and 40 put it in the middle.
          canvas.getContext('2d')!.drawImage(image, 120, 40)
          // A canvas stream gives a new picture only when something is drawn, so the drawing goes
          // on with each frame.
          requestAnimationFrame(draw)
        }
        draw()
        return canvas.captureStream()
      }
    }, picture)
    const foreign: string[] = []
    page.on('request', (request) => {
      // Collects the requests that go anywhere but to the local server. Data and blob addresses
      // never leave the browser.
      if (!/^(data|blob|http:\/\/localhost)/.test(request.url())) foreign.push(request.url())
    })
    await page.getByRole('button', { name: 'Escanear' }).click()
    await expect(page).toHaveURL('/store/la-espiga?offer_id=offer-cachitos')
    const scan = await page.evaluate(() => JSON.parse(localStorage.getItem('ogt_last_scan')!))
    expect(scan).toMatchObject({ offer_id: 'offer-cachitos', scope: 'store', short_code: '305070' })
    // The short link was understood from its number alone, without a visit to the site that it
    // names.
    expect(foreign).toEqual([])

    // An offer that was declined can still be taken on the page to which it has led.
    await page.getByRole('button', { name: 'Ahora no' }).click()
    await openDialog(page)
    await page.getByRole('button', { name: 'Escanear' }).click()
    await expect(page.getByRole('button', { name: 'Aprovechar' })).toBeVisible()
  })

  test('the Android shell reads codes with its own scanner', async ({ page }) => {
    await page.addInitScript(() => {
      // The first scan finds nothing. The second gives a text with words before the link and a
      // space in place of its last slash, which the page has to mend into /qr/ab12-cd34-ef56-7890.
      const scans = ['', `Pagar ${location.origin}/store/la-espiga/qr ab12-cd34-ef56-7890`]
      Object.assign(window, {
        androidBridge: {},
        Capacitor: {
          // Capacitor takes the page for its native app with these entries. The header announces
          // the scanner's method, and `nativePromise` answers each call with the next text.
          isNativePlatform: () => true,
          PluginHeaders: [
            {
              name: 'CapacitorBarcodeScanner',
              methods: [{ name: 'scanBarcode', rtype: 'promise' }],
            },
          ],
          nativePromise: async () => ({ ScanResult: scans.shift() }),
        },
      })
    })
    // The page was already loaded in `beforeEach`, so only a reload lets the init script take
    // effect.
    await page.reload()
    await openDialog(page)
    await page.getByRole('button', { name: 'Escanear' }).click()
    await expect(page.getByText('No se detectó ningún código QR válido')).toBeVisible()
    await page.getByRole('button', { name: 'Escanear' }).click()
    await expect(page).toHaveURL('/store/la-espiga/qr/ab12-cd34-ef56-7890')
  })

  test('the camera can be closed without closing the dialog', async ({ page }) => {
    await page.evaluate(() => {
      navigator.mediaDevices.getUserMedia = async () => {
        // An empty picture has no code to find, so the scanner stays open until the test closes
        // it.
        const canvas = document.createElement('canvas')
        canvas.getContext('2d')
        return canvas.captureStream()
      }
    })
    for (const close of [
      () => page.getByRole('button', { name: 'Cerrar escáner' }).click(),
      () => page.keyboard.press('Escape'),
    ]) {
      await page.getByRole('button', { name: 'Escanear' }).click()
      await expect(page.getByText('Apunta la cámara al código QR.')).toBeVisible()
      await close()
      // The notice from the first round may still be showing in the second, so there can be more
      // than one.
      await expect(page.getByText('No se detectó ningún código QR válido').first()).toBeVisible()
      await expect(page.getByText('Apunta la cámara al código QR.')).toBeHidden()
      // This button belongs to the dialog, so Escape closed only the scanner above it.
      await expect(page.getByRole('button', { name: 'Escanear' })).toBeVisible()
    }
  })
})
