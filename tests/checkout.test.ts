/*
 * Takes carts through payment in browser pages and compares what the buyer reads with the orders,
 * balances and calls held by the test back end. A test fills and opens a cart, begins a payment
 * and confirms it; faults queued beforehand make the next matching call late, lost or refused.
 * Stock, prices and rates are changed in the world while a payment is open, and the page has to
 * notice. Repeated confirmations are judged by the number of orders and by the ids sent with them.
 * Fake clocks must be installed before the pages they are meant for are loaded.
 */
import type { Page } from '@playwright/test'
import type { Backend, Fault } from '../backend/server/backend.ts'
import { move } from '../backend/server/money.ts'
import { PASSWORD, PEOPLE, STORES } from '../backend/server/people.ts'
import { deliveryPricingOf } from '../backend/store/delivery.ts'
import { creditPurchase } from '../backend/wallet/firePurchases.ts'
import { clockInVenezuela } from '../src/core/dates/venezuela.ts'
import { another, comeBackTo, expect, passTimeUntil, putAway, signInAs, test } from './app.ts'
import { holdPosition } from './positions.ts'
import {
  button,
  claimOffer,
  confirmButton,
  fillCart,
  firesOf,
  holdSlot,
  openCart,
  payWith,
} from './shopping.ts'
import { changeTo, isSignedIn, shareDevice, signIn } from './signInSteps.ts'

/**
 * Method and path in one string are the form in which both failNext and calls name a call, so one
 * constant serves to break a call and to look it up.
 */
const CREATE = 'POST /api/store/order/create'
const QUOTE = 'POST /api/store/order/delivery-quote'
const CREATED = 'Orden creada exitosamente'

/**
 * Collects the id that the browser sent with each attempt, in order of the calls. A set of size
 * one proves that the attempts were repeats of one order and not new ones.
 */
const requestIds = (backend: Backend) =>
  backend.calls(CREATE).map(({ body }) => body.client_request_id)

test('a store without an account for transfers is told so, and so are its buyers', async ({
  page,
  backend,
  browser,
  baseURL,
}) => {
  // Emptied before the cart is filled, so the pages of the buyer and of the owner both read a
  // store without payment details.
  backend.storeOf(STORES.espiga.id).settings!.payment_methods = {}
  await fillCart(page, backend, 'maria', [{ product: 'espiga-cachito', quantity: 2 }])
  await openCart(page)
  await payWith(page, 'Pago móvil / Transferencia en Bs')
  const unknown = page.getByText('La tienda no ha dejado los datos para este pago')
  await expect(unknown).toBeVisible()
  await page.getByLabel('Método de pago').selectOption({ label: 'Bs en efectivo' })
  await expect(unknown).toBeHidden()

  const owner = await another(browser, baseURL, 'luis')
  await owner.goto('/store/la-espiga/dashboard?tab=settings')
  await expect(owner.getByText(/no saben a dónde pagar con: Pago móvil/)).toBeVisible()
})

test('a session that expires at the payment is renewed there', async ({ page, backend }) => {
  await fillCart(page, backend, 'maria', [{ product: 'espiga-cachito', quantity: 2 }])
  await openCart(page)
  await payWith(page, 'Pago con Fuegos')
  // The next attempt to order ends the sessions instead of succeeding. The payment dialog has to
  // ask for the password in place, and the buyer then confirms a second time.
  backend.failNext({ call: CREATE, endsSessions: true })
  await confirmButton(page).click()
  await page.getByLabel('Tu contraseña').fill(PASSWORD)
  await button(page, 'Acceder').click()
  await confirmButton(page).click()
  await expect(page.getByText(CREATED)).toBeVisible()
  expect(backend.world.orders[0]!.customer_id).toBe(PEOPLE.maria.id)
})

test('the field says how much of a mixed order can be paid in Fires', async ({ page, backend }) => {
  await fillCart(page, backend, 'maria', [
    { product: 'espiga-cachito' },
    { product: 'espiga-malta' },
  ])
  await openCart(page)
  await payWith(page, 'Pago con Fuegos')
  // The bound is the part sold in Fires: one cachito at 150. The malta in the same cart doesn't
  // raise it.
  await expect(page.getByLabel('Monto en Fuegos')).toHaveAccessibleDescription(
    'Pagan hasta 150 🔥 de este pedido: no todo se vende en Fuegos',
  )
})

test('a customer pays in Fires and gets the invoice', async ({ page, backend }) => {
  await fillCart(page, backend, 'maria', [
    { product: 'espiga-cachito', quantity: 2, options: ['Extra queso'] },
    { slug: 'brisa-spa', product: 'brisa-crema' },
  ])
  await openCart(page)
  const cart = page.getByRole('dialog', { name: 'Tu Carrito' })
  await expect(cart).toContainText('Tienda Actual: Panadería La Espiga')
  await expect(cart).toContainText('Se mantendrán guardados')
  await expect(cart).toContainText('Subtotal tienda actual$3,60')
  await payWith(page, 'Pago con Fuegos')
  // Two cachitos with extra cheese cost $3.60, and at 100 Fires to the dollar that makes 360.
  await expect(page.getByLabel('Monto en Fuegos')).toHaveValue('360')
  await confirmButton(page).click()
  await expect(page.getByText(CREATED)).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)

  const [order] = backend.world.orders
  expect(order).toMatchObject({ total_usdt: 3.6, type: 'pickup', customer_id: PEOPLE.maria.id })
  // The account starts with 500 Fires, and 500 less 360 leaves 140.
  expect(firesOf(backend, 'maria')).toBe(140)
  // The order carries the rates that the buyer saw, so the back end can judge the payment by them.
  // The parts not paid in Fires are sent as zero.
  expect(backend.calls(CREATE)[0]!.body).toMatchObject({
    items: [{ product_id: 'espiga-cachito', quantity: 2, modifiers: [{ name: 'Extra queso' }] }],
    payment_method: { source: 'storefront', fires: 360, cash_usdt: 0, bs: 0 },
    currency_snapshot: { bs: 245.1, fires: 100 },
    delivery_info: null,
    scheduled_order: { enabled: false },
    change_to_fires: { enabled: false },
  })
  await page.getByRole('link', { name: 'Ver factura' }).click()
  await expect(page).toHaveURL('/store/la-espiga/invoice/1')
  // The other store's product stays in the cart.
  await openCart(page)
  await expect(page.getByText('Crema hidratante')).toBeVisible()
  // What is left belongs to another store, so there is nothing to pay for in this one.
  await expect(button(page, 'PAGAR AHORA')).toBeDisabled()
})

test.describe('an order is created once', () => {
  // Returning the promise makes the hook wait for the cart. One canilla costs 80 Fires, which is
  // why a balance of 420 below means that it was paid once.
  test.beforeEach(({ page, backend }) =>
    fillCart(page, backend, 'maria', [{ product: 'espiga-canilla' }]),
  )

  test('after a double tap', async ({ page, backend }) => {
    await openCart(page)
    await payWith(page, 'Bs en efectivo')
    // The delay keeps the first request open while the second tap lands. Without it the dialog
    // might be gone before the tap could do harm.
    backend.failNext({ call: CREATE, delay: 300 })
    await confirmButton(page).dblclick()
    await expect(button(page, 'Enviando...')).toBeDisabled()
    await expect(page.getByText(CREATED)).toBeVisible()
    expect(backend.calls(CREATE)).toHaveLength(1)
  })

  test('if the answer gets lost, even after a reload', async ({ page, backend }) => {
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
    // The two faults differ in what the back end knows. Here the request is lost on the way and no
    // order exists; with losesAnswer below the order is created and just the reply is lost. The
    // buyer can't tell them apart.
    backend.failNext({ call: CREATE, neverArrives: true })
    await confirmButton(page).click()
    await expect(page.getByText('No recibimos respuesta')).toBeVisible()
    // A lost answer must not be called a failure, because the order may exist and the buyer would
    // then order again.
    await expect(page.getByText('Error al crear orden')).toBeHidden()
    backend.failNext({ call: CREATE, losesAnswer: true })
    await button(page, 'Confirmar de nuevo').click()
    // The call that was lost on its way is counted too, so two means that the repeat has been
    // sent. Reloading earlier could cut it off.
    await expect.poll(() => backend.calls(CREATE).length).toBe(2)
    // Not even the user's roles can be read on this connection.
    backend.failNext({ call: 'GET /api/roles/me', status: 500, times: 2 })
    await page.reload()
    await expect(button(page, 'Confirmar de nuevo')).toBeVisible()
    // The unconfirmed order can be confirmed from any page, as it may not have arrived.
    await page.goto('/lobby')
    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText(CREATED)).toBeVisible()

    // Three attempts, one of them after a reload on another page, carry one id, so they lead to
    // one order and one charge: 500 less 80 is 420.
    expect(new Set(requestIds(backend)).size).toBe(1)
    expect(backend.world.orders).toHaveLength(1)
    expect(firesOf(backend, 'maria')).toBe(420)
  })

  test('if the cart was closed before the answer got lost', async ({ page, backend }) => {
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
    // The two seconds give the test time to close the payment and the cart, so the loss becomes
    // known when neither is open. The notice then has to name the store and lead back.
    backend.failNext({ call: CREATE, delay: 2000, losesAnswer: true })
    await confirmButton(page).click()
    await page.keyboard.press('Escape')
    await button(page, 'Cerrar carrito').click()
    await expect(page.getByText('Revisa si llegó tu pedido a Panadería La Espiga')).toBeVisible()
    await button(page, 'Ver').click()
    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText(CREATED)).toBeVisible()
    await expect(page.getByText('Revisa si llegó')).toBeHidden()
    expect(backend.world.orders).toHaveLength(1)
  })

  test('if the cart grows while the network is away, and "Mi Bolso" is opened', async ({
    page,
    backend,
  }) => {
    await openCart(page)
    await payWith(page, 'Pago móvil / Transferencia en Bs')
    await page.getByLabel('Referencia bancaria').fill('004512')
    // The network stays away after the lost answer until it is restored below, so nothing the page
    // does by itself in between can settle the order.
    backend.failNext({ call: CREATE, losesAnswer: true, thenAwayFor: Infinity })
    await confirmButton(page).click()
    await expect(page.getByText('No recibimos respuesta')).toBeVisible()
    await page.keyboard.press('Escape')
    await expect(page.getByText('No recibimos respuesta')).toBeVisible()
    // The button exists more than once on the page, and the last one is used.
    await button(page, 'Más: Pan canilla').last().click()
    await button(page, 'Cerrar carrito').click()
    backend.restoreNetwork()
    await button(page, 'Mi Bolso').click()
    // Paying for all stores together is blocked while one order is unconfirmed, since it could pay
    // for the same loaf again.
    await expect(button(page, 'PAGAR TODO GLOBAL')).toBeDisabled()
    await button(page, 'Confirmar de nuevo').click()
    // The repeat sends the order as it was first confirmed, with one loaf. Of the two in the cart,
    // the other one stays and isn't added to the order.
    await expect(page.getByText('1 producto en total')).toBeVisible()
    expect(backend.world.orders).toMatchObject([{ items: [{ quantity: 1 }] }])
    // The transfer paid for the first loaf: the next order asks for a new reference.
    await page.keyboard.press('Escape')
    await button(page, /Abrir carrito/).click()
    await button(page, 'PAGAR AHORA').click()
    await expect(page.getByLabel('Referencia bancaria')).toHaveValue('')
  })

  test('if it took the last piece, which then looks sold out in the cart', async ({
    page,
    backend,
  }) => {
    // With a stock of one, the order that arrived unseen takes the last loaf, and the page then
    // reads a stock of zero.
    backend.world.stores[0]!.products.find(({ id }) => id === 'espiga-canilla')!.stock = 1
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
    backend.failNext({ call: CREATE, losesAnswer: true })
    await confirmButton(page).click()
    await expect(page.getByText('No recibimos respuesta')).toBeVisible()
    await page.keyboard.press('Escape')
    // The shop no longer lists the sold-out bread.
    await expect(page.getByRole('button', { name: 'Pan canilla', exact: true })).toHaveCount(0)
    // The buyer's own order may have taken the loaf, so the cart must not report it as sold out
    // while that order is unconfirmed.
    await expect(page.getByText('Agotado')).toBeHidden()
    // Takes the loaf out of the cart. The unconfirmed order must not depend on what the cart still
    // holds.
    await button(page, 'Menos: Pan canilla').last().click()
    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText(CREATED)).toBeVisible()
    expect(backend.world.orders).toHaveLength(1)
  })

  test('but again if the store has cancelled it before the buyer confirms once more', async ({
    page,
    backend,
  }) => {
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
    backend.failNext({ call: CREATE, losesAnswer: true })
    await confirmButton(page).click()
    await expect(page.getByText('No recibimos respuesta')).toBeVisible()
    // Sets the status in the world, without an event. The page learns of it from the answer to the
    // repeat.
    backend.world.orders[0]!.status = 'cancelled'
    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText('la tienda lo canceló')).toBeVisible()
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
    // The cancelled order stays on record, so the new one is the second. Repeating the cancelled
    // one under the same id must not block the purchase.
    expect(backend.world.orders).toHaveLength(2)
  })

  test('or not at all, if the buyer gives it up and it has not arrived', async ({
    page,
    backend,
  }) => {
    await openCart(page)
    // Pays, lets the given fault hit the order and gives it up. Whether the order exists at that
    // point depends on the fault alone, which lets both cases run through the same steps.
    const orderAndGiveUp = async (fault: Partial<Fault>) => {
      await payWith(page, 'Pago con Fuegos')
      backend.failNext({ call: CREATE, ...fault })
      await confirmButton(page).click()
      await button(page, 'Descartar').click()
    }
    await orderAndGiveUp({ neverArrives: true })
    await button(page, 'Cancelar').click()
    // This time the order was created, so giving it up must end in telling the buyer that it had
    // arrived.
    await orderAndGiveUp({ losesAnswer: true })
    await expect(page.getByText('Ese pedido sí había llegado')).toBeVisible()
    expect(backend.world.orders).toHaveLength(1)
    // The next order has the same id: if the first one still arrives, it is not prepared twice.
    expect(new Set(requestIds(backend)).size).toBe(1)
  })

  test('if the back end keeps failing, and another purchase stays possible', async ({
    page,
    backend,
  }) => {
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
    // The first attempt and its first repeat both get lost. The message after the second differs
    // from the one after the first.
    backend.failNext({ call: CREATE, neverArrives: true, times: 2 })
    await confirmButton(page).click()
    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText('Seguimos sin respuesta')).toBeVisible()
    // An error status gives no certainty about the order either, so it can still be confirmed
    // again or discarded.
    backend.failNext({ call: CREATE, status: 500 })
    await button(page, 'Confirmar de nuevo').click()
    await button(page, 'Descartar').click()
    await button(page, 'Cancelar').click()
    await payWith(page, 'Pago con Fuegos')
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
    expect(backend.world.orders).toHaveLength(1)
  })

  test('but not after its scheduled time', async ({ page, backend }) => {
    await page.clock.install()
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
    await button(page, 'Pedir para otra fecha y hora').click()
    // The field takes a local time without a zone, so the moment two hours from now is written as
    // a clock in Venezuela shows it.
    const inTwoHours = clockInVenezuela(Date.now() + 2 * 3_600_000)
    await page.getByLabel('Fecha y hora del pedido').fill(inTwoHours)
    backend.failNext({ call: CREATE, neverArrives: true })
    await confirmButton(page).click()
    await expect(button(page, 'Confirmar de nuevo')).toBeVisible()
    // Two and a half hours pass, so the chosen time is half an hour gone. The repeat must be
    // refused instead of ordering for the past.
    await page.clock.fastForward('02:30:00')
    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText('su hora ya pasó')).toBeVisible()
    expect(backend.world.orders).toEqual([])
  })

  /** Pays by transfer, gets no answer, and lets half a day pass. */
  async function transferOvernight(page: Page, backend: Backend, fault: Partial<Fault>) {
    await page.clock.install()
    await openCart(page)
    await payWith(page, 'Pago móvil / Transferencia en Bs')
    await page.getByLabel('Referencia bancaria').fill('004512')
    backend.failNext({ call: CREATE, ...fault })
    await confirmButton(page).click()
    await expect(button(page, 'Confirmar de nuevo')).toBeVisible()
    // Thirteen hours are more than the half day after which these tests expect that a new order
    // can be confirmed.
    await page.clock.fastForward('13:00:00')
  }

  test('and after a night without an answer another one is possible, and the transfer is still shown', async ({
    page,
    backend,
  }) => {
    await transferOvernight(page, backend, { neverArrives: true })
    const unanswered = page.getByText(/ref. 004512\) y no supimos si llegó/)
    await expect(unanswered).toBeVisible()
    // The conflict refuses the new order and says nothing about last night's. The reminder of the
    // old transfer must therefore outlast it, here and in the bag on another page.
    backend.failNext({ call: CREATE, status: 409 })
    await confirmButton(page).click()
    await expect(page.getByText('Error al crear orden')).toBeVisible()
    await expect(unanswered).toBeVisible()
    await page.goto('/market')
    await button(page, 'Mi Bolso').click()
    await expect(unanswered).toBeVisible()
  })

  test('and if it did arrive, its reference finds it the next day', async ({ page, backend }) => {
    await transferOvernight(page, backend, { losesAnswer: true })
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
    // The second confirmation sends the same bank reference, and the order that arrived in the
    // night is found by it instead of a second one being made.
    expect(backend.world.orders).toHaveLength(1)
  })

  test('from two tabs', async ({ page, context, backend }) => {
    // A tab of the same browser context shares localStorage with the first one, as two tabs of one
    // browser do.
    const other = await context.newPage()
    for (const tab of [page, other]) {
      await openCart(tab)
      await payWith(tab, 'Pago con Fuegos')
    }
    backend.failNext({ call: CREATE, delay: 2000 })
    await confirmButton(page).click()
    // Wait until the first tab's order is on its way. The other tab then knows of an unconfirmed
    // order and offers to confirm that one again rather than a new one.
    await expect.poll(() => backend.calls(CREATE).length).toBe(1)
    await button(other, 'Confirmar de nuevo').click()
    for (const tab of [page, other]) await expect(tab.getByText('Pedido enviado')).toBeVisible()
    // Both tabs did send a request, so the single order and the single charge come from the two
    // being recognised as the same purchase.
    expect(backend.calls(CREATE)).toHaveLength(2)
    expect(backend.world.orders).toHaveLength(1)
    expect(firesOf(backend, 'maria')).toBe(420)
  })

  test('if the buyer has repeated it on the phone', async ({ page, browser, baseURL, backend }) => {
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
    backend.failNext({ call: CREATE, neverArrives: true })
    await confirmButton(page).click()
    await expect(page.getByText('No recibimos respuesta')).toBeVisible()

    // The phone is a separate browser context: its storage knows nothing of the unanswered order
    // on the first page.
    const phone = await another(browser, baseURL, 'maria')
    await phone.goto('/store/la-espiga')
    await button(phone, 'Agregar Pan canilla').click()
    await openCart(phone)
    await payWith(phone, 'Pago con Fuegos')
    await confirmButton(phone).click()
    await expect(phone.getByText(CREATED)).toBeVisible()

    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText(CREATED)).toBeVisible()
    // The first page's attempt had been lost on its way, so its repeat arrives after the phone's
    // order. It has to be answered with that order instead of creating another.
    expect(backend.world.orders).toHaveLength(1)
  })

  test('and the same products can be ordered a second time', async ({ page, backend }) => {
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()

    await page.goto('/store/la-espiga')
    await button(page, 'Agregar Pan canilla').click()
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
    // Losing the first attempt makes the page repeat it. That repeat has the same content as the
    // earlier finished order and must still count as a new purchase, so two orders are expected.
    backend.failNext({ call: CREATE, neverArrives: true })
    await confirmButton(page).click()
    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText(CREATED)).toBeVisible()
    expect(backend.world.orders).toHaveLength(2)
  })

  test('and a refused one can be corrected', async ({ page, backend }) => {
    // The first user is the buyer, maria. With 10 Fires she is 70 short of the canilla's 80.
    backend.world.users[0]!.fires_balance = 10
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
    await confirmButton(page).click()
    await expect(page.getByText('Saldo de fuegos insuficiente')).toBeVisible()
    await expect(page.getByRole('dialog', { name: 'Fuegos insuficientes' })).toContainText('70,00')
    await button(page, 'Ahora no').click()
    await expect(page.getByText('No recibimos respuesta')).toBeHidden()
    await page.getByLabel('Método de pago').selectOption({ label: 'Efectivo (USD)' })
    await confirmButton(page).click()
    // After the change to cash the amount is empty, so confirming has to ask for it before
    // anything is sent.
    await expect(page.getByText('Falta completar el pago')).toBeVisible()
    // One dollar for a loaf of $0.80 leaves $0.20, which is the change of 20 Fires offered below.
    await page.getByLabel('Monto en USD').fill('1')
    // The buyer gets the change in Fires.
    await page.getByText('Convertir el cambio (20 🔥)').click()
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
    const [refused, accepted] = requestIds(backend)
    // A refused order left nothing behind, so the corrected one can go out under the same id.
    expect(accepted).toBe(refused)
    expect(backend.world.orders).toHaveLength(1)
    // The Fires arrive only once the store has the cash.
    expect(firesOf(backend, 'maria')).toBe(10)
    // Marks the order as completed through the API in the name of the given account, without
    // opening the store's pages.
    const handOverAs = (name: string) =>
      page.request.post(`/api/store/order/${backend.world.orders[0]!.id}/status`, {
        headers: { authorization: `Bearer token-${name}` },
        data: { status: 'completed' },
      })
    // The buyer must not be able to complete the order, as that would pay out the change without
    // the store having the cash.
    expect((await handOverAs('maria')).status()).toBe(403)
    await handOverAs('luis')
    await handOverAs('luis')
    // Completing the order twice pays the change once: 10 and 20 make 30, not 50.
    expect(firesOf(backend, 'maria')).toBe(30)
  })
})

test('several methods share the total, and a transfer needs its reference', async ({
  page,
  backend,
}) => {
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  await button(page, 'PAGAR AHORA').click()
  await expect(page.getByText('Banco: 0134 Banesco')).toBeVisible()
  // At 245.10 Bs to the dollar this is exactly $5 of the $12, so $7 remain for the second method.
  await page.getByLabel('Monto en Bs').fill('1225,50')
  await expect(confirmButton(page)).toBeDisabled()
  // The spaces are there on purpose: the order below must carry the reference without them but
  // with its leading zeros, so it has to be treated as text.
  await page.getByLabel('Referencia bancaria').fill(' 004512 ')
  await button(page, 'Añadir método de pago').click()
  const second = page.getByLabel('Método de pago').nth(1)
  // A method that is already in use isn't offered again for the second part.
  await expect(second.getByRole('option', { name: /Pago móvil/ })).toHaveCount(0)
  await second.selectOption({ label: 'Efectivo (USD)' })
  // A second press still fills in only what the other method leaves.
  await button(page, 'Insertar monto total').nth(1).dblclick()
  await expect(page.getByLabel('Monto en USD')).toHaveValue('7,00')
  await confirmButton(page).click()
  await expect(page.getByText(CREATED)).toBeVisible()
  // The transfer is given in Bs, both by its kind and as the sum in Bs, while the cash stays in
  // dollars. No amount is converted into the other currency.
  expect(backend.world.orders[0]!.payment_method).toMatchObject({
    bs_transfer: 1225.5,
    bs: 1225.5,
    cash_usdt: 7,
    fires: 0,
    meta: { transfer_reference: '004512', usdt_tron_hash: null },
  })
})

test('a buyer who is at the bank while the last piece is sold is called back', async ({
  page,
  backend,
}) => {
  await page.clock.install()
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  // The address has a friend's invitation, which the push message's link keeps.
  await page.evaluate(() => history.replaceState(history.state, '', '?ref=luis'))
  await button(page, 'PAGAR AHORA').click()
  await button(page, 'Insertar monto total').click()
  // The page is hidden now, and most of its reads rest.
  await page.evaluate(() =>
    Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true }),
  )
  await putAway(page)
  await comeBackTo(page)
  // The first read fails on a bad connection.
  backend.failNext({ call: 'GET /api/store/by-slug', neverArrives: true })
  backend.world.stores[0]!.products.find(({ id }) => id === 'espiga-panjamon')!.stock = 0
  // Moves the fake clock on until the back end has a push message. The page has to read the stock
  // again by itself, and also after the first read has failed.
  await passTimeUntil(page, () => backend.world.pushes.length > 0)
  const body = expect.stringMatching(/^No le pagues todavía a Panadería La Espiga. Agotado/)
  // The pattern allows one push in all, so repeated reads of the same sold-out product must not
  // call the buyer again.
  expect(backend.world.pushes).toMatchObject([{ body, url: '/store/la-espiga?ref=luis' }])
})

test('a buyer who was at the bank while the last piece was sold reads whom to ask for the money', async ({
  page,
  backend,
}) => {
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  await button(page, 'PAGAR AHORA').click()
  await button(page, 'Insertar monto total').click()
  await page.getByLabel('Referencia bancaria').fill('004512')
  // The piece is sold after the reference was typed, so the buyer may have transferred already.
  // The refusal then has to say more than that the product is gone: it names the sum to ask back.
  backend.world.stores[0]!.products.find(({ id }) => id === 'espiga-panjamon')!.stock = 0
  await confirmButton(page).click()
  const payment = page.getByRole('dialog', { name: 'Confirmar pago' })
  await expect(payment).toContainText('Agotado: ')
  await expect(payment).toContainText(/Si ya pagaste, pídele Bs [\d.,]+ a la tienda\./)
})

test('a buyer sees how the order is delivered and what is missing before paying', async ({
  page,
  backend,
}) => {
  // The cart belongs to a visitor, so the name and telephone number are asked for after the
  // payment is filled in.
  await fillCart(page, backend, null, [{ product: 'espiga-panjamon' }])
  await openCart(page, { as: null })
  await button(page, 'PAGAR AHORA').click()
  const payment = page.getByRole('dialog', { name: 'Confirmar pago' })
  await expect(payment).toHaveAccessibleDescription(/^Total a pagar \$12,00/)
  await expect(payment).toContainText('EntregaRetiro en la tiendaCambiarAv. Francisco de Miranda')
  // Asks for the delivery from within the payment and waits until the dialog shows it. It is
  // called three times, so it has to work with and without a delivery already chosen.
  const wantDelivery = async () => {
    await button(page, 'Cambiar').click()
    await page.getByLabel('Dirección de entrega').fill('Av. Luis Roche, Altamira')
    await button(page, 'AGREGAR ($1,85 DELIVERY)').click()
    await expect(payment).toContainText('EntregaDelivery')
  }
  await wantDelivery()
  // The second press asks for another address, and the delivery stays.
  await wantDelivery()
  // Fills in the total with the delivery included. Giving the delivery up right after makes that
  // amount too high, which the steps below depend on.
  await button(page, 'Insertar monto total').click()
  await button(page, 'Quitar delivery').click()
  await expect(payment).toContainText('EntregaRetiro en la tienda')
  // The order got cheaper, so a typed reference does not fill in the old amount.
  await page.getByLabel('Referencia bancaria').fill('1')
  await expect(page.getByLabel('Monto en Bs')).toHaveValue('')
  await page.getByLabel('Referencia bancaria').fill('')
  await wantDelivery()
  await button(page, 'Insertar monto total').click()
  // The button that names what is missing also moves the focus to that field, which is why the
  // reference can be typed without choosing the field first.
  await button(page, 'Falta la referencia bancaria').click()
  await page.keyboard.type('004512')
  await confirmButton(page).click()
  await page.getByLabel('Nombre').fill('Ana Rojas')
  await page.getByLabel('Teléfono / contacto').fill('0414-5551234')
  await button(page, 'Continuar y enviar pedido').click()
  await expect(page.getByText('Mira en tu factura si la tienda lo acepta')).toBeVisible()
  await expect(page.getByText('Pedido enviado'), 'a keyboard goes on from there').toBeFocused()
  // The bread at $12.00 and the delivery at $1.85 make $13.85.
  expect(backend.world.orders).toMatchObject([{ type: 'delivery', total_usdt: 13.85 }])
})

test('a payment outlasts the page, which the phone drops while the buyer is at the bank', async ({
  page,
  context,
  backend,
}) => {
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  await button(page, 'Agregar ubicación de envío').click()
  await page.getByLabel('Dirección de entrega').fill('Av. Luis Roche, Altamira')
  await button(page, /AGREGAR/).click()
  await button(page, 'PAGAR AHORA').click()
  await button(page, 'Insertar monto total').click()
  await page.getByLabel('Referencia bancaria').fill('004512')
  // The rate changes after the amount was filled in. The payment that comes back after the reloads
  // must still hold the old sum.
  backend.world.fiat.bcvRate = { rate: 260 }
  // A second tab with the same payment open is left alone until the order is made, and must then
  // find out by itself.
  const other = await context.newPage()
  await openCart(other)
  await button(other, 'PAGAR AHORA').click()
  // Plays the signal that a browser gives when the page goes out of view. It comes before each
  // reload that stands for the phone dropping the page.
  const leave = () =>
    page.evaluate(() => {
      Object.defineProperty(document, 'hidden', { value: true, configurable: true })
      document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))
    })
  await leave()
  // The store's bank account changes during the payment: the buyer reads the old one, too.
  const { settings } = backend.storeOf(STORES.espiga.id)
  const before = settings!.payment_methods!.bs_transfer!
  // A changed copy takes the place of the account's details. The object kept above stays as it
  // was, so it can be put back later.
  settings!.payment_methods!.bs_transfer = { ...before, instructions: 'Mercantil 0105' }
  await page.reload()
  const change = page.getByText(/a los de antes\?.*Eran: Banco: 0134 Banesco/)
  await expect(change).toBeVisible()
  // The notice stays while the buyer is away again to write to the store.
  await leave()
  await page.reload()
  await expect(change).toBeVisible()
  // The old account is back. The notice names the other one, as the buyer may have paid there.
  settings!.payment_methods!.bs_transfer = before
  await page.reload()
  await expect(page.getByText(/a los de antes\?.*Eran: Mercantil 0105/)).toBeVisible()
  // The sum is still $13.85 at the old rate of 245.10, which gives 3,394.64. At 260 it would be
  // 3,601.00.
  await expect(page.getByLabel('Monto en Bs')).toHaveValue('3.394,64')
  await expect(page.getByLabel('Referencia bancaria')).toHaveValue('004512')
  await confirmButton(page).click()
  await expect(page.getByText(CREATED)).toBeVisible()
  expect(backend.world.orders).toMatchObject([{ type: 'delivery', total_usdt: 13.85 }])

  // The other tab had the same payment open. It has to close it and say why, or the buyer could
  // pay twice.
  await expect(other.getByText('Ya hiciste este pedido en otra pestaña')).toBeVisible()
  await expect(other.getByRole('dialog')).toHaveCount(0)
  // The next order begins with an empty payment.
  await page.reload()
  await button(page, 'Agregar Pan canilla').click()
  await button(page, /Abrir carrito/).click()
  await button(page, 'PAGAR AHORA').click()
  await expect(page.getByLabel('Referencia bancaria')).toHaveValue('')
})

test('a payment that one person has begun is not shown to the next one', async ({
  page,
  backend,
}) => {
  // Two carts are filled, one for the visitor and one for the account, so that something can still
  // be paid for after signing out.
  await fillCart(page, backend, null, [{ product: 'espiga-panjamon' }])
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  await button(page, 'Agregar ubicación de envío').click()
  await page.getByLabel('Dirección de entrega').fill('Av. Luis Roche, Altamira')
  // The button's label depends on whether the fee is known yet, so either one is accepted.
  await button(page, 'CONFIGURAR')
    .or(button(page, /AGREGAR/))
    .click()
  await payWith(page, 'Pago móvil / Transferencia en Bs')
  await page.getByLabel('Referencia bancaria').fill('004512')
  // Ends the sessions on the back end while the payment is open. The dialog asks for the password,
  // and the buyer leaves the account from there instead.
  backend.world.tokens.clear()
  await confirmButton(page).click()
  await button(page, 'Salir y entrar de otra forma').click()
  await expect(page).toHaveURL('/login')
  await openCart(page, { as: null })
  // Neither the delivery address nor the bank reference of the account may reach the visitor who
  // uses the browser next.
  await expect(page.getByText('Agregar ubicación de envío')).toBeVisible()
  await button(page, 'PAGAR AHORA').click()
  await expect(page.getByLabel('Referencia bancaria')).toHaveValue('')
})

test.describe('delivery', () => {
  test.beforeEach(({ page, backend }) =>
    fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }]),
  )
  const address = (page: Page) => page.getByLabel('Dirección de entrega')

  test('its fee is part of the total, up to the invoice, and can be given up', async ({
    page,
    backend,
  }) => {
    await openCart(page)
    await button(page, 'Agregar ubicación de envío').click()
    await address(page).fill('Una isla')
    await expect(page.getByText('La tienda no llega hasta esa dirección')).toBeVisible()
    await address(page).fill('Av. Luis Roche, Altamira')
    await button(page, 'AGREGAR ($1,85 DELIVERY)').click()
    // The first priced quote belongs to the first address, the one that the store doesn't reach.
    // The exact comparison also shows that an address without a known position is sent without
    // coordinates.
    expect(backend.calls(QUOTE).find(({ body }) => body.costing)!.body).toEqual({
      store_id: STORES.espiga.id,
      subtotal_usdt: 12,
      delivery_info: { address: 'Una isla' },
      costing: 'auto',
    })
    await button(page, 'Quitar delivery').click()
    await expect(button(page, 'Agregar ubicación de envío')).toBeVisible()
    await button(page, 'Agregar ubicación de envío').click()
    // Giving up the delivery doesn't forget the address: it is offered again in a list and needn't
    // be typed.
    await page.getByRole('listitem').getByText('Av. Luis Roche, Altamira').click()
    await button(page, /AGREGAR/).click()

    // The fee and its address outlast a reload together.
    await openCart(page)
    await expect(page.getByText('Incluido en carrito')).toBeVisible()
    await payWith(page, 'Efectivo (USD)')
    // $12.00 and the fee of $1.85 make the amount that was filled in.
    await expect(page.getByLabel('Monto en USD')).toHaveValue('13,85')
    backend.failNext({ call: CREATE, losesAnswer: true })
    await confirmButton(page).click()
    await expect(page.getByText('No recibimos respuesta')).toBeVisible()
    await page.keyboard.press('Escape')
    // The order may have arrived with its delivery, so removing it from the cart now can't change
    // what was sent.
    await button(page, 'Quitar delivery').first().click()
    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText('Cambiaste la entrega después de enviar el pedido')).toBeVisible()
    // The order keeps the delivery and the fee it was first sent with. The pattern with length
    // checks that there is one item without describing it.
    expect(backend.world.orders[0]).toMatchObject({
      type: 'delivery',
      total_usdt: 13.85,
      items: { length: 1 },
      invoice: { delivery_info: { address: 'Av. Luis Roche, Altamira' }, delivery_fee_usdt: 1.85 },
    })
  })

  test('belongs to the store for which it was asked', async ({ page, backend }) => {
    await openCart(page)
    await button(page, 'Agregar ubicación de envío').click()
    await address(page).fill('Av. Luis Roche, Altamira')
    await button(page, /AGREGAR/).click()
    // The begun payment is kept, and its delivery place with it.
    await payWith(page, 'Efectivo (USD)')
    await button(page, 'Cancelar').click()
    await page.goto('/store/brisa-spa')
    await button(page, 'Agregar Crema hidratante').click()
    await button(page, /Abrir carrito/).click()
    // The second store's total is the cream alone. A fee carried over from the first store would
    // show here.
    await expect(page.getByRole('dialog')).toContainText('Total a pagar$7,50')
    await payWith(page, 'Efectivo (USD)')
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
    expect(backend.world.orders).toMatchObject([{ type: 'pickup', total_usdt: 7.5 }])

    // Once given up in the first store, the delivery does not come back there.
    await button(page, 'Agregar Crema hidratante').click()
    await button(page, /Abrir carrito/).click()
    // An address that is half typed in one store is not offered in the other.
    await button(page, 'Agregar ubicación de envío').click()
    await address(page).fill('Una isla')
    await putAway(page)
    await openCart(page)
    await button(page, 'Cambiar ubicación de envío').click()
    await expect(address(page)).toHaveValue('Av. Luis Roche, Altamira')
    await button(page, 'Cancelar').click()
    await button(page, 'Quitar delivery').click()
    await openCart(page)
    await expect(page.getByRole('dialog')).toContainText('Total a pagar$12,00')
    // Giving up the delivery in this store keeps it in the other one.
    await button(page, 'Agregar ubicación de envío').click()
    await page.getByRole('listitem').getByText('Av. Luis Roche, Altamira').click()
    await button(page, /AGREGAR/).click()
    await button(page, 'Quitar delivery').click()
    await button(page, 'Cerrar carrito').click()
    await button(page, 'Mi Bolso').click()
    // The bag shows the stores together, so the other store's delivery address can be seen there
    // after this store's was removed.
    await expect(page.getByRole('dialog')).toContainText('Av. Luis Roche, Altamira')
  })

  test('does not go to the address of the account before', async ({ page, backend }) => {
    await fillCart(page, backend, 'rosa', [{ product: 'espiga-canilla' }])
    await openCart(page)
    await button(page, 'Agregar ubicación de envío').click()
    await address(page).fill('Av. Luis Roche, Altamira')
    await button(page, /AGREGAR/).click()
    await button(page, 'Cerrar carrito').click()
    // Changes the address and announces it as the browser's Back button would, so the application
    // goes to the sign-in page without a reload. What it holds in memory is still there when the
    // account changes.
    await page.evaluate(() => {
      history.pushState(null, '', '/login?switch_account=1')
      dispatchEvent(new PopStateEvent('popstate'))
    })
    await signIn(page, 'rosa')
    await button(page, 'Mi Bolso').click()
    // The new account has a cart in the same store but no address of its own, and must be asked
    // for one.
    await expect(page.getByText('Agrega tu ubicación en el carrito')).toBeVisible()
  })

  test('a place found by the device is added to the typed address, and its fee is paid', async ({
    page,
    context,
    backend,
  }) => {
    // Without a stored telephone number the payment has to ask for one, as the driver needs it for
    // the delivery.
    backend.world.users.find(({ id }) => id === PEOPLE.maria.id)!.phone = null
    await shareDevice(page, 'maria', 'rosa')
    // The request for a position stays open until the test answers it, so the steps in between run
    // while the device is still searching.
    const answer = await holdPosition(page)
    // The route is set on the context because the map opens in a new page, which a route on this
    // page wouldn't cover.
    await context.route('https://www.google.com/**', (route) => route.fulfill({ body: 'mapa' }))
    await openCart(page)
    await button(page, 'Agregar ubicación de envío').click()
    await address(page).fill('Torre Británica, piso 3')
    await button(page, 'Detección automática por GPS').click()
    // The payment waits for the position: without it the order counts as a pickup.
    await payWith(page, 'Efectivo (USD)')
    await confirmButton(page).click()
    await expect(page.getByText('Espera un momento.')).toBeVisible()
    await button(page, 'Cancelar').click()
    // The wait for the new page begins before the position is given. Begun afterwards, it could
    // miss a page that had opened already.
    const opened = page.waitForEvent('popup')
    await answer('found')
    const map = await opened
    await expect(map).toHaveURL(/maps\/search\/\?api=1&query=10\.4965%2C-66\.8489/)
    await expect(page.getByText(/^\+\$/)).toBeVisible()
    await expect.poll(() => map.isClosed()).toBe(true)
    // Another account signs in for a moment.
    await button(page, 'Cerrar carrito').click()
    // Changes to the other account and back. The place and its fee have to be there again for the
    // account that asked for them.
    for (const name of ['rosa', 'maria'] as const) {
      await changeTo(page, name)
      await isSignedIn(page, name)
    }
    // The phone has dropped the page behind the map.
    await openCart(page)
    await expect(page.getByText(/^\+\$/)).toBeVisible()
    await payWith(page, 'Efectivo (USD)')
    await expect(page.getByText('para que el transportista pueda llamar')).toBeVisible()
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
    const { body } = backend.calls(CREATE)[0]!
    // The typed building comes first and the link to the map on the next line, so the driver gets
    // both the name and the point.
    expect(body.delivery_info.address).toMatch(/^Torre Británica, piso 3\nhttps:/)
    expect(body.delivery_info.coords).toEqual({ lat: 10.4965, lng: -66.8489 })
    // The fee depends on the found place, so the total is compared with the amount that was paid
    // instead of with a fixed number. The next line makes sure that a fee was added to the $12.
    expect(backend.world.orders[0]!.total_usdt).toBe(body.payment_method.cash_usdt)
    expect(backend.world.orders[0]!.total_usdt).toBeGreaterThan(12)

    // The next order is found at another place, so the old building's name is not used.
    await button(page, 'Agregar Golfeado').click()
    await button(page, /Abrir carrito/).click()
    await button(page, 'Agregar ubicación de envío').click()
    await expect(address(page)).toHaveValue(/^Torre Británica/)
    await button(page, 'Detección automática por GPS').click()
    await answer('found')
    await button(page, 'PAGAR AHORA').click()
    await expect(page.getByText('El transportista solo ve un punto en el mapa.')).toBeVisible()
  })

  test('does not go to another country', async ({ page, backend }) => {
    const { id } = STORES.espiga
    // A flat fee doesn't depend on the distance, so this shows that a place too far away is
    // refused even if the price could be told.
    backend.world.deliveryPricing[id] = { ...deliveryPricingOf(backend.world, id), mode: 'flat' }
    await openCart(page)
    await button(page, 'Agregar ubicación de envío').click()
    await address(page).fill('https://maps.google.com/?q=4.711,-74.0721')
    const refusal = page.getByText(/Esa ubicación está a [\d.]+ km de la tienda/)
    await expect(refusal).toBeVisible()
    await button(page, 'CONFIGURAR').click()
    await payWith(page, 'Efectivo (USD)')
    await confirmButton(page).click()
    // The refusal now appears a second time, in the payment as well as in the cart, and no order
    // is sent.
    await expect(refusal.nth(1)).toBeVisible()
    expect(backend.calls(CREATE)).toEqual([])
  })

  test('is not paid in Fires, and the field says so', async ({ page }) => {
    await openCart(page)
    await button(page, 'Agregar ubicación de envío').click()
    await address(page).fill('Av. Luis Roche, Altamira')
    await button(page, /AGREGAR/).click()
    await payWith(page, 'Pago con Fuegos')
    // The bread's $12.00 make 1,200 Fires. The delivery's fee isn't part of the amount that Fires
    // can pay.
    await expect(page.getByLabel('Monto en Fuegos')).toHaveAccessibleDescription(
      'Pagan hasta 1.200 🔥 de este pedido, no el delivery',
    )
  })
})

test.describe('a visitor', () => {
  test.beforeEach(async ({ page, backend }) => {
    await fillCart(page, backend, null, [
      { product: 'espiga-quesillo', quantity: 2 },
      { slug: 'brisa-spa', product: 'brisa-crema' },
    ])
    // The visitor's products replace what the account had in its cart.
    await fillCart(page, backend, 'maria', [{ product: 'espiga-quesillo' }])
    await openCart(page, { as: null })
    await payWith(page, 'Bs en efectivo')
    // Confirming without an account opens the form for guests, which is where the tests of this
    // group begin.
    await confirmButton(page).click()
    await expect(page.getByText('Ingresa al menos tu nombre y teléfono')).toBeVisible()
  })

  test('orders as a guest, with delivery and for later', async ({ page, context, backend }) => {
    const key = 'tq_global_store_cart_v1:anon'
    // Keeps the visitor's cart as it is stored, so that another tab can put the same products back
    // after the order has emptied it.
    const lines = await page.evaluate((name) => localStorage.getItem(name)!, key)
    await page.getByLabel('Nombre').fill(' Ana Rojas ')
    await page.getByLabel('Teléfono / contacto').fill('0414-5551234')
    await page.getByText('Quiero delivery para este pedido').click()
    await button(page, 'Continuar y enviar pedido').click()
    await expect(page.getByText('Ingresa una dirección o link')).toBeVisible()
    const answer = await holdPosition(page)
    // The search for the position is started first, then an address is typed, and the answer comes
    // last. A late answer must not replace what the visitor has typed.
    await button(page, 'Usar mi ubicación actual').click()
    await page.getByLabel('Dirección o link').fill('Calle 5, 10, Chacao')
    await answer('found')
    await page.getByText('Quiero programar este pedido').click()
    // The date field turns "05/01/99" into the year 99.
    await page.getByLabel('Fecha y hora del pedido').fill('0099-01-05T10:00')
    await expect(page.getByText('Costo de delivery: $3,81')).toBeVisible()
    await button(page, 'Continuar y enviar pedido').click()
    // The delivery was added after the amount had been filled in, so that amount no longer covers
    // the total and has to be inserted anew.
    await expect(page.getByText('Falta completar el pago')).toBeVisible()
    await button(page, 'Insertar monto total').click()
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
    // The guest's name arrives without the spaces around it, and the year 99 has become 2099.
    expect(backend.calls(CREATE)[0]!.body).toMatchObject({
      customer_id: null,
      type: 'delivery',
      delivery_info: {
        guest: { name: 'Ana Rojas', phone: '0414-5551234', email: null },
        address: 'Calle 5, 10, Chacao',
      },
      scheduled_order: { enabled: true, scheduled_for: '2099-01-05T10:00' },
    })
    // The typed address was used, so the position found for another place must not go along with
    // it.
    expect(backend.calls(CREATE)[0]!.body.delivery_info.coords).toBeUndefined()

    // The next order, filled in another tab, is for now.
    const other = await context.newPage()
    await other.goto('/market')
    // Writing to localStorage in another tab raises a storage event in this one, so the cart fills
    // up without a reload.
    await other.evaluate(([name, cart]) => localStorage.setItem(name, cart), [key, lines] as const)
    await button(page, 'Abrir carrito').click()
    await payWith(page, 'Bs en efectivo')
    await confirmButton(page).click()
    await expect(page.getByText('#0000002')).toBeVisible()
    // The exact comparison shows that nothing of the first order's date is left over.
    expect(backend.calls(CREATE)[1]!.body.scheduled_order).toEqual({ enabled: false })

    // The notice is a guest's only way back to the invoice.
    await page.goto('/market')
    await page.goto('/store/la-espiga')
    // Closing the notice hides it for now. After the reload it is back, and its link leads to the
    // invoice.
    await button(page, 'Cerrar aviso').click()
    await page.reload()
    await page.getByRole('link', { name: 'Ver factura' }).click()
    await expect(page).toHaveURL('/store/la-espiga/invoice/1')
    await expect(page.getByText('Ana Rojas')).toBeVisible()
  })

  test('reads that the store no longer delivers, and picks the order up instead', async ({
    page,
    backend,
  }) => {
    await page.getByLabel('Nombre').fill('Ana Rojas')
    await page.getByLabel('Teléfono / contacto').fill('0414-5551234')
    await page.getByText('Quiero delivery para este pedido').click()
    await page.getByLabel('Dirección o link').fill('Calle 5, 10, Chacao')
    await expect(page.getByText('Costo de delivery: $3,81')).toBeVisible()
    await button(page, 'Continuar y enviar pedido').click()
    await button(page, 'Insertar monto total').click()
    const { id } = STORES.espiga
    // The store stops delivering after the fee was shown and paid for, so the buyer learns of it
    // when confirming. The typed address has to stay in view.
    backend.world.deliveryPricing[id] = { ...deliveryPricingOf(backend.world, id), enabled: false }
    await confirmButton(page).click()
    const payment = page.getByRole('dialog', { name: 'Confirmar pago' })
    await expect(payment.getByText('La tienda no hace delivery por ahora')).toBeVisible()
    await expect(payment).toContainText('Calle 5, 10, Chacao')
    await button(page, 'Quitar delivery').click()
    // Without the fee the total is lower, so the amount has to be filled in again: two quesillos
    // make $4.80.
    await button(page, 'Insertar monto total').click()
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
    expect(backend.world.orders).toMatchObject([{ type: 'pickup', total_usdt: 4.8 }])
  })

  test('without a password signs in another way, and keeps the products', async ({ page }) => {
    await button(page, 'Ingresar con mi cuenta').click()
    await page.getByRole('link', { name: 'Entrar de otra forma' }).click()
    await signIn(page, 'maria')
    const bag = page.getByRole('dialog', { name: 'Mi Bolso' })
    // The visitor's two quesillos and one cream make three. The quesillo that the account had in
    // its own cart isn't added.
    await expect(bag).toContainText('3 productos en total')
  })

  test('signs in and keeps the products, the amount and the wish for a delivery', async ({
    page,
    backend,
  }) => {
    await page.getByText('Quiero delivery para este pedido').click()
    await button(page, 'Ingresar con mi cuenta').click()
    await button(page, 'Iniciar sesión y continuar pedido').click()
    // The form opens empty, and pressing the button then asks for both fields instead of trying to
    // sign in.
    await expect(page.getByText('Ingresa usuario y contraseña')).toBeVisible()
    await page.getByLabel('Usuario, email o CI').fill('maria')
    await page.getByLabel('Contraseña', { exact: true }).fill(PASSWORD)
    await button(page, 'Iniciar sesión y continuar pedido').click()
    await expect(page.getByText('Sesión iniciada. Ahora confirma')).toBeVisible()
    // $4.80 at 245.10 gives 1,176.48: the amount that the visitor had filled in survives the
    // sign-in.
    await expect(page.getByLabel('Monto en Bs')).toHaveValue('1.176,48')
    await confirmButton(page).click()
    // The wish for a delivery was carried over as well, but without an address. The payment must
    // not go through as a pickup in silence.
    await expect(page.getByText('Ingresa una dirección o link')).toBeVisible()
    // The phone drops the page while the visitor looks up the address.
    await page.reload()
    await confirmButton(page).click()
    await expect(page.getByText('Ingresa una dirección o link')).toBeVisible()
    await button(page, 'Quitar delivery').click()
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
    // Two pieces are ordered, not three: the account's earlier quesillo was replaced by the
    // visitor's cart.
    expect(backend.world.orders).toMatchObject([
      { customer_id: PEOPLE.maria.id, total_usdt: 4.8, items: [{ quantity: 2 }] },
    ])
    // Another store's product is still in the cart.
    await expect(button(page, 'Abrir carrito (1)')).toBeVisible()
  })
})

test('a free product is ordered alone, for another day', async ({ page, backend }) => {
  const canilla = backend.world.stores
    .find(({ id }) => id === STORES.espiga.id)!
    .products.find(({ id }) => id === 'espiga-canilla')!
  // Both prices are set to zero in the world before the cart is filled, so no method of payment is
  // left to choose.
  Object.assign(canilla, { price_usdt: 0, price_fires: 0 })
  await fillCart(page, backend, 'maria', [{ product: 'espiga-canilla' }])
  await openCart(page)
  await button(page, 'PAGAR AHORA').click()
  await expect(page.getByText('No tienes que pagar nada.')).toBeVisible()
  await expect(page.getByLabel('Método de pago')).toBeHidden()
  await button(page, 'Pedir para otra fecha y hora').click()
  // Asking for another day without choosing one must stop the order, even though there is nothing
  // to pay.
  await confirmButton(page).click()
  await expect(page.getByText('Selecciona una fecha y hora')).toBeVisible()
  await page.getByLabel('Fecha y hora del pedido').fill('2099-01-05T10:00')
  await confirmButton(page).click()
  await expect(page.getByText(CREATED)).toBeVisible()
  expect(backend.calls(CREATE)[0]!.body.scheduled_order).toEqual({
    enabled: true,
    scheduled_for: '2099-01-05T10:00',
  })
  expect(backend.world.orders).toMatchObject([{ total_usdt: 0 }])
})

test('a held appointment is confirmed with the order, which stands even if that fails', async ({
  page,
  backend,
}) => {
  // Two services share this held slot, so the confirmation below names the hold once and not once
  // for each product.
  const slot = holdSlot(backend, 'h1')
  await fillCart(page, backend, 'maria', [
    { slug: 'brisa-spa', product: 'brisa-corte', appointment: slot },
    { slug: 'brisa-spa', product: 'brisa-manicure', appointment: slot },
  ])
  const confirmation = `POST /api/store/${STORES.brisa.id}/appointments/confirm`
  // The two faults are used up in turn: the first attempt meets a server error and is repeated,
  // and the repeat is refused with a conflict. The order has been created by then and must stand.
  backend.failNext({ call: confirmation, status: 500 })
  backend.failNext({ call: confirmation, status: 409 })
  await openCart(page, { slug: 'brisa-spa' })
  await payWith(page, 'Efectivo (USD)')
  // The appointment has a time already.
  await expect(button(page, 'Pedir para otra fecha y hora')).toHaveCount(0)
  await confirmButton(page).click()
  await expect(page.getByText('hubo un problema confirmando la cita')).toBeVisible()
  await expect(page.getByText(CREATED)).toBeVisible()
  const [order] = backend.world.orders
  // The second call is the repeat. It has to carry the order's id, which is known just after the
  // order was created.
  expect(backend.calls(confirmation)[1]!.body).toEqual({
    hold_ids: ['h1'],
    cart_id: null,
    order_id: order!.id,
  })
  expect(backend.calls(CREATE)[0]!.body.items[0].appointment).toEqual(slot)
})

test('what the store would refuse is said before the page shows where to pay', async ({
  page,
  backend,
}) => {
  // Eight pieces are more than the seven in stock, and the claimed offer has no terms in the world
  // any more, so both problems are there from the start.
  await fillCart(page, backend, 'maria', [
    { product: 'espiga-quesillo', quantity: 8 },
    {
      product: 'espiga-cachito',
      extra: { ogt: { offer_id: 'offer-cachitos', claim_id: 'c1', discount_percent: 50 } },
    },
  ])
  backend.world.offerTerms = []
  await openCart(page)
  await button(page, 'PAGAR AHORA').click()
  await expect(page.getByText('Solo quedan 7: Quesillo')).toBeVisible()
  await expect(page.getByText('La oferta de Cachito de jamón terminó')).toBeVisible()
  // The bank details stay hidden as long as something is wrong, so nobody transfers money for an
  // order that would be refused.
  await expect(page.getByText('Banco: 0134 Banesco')).toBeHidden()
  await expect(confirmButton(page)).toBeDisabled()
  // The cart shows the same problem, and the buyer corrects it there.
  await button(page, /^Cancelar$/).click()
  await expect(page.getByRole('dialog', { name: 'Tu Carrito' })).toContainText('Solo quedan 7')
})

test('an offer that ends during the payment shows as ended', async ({ page, backend }) => {
  const { offer, ogt } = claimOffer(backend)
  await fillCart(page, backend, 'maria', [{ product: 'espiga-cachito', extra: { ogt } }])
  await openCart(page)
  await payWith(page, 'Pago con Fuegos')
  // The offer ends after the payment was filled in, so the refusal comes with the confirmation and
  // has to block a second one.
  offer.is_active = false
  await confirmButton(page).click()
  await expect(page.getByRole('alert')).toContainText('La oferta de Cachito de jamón terminó')
  await expect(confirmButton(page)).toBeDisabled()
})

test('a new price is named before the buyer pays, and again at the end', async ({
  page,
  backend,
}) => {
  const bread = backend.world.stores[0]!.products.find(({ id }) => id === 'espiga-panjamon')!
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  await expect(page.getByRole('dialog')).toContainText('Subtotal tienda actual$12,00')
  bread.price_usdt = 13
  await button(page, 'PAGAR AHORA').click()
  await expect(page.getByRole('alert')).toContainText('Pan de jamón: $12,00 → $13,00')
  await page.getByLabel('Método de pago').selectOption({ label: 'Punto de venta' })
  await button(page, 'Insertar monto total').click()
  bread.price_usdt = 14
  await confirmButton(page).click()
  // The price is compared with the $12 that the cart first showed, not with the $13 of the notice
  // before, so the buyer sees the whole rise.
  await expect(page.getByRole('alert')).toContainText('Pan de jamón: $12,00 → $14,00')
  // The amount was filled in at $13, and the price is now $14, so one dollar is missing.
  await expect(page.getByText('Falta por pagar$1,00')).toBeVisible()
})

test('a buyer who reads where to pay learns that the last piece was sold at the till', async ({
  page,
  backend,
}) => {
  const bread = backend.world.stores[0]!.products.find(({ id }) => id === 'espiga-panjamon')!
  await page.clock.install()
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  await button(page, 'PAGAR AHORA').click()
  await expect(page.getByText('Banco: 0134 Banesco')).toBeVisible()
  bread.stock = 0
  // Nothing is pressed here: the clock moves on until the open payment has read the stock again,
  // and the bank details then disappear.
  await passTimeUntil(page, page.getByText('Agotado: Pan de jamón'))
  await expect(page.getByText('Banco: 0134 Banesco')).toBeHidden()

  // The cart of all stores says the same, and names new prices.
  bread.stock = 5
  await page.goto('/games')
  await button(page, 'Mi Bolso').click()
  const bag = page.getByRole('dialog', { name: 'Mi Bolso' })
  await expect(bag).toContainText('Total Global$12,00')
  bread.price_usdt = 13
  await passTimeUntil(page, bag.getByText('Pan de jamón: $12,00 → $13,00'))

  // A payment in cash is not changed to Fires when the store stops taking cash.
  backend.world.stores[0]!.settings!.catalog_display_currencies = ['fires']
  await passTimeUntil(page, bag.getByText('Ya no se puede pagar todo con «Efectivo (USD)».'))
  // The bag can't be paid as a whole while one store no longer takes the chosen method. The buyer
  // has to choose again.
  await expect(button(page, 'PAGAR TODO GLOBAL')).toBeDisabled()
})

test("a product that was replaced by another one can't be paid for unnoticed", async ({
  page,
  backend,
}) => {
  const bread = backend.world.stores[0]!.products.find(({ id }) => id === 'espiga-panjamon')!
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  await expect(page.getByRole('dialog')).toContainText('Subtotal tienda actual$12,00')
  // The id stays the same and the name changes, so a comparison by id alone wouldn't notice that
  // it is another product.
  bread.name = 'Pasta con camarones'
  await button(page, 'PAGAR AHORA').click()
  const change = page.getByText('Cambió lo que elegiste: Pan de jamón → Pasta con camarones')
  await expect(change).toBeVisible()
  // The change has to be accepted before paying. The notice also stays after the payment is
  // cancelled, where the cart offers to accept it.
  await expect(confirmButton(page)).toBeDisabled()
  await button(page, /^Cancelar$/).click()
  await expect(change).toBeVisible()
  await button(page, 'Aceptar el cambio').click()
  await expect(change).toBeHidden()
  await payWith(page, 'Punto de venta')
  await expect(confirmButton(page)).toBeEnabled()
})

test.describe('when the rate moves during a payment', () => {
  test.beforeEach(async ({ page, backend }) => {
    await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
    await openCart(page)
    await payWith(page, 'Punto de venta')
    // The rate changes after the amount was filled in at 245.10, so each test begins with a sum of
    // 2,941.20 Bs, while $12 now cost 3,120.
    backend.world.fiat.bcvRate = { rate: 260 }
  })

  test('the shown rate holds', async ({ page }) => {
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
  })

  test('after a quarter of an hour the page says what is missing', async ({ page, backend }) => {
    const { ratesToldAt } = backend.world
    // Makes the page's rates 16 minutes old, just past the quarter of an hour for which they hold.
    // Setting a key that is already in a Map adds no entry, so the loop ends.
    for (const [rates, time] of ratesToldAt) ratesToldAt.set(rates, time - 16 * 60_000)
    await confirmButton(page).click()
    // The 2,941.20 Bs are worth about $11.31 at the new rate. The missing $0.69, counted in whole
    // cents, makes 179.40 Bs.
    await expect(page.getByText('Ahora 1 USD ≈ 260,00 Bs. Faltan Bs 179,40.')).toBeVisible()
    await button(page, 'Insertar monto total').click()
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
  })
})

test("a payment left open overnight asks for today's price", async ({ page, backend }) => {
  await page.clock.install()
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  await payWith(page, 'Punto de venta')
  backend.world.fiat.bcvRate = { rate: 260 }
  backend.world.stores[0]!.products.find(({ id }) => id === 'espiga-panjamon')!.price_usdt = 13
  // Both the rate and the price have changed unseen. After ten hours the page has to read them
  // again when the buyer comes back, without a press on the button.
  await page.clock.fastForward('10:00:00')
  await comeBackTo(page)
  await expect(page.getByText('Ahora 1 USD ≈ 260,00 Bs.')).toBeVisible()
  await expect(page.getByRole('alert')).toContainText('Pan de jamón: $12,00 → $13,00')
})

test('a buyer who is back from the bank an hour later finds the payment, and what the new rate adds', async ({
  page,
  backend,
}) => {
  await page.clock.install()
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  await button(page, 'PAGAR AHORA').click()
  await button(page, 'Insertar monto total').click()
  await page.getByLabel('Referencia bancaria').fill('004512')
  backend.world.fiat.bcvRate = { rate: 260 }
  // An hour is short enough for the begun payment to be kept, but longer than the quarter of an
  // hour for which its rate holds. The reference therefore comes back together with a notice of
  // what is missing.
  await page.clock.fastForward('01:00:00')
  await page.reload()
  await expect(page.getByLabel('Referencia bancaria')).toHaveValue('004512')
  await expect(page.getByText('Ahora 1 USD ≈ 260,00 Bs. Faltan')).toBeVisible()
})

test('an appointment whose hold ran out during the payment is still ordered after two reloads', async ({
  page,
  backend,
}) => {
  await page.clock.install()
  // The hold lasts 900,000 ms, or 15 minutes, so the 20 minutes that pass below outlast it by
  // five.
  const appointment = { ...holdSlot(backend, 'h1'), held_until: Date.now() + 900_000 }
  await fillCart(page, backend, 'maria', [
    { slug: 'brisa-spa', product: 'brisa-manicure', appointment },
    { slug: 'brisa-spa', product: 'brisa-crema' },
  ])
  await openCart(page, { slug: 'brisa-spa' })
  await payWith(page, 'USD Tron')
  await expect(page.getByText('Solo la cita tiene fecha: lo demás se prepara ya.')).toBeVisible()
  await page.clock.fastForward('20:00')
  // Takes the whole session storage as one string, so any change in what the page has stored can
  // be noticed without knowing its keys.
  const kept = () => page.evaluate(() => JSON.stringify(sessionStorage))
  const before = await kept()
  await page.reload()
  // The page has stored the current rates.
  await expect.poll(kept).not.toBe(before)
  // The second reload starts from what the first one stored. The appointment has to survive that
  // too, though its hold had run out by the first.
  await page.reload()
  await confirmButton(page).click()
  await expect(page.getByText(CREATED)).toBeVisible()
})

test('nobody is told to transfer before the rate is known', async ({ page, backend }) => {
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  // The promise's function runs at once, so the resolver is set before anything uses it. The
  // exclamation mark tells TypeScript so.
  let answer!: () => void
  const answered = new Promise<void>((resolve) => (answer = resolve))
  // Requests for the rate are held until the test lets them go. Later ones pass straight through,
  // because the promise stays resolved.
  await page.route('**/fiat-context', (route) => answered.then(() => route.continue()))
  await openCart(page)
  await button(page, 'PAGAR AHORA').click()
  await button(page, 'Insertar monto total').click()
  await expect(page.getByText('No transfieras todavía')).toBeVisible()
  answer()
  // The amount was filled in before the real rate was known. At 245.10 it covers $1.88 of the $12,
  // and the other $10.12 make the 2,480.41 Bs.
  await expect(page.getByText('Ahora 1 USD ≈ 245,10 Bs. Faltan Bs 2.480,41.')).toBeVisible()
})

test('a buyer with too few Fires buys more during the payment, which stays open', async ({
  page,
  backend,
}) => {
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  await payWith(page, 'Pago con Fuegos')
  await expect(page.getByText('Tu saldo: 500,00')).toBeVisible()
  await button(page, 'Conseguir más').click()
  await button(page, 'Comprar Fuegos').click()
  const buying = page.getByRole('dialog', { name: /Comprar/ })
  // The bread costs 1,200 Fires and the balance is 500, so 700 are missing.
  await buying.getByLabel('Cantidad de Fuegos').fill('700')
  await buying.getByLabel('Referencia Bancaria').fill('004512')
  // The phone drops the page while the transfer is made in the bank's application.
  await page.reload()
  await expect(buying.getByLabel('Referencia Bancaria')).toHaveValue('004512')
  await button(page, 'Enviar Solicitud').click()
  await expect(buying).toBeHidden()
  // The pattern accepts the amount with or without the dot for thousands.
  await expect(page.getByLabel('Monto en Fuegos')).toHaveValue(/1\.?200/)
  await page.reload()
  await expect(page.getByLabel('Monto en Fuegos')).toHaveValue(/1\.?200/)
  await expect(buying).toBeHidden()

  // A purchase that waits for approval is named, so that nobody transfers twice.
  const asked = page.getByText('Ya pediste 700,00 🔥')
  await expect(asked).toBeVisible()
  await button(page, 'Conseguir más').click()
  await button(page, 'Comprar Fuegos').click()
  // The form names the transfer that was already made, so a buyer who comes back to it sees the
  // reference before sending money again.
  await expect(buying).toContainText('Referencia 004512')
  creditPurchase(backend, backend.world.fireRequests[0]!)
  // The bought Fires were spent since, and thirty stakes stand above them in the history.
  const { user_id } = backend.world.fireRequests[0]!
  const buyer = backend.world.users.find(({ id }) => id === user_id)!
  // Thirty stakes of 40 use up 1,200 Fires, the old 500 and the bought 700 together. The balance
  // is back at zero, so it can't show that the purchase was credited.
  for (let stake = 0; stake < 30; stake++) {
    move(backend.world, buyer, 'fires', -40, 'game_bet', 'Ruleta')
  }
  await page.reload()
  await expect(page.getByText('Te faltan 1.200,00')).toBeVisible()
  const kept = () => page.evaluate(() => JSON.stringify(localStorage))
  // The page must find out that the purchase is done and forget it, although neither the balance
  // nor the newest entries of the history tell so.
  await expect.poll(kept).not.toContain('004512')
  await expect(asked).toBeHidden()
})

test("a visitor's choice is still there after signing in", async ({ page }) => {
  // Playwright dismisses browser dialogs when there is no listener, so this one accepts them. The
  // void marks the promise as left alone on purpose.
  page.on('dialog', (question) => void question.accept())
  await page.goto('/store/la-espiga?product=espiga-desayuno')
  await page.getByRole('dialog').getByText('Carne mechada').click()
  await button(page, 'Más: Cantidad').click()
  await button(page, 'Agregar al carrito').click()
  await expect(page).toHaveURL(/login/)
  await signInAs(page, 'maria')
  await page.goto('/store/la-espiga?product=espiga-desayuno')
  // The total of $14.00 stands for two pieces with the chosen filling, so the quantity has come
  // back after signing in and not just the product.
  await expect(page.getByRole('dialog')).toContainText('$14,00')
})
