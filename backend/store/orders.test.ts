import { expect, test } from 'vitest'
import { formatInvoiceNumber, formatUsd } from '@/core/format'
import { isSale } from '@/store/orders/orderStatus'
import { paymentsDue } from '@/store/orders/paymentsDue'
import { refundDue } from '@/store/orders/refunds'
import { garageStoreId } from '../market/garageSeed.ts'
import { breakdownOf } from '../pos/cash.ts'
import { cents } from '../server/money.ts'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'
import { storeIn } from '../server/stores.ts'
import { personIn } from '../server/users.ts'
import { deliveryPricingOf } from './delivery.ts'
import { remindDesk } from './remindDesk.ts'
import { toListed } from './sales.ts'
import { accountOf } from './storeMoney.ts'

const { world, call } = await ownBackend()
const { espiga, brisa } = STORES
const ORDER = '/store/order'
const firesOf = (who: PersonName) => personIn(world, PEOPLE[who].id).fires_balance
const stockOf = (id: string) =>
  world.stores.flatMap(({ products }) => products).find((product) => product.id === id)!.stock
const wallet = () => accountOf(world, espiga.id)

const line = (product_id: string, quantity = 1) => ({
  product_id,
  quantity,
  modifiers: [],
  doc_forms: [],
})
const inCart = (id: string, quantity = 1) => ({ ...line(id, quantity), product: { id } })
/** A loaf for 0.80 dollars, paid at the till by María. */
const sellLoaf = (payment: object, fields = {}) =>
  call('sofia', `POST ${ORDER}/create`, {
    store_id: espiga.id,
    items: [line('espiga-canilla')],
    type: 'dine_in',
    payment_method: { source: 'pos', ...payment },
    customer_id: PEOPLE.maria.id,
    ...fields,
  })
const PHOTO =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='
const IN_FIRES = { change_to_fires: { enabled: true } }
/** An order from the shop's page, to be fetched: a loaf for María, unless `fields` say otherwise. */
const orderOnline = (payment: object, fields: object = {}, who: PersonName | null = 'maria') =>
  call(who, `POST ${ORDER}/create`, {
    store_id: espiga.id,
    items: [line('espiga-canilla')],
    type: 'pickup',
    payment_method: { source: 'storefront', ...payment },
    ...fields,
  })
/** María will bring a note of 20 and wants her change in Fires. */
const orderLoafForTwenty = async () => (await orderOnline({ cash_usdt: 20 }, IN_FIRES)).order

const moveTo = ({ id }: { id: string }, status: string, who: PersonName = 'luis') =>
  call(who, `POST ${ORDER}/${id}/status`, { status })
const undo = ({ id }: { id: string }) =>
  call('luis', `POST ${ORDER}/${id}/credit-note`, { reason: 'Error' })

/** What staff write over the amounts of an invoice. */
const enter = ({ id }: { id: string }, typed: object) => {
  const { payment_method } = world.orders.find((one) => one.id === id)!
  return call('luis', `PATCH ${ORDER}/${id}/invoice`, {
    payment_method: { ...payment_method, ...typed },
  })
}

test('stores are paid together while somebody plays; one refusal leaves all as it was', async () => {
  const { room } = await call('valeria', 'POST /tictactoe/create', {
    mode: 'coins',
    opponent_type: 'jov_ai',
  })
  await call('valeria', `POST /tictactoe/room/${room.code}/start`)
  expect(() => structuredClone(world.rooms)).toThrow()

  personIn(world, PEOPLE.maria.id).fires_balance = 2000
  const buy = (creams: number) =>
    call('maria', `POST ${ORDER}/create-bulk`, {
      payment_method: { source: 'global_cart_checkout', method: 'fires' },
      orders: [
        {
          store_id: espiga.id,
          total_usdt: 0.8,
          items: [{ ...inCart('espiga-canilla'), doc_forms: [{ template_name: 'Carta' }] }],
        },
        { store_id: brisa.id, total_usdt: 7.5 * creams, items: [inCart('brisa-crema', creams)] },
      ],
    })
  const copy = () => {
    const { clock: _, chance: __, rooms: ___, ...records } = world
    return structuredClone(records)
  }
  const before = copy()
  expect(await buy(19)).toMatchObject({ refused: 400 })
  expect(copy()).toEqual(before)
  expect((await buy(1)).orders).toHaveLength(2)
  expect(firesOf('maria')).toBe(2000 - 830)
})

test('a neighbour hears of a sale once, and never of one that was refused', async () => {
  personIn(world, PEOPLE.maria.id).fires_balance = 20_000
  const buy = (loaves: number) =>
    call('maria', `POST ${ORDER}/create-bulk`, {
      payment_method: { source: 'global_cart_checkout', method: 'fires' },
      orders: [
        {
          store_id: garageStoreId(PEOPLE.valeria.id),
          total_usdt: 85,
          items: [inCart('garaje-bicicleta')],
        },
        {
          store_id: espiga.id,
          total_usdt: 0.8 * loaves,
          items: [inCart('espiga-canilla', loaves)],
        },
      ],
    })
  const sales = () =>
    world.inboxMessages.filter(({ title }) => title.startsWith('Vendiste en tu venta de garaje: '))
  expect(await buy(200)).toMatchObject({ refused: 400 })
  expect(sales()).toEqual([])
  expect((await buy(1)).orders).toHaveLength(2)
  expect(sales()).toHaveLength(1)
  expect(sales()[0]!.content).toContain('Forma de pago: Pago con Fuegos\nCompra: ')

  const bs = 12.5 * 245.1
  await orderOnline(
    { bs_transfer: bs, bs, meta: { transfer_reference: '5521' } },
    { store_id: garageStoreId(PEOPLE.valeria.id), items: [line('garaje-lampara')] },
  )
  expect(sales()[0]!.content).toMatch(
    /Forma de pago: Pago móvil .*\nRevisa el pago de Bs 3\.063,75, ref\. 5521\n/,
  )
})

test('a buyer hears that a store accepted or cancelled, and what becomes of the money', async () => {
  const { order } = await orderOnline(
    { fires: 100, bs_transfer: 2696.1, bs: 2696.1 },
    {
      items: [line('espiga-panjamon')],
      scheduled_order: { enabled: true, scheduled_for: '2099-01-05T10:00' },
    },
  )
  for (const status of ['confirmed', 'confirmed', 'preparing', 'cancelled']) {
    await moveTo(order, status)
  }
  const [last, first, ...others] = world.inboxMessages.filter(
    ({ message_type }) => message_type === 'pedido',
  )
  expect(first).toMatchObject({
    title: `${espiga.name} aceptó tu pedido`,
    content: expect.stringContaining('Para el 05/01/2099, 10:00'),
    user_id: PEOPLE.maria.id,
  })
  expect(last!.title).toBe(`${espiga.name} canceló tu pedido`)
  expect(last!.content).toMatch(/Te devolvimos 100,00 🔥.*pídele Bs 2\.696,10 a la tienda/s)
  expect(others).toEqual([])
})

test('who buys from their own store has no unread message of the steps that they take themselves', async () => {
  const { order } = await orderOnline({ cash_usdt: 20 }, {}, 'luis')
  const unread = () =>
    world.inboxMessages.flatMap(({ user_id, is_read, title }) =>
      user_id === PEOPLE.luis.id && !is_read && /tu pedido/i.test(title) ? title : [],
    )
  await moveTo(order, 'confirmed')
  await moveTo(order, 'ready')
  expect(unread()).toEqual([])
  await moveTo(order, 'cancelled', 'sofia')
  expect(unread()).toEqual([`${espiga.name} canceló tu pedido`])
})

test('a buyer whose order was moved to the ready ones by mistake has one unread message: how it stands', async () => {
  const order = await orderLoafForTwenty()
  const told: string[][] = []
  for (const status of ['ready', 'preparing', 'ready']) {
    await moveTo(order, status)
    const unread = world.inboxMessages.filter(
      ({ user_id, is_read, metadata }) =>
        user_id === PEOPLE.maria.id &&
        !is_read &&
        metadata?.invoice_number === order.invoice_number,
    )
    told.push(unread.map(({ title }) => title.replace(`Tu pedido de ${espiga.name} `, '')))
  }
  expect(told).toEqual([['está listo'], ['aún no está listo'], ['está listo']])
})

test('a buyer whose correction is voided reads that the first order stands', async () => {
  const { order: first } = await sellLoaf({ cash_usdt: '20' })
  const meta = { corrects: first.invoice_number }
  const { order: mistaken } = await sellLoaf({ cash_usdt: '20', meta })
  await moveTo(mistaken, 'ready')
  const isReady = world.inboxMessages.find(({ title }) => title.endsWith('está listo'))!
  const toldOnVoid = async ({ id }: { id: string }) => {
    await undo({ id })
    return world.inboxMessages.find(({ user_id }) => user_id === PEOPLE.maria.id)
  }
  expect(await toldOnVoid(mistaken)).toMatchObject({
    title: `${espiga.name} corrigió tu pedido`,
    content: expect.stringContaining(`Ahora es el #${formatInvoiceNumber(first.invoice_number)}`),
    // A press leads to what comes, and no page says that it was cancelled.
    metadata: { invoice_number: first.invoice_number },
  })
  expect(isReady).toMatchObject({
    is_read: true,
    metadata: { invoice_number: mistaken.invoice_number },
  })
  expect(await toldOnVoid(first)).toMatchObject({ title: `${espiga.name} canceló tu pedido` })
})

test("change in Fires leaves the store's wallet; without them there is no sale, nor an acceptance", async () => {
  const [before, marias] = [wallet().balance, firesOf('maria')]
  await sellLoaf({ cash_usdt: '20' }, IN_FIRES)
  expect([wallet().balance, firesOf('maria')]).toEqual([before - 1920, marias + 1920])
  expect(wallet().transactions[0]).toMatchObject({ type: 'pos_change_to_fires' })

  wallet().balance = 100
  const [count, loaves] = [world.orders.length, stockOf('espiga-canilla')]
  expect(await sellLoaf({ cash_usdt: '20' }, IN_FIRES)).toMatchObject({ refused: 409 })
  expect([world.orders.length, stockOf('espiga-canilla')]).toEqual([count, loaves])

  const order = await orderLoafForTwenty()
  expect(await moveTo(order, 'confirmed')).toMatchObject({ refused: 409 })
  expect(world.orders.at(-1)!.status).toBe('pending')
  wallet().balance = 2000
  // Whoever takes the note must not give change in cash as well.
  expect(paymentsDue((await moveTo(order, 'confirmed')).order).map(({ text }) => text)).toEqual([
    'Cobra $20,00 al entregar',
    'No des cambio: recibe 1.920,00 🔥',
  ])
  expect(wallet().balance).toBe(2000)
  await moveTo(order, 'completed')
  expect([wallet().balance, firesOf('maria')]).toEqual([80, marias + 2 * 1920])
})

test('who brings less than announced gets change only for what the staff enters', async () => {
  const [before, marias] = [wallet().balance, firesOf('maria')]
  const { id, customer_id } = await orderLoafForTwenty()
  const payment_method = { source: 'storefront', cash_usdt: 1 }
  await call('luis', `PATCH ${ORDER}/${id}/invoice`, { customer_id, payment_method })
  expect(world.orders.at(-1)).toMatchObject({ payment_status: 'paid', change_fires: 20 })
  expect([wallet().balance, firesOf('maria')]).toEqual([before - 20, marias + 20])
  expect(world.inboxMessages.map(({ title }) => title)).toContain('Recibiste 20,00 🔥')
})

test.each([
  ['$2.09 for $2.10', { cash_usdt: 2.09 }],
  ['Bs 512 for Bs 514.71', { bs_cash: 512, bs: 512 }],
])('an order that was accepted with %s is paid once it is handed over', async (_, payment) => {
  world.stores[0]!.products.find(({ id }) => id === 'espiga-canilla')!.price_usdt = 2.1
  const { order } = await orderOnline(payment)
  await moveTo(order, 'completed')
  expect(world.orders.at(-1)).toMatchObject({ id: order.id, payment_status: 'paid' })
})

test.each([
  ['dollars', { cash_usdt: '20' }, {}, { cash_usdt: 0.8 }],
  ['bolívares', { bs_cash: '1000' }, {}, { bs_cash: 196.08 }],
  ['both', { cash_usdt: '0.5', bs_cash: '1000' }, {}, { bs_cash: 196.08 }],
  ['Fires', { cash_usdt: '20' }, IN_FIRES, { cash_usdt: 20, fires: -1920 }],
])('change in %s comes off what was collected', async (_, payment, fields, collected) => {
  await sellLoaf(payment, fields)
  expect(breakdownOf([world.orders.at(-1)!])).toEqual(collected)
})

test.each([
  ['cash', 'transfers', { bs_cash: 196.08, bs: 196.08 }, { bs_cash: 0 }, { bs_transfer: 196.08 }],
  [
    'bolívares',
    'brings dollars',
    { bs_cash: 196.08, bs: 196.08 },
    { bs_cash: 0, cash_usdt: 0.8 },
    { cash_usdt: 0.8 },
  ],
  [
    'dollars',
    'transfers',
    { cash_usdt: 0.8 },
    { cash_usdt: 0, bs: 196.08 },
    { bs_transfer: 196.08 },
  ],
])('who announced %s and %s is in the drawer with that', async (_, __, announced, typed, came) => {
  const { order } = await orderOnline(announced)
  const payment_method = { ...announced, ...typed }
  await call('luis', `PATCH ${ORDER}/${order.id}/invoice`, { payment_method })
  expect(world.orders.at(-1)).toMatchObject({ id: order.id, payment_status: 'paid' })
  expect(breakdownOf([world.orders.at(-1)!])).toEqual(came)
})

test('each commission is that of the day of the sale, and due once that is paid', async () => {
  const store = world.stores.find(({ id }) => id === espiga.id)!
  const owed = () => wallet().owedToSellers[PEOPLE.luis.id] ?? 0
  const kpis = async () => (await call('luis', `GET /store/${espiga.id}/economy/summary`)).kpis
  const reported = async () => (await kpis()).seller_commission_usdt
  const { seller_commission_usdt: before, commission_usdt } = await kpis()
  // The platform's share, too, stays what it was.
  store.commission_percentage = 50
  expect((await kpis()).commission_usdt).toBe(commission_usdt)
  const { order } = await call('luis', `POST /store/${espiga.id}/seller/orders`, {
    offline_client_id: 'shop-1',
    items: [{ product_id: 'espiga-panjamon', quantity: 10 }],
    type: 'pickup',
  })
  store.settings!.seller_commissions = { default: 50 }
  expect([owed(), await reported()]).toEqual([0, before])
  const payment_method = { source: 'seller', cash_usdt: 120 }
  await call('luis', `PATCH ${ORDER}/${order.id}/invoice`, { payment_method })
  expect([owed(), await reported()]).toEqual([600, before + 6])
  await undo(order)
  expect([owed(), await reported()]).toEqual([0, before])
})

test('the wallet owes the commission that the reports take off, however a sale is paid', async () => {
  const seen = async () => [
    wallet().owedToPlatform,
    (await call('luis', `GET /store/${espiga.id}/economy/summary`)).kpis.commission_usdt,
  ]
  const [owed, reported] = await seen()
  world.stores.find(({ id }) => id === espiga.id)!.commission_percentage = 5
  const { order } = await sellLoaf({ bs_pos: '196.08' })
  const unpaid = await orderLoafForTwenty()
  expect(await seen()).toEqual([expect.closeTo(owed + 4), expect.closeTo(reported + 0.04)])
  for (const one of [order, unpaid]) await undo(one)
  expect(await seen()).toEqual([expect.closeTo(owed), expect.closeTo(reported)])
})

test("a customer's discount is on the invoice, in the drawer and in every report", async () => {
  const client = world.storeCustomers.find(({ user_id }) => user_id === PEOPLE.maria.id)!
  const report = async (path: string) => call('luis', `GET /store/${espiga.id}/${path}`)
  const sold = async () => {
    const { products } = await report('reports/sales/by-product')
    const { totals } = await report('reports/kpi')
    const gross = products.reduce(
      (sum: number, one: { gross_usdt: number }) => sum + one.gross_usdt,
      0,
    )
    return [gross, totals.total_sales_usdt]
  }
  const [byProduct, total] = await sold()
  client.discount_override_percentage = 12.5
  const items = [line('espiga-canilla', 3), line('espiga-cachito')]
  const { order } = await sellLoaf({ cash_usdt: '20' }, { items })
  // 3,90 less 0,49.
  expect(order.total_usdt).toBe(3.41)
  expect(world.orders.at(-1)!.invoice).toMatchObject({ subtotal_usdt: 3.9, discount_usdt: 0.49 })
  expect(breakdownOf([world.orders.at(-1)!])).toEqual({ cash_usdt: 3.41 })
  expect(await sold()).toEqual([expect.closeTo(byProduct! + 3.41), expect.closeTo(total + 3.41)])
})

test('shop, market and offers ask a customer what the store charges them, with their discount', async () => {
  world.customerTiers[espiga.id]![0]!.discount_percentage = 15
  const offer = { title: 'Pan', product_id: 'espiga-canilla', quantity: 1 }
  const { id } = await call('luis', `POST /gran-tarvo-offers/store/${espiga.id}`, {
    ...offer,
    price_override_usdt: 0.7,
  })
  const pricesFor = async (who: PersonName) => {
    const { products } = await call(who, 'GET /store/by-slug/la-espiga')
    const [found] = await call(who, 'GET /store/public/search-products?q=canilla')
    const { offer: terms } = await call(who, `GET /gran-tarvo-offers/resolve?offer_id=${id}`)
    const loaf = products.find((one: { id: string }) => one.id === 'espiga-canilla')
    return [loaf.price_usdt, found.price, terms.price_override_usdt]
  }
  expect(await pricesFor('maria')).toEqual([0.68, 0.68, 0.68])
  expect(await pricesFor('rosa')).toEqual([0.8, 0.8, 0.7])
  expect((await orderLoafForTwenty()).total_usdt).toBe(0.68)
})

test('a tier stays for as long as something is shown to it alone: nobody would see that any more', async () => {
  const tier = world.customerTiers[espiga.id]!.find(({ is_internal }) => !is_internal)!
  const former = { ...tier, id: 'former' }
  world.customerTiers[espiga.id]!.push(former)
  const cake = storeIn(world, espiga.id).products[0]!
  const remove = ({ id } = tier) => call('luis', `DELETE /store/${espiga.id}/customer-tiers/${id}`)
  const before = cake.assigned_tiers
  cake.assigned_tiers = [former, tier].map(({ id }) => ({ tier_id: id, mode: 'include' }))
  expect(await remove(former)).toMatchObject({ success: true })
  expect(await remove()).toMatchObject({ refused: 409 })
  cake.assigned_tiers = before
  expect(await remove()).toMatchObject({ success: true })
})

test('a sale paid at the till is undone only by a credit note', async () => {
  const { order } = await sellLoaf({ cash_usdt: '0.8' })
  const cancel = () => moveTo(order, 'cancelled', 'sofia')
  const loaves = stockOf('espiga-canilla')
  expect((await cancel()).error).toContain('usa «Anular»')
  expect(world.orders.at(-1)).toMatchObject({ status: 'confirmed', payment_status: 'paid' })
  expect(stockOf('espiga-canilla')).toBe(loaves)
  await undo(order)
  expect(world.orders.at(-1)!.status).toBe('void')
})

test.each(['it', 'the new one'])(
  'who may void learns of an invoice that a cashier who may not has charged anew, until %s is voided',
  async (what) => {
    const { order } = await sellLoaf({ cash_usdt: '20' })
    await sellLoaf({ cash_usdt: '20', meta: { corrects: order.invoice_number } })
    const told = () =>
      world.inboxMessages.filter(({ title }) =>
        title.includes(formatInvoiceNumber(order.invoice_number)),
      )
    expect(told().map(({ user_id }) => user_id)).toContain(PEOPLE.luis.id)
    expect(told().map(({ user_id }) => user_id)).not.toContain(PEOPLE.sofia.id)
    await moveTo(order, 'completed', 'sofia')
    expect(told()).toContainEqual(expect.objectContaining({ is_read: false }))
    const voided = what === 'it' ? order : world.orders.at(-1)!
    await undo(voided)
    expect(told().every(({ is_read }) => is_read)).toBe(true)
  },
)

test('a sale that was voided is not taken for paid when its till sends it again', async () => {
  const sale = { client_request_id: 'unanswered' }
  const { order } = await sellLoaf({ cash_usdt: '0.8' }, sale)
  expect((await sellLoaf({ cash_usdt: '0.8' }, sale)).order.id).toBe(order.id)
  await undo(order)
  const count = world.orders.length
  expect(await sellLoaf({ cash_usdt: '0.8' }, sale)).toMatchObject({
    refused: 409,
    error: expect.stringContaining('fue anulada'),
  })
  expect(world.orders).toHaveLength(count)
})

test.each([
  ['preparing', 2, 'preparing'],
  ['ready', 1, 'ready'],
  ['completed', 2, 'completed'],
  ['completed', 3, 'confirmed'],
])(
  'two loaves that are %s and then corrected to %i go on as %s, so that none is made twice',
  async (status, quantity, expected) => {
    const sell = async (count: number, corrects?: number) =>
      (
        await sellLoaf(
          { cash_usdt: '20', meta: { corrects } },
          { items: [line('espiga-canilla', count)] },
        )
      ).order
    const first = await sell(2)
    await moveTo(first, status)
    const { id } = await sell(quantity, first.invoice_number)
    const now = () => world.orders.find((order) => order.id === id)!.status
    // Both may stand: they are two orders until somebody says otherwise.
    expect(now()).toBe('confirmed')
    await undo(first)
    expect(now()).toBe(expected)
  },
)

test('what to write on a cake, and its note, outlast a correction at the till, which asks for no words', async () => {
  const written = (dedicatoria: string) => ({
    ...line('espiga-canilla'),
    doc_forms: [
      { template_id: 'tarjeta-de-regalo', field_values: { dedicatoria, motivo: 'gracias' } },
    ],
  })
  const sell = async (items: object[], corrects?: number) =>
    (await sellLoaf({ cash_usdt: '40', meta: { corrects } }, { items })).order
  const first = await sell([written('Feliz 60, papi'), written('Te quiero')])
  const { payment_method } = first
  await call('luis', `PATCH ${ORDER}/${first.id}/invoice`, { notes: 'Sin nueces', payment_method })
  const second = await sell(
    [line('espiga-canilla', 2), line('espiga-panjamon')],
    first.invoice_number,
  )
  const third = await sell([line('espiga-canilla', 2)], second.invoice_number)
  for (const one of [first, second]) await undo(one)
  const active = await call('luis', `GET ${ORDER}/${espiga.id}/orders/active`)
  const { items, notes } = active.find(({ id }: { id: string }) => id === third.id)
  // A choice is read by its name.
  const expected = ['Feliz 60, papi', 'Agradecimiento', 'Te quiero', 'Agradecimiento']
  expect(items[0].answers).toEqual(expected)
  expect(notes).toBe('Sin nueces')
})

test('a correction keeps what its invoice was sold at, however often it is corrected', async () => {
  const client = world.storeCustomers.find(({ user_id }) => user_id === PEOPLE.maria.id)!
  const loaf = storeIn(world, espiga.id).products.find(({ id }) => id === 'espiga-canilla')!
  const before = [loaf.price_usdt, world.fiat.bcvRate, client.discount_override_percentage]
  const setTerms = ([price, rate, discount]: unknown[]) => {
    Object.assign(loaf, { price_usdt: price })
    Object.assign(world.fiat, { bcvRate: rate })
    Object.assign(client, { discount_override_percentage: discount })
  }
  setTerms([0.8, { rate: 245.1 }, 10])
  const transfer = String(7.2 * 245.1)
  const left = Number(stockOf('espiga-canilla'))
  const sell = async (quantity: number, corrects?: number, fields = {}) => {
    const items = [line('espiga-canilla', quantity)]
    const payment = { bs: transfer, meta: { corrects } }
    const { order } = await sellLoaf(payment, { items, ...fields })
    return world.orders.find(({ id }) => id === order.id)!
  }

  const first = await sell(10)
  expect(first).toMatchObject({ total_usdt: 7.2 })
  setTerms([1, { rate: 251.8 }, 0])
  // One less, for what it was paid; both rest on the old rate, in the drawer too.
  const second = await sell(9, first.invoice_number)
  expect(second).toMatchObject({ total_usdt: 6.48, total_bsv: 1588.25, items: [{ quantity: 9 }] })
  expect(breakdownOf([second])).toEqual({ bs_transfer: 1764.72, bs_cash: -176.47 })
  await undo(first)
  expect(stockOf('espiga-canilla')).toBe(left - 9)

  // Two more at today's price, by the discount of the day on which the rest was bought.
  const third = await sell(11, second.invoice_number)
  expect(third.items.map((item) => [item.quantity, item.price_usdt])).toEqual([
    [9, 0.8],
    [2, 1],
  ])
  expect(third).toMatchObject({ total_usdt: 8.28, total_bsv: 2029.43 })
  // Somebody else has no part in it, and what costs the same as today is one line.
  const other = await sell(12, third.invoice_number, { customer_id: null })
  expect(other.items.map((item) => [item.quantity, item.price_usdt])).toEqual([
    [9, 0.8],
    [3, 1],
  ])
  expect(other.total_usdt).toBe(10.2)
  for (const order of [second, third, other]) await undo(order)
  expect(stockOf('espiga-canilla')).toBe(left)
  setTerms(before)
})

test.each([
  ['Altamira, casa azul', 0],
  ['Altamira, casa roja', 4],
])(
  'part of a purchase that was brought for nothing goes back; to %s it costs %i now',
  async (address, fee) => {
    const pricing = deliveryPricingOf(world, espiga.id)
    const terms = {
      ...pricing,
      mode: 'flat' as const,
      flat_fee_usdt: 4,
      free_delivery_from_usdt: 20,
    }
    world.deliveryPricing[espiga.id] = terms
    const sell = async (quantity: number, place: string, corrects?: number) => {
      const items = [line('espiga-panjamon', quantity)]
      const fields = { items, type: 'delivery', delivery_info: { address: place } }
      return (await sellLoaf({ cash_usdt: '24', meta: { corrects } }, fields)).order
    }
    const { invoice_number, total_usdt } = await sell(2, 'Altamira, casa azul')
    expect(total_usdt).toBe(24)
    expect((await sell(1, address, invoice_number)).total_usdt).toBe(12 + fee)
  },
)

test('money that goes back leaves the shift that gives it, and no closing that was printed', async () => {
  const sell = async (cash_usdt: string) => (await sellLoaf({ cash_usdt })).order
  const box = async (step: 'open' | 'close') => {
    // Two shifts never share a moment.
    await new Promise((go) => setTimeout(go, 2))
    return (await call('luis', `POST /store/${espiga.id}/cash/${step}`, {})).session
  }
  await box('close')
  await box('open')
  const yesterdays = await sell('20')
  await undo(await sell('0.8'))
  const printed = await box('close')
  expect(printed).toMatchObject({
    closing_totals: { usdt: 0.8 },
    payment_breakdown: { cash_usdt: 0.8 },
  })
  await box('open')
  await undo(yesterdays)
  expect(await box('close')).toMatchObject({
    closing_totals: { usdt: -0.8 },
    payment_breakdown: { cash_usdt: -0.8 },
  })
  const { session, orders } = await call(
    'luis',
    `GET /store/${espiga.id}/cash/sessions/${printed.id}`,
  )
  expect(session).toEqual(printed)
  expect(orders.filter(isSale)).toHaveLength(1)
})

test.each(['#302', '0000302', '14220118', 'jose luna'])('the history finds %s', async (q) => {
  const { rows } = await call(
    'luis',
    `GET ${ORDER}/${espiga.id}/orders/history?q=${encodeURIComponent(q)}`,
  )
  expect(rows.length).toBeGreaterThan(0)
})

test('one transfer pays one order: its staff reads where else the reference stands', async () => {
  const orderWith = async (
    transfer_reference: string,
    { store = espiga, product = 'espiga-canilla', bs = 196.08 } = {},
  ) => {
    const { order } = await orderOnline(
      { bs_transfer: bs, bs, meta: { transfer_reference } },
      { store_id: store.id, items: [line(product)] },
    )
    return order
  }
  const invoiceOf = async (who: PersonName, { invoice_number }: { invoice_number: number }) =>
    (await call(who, `GET ${ORDER}/${espiga.id}/invoice/${invoice_number}`)).order
  const first = await orderWith('0099887766')
  // Nobody is asked about four digits, which many have.
  await orderWith('7766')
  expect(await invoiceOf('luis', first)).not.toHaveProperty('same_reference')
  const second = await orderWith('887766')

  const { rows } = await call('luis', `GET ${ORDER}/${espiga.id}/orders/history?q=99887766`)
  expect(rows).toMatchObject([
    { invoice_number: first.invoice_number, same_reference: [second.invoice_number] },
  ])
  expect(await invoiceOf('luis', second)).toMatchObject({
    same_reference: [first.invoice_number],
    payment_method: { meta: { transfer_reference: '887766' } },
  })
  expect(JSON.stringify(await invoiceOf('maria', second))).not.toMatch(/same_reference|887766/)
  await moveTo(first, 'cancelled')
  const elsewhere = await orderWith('887766', {
    store: brisa,
    product: 'brisa-crema',
    bs: 1838.25,
  })
  expect(await invoiceOf('luis', second)).not.toHaveProperty('same_reference')
  // Both stores may have one account at the bank.
  world.staff.find(({ id }) => id === 'daniela')!.user_id = PEOPLE.luis.id
  expect(await invoiceOf('luis', second)).toMatchObject({
    same_reference: [`${elsewhere.invoice_number} de ${brisa.name}`],
  })
})

test.each([
  ['Fires come with the order', { fires: 80 }, 'pending'],
  ['a transfer is looked up first', { bs_transfer: 196.08, bs: 196.08 }, 'confirmed'],
  [
    'cash changes hands with the goods',
    { cash_usdt: 0.4, bs_transfer: 98.04, bs: 98.04 },
    'completed',
  ],
])('an order is paid when the store has the money: %s', async (_, paid, paidAt) => {
  const doc_forms = [
    { template_name: 'Texto', field_values: { texto: 'Feliz 60', nota: '', foto: PHOTO } },
  ]
  const { order } = await orderOnline(paid, { items: [{ ...line('espiga-canilla'), doc_forms }] })
  const stored = world.orders.find(({ id }) => id === order.id)!
  const active = await call('luis', `GET ${ORDER}/${espiga.id}/orders/active`)
  const { items } = active.find(({ id }: { id: string }) => id === order.id)
  expect(items[0], 'who bakes a cake has its text and photo before it is paid').toMatchObject({
    answers: ['Feliz 60'],
    photos: [expect.stringMatching(/^\/uploads\/pictures\/.+\.png$/)],
  })
  const seen: string[] = []
  for (const status of ['pending', 'confirmed', 'preparing', 'ready', 'completed']) {
    if (status !== 'pending') await moveTo(order, status)
    const { documents } = await call('maria', `GET /documents/order/${order.id}`)
    expect(documents[0].status).toBe(stored.payment_status === 'paid' ? 'completed' : 'pending')
    if (stored.payment_status === 'paid') seen.push(status)
    // Correcting a note is no payment.
    const { payment_method } = stored
    await call('luis', `PATCH ${ORDER}/${order.id}/invoice`, { notes: 'Sin sal', payment_method })
  }
  expect(seen[0]).toBe(paidAt)
})

test('offers sell together, each to its claimer, for its units, and until the store ends it', async () => {
  world.offers[1]!.store_id = espiga.id
  Object.assign(world.offerTerms[1]!, {
    product_id: 'espiga-canilla',
    quantity: 1,
    price_override_usdt: 0.5,
  })
  const [cachitos, canilla] = await Promise.all(
    world.offerTerms.map(({ id }) => call('maria', `POST /gran-tarvo-offers/${id}/claim`)),
  )
  const offered = ({ claim_id }: { claim_id: string }, id: string, quantity: number) => ({
    ...line(id, quantity),
    ogt_claim_id: claim_id,
  })
  const buy = (who: PersonName, ...items: object[]) =>
    orderOnline({ cash_usdt: 500 }, { items }, who)
  const two = offered(cachitos, 'espiga-cachito', 2)
  expect((await buy('rosa', two)).error).toContain('terminó')
  expect((await buy('maria', two, two)).error).toContain('es para 2 unidades')
  const { order } = await buy('maria', two, offered(canilla, 'espiga-canilla', 1))
  expect(order.total_usdt).toBe(1.5 + 0.5)
  expect((await buy('maria', two)).error).toContain('es para 2 unidades')
  await moveTo(order, 'cancelled')
  const inLobby = async () =>
    (await call('maria', 'GET /gran-tarvo-offers/lobby')).offers.map(({ id }: { id: string }) => id)
  expect(await inLobby()).toContain('offer-cachitos')
  // It goes with its product, too.
  const cachito = storeIn(world, espiga.id).products.find(({ id }) => id === 'espiga-cachito')!
  cachito.is_menu_item = false
  expect(await inLobby()).not.toContain('offer-cachitos')
  expect((await buy('maria', two)).error).toContain('terminó')
  cachito.is_menu_item = true
  world.offerTerms[0]!.is_active = false
  expect((await buy('maria', two)).error).toContain('terminó')
})

test('a till takes no more Fires than the goods sold for them cost', async () => {
  // The malt drink is sold for money only.
  const items = [line('espiga-canilla'), line('espiga-malta')]
  const pay = (fires: string) => sellLoaf({ fires, cash_usdt: '1.1' }, { items })
  expect(await pay('500')).toMatchObject({
    refused: 400,
    error: 'Esta compra acepta hasta 80,00 🔥',
  })
  expect(firesOf('maria')).toBe(500)
  await pay('80')
  expect(firesOf('maria')).toBe(420)
})

test('only a sale by QR is paid by QR', async () => {
  const start = (order_id: string) =>
    call('luis', `POST ${ORDER}/qr/start`, { order_id, total_fires: 80 })
  expect(await start((await orderLoafForTwenty()).id)).toMatchObject({ refused: 409 })
  expect(await start('espiga-order-qr')).toMatchObject({ total_fires: 80 })
})

test('an order keeps its hour, its travellers and its place, and tells no visitor their documents', async () => {
  const scheduled_order = { enabled: true, scheduled_for: '2099-01-05T10:00' }
  const passengers = [{ full_name: 'Ana Rivas', document_id: 'V-14.220.118' }]
  const travel_booking = { seats: 1, passengers, metadata: {} }
  const { order } = await orderOnline(
    { cash_usdt: 180 },
    {
      store_id: brisa.id,
      items: [{ ...line('brisa-losroques'), travel_booking }],
      delivery_info: { guest: { name: 'Ana Rivas', phone: '+584165550142' } },
      scheduled_order,
    },
    null,
  )
  const seenBy = async (who: PersonName | null) =>
    (await call(who, `GET ${ORDER}/${brisa.id}/invoice/${order.invoice_number}`)).order
  expect(await seenBy('admin')).toMatchObject({ scheduled_order, items: [{ travel_booking }] })
  expect((await seenBy(null)).items[0].travel_booking.passengers).toEqual([])

  const delivery_info = {
    customer: { name: 'Hermana de María', phone: '+584165550199' },
    address: 'Altamira, casa azul',
    link: 'https://maps.test/?q=10.49,-66.85',
  }
  await sellLoaf({ cash_usdt: '20' }, { type: 'delivery', delivery_info })
  const { customer, ...place } = delivery_info
  expect(world.orders.at(-1)!.invoice).toMatchObject({ customer, delivery_info: place })
})

test.each(['delivery', 'pickup'])(
  'who pays in parts, at the rates of their days, has paid with the goods: %s',
  async (type) => {
    const { order } = await orderOnline(
      { cash_usdt: 100, bs_transfer: 9804, bs: 9804 },
      {
        items: [line('espiga-panjamon', 10)],
        type,
        delivery_info: type === 'delivery' ? { address: 'Altamira, casa azul' } : undefined,
      },
    )
    const stored = world.orders.at(-1)!
    await moveTo(order, 'confirmed')
    const last = cents(stored.total_usdt - 80)
    const payment_method = { ...stored.payment_method, cash_usdt: last, bs: 9804 + 12_000 }
    const { bcvRate } = world.fiat
    world.fiat.bcvRate = { rate: 300 }
    await call('luis', `PATCH ${ORDER}/${order.id}/invoice`, { payment_method })
    world.fiat.bcvRate = bcvRate
    expect(paymentsDue(stored).map(({ text }) => text)).toEqual([
      `Cobra ${formatUsd(last)} al entregar`,
    ])
    await moveTo(order, 'completed')
    expect(stored.payment_status).toBe('paid')
    expect(breakdownOf([stored])).toEqual({ cash_usdt: last, bs_transfer: 21_804 })
  },
)

test.each<[string, object, [number, object, string][], object]>([
  [
    'dollars and transfers',
    { cash_usdt: 120 },
    [
      [250, { bs: 12_500 }, 'Cobra $70,00 al entregar'],
      [300, { bs: 27_500 }, 'Cobra $20,00 al entregar'],
      [200, { bs: 29_500 }, 'Cobra $10,00 al entregar'],
    ],
    { cash_usdt: 10, bs_transfer: 29_500 },
  ],
  [
    'bolívares and brings dollars',
    { bs_cash: 30_000, bs: 30_000 },
    [
      [300, { cash_usdt: 50 }, 'Cobra $70,00 al entregar'],
      [300, { bs: 15_000 }, 'Cobra $20,00 al entregar'],
    ],
    { cash_usdt: 70, bs_transfer: 15_000 },
  ],
  [
    'a part with one zero too many, which is taken out weeks later',
    { cash_usdt: 120 },
    [
      [250, { bs: 12_500 }, 'Cobra $70,00 al entregar'],
      [300, { bs: 102_500 }, 'Devuelve Bs 69.000,00: pagó de más'],
      [350, { bs: 21_500 }, 'Cobra $40,00 al entregar'],
    ],
    { cash_usdt: 40, bs_transfer: 21_500 },
  ],
  [
    'a transfer and bolívares, and brings a note of dollars first',
    { bs_transfer: 12_500, bs_cash: 17_500, bs: 30_000 },
    [[250, { cash_usdt: 30 }, 'Cobra $40,00 al entregar']],
    { cash_usdt: 70, bs_transfer: 12_500 },
  ],
  [
    'a transfer, and then bolívares over the counter',
    { cash_usdt: 120 },
    [
      [250, { bs: 12_500 }, 'Cobra $70,00 al entregar'],
      [250, { bs_cash: 5000 }, 'Cobra $50,00 al entregar'],
    ],
    { cash_usdt: 50, bs_cash: 5000, bs_transfer: 12_500 },
  ],
])('what is left of an order is asked for and counted: %s', async (_, said, parts, came) => {
  const { bcvRate } = world.fiat
  world.fiat.bcvRate = { rate: 250 }
  await orderOnline(said, { items: [line('espiga-panjamon', 10)] })
  const order = world.orders.at(-1)!
  for (const [rate, typed, rest] of parts) {
    world.fiat.bcvRate = { rate }
    await enter(order, typed)
    expect(paymentsDue(order).map(({ text }) => text)).toEqual([rest])
  }
  world.fiat.bcvRate = bcvRate
  await moveTo(order, 'completed')
  expect(order.payment_status).toBe('paid')
  expect(breakdownOf([order])).toEqual(came)
})

test('a transfer stays as it came, whatever note pays the rest', async () => {
  await orderOnline({ cash_usdt: 120 }, { items: [line('espiga-panjamon', 10)] })
  const order = world.orders.at(-1)!
  for (const typed of [{ bs: 12_255 }, { cash_usdt: 100 }]) {
    await enter(order, typed)
  }
  expect(order.payment_status).toBe('paid')
  expect(breakdownOf([order])).toEqual({ cash_usdt: 70, bs_transfer: 12_255 })
})

test.each([
  ['when it came', { bs_cash: 29_990, bs: 29_990 }, ['Cobra $0,04 al entregar']],
  ['of the transfer that came in its place', { bs: 36_000 }, []],
])(
  'cash that was in bolívares after all counts at the rate of the day %s',
  async (_, came, due) => {
    const { bcvRate } = world.fiat
    world.fiat.bcvRate = { rate: 250 }
    await orderOnline({ cash_usdt: 150 }, { items: [line('espiga-panjamon', 10)] })
    const order = world.orders.at(-1)!
    for (const [rate, typed] of [
      [250, { cash_usdt: 120 }],
      [300, { cash_usdt: 0, ...came }],
    ] as const) {
      world.fiat.bcvRate = { rate }
      await enter(order, typed)
    }
    world.fiat.bcvRate = bcvRate
    expect(paymentsDue(order).map(({ text }) => text)).toEqual(due)
  },
)

test("a field seller's client who has paid a part still owes the rest with the goods", async () => {
  const { order } = await call('luis', `POST /store/${espiga.id}/seller/orders`, {
    offline_client_id: 'shop-1',
    items: [{ product_id: 'espiga-panjamon', quantity: 10 }],
    type: 'pickup',
  })
  const payment_method = { source: 'seller', cash_usdt: 50 }
  await call('luis', `PATCH ${ORDER}/${order.id}/invoice`, { payment_method })
  await moveTo(order, 'completed')
  expect(world.orders.at(-1)).toMatchObject({ payment_status: 'unpaid', payment_method })
  // One zero too many, long after the goods were theirs.
  for (const [bs, due] of [
    [122_550, []],
    [12_255, ['Debe $20,00']],
  ] as const) {
    await enter(order, { bs })
    expect(paymentsDue(world.orders.at(-1)!).map(({ text }) => text)).toEqual(due)
  }
})

test('who still owes a part, and gives something back at the till, owes that much less and pays nothing twice', async () => {
  const { bcvRate } = world.fiat
  const inDrawer = async () =>
    (await call('luis', `GET /store/${espiga.id}/cash/sessions`)).sessions[0].payment_breakdown
  const loaves = (quantity: number) => [line('espiga-panjamon', quantity)]
  const { order } = await call('luis', `POST /store/${espiga.id}/seller/orders`, {
    offline_client_id: 'shop-1',
    items: loaves(10),
    type: 'pickup',
  })
  const drawer = await inDrawer()
  world.fiat.bcvRate = { rate: 245.1 }
  await enter(order, { bs: 12_255, reference: '004512' })
  await moveTo(order, 'completed')

  world.fiat.bcvRate = { rate: 300 }
  const correct = (quantity: number) =>
    sellLoaf(
      { meta: { corrects: order.invoice_number } },
      { items: loaves(quantity), customer_id: null },
    )
  expect(await correct(11), 'the till gives no credit').toMatchObject({ refused: 409 })
  const next = (await correct(9)).order
  await undo(order)
  const old = world.orders.find(({ id }) => id === order.id)!
  const stored = world.orders.at(-1)!
  expect(refundDue(toListed(world, old), 'la bodega'), 'it pays the new one').toBe('')
  expect(stored).toMatchObject({
    status: 'completed',
    payment_status: 'unpaid',
    payment_method: { source: 'seller', bs_transfer: 12_255, reference: '004512' },
  })
  expect(paymentsDue(stored).map(({ text }) => text)).toEqual(['Debe $58,00'])
  expect(await inDrawer()).toEqual({
    ...drawer,
    bs_transfer: cents((drawer.bs_transfer ?? 0) + 12_255),
  })

  const earned = accountOf(world, espiga.id).owedToSellers[PEOPLE.luis.id] ?? 0
  await enter(next, { bs: 12_255 + 58 * 300 })
  world.fiat.bcvRate = bcvRate
  expect(stored.payment_status).toBe('paid')
  expect(breakdownOf([stored])).toEqual({ bs_transfer: 12_255 + 58 * 300 })
  expect(accountOf(world, espiga.id).owedToSellers[PEOPLE.luis.id]).toBeGreaterThan(earned)
})

test('forty shirts that are paid in halves can become 39 at the till, and the second half still comes with them', async () => {
  const { order } = await orderOnline(
    {
      cash_usdt: 100,
      bs_transfer: 60 * 245.1,
      bs: 60 * 245.1,
      meta: { transfer_reference: '998877' },
    },
    { items: [line('espiga-panjamon', 10)] },
  )
  const correct = (quantity: number) =>
    sellLoaf(
      { meta: { corrects: order.invoice_number } },
      { items: [line('espiga-panjamon', quantity)], customer_id: PEOPLE.maria.id },
    )
  expect(await correct(5), 'nobody has looked up the transfer').toMatchObject({ refused: 409 })
  await moveTo(order, 'confirmed')
  expect(await correct(11), 'the till gives no credit').toMatchObject({ refused: 409 })
  await correct(9)
  await undo(order)
  const stored = world.orders.at(-1)!
  expect(stored).toMatchObject({
    status: 'confirmed',
    payment_status: 'unpaid',
    payment_method: { bs_transfer: 60 * 245.1, meta: { transfer_reference: '998877' } },
  })
  expect(paymentsDue(stored).map(({ text }) => text)).toEqual(['Cobra $48,00 al entregar'])
  await moveTo(stored, 'completed')
  expect(breakdownOf([stored])).toEqual({ bs_transfer: 60 * 245.1, cash_usdt: 48 })
})

test('of three cakes for one family, two keep their own words and photos once the till has taken the first off, and mended a name', async () => {
  const espigas = storeIn(world, espiga.id)
  const cake = espigas.products.find(({ id }) => id === 'espiga-panjamon')!
  const { modifiers } = cake
  const flavour = (id: string) =>
    ({ id, name: id, group_name: 'Sabor', max_selection: 1 }) as NonNullable<
      typeof modifiers
    >[number]
  cake.modifiers = ['chocolate', 'vainilla', 'fresa'].map(flavour)
  const of = (id: string, dedicatoria?: string, foto?: string) => ({
    ...line('espiga-panjamon'),
    modifiers: [flavour(id)],
    doc_forms: dedicatoria
      ? [{ template_id: 'tarjeta-de-regalo', field_values: { dedicatoria, foto } }]
      : [],
  })
  const { order } = await orderOnline(
    { cash_usdt: 36 },
    { items: [of('chocolate', 'Ana'), of('vainilla', 'Lius', PHOTO), of('fresa', 'Eva')] },
  )
  await moveTo(order, 'confirmed')
  await sellLoaf(
    { meta: { corrects: order.invoice_number } },
    { items: [of('fresa'), of('vainilla', 'Luis')], customer_id: PEOPLE.maria.id },
  )
  const next = world.orders.at(-1)!
  const written = () =>
    toListed(world, next).items.map(({ answers, photos }) => [answers, photos?.length])
  const expected = [
    [['Eva'], 0],
    [['Luis'], 1],
  ]
  expect(written()).toEqual(expected)
  await undo(order)
  expect(written()).toEqual(expected)
  cake.modifiers = modifiers
})

test('a cake whose wedding moves is for the new day once the till has corrected it, and its buyer reads so', async () => {
  const dayOf = (scheduled_for: string) => ({ enabled: true, scheduled_for })
  const { order } = await orderOnline(
    { cash_usdt: 12 },
    { items: [line('espiga-panjamon')], scheduled_order: dayOf('2099-01-05T10:00') },
  )
  const meta = { corrects: order.invoice_number, scheduled_for: '2099-01-12T10:00' }
  await sellLoaf({ meta }, { items: [line('espiga-panjamon')], customer_id: PEOPLE.maria.id })
  expect(world.orders.at(-1)!.scheduled_order).toEqual(dayOf('2099-01-12T10:00'))
  await undo(order)
  const [news] = (await call('maria', 'GET /messages')).messages
  expect(news.content).toContain('Ahora es para el 12/01/2099, 10:00')
})

test('who pays by card as they fetch their order does so too once the till has corrected it', async () => {
  const { order } = await orderOnline(
    { bs_pos: 24 * 245.1, bs: 24 * 245.1 },
    { items: [line('espiga-panjamon', 2)] },
  )
  await sellLoaf(
    { meta: { corrects: order.invoice_number } },
    { items: [line('espiga-panjamon', 1)], customer_id: PEOPLE.maria.id },
  )
  // Both stand at the desk, and somebody presses the wrong one.
  await moveTo(order, 'completed')
  await undo(order)
  const stored = world.orders.at(-1)!
  expect(paymentsDue(stored).map(({ text }) => text)).toEqual([
    'Cobra Bs 2.941,20 al entregar, por punto de venta',
  ])
  await moveTo(stored, 'completed')
  expect(breakdownOf([stored])).toEqual({ bs_pos: 12 * 245.1 })
})

test.each([
  ['was a mistake', true],
  ['was corrected in turn', false],
])(
  'what came for an order counts once, where a correction that is voided %s',
  async (_what, goesBack) => {
    const { order } = await orderOnline(
      { cash_usdt: 100, bs_transfer: 14_706, bs: 14_706 },
      { items: [line('espiga-panjamon', 10)] },
    )
    await moveTo(order, 'confirmed')
    const correct = (corrects: number, quantity: number) =>
      sellLoaf(
        { meta: { corrects } },
        { items: [line('espiga-panjamon', quantity)], customer_id: PEOPLE.maria.id },
      )
    const next = await correct(order.invoice_number, 9)
    if (!goesBack) await correct(next.order.invoice_number, 8)
    await undo(next.order)
    const ended = await moveTo(order, 'cancelled')
    const due = refundDue(ended.order, 'María')
    expect(due.startsWith('Devuelve Bs 14.706,00 a María')).toBe(goesBack)
  },
)

test.each(['is paid meanwhile', 'is charged anew already', 'is voided, and its money given back'])(
  'nothing stays owed at the till for an invoice that %s',
  async (what) => {
    const loaves = [line('espiga-panjamon', 10)]
    const { order } = await call('luis', `POST /store/${espiga.id}/seller/orders`, {
      offline_client_id: 'shop-1',
      items: loaves,
      type: 'pickup',
    })
    const stored = world.orders.at(-1)!
    const correct = () =>
      sellLoaf({ meta: { corrects: order.invoice_number } }, { items: loaves, customer_id: null })
    await enter(order, { cash_usdt: 50 })
    if (what.includes('paid')) await enter(order, { cash_usdt: stored.total_usdt })
    else if (what.includes('voided')) await undo(order)
    else {
      const { order: next } = await correct()
      expect(paymentsDue(toListed(world, stored))[0]!.text).toMatch(`#${next.invoice_number}`)
      expect(await enter(order, { cash_usdt: 80 }), 'it would go with the void').toMatchObject({
        refused: 409,
      })
    }
    expect(await correct()).toMatchObject({ refused: 409 })
  },
)

test('of two people who enter a part at the same moment, the second reads of the first', async () => {
  const { order } = await call('luis', `POST /store/${espiga.id}/seller/orders`, {
    offline_client_id: 'shop-1',
    items: [{ product_id: 'espiga-panjamon', quantity: 10 }],
    type: 'pickup',
  })
  const edit = (typed: object, payment_seen: object) =>
    call('luis', `PATCH ${ORDER}/${order.id}/invoice`, {
      payment_method: { source: 'seller', ...typed },
      payment_seen,
    })
  const seen = { payment_method: { source: 'seller' }, payment_status: 'unpaid' }
  const first = await edit({ cash_usdt: 50 }, seen)
  expect(await edit({ bs_cash: 1000 }, seen)).toMatchObject({ refused: 409 })
  expect(await edit({ cash_usdt: 20 }, seen)).toMatchObject({ refused: 409 })
  expect(await edit({ cash_usdt: 50 }, seen), 'its answer was lost').not.toHaveProperty('refused')
  await edit({ cash_usdt: 120 }, first.order)
  expect(world.orders.at(-1)).toMatchObject({ payment_status: 'paid' })
  // Seen as announced, and taken meanwhile by whoever handed over the goods.
  const announced = { payment_method: { cash_usdt: 120 }, payment_status: 'unpaid' }
  expect(await edit({ cash_usdt: 20 }, announced)).toMatchObject({ refused: 409 })
})

test('cash counts in the shift that took it, whenever its order was made', async () => {
  const { id } = await orderLoafForTwenty()
  const order = world.orders.at(-1)!
  const [today, yesterday] = world.cashSessions
  order.created_at = yesterday!.closed_at!
  const takenIn = async () => {
    const { sessions } = await call('luis', `GET /store/${espiga.id}/cash/sessions`)
    return [today, yesterday].map(
      (shift) => sessions.find((one: { id: string }) => one.id === shift!.id).payment_breakdown,
    )
  }
  const [before, printed] = await takenIn()
  await call('luis', `PATCH ${ORDER}/${id}/invoice`, {
    payment_method: { source: 'storefront', cash_usdt: 0.8 },
  })
  expect(await takenIn()).toEqual([
    { ...before, cash_usdt: expect.closeTo((before.cash_usdt ?? 0) + 0.8) },
    printed,
  ])
})

test('what staff entered by mistake and took out again is asked for, and in no drawer', async () => {
  const inDrawer = async () => {
    const { sessions } = await call('luis', `GET /store/${espiga.id}/cash/sessions`)
    return sessions[0].payment_breakdown.cash_usdt ?? 0
  }
  const before = await inDrawer()
  await orderOnline({ cash_usdt: 120 }, { items: [line('espiga-panjamon', 10)] })
  const order = world.orders.at(-1)!
  // One zero too many; then it was another order's.
  for (const [cash_usdt, rest] of [
    [500, 0],
    [50, 70],
    [0, 120],
    [120, 0],
    [100, 20],
  ] as const) {
    await enter(order, { cash_usdt })
    expect(paymentsDue(order).map(({ text }) => text)).toEqual(
      rest ? [`Cobra ${formatUsd(rest)} al entregar`] : [],
    )
    expect(await inDrawer()).toBeCloseTo(before + 120 - rest)
  }
  await moveTo(order, 'completed')
  expect(order.payment_status).toBe('paid')
  expect(await inDrawer()).toBeCloseTo(before + 120)
})

test('a part counts in the shift that took it, the rest in that which hands over the goods', async () => {
  const [today, yesterday] = world.cashSessions
  const dollars = async () => {
    const { sessions } = await call('luis', `GET /store/${espiga.id}/cash/sessions`)
    return [today, yesterday].map((shift) => {
      const { payment_breakdown: sums } = sessions.find(
        (one: { id: string }) => one.id === shift!.id,
      )
      return sums.cash_usdt ?? 0
    })
  }
  const [now, then] = await dollars()
  for (const [last, rest] of [
    ['completed', 70],
    ['cancelled', -50],
  ] as const) {
    const { order } = await orderOnline(
      { cash_usdt: 120 },
      { items: [line('espiga-panjamon', 10)] },
    )
    const stored = world.orders.at(-1)!
    const [tookToday, tookThen] = await dollars()
    await enter(order, { cash_usdt: 50 })
    expect(await dollars()).toEqual([cents(tookToday! + 50), tookThen])
    stored.parts![0]!.at = yesterday!.closed_at!
    await moveTo(order, last)
    expect(await dollars()).toEqual([cents(tookToday! + rest), cents(tookThen! + 50)])
  }
  expect(await dollars()).toEqual([cents(now! + 20), cents(then! + 100)])
})

test('a transfer counts in the shift that accepted it, though the rest is paid months later', async () => {
  const [today, yesterday] = world.cashSessions
  const bolivars = async () => {
    const { sessions } = await call('luis', `GET /store/${espiga.id}/cash/sessions`)
    return [today, yesterday].map((shift) => {
      const one = sessions.find(({ id }: { id: string }) => id === shift!.id)
      return one.payment_breakdown.bs_transfer ?? 0
    })
  }
  const [now, then] = await bolivars()
  await orderOnline(
    { bs_transfer: 12_255, bs: 12_255, cash_usdt: 70 },
    { items: [line('espiga-panjamon', 10)] },
  )
  const order = world.orders.at(-1)!
  await moveTo(order, 'confirmed')
  expect(await bolivars()).toEqual([cents(now! + 12_255), then])
  order.parts![0]!.at = yesterday!.closed_at!
  await moveTo(order, 'ready')
  await moveTo(order, 'completed')
  expect(order.payment_status).toBe('paid')
  expect(await bolivars()).toEqual([now, cents(then! + 12_255)])
})

test('a piece that had run out when it was deleted is in the list again once it comes back', async () => {
  const store = storeIn(world, espiga.id)
  const piece = store.products.find(({ id }) => id === 'espiga-canilla')!
  piece.stock = 1
  const payment = { cash_usdt: '20' }
  const [bag, loaf] = [await sellLoaf(payment), await sellLoaf(payment)]
  expect(loaf).toMatchObject({ refused: 400 })
  const drinks = await sellLoaf(payment, { items: [line('espiga-malta')] })
  const product_ids = ['espiga-canilla', 'espiga-malta']
  await call('luis', `POST /store/${espiga.id}/products/bulk-delete`, { product_ids })
  const listed = () => store.products.filter(({ id }) => product_ids.includes(String(id)))

  const corrected = await sellLoaf({ ...payment, meta: { corrects: bag.order.invoice_number } })
  await undo(bag.order)
  expect(listed(), 'its correction has sold it').toEqual([])
  await undo(corrected.order)
  await undo(drinks.order)
  expect(listed(), 'there was some malt left when it was deleted').toMatchObject([
    { id: 'espiga-canilla', stock: 1 },
  ])
})

test('a table pays for what it has eaten, whatever became of store and product since', async () => {
  const store = world.stores.find(({ id }) => id === espiga.id)!
  const productOf = (id: string) => store.products.find((product) => product.id === id)!
  productOf('espiga-parchita').stock = 0
  await call('luis', `POST /store/${espiga.id}/products/bulk-delete`, {
    product_ids: ['espiga-golfeado'],
  })
  const pay = (table_version?: number) =>
    sellLoaf(
      { cash_usdt: '4.15', meta: { table_version } },
      {
        items: [line('espiga-golfeado', 2), line('espiga-parchita')],
        customer_id: null,
        table_number: 'Mesa 2',
      },
    )
  expect(await pay()).toMatchObject({ refused: 400 })
  store.subscription_status = 'inactive'
  expect(await pay()).toMatchObject({ refused: 409 })
  expect((await pay(2)).order.total_usdt).toBe(4.15)
  expect(productOf('espiga-parchita').stock).toBe(0)
  // Pressed at the same moment, before the first till has cleared the table.
  expect((await pay(2)).error).toContain('ya cobró esta mesa')

  // The other till, whose sale of the same account never arrived, sends it again.
  const label = encodeURIComponent('Mesa 2')
  const cleared = { cart_items: [], total_usdt: 0, previous_version: 2 }
  await call('luis', `PUT /store/${espiga.id}/tables/${label}`, cleared)
  expect((await pay(2)).error).toContain('ya cobró esta mesa')
})

test('whoever pays by QR for another customer reads the invoice, and of the refund', async () => {
  personIn(world, PEOPLE.rosa.id).fires_balance = 500
  const { order } = await sellLoaf({ source: 'pos_qr' })
  const asked = { order_id: order.id, total_fires: 300 }
  const { qr_session_id } = await call('sofia', `POST ${ORDER}/qr/start`, asked)
  const { invoice_number } = await call('rosa', `POST ${ORDER}/qr/${qr_session_id}/pay`)
  const read = (who: PersonName) => call(who, `GET ${ORDER}/${espiga.id}/invoice/${invoice_number}`)
  expect([(await read('rosa')).refused, (await read('valeria')).refused]).toEqual([undefined, 403])
  // Its goods have a price of their own in Fires: nothing went out of the drawer.
  expect(breakdownOf([world.orders.at(-1)!])).toEqual({ fires: 300 })

  const refunds = () =>
    world.inboxMessages.flatMap(({ user_id, content }) =>
      content.includes('Te devolvimos 300,00') ? [user_id] : [],
    )
  wallet().balance = 100
  expect([(await undo(order)).refused, refunds()]).toEqual([400, []])
  wallet().balance = 1000
  await undo(order)
  expect([refunds(), firesOf('rosa')]).toEqual([[PEOPLE.rosa.id], 500])
})

test('a sale to somebody without an account stays theirs, whose phone ever has paid it by QR', async () => {
  personIn(world, PEOPLE.rosa.id).fires_balance = 500
  const { order } = await sellLoaf({ source: 'pos_qr' }, { customer_id: 'cliente-pedro' })
  const asked = { order_id: order.id, total_fires: 80 }
  const { qr_session_id } = await call('sofia', `POST ${ORDER}/qr/start`, asked)
  const { invoice_number } = await call('rosa', `POST ${ORDER}/qr/${qr_session_id}/pay`)
  const invoice = `GET ${ORDER}/${espiga.id}/invoice/${invoice_number}`
  // By it the till finds the discount of a sale that it corrects.
  expect((await call('sofia', invoice)).order.customer_id).toBe('cliente-pedro')
  const { orders } = await call('rosa', 'GET /store/order/my')
  expect(orders).toMatchObject([{ id: order.id }])
})

test('a first purchase makes a customer of whoever has an account, and reaches the owner anywhere', async () => {
  const isListed = async () => {
    const register = await call('luis', `GET /store/${espiga.id}/customers`)
    return register.filter(({ user_id }: { user_id: string }) => user_id === PEOPLE.rosa.id).length
  }
  const buy = () =>
    call('rosa', `POST ${ORDER}/create-bulk`, {
      payment_method: { source: 'global_cart_checkout', method: 'cash_usdt' },
      orders: [{ store_id: espiga.id, total_usdt: 0.8, items: [inCart('espiga-canilla')] }],
    })
  expect(await isListed()).toBe(0)
  await buy()
  await buy()
  expect(await isListed()).toBe(1)
  const told = () =>
    world.inboxMessages.filter(({ message_type }) => message_type === 'pedido nuevo')
  expect(told().map(({ user_id }) => user_id)).toEqual([PEOPLE.luis.id, PEOPLE.luis.id])
  expect(told()[0]!.content).toContain('Cobra $0,80 al entregar')
  // What somebody has accepted waits for nobody else.
  await moveTo(world.orders.at(-1)!, 'confirmed')
  expect(told().map(({ is_read }) => is_read)).toEqual([true, false])

  // Whoever packs it may have nothing else to read.
  const breakfast = storeIn(world, espiga.id).products.find(({ id }) => id === 'espiga-desayuno')!
  const juice = breakfast.modifiers!.find(({ name }) => name === 'Jugo de parchita')!
  const red = { ...juice, id: 'red', name: 'Taza #rojo' }
  breakfast.modifiers!.push(red)
  await orderOnline(
    { cash_usdt: 10 },
    { items: [{ ...line('espiga-desayuno'), modifiers: [juice, red] }] },
    'rosa',
  )
  expect(told()[0]!.content).toContain('• 1 × Desayuno criollo (Jugo de parchita, Taza #rojo)\n')

  // What a field seller takes down waits to be accepted, too.
  const sofia = world.staff.find(({ user_id }) => user_id === PEOPLE.sofia.id)!
  sofia.permissions!.push('store.seller.orders.create')
  const shop = { phone: '+584125550102', store_name: 'Abasto Central' }
  const { client } = await call('sofia', `POST /store/${espiga.id}/seller/clients`, shop)
  await call('sofia', `POST /store/${espiga.id}/seller/orders`, {
    offline_client_id: client.id,
    items: [{ product_id: 'espiga-canilla', quantity: 1 }],
    type: 'pickup',
  })
  expect(told()).toHaveLength(4)

  // Who runs the store while its owner is away.
  sofia.permissions = ['store.dashboard.access', 'store.reports.view']
  await buy()
  expect(told().filter(({ user_id }) => user_id === PEOPLE.sofia.id)).toHaveLength(1)
})

test('an order sent again is found by whoever sent it, and by nobody else', async () => {
  const buy = async (who: PersonName) =>
    (await orderOnline({ cash_usdt: 1 }, { client_request_id: 'key' }, who)).order.id
  const marias = await buy('maria')
  expect(await buy('valeria')).not.toBe(marias)
  expect(await buy('maria')).toBe(marias)
})

test.each(['departure_at', 'booking_deadline'] as const)(
  'no trip is sold after its %s',
  async (moment) => {
    const trip = world.stores
      .flatMap(({ products }) => products)
      .find(({ id }) => id === 'brisa-losroques')!
    const book = () =>
      orderOnline({ cash_usdt: 180 }, { store_id: brisa.id, items: [line('brisa-losroques')] })
    expect((await book()).order.total_usdt).toBe(180)
    trip.travel_plan_details![moment] = new Date(Date.now() - 1000).toISOString()
    expect(await book()).toMatchObject({ refused: 400 })
  },
)

test('whom a thing belongs to as well hears once it is paid, and a till what was deleted', async () => {
  const loaf = storeIn(world, espiga.id).products.find(({ id }) => id === 'espiga-canilla')!
  loaf.conjunto_users = [{ id: PEOPLE.rosa.id }]
  const heard = () => world.inboxMessages.filter(({ title }) => title.includes('producto tuyo'))
  const { id } = await orderLoafForTwenty()
  expect(heard()).toEqual([])
  await moveTo({ id }, 'completed')
  expect(heard()).toMatchObject([
    {
      user_id: PEOPLE.rosa.id,
      content: expect.stringMatching(/^• 1 × Pan canilla · \$0,80\nFactura #\d+\nCoordina/),
    },
  ])
  await sellLoaf({ cash_usdt: '0.80' })
  expect(heard()).toHaveLength(2)

  await call('luis', `POST /store/${espiga.id}/products/bulk-delete`, { product_ids: [loaf.id] })
  expect(await sellLoaf({ cash_usdt: '0.80' })).toMatchObject({
    error: 'Ya no está disponible: Pan canilla',
  })
})

test('whom a thing belongs to hears once of each piece, whatever the till corrects', async () => {
  const { products } = storeIn(world, espiga.id)
  products.find(({ id }) => id === 'espiga-canilla')!.conjunto_users = [{ id: PEOPLE.rosa.id }]
  const heard = () =>
    world.inboxMessages
      .splice(0)
      .filter(({ title }) => title.includes('producto tuyo'))
      .map(({ title, content }) => `${title.split(' ')[3]} ${content.split('\n')[0]}`)
  const sell = async (loaves: number, corrects?: number) =>
    (
      await sellLoaf(
        { cash_usdt: '20', meta: { corrects } },
        { items: [line('espiga-canilla', loaves), line('espiga-malta')] },
      )
    ).order
  heard()

  const first = await sell(2)
  expect(heard()).toEqual(['vendió • 2 × Pan canilla · $1,60'])
  const second = await sell(3, first.invoice_number)
  expect(heard()).toEqual(['vendió • 1 × Pan canilla · $0,80'])
  await undo(first)
  expect(heard()).toEqual([])
  // One is returned.
  await sell(2, second.invoice_number)
  expect(heard()).toEqual([])
  await undo(second)
  expect(heard()).toEqual(['anuló • 1 × Pan canilla · $0,80'])
  await sell(1)
  expect(heard()).toEqual(['vendió • 1 × Pan canilla · $0,80'])
})

test('one order is handed over once, and whoever comes second reads by whom', async () => {
  const order = await orderLoafForTwenty()
  await moveTo(order, 'confirmed')
  expect(await moveTo(order, 'completed', 'sofia')).toMatchObject({
    order: { status: 'completed' },
  })
  expect(await moveTo(order, 'completed')).toMatchObject({
    refused: 409,
    error: 'sofia ya entregó este pedido',
  })
  // Her phone never heard the first answer.
  expect(await moveTo(order, 'completed', 'sofia')).toMatchObject({
    order: { status: 'completed' },
  })
})

test('an order for a later day is told to its desk again an hour before, once, unless somebody has it', async () => {
  const dueAt = '2099-01-05T10:00'
  const orderFor = async (...statuses: string[]) => {
    const { order } = await orderOnline(
      { cash_usdt: 1 },
      { scheduled_order: { enabled: true, scheduled_for: dueAt } },
    )
    for (const status of statuses) await moveTo(order, status)
    return order.invoice_number
  }
  const [waiting] = [await orderFor('confirmed'), await orderFor('confirmed', 'preparing')]
  const told = () =>
    world.inboxMessages
      .filter(
        ({ user_id, metadata }) => user_id === PEOPLE.luis.id && metadata?.type === 'order_due',
      )
      .map(({ metadata }) => metadata?.invoice_number)
  const minutesBefore = (minutes: number) => Date.parse(`${dueAt}:00-04:00`) - minutes * 60_000
  remindDesk({ world, emit: () => undefined }, minutesBefore(61))
  expect(told()).toEqual([])
  for (const minutes of [59, 58]) {
    remindDesk({ world, emit: () => undefined }, minutesBefore(minutes))
    expect(told()).toEqual([waiting])
  }

  const cakes = [await orderFor('confirmed'), await orderFor('confirmed')]
  remindDesk({ world, emit: () => undefined }, minutesBefore(57))
  expect(told()).toHaveLength(2)
  const { title, content } = world.inboxMessages[0]!
  expect(title).toBe(`2 pedidos programados de ${espiga.name}`)
  for (const number of cakes) expect(content).toContain(`#${number}, María Pérez`)
})
