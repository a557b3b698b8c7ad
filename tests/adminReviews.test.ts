/*
 * Tests how administrators decide on purchases of fires and on withdrawals, and what the people
 * concerned get to see. The usual path is a request made by its owner or already in
 * `backend.world`, a card in the list, a dialog, and then a check of the balance, the recorded
 * calls and the owner's own page. Several tests write to that shared state while a page is open,
 * to play a colleague or a new request. The others deal with competing decisions, lost answers and
 * long lists.
 */
import type { Page } from '@playwright/test'
import { PEOPLE, STORES } from '../backend/server/people.ts'
import type { World } from '../backend/server/world.ts'
import { another, button, expect, passTimeUntil, signInAs, test } from './app.ts'

const balanceOf = ({ users }: World, id: string) =>
  users.find((one) => one.id === id)!.fires_balance
/**
 * The name has to match exactly, so text that merely contains it doesn't select another person's
 * card.
 */
const card = (page: Page, name: string) =>
  page.getByRole('listitem').filter({ has: page.getByText(name, { exact: true }) })
const dialog = (page: Page) => page.getByRole('dialog')

test('the first of two decisions about a purchase counts, and its buyer has the Fires', async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  const buyer = await another(browser, baseURL, 'maria')
  await buyer.goto('/profile?open=buy')
  await buyer.getByLabel('Cantidad de Fuegos a Solicitar').fill('250')
  await buyer.getByLabel('Referencia Bancaria').fill('004512')
  await button(buyer, 'Enviar Solicitud').click()
  await expect(dialog(buyer)).toBeHidden()
  await buyer.goto('/profile?tab=fires')
  await expect(buyer.getByText('Compra de Fuegos').first()).toBeVisible()

  const second = await another(browser, baseURL, 'mavo')
  await signInAs(page, 'admin')
  // Both administrators open the dialog before either confirms; otherwise the second would find no
  // card left to approve.
  for (const admin of [page, second]) {
    await admin.goto('/admin/fire-requests')
    // The oldest requests come first.
    const first = admin.getByRole('listitem').first()
    await expect(first).toContainText('patricia', { timeout: 15_000 })
    await expect(card(admin, 'maria')).toContainText('004512')
    await button(card(admin, 'maria'), 'Aprobar a maria').click()
    await expect(dialog(admin)).toContainText('250,00 🔥')
  }
  await page.getByLabel('Notas (opcional)').fill(' Verificada ')
  // The double click must lead to a single approval, which the recorded calls confirm below.
  await button(page, 'Confirmar Aprobación').dblclick()
  await expect(page.getByText('Solicitud aprobada exitosamente')).toBeVisible()
  await expect(dialog(page)).toBeHidden()
  await expect(card(page, 'maria')).toBeHidden()

  // New requests appear when the window gets the focus back and when a tab is chosen.
  const [paid] = backend.world.fireRequests
  // A copied request needs an id and a name of its own, and `pending` in place of the copied
  // status, to turn up as a new card in this tab.
  backend.world.fireRequests.unshift({ ...paid!, id: 'luis', username: 'luis', status: 'pending' })
  // The event is dispatched by hand because nothing in the test moves the focus away from the
  // window and back.
  await page.evaluate(() => window.dispatchEvent(new Event('focus')))
  await expect(card(page, 'luis')).toBeVisible()
  backend.world.fireRequests.unshift({ ...paid!, id: 'rosa', username: 'rosa', status: 'pending' })
  // This tab is already the chosen one, and pressing it again must still fetch the list. The next
  // step covers leaving the tab and coming back.
  await button(page, '⏳ Pendientes').click()
  await expect(card(page, 'rosa')).toBeVisible()
  backend.world.fireRequests.unshift({ ...paid!, id: 'ana', username: 'ana', status: 'pending' })
  await button(page, '✅ Aprobadas').click()
  await button(page, '⏳ Pendientes').click()
  await expect(card(page, 'ana')).toBeVisible()
  const approvals = backend.calls('PUT /api/economy/fire-requests')
  // Compared before the second administrator confirms, so the list holds just the first one's
  // approval. The notes arrive with their spaces, as typed.
  expect(approvals.map(({ body }) => body)).toEqual([{ review_notes: ' Verificada ' }])

  await button(second, 'Confirmar Aprobación').click()
  // The second dialog was still open from before, and its late approval is turned down with the
  // name of whoever was faster.
  await expect(second.getByText('admin ya aprobó esta solicitud')).toBeVisible()
  await button(dialog(second), 'Cancelar').click()
  await expect(card(second, 'maria')).toBeHidden()
  await button(second, '✅ Aprobadas').click()
  await expect(card(second, 'maria').first()).toContainText(/Verificada.*Por: admin/)

  // 500 + 250 = 750. Counting both approvals would have made it 1000.
  expect(balanceOf(backend.world, PEOPLE.maria.id)).toBe(750)
  const movements = buyer.getByRole('list', { name: 'Movimientos' })
  // The buyer's page isn't reloaded after the approval; the longer timeout gives it time to
  // refresh by itself.
  await expect(movements.getByText('Pago en Bs, referencia 004512', { exact: true })).toBeVisible({
    timeout: 15_000,
  })
})

test("a member of staff finds a buyer's Fires at once", async ({ page }) => {
  await signInAs(page, 'admin')
  await page.goto('/admin/users')
  const buyer = page.getByRole('listitem').filter({ hasText: '@patricia' })
  // Looking at the balance beforehand makes the page read the users once, so a copy kept from then
  // would show up as a wrong figure at the end.
  await expect(buyer).toContainText('🔥 500,00')
  await page.getByRole('link', { name: 'Solicitudes' }).click()
  await button(page, 'Aprobar a patricia').click()
  await button(page, 'Confirmar Aprobación').click()
  await expect(page.getByText('Solicitud aprobada exitosamente')).toBeVisible()
  // The way back is a link, since `page.goto` would load the app afresh and hide an outdated list.
  // Patricia's 500 fires must have become 1.500.
  await page.getByRole('link', { name: 'Usuarios' }).click()
  await expect(buyer).toContainText('🔥 1.500,00')
})

test('a withdrawal is paid to the account that its owner named, or given back with its fee', async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  // Leaves the owner's page open and returns a locator, which is evaluated anew at each check.
  // That lets the last lines of the test see the decision arrive there.
  const withdrawalOf = async (name: 'carlos' | 'rosa') => {
    const owner = await another(browser, baseURL, name)
    await owner.goto('/profile?tab=fires')
    const movements = owner.getByRole('list', { name: 'Movimientos' }).getByRole('listitem')
    return movements.filter({ hasText: 'Market Redeem' }).first()
  }
  const [ofCarlos, ofRosa] = [await withdrawalOf('carlos'), await withdrawalOf('rosa')]
  // 735,30 Bs are 3 USD at the rate of 245,10, or 300 fires at 100 per USD.
  await expect(ofRosa).toContainText(/PENDIENTE.*735,30 Bs/, { timeout: 15_000 })

  await signInAs(page, 'admin')
  await page.goto('/admin/redemptions')
  // The pattern asks for the amount, identity number, phone, bank and account in this order, as
  // the details needed for a payment in bolívares.
  await expect(card(page, 'rosa')).toContainText(
    /Bs 735,30.*V21458903.*\+584145550104.*Venezuela \(0102\).*01020501870000123456/,
  )
  await expect(card(page, 'carlos')).toContainText(/2,50 USDT.*USDT \(TRON\).*TDemoCarlos/)
  // This withdrawal is paid in USDT, so a bank on the card could mislead whoever pays it.
  await expect(card(page, 'carlos')).not.toContainText('Mercantil')

  await button(page, 'Rechazar a rosa').click()
  await button(page, 'Confirmar Rechazo').click()
  // A rejection needs a reason, because its owner gets to read it; the last check of this test
  // finds it on Rosa's page.
  await expect(page.getByText('La razón del rechazo es requerida')).toBeVisible()
  await page.getByLabel('Razón del rechazo *').fill('Cuenta de otra persona')
  await button(page, 'Confirmar Rechazo').click()
  await expect(page.getByText('Canje rechazado')).toBeVisible()
  await expect(card(page, 'rosa')).toBeHidden()
  // The 300 fires come back with their fee of 15: 500 + 315 = 815.
  expect(balanceOf(backend.world, PEOPLE.rosa.id)).toBe(815)

  await button(page, 'Aceptar a carlos').click()
  await expect(dialog(page)).toContainText('Pago:2,50 USDT')
  // Spaces alone count as an empty transaction id and are refused.
  await page.getByLabel('ID de Transacción *').fill('  ')
  await button(page, 'Confirmar Aceptación').click()
  await expect(page.getByText('El ID de transacción es requerido')).toBeVisible()
  await page.getByLabel('ID de Transacción *').fill(' 7c1f ')
  await page.getByLabel('URL del Comprobante (opcional)').fill('javascript:alert(1)')
  await button(page, 'Confirmar Aceptación').click()
  await expect(page.getByText('Canje aceptado exitosamente')).toBeVisible()
  await expect(page.getByText('No hay canjes pending')).toBeVisible()
  const accepted = backend.calls('POST /api/market/redeems/retiro-carlos-5/accept')
  // One call in all, so the refused attempt with the blank id never reached the backend. Text that
  // passes the check is sent untrimmed.
  expect(accepted.map(({ body }) => body)).toEqual([
    { transaction_id: ' 7c1f ', proof_url: 'javascript:alert(1)', notes: '' },
  ])
  await button(page, '✅ Completados').click()
  await expect(card(page, 'carlos').first()).toContainText('javascript:alert(1)')
  // The proof is shown as plain text and not as a link. The line above has to come first, since a
  // count of zero would also hold while the list is still loading.
  await expect(page.getByRole('link', { name: 'Ver comprobante' })).toHaveCount(0)

  // Both have the page open, and see the decision there.
  await expect(ofCarlos).toContainText('APROBADO', { timeout: 15_000 })
  await expect(ofRosa).toContainText(/RECHAZADO.*Cuenta de otra persona/)
})

test("a store's withdrawal is paid under its name, to the account that it named", async ({
  page,
  backend,
}) => {
  // Gives the store enough fires for the withdrawal of 300 and whatever is charged on top.
  backend.world.storeAccounts[STORES.brisa.id]!.balance = 1000
  // The request goes straight to the API in Daniela's name, as only the administrator's side is
  // tested here.
  await page.request.post(`/api/store/${STORES.brisa.id}/wallet/external-withdrawals`, {
    headers: { authorization: 'Bearer token-daniela' },
    data: {
      amount_fires: 300,
      payout_details: { bank: 'Banesco', account: '0134', notes: 'A nombre de Ana Ruiz' },
    },
  })
  await signInAs(page, 'admin')
  await page.goto('/admin/redemptions')
  // The card is found by the store's name, not by that of the person who asked. 300 fires make 3
  // USD, at 245,10 that is Bs 735,30.
  await expect(card(page, STORES.brisa.name)).toContainText(
    /Bs 735,30.*Banesco.*0134.*A nombre de Ana Ruiz/,
  )
  await button(page, `Aceptar a ${STORES.brisa.name}`).click()
  await page.getByLabel('ID de Transacción *').fill('0098')
  await button(page, 'Confirmar Aceptación').click()
  await expect(page.getByText('Canje aceptado exitosamente')).toBeVisible()
})

test('a member of staff about to pay a withdrawal learns that a colleague was faster', async ({
  page,
  backend,
}) => {
  const redeem = backend.world.redeems.find(({ id }) => id === 'retiro-rosa-26')!
  // An hour-old entry must still be shown, because a payment may have been started and not yet
  // recorded.
  redeem.openedBy = { mavo: Date.now() - 3_600_000 }
  await page.clock.install()
  await signInAs(page, 'admin')
  await page.goto('/admin/redemptions')
  // The card names a colleague who has it open, so that it isn't paid twice.
  await expect(card(page, 'rosa')).toContainText('Abierto por mavo para pagarlo')
  // Copying the account number counts as opening: most payments begin with it.
  await card(page, 'rosa').getByText('V21458903').click()
  await page.keyboard.press('Control+c')
  // Asked before the dialog is opened, so the copying alone must have registered this
  // administrator.
  await expect.poll(() => redeem.openedBy).toHaveProperty('admin')
  await button(page, 'Aceptar a rosa').click()
  await expect(dialog(page)).toContainText('Abierto por mavo para pagarlo')
  await page.getByLabel('ID de Transacción *').fill('0098')
  // Stands for a colleague who finishes the payment while this dialog is open and partly filled
  // in.
  redeem.status = 'completed'
  await passTimeUntil(
    page,
    dialog(page).getByText('Esto ya tiene una decisión, tuya o de otro administrador.'),
  )
  // The typed transaction id stays in the field, so a payment already made can still be traced.
  await expect(page.getByLabel('ID de Transacción *')).toHaveValue('0098')
})

test('after a lost answer a decision waits until the lists show who made it', async ({
  page,
  backend,
}) => {
  await page.clock.install()
  await signInAs(page, 'admin')
  await page.goto('/admin/redemptions')
  await button(page, 'Rechazar a rosa').click()
  await page.getByLabel('Razón del rechazo *').fill('Cuenta de otra persona')
  // After the lost answer the backend stays out of reach without limit, until `restoreNetwork` is
  // called. The outcome can't be learned in between.
  const lost = { losesAnswer: true, thenAwayFor: Number.POSITIVE_INFINITY }
  backend.failNext({ call: 'POST /api/market/redeems', ...lost })
  await button(page, 'Confirmar Rechazo').click()
  await expect(page.getByText('Aún no sabemos si se realizó')).toBeVisible()
  await expect(button(page, /Confirmar Rechazo/)).toBeDisabled()
  // The reason is locked together with the button, as the rejection may already have been recorded
  // with it.
  await expect(page.getByLabel('Razón del rechazo *')).toBeDisabled()
  // The opposite decision is barred meanwhile, too.
  await button(page, 'Cancelar').click()
  await button(page, 'Aceptar a rosa').click()
  await expect(page.getByText('Aún no sabemos si se realizó')).toBeVisible()
  await expect(button(page, /Confirmar Aceptación/)).toBeDisabled()

  backend.restoreNetwork()
  // The page finds out from the refreshed list that the rejection went through, reports it as a
  // success and closes the dialog.
  await passTimeUntil(page, page.getByText('Canje rechazado'))
  await expect(dialog(page)).toBeHidden()
  // One call, so the doubt was settled by reading and not by sending the decision again.
  expect(backend.calls('POST /api/market/redeems/retiro-rosa-26/reject')).toHaveLength(1)
})

test("the browser's search finds an account among fifty withdrawals", async ({ page, backend }) => {
  const [one] = backend.world.redeems.filter(({ id }) => id === 'retiro-rosa-26')
  // Adding 10 to the index keeps the ending at two digits. The accounts therefore end in 10 to 59,
  // are equally long and differ from one another.
  backend.world.redeems = Array.from({ length: 50 }, (_, index) => ({
    ...one!,
    id: `retiro-${index}`,
    bank_account: `010205018700001234${index + 10}`,
  }))
  await signInAs(page, 'admin')
  await page.goto('/admin/redemptions')
  await expect(card(page, 'rosa').first()).toBeVisible()
  // The number belongs to index 49, as 49 + 10 = 59, so the fiftieth account has to be in the
  // page's text even if it is far out of view. `find` searches that text like the browser's own
  // search does.
  expect(await page.evaluate('find("01020501870000123459")')).toBe(true)
})

test('a list that fails says so, and ten thousand old withdrawals open at once', async ({
  page,
  backend,
}) => {
  const [old] = backend.world.redeems.slice(-1)
  // The copies get ids of their own, so they count as ten thousand separate withdrawals.
  backend.world.redeems.push(
    ...Array.from({ length: 10_000 }, (_, index) => ({ ...old!, id: `viejo-${index}` })),
  )
  await signInAs(page, 'admin')
  backend.failNext({ call: 'GET /api/market/redeems/list', status: 400 })
  backend.failNext({ call: 'GET /api/market/redeems/list', status: 400, times: 2 })
  await page.goto('/admin/redemptions')
  await expect(page.getByText('No pudimos cargar los canjes')).toBeVisible({ timeout: 15_000 })
  await button(page, 'Reintentar').click()
  await expect(card(page, 'rosa')).toBeVisible()

  // The wait is set up before the click, or a quick answer could arrive unnoticed.
  const answer = page.waitForResponse('**/redeems/list')
  await button(page, '📋 Todos').click()
  // Waiting for the whole body takes the download out of the measurement: the one second that
  // follows is for showing the list.
  await (await answer).finished()
  await expect(card(page, 'carlos').first()).toBeVisible({ timeout: 1000 })
  // Fewer than 40 items are present although more than ten thousand match, so the page builds just
  // a part of a long list.
  expect(await page.getByRole('listitem').count()).toBeLessThan(40)
})
