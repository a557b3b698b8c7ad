/*
 * Drives the wallet in a browser as María and compares what the page shows with what the test
 * backend holds: payments received, transfers sent, the history and purchases of Fires. A test
 * arranges the state by changing `backend.world` or by queuing a failure with `failNext`, then
 * works the page through its visible labels. Afterwards it reads balances, requests and recorded
 * calls straight from the backend. Failures are queued before the step that makes the call, and
 * the browser clock is installed before the page is opened.
 */
import type { APIRequestContext, Page, Route } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { PASSWORD, PEOPLE, STORES, walletOf } from '../backend/server/people.ts'
import { storedSession } from '../scripts/storedSession.ts'
import { comeBackTo, expect, passTimeUntil, signInAs, test } from './app.ts'

/**
 * Method and path together name a call, both for `failNext` and for `calls`.
 */
const TRANSFER = 'POST /api/economy/transfer'
const CARLOS = walletOf(PEOPLE.carlos.id)

/**
 * Reads the backend's state at the moment of the call and doesn't wait, so the page's own message
 * about the transfer has to be awaited first. An unknown name throws here instead of giving
 * undefined.
 */
const balanceOf = (backend: Backend, name: keyof typeof PEOPLE) =>
  backend.world.users.find(({ username }) => username === name)!.fires_balance
/**
 * The ids in the order in which the calls came in, refused and unanswered ones included. Equal ids
 * mean that the page repeated one transfer, a new id that it began another.
 */
const operationIds = (backend: Backend) =>
  backend.calls(TRANSFER).map(({ body }) => body.client_operation_id)

/** Turns an open purchase of Fires into one of María's. The returned function rejects it. */
function paidByMaria(backend: Backend, request: APIRequestContext) {
  // Takes the first pending request, so one has to exist before this is called. The owner changes
  // at once, the rejection comes only when the returned function runs, which lets a test open a
  // page in between.
  const payment = backend.world.fireRequests.find(({ status }) => status === 'pending')!
  payment.user_id = PEOPLE.maria.id
  return () =>
    request.put(`/api/economy/fire-requests/${payment.id}/reject`, {
      headers: { authorization: `Bearer ${storedSession('admin').token}` },
      data: { review_notes: 'La referencia no aparece' },
    })
}

// The sums below rest on María's starting balance of 500 Fires.
test.beforeEach(({ page }) => signInAs(page, 'maria'))

test('a user who shows the code to be paid sees there that the Fires have arrived', async ({
  page,
  backend,
  request,
}) => {
  // A payment before this read is part of the first balance.
  const isBalanceRead = page.waitForResponse(/economy\/balance/)
  await page.goto('/lobby?open=receive')
  const dialog = page.getByRole('dialog', { name: 'Recibir Fuegos' })
  await expect(dialog).toBeVisible()
  await isBalanceRead
  // Waits until the backend counts one user online, so that the payment comes while the open
  // dialog can be told of it.
  await expect.poll(() => backend.onlineNow()).toBe(1)
  // Pays María through the API as another user. Both payers send the same amount and the same
  // operation id, so the test also shows that an id marks a repeat only for its own sender: the
  // second payment isn't taken for the first.
  const pay = (name: 'luis' | 'carlos') =>
    request.post('/api/economy/transfer', {
      headers: { authorization: `Bearer ${storedSession(name).token}` },
      data: { to_wallet_id: walletOf(PEOPLE.maria.id), amount: 20, client_operation_id: 'pan' },
    })
  await pay('luis')
  await expect(dialog.getByRole('status')).toContainText('Llegaron 20,00 🔥')
  await expect(dialog.getByRole('status')).toContainText('De Luis Gil (@luis) · Hoy')
  // The next customer pays the same price, and both payments are listed.
  await pay('carlos')
  // One pattern over the whole status text checks the order too: the newest payment stands first.
  await expect(dialog.getByRole('status')).toContainText(
    /De Carlos .* · Hoy.*De Luis Gil \(@luis\) · Hoy/,
  )
})

test.describe('sending Fires', () => {
  // Locators are looked up anew at each use, so these also work after the form was closed and
  // opened again.
  const fields = (page: Page) => ({
    destination: page.getByLabel('Dirección de Billetera Destino'),
    amount: page.getByLabel('Cantidad de Fuegos'),
  })
  const confirmButton = (page: Page) => page.getByRole('button', { name: 'Confirmar Envío' })

  // Presses no button, so a test can look at the fee or at a disabled button before going on.
  async function fillIn(page: Page, destination: string, amount: string): Promise<void> {
    await fields(page).destination.fill(destination)
    await fields(page).amount.fill(amount)
  }
  /** Goes from the filled form through the password to the last question. */
  async function passPassword(page: Page): Promise<void> {
    await page.getByRole('button', { name: 'Continuar' }).click()
    await page.getByLabel('Contraseña Actual').fill(PASSWORD)
    // Names match as substrings by default, and "Confirmar Envío" would match as well without
    // `exact`.
    await page.getByRole('button', { name: 'Confirmar', exact: true }).click()
    // Ends only when the last question shows, so that `confirmButton` can be pressed next. Up to
    // here the transfer call has not been made.
    await expect(page.getByText('Esta acción no se puede deshacer')).toBeVisible()
  }

  test('moves them once, however often the button is pressed', async ({ page, backend }) => {
    await page.goto('/profile?tab=fires')
    await page.getByRole('button', { name: 'Enviar', exact: true }).click()
    await fillIn(page, CARLOS, '25,5')
    await expect(page.getByText('Comisión (5%):')).toBeVisible()
    await passPassword(page)
    // The recipient's name comes with the user name: an address says nothing, and a name can be
    // copied.
    const recipient = `${PEOPLE.carlos.name} (@carlos)`
    await expect(page.getByText(recipient, { exact: true })).toBeVisible()
    // The answer is held for 300 ms, so the second click of the double click falls into the time
    // when the first transfer is still open.
    backend.failNext({ call: TRANSFER, delay: 300 })
    await confirmButton(page).dblclick()
    await expect(page.getByText('25,5 fuegos enviados exitosamente')).toBeVisible()
    await expect(page.getByRole('dialog')).toBeHidden()

    // Comparing the whole list proves that a single call went out. The comma that was typed has
    // become a point: "25,5" is sent as the string "25.5".
    expect(backend.calls(TRANSFER).map(({ body }) => body)).toEqual([
      { to_wallet_id: CARLOS, amount: '25.5', client_operation_id: expect.any(String) },
    ])
    // The fee is 5% of 25.5, which is 1.275 and is rounded to 1.28. It is charged on top of the
    // amount: María pays 26.78 and keeps 473.22, while Carlos gets the full 25.5.
    expect(balanceOf(backend, 'maria')).toBe(500 - 25.5 - 1.28)
    expect(balanceOf(backend, 'carlos')).toBe(525.5)

    // The history and the next transfer show the new balance at once.
    await page.goto('/profile?tab=fires')
    await expect(page.getByRole('listitem').first()).toContainText(`Para ${recipient}`)
    await expect(page.getByRole('listitem').first()).toContainText('Balance: 473,22')
    await page.getByRole('button', { name: 'Enviar', exact: true }).click()
    await expect(page.getByText('Balance disponible: 473,22')).toBeVisible()
  })

  test('shows the balance that is left if Fires were spent elsewhere', async ({
    page,
    backend,
  }) => {
    await page.goto('/profile?open=send')
    await fillIn(page, CARLOS, '400')
    await passPassword(page)
    // Changed behind the page's back, after the form has accepted 400 plus a fee of 20 against a
    // balance of 500. So it takes the backend's refusal to bring the new balance to the form.
    backend.world.users.find(({ username }) => username === 'maria')!.fires_balance = 100
    await confirmButton(page).click()
    await expect(page.getByText('Balance insuficiente', { exact: true })).toBeVisible()
    await expect(page.getByText('Balance disponible: 100,00')).toBeVisible()
  })

  test("charges no fee to a store, and names the wallet's owner", async ({ page, backend }) => {
    await page.goto('/profile?open=send')
    // This is the whole balance. With the usual 5% it would cost 525 and couldn't be paid.
    await fillIn(page, walletOf(STORES.espiga.id), '500')
    await expect(page.getByText('Billetera de tienda: Panadería La Espiga')).toBeVisible()
    await expect(page.getByText('Comisión (0% - tienda):')).toBeVisible()
    await passPassword(page)
    await confirmButton(page).click()
    await expect(page.getByText('500 fuegos enviados exitosamente')).toBeVisible()
    expect(balanceOf(backend, 'maria')).toBe(0)
    expect(backend.world.storeAccounts[STORES.espiga.id]?.transactions[0]?.amount_fires).toBe(500)
  })

  test('can repeat a transfer without sending it twice', async ({ page, backend }) => {
    await page.goto('/profile?open=send')
    await fillIn(page, CARLOS, '400')
    await passPassword(page)
    // `losesAnswer` lets the backend carry out the transfer and drops only the answer. 400 and a
    // fee of 20 are gone, which leaves 80.
    backend.failNext({ call: TRANSFER, losesAnswer: true })
    await confirmButton(page).click()
    await expect(page.getByText('Error al enviar fuegos')).toBeVisible()
    await expect(page.getByRole('alert')).toContainText('No recibimos respuesta')
    // The Fires have left, and the same transfer can be repeated although the rest is too small for
    // it.
    await expect(page.getByText('Balance disponible: 80,00')).toBeVisible()
    await passPassword(page)
    await confirmButton(page).click()
    await expect(page.getByText('400 fuegos enviados exitosamente')).toBeVisible()

    // The repeat carries the id of the first try, by which the backend can tell that it has
    // already paid. Under a new id it would cost another 420 Fires, and only 80 are left.
    const [first, second] = operationIds(backend)
    expect(second).toBe(first)
    expect(balanceOf(backend, 'maria')).toBe(80)
    expect(balanceOf(backend, 'carlos')).toBe(900)
  })

  test('an unanswered transfer outlasts a reload, and comes before the next one', async ({
    page,
    backend,
  }) => {
    await page.goto('/profile?open=send')
    await fillIn(page, CARLOS, '10')
    await passPassword(page)
    // The transfer is carried out, then the backend stays out of reach until `restoreNetwork`, so
    // the retry below fails too.
    backend.failNext({ call: TRANSFER, losesAnswer: true, thenAwayFor: Infinity })
    await confirmButton(page).click()
    await expect(page.getByText('Error al enviar fuegos. No llegó respuesta')).toBeVisible()
    const again = page.getByRole('button', { name: 'Reintentar envío' })
    await again.click()
    // The button is enabled again once the retry has failed. Restoring the network earlier could
    // let that retry through.
    await expect(again).toBeEnabled()
    backend.restoreNetwork()

    // On another page it opens by itself.
    await page.goto('/lobby')
    await fillIn(page, CARLOS, '20')
    // The form can be filled in for a new transfer, but doesn't let it pass while the old one is
    // unsettled.
    await expect(page.getByRole('button', { name: 'Continuar' })).toBeDisabled()
    // A refusal for too many tries leaves it unanswered.
    backend.failNext({ call: TRANSFER, status: 429 })
    await again.click()
    await expect(page.getByText('Error al enviar fuegos. Demasiados intentos')).toBeVisible()
    await again.click()
    await expect(page.getByText('10 fuegos enviados exitosamente')).toBeVisible()
    // The form still holds the 20 that was typed before, so only the password is left.
    await passPassword(page)
    await confirmButton(page).click()
    await expect(page.getByText('20 fuegos enviados exitosamente')).toBeVisible()

    const [ten, ...later] = operationIds(backend)
    // After the first call for 10 come the one refused with 429, the one that succeeded, and the
    // transfer of 20 under a new id. The retry without a network isn't among them. Carlos gets the
    // 10 once: 500 + 10 + 20 = 530.
    expect(later.map((id) => id === ten)).toEqual([true, true, false])
    expect(balanceOf(backend, 'carlos')).toBe(530)
  })

  test("another tab's unanswered transfer goes first, and is not reported as this one", async ({
    page,
    context,
    backend,
  }) => {
    // This tab goes up to the last question before the other one sends, so it can't have learned
    // of the unanswered transfer while the form was being filled in.
    await page.goto('/profile?open=send')
    await fillIn(page, CARLOS, '20')
    await passPassword(page)

    // A tab of the same context shares its storage with the first, as two tabs of one browser do.
    // The hook above signs in only the first page.
    const other = await context.newPage()
    await signInAs(other, 'maria')
    await other.goto('/profile?open=send')
    await fillIn(other, walletOf(PEOPLE.rosa.id), '10')
    await passPassword(other)
    backend.failNext({ call: TRANSFER, losesAnswer: true })
    await confirmButton(other).click()
    await expect(other.getByText('No recibimos respuesta')).toBeVisible()

    // The first press settles the other tab's transfer instead of sending this one. That is why
    // Carlos still has 500 below, and why a second press is needed for his 20.
    await confirmButton(page).click()
    await expect(page.getByRole('status').filter({ hasText: 'anterior' })).toHaveText(
      `Se realizó tu envío anterior10,00 🔥 a ${walletOf(PEOPLE.rosa.id)}. Este aún falta por confirmar.`,
    )
    await expect(page.getByText('exitosamente')).toBeHidden()
    // The other tab no longer offers to repeat it.
    await expect(other.getByText('Este envío ya se realizó en otra pestaña.')).toBeVisible()
    await expect(other.getByRole('dialog')).toBeHidden()
    expect(balanceOf(backend, 'carlos')).toBe(500)
    await confirmButton(page).click()
    await expect(page.getByText('20 fuegos enviados exitosamente')).toBeVisible()
    expect(balanceOf(backend, 'carlos')).toBe(520)
    // Both transfers with their fees, each charged once: 10.50 for Rosa's and 21 for Carlos's.
    expect(balanceOf(backend, 'maria')).toBe(500 - 31.5)
  })

  test('one that never arrived can be discarded', async ({ page, backend }) => {
    await page.goto('/profile?open=send')
    await fillIn(page, walletOf(PEOPLE.rosa.id), '10')
    await passPassword(page)
    // The call is lost before the backend acts on it. The delay of one second leaves time to close
    // the form before the failure shows.
    backend.failNext({ call: TRANSFER, neverArrives: true, delay: 1000 })
    await confirmButton(page).click()
    // The form is closed before the call fails, so a notice leads back to it.
    await page.getByRole('button', { name: 'Cerrar', exact: true }).click()
    await expect(page.getByText('Revisa si salió tu envío de 10,00 🔥')).toBeVisible()
    await page.getByRole('button', { name: 'Ver', exact: true }).click()
    await page.getByRole('button', { name: 'Descartar' }).click()
    await fillIn(page, CARLOS, '10')
    await passPassword(page)
    await confirmButton(page).click()
    await expect(page.getByText('10 fuegos enviados exitosamente')).toBeVisible()
    // Only the 10.50 for Carlos is missing. Had the discarded transfer gone out after all, 479
    // would be left.
    expect(balanceOf(backend, 'maria')).toBe(489.5)
  })

  test('reads an amount as it is typed and corrected', async ({ page }) => {
    await page.goto('/profile?open=send')
    const { amount } = fields(page)
    // Pairs of what is typed and what the field shows once it is left. The digits after a lone
    // separator decide: one digit makes the point in "12.5" a decimal one, three make the comma in
    // "10,000" a separator of thousands. With both signs, as in "2.941,20", the comma begins the
    // decimals.
    for (const [keys, left] of [
      ['2.941,20', '2.941,20'],
      ['12.5', '12,50'],
      ['10,000', '10.000'],
    ] as const) {
      await amount.clear()
      await amount.pressSequentially(keys)
      await expect(amount).toHaveValue(keys)
      await amount.blur()
      await expect(amount).toHaveValue(left)
    }
    // The point was set by the field itself, and is not read as a decimal one.
    await amount.press('End')
    // "10.000" becomes "10.00", which read afresh would be ten. The field still knows that the
    // point marks thousands, and gets 1000.
    await amount.press('Backspace')
    await expect(page.getByText('1.000,00 🔥')).toBeVisible()
    // Once the text is edited the point disappears, as the next digits could make it look like a
    // decimal one.
    await expect(amount).toHaveValue('1000')
    await amount.blur()
    // The caret goes before the last zero, so the digits go in like this: 100|0, 1002|0, 10025|0.
    for (const key of ['End', 'ArrowLeft', '2', '5']) await amount.press(key)
    await expect(amount).toHaveValue('100250')
    // A comma that the field has set always begins the decimals, whatever digits follow.
    await amount.fill('12,5')
    await amount.blur()
    // Leaving the field turned "12,5" into "12,50". The keys then make it "12,507", "12,50",
    // "12,5", "12,50" and "12,500". Typed into an empty field that last text would mean 12500, but
    // here it stays 12.50.
    for (const key of ['End', '7', 'Backspace', 'Backspace', '0', '0']) await amount.press(key)
    await expect(amount).toHaveValue('12,500')
    await expect(page.getByText('12,50 🔥')).toBeVisible()
    // A text that replaces all is read as if it was typed.
    await amount.fill('10,000')
    await amount.blur()
    await expect(amount).toHaveValue('10.000')
  })

  test('a slow transfer says so, and a lost password check is not called a wrong password', async ({
    page,
    backend,
  }) => {
    await page.clock.install()
    await page.goto('/profile?open=send')
    await fillIn(page, CARLOS, '10')
    // The password check is lost on its way, so nothing is known about the password. The form must
    // blame the connection, and the same password gets through on the next press.
    backend.failNext({
      call: `POST /api/profile/${PEOPLE.maria.id}/check-password`,
      neverArrives: true,
    })
    await page.getByRole('button', { name: 'Continuar' }).click()
    await page.getByLabel('Contraseña Actual').fill(PASSWORD)
    await page.keyboard.press('Enter')
    await expect(
      page.getByText('No se pudo verificar la contraseña. No llegó').first(),
    ).toBeVisible()
    await page.getByRole('button', { name: 'Confirmar', exact: true }).click()

    // The promise's own resolver serves as the route handler, so the first transfer request
    // becomes the value of `held` and hangs until `continue()`.
    const held = new Promise<Route>((hold) => void page.route('**/api/economy/transfer', hold))
    await confirmButton(page).click()
    const transfer = await held
    // The clock jumps only after the request was caught, so that the time counts as waiting for
    // it. The notice must not end the transfer: the same request still succeeds afterwards.
    await page.clock.fastForward(31_000)
    await expect(page.getByText('Tu solicitud sigue en camino')).toBeVisible()
    await transfer.continue()
    await expect(page.getByText('10 fuegos enviados exitosamente')).toBeVisible()
    await expect(page.getByText('Tu solicitud sigue en camino')).toBeHidden()
  })

  test('a late answer does not change the next transfer', async ({ page }) => {
    // The promise's executor runs at once, so `answer` is the real resolver before a request can
    // reach the route. Until it is called, the route holds back the transfer.
    let answer = () => {}
    const isTime = new Promise<void>((resolve) => (answer = resolve))
    await page.route('**/api/economy/transfer', async (route) => {
      await isTime
      await route.continue()
    })
    // The dialog opens above the history, which shows again once it is closed.
    await page.goto('/profile?tab=fires&open=send')
    await fillIn(page, CARLOS, '10')
    await passPassword(page)
    await confirmButton(page).click()
    await page.getByRole('button', { name: 'Cerrar', exact: true }).click()
    await page.getByRole('button', { name: 'Enviar', exact: true }).click()
    await fillIn(page, CARLOS, '20')
    answer()
    // The new balance, 500 less 10.50, proves that the late answer has been taken in. Only after
    // that does the next check mean something: the 20 typed for the following transfer is still
    // there.
    await expect(page.getByText('Balance disponible: 489,50')).toBeVisible()
    await expect(fields(page).amount).toHaveValue('20')
  })

  test('without a network fails at once and sends nothing later', async ({ page, backend }) => {
    await page.goto('/profile?open=send')
    await fillIn(page, CARLOS, '10')
    await passPassword(page)
    // Cut off only now, because the password step before it needs the backend.
    await page.context().setOffline(true)
    await confirmButton(page).click()
    await expect(page.getByText('Error al enviar fuegos')).toBeVisible()
    await page.context().setOffline(false)
    // Going through the password again with the network back gives a queued transfer the time to
    // leave. The list of calls has to be empty even then.
    await passPassword(page)
    expect(backend.calls(TRANSFER)).toEqual([])
  })

  test('pastes an address in place of the old one', async ({ page, context }) => {
    await context.grantPermissions(['clipboard-read', 'clipboard-write'])
    await page.goto('/profile?open=send')
    const { destination } = fields(page)
    await destination.fill(walletOf(PEOPLE.rosa.id))
    // Blanks at both ends and four more digits surround the address, as a careless copy might
    // bring. The field keeps exactly the address, and the old one is gone although the caret stood
    // at its end.
    await page.evaluate((text) => navigator.clipboard.writeText(text), `  ${CARLOS}1234 `)
    await destination.press('End')
    await destination.press('ControlOrMeta+v')
    await expect(destination).toHaveValue(CARLOS)
    await destination.fill('7')
    await page.getByRole('button', { name: 'Pegar' }).click()
    await expect(destination).toHaveValue(CARLOS)
  })
})

test.describe('the history', () => {
  test('goes page by page and tab by tab', async ({ page, backend }) => {
    await page.goto('/profile?tab=fires')
    const movements = page.getByRole('list', { name: 'Movimientos' }).getByRole('listitem')
    await expect(movements).toHaveCount(25)
    await expect(movements.first()).toContainText('+250,00 🔥')
    // The total includes the movement that isn't shown: 30 are counted, but 25 and 4 are listed.
    await expect(page.getByText('Pág 1 / 2 (30 tx)')).toBeVisible()
    await page.getByRole('button', { name: 'Página siguiente' }).click()
    // The 30th movement is the wallet's opening balance, which customers don't see.
    await expect(movements).toHaveCount(4)

    // Leaves only movements in Fires, so that the other tab has nothing to list when it is opened.
    backend.world.movements = backend.world.movements.filter(({ currency }) => currency === 'fires')
    await page.getByRole('tab', { name: 'Monedas' }).click()
    await expect(page.getByText('No hay transacciones de monedas')).toBeVisible()
    await expect(page.getByRole('button', { name: 'Enviar', exact: true })).toBeHidden()
  })

  test("shows yesterday's payment as such on a page that stays open", async ({ page, backend }) => {
    // Dated now, before the page reads it, so the first label is today's on whatever day the test
    // runs.
    backend.world.movements[0]!.created_at = new Date().toISOString()
    await page.clock.install()
    await page.goto('/profile?tab=fires')
    const newest = page.getByRole('list', { name: 'Movimientos' }).getByRole('listitem').first()
    await expect(newest).toContainText('Hoy, ')
    // A day later the same row has to change its words without a reload.
    await page.clock.fastForward('24:00:00')
    await expect(newest).toContainText('Ayer, ')
  })

  test('says that it could not be read, and recovers by itself', async ({ page, backend }) => {
    const call = `GET /api/profile/${PEOPLE.maria.id}/transactions`
    // Fails at every try, so a retry can't remove the message until `reset` lets the call through.
    backend.failNext({ call, status: 403, times: Infinity })
    await page.clock.install()
    await page.goto('/profile?tab=fires')
    await expect(page.getByText('No pudimos leer tu historial')).toBeVisible()
    backend.reset()
    // The page reads again on a timer of its own. The installed clock is moved on until that has
    // happened, with no click or reload.
    await passTimeUntil(page, page.getByText('De Carlos Rivas'))
  })

  test('gives up a read that never answers', async ({ page }) => {
    await page.clock.install()
    // The empty handler neither answers nor aborts, so the request stays open.
    await page.route('**/transactions?*', () => {})
    // Both are started together, because the request may go out before `goto` returns. The clock
    // is moved only once the request exists, as its waiting time wouldn't have begun otherwise.
    await Promise.all([page.waitForRequest('**/transactions?*'), page.goto('/profile?tab=fires')])
    await page.clock.fastForward(31_000)
    await expect(page.getByText('No pudimos leer tu historial')).toBeVisible()
  })

  test('shows the goals and the state of a withdrawal', async ({ page, backend }) => {
    // This is the backend's own object, so the page will read the change.
    const [movement] = backend.world.movements
    Object.assign(movement!, { type: 'market_redeem', amount: -100 })
    // `failNext` can also give a fixed answer with status 200. The withdrawal repeats the
    // movement's time and amount, "100.00" for -100, since nothing else here links the two.
    backend.failNext({
      call: 'GET /api/market/my-redeems',
      status: 200,
      body: [
        {
          fires_amount: '100.00',
          created_at: movement!.created_at,
          status: 'rejected',
          processor_notes: 'La cédula no coincide',
        },
      ],
    })
    // The first goal is exceeded on purpose: 7 of 5 has to show as "5/5".
    const metas = [
      { key: 'games', title: 'Juega 5 partidas', current: 7, target: 5, completed: true },
      { key: 'experience', title: 'Llega a 150 puntos', current: 6, target: 150, completed: false },
    ]
    backend.failNext({
      call: 'GET /api/market/first-redeem-progress',
      status: 200,
      body: { is_first_redeem: true, all_metas_completed: false, metas },
    })
    await page.goto('/profile?tab=fires')
    await expect(page.getByText('Metas de retiro')).toBeVisible()
    await expect(page.getByText('5/5')).toBeVisible()
    const row = page.getByRole('list', { name: 'Movimientos' }).getByRole('listitem').first()
    await expect(row).toContainText('RECHAZADO')
    await expect(row).toContainText('"La cédula no coincide"')
    await page.getByRole('link', { name: 'Llega a 150 puntos' }).click()
    await expect(page.getByRole('link', { name: 'Comprar experiencia' })).toBeVisible()
  })
})

test.describe('buying Fires', () => {
  // 64 hexadecimal digits, the length of a transaction hash.
  const HASH = 'ab12'.repeat(16)

  async function payInUsdt(page: Page, amount: string, hash: string): Promise<void> {
    await page.goto('/profile?open=buy')
    await page.getByText('Pago en USD').click()
    await page.getByLabel('Monto a enviar en USDT').fill(amount)
    await page.getByLabel('Hash de Transacción').fill(hash)
    await page.getByRole('button', { name: 'Verificar y Enviar' }).click()
  }

  test('a payment in Bs waits for an administrator', async ({ page, backend }) => {
    await page.goto('/profile?open=buy')
    await page.getByText('Escribir en Bs').click()
    // 2485 Bs make 1000 Fires: a dollar is 100 Fires and, at the start, 248.5 Bs.
    await page.getByLabel('Monto en Bolívares (Bs)').fill('2485')
    // Four characters but only three digits, which is too few.
    await page.getByLabel('Referencia Bancaria').fill('12a3')
    await page.getByRole('button', { name: 'Enviar Solicitud' }).click()
    await expect(page.getByText('Referencia muy corta')).toBeVisible()
    // The clipboard still has the bank account that was copied. Its digits look like a reference.
    await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
    await page.getByRole('button', { name: 'Copiar Datos Bancarios' }).click()
    await page.getByRole('button', { name: 'Pegar' }).click()
    await expect(page.getByText('Copiaste los datos de la cuenta')).toBeVisible()
    await page.getByLabel('Referencia Bancaria').fill('1234')
    await page.getByRole('button', { name: 'Enviar Solicitud' }).click()
    await expect(page.getByText('Será revisada por un administrador.').first()).toBeVisible()
    await expect(page.getByRole('dialog')).toBeHidden()
    // The amount is sent in Fires and as text, not in the Bs that were typed. The balance below is
    // unchanged, as asking for Fires credits nothing yet.
    expect(backend.calls('POST /api/economy/request-fires')[0]!.body).toEqual({
      payment_method: 'bs',
      amount: '1000',
      bank_reference: '1234',
    })
    expect(balanceOf(backend, 'maria')).toBe(500)
  })

  test('a form closed before the answer comes keeps what was paid', async ({ page, backend }) => {
    await page.goto('/profile?open=buy')
    await page.getByLabel('Cantidad de Fuegos').fill('700')
    await page.getByLabel('Referencia Bancaria').fill('004512')
    // The delay leaves time to close the form while the call is still open, so the failure finds
    // no form to appear in.
    backend.failNext({ call: 'POST /api/economy/request-fires', neverArrives: true, delay: 2000 })
    await page.getByRole('button', { name: 'Enviar Solicitud' }).click()
    await page.getByRole('button', { name: 'Cerrar', exact: true }).click()
    const late = page.getByText('Revisa si llegó tu pedido de Fuegos')
    await expect(late).toBeVisible()
    await page.getByRole('button', { name: 'Ver', exact: true }).click()
    await expect(page.getByLabel('Referencia Bancaria')).toHaveValue('004512')

    // If the form is opened again before the failure, the next try removes the notice.
    backend.failNext({ call: 'POST /api/economy/request-fires', neverArrives: true, delay: 4000 })
    await page.getByRole('button', { name: 'Enviar Solicitud' }).click()
    await page.getByRole('button', { name: 'Cerrar', exact: true }).click()
    await page.getByRole('link', { name: 'Fuegos' }).click()
    await page.getByRole('button', { name: 'Comprar' }).click()
    await expect(late).toBeVisible()
    await page.getByRole('button', { name: 'Enviar Solicitud' }).click()
    await expect(page.getByText('Será revisada por un administrador.').first()).toBeVisible()
    await expect(late).toBeHidden()
    // An unanswered purchase would open again on a new page. The button shows that the page is
    // ready, without which a hidden dialog would prove nothing.
    await page.goto('/lobby')
    await expect(page.getByRole('button', { name: 'Mi Bolso' })).toBeVisible()
    await expect(page.getByRole('dialog')).toBeHidden()
  })

  test('a purchase without an answer can be repeated with a corrected amount', async ({
    page,
    backend,
  }) => {
    await page.goto('/profile?open=buy')
    await page.getByLabel('Referencia Bancaria').fill('004512')
    // The backend stores the first request and only its answer is lost, so the second one meets it
    // there.
    backend.failNext({ call: 'POST /api/economy/request-fires', losesAnswer: true })
    // The reference is filled in once, before the loop. After the reload the second round relies
    // on the form having kept it.
    for (const [amount, answer] of [
      ['700', 'Error al enviar solicitud. No llegó'],
      ['7000', 'Será revisada por un administrador.'],
    ] as const) {
      await page.getByLabel('Cantidad de Fuegos').fill(amount)
      await page.getByRole('button', { name: 'Enviar Solicitud' }).click()
      await expect(page.getByText(answer).first()).toBeVisible()
      // The phone drops the page while the buyer looks up the amount at the bank.
      await page.reload()
    }
    // One request with 7000: sending the same reference again has corrected the stored 700 instead
    // of adding a second purchase.
    const marias = backend.world.fireRequests.filter(({ reference }) => reference === '004512')
    expect(marias).toMatchObject([{ amount: 7000 }])
  })

  test('a purchase without an answer says so until it is sent again', async ({ page, backend }) => {
    const request = 'POST /api/economy/request-fires'
    await page.clock.install()
    backend.tellsTime = true
    await page.goto('/profile?open=buy')
    await page.getByLabel('Cantidad de Fuegos').fill('700')
    await page.getByLabel('Referencia Bancaria').fill('004512')
    backend.failNext({ call: request, neverArrives: true })
    await page.getByRole('button', { name: 'Enviar Solicitud' }).click()
    const notice = page.getByText('No recibimos respuesta (referencia 004512)')
    await expect(notice).toBeVisible()
    await page.goto('/lobby')
    await expect(notice).toBeVisible()
    await page.getByRole('button', { name: 'Cerrar', exact: true }).click()
    // Even ten hours after it was closed, the form opens by itself on the next page, because the
    // purchase is still unanswered.
    await page.clock.fastForward('10:00:00')
    await page.goto('/lobby')
    // A refusal for too many tries says nothing about the first request, so the notice has to
    // stay.
    backend.failNext({ call: request, status: 429 })
    await page.getByRole('button', { name: 'Enviar Solicitud' }).click()
    // Both calls are recorded, the lost one and the refused one. Waiting for the second keeps the
    // next check from passing before it was even sent.
    await expect.poll(() => backend.calls(request)).toHaveLength(2)
    await expect(notice).toBeVisible()
    await page.getByRole('button', { name: 'Enviar Solicitud' }).click()
    await expect(page.getByRole('dialog')).toBeHidden()
    await page.goto('/lobby')
    await expect(page.getByRole('button', { name: 'Mi Bolso' })).toBeVisible()
    await expect(page.getByRole('dialog')).toBeHidden()
  })

  test('a buyer whose payment was rejected reads the reason above the form before paying again', async ({
    page,
    request,
    backend,
  }) => {
    // The request is María's before the page opens, but it is rejected only while she is in the
    // lobby.
    const reject = paidByMaria(backend, request)
    await page.goto('/lobby')
    await reject()
    await page.getByTitle('Mensajes').click()
    // The pattern asks for an unread message that ends with the rejection. A click on it leads to
    // the purchase form.
    await page.getByRole('button', { name: /^Sin leer.*fue rechazada$/ }).click()
    const purchase = page.getByRole('dialog', { name: 'Comprar Fuegos' })
    await expect(purchase).toContainText('La referencia no aparece')
  })

  test('opening the form marks the message about a rejected payment as read', async ({
    page,
    request,
    backend,
  }) => {
    await paidByMaria(backend, request)()
    // A reference to the backend's own message, so the poll at the end can see it change.
    const [told] = backend.world.inboxMessages
    expect(told!.title).toMatch(/fue rechazada$/)
    await page.goto('/profile?open=buy')
    await expect(page.getByText('La referencia no aparece')).toBeVisible()
    await expect.poll(() => told!.is_read).toBe(true)
  })

  test('a buyer who comes back from the bank finds the purchase and its rate unchanged', async ({
    page,
    backend,
  }) => {
    await page.goto('/profile?tab=fires')
    await page.getByRole('button', { name: 'Comprar' }).click()
    await page.getByText('Escribir en Bs').click()
    await page.getByLabel('Monto en Bolívares (Bs)').fill('2485')
    const promised = page.getByText('Recibirás aproximadamente 1.000,00 🔥')
    await expect(promised).toBeVisible()

    // At 260 the same 2485 Bs would give only about 955 Fires, so a page that took the new rate
    // would show it.
    backend.world.fiat.operationalRate = { rate: 260 }
    const rates = 'GET /api/economy/fiat-context'
    // Counted before the page loads again. The poll below then proves that the rates were read
    // anew, and that the promise isn't unchanged just because the page hasn't asked yet.
    const before = backend.calls(rates).length
    // A dialog that the address opens comes first.
    await page.goto('/lobby?open=receive')
    await page.getByRole('dialog', { name: 'Recibir Fuegos' }).getByLabel('Cerrar').click()
    await expect(promised).toBeVisible()
    await page.goto('/lobby')
    await expect.poll(() => backend.calls(rates).length).toBeGreaterThan(before)
    await expect(promised).toBeVisible()
    await page.getByLabel('Referencia Bancaria').fill('1234')
    await page.getByRole('button', { name: 'Enviar Solicitud' }).click()
    await expect(page.getByRole('dialog')).toBeHidden()
    expect(backend.calls('POST /api/economy/request-fires')[0]!.body.amount).toBe('1000')
    await page.reload()
    await expect(page.getByTitle('Mensajes')).toBeVisible()
    await expect(page.getByRole('dialog')).toBeHidden()

    // A reference can't be used twice: it is easily copied from the last payment, and the new one
    // is then never found.
    backend.world.fireRequests[0]!.created_at = new Date(Date.now() - 3_600_000).toISOString()
    // The first request now lies an hour back, so this is another purchase and not a repeat of the
    // same one.
    await page.goto('/lobby?open=buy')
    await page.getByLabel('Cantidad de Fuegos a Solicitar').fill('1000')
    await page.getByLabel('Referencia Bancaria').fill('1234')
    await page.getByRole('button', { name: 'Enviar Solicitud' }).click()
    await expect(page.getByText('Con esta referencia ya pediste 1.000,00 🔥')).toBeVisible()
  })

  test("a purchase left open overnight names today's price", async ({ page, backend }) => {
    await page.clock.install()
    await page.goto('/profile?tab=fires')
    await page.getByRole('button', { name: 'Comprar' }).click()
    // 1000 Fires are 10 dollars: 2485 Bs at 248.5, 2600 at 260 and 2700 at 270.
    await page.getByLabel('Cantidad de Fuegos a Solicitar').fill('1000')
    await expect(page.getByText('Deposita: 2.485,00 Bs')).toBeVisible()
    backend.world.fiat.operationalRate = { rate: 260 }
    // After ten hours the page has to take the new rate, unlike after the short absence in the
    // test before.
    await page.clock.fastForward('10:00:00')
    await comeBackTo(page)
    await expect(page.getByText('Deposita: 2.600,00 Bs')).toBeVisible()

    // The phone may also drop the page while the buyer is at the bank.
    backend.world.fiat.operationalRate = { rate: 270 }
    await page.clock.fastForward('01:00:00')
    await page.goto('/lobby')
    await expect(page.getByText('Deposita: 2.700,00 Bs')).toBeVisible()
    // The buyer may have sent the old amount already, and can ask for the Fires that it pays for.
    await expect(page.getByText('¿Ya enviaste Bs 2.485,00?')).toBeVisible()
    // The amount asked about is the first one shown, not the 2600 in between. At 2.70 Bs for one
    // Fire, 2485 Bs now give 920.37, shown as 920.
    await page.getByRole('button', { name: 'Pedir por lo que envié' }).click()
    await expect(page.getByLabel('Monto en Bolívares (Bs)')).toHaveValue('2.485,00')
    await expect(page.getByText('Recibirás aproximadamente 920,00 🔥')).toBeVisible()
  })

  test('a page that is older than the site does not say where to pay', async ({ page }) => {
    await page.clock.install()
    await page.goto('/profile?tab=fires')
    // The start page now names another script than the one that is running, by which an open page
    // can tell that the site has changed. The route is set after `goto`, so the open page is the
    // older one.
    const body = '<script type="module" crossorigin src="/assets/index-newer.js"></script>'
    await page.route(
      ({ pathname }) => pathname === '/',
      (route) => route.fulfill({ contentType: 'text/html', body }),
    )
    await page.clock.fastForward('02:00:00')
    await page.getByRole('button', { name: 'Comprar' }).click()
    await expect(page.getByText('La cuenta pudo cambiar')).toBeVisible()
    await expect(page.getByText('Copiar Datos Bancarios')).toBeHidden()
  })

  test('a payment in USDT is credited once the blockchain confirms it', async ({
    page,
    backend,
  }) => {
    await page.clock.install()
    // The request is stored although its answer is lost. The second press sends the same hash, and
    // the filter below finds a single request for it.
    backend.failNext({ call: 'POST /api/economy/request-fires', losesAnswer: true })
    // 9.99 USDT give 999 Fires without an administrator. The 10.01 in the next test is already too
    // much for that.
    await payInUsdt(page, '9,99', HASH)
    await expect(page.getByText('Error al enviar solicitud')).toBeVisible()
    await page.getByRole('button', { name: 'Verificar y Enviar' }).click()
    await expect(page.getByText('Verificando en la blockchain...')).toBeVisible()

    // Closed and opened again, the form still waits for the same payment.
    await page.getByRole('button', { name: 'Volver' }).click()
    await page.getByRole('button', { name: 'Comprar' }).click()
    // The page asks for the confirmation every few seconds.
    await passTimeUntil(page, page.getByText('¡Pago verificado y aprobado!'))
    await expect(page.getByText('¡999,00 fuegos acreditados automáticamente!')).toHaveCount(1)
    await page.getByRole('button', { name: '¡Listo!' }).click()
    const ofThisPayment = backend.world.fireRequests.filter(({ tx_hash }) => tx_hash === HASH)
    expect(ofThisPayment).toHaveLength(1)
    expect(balanceOf(backend, 'maria')).toBe(1499)

    // The old hash is still in the clipboard at the next payment, and proves nothing about it.
    await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
    await page.evaluate((text) => navigator.clipboard.writeText(text), HASH)
    // `filter` copies the list but not its objects, so this dates the backend's own request an
    // hour back.
    ofThisPayment[0]!.created_at = new Date(Date.now() - 3_600_000).toISOString()
    await page.goto('/profile?open=buy')
    await page.getByText('Pago en USD').click()
    await page.getByLabel('Monto a enviar en USDT').fill('9,99')
    await page.getByRole('button', { name: 'Verificar y Enviar' }).click()
    await expect(page.getByText('Hash de transacción requerido')).toBeVisible()
    await page.getByLabel('Hash de Transacción').fill(HASH)
    await page.getByRole('button', { name: 'Verificar y Enviar' }).click()
    await expect(page.getByText('Con este hash ya recibiste 999,00 🔥')).toBeVisible()
  })

  test('a larger payment needs an administrator', async ({ page, backend }) => {
    await payInUsdt(page, '10.01', HASH)
    await page.getByRole('button', { name: 'Verificar ahora' }).click()
    const verified = page.getByText('Pago verificado en blockchain')
    await expect(verified).toBeVisible()
    // The payment is verified, but María still has her 500 until an administrator acts.
    expect(balanceOf(backend, 'maria')).toBe(500)

    // The same payment sent again later shows its state.
    backend.world.fireRequests[0]!.created_at = new Date(Date.now() - 3_600_000).toISOString()
    // The test above shows a hash refused once its Fires were credited. This payment still waits,
    // so the form shows how it stands.
    await payInUsdt(page, '10.01', HASH)
    await expect(verified).toBeVisible()
  })

  test('a check without a result leads back to the state before', async ({ page, backend }) => {
    // Only the last digit differs, which makes a hash that the network doesn't know. Sending the
    // form makes the first check by itself.
    await payInUsdt(page, '10.01', HASH.replace(/.$/, '0'))
    const verify = 'GET /api/economy/verify-tx/'
    await expect.poll(() => backend.calls(verify).length).toBe(1)
    // The 502 answers the second check and says nothing about the payment, so the form stays at
    // "Verificando". The third check finds no such transaction.
    backend.failNext({ call: verify, status: 502 })
    await page.getByRole('button', { name: 'Verificar ahora' }).click()
    await expect(page.getByText('Verificando en la blockchain...')).toBeVisible()
    await page.getByRole('button', { name: 'Verificar ahora' }).click()
    await expect(page.getByText('La transacción no existe en la red indicada')).toBeVisible()
    // The fourth check answers `pending`, which is neither success nor failure, so the form goes
    // back to "Verificación fallida". The poll makes sure that the check was really made.
    backend.failNext({ call: verify, status: 200, body: { verification_status: 'pending' } })
    await page.getByRole('button', { name: 'Reintentar verificación' }).click()
    await expect.poll(() => backend.calls(verify).length).toBe(4)
    await expect(page.getByText('Verificación fallida')).toBeVisible()

    // The right hash replaces the wrong one, whose Fires will never come.
    await payInUsdt(page, '10.01', HASH)
    await expect(page.getByText('Verificando en la blockchain...')).toBeVisible()
    await page.goto('/profile?open=buy')
    await expect(page.getByText('· Referencia')).toContainText(HASH)
  })

  test('a check that gets stuck blocks no other, and a link is accepted for its hash', async ({
    page,
    backend,
  }) => {
    // The first two checks hang and don't reach the backend. From the third on the route no longer
    // applies, which is why one call is recorded below.
    await page.route('**/verify-tx/*', () => {}, { times: 2 })
    const hanging = () => page.waitForRequest('**/verify-tx/*')
    // The wait has to be set up before the step that causes the request. The hash is taken out of
    // a link that has more text before it and a query after it.
    await Promise.all([
      hanging(),
      payInUsdt(page, '5', `https://explorer.example/#/tx/${HASH}?a=1`),
    ])
    const checkNow = page.getByRole('button', { name: 'Verificar ahora' })
    await Promise.all([hanging(), checkNow.click()])
    await checkNow.click()
    await expect(page.getByText('Verificando en la blockchain...')).toBeVisible()
    expect(backend.calls(`GET /api/economy/verify-tx/${HASH}`)).toHaveLength(1)

    // The payment is credited even if its form is closed.
    await page.getByRole('button', { name: 'Cerrar y seguir' }).click()
    // This test has no installed clock to move on. The request is dated a minute back instead, so
    // that the next check finds it confirmed.
    backend.world.fireRequests[0]!.created_at = new Date(Date.now() - 60_000).toISOString()
    await page.goto('/profile?tab=fires')
    await expect(page.getByText('Pago en USDT verificado').first()).toBeVisible()
    // 5 USDT are 500 Fires, on top of the first 500.
    expect(balanceOf(backend, 'maria')).toBe(1000)
  })

  test('without a rate, the field for Bs says so and offers Fires', async ({ page, backend }) => {
    // Without a rate Bs can't be turned into Fires, so the form has to offer the other unit.
    delete backend.world.fiat.operationalRate
    await page.goto('/profile?open=buy')
    await page.getByText('Escribir en Bs').click()
    await expect(page.getByText('No hay una tasa disponible')).toBeVisible()
    await page.getByRole('button', { name: 'Pedir en Fuegos' }).click()
    await expect(page.getByLabel('Cantidad de Fuegos a Solicitar')).toBeVisible()
  })

  test('an address of one network is never shown for the other', async ({ page, backend }) => {
    const { config } = backend.world.fiat
    // Only the address for BSC is missing, the other one stays set. A form that fell back to it
    // would have the buyer pay to an address of the wrong network.
    delete config!.usdt_wallet_bsc
    await page.goto('/profile?open=buy')
    await page.getByText('Pago en USD').click()
    await expect(page.getByText(config!.usdt_official_wallet!)).toBeVisible()
    await page.getByText('BSC (BEP20)', { exact: true }).click()
    await expect(page.getByText('BSC (BEP20) no está disponible')).toBeVisible()
    await expect(page.getByText(config!.usdt_official_wallet!)).toBeHidden()
    // With no address to pay to, the form must not be sent either.
    await expect(page.getByRole('button', { name: 'Verificar y Enviar' })).toBeDisabled()
  })
})
