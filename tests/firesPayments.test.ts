/*
 * Pays store orders and rides with Fires, and checks that the buyer is charged once and told the
 * truth when answers or requests get lost. The counter's address shows whichever bill is current,
 * while an order's own address stays with that order, and several tests depend on the difference.
 * `losesAnswer` means that the back end took the payment but the page didn't hear of it;
 * `neverArrives` means that nothing was paid. Balances in `backend.world` tell which bill was
 * paid: Maria starts with 500 Fires, so 290 stands for the bill of 210, and 420 for the next
 * customer's bill of 80.
 */
import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE, type PersonName, STORES } from '../backend/server/people.ts'
import { seededOrders } from '../backend/store/orderSeed.ts'
import { expect, signInAs, test } from './app.ts'

const NUMBER = seededOrders().find(({ id }) => id === 'espiga-order-qr')!.invoice_number
const INVOICE = `/store/la-espiga/invoice/${NUMBER}`
const AT_THE_COUNTER = '/store/la-espiga/qr'
const ONE_ORDER = '/store/la-espiga/qr/qr-espiga'
const A_RIDE = '/transport/pay/viaje-carlos'

/**
 * Returns the back end's own object, not a copy, so a test can read the balance after a payment
 * and also set it beforehand.
 */
const userOf = ({ world }: Backend, name: PersonName) =>
  world.users.find(({ username }) => username === name)!
const payButton = (page: Page) => page.getByRole('button', { name: 'Pagar con mis Fires' })
const pays = (backend: Backend) => backend.calls('POST').filter(({ path }) => path.endsWith('/pay'))

test('a store is paid once, and the buyer gets the invoice', async ({ page, backend }) => {
  await signInAs(page, 'maria')
  await page.goto(AT_THE_COUNTER)
  await expect(page.getByRole('heading', { name: 'Panadería La Espiga' })).toBeVisible()
  await expect(page.getByText('210 Fires')).toBeVisible()
  // The delay keeps the first payment under way while the second click of the double click lands,
  // which must not pay again.
  backend.failNext({ call: 'POST /api/store/order/qr/qr-espiga/pay', delay: 300 })
  await payButton(page).dblclick()
  await expect(page.getByText('Pago QR completado con éxito')).toBeVisible()
  await expect(
    page.getByRole('heading', { name: new RegExp(`Factura #0*${NUMBER}$`) }),
  ).toBeVisible()
  await expect(page).toHaveURL(INVOICE)
  // An order that the store has entered itself counts as accepted.
  await expect(page.getByText('La tienda aceptó este pedido')).toBeVisible()

  expect(pays(backend)).toHaveLength(1)
  expect(userOf(backend, 'maria').fires_balance).toBe(290)
  expect(backend.world.storeAccounts[STORES.espiga.id]?.transactions[0]?.amount_fires).toBe(210)
  await page.goto(AT_THE_COUNTER)
  await expect(page.getByText('No se encontró ninguna sesión de pago QR')).toBeVisible()
  await page.getByRole('link', { name: 'Ver la tienda' }).click()
  await expect(page).toHaveURL('/store/la-espiga')
})

test('a payment whose answer got lost shows as made, whatever order comes next at the counter', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  await page.goto(AT_THE_COUNTER)
  await expect(payButton(page)).toBeVisible()
  const { orders, orderBills } = backend.world
  orders[2]!.payment_status = 'unpaid'
  // The counter now has another bill waiting, copied from the first with a new id and order. Once
  // the first bill is paid, the counter's address would lead to this one, so the page has to
  // remember which order it was paying.
  orderBills.push({ ...orderBills[0]!, id: 'next', order_id: orders[2]!.id })
  backend.failNext({ call: 'POST /api/store/order/qr/qr-espiga/pay', losesAnswer: true })
  await payButton(page).click()
  await expect(page).toHaveURL(INVOICE)
  await expect(page.getByText('No se pudo completar')).toBeHidden()
  expect(userOf(backend, 'maria').fires_balance).toBe(290)
  await page.goto(ONE_ORDER)
  await expect(page.getByRole('link', { name: 'Ver factura' })).toBeVisible()
})

/** Opens the next customer's bill at the counter. */
function billNext({ world: { orders, orderBills } }: Backend): void {
  orders[2]!.payment_status = 'unpaid'
  orderBills.push({ ...orderBills[0]!, id: 'next', order_id: orders[2]!.id, total_fires: 80 })
}

test("a customer who comes back to the counter's page is asked to pay the current bill", async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  await page.goto(AT_THE_COUNTER)
  await expect(page.getByText('210 Fires')).toBeVisible()
  await page.getByRole('link', { name: 'Lobby' }).click()
  await expect(page).toHaveURL('/lobby')
  // Makes sure that the payment page is gone before the bill changes. Otherwise the change could
  // reach a page that is still open, which is a different case.
  await expect(payButton(page)).toBeHidden()
  // The page showed the last customer's bill.
  billNext(backend)
  await page.goBack()
  await payButton(page).click()
  await expect(page.getByText('Pago QR completado con éxito')).toBeVisible()
  expect(userOf(backend, 'maria').fires_balance).toBe(420)
})

test("a short loss of signal does not show another customer's bill", async ({ page, backend }) => {
  await signInAs(page, 'maria')
  await page.goto(AT_THE_COUNTER)
  await expect(page.getByText('210 Fires')).toBeVisible()
  await page.context().setOffline(true)
  billNext(backend)
  // The wait is set up before the network returns, so the first answer can't be missed. By the
  // time of the press, the page has had its chance to swap the bill, and must still pay the 210
  // that the customer saw.
  const readAgain = page.waitForResponse(/\/api\//)
  await page.context().setOffline(false)
  await readAgain
  await payButton(page).click()
  await expect(page).toHaveURL(INVOICE)
  expect(userOf(backend, 'maria').fires_balance).toBe(290)
})

test('while the network is away, a payment counts neither as failed nor as paid', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  await page.goto(AT_THE_COUNTER)
  // The payment goes through, its answer is lost, and the network stays away until
  // `restoreNetwork`. The page can't ask what happened, so it may report neither success nor
  // failure.
  backend.failNext({
    call: 'POST /api/store/order/qr/qr-espiga/pay',
    losesAnswer: true,
    thenAwayFor: Infinity,
  })
  await payButton(page).click()
  await expect(page.getByText('No recibimos respuesta de tu pago')).toBeVisible()
  await expect(page.getByText('No se pudo completar')).toBeHidden()
  // The customer began at the counter's address and now stands at the order's own. That is what
  // lets the reload ask about this order and end at its invoice without a second payment.
  await expect(page).toHaveURL(ONE_ORDER)
  backend.restoreNetwork()
  await page.reload()
  await expect(page).toHaveURL(INVOICE)
  expect(pays(backend)).toHaveLength(1)
})

test('a payment that got lost does not count as made if a friend pays the same bill', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  for (const path of [ONE_ORDER, A_RIDE]) {
    await page.goto(path)
    backend.failNext({ call: 'POST', neverArrives: true, thenAwayFor: Infinity })
    await payButton(page).click()
    await expect(page.getByText('No recibimos respuesta de tu pago')).toBeVisible()
    const { orders, orderBills, rideBills } = backend.world
    const [bill] = path === ONE_ORDER ? orderBills : rideBills
    bill!.payer_id = PEOPLE.miguel.id
    // The bill's payer and the order's payment status are stored apart, so the friend's payment
    // needs both. In the second round, for the ride, this line just repeats what the first one
    // set.
    orders.find(({ id }) => id === orderBills[0]!.order_id)!.payment_status = 'paid'
    backend.restoreNetwork()
    await expect(page.getByText('No se pagó con tus Fires')).toBeVisible()
    await expect(page.getByText('completado con éxito')).toBeHidden()
  }
})

test('a payment that never arrived is reported on any page, and can be repeated', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  await page.goto(AT_THE_COUNTER)
  const call = 'POST /api/store/order/qr/qr-espiga/pay'
  backend.failNext({ call, neverArrives: true })
  await payButton(page).click()
  await expect(page.getByText('No se pudo completar el pago QR')).toBeVisible()
  // Two seconds are enough to leave for another page before the payment fails. The message has to
  // appear there, and its button has to lead back to the bill.
  backend.failNext({ call, neverArrives: true, delay: 2000 })
  await payButton(page).click()
  await page.getByRole('link', { name: 'Mercado' }).click()
  await expect(page.getByText('No se hizo tu pago')).toBeVisible()
  await page.getByRole('button', { name: 'Ver', exact: true }).click()
  await payButton(page).click()
  await expect(page).toHaveURL(INVOICE)
})

test('a driver is paid once, on the same page', async ({ page, backend }) => {
  await signInAs(page, 'maria')
  await page.goto(A_RIDE)
  await expect(page.getByText('180 Fires')).toBeVisible()
  await payButton(page).click()
  await expect(page.getByText('Pago completado con éxito')).toBeVisible()
  await expect(page.getByText('Esta factura ya figura como pagada.')).toBeVisible()
  await expect(payButton(page)).toBeHidden()
  // Maria goes from 500 to 320 by the ride's 180 Fires. Carlos gets 180 less 18, which is 162, and
  // goes from 500 to 662.
  expect(userOf(backend, 'maria').fires_balance).toBe(320)
  // The platform keeps a tenth.
  expect(userOf(backend, 'carlos').fires_balance).toBe(662)
})

// From the counter, the way back leads to the order's own address, since another bill may be
// current there after the purchase. A ride has one address for both.
for (const [path, returnTo] of [
  [AT_THE_COUNTER, ONE_ORDER],
  [A_RIDE, A_RIDE],
] as const) {
  test(`a customer with too few Fires buys some and comes back to ${returnTo}`, async ({
    page,
    backend,
  }) => {
    userOf(backend, 'maria').fires_balance = 20
    await signInAs(page, 'maria')
    await page.goto(path)
    await payButton(page).click()
    await expect(page.getByText('No tienes Fuegos suficientes')).toBeVisible()
    // `URLSearchParams` encodes the slashes of `returnTo` and keeps the keys in this order, and
    // the comparison with the page's address depends on both.
    const query = new URLSearchParams({ tab: 'fires', open: 'buy', returnTo })
    await expect(page).toHaveURL(`/profile?${query}`)
    expect(userOf(backend, 'maria').fires_balance).toBe(20)
  })
}

test('a visitor may look and is asked to sign in to pay', async ({ page }) => {
  await page.goto(AT_THE_COUNTER)
  await payButton(page).click()
  await expect(page.getByText('Inicia sesión para pagar con Fuegos')).toBeVisible()
  await page.getByRole('button', { name: 'Iniciar sesión' }).click()
  await expect(page).toHaveURL(`/login?next=${encodeURIComponent(ONE_ORDER)}`)
})

test('an expired session is renewed on the way to a payment', async ({ page, backend }) => {
  await signInAs(page, 'maria')
  await page.goto(A_RIDE)
  await expect(payButton(page)).toBeVisible()
  backend.failNext({ call: 'POST /api/transport/payments/', endsSessions: true })
  await payButton(page).click()
  await expect(page).toHaveURL(`/login?next=${encodeURIComponent(A_RIDE)}`)
})

test("an expired or paid bill can't be paid", async ({ page, backend }) => {
  const [orderBill] = backend.world.orderBills
  const [rideBill] = backend.world.rideBills
  // Zero lies in 1970, so the bills have expired whatever the time of the test.
  orderBill!.expires_at = 0
  rideBill!.expires_at = 0
  backend.world.orders.find(({ id }) => id === orderBill!.order_id)!.payment_status = 'paid'
  await signInAs(page, 'maria')
  await page.goto(ONE_ORDER)
  await expect(page.getByText('Esta sesión de pago QR ha expirado.')).toBeVisible()
  await expect(page.getByText('Esta orden ya figura como pagada.')).toBeVisible()
  await expect(payButton(page)).toBeHidden()
  await page.goto(A_RIDE)
  await expect(page.getByText('Esta factura ha expirado.')).toBeVisible()
  await expect(payButton(page)).toBeHidden()
})

test.describe('a code scanned again on its own page', () => {
  const scan = async (page: Page, code: string) => {
    await page.getByTitle('Botón principal QOR y usuarios conectados').click()
    await page.getByPlaceholder(/^https/).fill(code)
    await page.getByRole('button', { name: 'Usar link' }).click()
  }
  test.beforeEach(async ({ page }) => {
    await signInAs(page, 'maria')
    // The setting is stored under the user's id and has to be there before the page's own code
    // runs, hence an init script. With it, Maria's green button opens the step where a code's
    // address can be entered.
    await page.addInitScript(
      (key) => localStorage.setItem(key, 'pay'),
      `green_button_action_${PEOPLE.maria.id}`,
    )
  })

  test('can be paid once the store has renewed it', async ({ page, backend }) => {
    const [bill] = backend.world.orderBills
    bill!.expires_at = 0
    await page.goto(ONE_ORDER)
    await expect(page.getByText('Esta sesión de pago QR ha expirado.')).toBeVisible()
    // The bill is valid for another 300,000 ms, which is five minutes. The page still shows it as
    // expired, and scanning the address it is already on has to make it look again.
    bill!.expires_at = Date.now() + 300_000
    await scan(page, ONE_ORDER)
    await payButton(page).click()
    await expect(page).toHaveURL(INVOICE)
  })

  test('shows the next order, not the one that was paid in cash', async ({ page, backend }) => {
    await page.goto(AT_THE_COUNTER)
    backend.failNext({ call: 'POST /api/store/order/qr/qr-espiga/pay', neverArrives: true })
    await payButton(page).click()
    await expect(page.getByText('No se pudo completar el pago QR')).toBeVisible()
    // The first bill is still unpaid in the back end and its failed payment is still on the page.
    // Scanning the counter's code must drop both and show the newer bill, so 80 Fires are paid and
    // 420 are left.
    billNext(backend)
    await scan(page, AT_THE_COUNTER)
    await expect(page.getByText('80 Fires')).toBeVisible()
    await payButton(page).click()
    await expect(page.getByText('Pago QR completado con éxito')).toBeVisible()
    expect(userOf(backend, 'maria').fires_balance).toBe(420)
  })
})
