/*
 * These tests exercise the dialog in which users change their own data: profile, e-mail, phone,
 * recovery answer, payout account, Telegram, identity papers and the deletion of the account. They
 * act in the browser, then compare the screen with the test backend's records and its log of
 * calls. The backend's world can be changed directly, which plays the part of another device, and
 * single calls can be made to fail. Much of the effort goes into interruptions: a reload, a lost
 * answer, a changed record or a closed form must neither lose typed data nor overwrite newer data.
 * Steps after a reload often don't open the dialog, because a pending step has to bring it back.
 */
import AxeBuilder from '@axe-core/playwright'
import type { Page } from '@playwright/test'
import { ONE_TIME_CODE } from '../backend/accounts/signIn.ts'
import { latestVerification } from '../backend/profile/kyc.ts'
import type { Backend } from '../backend/server/backend.ts'
import { PASSWORD, PEOPLE, type PersonName } from '../backend/server/people.ts'
import { vanish } from '../scripts/try/apps.ts'
import { expect, passTimeUntil, putAway, signInAs, test } from './app.ts'

// This is a small phone with its keyboard open.
test.use({ viewport: { width: 360, height: 400 } })

const MARIA = `/api/profile/${PEOPLE.maria.id}`

/**
 * This is the backend's own record and not a copy. Tests read it to see what was saved, and write
 * to it to change data behind the page's back.
 */
const stored = (backend: Backend, name: PersonName) =>
  backend.world.users.find(({ id }) => id === PEOPLE[name].id)!
const dialog = (page: Page) => page.getByRole('dialog', { name: 'Mis Datos' })
/**
 * Looks in whichever dialog is open, since a password question is a dialog of its own. The exact
 * name matters: "Guardar" would otherwise also match "Guardar Cambios".
 */
const button = (page: Page, name: string) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true })
const showTab = (page: Page, name: string) => page.getByRole('tab', { name }).click()
const said = (page: Page, text: string | RegExp) => expect(page.getByText(text)).toBeVisible()
const open = (page: Page) => page.getByRole('button', { name: 'Mis Datos' }).click()

async function visit(page: Page, name: PersonName) {
  await signInAs(page, name)
  await page.goto('/profile')
  await expect(page.getByRole('button', { name: 'Mis Datos' })).toBeVisible()
}
async function openOn(page: Page, name: PersonName, tab: string) {
  await visit(page, name)
  await open(page)
  await showTab(page, tab)
}
/**
 * Waits until the dialog is gone, so the next click can't meet the closing one. If a question held
 * it open, this would fail here.
 */
async function closeAndOpen(page: Page) {
  await button(page, 'Cerrar').click()
  await expect(dialog(page)).toBeHidden()
  await open(page)
}
async function confirmPassword(page: Page, password = PASSWORD) {
  await page.getByLabel('Contraseña Actual').fill(password)
  await button(page, 'Confirmar').click()
}

test.describe('profile and contact', () => {
  test('a taken nickname prevents saving, and a refused save keeps the changes', async ({
    page,
    backend,
  }) => {
    // The slash and question mark would change the meaning of a web address if they were not
    // encoded. The other user's spelling differs in case, so the comparison must ignore case as
    // well.
    stored(backend, 'luis').nickname = 'Rey/Bingo?'
    await openOn(page, 'maria', 'Perfil')
    await page.getByLabel('Nombre para Mostrar').fill('María P.')
    await page.getByLabel('Alias').fill('rey/bingo?')
    await said(page, '✗ Este alias ya está en uso')
    await expect(button(page, 'Guardar Cambios')).toBeDisabled()
    await page.getByLabel('Alias').fill('Reina')
    await said(page, '✓ Disponible')

    // The e-mail changes on another device.
    stored(backend, 'maria').email = 'nueva@example.com'
    backend.failNext({ call: `PUT ${MARIA}/update-profile`, status: 500 })
    // The first save is refused and the second succeeds without anything typed again, so the form
    // must have kept the changes.
    await button(page, 'Guardar Cambios').click()
    await said(page, 'Error al actualizar perfil')
    await button(page, 'Guardar Cambios').click()
    await expect(dialog(page)).toBeHidden()
    // The e-mail is the one from the other device: saving the name and alias must not write back
    // the older address that the form had read.
    expect(stored(backend, 'maria')).toMatchObject({
      display_name: 'María P.',
      nickname: 'Reina',
      email: 'nueva@example.com',
    })
  })

  test('nothing is saved before the record was read, and typed text stays', async ({
    page,
    backend,
  }) => {
    await visit(page, 'maria')
    // Changed after the page has loaded, so the new text can reach the form just by a fresh read
    // of the record when the dialog opens.
    stored(backend, 'maria').bio = 'Escrita en otro teléfono'
    await page.route(`**${MARIA}`, (route) => route.abort())
    await open(page)
    await page.getByLabel('Nombre para Mostrar').fill('María P.')
    // As long as the record couldn't be read, saving stays off, since it might replace data the
    // user has never seen.
    await expect(button(page, 'Guardar Cambios')).toBeDisabled()
    await page.unrouteAll()
    await button(page, 'Reintentar').click()
    // The retry fills in the fields that were not touched; the name typed in the meantime stays,
    // as the checks below show.
    await expect(page.getByLabel('Biografía')).toHaveValue('Escrita en otro teléfono')

    await showTab(page, 'Privacidad')
    const questions: string[] = []
    page.on('dialog', (question) => {
      // push returns the new length, so the first question gives 1 and is refused, and the second
      // gives 2 and is accepted.
      void (questions.push(question.message()) < 2 ? question.dismiss() : question.accept())
    })
    // The change was made on another tab, yet closing from this one must still ask.
    await button(page, 'Cerrar').click()
    await showTab(page, 'Perfil')
    await expect(page.getByLabel('Nombre para Mostrar')).toHaveValue('María P.')
    await closeAndOpen(page)
    // After consent the typed name is gone and the stored one is back. Exactly two questions in
    // all means that reopening asks nothing.
    await expect(page.getByLabel('Nombre para Mostrar')).toHaveValue('María Pérez')
    expect(questions).toEqual(Array(2).fill('¿Deseas salir sin guardar los cambios?'))
  })

  test('a new e-mail needs the password, and an account without one sets it first', async ({
    page,
    backend,
  }) => {
    const maria = stored(backend, 'maria')
    // With no password there is nothing to confirm the new address with, so the app has to have
    // one set first.
    maria.password = null
    await openOn(page, 'maria', 'Contacto')
    await page.getByLabel('Correo Electrónico').fill('primera@example.com')
    await button(page, 'Guardar Cambios').click()
    await said(page, 'Por seguridad, establece una contraseña antes de cambiar tu email')
    const first = page.getByRole('dialog', { name: 'Establecer Contraseña' })
    // The exact match is needed because "Contraseña" is also part of "Confirmar Contraseña".
    for (const name of ['Contraseña', 'Confirmar Contraseña'])
      await first.getByLabel(name, { exact: true }).fill(PASSWORD)
    await button(page, 'Establecer').click()
    // The password just set is then asked for like any other, and the address typed at the start
    // is saved without being entered again.
    await confirmPassword(page)
    await expect(page.getByRole('dialog')).toHaveCount(0)
    expect(maria.email).toBe('primera@example.com')

    await open(page)
    await page.getByLabel('Correo Electrónico').fill('nueva@example.com')
    await button(page, 'Guardar Cambios').click()
    await confirmPassword(page, 'equivocada')
    await expect(page.getByText('Contraseña incorrecta').first()).toBeVisible()
    expect(maria.email).toBe('primera@example.com')
    // A wrong password leaves the question open and the address unchanged, so a second try is
    // enough.
    await confirmPassword(page)
    await expect(page.getByRole('dialog')).toHaveCount(0)
    expect(maria.email).toBe('nueva@example.com')
  })
})

test('a phone number is linked by the code sent to it, even after a reload', async ({
  page,
  backend,
}) => {
  await openOn(page, 'maria', 'Teléfono')
  await expect(button(page, 'Cambiar')).toBeDisabled()
  // Without the leading 0 or +58 the number is refused. With the 0 it is accepted and stored in
  // international form: 04125550123 becomes +584125550123.
  await page.getByLabel('Número de Teléfono').fill('4125550123')
  await button(page, 'Cambiar').click()
  await said(page, 'Formato inválido. Usa 0412... o +58412...')
  await page.getByLabel('Número de Teléfono').fill('04125550123')
  // The request reaches the backend but its answer is lost. The code may already be on its way, so
  // the app must still offer the field for it.
  backend.failNext({ call: 'POST /api/auth/otp/phone/request', losesAnswer: true })
  await button(page, 'Cambiar').click()
  await confirmPassword(page)
  await page.getByLabel('Código de Verificación SMS').fill('999999')
  await button(page, 'Verificar').click()
  await said(page, 'Código inválido o expirado')

  await closeAndOpen(page)
  // The phone drops the page while its owner reads the message.
  await page.reload()
  // The dialog isn't opened here: after the reload it must come back by itself with the field for
  // the pending code.
  await page.getByLabel('Código de Verificación SMS').fill(ONE_TIME_CODE)
  await button(page, 'Verificar').click()
  await expect(dialog(page).getByText('+584125550123')).toBeVisible()
  expect(stored(backend, 'maria').phone).toBe('+584125550123')
})

test('a new recovery answer needs the password, which is forgotten when the dialog closes', async ({
  page,
  backend,
}) => {
  await openOn(page, 'maria', 'Seguridad')
  await button(page, 'Cambiar Respuesta').click()
  // A locator is looked up anew at each use, so it still works after the dialog was closed and
  // reopened.
  const password = page.getByLabel('Confirma con tu Clave Actual')
  await page.getByLabel('Pregunta de Seguridad').fill('¿Tu playa favorita?')
  await page.getByLabel('Nueva Respuesta').fill(' Choroní ')
  await password.fill(PASSWORD)
  await closeAndOpen(page)
  await expect(password).toHaveValue('')

  // Question and answer aren't typed again after reopening, yet they are the ones saved below. So
  // closing forgets the password but keeps the other two.
  await password.fill('equivocada')
  await button(page, 'Guardar').click()
  await said(page, 'Contraseña incorrecta')
  await password.fill(PASSWORD)
  await button(page, 'Guardar').click()
  await expect(dialog(page)).toBeHidden()
  await open(page)
  await said(page, 'Pregunta actual: ¿Tu playa favorita?')
  // The answer was typed with a space on both sides and is stored without them.
  expect(stored(backend, 'maria').security_answer).toBe('Choroní')
})

test('after a first password, only a saved recovery answer leads out', async ({
  page,
  backend,
}) => {
  const maria = stored(backend, 'maria')
  // An account with neither a password nor a recovery answer, so that setting the first leads
  // straight to the second.
  Object.assign(maria, { password: null, security_answer: null, security_question: null })
  await visit(page, 'maria')
  await page.getByRole('button', { name: 'Cambiar Contraseña' }).click()
  const newPassword = page.getByRole('dialog').locator('input[type=password]')
  await newPassword.first().fill(PASSWORD)
  await newPassword.last().fill(PASSWORD)
  await page.keyboard.press('Enter')

  await page.getByLabel('Nueva Respuesta').fill('canela')
  // Escape would normally close a dialog; here it must be answered with the reason why the answer
  // can't be skipped.
  await page.keyboard.press('Escape')
  await said(page, 'Debes configurar tu respuesta de seguridad para continuar')
  await page.getByLabel('Confirma con tu Clave Actual').fill(PASSWORD)
  await button(page, 'Guardar').click()
  await expect(dialog(page)).toBeHidden()
  // No question was typed, so the request carries just the answer and the password.
  expect(backend.calls('POST /api/auth/update-security-answer')[0]!.body).toEqual({
    new_security_answer: 'canela',
    current_password: PASSWORD,
  })
})

test.describe('payout data', () => {
  const SAVE = `PUT ${MARIA}/payout-data`
  const saveWithCode = async (page: Page, code = ONE_TIME_CODE) => {
    await page.getByLabel('Código OTP (6 dígitos)').fill(code)
    await button(page, 'Verificar y Guardar').click()
  }

  test('are changed as a whole with a code, and the next withdrawal suggests them', async ({
    page,
    backend,
  }) => {
    await visit(page, 'maria')
    // The first read of the payout data fails. The fields stay locked until a retry succeeds, so
    // nobody edits a form that doesn't show what is stored.
    backend.failNext({ call: `GET ${MARIA}/payout-data`, status: 500 })
    await open(page)
    await showTab(page, 'Datos de Retiro')
    await expect(page.getByLabel('Banco', { exact: true })).toBeDisabled()
    await button(page, 'Reintentar').click()
    await page.getByLabel('Banco', { exact: true }).selectOption('0105')
    await button(page, 'Solicitar código OTP').click()
    await saveWithCode(page, '999999')
    await said(page, 'Código inválido o expirado')

    await page.getByLabel('Número de Cuenta').fill('01050000000000000001')
    // A code was asked for the data as they stood then. Editing them hides its field, and a new
    // code has to be requested.
    await expect(page.getByLabel('Código OTP (6 dígitos)')).toBeHidden()
    await button(page, 'Solicitar código OTP').click()
    backend.failNext({ call: SAVE, status: 500 })
    await saveWithCode(page)
    await said(page, 'Error al guardar datos')
    // The phone number changes on another device.
    backend.world.payoutData.get(PEOPLE.maria.id)!.payout_phone = '+584145550199'
    // The code was accepted before the save failed, so the same button now repeats just the save.
    // The two verify calls counted below are the wrong code and the right one; the repetition adds
    // none.
    await button(page, 'Verificar y Guardar').click()
    await said(page, 'Datos de retiro guardados exitosamente')
    await expect(button(page, 'Solicitar código OTP')).toBeDisabled()
    expect(backend.calls('POST /api/auth/otp/verify')).toHaveLength(2)
    // The bank's code, its name and the account change together, while the phone number keeps the
    // value from the other device, because it wasn't edited here.
    expect(backend.world.payoutData.get(PEOPLE.maria.id)).toEqual({
      payout_cedula: 'V18452310',
      payout_phone: '+584145550199',
      payout_bank_code: '0105',
      payout_bank_name: 'Mercantil',
      payout_bank_account: '01050000000000000001',
      payout_usdt_tron: '',
    })

    // Another device saves another bank while the account number is corrected here.
    const saved = backend.world.payoutData.get(PEOPLE.maria.id)!
    // Only the account number is typed here, but the bank shown beside it is saved with it.
    // Otherwise the number for 0105 would end up under the other device's 0134.
    Object.assign(saved, { payout_bank_code: '0134', payout_bank_name: 'Banesco' })
    await page.getByLabel('Número de Cuenta').fill('01050000000000000002')
    await button(page, 'Solicitar código OTP').click()
    await saveWithCode(page)
    await expect
      .poll(() => backend.world.payoutData.get(PEOPLE.maria.id))
      .toMatchObject({ payout_bank_code: '0105', payout_bank_account: '01050000000000000002' })

    await page.goto('/profile?open=withdraw')
    await expect(page.getByRole('combobox', { name: 'Banco' })).toHaveValue('0105')

    // A withdrawal that waits for its code uses the new account if the payout data change
    // meanwhile.
    const withdrawAgain = async () => {
      await page.getByTitle('Ver historial de fuegos').click()
      await page.getByRole('button', { name: /^Retirar/ }).click()
    }
    // The banks alternate, 0105 to 0102 and back to 0105, because a code can't be requested for
    // unchanged payout data. The first pass stays in the same page; the second loads it anew, so a
    // withdrawal kept beyond the page's life is covered too.
    for (const [isDropped, bank] of [
      [false, '0102'],
      [true, '0105'],
    ] as const) {
      // The withdrawal gets a third bank, different from both saved ones, so the later check can
      // tell a fresh suggestion from a leftover choice.
      await page.getByRole('combobox', { name: 'Banco' }).selectOption('0134')
      await button(page, 'Confirmar Retiro').click()
      await expect(page.getByPlaceholder('000000')).toBeVisible()
      await button(page, 'Cerrar').click()
      if (isDropped) {
        await putAway(page)
        await page.goto('/profile')
      }
      await open(page)
      await showTab(page, 'Datos de Retiro')
      await page.getByLabel('Banco', { exact: true }).selectOption(bank)
      await button(page, 'Solicitar código OTP').click()
      await saveWithCode(page)
      await said(page, 'Datos de retiro guardados exitosamente')
      await button(page, 'Cerrar').click()
      await withdrawAgain()
      await expect(page.getByRole('combobox', { name: 'Banco' })).toHaveValue(bank)
      // The waiting code belonged to the withdrawal to the old account, so the form must be back
      // at its start and not ask for that code.
      await expect(page.getByPlaceholder('000000')).toBeHidden()
    }

    // The withdrawal's form is kept when it closes, but a deleted bank is not.
    await button(page, 'Cerrar').click()
    backend.world.payoutData.get(PEOPLE.maria.id)!.payout_bank_code = ''
    await withdrawAgain()
    await expect(page.getByRole('combobox', { name: 'Banco' })).toHaveValue('')
  })

  test('half-typed data are kept, but do not replace what another device has saved', async ({
    page,
    backend,
  }) => {
    await openOn(page, 'maria', 'Perfil')
    await page.getByLabel('Nombre para Mostrar').fill('María P.')
    await showTab(page, 'Datos de Retiro')
    await expect(button(page, 'Solicitar código OTP')).toBeDisabled()
    // Both values are incomplete on purpose: unfinished text has to outlast the page too, even
    // though it couldn't be saved yet.
    await page.getByLabel('Cédula').fill('V1845231')
    await page.getByLabel('Número de Cuenta').fill('01020000')
    // The phone drops the page while its owner is in the bank's application.
    await putAway(page)
    await page.reload()
    // The account now has two candidates, the half-typed number and one saved since. The identity
    // number has changed just here.
    backend.world.payoutData.get(PEOPLE.maria.id)!.payout_bank_account = '01340000000000000009'
    await open(page)
    await expect(page.getByLabel('Nombre para Mostrar')).toHaveValue('María P.')
    await said(page, 'Con los cambios que no guardaste')
    await showTab(page, 'Datos de Retiro')
    // A typed value is restored only while the saved value under it is the same as before. The
    // account therefore shows the other device's number, while the untouched identity number keeps
    // the typed text.
    await expect(page.getByLabel('Número de Cuenta')).toHaveValue('01340000000000000009')
    await expect(page.getByLabel('Cédula')).toHaveValue('V1845231')
    await said(page, 'Con los cambios que no guardaste')
    // An emptied field stays empty, with the hint that it is not saved yet.
    await page.getByLabel('Cédula').fill('')
    await putAway(page)
    await page.reload()
    await open(page)
    await showTab(page, 'Datos de Retiro')
    // An empty text is a change like any other and must not be mistaken for "nothing typed", which
    // would bring the stored value back.
    await expect(page.getByLabel('Cédula')).toHaveValue('')
    await said(page, 'Con los cambios que no guardaste')
    // An account saved on another device also replaces one that waits for its code here, bank
    // included.
    await page.getByLabel('Banco', { exact: true }).selectOption('0102')
    await page.getByLabel('Número de Cuenta').fill('01020000000000000003')
    await button(page, 'Solicitar código OTP').click()
    await expect(page.getByLabel('Código OTP (6 dígitos)')).toBeVisible()
    await putAway(page)
    backend.world.payoutData.get(PEOPLE.maria.id)!.payout_bank_account = '01340000000000000010'
    await page.reload()
    await expect(page.getByLabel('Número de Cuenta')).toHaveValue('01340000000000000010')
    // Just the account number changed on the other device, yet the bank chosen here is dropped
    // too: the two are restored or discarded as a pair. The emptied identity number isn't part of
    // it and stays empty.
    await expect(page.getByLabel('Banco', { exact: true })).toHaveValue('0134')
    await expect(page.getByLabel('Cédula')).toHaveValue('')
  })

  test('can be saved for the first time, after too many codes, and if the answer gets lost', async ({
    page,
    backend,
  }) => {
    // Not found means here that no payout data exist yet. Unlike the error 500 above, it must
    // leave the form usable.
    backend.failNext({ call: `GET ${MARIA}/payout-data`, status: 404 })
    await openOn(page, 'maria', 'Datos de Retiro')
    // The small t brings up the hint, but doesn't prevent asking for a code or saving, as the rest
    // of the test shows.
    await page.getByLabel('Billetera USDT').fill('tWallet')
    await said(page, 'Las direcciones TRON empiezan con T')
    // The header gives seconds: 3600 of them are announced as 1 hour.
    const headers = { 'retry-after': '3600' }
    backend.failNext({ call: 'POST /api/auth/otp/request', status: 429, headers })
    await button(page, 'Solicitar código OTP').click()
    await said(page, 'Demasiadas solicitudes. Intenta de nuevo en 1 hora.')
    // The refusal concerns the codes, so the mark on window that a general limit would set must
    // stay unset. The next request is made at once and goes through.
    expect(await page.evaluate(() => window.__RATE_LIMIT_UNTIL__)).toBeFalsy()

    await button(page, 'Solicitar código OTP').click()
    const code = page.getByLabel('Código OTP (6 dígitos)')
    await expect(code).toBeVisible()
    // The phone drops the page while its owner reads the code in another app.
    await page.reload()
    // The form and its code field return without the dialog being opened, and with the wallet that
    // was typed.
    await expect(code).toBeVisible()
    await expect(page.getByLabel('Billetera USDT')).toHaveValue('tWallet')
    backend.failNext({ call: SAVE, losesAnswer: true })
    await saveWithCode(page)
    await said(page, 'Datos de retiro guardados exitosamente')
    // The answer to the save was lost, yet success is reported after a single save, so the app
    // found out by other means than sending it again.
    expect(backend.calls(SAVE)).toHaveLength(1)
    // One request was refused for being too many and one was answered; the reload in between must
    // not ask for another code.
    expect(backend.calls('POST /api/auth/otp/request')).toHaveLength(2)
  })
})

test('a code that arrives after the form was closed does not offer to save an empty one', async ({
  page,
}) => {
  await openOn(page, 'maria', 'Datos de Retiro')
  // Starts listening before the click, so the request can't slip by unnoticed.
  const held = page.waitForRequest('**/otp/request')
  let release!: () => void
  // A promise that the test settles itself: the request for the code is held until release is
  // called, after the form was closed and reopened.
  const closed = new Promise<void>((resolve) => (release = resolve))
  await page.route('**/otp/request', (route) => closed.then(() => route.continue()))
  await page.getByLabel('Número de Cuenta').fill('01020000000000000001')
  await button(page, 'Solicitar código OTP').click()
  // The request has to be under way before the form closes; otherwise there would be no late
  // answer to test.
  await held
  await closeAndOpen(page)
  release()
  await said(page, 'Código enviado por Telegram')
  // The button still asks for a code and is off, since the reopened form has no changes. The late
  // code must not turn it into the one that verifies and saves.
  await expect(button(page, 'Solicitar código OTP')).toBeDisabled()
})

test.describe('Telegram', () => {
  const startLinking = async (page: Page, backend: Backend) => {
    await button(page, 'Vincular Telegram').click()
    await confirmPassword(page)
    await said(page, 'Esperando vinculación...')
    // From here on the test decides when the bot confirms.
    backend.world.botLinks.clear()
  }

  test('is unlinked with the password, and linked through the bot', async ({ page, backend }) => {
    // The clock has to be installed before the page loads, so that the timers the page uses to
    // wait for the bot can be moved forward by the test.
    await page.clock.install()
    await openOn(page, 'maria', 'Telegram')
    await button(page, 'Desvincular Telegram').click()
    await confirmPassword(page)
    await startLinking(page, backend)
    await expect(page.getByRole('link', { name: 'Abrir Bot' })).toHaveAttribute('href', /start=/)
    // Putting the entry back lets the bot confirm; until then the page had nothing to find.
    backend.world.botLinks.set(PEOPLE.maria.id, 0)
    await passTimeUntil(page, page.getByText('Telegram Vinculado', { exact: true }))
    await expect(page.getByRole('dialog', { name: 'Vincular Telegram' })).toBeHidden()
    // However often the page looks for the confirmation, the link itself is requested once.
    expect(backend.calls(`POST ${MARIA}/link-telegram`)).toHaveLength(1)
  })

  test('is found linked after a late return from there', async ({ page, backend }) => {
    await page.clock.install()
    await openOn(page, 'luis', 'Telegram')
    await startLinking(page, backend)
    // 301 seconds, one more than five minutes, after which the page has given up waiting.
    await page.clock.fastForward(301_000)
    await expect(page.getByText('Esperando vinculación...')).toBeHidden()
    stored(backend, 'luis').tg_id = 700200
    // Imitates the return to the page. This event has to make the app look once more, since its
    // own waiting is over.
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
    await said(page, '¡Telegram vinculado exitosamente!')
  })

  test('can be linked by typing its id, which has to be a free number', async ({
    page,
    backend,
  }) => {
    await openOn(page, 'luis', 'Telegram')
    await startLinking(page, backend)
    await showTab(page, 'Manual')
    // In order: text that isn't a number, an id that belongs to another account, and a free one.
    // Each failure must leave the field usable for the next try.
    for (const [id, outcome] of [
      ['70a', 'ID de Telegram inválido'],
      ['700100', /ya está vinculado a otra cuenta.*abre TarvoQOR dentro de Telegram/],
      ['700200', 'ID: 700200'],
    ] as const) {
      await page.getByLabel('Tu Telegram ID').fill(id)
      await page.getByLabel('Tu Telegram ID').press('Enter')
      await said(page, outcome)
    }
  })
})

test.describe('identity papers', () => {
  // The file name has no extension, so the app can judge the kind of file just by the given type.
  const pick = (page: Page, label: string, mimeType: string, buffer: Buffer) =>
    page.getByLabel(label).setInputFiles({ name: 'foto', mimeType, buffer })
  /** A picture as large as a phone's camera makes it. */
  const cameraPhoto = async (page: Page) => {
    const dataUrl = await page.evaluate(() => {
      const canvas = Object.assign(document.createElement('canvas'), { width: 4000, height: 3000 })
      canvas.getContext('2d')!.fillRect(0, 0, 1000, 1000)
      return canvas.toDataURL('image/jpeg')
    })
    // The 6,000,000 bytes after the end of the JPEG are ignored when it is decoded, but push the
    // file above the 5 MB limit. It can be accepted only if the app makes it smaller first.
    return Buffer.concat([Buffer.from(dataUrl.split(',')[1]!, 'base64'), Buffer.alloc(6_000_000)])
  }

  test('a rejected user reads why, loses no picture and gets verified', async ({
    page,
    backend,
  }) => {
    await openOn(page, 'sofia', 'Verificación')
    await said(page, 'Motivo: La foto de la cédula está borrosa')
    const photo = await cameraPhoto(page)
    // The page is hidden while the photo is being read: the camera is open for the next one.
    await putAway(page)
    await pick(page, 'Cédula (frontal)', 'image/jpeg', photo)
    // The width is halved from 4000 to 2000, which shows that the picture was scaled down before
    // it was kept.
    await expect(page.getByAltText('Frontal')).toHaveJSProperty('naturalWidth', 2000)
    // Refuses to leave, so the dialog stays open with the picture in it.
    page.once('dialog', (question) => void question.dismiss())
    await button(page, 'Cerrar').click()
    await page.getByRole('tab', { name: 'Perfil' }).click()
    await page.getByRole('tab', { name: 'Verificación' }).click()
    await expect(page.getByAltText('Frontal')).toBeVisible()
    // A cheap phone drops the page while its camera is open.
    await page.evaluate(vanish)
    await page.reload()
    // The picture is back after the reload without the dialog being opened or the file picked
    // again.
    await expect(page.getByAltText('Frontal')).toBeVisible()
    // The content is still a JPEG, so the refusal follows from the declared type. The earlier
    // picture stays in place, as the sending below needs it.
    await pick(page, 'Cédula (frontal)', 'image/gif', photo)
    await said(page, 'Formato no válido (usa JPG, PNG o WebP)')
    // One byte more than 5 × 1024 × 1024. These zeros are no picture, so unlike the large photo
    // they can't be made smaller.
    await pick(page, 'Selfie con tu rostro', 'image/png', Buffer.alloc(5_242_881))
    await said(page, 'Máximo 5MB')
    const send = button(page, 'Enviar documentos para revisión')
    // The front alone isn't enough; the selfie is needed as well, while the back may be missing
    // and is sent as null.
    await expect(send).toBeDisabled()
    await pick(page, 'Selfie con tu rostro', 'image/jpeg', photo)

    backend.failNext({ call: 'POST /api/kyc/upload', neverArrives: true })
    await send.click()
    await said(page, 'Error al enviar documentos')
    // The extraction of the data fails although the upload works. The papers still count as sent,
    // and the extraction can be started again by its own button.
    backend.failNext({ call: 'POST /api/kyc/ocr-extract', status: 500 })
    await send.click()
    await said(page, '87%')
    expect(backend.calls('POST /api/kyc/upload').at(-1)!.body.documentBack).toBeNull()
    await button(page, 'Extraer datos con IA').click()
    await said(page, 'V-20123456')

    // The number of status calls so far depends on the steps before, so the test compares with a
    // count taken here: one click, one more call.
    const before = backend.calls('GET /api/kyc/status').length
    await button(page, 'Actualizar estado').click()
    await expect.poll(() => backend.calls('GET /api/kyc/status').length).toBe(before + 1)
    await said(page, 'Verificación en proceso')
    const { id } = latestVerification(backend.world, PEOPLE.sofia.id)!
    // The approval goes straight to the backend as an administrator. Nothing is clicked in the
    // page afterwards, so it has to notice the new status by itself.
    await page.request.post(`/api/kyc/admin/${id}/approve`, {
      headers: { authorization: 'Bearer token-admin' },
    })
    await said(page, 'Identidad verificada')
  })
})

test('a deletion asks twice, and signs out every device', async ({ page, browser, backend }) => {
  // A new browser context has its own storage, so it acts as a second device with a session of its
  // own.
  const otherDevice = await (await browser.newContext()).newPage()
  await visit(otherDevice, 'sofia')
  await openOn(page, 'sofia', 'Verificación')
  // An unsent photo does not make the deletion ask a third time.
  const picture = { name: 'foto', mimeType: 'image/png', buffer: await page.screenshot() }
  await page.getByLabel('Selfie con tu rostro').setInputFiles(picture)
  await showTab(page, 'Privacidad')
  const about = { display_name: 'Sofía', avatar_url: null, addedAt: '2026-12-01T12:00:00Z' }
  const account = { id: PEOPLE.sofia.id, username: 'sofia', ...about }
  await page.evaluate(
    (list) => localStorage.setItem('tq_accounts', list),
    JSON.stringify([{ ...account, token: 'token-sofia' }]),
  )
  await expect(button(page, 'Eliminar mi cuenta')).toBeDisabled()
  // Allows for any balance in the local notation, such as 1.250,50.
  const loss = /Tienes [\d.]+,\d\d 🔥: retíralos o envíalos antes, o se pierden\./
  await expect(dialog(page)).toContainText(loss)
  // Small letters and spaces around the word are accepted; the button becomes usable.
  await page.getByPlaceholder('ELIMINAR').fill(' eliminar ')
  await button(page, 'Eliminar mi cuenta').click()
  // No listener was set yet, so Playwright dismissed the question, and nothing may have been sent.
  expect(backend.calls('DELETE')).toHaveLength(0)

  page.on('dialog', (question) => {
    // Each question from here on must name the loss. One about the unsent photo would have another
    // text and fail.
    expect(question.message()).toMatch(loss)
    void question.accept()
  })
  await button(page, 'Eliminar mi cuenta').click()
  await expect(page).toHaveURL('/login')
  await said(page, 'Tu cuenta fue eliminada correctamente')
  // The session is gone from storage. The account stays in the list of known ones, but without its
  // token.
  expect(
    await page.evaluate(() =>
      ['token', 'user', 'tq_accounts'].map((key) => localStorage.getItem(key)),
    ),
  ).toEqual([null, null, JSON.stringify([account])])

  await otherDevice.reload()
  await expect(otherDevice).toHaveURL(/\/login/)
})

test("an owner is warned of a store's Fires and of an open raffle before deleting the account", async ({
  page,
}) => {
  await openOn(page, 'luis', 'Privacidad')
  await expect(dialog(page)).toContainText('Retira antes los Fuegos de Panadería La Espiga')
  // Stops at the opening quotation mark, so the raffle's title doesn't matter.
  await expect(dialog(page)).toContainText('Sortea o cancela antes tu rifa "')
})

test('a change whose answer got lost is found and reported as done', async ({ page, backend }) => {
  // The change is made, but the page isn't told. The opposite case, neverArrives, leaves the
  // backend untouched. To the page both look like a broken connection, so it has to look up which
  // one happened.
  const losing = (call: string) => backend.failNext({ call, losesAnswer: true })
  await openOn(page, 'sofia', 'Perfil')
  await page.getByLabel('Alias').fill('Sofi ')
  // The call is given by its beginning and also covers longer paths, such as the one that ends in
  // the user's id and update-profile.
  backend.failNext({ call: 'PUT /api/profile', neverArrives: true })
  await button(page, 'Guardar Cambios').click()
  // Nothing was changed, so this has to be reported as an error and not mistaken for a lost
  // answer.
  await said(page, 'Error al actualizar perfil')
  losing('PUT /api/profile')
  await button(page, 'Guardar Cambios').click()
  await said(page, 'Perfil actualizado exitosamente')

  await open(page)
  await showTab(page, 'Teléfono')
  await page.getByLabel('Número de Teléfono').fill('04149998877')
  await button(page, 'Cambiar').click()
  await confirmPassword(page)
  await page.getByLabel('Código de Verificación').fill(ONE_TIME_CODE)
  losing('POST /api/auth/otp/phone/verify')
  await button(page, 'Verificar').click()
  await said(page, 'Teléfono verificado y vinculado')

  await showTab(page, 'Verificación')
  // A screenshot is a convenient source of a real PNG, which the app can decode.
  const picture = { name: 'foto', mimeType: 'image/png', buffer: await page.screenshot() }
  await page.getByLabel('Cédula (frontal)').setInputFiles(picture)
  await page.getByLabel('Selfie con tu rostro').setInputFiles(picture)
  losing('POST /api/kyc/upload')
  await button(page, 'Enviar documentos para revisión').click()
  await said(page, '87%')

  await showTab(page, 'Privacidad')
  await page.getByPlaceholder('ELIMINAR').fill('ELIMINAR')
  page.on('dialog', (question) => void question.accept())
  backend.failNext({ call: 'DELETE /api/profile', neverArrives: true })
  await button(page, 'Eliminar mi cuenta').click()
  await said(page, 'No se pudo eliminar la cuenta')
  losing('DELETE /api/profile')
  await button(page, 'Eliminar mi cuenta').click()
  // The second deletion did take place, so the page must go to the login as if the answer had
  // come.
  await expect(page).toHaveURL('/login')
  await said(page, 'Tu cuenta fue eliminada correctamente')
})

test('every tab can be used with a screen reader', async ({ page }) => {
  // Checking each tab takes long; this gives the test three times the usual time.
  test.slow()
  await openOn(page, 'sofia', 'Perfil')
  for (const tab of await dialog(page).getByRole('tab').all()) {
    await tab.click()
    const { violations } = await new AxeBuilder({ page })
      .setLegacyMode()
      .include('[role=dialog]')
      // Colours change during a tab's transition, so their contrast can't be judged.
      .disableRules('color-contrast')
      .analyze()
    expect(violations).toEqual([])
  }
})

test('typed text outlasts an expired session', async ({ page, backend }) => {
  await openOn(page, 'maria', 'Perfil')
  await page.getByLabel('Biografía').fill('Contadora en Chacao')
  // Saving becomes possible once the record has been read, so the failure below hits the save and
  // not an earlier step.
  await expect(button(page, 'Guardar Cambios')).toBeEnabled()
  backend.failNext({ call: `PUT ${MARIA}`, status: 401, body: { error: 'Token expired' } })
  await button(page, 'Guardar Cambios').click()
  await page.getByLabel('Tu contraseña').fill(PASSWORD)
  await button(page, 'Acceder').click()
  // Signing in again happens on top of the form. The text is still there, and a second click saves
  // it.
  await button(page, 'Guardar Cambios').click()
  await said(page, 'Perfil actualizado exitosamente')
  expect(stored(backend, 'maria').bio).toBe('Contadora en Chacao')
})
