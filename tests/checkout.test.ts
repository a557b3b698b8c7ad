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

const CREATE = 'POST /api/store/order/create'
const QUOTE = 'POST /api/store/order/delivery-quote'
const CREATED = 'Orden creada exitosamente'

const requestIds = (backend: Backend) =>
  backend.calls(CREATE).map(({ body }) => body.client_request_id)

test('a store that has not said where transfers go reads so, and so do its buyers', async ({
  page,
  backend,
  browser,
  baseURL,
}) => {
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
  backend.failNext({ call: CREATE, endsSessions: true })
  await confirmButton(page).click()
  await page.getByLabel('Tu contraseña').fill(PASSWORD)
  await button(page, 'Acceder').click()
  await confirmButton(page).click()
  await expect(page.getByText(CREATED)).toBeVisible()
  expect(backend.world.orders[0]!.customer_id).toBe(PEOPLE.maria.id)
})

test('the field says how much of a mixed order is paid in Fires', async ({ page, backend }) => {
  await fillCart(page, backend, 'maria', [
    { product: 'espiga-cachito' },
    { product: 'espiga-malta' },
  ])
  await openCart(page)
  await payWith(page, 'Pago con Fuegos')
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
  await expect(page.getByLabel('Monto en Fuegos')).toHaveValue('360')
  await confirmButton(page).click()
  await expect(page.getByText(CREATED)).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)

  const [order] = backend.world.orders
  expect(order).toMatchObject({ total_usdt: 3.6, type: 'pickup', customer_id: PEOPLE.maria.id })
  expect(firesOf(backend, 'maria')).toBe(140)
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
  // The other store's line waits for its own visit.
  await openCart(page)
  await expect(page.getByText('Crema hidratante')).toBeVisible()
  await expect(button(page, 'PAGAR AHORA')).toBeDisabled()
})

test.describe('an order is created once', () => {
  test.beforeEach(({ page, backend }) =>
    fillCart(page, backend, 'maria', [{ product: 'espiga-canilla' }]),
  )

  test('with a double tap', async ({ page, backend }) => {
    await openCart(page)
    await payWith(page, 'Bs en efectivo')
    backend.failNext({ call: CREATE, delay: 300 })
    await confirmButton(page).dblclick()
    await expect(button(page, 'Enviando...')).toBeDisabled()
    await expect(page.getByText(CREATED)).toBeVisible()
    expect(backend.calls(CREATE)).toHaveLength(1)
  })

  test('when the answer gets lost, also after a reload', async ({ page, backend }) => {
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
    backend.failNext({ call: CREATE, neverArrives: true })
    await confirmButton(page).click()
    await expect(page.getByText('No recibimos respuesta')).toBeVisible()
    await expect(page.getByText('Error al crear orden')).toBeHidden()
    backend.failNext({ call: CREATE, losesAnswer: true })
    await button(page, 'Confirmar de nuevo').click()
    await expect.poll(() => backend.calls(CREATE).length).toBe(2)
    // On a line so bad that nobody has confirmed yet who is there.
    backend.failNext({ call: 'GET /api/roles/me', status: 500, times: 2 })
    await page.reload()
    await expect(button(page, 'Confirmar de nuevo')).toBeVisible()
    // Who starts anew elsewhere would wait for what may never have arrived.
    await page.goto('/lobby')
    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText(CREATED)).toBeVisible()

    expect(new Set(requestIds(backend)).size).toBe(1)
    expect(backend.world.orders).toHaveLength(1)
    expect(firesOf(backend, 'maria')).toBe(420)
  })

  test('when its buyer has closed the cart before the answer got lost', async ({
    page,
    backend,
  }) => {
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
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

  test('when the cart grows while the network is away, and "Mi Bolso" is tried', async ({
    page,
    backend,
  }) => {
    await openCart(page)
    await payWith(page, 'Pago móvil / Transferencia en Bs')
    await page.getByLabel('Referencia bancaria').fill('004512')
    backend.failNext({ call: CREATE, losesAnswer: true, thenAwayFor: Infinity })
    await confirmButton(page).click()
    await expect(page.getByText('No recibimos respuesta')).toBeVisible()
    await page.keyboard.press('Escape')
    await expect(page.getByText('No recibimos respuesta')).toBeVisible()
    await button(page, 'Más: Pan canilla').last().click()
    await button(page, 'Cerrar carrito').click()
    backend.restoreNetwork()
    await button(page, 'Mi Bolso').click()
    await expect(button(page, 'PAGAR TODO GLOBAL')).toBeDisabled()
    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText('1 producto en total')).toBeVisible()
    expect(backend.world.orders).toMatchObject([{ items: [{ quantity: 1 }] }])
    // That transfer paid for the first loaf, not for the second.
    await page.keyboard.press('Escape')
    await button(page, /Abrir carrito/).click()
    await button(page, 'PAGAR AHORA').click()
    await expect(page.getByLabel('Referencia bancaria')).toHaveValue('')
  })

  test('when it was for the last one, which the cart then takes for sold out', async ({
    page,
    backend,
  }) => {
    backend.world.stores[0]!.products.find(({ id }) => id === 'espiga-canilla')!.stock = 1
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
    backend.failNext({ call: CREATE, losesAnswer: true })
    await confirmButton(page).click()
    await expect(page.getByText('No recibimos respuesta')).toBeVisible()
    await page.keyboard.press('Escape')
    // The shop no longer lists it.
    await expect(page.getByRole('button', { name: 'Pan canilla', exact: true })).toHaveCount(0)
    await expect(page.getByText('Agotado')).toBeHidden()
    await button(page, 'Menos: Pan canilla').last().click()
    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText(CREATED)).toBeVisible()
    expect(backend.world.orders).toHaveLength(1)
  })

  test('unless its store called it off before it is confirmed again', async ({ page, backend }) => {
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
    backend.failNext({ call: CREATE, losesAnswer: true })
    await confirmButton(page).click()
    await expect(page.getByText('No recibimos respuesta')).toBeVisible()
    backend.world.orders[0]!.status = 'cancelled'
    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText('la tienda lo canceló')).toBeVisible()
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
    expect(backend.world.orders).toHaveLength(2)
  })

  test('which its buyer no longer wants, and gives up unless it has arrived', async ({
    page,
    backend,
  }) => {
    await openCart(page)
    const orderAndGiveUp = async (fault: Partial<Fault>) => {
      await payWith(page, 'Pago con Fuegos')
      backend.failNext({ call: CREATE, ...fault })
      await confirmButton(page).click()
      await button(page, 'Descartar').click()
    }
    await orderAndGiveUp({ neverArrives: true })
    await button(page, 'Cancelar').click()
    await orderAndGiveUp({ losesAnswer: true })
    await expect(page.getByText('Ese pedido sí había llegado')).toBeVisible()
    expect(backend.world.orders).toHaveLength(1)
    // The first may have been on its way still: ordered again, it would be prepared twice.
    expect(new Set(requestIds(backend)).size).toBe(1)
  })

  test('when the back end keeps failing, which bars no other purchase', async ({
    page,
    backend,
  }) => {
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
    backend.failNext({ call: CREATE, neverArrives: true, times: 2 })
    await confirmButton(page).click()
    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText('Seguimos sin respuesta')).toBeVisible()
    backend.failNext({ call: CREATE, status: 500 })
    await button(page, 'Confirmar de nuevo').click()
    await button(page, 'Descartar').click()
    await button(page, 'Cancelar').click()
    await payWith(page, 'Pago con Fuegos')
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
    expect(backend.world.orders).toHaveLength(1)
  })

  test('but not for an hour that has passed since', async ({ page, backend }) => {
    await page.clock.install()
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
    await button(page, 'Pedir para otra fecha y hora').click()
    const inTwoHours = clockInVenezuela(Date.now() + 2 * 3_600_000)
    await page.getByLabel('Fecha y hora del pedido').fill(inTwoHours)
    backend.failNext({ call: CREATE, neverArrives: true })
    await confirmButton(page).click()
    await expect(button(page, 'Confirmar de nuevo')).toBeVisible()
    await page.clock.fastForward('02:30:00')
    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText('su hora ya pasó')).toBeVisible()
    expect(backend.world.orders).toEqual([])
  })

  /** Its order got no answer, and half a day has passed. */
  async function transferOvernight(page: Page, backend: Backend, fault: Partial<Fault>) {
    await page.clock.install()
    await openCart(page)
    await payWith(page, 'Pago móvil / Transferencia en Bs')
    await page.getByLabel('Referencia bancaria').fill('004512')
    backend.failNext({ call: CREATE, ...fault })
    await confirmButton(page).click()
    await expect(button(page, 'Confirmar de nuevo')).toBeVisible()
    await page.clock.fastForward('13:00:00')
  }

  test('and one that stayed open overnight bars nothing, but its transfer is not forgotten', async ({
    page,
    backend,
  }) => {
    await transferOvernight(page, backend, { neverArrives: true })
    const unanswered = page.getByText(/ref. 004512\) y no supimos si llegó/)
    await expect(unanswered).toBeVisible()
    backend.failNext({ call: CREATE, status: 409 })
    await confirmButton(page).click()
    await expect(page.getByText('Error al crear orden')).toBeVisible()
    await expect(unanswered).toBeVisible()
    await page.goto('/market')
    await button(page, 'Mi Bolso').click()
    await expect(unanswered).toBeVisible()
  })

  test('and one that had arrived is found by its reference the next day', async ({
    page,
    backend,
  }) => {
    await transferOvernight(page, backend, { losesAnswer: true })
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
    expect(backend.world.orders).toHaveLength(1)
  })

  test('from two tabs', async ({ page, context, backend }) => {
    const other = await context.newPage()
    for (const tab of [page, other]) {
      await openCart(tab)
      await payWith(tab, 'Pago con Fuegos')
    }
    backend.failNext({ call: CREATE, delay: 2000 })
    await confirmButton(page).click()
    await expect.poll(() => backend.calls(CREATE).length).toBe(1)
    await button(other, 'Confirmar de nuevo').click()
    for (const tab of [page, other]) await expect(tab.getByText('Pedido enviado')).toBeVisible()
    expect(backend.calls(CREATE)).toHaveLength(2)
    expect(backend.world.orders).toHaveLength(1)
    expect(firesOf(backend, 'maria')).toBe(420)
  })

  test('when its buyer has repeated it on the phone', async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
    backend.failNext({ call: CREATE, neverArrives: true })
    await confirmButton(page).click()
    await expect(page.getByText('No recibimos respuesta')).toBeVisible()

    const phone = await another(browser, baseURL, 'maria')
    await phone.goto('/store/la-espiga')
    await button(phone, 'Agregar Pan canilla').click()
    await openCart(phone)
    await payWith(phone, 'Pago con Fuegos')
    await confirmButton(phone).click()
    await expect(phone.getByText(CREATED)).toBeVisible()

    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText(CREATED)).toBeVisible()
    expect(backend.world.orders).toHaveLength(1)
  })

  test('and a second one like it, too', async ({ page, backend }) => {
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()

    await page.goto('/store/la-espiga')
    await button(page, 'Agregar Pan canilla').click()
    await openCart(page)
    await payWith(page, 'Pago con Fuegos')
    backend.failNext({ call: CREATE, neverArrives: true })
    await confirmButton(page).click()
    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText(CREATED)).toBeVisible()
    expect(backend.world.orders).toHaveLength(2)
  })

  test('and a refused one can be mended', async ({ page, backend }) => {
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
    await expect(page.getByText('Falta completar el pago')).toBeVisible()
    await page.getByLabel('Monto en USD').fill('1')
    // What is too much comes back as Fires.
    await page.getByText('Convertir el cambio (20 🔥)').click()
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
    const [refused, accepted] = requestIds(backend)
    expect(accepted).toBe(refused)
    expect(backend.world.orders).toHaveLength(1)
    // Cash is only the buyer's word until the store has it.
    expect(firesOf(backend, 'maria')).toBe(10)
    const handOverAs = (name: string) =>
      page.request.post(`/api/store/order/${backend.world.orders[0]!.id}/status`, {
        headers: { authorization: `Bearer token-${name}` },
        data: { status: 'completed' },
      })
    expect((await handOverAs('maria')).status()).toBe(403)
    await handOverAs('luis')
    await handOverAs('luis')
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
  await page.getByLabel('Monto en Bs').fill('1225,50')
  await expect(confirmButton(page)).toBeDisabled()
  await page.getByLabel('Referencia bancaria').fill(' 004512 ')
  await button(page, 'Añadir método de pago').click()
  const second = page.getByLabel('Método de pago').nth(1)
  await expect(second.getByRole('option', { name: /Pago móvil/ })).toHaveCount(0)
  await second.selectOption({ label: 'Efectivo (USD)' })
  // Pressed twice it still pays what the other method leaves.
  await button(page, 'Insertar monto total').nth(1).dblclick()
  await expect(page.getByLabel('Monto en USD')).toHaveValue('7,00')
  await confirmButton(page).click()
  await expect(page.getByText(CREATED)).toBeVisible()
  expect(backend.world.orders[0]!.payment_method).toMatchObject({
    bs_transfer: 1225.5,
    bs: 1225.5,
    cash_usdt: 7,
    fires: 0,
    meta: { transfer_reference: '004512', usdt_tron_hash: null },
  })
})

test('who is at the bank while the last one is sold is called back', async ({ page, backend }) => {
  await page.clock.install()
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  // A friend had shared the store.
  await page.evaluate(() => history.replaceState(history.state, '', '?ref=luis'))
  await button(page, 'PAGAR AHORA').click()
  await button(page, 'Insertar monto total').click()
  // Most reads rest now, and the page hears that it is left.
  await page.evaluate(() =>
    Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true }),
  )
  await putAway(page)
  await comeBackTo(page)
  // On a line that breaks there.
  backend.failNext({ call: 'GET /api/store/by-slug', neverArrives: true })
  backend.world.stores[0]!.products.find(({ id }) => id === 'espiga-panjamon')!.stock = 0
  await passTimeUntil(page, () => backend.world.pushes.length > 0)
  const body = expect.stringMatching(/^No le pagues todavía a Panadería La Espiga. Agotado/)
  expect(backend.world.pushes).toMatchObject([{ body, url: '/store/la-espiga?ref=luis' }])
})

test('whoever was at the bank while the last one was sold reads who has the money', async ({
  page,
  backend,
}) => {
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  await button(page, 'PAGAR AHORA').click()
  await button(page, 'Insertar monto total').click()
  await page.getByLabel('Referencia bancaria').fill('004512')
  backend.world.stores[0]!.products.find(({ id }) => id === 'espiga-panjamon')!.stock = 0
  await confirmButton(page).click()
  const payment = page.getByRole('dialog', { name: 'Confirmar pago' })
  await expect(payment).toContainText('Agotado: ')
  await expect(payment).toContainText(/Si ya pagaste, pídele Bs [\d.,]+ a la tienda\./)
})

test('who pays sees before how they get the order, and what is still missing', async ({
  page,
  backend,
}) => {
  await fillCart(page, backend, null, [{ product: 'espiga-panjamon' }])
  await openCart(page, { as: null })
  await button(page, 'PAGAR AHORA').click()
  const payment = page.getByRole('dialog', { name: 'Confirmar pago' })
  await expect(payment).toHaveAccessibleDescription(/^Total a pagar \$12,00/)
  await expect(payment).toContainText('EntregaRetiro en la tiendaCambiarAv. Francisco de Miranda')
  const wantDelivery = async () => {
    await button(page, 'Cambiar').click()
    await page.getByLabel('Dirección de entrega').fill('Av. Luis Roche, Altamira')
    await button(page, 'AGREGAR ($1,85 DELIVERY)').click()
    await expect(payment).toContainText('EntregaDelivery')
  }
  await wantDelivery()
  // Pressed again, it asks for another address; it once took the delivery away.
  await wantDelivery()
  await button(page, 'Insertar monto total').click()
  await button(page, 'Quitar delivery').click()
  await expect(payment).toContainText('EntregaRetiro en la tienda')
  // A reference proves no amount from before the order got cheaper.
  await page.getByLabel('Referencia bancaria').fill('1')
  await expect(page.getByLabel('Monto en Bs')).toHaveValue('')
  await page.getByLabel('Referencia bancaria').fill('')
  await wantDelivery()
  await button(page, 'Insertar monto total').click()
  await button(page, 'Falta la referencia bancaria').click()
  await page.keyboard.type('004512')
  await confirmButton(page).click()
  await page.getByLabel('Nombre').fill('Ana Rojas')
  await page.getByLabel('Teléfono / contacto').fill('0414-5551234')
  await button(page, 'Continuar y enviar pedido').click()
  await expect(page.getByText('Mira en tu factura si la tienda lo acepta')).toBeVisible()
  await expect(page.getByText('Pedido enviado'), 'a keyboard goes on from there').toBeFocused()
  expect(backend.world.orders).toMatchObject([{ type: 'delivery', total_usdt: 13.85 }])
})

test('a payment outlasts the page, which the phone drops while its buyer is at the bank', async ({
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
  backend.world.fiat.bcvRate = { rate: 260 }
  const other = await context.newPage()
  await openCart(other)
  await button(other, 'PAGAR AHORA').click()
  const leave = () =>
    page.evaluate(() => {
      Object.defineProperty(document, 'hidden', { value: true, configurable: true })
      document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))
    })
  await leave()
  // The store has a new owner, who has a bank of their own.
  const { settings } = backend.storeOf(STORES.espiga.id)
  const before = settings!.payment_methods!.bs_transfer!
  settings!.payment_methods!.bs_transfer = { ...before, instructions: 'Mercantil 0105' }
  await page.reload()
  const change = page.getByText(/a los de antes\?.*Eran: Banco: 0134 Banesco/)
  await expect(change).toBeVisible()
  // They write to the store, as it says.
  await leave()
  await page.reload()
  await expect(change).toBeVisible()
  // By then they may have paid the new one, which was a mistake.
  settings!.payment_methods!.bs_transfer = before
  await page.reload()
  await expect(page.getByText(/a los de antes\?.*Eran: Mercantil 0105/)).toBeVisible()
  await expect(page.getByLabel('Monto en Bs')).toHaveValue('3.394,64')
  await expect(page.getByLabel('Referencia bancaria')).toHaveValue('004512')
  await confirmButton(page).click()
  await expect(page.getByText(CREATED)).toBeVisible()
  expect(backend.world.orders).toMatchObject([{ type: 'delivery', total_usdt: 13.85 }])

  await expect(other.getByText('Ya hiciste este pedido en otra pestaña')).toBeVisible()
  await expect(other.getByRole('dialog')).toHaveCount(0)
  // The next order begins empty.
  await page.reload()
  await button(page, 'Agregar Pan canilla').click()
  await button(page, /Abrir carrito/).click()
  await button(page, 'PAGAR AHORA').click()
  await expect(page.getByLabel('Referencia bancaria')).toHaveValue('')
})

test('nobody finds the payment that the person before them had begun', async ({
  page,
  backend,
}) => {
  await fillCart(page, backend, null, [{ product: 'espiga-panjamon' }])
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  await button(page, 'Agregar ubicación de envío').click()
  await page.getByLabel('Dirección de entrega').fill('Av. Luis Roche, Altamira')
  await button(page, 'CONFIGURAR')
    .or(button(page, /AGREGAR/))
    .click()
  await payWith(page, 'Pago móvil / Transferencia en Bs')
  await page.getByLabel('Referencia bancaria').fill('004512')
  backend.world.tokens.clear()
  await confirmButton(page).click()
  await button(page, 'Salir y entrar de otra forma').click()
  await expect(page).toHaveURL('/login')
  await openCart(page, { as: null })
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
    expect(backend.calls(QUOTE).find(({ body }) => body.costing)!.body).toEqual({
      store_id: STORES.espiga.id,
      subtotal_usdt: 12,
      delivery_info: { address: 'Una isla' },
      costing: 'auto',
    })
    await button(page, 'Quitar delivery').click()
    await expect(button(page, 'Agregar ubicación de envío')).toBeVisible()
    await button(page, 'Agregar ubicación de envío').click()
    await page.getByRole('listitem').getByText('Av. Luis Roche, Altamira').click()
    await button(page, /AGREGAR/).click()

    // The fee and its address outlive a reload together.
    await openCart(page)
    await expect(page.getByText('Incluido en carrito')).toBeVisible()
    await payWith(page, 'Efectivo (USD)')
    await expect(page.getByLabel('Monto en USD')).toHaveValue('13,85')
    backend.failNext({ call: CREATE, losesAnswer: true })
    await confirmButton(page).click()
    await expect(page.getByText('No recibimos respuesta')).toBeVisible()
    await page.keyboard.press('Escape')
    await button(page, 'Quitar delivery').first().click()
    await button(page, 'Confirmar de nuevo').click()
    await expect(page.getByText('Cambiaste la entrega después de enviar el pedido')).toBeVisible()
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
    // A payment that was begun outlasts the page, with its place.
    await payWith(page, 'Efectivo (USD)')
    await button(page, 'Cancelar').click()
    await page.goto('/store/brisa-spa')
    await button(page, 'Agregar Crema hidratante').click()
    await button(page, /Abrir carrito/).click()
    await expect(page.getByRole('dialog')).toContainText('Total a pagar$7,50')
    await payWith(page, 'Efectivo (USD)')
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
    expect(backend.world.orders).toMatchObject([{ type: 'pickup', total_usdt: 7.5 }])

    // Given up here, it doesn't come back there.
    await button(page, 'Agregar Crema hidratante').click()
    await button(page, /Abrir carrito/).click()
    // Nor is that store's order offered what was being typed here when the phone dropped the page.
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
    // And given up there, it leaves the other store its place.
    await button(page, 'Agregar ubicación de envío').click()
    await page.getByRole('listitem').getByText('Av. Luis Roche, Altamira').click()
    await button(page, /AGREGAR/).click()
    await button(page, 'Quitar delivery').click()
    await button(page, 'Cerrar carrito').click()
    await button(page, 'Mi Bolso').click()
    await expect(page.getByRole('dialog')).toContainText('Av. Luis Roche, Altamira')
  })

  test('does not go to the address of the account before', async ({ page, backend }) => {
    await fillCart(page, backend, 'rosa', [{ product: 'espiga-canilla' }])
    await openCart(page)
    await button(page, 'Agregar ubicación de envío').click()
    await address(page).fill('Av. Luis Roche, Altamira')
    await button(page, /AGREGAR/).click()
    await button(page, 'Cerrar carrito').click()
    await page.evaluate(() => {
      history.pushState(null, '', '/login?switch_account=1')
      dispatchEvent(new PopStateEvent('popstate'))
    })
    await signIn(page, 'rosa')
    await button(page, 'Mi Bolso').click()
    await expect(page.getByText('Agrega tu ubicación en el carrito')).toBeVisible()
  })

  test('a place found by the device is added to what was typed, and paid for as well', async ({
    page,
    context,
    backend,
  }) => {
    backend.world.users.find(({ id }) => id === PEOPLE.maria.id)!.phone = null
    await shareDevice(page, 'maria', 'rosa')
    const answer = await holdPosition(page)
    await context.route('https://www.google.com/**', (route) => route.fulfill({ body: 'mapa' }))
    await openCart(page)
    await button(page, 'Agregar ubicación de envío').click()
    await address(page).fill('Torre Británica, piso 3')
    await button(page, 'Detección automática por GPS').click()
    // Sent now, it would be picked up unawares.
    await payWith(page, 'Efectivo (USD)')
    await confirmButton(page).click()
    await expect(page.getByText('Espera un momento.')).toBeVisible()
    await button(page, 'Cancelar').click()
    const opened = page.waitForEvent('popup')
    await answer('found')
    const map = await opened
    await expect(map).toHaveURL(/maps\/search\/\?api=1&query=10\.4965%2C-66\.8489/)
    await expect(page.getByText(/^\+\$/)).toBeVisible()
    await expect.poll(() => map.isClosed()).toBe(true)
    // Somebody lends a few Fires.
    await button(page, 'Cerrar carrito').click()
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
    expect(body.delivery_info.address).toMatch(/^Torre Británica, piso 3\nhttps:/)
    expect(body.delivery_info.coords).toEqual({ lat: 10.4965, lng: -66.8489 })
    expect(backend.world.orders[0]!.total_usdt).toBe(body.payment_method.cash_usdt)
    expect(backend.world.orders[0]!.total_usdt).toBeGreaterThan(12)

    // The next one is found elsewhere, where no Torre Británica stands.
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
    backend.world.deliveryPricing[id] = { ...deliveryPricingOf(backend.world, id), mode: 'flat' }
    await openCart(page)
    await button(page, 'Agregar ubicación de envío').click()
    await address(page).fill('https://maps.google.com/?q=4.711,-74.0721')
    const refusal = page.getByText(/Esa ubicación está a [\d.]+ km de la tienda/)
    await expect(refusal).toBeVisible()
    await button(page, 'CONFIGURAR').click()
    await payWith(page, 'Efectivo (USD)')
    await confirmButton(page).click()
    await expect(refusal.nth(1)).toBeVisible()
    expect(backend.calls(CREATE)).toEqual([])
  })

  test('is not paid in Fires, which the field says', async ({ page }) => {
    await openCart(page)
    await button(page, 'Agregar ubicación de envío').click()
    await address(page).fill('Av. Luis Roche, Altamira')
    await button(page, /AGREGAR/).click()
    await payWith(page, 'Pago con Fuegos')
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
    // What the customer once left there gives way to what is being bought.
    await fillCart(page, backend, 'maria', [{ product: 'espiga-quesillo' }])
    await openCart(page, { as: null })
    await payWith(page, 'Bs en efectivo')
    await confirmButton(page).click()
    await expect(page.getByText('Ingresa al menos tu nombre y teléfono')).toBeVisible()
  })

  test('orders as a guest, with delivery and for later', async ({ page, context, backend }) => {
    const key = 'tq_global_store_cart_v1:anon'
    const lines = await page.evaluate((name) => localStorage.getItem(name)!, key)
    await page.getByLabel('Nombre').fill(' Ana Rojas ')
    await page.getByLabel('Teléfono / contacto').fill('0414-5551234')
    await page.getByText('Quiero delivery para este pedido').click()
    await button(page, 'Continuar y enviar pedido').click()
    await expect(page.getByText('Ingresa una dirección o link')).toBeVisible()
    const answer = await holdPosition(page)
    await button(page, 'Usar mi ubicación actual').click()
    await page.getByLabel('Dirección o link').fill('Calle 5, 10, Chacao')
    await answer('found')
    await page.getByText('Quiero programar este pedido').click()
    // What the field makes of "05/01/99".
    await page.getByLabel('Fecha y hora del pedido').fill('0099-01-05T10:00')
    await expect(page.getByText('Costo de delivery: $3,81')).toBeVisible()
    await button(page, 'Continuar y enviar pedido').click()
    await expect(page.getByText('Falta completar el pago')).toBeVisible()
    await button(page, 'Insertar monto total').click()
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
    expect(backend.calls(CREATE)[0]!.body).toMatchObject({
      customer_id: null,
      type: 'delivery',
      delivery_info: {
        guest: { name: 'Ana Rojas', phone: '0414-5551234', email: null },
        address: 'Calle 5, 10, Chacao',
      },
      scheduled_order: { enabled: true, scheduled_for: '2099-01-05T10:00' },
    })
    expect(backend.calls(CREATE)[0]!.body.delivery_info.coords).toBeUndefined()

    // The next one, filled in another tab, is for now.
    const other = await context.newPage()
    await other.goto('/market')
    await other.evaluate(([name, cart]) => localStorage.setItem(name, cart), [key, lines] as const)
    await button(page, 'Abrir carrito').click()
    await payWith(page, 'Bs en efectivo')
    await confirmButton(page).click()
    await expect(page.getByText('#0000002')).toBeVisible()
    expect(backend.calls(CREATE)[1]!.body.scheduled_order).toEqual({ enabled: false })

    // A guest has no other way to either of them.
    await page.goto('/market')
    await page.goto('/store/la-espiga')
    await button(page, 'Cerrar aviso').click()
    await page.reload()
    await page.getByRole('link', { name: 'Ver factura' }).click()
    await expect(page).toHaveURL('/store/la-espiga/invoice/1')
    await expect(page.getByText('Ana Rojas')).toBeVisible()
  })

  test('reads that the store delivers no more, and picks the order up instead', async ({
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
    backend.world.deliveryPricing[id] = { ...deliveryPricingOf(backend.world, id), enabled: false }
    await confirmButton(page).click()
    const payment = page.getByRole('dialog', { name: 'Confirmar pago' })
    await expect(payment.getByText('La tienda no hace delivery por ahora')).toBeVisible()
    await expect(payment).toContainText('Calle 5, 10, Chacao')
    await button(page, 'Quitar delivery').click()
    await button(page, 'Insertar monto total').click()
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
    expect(backend.world.orders).toMatchObject([{ type: 'pickup', total_usdt: 4.8 }])
  })

  test('who has no password signs in another way, with the same goods', async ({ page }) => {
    await button(page, 'Ingresar con mi cuenta').click()
    await page.getByRole('link', { name: 'Entrar de otra forma' }).click()
    await signIn(page, 'maria')
    const bag = page.getByRole('dialog', { name: 'Mi Bolso' })
    await expect(bag).toContainText('3 productos en total')
  })

  test('signs in without losing a line, an amount or the wish for a delivery', async ({
    page,
    backend,
  }) => {
    await page.getByText('Quiero delivery para este pedido').click()
    await button(page, 'Ingresar con mi cuenta').click()
    await button(page, 'Iniciar sesión y continuar pedido').click()
    await expect(page.getByText('Ingresa usuario y contraseña')).toBeVisible()
    await page.getByLabel('Usuario, email o CI').fill('maria')
    await page.getByLabel('Contraseña', { exact: true }).fill(PASSWORD)
    await button(page, 'Iniciar sesión y continuar pedido').click()
    await expect(page.getByText('Sesión iniciada. Ahora confirma')).toBeVisible()
    await expect(page.getByLabel('Monto en Bs')).toHaveValue('1.176,48')
    await confirmButton(page).click()
    await expect(page.getByText('Ingresa una dirección o link')).toBeVisible()
    // The phone drops the page while they look the address up.
    await page.reload()
    await confirmButton(page).click()
    await expect(page.getByText('Ingresa una dirección o link')).toBeVisible()
    await button(page, 'Quitar delivery').click()
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
    expect(backend.world.orders).toMatchObject([
      { customer_id: PEOPLE.maria.id, total_usdt: 4.8, items: [{ quantity: 2 }] },
    ])
    // What another store sells is still in the cart.
    await expect(button(page, 'Abrir carrito (1)')).toBeVisible()
  })
})

test('a gift is ordered alone, for another day', async ({ page, backend }) => {
  const canilla = backend.world.stores
    .find(({ id }) => id === STORES.espiga.id)!
    .products.find(({ id }) => id === 'espiga-canilla')!
  Object.assign(canilla, { price_usdt: 0, price_fires: 0 })
  await fillCart(page, backend, 'maria', [{ product: 'espiga-canilla' }])
  await openCart(page)
  await button(page, 'PAGAR AHORA').click()
  await expect(page.getByText('No tienes que pagar nada.')).toBeVisible()
  await expect(page.getByLabel('Método de pago')).toBeHidden()
  await button(page, 'Pedir para otra fecha y hora').click()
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

test('a held slot is confirmed with the order, which stands when that fails', async ({
  page,
  backend,
}) => {
  const slot = holdSlot(backend, 'h1')
  await fillCart(page, backend, 'maria', [
    { slug: 'brisa-spa', product: 'brisa-corte', appointment: slot },
    { slug: 'brisa-spa', product: 'brisa-manicure', appointment: slot },
  ])
  const confirmation = `POST /api/store/${STORES.brisa.id}/appointments/confirm`
  backend.failNext({ call: confirmation, status: 500 })
  backend.failNext({ call: confirmation, status: 409 })
  await openCart(page, { slug: 'brisa-spa' })
  await payWith(page, 'Efectivo (USD)')
  // Their hour stands already.
  await expect(button(page, 'Pedir para otra fecha y hora')).toHaveCount(0)
  await confirmButton(page).click()
  await expect(page.getByText('hubo un problema confirmando la cita')).toBeVisible()
  await expect(page.getByText(CREATED)).toBeVisible()
  const [order] = backend.world.orders
  expect(backend.calls(confirmation)[1]!.body).toEqual({
    hold_ids: ['h1'],
    cart_id: null,
    order_id: order!.id,
  })
  expect(backend.calls(CREATE)[0]!.body.items[0].appointment).toEqual(slot)
})

test('what would be refused is said before anybody is told where to pay', async ({
  page,
  backend,
}) => {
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
  await expect(page.getByText('Banco: 0134 Banesco')).toBeHidden()
  await expect(confirmButton(page)).toBeDisabled()
  // It is mended in the cart, which says it too.
  await button(page, /^Cancelar$/).click()
  await expect(page.getByRole('dialog', { name: 'Tu Carrito' })).toContainText('Solo quedan 7')
})

test('an offer that ends during the payment shows as ended', async ({ page, backend }) => {
  const { offer, ogt } = claimOffer(backend)
  await fillCart(page, backend, 'maria', [{ product: 'espiga-cachito', extra: { ogt } }])
  await openCart(page)
  await payWith(page, 'Pago con Fuegos')
  offer.is_active = false
  await confirmButton(page).click()
  await expect(page.getByRole('alert')).toContainText('La oferta de Cachito de jamón terminó')
  await expect(confirmButton(page)).toBeDisabled()
})

test('a price that moves is named before the money goes, and again at the end', async ({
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
  await expect(page.getByRole('alert')).toContainText('Pan de jamón: $12,00 → $14,00')
  await expect(page.getByText('Falta por pagar$1,00')).toBeVisible()
})

test('who reads where to send money hears that the last one was sold at the till', async ({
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
  await passTimeUntil(page, page.getByText('Agotado: Pan de jamón'))
  await expect(page.getByText('Banco: 0134 Banesco')).toBeHidden()

  // Also in the bag of all stores, which names what it costs by now.
  bread.stock = 5
  await page.goto('/games')
  await button(page, 'Mi Bolso').click()
  const bag = page.getByRole('dialog', { name: 'Mi Bolso' })
  await expect(bag).toContainText('Total Global$12,00')
  bread.price_usdt = 13
  await passTimeUntil(page, bag.getByText('Pan de jamón: $12,00 → $13,00'))

  // Cash is not turned into what the store takes instead.
  backend.world.stores[0]!.settings!.catalog_display_currencies = ['fires']
  await passTimeUntil(page, bag.getByText('Ya no se puede pagar todo con «Efectivo (USD)».'))
  await expect(button(page, 'PAGAR TODO GLOBAL')).toBeDisabled()
})

test('nobody pays for another dish than the one they chose', async ({ page, backend }) => {
  const bread = backend.world.stores[0]!.products.find(({ id }) => id === 'espiga-panjamon')!
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  await expect(page.getByRole('dialog')).toContainText('Subtotal tienda actual$12,00')
  bread.name = 'Pasta con camarones'
  await button(page, 'PAGAR AHORA').click()
  const change = page.getByText('Cambió lo que elegiste: Pan de jamón → Pasta con camarones')
  await expect(change).toBeVisible()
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
    backend.world.fiat.bcvRate = { rate: 260 }
  })

  test('the one that was shown holds', async ({ page }) => {
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
  })

  test('a quarter of an hour later the page says what is missing', async ({ page, backend }) => {
    const { ratesToldAt } = backend.world
    for (const [rates, time] of ratesToldAt) ratesToldAt.set(rates, time - 16 * 60_000)
    await confirmButton(page).click()
    await expect(page.getByText('Ahora 1 USD ≈ 260,00 Bs. Faltan Bs 179,40.')).toBeVisible()
    await button(page, 'Insertar monto total').click()
    await confirmButton(page).click()
    await expect(page.getByText(CREATED)).toBeVisible()
  })
})

test('a payment that was left open over night asks for the price of today', async ({
  page,
  backend,
}) => {
  await page.clock.install()
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  await payWith(page, 'Punto de venta')
  backend.world.fiat.bcvRate = { rate: 260 }
  backend.world.stores[0]!.products.find(({ id }) => id === 'espiga-panjamon')!.price_usdt = 13
  await page.clock.fastForward('10:00:00')
  await comeBackTo(page)
  await expect(page.getByText('Ahora 1 USD ≈ 260,00 Bs.')).toBeVisible()
  await expect(page.getByRole('alert')).toContainText('Pan de jamón: $12,00 → $13,00')
})

test('who is back from the bank an hour later finds the payment, and what the rate has added', async ({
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
  await page.clock.fastForward('01:00:00')
  await page.reload()
  await expect(page.getByLabel('Referencia bancaria')).toHaveValue('004512')
  await expect(page.getByText('Ahora 1 USD ≈ 260,00 Bs. Faltan')).toBeVisible()
})

test('an hour that ran out at the bank is still ordered after a second look there', async ({
  page,
  backend,
}) => {
  await page.clock.install()
  const appointment = { ...holdSlot(backend, 'h1'), held_until: Date.now() + 900_000 }
  await fillCart(page, backend, 'maria', [
    { slug: 'brisa-spa', product: 'brisa-manicure', appointment },
    { slug: 'brisa-spa', product: 'brisa-crema' },
  ])
  await openCart(page, { slug: 'brisa-spa' })
  await payWith(page, 'USD Tron')
  await expect(page.getByText('Solo la cita tiene fecha: lo demás se prepara ya.')).toBeVisible()
  await page.clock.fastForward('20:00')
  const kept = () => page.evaluate(() => JSON.stringify(sessionStorage))
  const before = await kept()
  await page.reload()
  // With the rates of now.
  await expect.poll(kept).not.toBe(before)
  await page.reload()
  await confirmButton(page).click()
  await expect(page.getByText(CREATED)).toBeVisible()
})

test('nobody is left to transfer by a rate that has not arrived', async ({ page, backend }) => {
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  let answer!: () => void
  const answered = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/fiat-context', (route) => answered.then(() => route.continue()))
  await openCart(page)
  await button(page, 'PAGAR AHORA').click()
  await button(page, 'Insertar monto total').click()
  await expect(page.getByText('No transfieras todavía')).toBeVisible()
  answer()
  await expect(page.getByText('Ahora 1 USD ≈ 245,10 Bs. Faltan Bs 2.480,41.')).toBeVisible()
})

test('who has too few Fires buys more over the payment, which stays', async ({ page, backend }) => {
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  await payWith(page, 'Pago con Fuegos')
  await expect(page.getByText('Tu saldo: 500,00')).toBeVisible()
  await button(page, 'Conseguir más').click()
  await button(page, 'Comprar Fuegos').click()
  const buying = page.getByRole('dialog', { name: /Comprar/ })
  await buying.getByLabel('Cantidad de Fuegos').fill('700')
  await buying.getByLabel('Referencia Bancaria').fill('004512')
  // The phone drops the page while the transfer is made in the bank's application.
  await page.reload()
  await expect(buying.getByLabel('Referencia Bancaria')).toHaveValue('004512')
  await button(page, 'Enviar Solicitud').click()
  await expect(buying).toBeHidden()
  await expect(page.getByLabel('Monto en Fuegos')).toHaveValue(/1\.?200/)
  await page.reload()
  await expect(page.getByLabel('Monto en Fuegos')).toHaveValue(/1\.?200/)
  await expect(buying).toBeHidden()

  // Until the transfer is found, nobody makes it a second time.
  const asked = page.getByText('Ya pediste 700,00 🔥')
  await expect(asked).toBeVisible()
  await button(page, 'Conseguir más').click()
  await button(page, 'Comprar Fuegos').click()
  await expect(buying).toContainText('Referencia 004512')
  creditPurchase(backend, backend.world.fireRequests[0]!)
  // They were played away since, and lie below a whole evening's stakes.
  const { user_id } = backend.world.fireRequests[0]!
  const buyer = backend.world.users.find(({ id }) => id === user_id)!
  for (let stake = 0; stake < 30; stake++) {
    move(backend.world, buyer, 'fires', -40, 'game_bet', 'Ruleta')
  }
  await page.reload()
  await expect(page.getByText('Te faltan 1.200,00')).toBeVisible()
  const kept = () => page.evaluate(() => JSON.stringify(localStorage))
  await expect.poll(kept).not.toContain('004512')
  await expect(asked).toBeHidden()
})

test('what a visitor chose is still chosen after the login', async ({ page }) => {
  page.on('dialog', (question) => void question.accept())
  await page.goto('/store/la-espiga?product=espiga-desayuno')
  await page.getByRole('dialog').getByText('Carne mechada').click()
  await button(page, 'Más: Cantidad').click()
  await button(page, 'Agregar al carrito').click()
  await expect(page).toHaveURL(/login/)
  await signInAs(page, 'maria')
  await page.goto('/store/la-espiga?product=espiga-desayuno')
  await expect(page.getByRole('dialog')).toContainText('$14,00')
})
