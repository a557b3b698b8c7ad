/*
 * Ends or replaces a session while a page is in use, and checks what happens to the page and to
 * the data typed into it. Each test starts with Maria signed in. Her session then dies either at
 * once, when the back end's tokens are cleared, or at a chosen call, through a fault with
 * endsSessions; in the first group another person signs in instead. Pages without typed data go to
 * the login or, if public, stay open with a notice, while a started payment or ride stays under a
 * dialog that asks for the password. The transfer helpers build on each other and stop just before
 * the step under test.
 */
import type { Page } from '@playwright/test'
import { PASSWORD, PEOPLE, walletOf } from '../backend/server/people.ts'
import { vanish } from '../scripts/try/apps.ts'
import { button, expect, signInAs, test } from './app.ts'
import { signIn } from './signInSteps.ts'

/**
 * The password check that 'Confirmar' sends. It comes before TRANSFER, which 'Confirmar Envío'
 * sends, so a session can be ended at either step.
 */
const CHECK = `POST /api/profile/${PEOPLE.maria.id}/check-password`
const TRANSFER = 'POST /api/economy/transfer'
const BALANCE = 'GET /api/economy/balance'

const frame = (page: Page) => page.getByRole('navigation', { name: 'Principal' })
const renewal = (page: Page) => page.getByRole('dialog', { name: 'Tu sesión venció' })
const stored = (page: Page, key: string) => page.evaluate((name) => localStorage.getItem(name), key)

/**
 * Stops before 'Confirmar', so that a test can first queue a fault for the password check.
 */
async function fillTransfer(page: Page): Promise<void> {
  await page.goto('/profile?open=send')
  await page.getByLabel('Dirección de Billetera Destino').fill(walletOf(PEOPLE.carlos.id))
  await page.getByLabel('Cantidad de Fuegos').fill('25')
  await button(page, 'Continuar').click()
  await page.getByLabel('Contraseña Actual').fill(PASSWORD)
}

/**
 * Leaves the transfer one press away from being sent: the password has been accepted, but no money
 * has moved.
 */
async function prepareTransfer(page: Page): Promise<void> {
  await fillTransfer(page)
  await button(page, 'Confirmar').click()
  await expect(button(page, 'Confirmar Envío')).toBeVisible()
}

/**
 * Doesn't wait for the result, because a wrong password is also tried this way. The caller checks
 * whether the dialog closes.
 */
async function signInOnTheSpot(page: Page, password = PASSWORD): Promise<void> {
  await renewal(page).getByLabel('Tu contraseña').fill(password)
  await page.keyboard.press('Enter')
}

test.beforeEach(({ page }) => signInAs(page, 'maria'))

test.describe('two tabs, two people', () => {
  // The other page must come from the same browser context. The tabs then share localStorage, and
  // this sign-in replaces Maria's session for both.
  async function signInAsLuis(other: Page): Promise<void> {
    await other.goto('/login?switch_account=1')
    await signIn(other, 'luis')
    await expect(other).toHaveURL('/lobby')
  }

  test('a tab reloads when somebody else signs in', async ({ page, context }) => {
    await prepareTransfer(page)
    // Awaited only later, but registered now: the reload could otherwise happen before anyone
    // listens for it.
    const reloaded = page.waitForEvent('load')
    await signInAsLuis(await context.newPage())
    await reloaded
    // The reload discards the transfer that Maria prepared, so it can't be confirmed under Luis's
    // session.
    await expect(button(page, 'Confirmar Envío')).toBeHidden()
  })

  test('a tab that missed the change spends nothing and stores nothing', async ({
    page,
    context,
    backend,
  }) => {
    // Registered before the page's own scripts run, this listener stops the storage event from
    // reaching listeners added later to the window. It is set on this page alone, so the other tab
    // behaves normally.
    await page.addInitScript(() =>
      addEventListener('storage', (event) => event.stopImmediatePropagation()),
    )
    await prepareTransfer(page)
    const other = await context.newPage()
    await signInAsLuis(other)
    const reloaded = page.waitForEvent('load')
    // The tab still shows Maria's transfer. The press itself must discover the change of user and
    // reload instead of sending.
    await button(page, 'Confirmar Envío').click()
    await reloaded
    expect(backend.calls(TRANSFER)).toEqual([])
    expect(await stored(other, 'user')).toContain('"luis"')
  })
})

test.describe('a session that expires', () => {
  test('is reported at the login, which leads back', async ({ page, backend }) => {
    await page.clock.install()
    await page.goto('/games?liga=1')
    await expect(frame(page)).toBeVisible()
    // The first balance read must have reached the back end while the token was valid. The session
    // is then found expired by a later read, not at the start.
    await expect.poll(() => backend.calls(BALANCE).length).toBeGreaterThan(0)
    backend.world.tokens.clear()
    const left = page.waitForEvent('load')
    // 31 seconds are enough for the page to call the back end again by itself, with no press from
    // the user.
    await page.clock.fastForward(31_000)
    await left
    await expect(page).toHaveURL('/login')
    await expect(page.getByText('Tu sesión venció')).toBeVisible()
    await expect(page.getByLabel('Usuario, Email o Teléfono')).toHaveValue('maria')
    expect(await stored(page, 'token')).toBe(null)
    await signIn(page, 'maria')
    // The query is kept too, so the user returns to the same view.
    await expect(page).toHaveURL('/games?liga=1')
  })

  test('does not ask for a password if the account signs in by SMS', async ({ page, backend }) => {
    const maria = backend.world.users.find(({ username }) => username === 'maria')!
    // Without an email, a tg_id or a password, this account can't be asked for a password when its
    // session ends.
    Object.assign(maria, { email: null, tg_id: null, password: null })
    await page.clock.install()
    await page.goto('/games')
    // The changed record must be in the browser before the session ends, because it can't be read
    // with a dead token afterwards.
    await expect.poll(() => stored(page, 'user')).toContain('"email":null')
    backend.world.tokens.clear()
    await page.clock.fastForward(31_000)
    await expect(page).toHaveURL('/login')
    // The name isn't filled in here, unlike for an account that has a password.
    await expect(page.getByLabel('Usuario, Email o Teléfono')).toHaveValue('')
  })

  test('leaves a public page open', async ({ page, backend }) => {
    await page.clock.install()
    await page.goto('/market/lugar/plaza')
    await expect(frame(page)).toBeVisible()
    // Otherwise the page's last read finds the expired session, and the clock skips the notice.
    await page.waitForLoadState('networkidle')
    backend.world.tokens.clear()
    await page.clock.fastForward(31_000)
    // The session is gone from the browser although the address stays the same.
    await expect.poll(() => stored(page, 'user')).toBe(null)
    await expect(page).toHaveURL('/market/lugar/plaza')
    await expect(page.getByText('Tu sesión venció')).toBeVisible()
    await button(page, 'Entrar').click()
    await signIn(page, 'maria')
    await expect(page).toHaveURL('/market/lugar/plaza')
  })

  test('leads on from the login, even if its notice is pressed there', async ({
    page,
    backend,
  }) => {
    // Cleared before the first load, so the app already starts with a dead session.
    backend.world.tokens.clear()
    await page.goto('/faq')
    await expect(page.getByText('Tu sesión venció')).toBeVisible()
    await page.getByRole('link', { name: 'Acceder' }).first().click()
    await expect(page).toHaveURL('/login')
    // Pressed at the login itself, the notice must not make the login the page to return to. The
    // sign-in therefore ends in the lobby.
    await button(page, 'Entrar').click()
    await signIn(page, 'maria')
    await expect(page).toHaveURL('/lobby')
  })

  test('is renewed through Google, but only with the same account', async ({
    page,
    context,
    backend,
  }) => {
    // Leaves exactly one user with has_google, which decides whose account the simulated Google
    // sign-in returns.
    const answerAs = (name: string) => {
      for (const user of backend.world.users) user.has_google = user.username === name
    }
    answerAs('luis')
    await fillTransfer(page)
    backend.failNext({ call: CHECK, endsSessions: true })
    await button(page, 'Confirmar').click()
    const opened = context.waitForEvent('page')
    await button(page, 'Continuar con Google').click()
    const google = await opened
    await expect(google.getByText('Esa cuenta de Google es de @luis')).toBeVisible()
    // Luis's sign-in is turned down and his token isn't stored, so the dialog still waits for
    // Maria.
    expect(await stored(page, 'token')).toBe(null)

    answerAs('maria')
    // The wait for 'close' stands first in the array, so it is registered before the click that
    // makes the window close.
    await Promise.all([google.waitForEvent('close'), button(google, 'Google').click()])
    await expect(renewal(page)).toBeHidden()
    await button(page, 'Confirmar').click()
    await button(page, 'Confirmar Envío').click()
    await expect(page.getByText(/25.*enviados exitosamente/)).toBeVisible()
  })

  test('is renewed at a payment, which keeps its typed data', async ({ page, backend }) => {
    await fillTransfer(page)
    backend.failNext({ call: CHECK, endsSessions: true })
    await button(page, 'Confirmar').click()
    await expect(renewal(page)).toBeVisible()
    // Escape must not dismiss the renewal: the next step still types into that dialog.
    await page.keyboard.press('Escape')
    await page.keyboard.press('Escape')
    await signInOnTheSpot(page, 'equivocada')
    await expect(page.getByText('Credenciales inválidas')).toBeVisible()
    await signInOnTheSpot(page)
    await expect(renewal(page)).toBeHidden()
    await button(page, 'Confirmar').click()
    await expect(button(page, 'Confirmar Envío')).toBeVisible()

    // This time the session dies at the transfer itself, after the password check has passed.
    backend.failNext({ call: TRANSFER, endsSessions: true })
    await button(page, 'Confirmar Envío').click()
    await signInOnTheSpot(page)
    await expect(renewal(page)).toBeHidden()
    await expect(page.getByLabel('Cantidad de Fuegos')).toHaveValue('25')
    // The single call is the one that met the dead session. Signing in again must not repeat it,
    // since the user has to confirm a payment anew.
    expect(backend.calls(TRANSFER), 'nothing is sent by itself').toHaveLength(1)
  })

  test('is reported on the next page if the phone drops the payment while the password is looked up', async ({
    page,
    backend,
  }) => {
    await page.goto('/store/la-espiga')
    await button(page, 'Agregar Pan canilla').click()
    await button(page, 'Abrir carrito (1)').click()
    await button(page, 'PAGAR AHORA').click()
    await page.getByLabel(/Referencia bancaria/).fill('123456')
    await button(page, 'Insertar monto total').click()
    backend.world.tokens.clear()
    await button(page, 'Confirmar pedido').click()
    await expect(renewal(page)).toBeVisible()
    // The function is sent to the browser and runs inside the page, while the renewal dialog is
    // still open.
    await page.evaluate(vanish)
    // The notice does not show here: it leads back to the page where it is pressed, not to the
    // payment.
    await page.goto('/reset-password')
    await expect(button(page, 'Reiniciar Clave')).toBeVisible()
    await page.goto('/store/la-espiga')
    await button(page, 'Entrar').click()
    await signIn(page, 'maria')
    // The typed reference outlives two page loads and the new sign-in.
    await expect(page.getByLabel(/Referencia bancaria/)).toHaveValue('123456')
  })

  test("keeps a ride's typed data, in a dialog over the page", async ({ page, backend }) => {
    await page.clock.install()
    await page.goto('/lobby')
    await button(page, /^Pedir un viaje/).click()
    await page.getByLabel('Notas').fill('Portón azul')
    // No button is pressed after this. A background call finds the dead session, and the typed
    // note keeps the page from leaving for the login.
    backend.world.tokens.clear()
    await page.clock.fastForward(31_000)
    await signInOnTheSpot(page)
    await expect(renewal(page)).toBeHidden()
    await expect(page.getByLabel('Notas')).toHaveValue('Portón azul')
  })

  test('keeps typed data if the support has ended it, even while a new password is chosen', async ({
    page,
    backend,
  }) => {
    await fillTransfer(page)
    backend.failNext({ call: CHECK, endsSessions: true })
    await button(page, 'Confirmar').click()
    // Set only after the session has ended, so that the renewing sign-in is the first to meet the
    // demand for a new password.
    backend.world.users.find(({ username }) => username === 'maria')!.must_change_password = true
    await signInOnTheSpot(page)
    await expect(page.getByText('Debes cambiar tu contraseña')).toBeVisible()
    await button(page, /^Enviar por Email/).click()
    await page.getByLabel('Ingresa el código').fill('123456')
    await button(page, 'Verificar Código').click()
    await page.getByLabel('Nueva Contraseña', { exact: true }).fill('otra-clave')
    await page.getByLabel('Confirmar Nueva Contraseña').fill('otra-clave')
    await button(page, 'Actualizar').click()
    await expect(page.getByText('Contraseña actualizada correctamente')).toBeVisible()
    await expect(page.getByLabel('Cantidad de Fuegos')).toHaveValue('25')
  })

  test('in another tab keeps a payment open until the user leaves it', async ({
    page,
    context,
    backend,
  }) => {
    await prepareTransfer(page)
    backend.world.tokens.clear()
    // The second tab meets the dead session. The first must show the renewal dialog and not leave
    // its prepared payment.
    await (await context.newPage()).goto('/games')
    await renewal(page).getByRole('button', { name: 'Salir y entrar de otra forma' }).click()
    await expect(page).toHaveURL('/login')
  })
})
