/*
 * Drives the wallet dialog of one store as its owner luis, and compares what the page shows with
 * the world object of the backend. A test that needs other balances or debts sets them in that
 * world before it opens the wallet, so that the page reads the prepared numbers. Failures are
 * announced just before the click they should hit: the call either never arrives, or is carried
 * out and loses its answer. Balances, keys and call counts then show that Fires moved once.
 */
import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { PASSWORD, PEOPLE, STORES, walletOf } from '../backend/server/people.ts'
import { formatAmount } from '../src/core/format.ts'
import { expect, signInAs, test } from './app.ts'

const POST = `POST /api/store/${STORES.espiga.id}`
/**
 * Returns the object in the backend's world, not a snapshot, so a test can assign to it. A balance
 * read from it is a plain number and does not follow later changes.
 */
const accountIn = ({ world }: Backend) => world.storeAccounts[STORES.espiga.id]!
const luisIn = ({ world }: Backend) => world.users.find(({ id }) => id === PEOPLE.luis.id)!
/**
 * Looks only inside an open dialog. The match is exact because '100' would otherwise find the
 * button '1000' too.
 */
const button = (page: Page, name: string) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true })

/**
 * Returns once the balance heading is visible, so callers can use the dialog at once.
 */
async function openWallet(page: Page) {
  await signInAs(page, 'luis')
  await page.goto('/store/la-espiga/dashboard')
  await page.getByText('Billetera Fuegos (tienda)').click()
  await expect(page.getByText('Saldo actual en Fuegos')).toBeVisible()
}

test('nothing can be withdrawn before the commissions are paid, and each withdrawal is made once', async ({
  page,
  backend,
}) => {
  const before = luisIn(backend).fires_balance
  await openWallet(page)
  await expect(button(page, 'Retirar a dueño')).toBeDisabled()
  await expect(button(page, 'Crear solicitud')).toBeDisabled()
  await button(page, 'Pagar comisiones plataforma').click()
  await button(page, 'Pagar al personal').click()
  await expect(page.getByText('Comisiones de vendedores pagadas: 120,00 fuegos')).toBeVisible()

  await page.getByLabel('Selecciona dueño').selectOption({ label: 'luis (owner)' })
  await page.getByLabel('Monto a retirar').fill('20000')
  await button(page, 'Retirar a dueño').click()
  await expect(
    page.getByText('Disponible para retirar: 18.064,70 (comisión pendiente: 0,00)'),
  ).toBeVisible()

  // An earlier withdrawal has the same amount, and must not be taken for this one.
  await page.getByLabel('Monto a retirar').fill('5000')
  // This request is lost on the way, so the error is true and no Fires have moved. The form keeps
  // its amount for the next click.
  backend.failNext({ call: `${POST}/wallet/withdraw-to-owner`, neverArrives: true })
  await button(page, 'Retirar a dueño').click()
  await expect(page.getByText('Error al retirar Fuegos')).toBeVisible()
  // Now the withdrawal is carried out and only its answer is lost. The page has to find out that
  // it succeeded; withdrawing again would give luis 10000 more instead of 5000.
  backend.failNext({ call: `${POST}/wallet/withdraw-to-owner`, losesAnswer: true })
  await button(page, 'Retirar a dueño').click()
  await expect(page.getByText('Retiro exitoso')).toBeVisible()
  await expect(page.getByLabel('Monto a retirar')).toHaveValue('')
  expect(luisIn(backend).fires_balance).toBe(before + 5000)

  await page.getByLabel('Monto (🔥)').fill('300')
  await button(page, 'Crear solicitud').click()
  await expect(page.getByRole('list', { name: 'Solicitudes' })).toContainText('300,00 🔥')
  expect(Object.values(backend.world.redeems[0]!.store!.payout_details)).toEqual(
    Array(5).fill(null),
  )
  // 18.064,70 less the 5.000 withdrawn and the 300 requested is 12.764,70, so an open request
  // already holds back its amount.
  await expect(page.getByText('Disponible para dueño').locator('..')).toContainText('12.764,70')
})

test('Fires that a customer sends to the store show at once in its open wallet', async ({
  page,
  backend,
}) => {
  const { balance, transactions } = accountIn(backend)
  // Copies the first movement until there are seven, in the backend's own array.
  while (transactions.length < 7)
    transactions.push({ ...transactions[0]!, id: transactions.length })
  await openWallet(page)
  // The page must be connected before the transfer is made, or the update could go out with nobody
  // there to receive it.
  await expect.poll(() => backend.onlineNow()).toBe(1)
  await page.request.post('/api/economy/transfer', {
    headers: { authorization: 'Bearer token-maria' },
    data: { to_wallet_id: walletOf(STORES.espiga.id), amount: 100, client_operation_id: 'bread' },
  })
  await expect(page.getByText('Saldo actual en Fuegos').locator('..')).toContainText(
    formatAmount(balance + 100),
  )

  // All movements can be listed, not only the last five.
  const movements = page.getByRole('list', { name: 'Movimientos' }).getByRole('listitem')
  // Seven prepared movements and the 100 just received make eight, of which five show at first.
  await expect(movements).toHaveCount(5)
  await button(page, 'Ver anteriores').click()
  await expect(movements).toHaveCount(8)
  await page.request.post('/api/economy/transfer', {
    headers: { authorization: 'Bearer token-maria' },
    data: { to_wallet_id: walletOf(STORES.espiga.id), amount: 7, client_operation_id: 'milk' },
  })
  await expect(movements.first()).toContainText('+7,00')
})

test('Fires taken out of the store can be sent at once', async ({ page, backend }) => {
  Object.assign(accountIn(backend), { owedToPlatform: 0, owedToSellers: {} })
  await openWallet(page)
  await page.getByLabel('Selecciona dueño').selectOption({ label: 'luis (owner)' })
  await page.getByLabel('Monto a retirar').fill('5000')
  await button(page, 'Retirar a dueño').click()
  await expect(page.getByText('Tu saldo personal: 5.500,00 🔥')).toBeVisible()
  await page.keyboard.press('Escape')

  await page.getByTitle('Tasa BCV / Reproductor').click()
  await page.getByRole('button', { name: 'Historial' }).first().click()
  await button(page, 'Enviar').click()
  // The form must already count the 5.000 taken out: the 500 that luis had before could not cover
  // 4.000.
  await expect(page.getByText('Balance disponible: 5.500,00')).toBeVisible()
  await page.getByLabel('Dirección de Billetera Destino').fill(walletOf(PEOPLE.carlos.id))
  await page.getByLabel('Cantidad de Fuegos').fill('4000')
  await button(page, 'Continuar').click()
  await page.getByLabel('Contraseña Actual').fill(PASSWORD)
  await button(page, 'Confirmar').click()
  const confirmation = page.getByRole('dialog', { name: 'Confirmar Envío' })
  // The total is the 4.000 sent plus 200, which is 5 percent on top.
  await expect(confirmation).toHaveAccessibleDescription(/Total: *4\.200,00/)
  await button(page, 'Confirmar Envío').click()
  await expect(page.getByText('4000 fuegos enviados exitosamente')).toBeVisible()
})

test('a deposit whose answer got lost is repeated under its id', async ({ page, backend }) => {
  luisIn(backend).fires_balance = 700.5
  await openWallet(page)
  await button(page, '1000').click()
  await expect(button(page, 'Transferir a tienda')).toBeDisabled()
  await button(page, '500').click()
  backend.failNext({ call: `${POST}/wallet/deposit-from-owner`, losesAnswer: true })
  await button(page, 'Transferir a tienda').click()
  await expect(button(page, 'Reintentar')).toBeVisible()
  // With another amount chosen, only the unanswered deposit can be repeated.
  await button(page, '100').click()
  await expect(button(page, 'Transferir a tienda')).toBeDisabled()
  await button(page, 'Reintentar').click()
  await expect(page.getByText('Depósito enviado: 500,00 🔥')).toBeVisible()
  await expect(page.getByText('Tu saldo personal: 200,50 🔥')).toBeVisible()
  // One deposit on top of 18.450. A repeat taken for a new deposit would give 19.450 and a second
  // key below.
  expect(accountIn(backend).balance).toBe(18_950)
  expect([...accountIn(backend).deposits.keys()]).toEqual([
    expect.stringMatching(/^store_deposit_.+_\d{13}$/),
  ])
})

test('a double click buys one year, however fast the answer comes', async ({ page, backend }) => {
  // Enough for several payments, so a second one would not be refused for lack of Fires and would
  // show in the count.
  accountIn(backend).balance = 50_000
  // The next year can be bought at once, so the second click finds the button active.
  backend.failNext({
    call: `GET /api/store/${STORES.espiga.id}/subscription/status`,
    status: 200,
    body: { data: { status: 'active', totalDue: 12_000, canAfford: true } },
    times: Infinity,
  })
  await openWallet(page)
  const pay = button(page, 'Pagar suscripción + comisiones')
  // The delay holds the mouse button down for 50 ms in each click, which gives a fast answer time
  // to arrive before the second click ends.
  await pay.dblclick({ delay: 50 })
  await expect(page.getByText('REC-000002')).toBeVisible()
  await expect(pay).toBeEnabled()
  expect(backend.calls(`${POST}/subscription/pay`)).toHaveLength(1)
})

test('a subscription paid without an answer is recognised by its receipt, and no longer due', async ({
  page,
  backend,
}) => {
  // Less than the 12.450 due. The 40.000 of luis bring the store to 50.000, and one payment leaves
  // 37.550.
  accountIn(backend).balance = 10_000
  luisIn(backend).fires_balance = 40_000
  await openWallet(page)
  const shortage = page.getByText('A la tienda le faltan Fuegos para este pago.')
  await expect(shortage).toBeVisible()
  await page.getByLabel('Monto a transferir').fill('40000')
  await button(page, 'Transferir a tienda').click()
  await expect(shortage).toBeHidden()
  backend.failNext({ call: `${POST}/subscription/pay`, losesAnswer: true })
  await button(page, 'Pagar suscripción + comisiones').click()
  await expect(page.getByText('Suscripción pagada')).toBeVisible()
  await expect(page.getByText('REC-000002')).toBeVisible()
  await expect(button(page, 'Pagar suscripción + comisiones')).toBeDisabled()
  expect(accountIn(backend).balance).toBe(50_000 - 12_450)
})
