/*
 * Drives the app in a browser through signing in, registering, recovering a password and changing
 * between saved accounts. The tests act on the page, then check what it shows, its `localStorage`
 * or the records in `backend.world`, which some of them also alter beforehand. `backend.failNext`
 * arranges a failure or a lost or late answer, so it has to run before the action that sends the
 * call. `backend.calls` gives the requests that were made, which shows whether a double press or a
 * retry sent more than one.
 */
import type { Dialog, Page } from '@playwright/test'
import { LOCAL_SETTINGS } from '../backend/server/localSettings.ts'
import { PASSWORD, PEOPLE, walletOf } from '../backend/server/people.ts'
import { enterPlace } from '../scripts/try/apps.ts'
import { formatFires } from '../src/core/format.ts'
import { expect, signInAs, test } from './app.ts'
import {
  changeTo,
  identify,
  isSignedIn,
  openSwitcher,
  shareDevice,
  signIn,
  signOut,
} from './signInSteps.ts'

/**
 * The local backend takes this as the right code whether it went out by SMS, email or Telegram.
 */
const CODE = '123456'
const CHECK_PASSWORD = `POST /api/profile/${PEOPLE.maria.id}/check-password`

test('a visitor signs in and lands where they wanted to go', async ({ page }) => {
  // The games need an account, so the visitor is led to the login first. The query `?liga=1` has
  // to survive that detour.
  await page.goto('/games?liga=1')
  await page.getByRole('button', { name: 'Siguiente' }).click()
  await expect(page.getByText('Ingresa tu usuario, email o teléfono')).toBeVisible()

  await signIn(page, 'maria', 'equivocada')
  await expect(page.getByText('Credenciales inválidas')).toBeVisible()
  await page.getByLabel('Tu contraseña').fill(PASSWORD)
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL('/games?liga=1')
  await expect(page.getByText('¡Bienvenido a TARVOQOR!')).toBeVisible()
  await page.goBack()
  await expect(page, 'the login leaves no trace in the history').not.toHaveURL(/login/)
})

test('Back goes from the second step to the name, and after signing in past both', async ({
  page,
}) => {
  // Opened first so that the history has an entry before the login, which the last `goBack` must
  // reach.
  await page.goto('/market')
  await page.goto('/login?next=/games')
  await identify(page, 'mraia')
  await page.goBack()
  const name = page.getByLabel('Usuario, Email o Teléfono')
  await expect(name).toHaveValue('mraia')
  await name.fill('maria')
  await page.goForward()
  // Forward shows the name again, not the sign-in methods of the name before.
  await expect(name).toHaveValue('maria')
  await identify(page, 'maria')
  // A double click must count as one step back. Were it two steps in the history, the second would
  // leave the login for `/market` before `signIn` could start.
  await page.getByRole('button', { name: /Cambiar/ }).dblclick()
  await signIn(page, 'maria')
  await expect(page).toHaveURL('/games')
  await page.goBack()
  await expect(page).toHaveURL('/market')
})

test('a mistyped number doesn’t replace the name that was typed after it', async ({ page }) => {
  await page.goto('/login')
  await identify(page, '0414-777 88 90')
  await page.getByRole('button', { name: 'Recibir código por SMS' }).click()
  await expect(page.getByText('Código OTP enviado por SMS')).toBeVisible()
  await page.getByRole('button', { name: /Cambiar/ }).click()
  await identify(page, 'maria')
  await page.getByLabel('Tu contraseña').waitFor()
  // A code step outlasts a reload, so the one begun for the number could come back here. The name
  // field shows that it was given up when another name was typed.
  await page.reload()
  await expect(page.getByLabel('Usuario, Email o Teléfono')).toBeVisible()
})

test('a return path that leaves the site is not followed', async ({ page }) => {
  // URL parsers drop tabs, so this value, which looks like a path with a single leading slash,
  // would be read as `//evil.test`, an address on another host. The sign-in must end in the lobby
  // instead.
  await page.goto(`/login?next=${encodeURIComponent('/\t/evil.test')}`)
  await signIn(page, 'maria@example.com')
  await expect(page).toHaveURL('/lobby')
})

test('a new phone number becomes an account with a code by SMS, and its inviter is credited', async ({
  page,
  backend,
}) => {
  // Reads the stored invitation, and gives undefined once the key has been removed.
  const invite = () => page.evaluate(() => localStorage.ruvo_token)
  await page.goto('/?ruvo=rosa-invita')
  await expect.poll(invite).toBe('rosa-invita')
  // A user's newer link replaces a promoter's older one.
  await page.goto('/?ref=carlos')
  await expect.poll(invite).toBeUndefined()
  await page.goto('/?ref=carlos&ruvo=rosa-invita')
  await expect.poll(() => page.evaluate(() => localStorage.tq_referral_code)).toContain('carlos')
  await page.goto('/login')
  await identify(page, '0414-777 88 99')
  // Five quick clicks must lead to a single request, or the person would get several codes. The
  // count of calls below checks it.
  await page
    .getByRole('button', { name: 'Recibir código por SMS' })
    .click({ clickCount: 5, delay: 50 })
  await expect(page.getByText('Código OTP enviado por SMS')).toBeVisible()
  const code = page.getByLabel('Código de 6 dígitos')
  await expect(code).toBeFocused()
  await expect(code).toHaveAccessibleDescription(/Enviamos un código a \+584147778899/)
  expect(backend.calls('POST /api/auth/otp/phone/request')).toHaveLength(1)
  // Two digits are too few: Enter must bring a message and leave the step open.
  await code.fill('12')
  await code.press('Enter')
  await expect(page.getByText('Ingresa el código de 6 dígitos')).toBeVisible()
  // The phone drops the page while the SMS is read. The code step is still there.
  await page.reload()
  await expect(code).toHaveAccessibleDescription(/Enviamos un código a \+584147778899/)
  // Separators are ignored and a seventh digit is cut off, so this text becomes 123456, the code
  // that the backend accepts.
  await code.fill('12-34 56 7')
  await page.getByRole('button', { name: 'Confirmar Código' }).click()
  await expect(page).toHaveURL('/lobby')
  // The new account is the last in the list, since nobody else registers in this test.
  const newcomer = backend.world.users.at(-1)!
  expect(newcomer.phone).toBe('+584147778899')
  // The welcome gift is as large as the tour says.
  await page.getByRole('button', { name: /Aceptar/ }).click()
  await expect.poll(() => [newcomer.coins_balance, newcomer.fires_balance]).toEqual([500, 100])
  // Carlos's `ref` is sent along, yet the credit checked below goes to Rosa, whose invitation came
  // with the same address.
  expect(backend.calls('POST /api/auth/otp/phone/verify-login').at(-1)!.body).toMatchObject({
    ref: 'carlos',
  })
  // The last address had both links: the promoter's comes first, and counts once.
  expect(backend.world.referrals[0]).toMatchObject({ promoter_id: PEOPLE.rosa.id, id: newcomer.id })
  // A used invitation leaves the storage, where it would otherwise wait for the next account made
  // on this phone.
  expect(await invite()).toBeUndefined()
})

test('a name without an account can be corrected or registered', async ({ page }) => {
  await page.goto('/login?next=/market')
  await identify(page, 'mraia')
  // The link hands on the return path in encoded form, so `/market` appears as `%2Fmarket`.
  await expect(page.getByRole('link', { name: 'Crear cuenta' })).toHaveAttribute(
    'href',
    '/registerqor23?next=%2Fmarket',
  )
  await page.getByRole('button', { name: 'Corregir' }).click()
  await expect(page.getByLabel('Usuario, Email o Teléfono')).toHaveValue('mraia')
})

test('a person without a password sets one right where it is asked for', async ({
  page,
  backend,
}) => {
  // The first user in the backend's list is maria. Later tests change her record in the same way.
  backend.world.users[0]!.password = null
  await signInAs(page, 'maria')
  await page.goto('/profile?open=send')
  await page.getByLabel('Dirección de Billetera Destino').fill(walletOf(PEOPLE.carlos.id))
  await page.getByLabel('Cantidad de Fuegos').fill('10')
  await page.getByRole('button', { name: 'Continuar' }).click()
  // Runs twice: first while no password exists, which brings up the button for setting one, and
  // again once it has been set.
  const confirm = async () => {
    await page.getByLabel('Contraseña Actual').fill('nueva123')
    await page.getByRole('button', { name: 'Confirmar', exact: true }).click()
  }
  await confirm()
  await page.getByRole('button', { name: 'Establecer Contraseña' }).click()
  await page.getByPlaceholder('Mínimo 6 caracteres').fill('nueva123')
  await page.getByPlaceholder('Repite la contraseña').fill('nueva123')
  await page.keyboard.press('Enter')
  await expect(page.getByPlaceholder('Repite la contraseña')).toBeHidden()
  // The transfer goes on from where it stopped: address and amount are not filled in again, so
  // they must have outlasted the setting of the password.
  await confirm()
  await expect(page.getByRole('button', { name: 'Confirmar Envío' })).toBeVisible()
})

test('an account without a password gets its first one', async ({ page, backend }) => {
  backend.world.users[0]!.password = null
  await page.goto('/login')
  // There is no password that `x` could be compared with, so the form for a first one follows
  // instead of a refusal.
  await signIn(page, 'maria', 'x')
  await page.getByLabel('Nueva Contraseña').fill('nueva123')
  await page.getByLabel('Confirmar Contraseña').fill('otra123')
  await page.getByLabel('Pregunta de Seguridad').fill('¿Mi ciudad?')
  // The space at the end is deliberate: the answer must be stored as `Mérida`, as the last line
  // checks.
  await page.getByLabel('Respuesta de Seguridad').fill('Mérida ')
  await page.getByRole('button', { name: 'Comenzar ahora' }).click()
  await expect(page.getByText('Las contraseñas no coinciden')).toBeVisible()
  await page.getByLabel('Confirmar Contraseña').fill('nueva123')
  // The password is stored but the answer is lost. The single press that follows must still end in
  // the lobby.
  backend.failNext({ call: 'POST /api/auth/setup-first-password', losesAnswer: true })
  await page.getByRole('button', { name: 'Comenzar ahora' }).click()
  await expect(page).toHaveURL('/lobby')
  expect(backend.world.users[0]).toMatchObject({ password: 'nueva123', security_answer: 'Mérida' })
})

test('Google and Telegram sign people in', async ({ page, context, backend }) => {
  // Google's settings can't be read at first, and can once the page has given up.
  backend.failNext({ call: 'GET /api/auth/google/config', times: 3, neverArrives: true })
  await page.goto('/login?next=/market')
  // An ordinary browser has no Telegram WebApp, so this button can only say so. Google's is then
  // pressed on the same page.
  await page.getByRole('button', { name: 'Telegram' }).click()
  await expect(page.getByText('Telegram WebApp no disponible')).toBeVisible()
  await page.getByRole('button', { name: 'Google' }).click()
  await expect(page).toHaveURL('/market')

  await page.close()
  // The delay keeps the first request open while the second click of the double click arrives, and
  // only one call may result.
  backend.failNext({ call: 'POST /api/auth/login-telegram', delay: 300 })
  await enterPlace(context, 'telegram', 700_100)
  const inTelegram = await context.newPage()
  // The new page shares its storage with the one that signed in through Google, and that session
  // would lead it past the login. An init script runs before the page's own code, so the storage
  // is empty in time.
  await inTelegram.addInitScript(() => localStorage.clear())
  await inTelegram.goto('/login')
  await inTelegram.getByRole('button', { name: 'Telegram' }).dblclick()
  await expect(inTelegram).toHaveURL('/lobby')
  expect(backend.calls('POST /api/auth/login-telegram')).toHaveLength(1)
})

test('a lost password comes back through the security question', async ({ page, backend }) => {
  await page.goto('/login?next=/market')
  await identify(page, 'maria')
  await page.getByRole('link', { name: '¿Olvidaste tu contraseña?' }).click()
  // Taken from the backend's settings, so that the texts and the stored password are compared with
  // the value really in use.
  const temporary = LOCAL_SETTINGS.RESET_TEMPORARY_PASSWORD
  await expect(page.getByText(`se reseteará a ${temporary}`)).toBeVisible()
  await page.getByText('Email', { exact: true }).click()
  const answer = page.getByLabel('Respuesta de Seguridad')
  // The answer stays locked until there is a question to answer.
  await expect(answer).toBeDisabled()
  const email = page.getByRole('textbox', { name: 'Email' })
  // Spaces around the address and capitals in it must not keep the account from being found.
  await email.fill(' MARIA@example.com ')
  backend.failNext({ call: 'POST /api/auth/get-security-question', losesAnswer: true })
  // Leaving the field asks for the question, and that answer gets lost. The press on the button
  // then asks again instead of sending a reset without an answer.
  await email.blur()
  await expect(page.getByText('Error al obtener pregunta de seguridad')).toBeVisible()
  await page.getByRole('button', { name: 'Reiniciar Clave' }).click()
  await expect(page.getByLabel('Pregunta de Seguridad')).toHaveValue(/primera mascota/)
  await answer.fill('firulais')
  await page.getByRole('button', { name: 'Reiniciar Clave' }).click()
  await expect(page.getByText('Respuesta de seguridad incorrecta')).toBeVisible()
  // A wrong answer is emptied, so the next one is typed from scratch.
  await expect(answer).toHaveValue('')
  await answer.fill('Canela')
  await page.getByRole('button', { name: 'Reiniciar Clave' }).click()
  await expect(page.getByText('Usuario: maria')).toBeVisible()
  // The return path has come along through the whole reset.
  await expect(page).toHaveURL('/login?next=%2Fmarket')
  await expect(page.getByRole('main').getByText(`Tu clave ahora es ${temporary}`)).toBeVisible()
  expect(backend.world.users[0]!.password).toBe(temporary)
})

test('a person who forgot the password signs in by SMS, goes on where they were, and chooses a new one', async ({
  page,
  backend,
}) => {
  await page.goto('/reset-password?next=/profile')
  await page.getByRole('link', { name: 'Entra con él y un código por SMS.' }).click()
  await identify(page, '0414-555 01 00')
  await page.getByRole('button', { name: 'Recibir código por SMS' }).click()
  await page.getByLabel('Código de 6 dígitos').fill(CODE)
  await page.getByRole('button', { name: 'Confirmar Código' }).click()
  await expect(page).toHaveURL('/profile')

  await page.getByRole('button', { name: 'Cambiar Contraseña' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('button', { name: 'Enviar por Email' }).click()
  await dialog.getByLabel(/enviado por Email/).fill(CODE)
  await dialog.getByRole('button', { name: 'Verificar Código' }).click()
  await expect(dialog.getByText('¿La olvidaste? Déjala vacía.')).toBeVisible()
  // Contraseña Actual is left empty, as the hint allows: this person signed in by SMS because the
  // password is forgotten.
  await dialog.getByLabel('Nueva Contraseña', { exact: true }).fill('nueva123')
  await dialog.getByLabel('Confirmar Nueva Contraseña').fill('nueva123')
  // The answer gets lost after the code was used up.
  backend.failNext({ call: 'PUT /api/auth/change-password', losesAnswer: true })
  // With the check failing too, the page can't learn that the change went through, and has to
  // report an error. The second press must then succeed, although the code is spent and the new
  // password is already in force.
  backend.failNext({ call: CHECK_PASSWORD, status: 503 })
  await dialog.getByRole('button', { name: 'Actualizar' }).click()
  await expect(page.getByText('Error al cambiar contraseña')).toBeVisible()
  await dialog.getByRole('button', { name: 'Actualizar' }).click()
  await expect(page.getByText('Contraseña actualizada correctamente')).toBeVisible()
  expect(backend.world.users[0]!.password).toBe('nueva123')
})

test('a temporary password must be changed, with a code, before anything else', async ({
  page,
  backend,
}) => {
  backend.world.users[0]!.must_change_password = true
  // The list of channels never arrives, and the dialog must offer Telegram all the same.
  backend.failNext({ call: 'GET /api/auth/otp/channels', neverArrives: true })
  // A family's phone has other accounts signed in, too.
  await page.goto('/login?switch_account=1')
  await signIn(page, 'maria')
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('button', { name: 'Enviar por Telegram' }).click()
  const code = dialog.getByLabel(/enviado por Telegram/)
  await expect(code).toBeVisible()
  // The phone drops the page while the user reads the code in another app.
  await page.reload()
  // A wrong code is reported at the field itself, and the step stays open for another try.
  await code.fill('000000')
  await dialog.getByRole('button', { name: 'Verificar Código' }).click()
  await expect(code).toHaveAccessibleDescription('Código inválido o expirado')
  await code.fill(CODE)
  await dialog.getByRole('button', { name: 'Verificar Código' }).click()
  await expect(dialog.getByLabel('Contraseña Actual')).toBeVisible()
  // The phone drops the page again while the user looks up the old password: no second code is
  // sent.
  await page.reload()
  // Verifying a code doesn't use it up: the same one passes again after the reload.
  await code.fill(CODE)
  await dialog.getByRole('button', { name: 'Verificar Código' }).click()
  await dialog.getByLabel('Contraseña Actual').fill(PASSWORD)
  await dialog.getByLabel('Nueva Contraseña', { exact: true }).fill('nueva123')
  await dialog.getByLabel('Confirmar Nueva Contraseña').fill('nueva123')
  // The password is changed, but the answer gets lost and the check fails.
  backend.failNext({ call: 'PUT /api/auth/change-password', losesAnswer: true })
  backend.failNext({ call: CHECK_PASSWORD, status: 503 })
  await dialog.getByRole('button', { name: 'Actualizar' }).click()
  await expect(page.getByText('Error al cambiar contraseña')).toBeVisible()
  // The new password is already in force, although the page has just reported an error.
  expect(backend.world.users[0]!.password).toBe('nueva123')
  // Nothing is typed anew: the second press has to find out that the change was made, and lead on.
  await dialog.getByRole('button', { name: 'Actualizar' }).click()
  await expect(page).toHaveURL('/lobby')
})

test('a security question that belongs to an earlier name is dropped', async ({
  page,
  backend,
}) => {
  // The minute's delay keeps the first question under way until the identifier is changed.
  backend.failNext({ call: 'POST /api/auth/get-security-question', delay: 60_000 })
  await page.goto('/reset-password')
  const identifier = page.getByLabel('ID de Telegram')
  await identifier.fill('700100')
  await identifier.blur()
  await expect(page.getByLabel('Pregunta de Seguridad')).toHaveValue('Cargando...')
  // Listening starts before `fill`, because that edit makes the page abandon its request. A
  // listener added afterwards could miss the event.
  const givenUp = page.waitForEvent('requestfailed')
  await identifier.fill('999')
  await givenUp
  await identifier.blur()
  // The message and the empty question belong to 999, which has no account. The late question of
  // 700100 must not show up beside it.
  await expect(page.getByText('No encontramos una cuenta con esos datos')).toBeVisible()
  await expect(page.getByLabel('Pregunta de Seguridad')).toHaveValue('')
})

test('an expired code is sent anew', async ({ page, backend }) => {
  backend.world.users[0]!.must_change_password = true
  // The clock is replaced before the page loads, so that the ten minutes of the timer can be
  // skipped.
  await page.clock.install()
  await signInAs(page, 'maria')
  await page.goto('/login')
  const dialog = page.getByRole('dialog')
  // The request arrives but its answer is lost. The timer must start all the same, since a code
  // may be on its way.
  backend.failNext({ call: 'POST /api/auth/otp/request', losesAnswer: true })
  await dialog.getByRole('button', { name: 'Enviar por Email' }).click()
  // Matches 10:00 and also 9:50 to 9:59, as a few seconds may pass before the timer is read.
  await expect(dialog.getByRole('timer')).toHaveText(/10:00|9:5/)
  await page.clock.fastForward(600_000)
  await expect(dialog.getByRole('timer')).toHaveText('0:00')
  await dialog.getByRole('button', { name: 'Solicitar nuevo código' }).click()
  await expect(dialog.getByRole('timer')).toHaveText(/10:00|9:5/)
  // One request for each of the two presses: the lost answer has not caused a further one.
  expect(backend.calls('POST /api/auth/otp/request')).toHaveLength(2)
})

/**
 * Solves the sum that the registration form asks for: `3 + 4 =` is split into 3, `+` and 4, and 7
 * is typed. All three results are worked out and the operator picks one. In `[-+*]` the hyphen
 * stands first and so means itself. A text that doesn't match makes the destructuring throw, which
 * fails the test at this point.
 */
async function solveSum(page: Page): Promise<void> {
  const [, first, operator, second] = /(\d+) ([-+*]) (\d+) =/.exec(
    (await page.getByText('= ?').first().textContent())!,
  )!
  const [a, b] = [Number(first), Number(second)]
  const result = { '+': a + b, '-': a - b, '*': a * b }[operator!]
  await page.getByPlaceholder('Tu respuesta').fill(String(result))
}

test('a visitor creates an account, brought by a promoter', async ({ page, backend }) => {
  await page.goto('/registerqor23?ref=rosa&ruvo=invitacion&next=/market')
  await expect(page.getByRole('link', { name: 'Inicia Sesión' })).toHaveAttribute(
    'href',
    '/login?ref=rosa&next=%2Fmarket',
  )
  const submit = page.getByRole('button', { name: 'Crear Cuenta' })
  await expect(submit).toBeDisabled()
  await solveSum(page)
  await submit.click()
  await expect(page.getByText('Por favor completa todos los campos requeridos')).toBeVisible()
  // After the refusal the button stays locked until the missing fields are filled in. The sum is
  // not solved a second time.
  await expect(submit).toBeDisabled()

  await page.getByLabel('Usuario *').fill('luisa')
  // This address belongs to maria, so the registration is refused and the error has to appear at
  // the email field.
  await page.getByLabel('Correo Electrónico *').fill('maria@example.com')
  await page.getByLabel('Contraseña *').fill('secreta1')
  await submit.click()
  const email = page.getByLabel('Correo Electrónico *')
  await expect(email).toHaveAccessibleDescription('Este correo ya está registrado')
  await expect(email, 'a keyboard goes on from there').toBeFocused()
  await email.fill('luisa@example.com')
  // The account is made but the answer gets lost: the next press signs in to it.
  backend.failNext({ call: 'POST /api/auth/register', losesAnswer: true })
  await submit.click()
  await expect(page.getByText('No llegó respuesta')).toBeVisible()
  await submit.click()
  await expect(page).toHaveURL('/market')
  // The whole body is compared: the promoter's `ref` and the invitation must still be there on the
  // last attempt, after a refusal and a lost answer.
  expect(backend.calls('POST /api/auth/register').at(-1)!.body).toEqual({
    username: 'luisa',
    email: 'luisa@example.com',
    password: 'secreta1',
    ref: 'rosa',
    ruvoToken: 'invitacion',
  })
})

test('a signed-in user who opens the login is led away from it', async ({ page }) => {
  await signInAs(page, 'maria')
  await page.goto('/registerqor23')
  // Without a return path a signed-in user is led to the games, and with one to that path.
  await expect(page).toHaveURL('/games')
  await page.goto('/login?next=/market')
  await expect(page).toHaveURL('/market')
})

test('the sky moves only for people who like motion', async ({ page }) => {
  await page.clock.install()
  await page.goto('/login')
  await page.clock.runFor(5000)
  // Until motion is allowed below, there is no video element at all, rather than a paused one.
  await expect(page.locator('video')).toHaveCount(0)
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  await page.reload()
  // Waits until the page is drawn: time moved on before that would not count for timers that it
  // has yet to start.
  await expect(page.getByLabel('Usuario, Email o Teléfono')).toBeVisible()
  await page.clock.runFor(5000)
  await expect(page.locator('video')).toHaveJSProperty('paused', false)
})

/**
 * Gives the usernames in the order in which they are stored. If nothing is stored, `JSON.parse`
 * gives null and the call throws, so a missing list is not taken for an empty one.
 */
const savedNames = (page: Page) =>
  page.evaluate(() =>
    (JSON.parse(localStorage.getItem('tq_accounts')!) as { username: string }[]).map(
      ({ username }) => username,
    ),
  )

test('another account signs in or registers beside the first', async ({ page }) => {
  await signInAs(page, 'maria')
  await page.goto('/games')
  await openSwitcher(page)
  await expect(page.getByText('Aún no tienes otras cuentas guardadas.')).toBeVisible()
  await page.getByRole('button', { name: 'Agregar cuenta' }).click()
  await signIn(page, 'luis')
  await expect(page).toHaveURL('/lobby')
  // Maria is not in the list: she came in through `signInAs`, not through the login form.
  expect(await savedNames(page)).toEqual(['luis'])

  await openSwitcher(page)
  await page.getByRole('button', { name: 'Agregar cuenta' }).click()
  // Going back and forth between the two forms must not lose the fact that an account is being
  // added: luis stays saved, and the new one comes beside him.
  await page.getByRole('link', { name: 'Regístrate' }).click()
  await page.getByRole('link', { name: 'Inicia Sesión' }).click()
  await page.getByRole('link', { name: 'Regístrate' }).click()
  await solveSum(page)
  await page.getByLabel('Usuario *').fill('luisito')
  await page.getByLabel('Correo Electrónico *').fill('luisito@example.com')
  await page.getByLabel('Contraseña *').fill('secreta1')
  await page.getByRole('button', { name: 'Crear Cuenta' }).click()
  await expect(page).toHaveURL('/games')
  expect(await savedNames(page)).toEqual(['luis', 'luisito'])
})

test("a seller's open sale is kept while another person uses the phone", async ({ page }) => {
  // The first name given is the one who is signed in; the others are saved beside it.
  await shareDevice(page, 'sofia', 'luis')
  await page.goto('/store/la-espiga/pos')
  await page.getByRole('list', { name: 'Productos' }).getByRole('button', { name: 'Malta' }).click()
  // Away to luis and then back to sofia, so the open sale has to outlast two changes.
  for (const name of ['luis', 'sofia'] as const) {
    await page.goto('/games')
    await changeTo(page, name)
    await isSignedIn(page, name)
  }
  await page.goto('/store/la-espiga/pos')
  await expect(page.getByText(/Malta/)).not.toHaveCount(0)
})

test('a change of account asks about unsaved work, and a "no" changes nothing', async ({
  page,
  context,
}) => {
  const questions: string[] = []
  // Read when a question appears, so setting it later changes the answers in both tabs.
  let agrees = false
  // With a listener attached, Playwright leaves dialogs to it, and the page stands still until one
  // is accepted or dismissed. The type is noted first, which lets the test check the order of the
  // questions.
  const answer = (question: Dialog) => {
    questions.push(question.type())
    return agrees ? question.accept() : question.dismiss()
  }
  page.on('dialog', answer)
  await shareDevice(page, 'luis', 'maria')
  // The calls use different latitudes, so that the field differs from what was saved before and
  // counts as unsaved work.
  const type = async (tab: Page, latitude: number) => {
    await tab.goto('/store/la-espiga/dashboard?tab=settings')
    const link = tab.getByLabel('Link de Google Maps')
    // Browsers ask before leaving only if the page was touched.
    await link.click()
    await link.fill(`https://m.example/@${latitude},-66.9,17z`)
  }
  const save = async (tab: Page) => {
    await tab.getByRole('button', { name: 'Guardar configuración de tienda' }).last().click()
    await expect(tab.getByText('Configuración actualizada')).toBeVisible()
  }
  await type(page, 10.1)
  await changeTo(page, 'maria')
  await expect.poll(() => questions).toEqual(['confirm'])
  await page.keyboard.press('Escape')
  // Saving still works, which shows that the refused change left luis signed in and his text in
  // place.
  await save(page)

  // Another tab with unsaved work asks too, once the account has changed.
  const other = await context.newPage()
  other.on('dialog', answer)
  await type(other, 10.2)
  await page.goto('/games')
  await changeTo(page, 'maria')
  await isSignedIn(page, 'maria')
  // The first tab has nothing unsaved this time, so it changes without a `confirm`. The new
  // question is the `beforeunload` of the other tab.
  await expect.poll(() => questions).toEqual(['confirm', 'beforeunload'])
  await changeTo(page, 'luis')
  await isSignedIn(page, 'luis')
  // The refused question kept the other tab's text, which can be saved now that luis is back.
  await save(other)

  agrees = true
  await type(page, 10.3)
  await changeTo(page, 'maria')
  await isSignedIn(page, 'maria')
  // Only a `confirm` is added: the other tab has saved its work and has nothing left to ask about.
  expect(questions).toEqual(['confirm', 'beforeunload', 'confirm'])
})

test('signing out asks whether the other accounts stay open', async ({ page, backend }) => {
  // Looks at the sessions that are open at the backend, limited to the three people of this test
  // because others may have tokens too.
  const openTokens = () =>
    [...backend.world.tokens.keys()].filter((token) => /teresa|luis|rosa/.test(token))
  await shareDevice(page, 'teresa', 'luis', 'rosa')
  await page.goto('/profile')
  await page.getByRole('button', { name: 'Cerrar Sesión' }).click()
  const dialog = page.getByRole('dialog', { name: 'Cerrar Sesión' })
  // The dialog lists the other accounts, not teresa, who is signing out.
  await expect(dialog.getByRole('listitem')).toHaveText([/@luis/, /@rosa/])
  await dialog.getByRole('button', { name: 'Cancelar' }).click()
  await expect(dialog).toBeHidden()
  expect(openTokens()).toHaveLength(3)

  await page.getByRole('button', { name: 'Cerrar Sesión' }).click()
  await dialog.getByRole('button', { name: 'Cerrar solo @teresa' }).click()
  await expect(page).toHaveURL('/login')
  expect(openTokens()).toEqual(['token-luis', 'token-rosa'])

  // The login's dialog for a temporary password asks the same.
  backend.world.users.find(({ username }) => username === 'teresa')!.must_change_password = true
  await signIn(page, 'teresa')
  await page.getByRole('button', { name: 'Cancelar' }).click()
  await page.getByRole('button', { name: 'Cerrar sesión' }).click()
  await dialog.getByRole('button', { name: 'Cerrar todas' }).click()
  await expect.poll(openTokens).toEqual([])
  await page.getByLabel('Usuario, Email o Teléfono').waitFor()
  // Closing the sessions at the backend is not enough: the list on the phone may not hold a token
  // any more either.
  expect(await page.evaluate(() => localStorage.tq_accounts)).not.toContain('"token"')
})

test("the phone's owner goes on once the borrower has signed out", async ({ page }) => {
  await shareDevice(page, 'teresa', 'luis')
  await page.goto('/profile')
  await page.getByRole('button', { name: 'Cerrar Sesión' }).click()
  await page.getByRole('button', { name: 'Cerrar solo @teresa' }).click()
  // The session of luis was left open, so one press is enough and no password is typed.
  await page.getByRole('button', { name: 'Seguir como @luis' }).click()
  await isSignedIn(page, 'luis')
})

test('on a phone with several accounts, a game says whose Fires are staked', async ({
  page,
  backend,
}) => {
  const luis = backend.world.users.find(({ username }) => username === 'luis')!
  await shareDevice(page, 'luis', 'maria')
  await page.goto('/tictactoe/lobby')
  const whose = `Saldo de @luis: ${formatFires(luis.fires_balance)}`
  await expect(page.getByText(whose)).toBeVisible()
  await openSwitcher(page)
  await page.getByRole('button', { name: 'Eliminar cuenta guardada' }).click()
  // With the second account removed there is no doubt whose balance is meant, and the line goes
  // away.
  await page.keyboard.press('Escape')
  await expect(page.getByText(whose)).toBeHidden()
})

test('one press changes to a saved account, another forgets it', async ({ page, backend }) => {
  // Gives luis a delivery under way, which makes the switcher warn him before he changes.
  const onTheRoad = { kind: 'delivery', status: 'picked_up', requester_user_id: PEOPLE.luis.id }
  Object.assign(backend.world.rides[0]!, onTheRoad)
  await shareDevice(page, 'luis', 'maria', 'rosa')
  await page.goto('/games')
  await openSwitcher(page)
  await expect(page.getByText('Tienes un delivery. Con otra cuenta abierta')).toBeVisible()
  const accounts = page.getByRole('list', { name: 'Cuentas guardadas' }).getByRole('listitem')
  await expect(accounts).toHaveText([/María/, /Rosa/])
  await accounts.last().getByRole('button', { name: 'Eliminar cuenta guardada' }).click()
  await expect(accounts).toHaveText([/María/])
  // Forgetting an account also ends its session at the backend, instead of only dropping it from
  // the phone.
  await expect.poll(() => backend.world.tokens.has('token-rosa')).toBe(false)
  // Things the phone remembers for the person who is signed in. The next one must not see them, so
  // the change has to remove both.
  await page.evaluate(() => {
    localStorage.setItem('tq_transport_to_suggestions', '["Mi casa"]')
    localStorage.setItem('pos_recent_customers', '[{"name":"Rosa Mata"}]')
  })
  await accounts.getByRole('button', { name: 'María Pérez' }).click()
  await isSignedIn(page, 'maria')
  expect(await savedNames(page)).toEqual(['luis', 'maria'])
  const left = await page.evaluate(() => Object.keys(localStorage))
  expect(left).not.toContain('tq_transport_to_suggestions')
  expect(left).not.toContain('pos_recent_customers')
})

test('an account that signed out, or whose token expired, must sign in again', async ({
  page,
  backend,
}) => {
  // Counts the stored accounts that still have a token. With none left `match` gives null, and the
  // result is undefined rather than 0.
  const tokens = () =>
    page.evaluate(() => localStorage.getItem('tq_accounts')!.match(/"token"/g)?.length)
  await page.goto('/login?next=/games')
  await signIn(page, 'maria')
  // The backend refuses the sign-out, and the phone must forget the session all the same.
  backend.failNext({ call: 'POST /api/auth/logout', status: 503 })
  await signOut(page)
  await expect(page).toHaveURL('/login')
  // Leaving by choice must not be reported as an expired session.
  await expect(page.getByText('Tu sesión venció')).toBeHidden()
  for (const name of ['rosa', 'luis']) {
    await page.goto('/login?switch_account=1')
    await signIn(page, name)
    await expect(page).toHaveURL('/lobby')
  }
  expect(await savedNames(page)).toEqual(['maria', 'rosa', 'luis'])
  // All three names are kept, but maria's token went when she signed out.
  expect(await tokens()).toBe(2)

  // Ends Rosa's session at the backend alone, so the phone still holds a token that no longer
  // works. Deleting entries of a Map while looping over it is allowed.
  for (const [token, id] of backend.world.tokens) {
    if (id === PEOPLE.rosa.id) backend.world.tokens.delete(token)
  }
  // Maria has no token, and Rosa's is refused. Both must lead to the login with the name filled
  // in, while luis stays the signed-in user.
  for (const name of ['maria', 'rosa'] as const) {
    await page.goto('/games')
    await openSwitcher(page)
    await page.getByRole('button', { name: PEOPLE[name].name }).click()
    await expect(page.getByLabel('Usuario, Email o Teléfono')).toHaveValue(name)
    expect(await page.evaluate(() => localStorage.getItem('user'))).toContain('"luis"')
  }
  // Only the token of luis is left: Rosa's was dropped once it had been refused.
  expect(await tokens()).toBe(1)

  // After "forgot password" the login still asks for the other account, not for the one signed in.
  await identify(page, 'rosa')
  await page.getByRole('link', { name: '¿Olvidaste tu contraseña?' }).click()
  await page.getByRole('link', { name: 'Entra con él y un código por SMS.' }).click()
  await expect(page.getByLabel('Usuario, Email o Teléfono')).toBeVisible()
})
