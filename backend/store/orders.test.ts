/*
 * Checks the life of an order from checkout to cancellation: payment, stock, commissions,
 * discounts, offers, and the messages that buyers, owners and staff get. All tests take the world
 * and its helpers from one ownBakery() call. A test usually changes records of the world directly,
 * sends requests as a named person, and then reads the answer, the wallet, the reports or the
 * inbox. Refused requests come back as values with refused and error, so they are compared and not
 * caught. Several tests rely on new inbox messages standing at the front of the list.
 */
import { expect, test } from 'vitest'
import { garageStoreId } from '../market/garageSeed.ts'
import { breakdownOf } from '../pos/cash.ts'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'
import { storeIn } from '../server/stores.ts'
import { personIn } from '../server/users.ts'
import { line, ORDER, ownBakery } from './ownBakery.ts'
import { remindDesk } from './remindDesk.ts'
import { tellUnaccepted } from './tellUnaccepted.ts'

const { world, call, firesOf, wallet, sellLoaf, orderOnline, orderLoafForTwenty, moveTo, undo } =
  await ownBakery()
const { espiga, brisa } = STORES
/**
 * The cart checkout sends the product as a nested object, on top of the fields that line() gives.
 */
const inCart = (id: string, quantity = 1) => ({ ...line(id, quantity), product: { id } })

test('several stores are paid together or not at all, also while a game is under way', async () => {
  // The started game puts something into world.rooms that can't be cloned, which the check below
  // proves. The checkout must therefore be able to take back a half-made purchase without cloning
  // the whole world.
  const { room } = await call('valeria', 'POST /tictactoe/create', {
    mode: 'coins',
    opponent_type: 'jov_ai',
  })
  await call('valeria', `POST /tictactoe/room/${room.code}/start`)
  expect(() => structuredClone(world.rooms)).toThrow()

  // 100 Fires are worth one dollar, so 2000 cover $20. With 19 creams the purchase costs 142.50 +
  // 0.80 = $143.30 and is refused; with one it costs $8.30, which is 830 Fires.
  personIn(world, PEOPLE.maria.id).fires_balance = 2000
  // The bakery's order comes first and costs only $0.80. Maria could pay it alone, so a refusal
  // has to take back an order that would have succeeded.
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
    // The rooms would make structuredClone throw, so they are left out together with the clock and
    // chance. All other records are compared.
    const { clock: _, chance: __, rooms: ___, ...records } = world
    return structuredClone(records)
  }
  const before = copy()
  expect(await buy(19)).toMatchObject({ refused: 400 })
  // Nothing may remain of the refused purchase: no order, no message, no change of stock or
  // balance.
  expect(copy()).toEqual(before)
  expect((await buy(1)).orders).toHaveLength(2)
  expect(firesOf('maria')).toBe(2000 - 830)
})

test('a neighbour reads of a sale once, and never of one that was refused', async () => {
  // This is $200. The bicycle and 200 loaves cost 85 + 160 = $245, so the purchase fails although
  // the bicycle alone, which comes first, could be paid.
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
  // The neighbour's message must not go out before the whole purchase has succeeded, or she would
  // read of a sale that never happened.
  expect(sales()).toEqual([])
  expect((await buy(1)).orders).toHaveLength(2)
  expect(sales()).toHaveLength(1)
  expect(sales()[0]!.content).toContain('Forma de pago: Pago con Fuegos\nCompra: ')

  // This is the lamp's $12.50 at 245.1 bolivars to the dollar: 3063.75, which the message writes
  // as 3.063,75.
  const bs = 12.5 * 245.1
  await orderOnline(
    { bs_transfer: bs, bs, meta: { transfer_reference: '5521' } },
    { store_id: garageStoreId(PEOPLE.valeria.id), items: [line('garaje-lampara')] },
  )
  // Index 0 is now the lamp, as the newest message comes first. A bank transfer has to be checked
  // by the seller, so the message gives the amount and the reference.
  expect(sales()[0]!.content).toMatch(
    /Forma de pago: Pago móvil .*\nRevisa el pago de Bs 3\.063,75, ref\. 5521\n/,
  )
})

test('a buyer reads that a store has accepted or cancelled their order, and how the money comes back', async () => {
  // The two payments make $12: 100 Fires are $1, and 2696.1 bolivars at 245.1 are $11. The split
  // lets the cancellation show both ways of giving money back.
  const { order } = await orderOnline(
    { fires: 100, bs_transfer: 2696.1, bs: 2696.1 },
    {
      items: [line('espiga-panjamon')],
      scheduled_order: { enabled: true, scheduled_for: '2099-01-05T10:00' },
    },
  )
  // Confirming twice must not send a second message, and preparing sends none. Four steps
  // therefore leave exactly two messages.
  for (const status of ['confirmed', 'confirmed', 'preparing', 'cancelled']) {
    await moveTo(order, status)
  }
  // The newest message comes first, so the cancellation is read before the acceptance.
  const [last, first, ...others] = world.inboxMessages.filter(
    ({ message_type }) => message_type === 'pedido',
  )
  expect(first).toMatchObject({
    title: expect.stringContaining('aceptó tu pedido'),
    content: expect.stringContaining('Para el 05/01/2099, 10:00'),
    user_id: PEOPLE.maria.id,
  })
  expect(last!.title).toContain('canceló tu pedido')
  // Fires go back by themselves, but the buyer has to ask the store for the bolivars. The s flag
  // lets the pattern run across line breaks.
  expect(last!.content).toMatch(/Te devolvimos 100,00 🔥.*pídele Bs 2\.696,10 a la tienda/s)
  expect(others).toEqual([])
})

test('a buyer who works at the store gets no unread messages of their own steps', async () => {
  const { order } = await orderOnline({ cash_usdt: 20 }, {}, 'luis')
  // flatMap filters and maps in one pass: a message that doesn't fit gives an empty array and
  // disappears, any other gives its title.
  const unread = () =>
    world.inboxMessages.flatMap(({ user_id, is_read, title }) =>
      user_id === PEOPLE.luis.id && !is_read && /tu pedido/i.test(title) ? title : [],
    )
  await moveTo(order, 'confirmed')
  await moveTo(order, 'ready')
  expect(unread()).toEqual([])
  // A step by somebody else is news to the buyer, so this one does stay unread.
  await moveTo(order, 'cancelled', 'sofia')
  expect(unread()).toEqual([expect.stringContaining('canceló tu pedido')])
})

test('after an order was set to "ready" by mistake, its buyer has one unread message: its real state', async () => {
  const order = await orderLoafForTwenty()
  const told: string[][] = []
  for (const status of ['ready', 'preparing', 'ready']) {
    await moveTo(order, status)
    // Messages are matched by invoice number, so those about other orders don't count.
    const unread = world.inboxMessages.filter(
      ({ user_id, is_read, metadata }) =>
        user_id === PEOPLE.maria.id &&
        !is_read &&
        metadata?.invoice_number === order.invoice_number,
    )
    // Cutting the title after the store's name leaves only the state. Each step must give a list
    // of one, which shows that a newer message takes the place of the older unread one.
    told.push(unread.map(({ title }) => title.split(`${espiga.name} `)[1]!))
  }
  expect(told).toEqual([['está listo'], ['aún no está listo'], ['está listo']])
})

test('commissions use the percentages of the day of the sale, and are due once it is paid', async () => {
  const store = world.stores.find(({ id }) => id === espiga.id)!
  // A seller who is owed nothing may have no entry, which counts as 0.
  const owed = () => wallet().owedToSellers[PEOPLE.luis.id] ?? 0
  const kpis = async () => (await call('luis', `GET /store/${espiga.id}/economy/summary`)).kpis
  const reported = async () => (await kpis()).seller_commission_usdt
  const { seller_commission_usdt: before, commission_usdt } = await kpis()
  // The platform's percentage of past sales doesn't change either.
  store.commission_percentage = 50
  expect((await kpis()).commission_usdt).toBe(commission_usdt)
  const { order } = await call('luis', `POST /store/${espiga.id}/seller/orders`, {
    offline_client_id: 'shop-1',
    items: [{ product_id: 'espiga-panjamon', quantity: 10 }],
    type: 'pickup',
  })
  // The rate goes up after the sale but before the payment. The order has to keep the rate that it
  // was made with.
  store.settings!.seller_commissions = { default: 50 }
  // Nothing is due yet, as the order is unpaid.
  expect([owed(), await reported()]).toEqual([0, before])
  const payment_method = { source: 'seller', cash_usdt: 120 }
  await call('luis', `PATCH ${ORDER}/${order.id}/invoice`, { payment_method })
  // Ten pieces cost $120. The commission of $6 is the 5% of the day of the sale, where the new 50%
  // would give $60. The wallet counts in Fires, so it shows 600 for the $6 in the report.
  expect([owed(), await reported()]).toEqual([600, before + 6])
  // Taking the sale back must also take back the commission, in the wallet and in the report
  // alike.
  await undo(order)
  expect([owed(), await reported()]).toEqual([0, before])
})

test("the store's wallet owes the commissions that the reports deduct, however a sale is paid", async () => {
  // The first number is in Fires and the second in dollars, so the same commission is 100 times
  // larger in the first.
  const seen = async () => [
    wallet().owedToPlatform,
    (await call('luis', `GET /store/${espiga.id}/economy/summary`)).kpis.commission_usdt,
  ]
  const [owed, reported] = await seen()
  world.stores.find(({ id }) => id === espiga.id)!.commission_percentage = 5
  // 196.08 bolivars are the price of one loaf, 0.80 × 245.1.
  const { order } = await sellLoaf({ bs_pos: '196.08' })
  const unpaid = await orderLoafForTwenty()
  // 5% of $0.80 is $0.04, or 4 Fires. Only the paid sale counts; the unpaid order adds nothing to
  // either number. Sums of fractions are compared with closeTo because they can be off by a tiny
  // amount.
  expect(await seen()).toEqual([expect.closeTo(owed + 4), expect.closeTo(reported + 0.04)])
  for (const one of [order, unpaid]) await undo(one)
  expect(await seen()).toEqual([expect.closeTo(owed), expect.closeTo(reported)])
})

test("a customer's discount is on the invoice, in the drawer and in every report", async () => {
  const client = world.storeCustomers.find(({ user_id }) => user_id === PEOPLE.maria.id)!
  const report = async (path: string) => call('luis', `GET /store/${espiga.id}/${path}`)
  // Two reports that reach their totals in different ways are read together: one adds up products,
  // the other gives the total of all sales.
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
  // 12.5% of 3.90 is 0.4875, which is rounded to 0.49.
  client.discount_override_percentage = 12.5
  const items = [line('espiga-canilla', 3), line('espiga-cachito')]
  const { order } = await sellLoaf({ cash_usdt: '20' }, { items })
  // $3.90 less $0.49.
  expect(order.total_usdt).toBe(3.41)
  expect(world.orders.at(-1)!.invoice).toMatchObject({ subtotal_usdt: 3.9, discount_usdt: 0.49 })
  // The customer hands over $20, but the drawer keeps only the price after the discount, as the
  // change goes back.
  expect(breakdownOf([world.orders.at(-1)!])).toEqual({ cash_usdt: 3.41 })
  // The discount has to be spread over the products as well, or the report by product would rise
  // by 3.90 and no longer agree with the total.
  expect(await sold()).toEqual([expect.closeTo(byProduct! + 3.41), expect.closeTo(total + 3.41)])
})

test('shop, market and offers show customers the price that they pay, with their discount', async () => {
  // A loaf costs $0.80, so 15% off makes it $0.68. Maria has this tier and Rosa doesn't.
  world.customerTiers[espiga.id]![0]!.discount_percentage = 15
  const offer = { title: 'Pan', product_id: 'espiga-canilla', quantity: 1 }
  const { id } = await call('luis', `POST /gran-tarvo-offers/store/${espiga.id}`, {
    ...offer,
    price_override_usdt: 0.7,
  })
  // The same loaf is read in three places: the store's page, the market search and the terms of
  // the offer.
  const pricesFor = async (who: PersonName) => {
    const { products } = await call(who, 'GET /store/by-slug/la-espiga')
    const [found] = await call(who, 'GET /store/public/search-products?q=canilla')
    const { offer: terms } = await call(who, `GET /gran-tarvo-offers/resolve?offer_id=${id}`)
    const loaf = products.find((one: { id: string }) => one.id === 'espiga-canilla')
    return [loaf.price_usdt, found.price, terms.price_override_usdt]
  }
  // Maria's own price of 0.68 is below the offer's 0.70, so the offer shows the lower one. Rosa
  // sees the offer's price, as it is below her 0.80.
  expect(await pricesFor('maria')).toEqual([0.68, 0.68, 0.68])
  expect(await pricesFor('rosa')).toEqual([0.8, 0.8, 0.7])
  // What she is charged has to be the price that she was shown.
  expect((await orderLoafForTwenty()).total_usdt).toBe(0.68)
})

test("a tier can't be deleted while a product is visible to it alone", async () => {
  const tier = world.customerTiers[espiga.id]!.find(({ is_internal }) => !is_internal)!
  // A second tier is needed so that the product can first be visible to two tiers and then to one.
  const former = { ...tier, id: 'former' }
  world.customerTiers[espiga.id]!.push(former)
  const cake = storeIn(world, espiga.id).products[0]!
  const remove = ({ id } = tier) => call('luis', `DELETE /store/${espiga.id}/customer-tiers/${id}`)
  const before = cake.assigned_tiers
  cake.assigned_tiers = [former, tier].map(({ id }) => ({ tier_id: id, mode: 'include' }))
  // This deletion is allowed because the product still has the other tier. After it, that tier is
  // the only one left, and deleting it is refused.
  expect(await remove(former)).toMatchObject({ success: true })
  expect(await remove()).toMatchObject({ refused: 409 })
  // Once the product no longer depends on the tier, the same request goes through.
  cake.assigned_tiers = before
  expect(await remove()).toMatchObject({ success: true })
})

// Staff may type an invoice number with a # or with leading zeros, an identity number without its
// dots, or a name in small letters.
test.each(['#302', '0000302', '14220118', 'jose luna'])('the order history finds %s', async (q) => {
  const { rows } = await call(
    'luis',
    `GET ${ORDER}/${espiga.id}/orders/history?q=${encodeURIComponent(q)}`,
  )
  expect(rows.length).toBeGreaterThan(0)
})

test('offers are sold together, each to the person who claimed it, up to its limit and until the store ends it', async () => {
  // Both offers have to belong to one store, as they are bought in a single order below.
  world.offers[1]!.store_id = espiga.id
  Object.assign(world.offerTerms[1]!, {
    product_id: 'espiga-canilla',
    quantity: 1,
    price_override_usdt: 0.5,
  })
  // Promise.all keeps the order of offerTerms, so each claim gets the right name although they are
  // made at the same time.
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
  // Rosa sends the claim that Maria made. For her it counts as an offer that has ended.
  expect((await buy('rosa', two)).error).toContain('terminó')
  // The limit holds for the whole order: two lines of 2 make 4 units, where the claim allows 2.
  expect((await buy('maria', two, two)).error).toContain('es para 2 unidades')
  const { order } = await buy('maria', two, offered(canilla, 'espiga-canilla', 1))
  expect(order.total_usdt).toBe(1.5 + 0.5)
  // Units that were bought in an earlier order count too, so the claim is used up.
  expect((await buy('maria', two)).error).toContain('es para 2 unidades')
  // Cancelling gives the units back, so the offer is in the lobby again. The refusals that follow
  // therefore come from the offer's end and not from its limit.
  await moveTo(order, 'cancelled')
  const inLobby = async () =>
    (await call('maria', 'GET /gran-tarvo-offers/lobby')).offers.map(({ id }: { id: string }) => id)
  expect(await inLobby()).toContain('offer-cachitos')
  // An offer also ends when its product is taken off the menu.
  const cachito = storeIn(world, espiga.id).products.find(({ id }) => id === 'espiga-cachito')!
  cachito.is_menu_item = false
  expect(await inLobby()).not.toContain('offer-cachitos')
  expect((await buy('maria', two)).error).toContain('terminó')
  // The product goes back on the menu so that the last refusal can only come from is_active.
  cachito.is_menu_item = true
  world.offerTerms[0]!.is_active = false
  expect((await buy('maria', two)).error).toContain('terminó')
})

test('an order keeps its time, travellers and place, and hides their documents from visitors', async () => {
  const scheduled_order = { enabled: true, scheduled_for: '2099-01-05T10:00' }
  const passengers = [{ full_name: 'Ana Rivas', document_id: 'V-14.220.118' }]
  // The booking is sent with the item, and is compared below with what the order has kept.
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
  // Staff see the traveller with the document number. A visitor who isn't signed in gets the same
  // order with an empty passenger list.
  expect(await seenBy('admin')).toMatchObject({ scheduled_order, items: [{ travel_booking }] })
  expect((await seenBy(null)).items[0].travel_booking.passengers).toEqual([])

  const delivery_info = {
    customer: { name: 'Hermana de María', phone: '+584165550199' },
    address: 'Altamira, casa azul',
    link: 'https://maps.test/?q=10.49,-66.85',
  }
  await sellLoaf({ cash_usdt: '20' }, { type: 'delivery', delivery_info })
  // The till sends the customer inside delivery_info. The invoice keeps the customer apart, and
  // only the address and link stay in the place.
  const { customer, ...place } = delivery_info
  expect(world.orders.at(-1)!.invoice).toMatchObject({ customer, delivery_info: place })
})

test('a piece that was sold out and deleted is listed again when it comes back', async () => {
  const store = storeIn(world, espiga.id)
  const piece = store.products.find(({ id }) => id === 'espiga-canilla')!
  piece.stock = 1
  const payment = { cash_usdt: '20' }
  // The two sales run one after the other. The first takes the only piece, so the second is
  // refused.
  const [bag, loaf] = [await sellLoaf(payment), await sellLoaf(payment)]
  expect(loaf).toMatchObject({ refused: 400 })
  const drinks = await sellLoaf(payment, { items: [line('espiga-malta')] })
  const product_ids = ['espiga-canilla', 'espiga-malta']
  // The loaf is deleted at stock 0 and the malt drink while some is left. This difference decides
  // which of them comes back.
  await call('luis', `POST /store/${espiga.id}/products/bulk-delete`, { product_ids })
  const listed = () => store.products.filter(({ id }) => product_ids.includes(String(id)))

  // A correction may sell the piece again although it is sold out and deleted, because it replaces
  // the sale that took it.
  const corrected = await sellLoaf({ ...payment, meta: { corrects: bag.order.invoice_number } })
  await undo(bag.order)
  expect(listed(), 'the piece is sold again in the correction').toEqual([])
  // Only now is the piece free, as no sale holds it any more. It is listed again with a stock of
  // 1.
  await undo(corrected.order)
  await undo(drinks.order)
  expect(listed(), 'the malt drink was deleted with stock, and stays deleted').toMatchObject([
    { id: 'espiga-canilla', stock: 1 },
  ])
})

test('a table can pay for what it has eaten, even if the store has closed or the product is gone', async () => {
  const store = world.stores.find(({ id }) => id === espiga.id)!
  const productOf = (id: string) => store.products.find((product) => product.id === id)!
  // One product is sold out and the other is deleted, so neither could be sold in a new sale.
  productOf('espiga-parchita').stock = 0
  await call('luis', `POST /store/${espiga.id}/products/bulk-delete`, {
    product_ids: ['espiga-golfeado'],
  })
  // table_version says that the payment is for an account that the table already has. Without it,
  // the same items are treated as a new sale.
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
  // The version lets the payment through although the store is inactive and both products are
  // gone, at the full $4.15.
  expect((await pay(2)).order.total_usdt).toBe(4.15)
  // The juice was already at 0, and charging for it must not push the stock below that.
  expect(productOf('espiga-parchita').stock).toBe(0)
  // The second till charges before the first has cleared the table.
  expect((await pay(2)).error).toContain('ya cobró esta mesa')

  // A till whose sale of the same account never arrived sends it again.
  const label = encodeURIComponent('Mesa 2')
  // Clearing the table must not make the old version valid again, or the late payment would charge
  // the same account twice.
  const cleared = { cart_items: [], total_usdt: 0, previous_version: 2 }
  await call('luis', `PUT /store/${espiga.id}/tables/${label}`, cleared)
  expect((await pay(2)).error).toContain('ya cobró esta mesa')
})

test('an invoice names the owner of its cédula, and the person that it is for', async () => {
  const sellTo = async (name: string) => {
    // customer_id picks the registered customer, while delivery_info carries the name typed at the
    // till. The two can differ.
    const fields = { customer_id: 'cliente-pedro', delivery_info: { customer: { name } } }
    const { order } = await sellLoaf({ cash_usdt: 1 }, fields)
    const invoice = `GET ${ORDER}/${espiga.id}/invoice/${order.invoice_number}`
    return (await call('sofia', invoice)).order.customer
  }
  const both = 'Pedro Salas, a nombre de Ana'
  // The registered name and cédula stay on the invoice, and the typed name is added after them.
  expect(await sellTo('Ana')).toMatchObject({ name: both, ci: 'V-12987654' })
  // The till sends the full text again when it corrects that invoice.
  expect(await sellTo(both)).toMatchObject({ name: both })
})

test("a buyer with an account becomes the store's customer, and everybody at its desk reads of the order", async () => {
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
  // The second purchase has to find the customer that the first one added, and not add another.
  expect(await isListed()).toBe(1)
  const told = () =>
    world.inboxMessages.filter(({ message_type }) => message_type === 'pedido nuevo')
  // Two purchases give two messages, both to Luis. Sofia gets none, as she has no part in running
  // the store yet.
  expect(told().map(({ user_id }) => user_id)).toEqual([PEOPLE.luis.id, PEOPLE.luis.id])
  expect(told()[0]!.content).toContain('Cobra $0,80 al entregar')
  // An order that is accepted is no longer unread for the others.
  await moveTo(world.orders.at(-1)!, 'confirmed')
  // The newest order comes first: it is accepted and so read, while the older one still waits.
  expect(told().map(({ is_read }) => is_read)).toEqual([true, false])

  // The message names all options, as it may be all that the packer reads.
  const breakfast = storeIn(world, espiga.id).products.find(({ id }) => id === 'espiga-desayuno')!
  const juice = breakfast.modifiers!.find(({ name }) => name === 'Jugo de parchita')!
  // A copy of an existing option, with a # in its name, shows that the message carries such a name
  // unchanged.
  const red = { ...juice, id: 'red', name: 'Taza #rojo' }
  breakfast.modifiers!.push(red)
  await orderOnline(
    { cash_usdt: 10 },
    { items: [{ ...line('espiga-desayuno'), modifiers: [juice, red] }] },
    'rosa',
  )
  expect(told()[0]!.content).toContain('• 1 × Desayuno criollo (Jugo de parchita, Taza #rojo)\n')

  // Orders taken down by a field seller wait to be accepted, too.
  const sofia = world.staff.find(({ user_id }) => user_id === PEOPLE.sofia.id)!
  sofia.permissions!.push('store.seller.orders.create')
  const shop = { phone: '+584125550102', store_name: 'Abasto Central' }
  const { client } = await call('sofia', `POST /store/${espiga.id}/seller/clients`, shop)
  await call('sofia', `POST /store/${espiga.id}/seller/orders`, {
    offline_client_id: client.id,
    items: [{ product_id: 'espiga-canilla', quantity: 1 }],
    type: 'pickup',
  })
  // Two cart purchases, the breakfast and the field seller's order make four. Permission to take
  // orders alone doesn't bring Sofia any messages.
  expect(told()).toHaveLength(4)

  // Somebody who runs the store for its owner gets the message, too.
  sofia.permissions = ['store.dashboard.access', 'store.reports.view']
  await buy()
  expect(told().filter(({ user_id }) => user_id === PEOPLE.sofia.id)).toHaveLength(1)
})

test('an order that is sent again is found by its sender alone', async () => {
  const buy = async (who: PersonName) =>
    (await orderOnline({ cash_usdt: 1 }, { client_request_id: 'key' }, who)).order.id
  const marias = await buy('maria')
  // Both buyers use the same key. If it were looked up without the sender, Valeria would be given
  // Maria's order.
  expect(await buy('valeria')).not.toBe(marias)
  // For the same sender the key returns the first order, so a repeated request doesn't buy twice.
  expect(await buy('maria')).toBe(marias)
})

test.each(['departure_at', 'booking_deadline'] as const)(
  'a trip is not sold after its %s',
  async (moment) => {
    const trip = world.stores
      .flatMap(({ products }) => products)
      .find(({ id }) => id === 'brisa-losroques')!
    const book = () =>
      orderOnline({ cash_usdt: 180 }, { store_id: brisa.id, items: [line('brisa-losroques')] })
    // The trip can be booked before the change, so the later refusal can only come from the date.
    expect((await book()).order.total_usdt).toBe(180)
    // Each run moves just one of the two dates to a second ago, which shows that either is enough
    // to stop the sale.
    trip.travel_plan_details![moment] = new Date(Date.now() - 1000).toISOString()
    expect(await book()).toMatchObject({ refused: 400 })
  },
)

test('joint owners read of a sale once it is paid, and of a deleted product; the till learns of that too', async () => {
  const loaf = storeIn(world, espiga.id).products.find(({ id }) => id === 'espiga-canilla')!
  loaf.conjunto_users = [{ id: PEOPLE.rosa.id }]
  const heard = () => world.inboxMessages.filter(({ title }) => title.includes('producto tuyo'))
  const { id } = await orderLoafForTwenty()
  // An online order that isn't paid yet is no sale, so the joint owner hears nothing. Completing
  // it sends the message.
  expect(heard()).toEqual([])
  await moveTo({ id }, 'completed')
  expect(heard()).toMatchObject([
    {
      user_id: PEOPLE.rosa.id,
      content: expect.stringMatching(/^• 1 × Pan canilla · \$0,80\nFactura #\d+\nCoordina/),
    },
  ])
  // A sale at the till is paid at once, so its message needs no further step.
  await sellLoaf({ cash_usdt: '0.80' })
  expect(heard()).toHaveLength(2)
  const basket = storeIn(world, espiga.id).products.find((one) => one.id === 'espiga-desayuno')!
  const [withLoaf] = basket.modifiers!
  // The breakfast option now uses up two loaves. Rosa must hear of them although the loaf isn't a
  // line of the order, and the message names the product that it was sold with.
  Object.assign(withLoaf!, { linked_product_id: loaf.id, linked_product_qty: 2 })
  await sellLoaf(
    { cash_usdt: '20' },
    { items: [{ ...line('espiga-desayuno'), modifiers: [withLoaf] }] },
  )
  expect(heard()[0]!.content).toMatch(/^• 2 × Pan canilla, con Desayuno criollo\n/)

  await call('luis', `POST /store/${espiga.id}/products/bulk-delete`, { product_ids: [loaf.id] })
  // The error names the product, so that the person at the till knows which line to remove.
  expect(await sellLoaf({ cash_usdt: '0.80' })).toMatchObject({
    error: 'Ya no está disponible: Pan canilla',
  })
})

test.each([
  ['completed', 'entregó'],
  ['cancelled', 'canceló'],
])('an order is %s only once, and a second person reads who did it', async (status, did) => {
  const order = await orderLoafForTwenty()
  await moveTo(order, 'confirmed')
  // Sofia makes the change, so the refusal for the next person gives her name and what she did.
  expect(await moveTo(order, status, 'sofia')).toMatchObject({ order: { status } })
  expect(await moveTo(order, status)).toMatchObject({
    refused: 409,
    error: `sofia ya ${did} este pedido`,
  })
  // Sofía's phone missed the first answer, so her second press is no error.
  expect(await moveTo(order, status, 'sofia')).toMatchObject({ order: { status } })
})

test('the desk is reminded of an order an hour before it is due, once, unless somebody prepares it', async () => {
  const dueAt = '2099-01-05T10:00'
  const orderFor = async (...statuses: string[]) => {
    const { order } = await orderOnline(
      { cash_usdt: 1 },
      { scheduled_order: { enabled: true, scheduled_for: dueAt } },
    )
    for (const status of statuses) await moveTo(order, status)
    return order.invoice_number
  }
  // Only the first number is kept. The second order is already being prepared, and must not appear
  // among the reminders.
  const [waiting] = [await orderFor('confirmed'), await orderFor('confirmed', 'preparing')]
  const told = () =>
    world.inboxMessages
      .filter(
        ({ user_id, message_type }) =>
          user_id === PEOPLE.luis.id && message_type === 'pedido programado',
      )
      .map(({ metadata }) => metadata?.invoice_number)
  // The order's time has no zone and is meant as Venezuelan time, so -04:00 is added before it is
  // turned into milliseconds.
  const minutesBefore = (minutes: number) => Date.parse(`${dueAt}:00-04:00`) - minutes * 60_000
  remindDesk({ world, emit: () => undefined }, minutesBefore(61))
  expect(told()).toEqual([])
  // At 59 minutes the reminder goes out; at 58 the list must be unchanged, as each order is
  // reminded of once.
  for (const minutes of [59, 58]) {
    remindDesk({ world, emit: () => undefined }, minutesBefore(minutes))
    expect(told()).toEqual([waiting])
  }

  const cakes = [await orderFor('confirmed'), await orderFor('confirmed')]
  remindDesk({ world, emit: () => undefined }, minutesBefore(57))
  // Two orders that fall due together share one message, so the count goes from one to two and not
  // to three.
  expect(told()).toHaveLength(2)
  const { title, content } = world.inboxMessages[0]!
  expect(title).toBe(`2 pedidos programados de ${espiga.name}`)
  for (const number of cakes) expect(content).toContain(`#${number}, María Pérez`)
})

test('a buyer who ordered for a later time is told before it if nobody has accepted the order', async () => {
  const dueAt = '2099-01-06T10:00'
  const place = async (who?: PersonName) =>
    (
      await orderOnline(
        { cash_usdt: 1 },
        { scheduled_order: { enabled: true, scheduled_for: dueAt } },
        who,
      )
    ).order
  // Both orders are due at the same time and differ only in that the second gets accepted.
  const [forgotten, accepted] = [await place(), await place()]
  // Luis works at the desk himself, and needs no such message.
  await place('luis')
  await moveTo(accepted, 'confirmed')
  const unread = () =>
    world.inboxMessages
      .filter(({ title, is_read }) => title.includes('aún no ha aceptado') && !is_read)
      .map(({ metadata }) => metadata?.invoice_number)
  // At 61 minutes it is too early, at 59 the buyer is told, and at 58 the message isn't repeated.
  for (const [minutesBefore, told] of [
    [61, []],
    [59, [forgotten.invoice_number]],
    [58, [forgotten.invoice_number]],
  ] as const) {
    const now = Date.parse(`${dueAt}:00-04:00`) - minutesBefore * 60_000
    tellUnaccepted({ world, emit: () => undefined }, now)
    expect(unread()).toEqual(told)
  }
  await moveTo(forgotten, 'confirmed')
  // Accepting the order settles the warning, so it no longer stands unread.
  expect(unread()).toEqual([])
})
