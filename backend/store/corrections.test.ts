/*
 * Plays through corrections of invoices: an order is sold, a second sale names its number in
 * `meta.corrects`, and then one of the two is voided with `undo`. Between these steps both orders
 * stand, and many checks are about what passes from one to the other: messages, stock, prices,
 * payments, written words and dates. All tests share one bakery, so orders and settings carry over
 * from test to test. Several read the latest sale as `world.orders.at(-1)`, which holds as long as
 * nothing else is sold in between.
 */
import { expect, test } from 'vitest'
import { formatInvoiceNumber } from '@/core/format'
import { paymentsDue } from '@/store/orders/paymentsDue'
import { refundDue } from '@/store/orders/refunds'
import { breakdownOf } from '../pos/cash.ts'
import { cents } from '../server/money.ts'
import { PEOPLE, STORES } from '../server/people.ts'
import { storeIn } from '../server/stores.ts'
import { deliveryPricingOf } from './delivery.ts'
import { line, ORDER, ownBakery, PHOTO } from './ownBakery.ts'
import { toListed } from './sales.ts'
import { accountOf } from './storeMoney.ts'

const { world, call, stockOf, sellLoaf, orderOnline, moveTo, undo, enter } = await ownBakery()
const { espiga } = STORES

test('a buyer whose correction is voided reads that the first order counts again', async () => {
  const { order: first } = await sellLoaf({ cash_usdt: '20' })
  const meta = { corrects: first.invoice_number }
  const { order: mistaken } = await sellLoaf({ cash_usdt: '20', meta })
  await moveTo(mistaken, 'ready')
  // Kept from before the void, because the same record is looked at again below, when it must have
  // become read.
  const isReady = world.inboxMessages.find(({ title }) => title.endsWith('está listo'))!
  // Takes the buyer's first message in the list. The expectations hold only if newer messages
  // stand before older ones, as the "está listo" message is still there.
  const toldOnVoid = async ({ id }: { id: string }) => {
    await undo({ id })
    return world.inboxMessages.find(({ user_id }) => user_id === PEOPLE.maria.id)
  }
  expect(await toldOnVoid(mistaken)).toMatchObject({
    title: expect.stringContaining('corrigió tu pedido'),
    content: expect.stringContaining(`Ahora es el #${formatInvoiceNumber(first.invoice_number)}`),
    // The link leads to the first order, and no page says that this was cancelled.
    metadata: { invoice_number: first.invoice_number },
  })
  // The earlier message is settled, not rewritten: it still names the mistaken order.
  expect(isReady).toMatchObject({
    is_read: true,
    metadata: { invoice_number: mistaken.invoice_number },
  })
  const isCancelled = { title: expect.stringContaining('canceló tu pedido') }
  // No other order stands in for the first one now, so voiding it reads as a cancellation.
  expect(await toldOnVoid(first)).toMatchObject(isCancelled)

  // The sale was charged to the wrong María; the correction goes to the right customer.
  const { order: notHers } = await sellLoaf({ cash_usdt: '20' })
  const ofOther = { customer_id: PEOPLE.valeria.id }
  await sellLoaf({ cash_usdt: '20', meta: { corrects: notHers.invoice_number } }, ofOther)
  // The correction belongs to another customer, so for this one the order is simply cancelled. She
  // must not be sent to an invoice that isn't hers.
  expect(await toldOnVoid(notHers)).toMatchObject(isCancelled)
})

test('a sale paid at the till is undone only by a credit note', async () => {
  const { order } = await sellLoaf({ cash_usdt: '0.8' })
  const cancel = () => moveTo(order, 'cancelled', 'sofia')
  const loaves = stockOf('espiga-canilla')
  expect((await cancel()).error).toContain('usa «Anular»')
  // The refused cancellation leaves no trace: status, payment and stock are as before. The credit
  // note then ends in `void`, not in `cancelled`.
  expect(world.orders.at(-1)).toMatchObject({ status: 'confirmed', payment_status: 'paid' })
  expect(stockOf('espiga-canilla')).toBe(loaves)
  await undo(order)
  expect(world.orders.at(-1)!.status).toBe('void')
})

// Two invoices for one sale are one too many, and voiding either of them settles the matter. Hence
// one run for each.
test.each(['it', 'the new one'])(
  'staff with the right to void are asked to when a cashier without it corrects an invoice, until %s is voided',
  async (what) => {
    const { order } = await sellLoaf({ cash_usdt: '20' })
    await sellLoaf({ cash_usdt: '20', meta: { corrects: order.invoice_number } })
    // Leaves out the customer, whose own messages may name the same invoice. It is a function
    // because the list is read again after each step.
    const told = () =>
      world.inboxMessages.filter(
        ({ title, user_id }) =>
          user_id !== order.customer_id &&
          title.includes(formatInvoiceNumber(order.invoice_number)),
      )
    expect(told().map(({ user_id }) => user_id)).toContain(PEOPLE.luis.id)
    expect(told().map(({ user_id }) => user_id)).not.toContain(PEOPLE.sofia.id)
    // Completing the order doesn't answer the request: it must still be unread afterwards.
    await moveTo(order, 'completed', 'sofia')
    expect(told()).toContainEqual(expect.objectContaining({ is_read: false }))
    const voided = what === 'it' ? order : world.orders.at(-1)!
    await undo(voided)
    expect(told().every(({ is_read }) => is_read)).toBe(true)
  },
)

test("the till can't send again a sale that was voided meanwhile", async () => {
  // The repeated `client_request_id` marks the same sale sent twice. The second call returns the
  // first order and sells nothing, but once that order is void the till gets a 409 instead of a
  // voided invoice.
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

// The new order takes over the state of the first if nothing remains to be made. Two completed
// loaves corrected to three leave one to make, so that order goes back to `confirmed`; with one
// loaf less, `ready` stays `ready`.
test.each([
  ['preparing', 2, 'preparing'],
  ['ready', 1, 'ready'],
  ['completed', 2, 'completed'],
  ['completed', 3, 'confirmed'],
])(
  'two loaves that are %s, and then corrected to %i, go on as %s: none is made twice',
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
    // Until one is voided, both are orders of their own.
    expect(now()).toBe('confirmed')
    // The state passes on with this void, not with the correction itself.
    await undo(first)
    expect(now()).toBe(expected)
  },
)

test("a cake's words and the order's note are kept when the till corrects the order without them", async () => {
  const written = (dedicatoria: string) => ({
    ...line('espiga-canilla'),
    doc_forms: [
      { template_id: 'tarjeta-de-regalo', field_values: { dedicatoria, motivo: 'gracias' } },
    ],
  })
  const sell = async (items: object[], corrects?: number) =>
    (await sellLoaf({ cash_usdt: '40', meta: { corrects } }, { items })).order
  // Two lines of one loaf each, with words of their own. The correction has a single line of two
  // loaves and no words, so it must collect those of both lines.
  const first = await sell([written('Feliz 60, papi'), written('Te quiero')])
  const { payment_method } = first
  await call('luis', `PATCH ${ORDER}/${first.id}/invoice`, { notes: 'Sin nueces', payment_method })
  const second = await sell(
    [line('espiga-canilla', 2), line('espiga-panjamon')],
    first.invoice_number,
  )
  // A correction of a correction: the words and the note have to pass through the second order to
  // reach the third.
  const third = await sell([line('espiga-canilla', 2)], second.invoice_number)
  for (const one of [first, second]) await undo(one)
  const active = await call('luis', `GET ${ORDER}/${espiga.id}/orders/active`)
  const { items, notes } = active.find(({ id }: { id: string }) => id === third.id)
  // Choices are shown by their names.
  const expected = ['Feliz 60, papi', 'Agradecimiento', 'Te quiero', 'Agradecimiento']
  // Two answers for each loaf, in the order of the first invoice's lines. The stored value
  // `gracias` is shown as "Agradecimiento".
  expect(items[0].answers).toEqual(expected)
  expect(notes).toBe('Sin nueces')
})

test('every correction keeps the price, rate and discount of the first invoice', async () => {
  const client = world.storeCustomers.find(({ user_id }) => user_id === PEOPLE.maria.id)!
  const loaf = storeIn(world, espiga.id).products.find(({ id }) => id === 'espiga-canilla')!
  // The terms before the test, in the order that `setTerms` takes them, so that the last line can
  // put them back for the tests below.
  const before = [loaf.price_usdt, world.fiat.bcvRate, client.discount_override_percentage]
  const setTerms = ([price, rate, discount]: unknown[]) => {
    Object.assign(loaf, { price_usdt: price })
    Object.assign(world.fiat, { bcvRate: rate })
    Object.assign(client, { discount_override_percentage: discount })
  }
  setTerms([0.8, { rate: 245.1 }, 10])
  // Ten loaves at 0.8 make 8, less 10 % is 7.2, and at 245.1 that is Bs 1,764.72.
  const transfer = String(7.2 * 245.1)
  const left = Number(stockOf('espiga-canilla'))
  const sell = async (quantity: number, corrects?: number, fields = {}) => {
    const items = [line('espiga-canilla', quantity)]
    const payment = { bs: transfer, meta: { corrects } }
    const { order } = await sellLoaf(payment, { items, ...fields })
    // Returns the world's own record and not the response, since the checks read the stored items
    // and pass the order to `breakdownOf`.
    return world.orders.find(({ id }) => id === order.id)!
  }

  const first = await sell(10)
  expect(first).toMatchObject({ total_usdt: 7.2 })
  setTerms([1, { rate: 251.8 }, 0])
  // One loaf less, at the old price. Both invoices use the old exchange rate, also in the drawer.
  const second = await sell(9, first.invoice_number)
  // 9 × 0.8 less 10 % is 6.48, and 6.48 × 245.1 = 1,588.248 is rounded to 1,588.25. The price of
  // 1, the rate of 251.8 and the missing discount of today play no part.
  expect(second).toMatchObject({ total_usdt: 6.48, total_bsv: 1588.25, items: [{ quantity: 9 }] })
  // The transfer stays at 1,764.72, and the difference to 1,588.25 leaves the drawer as 176.47 in
  // cash, hence the negative amount.
  expect(breakdownOf([second])).toEqual({ bs_transfer: 1764.72, bs_cash: -176.47 })
  await undo(first)
  // `left` was read before the first sale. With the first voided, only the second's nine loaves
  // are gone.
  expect(stockOf('espiga-canilla')).toBe(left - 9)

  // The two added loaves cost today's price, with the discount of the first day.
  const third = await sell(11, second.invoice_number)
  expect(third.items.map((item) => [item.quantity, item.price_usdt])).toEqual([
    [9, 0.8],
    [2, 1],
  ])
  // 9 × 0.8 + 2 × 1 = 9.2, less 10 % is 8.28, and at 245.1 that is 2,029.43.
  expect(third).toMatchObject({ total_usdt: 8.28, total_bsv: 2029.43 })
  // Another customer doesn't get the discount. Units at today's price become one line.
  const other = await sell(12, third.invoice_number, { customer_id: null })
  expect(other.items.map((item) => [item.quantity, item.price_usdt])).toEqual([
    [9, 0.8],
    [3, 1],
  ])
  // 9 × 0.8 + 3 × 1 = 10.2, without a discount.
  expect(other.total_usdt).toBe(10.2)
  for (const order of [second, third, other]) await undo(order)
  expect(stockOf('espiga-canilla')).toBe(left)
  setTerms(before)
})

// Two at 12 make 24 and reach the 20 for free delivery; one alone doesn't. At the same address the
// corrected order still pays no fee and costs 12, while a new address is charged the flat 4, which
// makes 16.
test.each([
  ['Altamira, casa azul', 0],
  ['Altamira, casa roja', 4],
])(
  'a corrected order pays for its delivery if too little is left for free delivery: %s, $%i',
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

test('an unpaid invoice that loses a piece at the till keeps its part payment, and only the new rest is due', async () => {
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
  // 12,255 at 245.1 are $50 of the 120 that ten pieces cost. The order is completed with $70 still
  // open.
  await enter(order, { bs: 12_255, reference: '004512' })
  await moveTo(order, 'completed')

  world.fiat.bcvRate = { rate: 300 }
  const correct = (quantity: number) =>
    sellLoaf(
      { meta: { corrects: order.invoice_number } },
      { items: loaves(quantity), customer_id: null },
    )
  // Eleven pieces would cost 132 and so raise the debt, which the till refuses. Nine lower it.
  expect(await correct(11), 'the till gives no credit').toMatchObject({ refused: 409 })
  const next = (await correct(9)).order
  await undo(order)
  const old = world.orders.find(({ id }) => id === order.id)!
  const stored = world.orders.at(-1)!
  expect(refundDue(toListed(world, old), 'la bodega'), 'the money counts for the correction').toBe(
    '',
  )
  expect(stored).toMatchObject({
    status: 'completed',
    payment_status: 'unpaid',
    payment_method: { source: 'seller', bs_transfer: 12_255, reference: '004512' },
  })
  // 9 × 12 = 108, less the $50 already paid, leaves 58. The payment keeps its worth at the rate of
  // its day; at today's 300 it would be only $40.85.
  expect(paymentsDue(stored).map(({ text }) => text)).toEqual(['Debe $58,00'])
  // The transfer is in the drawer once, although two invoices have carried it.
  expect(await inDrawer()).toEqual({
    ...drawer,
    bs_transfer: cents((drawer.bs_transfer ?? 0) + 12_255),
  })

  const earned = accountOf(world, espiga.id).owedToSellers[PEOPLE.luis.id] ?? 0
  // The entered amount is the whole sum and not just the addition: the old 12,255 plus 58 × 300 =
  // 17,400 at today's rate. The breakdown below is 29,655, so nothing is counted twice.
  await enter(next, { bs: 12_255 + 58 * 300 })
  world.fiat.bcvRate = bcvRate
  expect(stored.payment_status).toBe('paid')
  expect(breakdownOf([stored])).toEqual({ bs_transfer: 12_255 + 58 * 300 })
  // The seller's commission grows with this payment; `earned` was read while the correction was
  // still unpaid.
  expect(accountOf(world, espiga.id).owedToSellers[PEOPLE.luis.id]).toBeGreaterThan(earned)
})

test('an order with half its price paid can be corrected at the till, and the rest is still paid with the goods', async () => {
  // Ten pieces cost 120, and the transfer of 60 × 245.1 covers half.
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
  expect(await correct(5), 'the transfer isn’t confirmed yet').toMatchObject({ refused: 409 })
  // Confirming the order also confirms its transfer. Until then there is no money that a
  // correction could take over.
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
  // 9 × 12 = 108, less the 60 transferred, leaves 48. Completing the order then books these 48 as
  // cash, not the 100 named when ordering.
  expect(paymentsDue(stored).map(({ text }) => text)).toEqual(['Cobra $48,00 al entregar'])
  await moveTo(stored, 'completed')
  expect(breakdownOf([stored])).toEqual({ bs_transfer: 60 * 245.1, cash_usdt: 48 })
})

test('two of three cakes keep their words and photos when the till removes the first and corrects a name', async () => {
  const espigas = storeIn(world, espiga.id)
  const cake = espigas.products.find(({ id }) => id === 'espiga-panjamon')!
  const { modifiers } = cake
  const flavour = (id: string) =>
    ({ id, name: id, group_name: 'Sabor', max_selection: 1 }) as NonNullable<
      typeof modifiers
    >[number]
  cake.modifiers = ['chocolate', 'vainilla', 'fresa'].map(flavour)
  // A cake without words gets no form at all, like one that the till enters anew. `foto` stays
  // undefined unless it is given.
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
  // The till lists the cakes in another order and without the first. They must be matched by
  // flavour: by position, the strawberry cake would get the words "Ana".
  await sellLoaf(
    { meta: { corrects: order.invoice_number } },
    { items: [of('fresa'), of('vainilla', 'Luis')], customer_id: PEOPLE.maria.id },
  )
  const next = world.orders.at(-1)!
  const written = () =>
    toListed(world, next).items.map(({ answers, photos }) => [answers, photos?.length])
  // The strawberry cake keeps its words though the till sent none. The vanilla one takes the
  // corrected name and still keeps the photo of the first order.
  const expected = [
    [['Eva'], 0],
    [['Luis'], 1],
  ]
  expect(written()).toEqual(expected)
  // The first order is the source of the words and the photo, so they have to outlast its void.
  await undo(order)
  expect(written()).toEqual(expected)
  // Later tests sell this product again, without flavours.
  cake.modifiers = modifiers
})

test('a correction with another date moves the order to that date, and tells its buyer', async () => {
  const dayOf = (scheduled_for: string) => ({ enabled: true, scheduled_for })
  const { order } = await orderOnline(
    { cash_usdt: 12 },
    { items: [line('espiga-panjamon')], scheduled_order: dayOf('2099-01-05T10:00') },
  )
  // The till sends the new date within the payment's `meta`, but the order must hold it in
  // `scheduled_order`, like one that was ordered online.
  const meta = { corrects: order.invoice_number, scheduled_for: '2099-01-12T10:00' }
  await sellLoaf({ meta }, { items: [line('espiga-panjamon')], customer_id: PEOPLE.maria.id })
  expect(world.orders.at(-1)!.scheduled_order).toEqual(dayOf('2099-01-12T10:00'))
  await undo(order)
  const [news] = (await call('maria', 'GET /messages')).messages
  expect(news.content).toContain('Ahora es para el 12/01/2099, 10:00')
})

test('an order for another day that is paid at the till waits at the desk until then, also outside restaurants', async () => {
  // This isn't set back, so the bakery stays `minorista` for the tests below.
  storeIn(world, espiga.id).store_type = 'minorista'
  const bouquet = { items: [line('espiga-panjamon')] }
  const scheduled_order = { enabled: true, scheduled_for: '2099-01-05T10:00' }
  const { order } = await orderOnline({ cash_usdt: 12 }, { ...bouquet, scheduled_order })
  await sellLoaf({ cash_usdt: '12', meta: { corrects: order.invoice_number } }, bouquet)
  await undo(order)
  expect(world.orders.at(-1)).toMatchObject({ payment_status: 'paid', status: 'confirmed' })
  // The same goods at the same till without a date are completed at once. It is the date, taken
  // over from the first order, that keeps the other one at the desk.
  expect((await sellLoaf({ cash_usdt: '12' }, bouquet)).order.status).toBe('completed')
})

test('a buyer who pays by card on pickup still does so after a correction', async () => {
  const { order } = await orderOnline(
    { bs_pos: 24 * 245.1, bs: 24 * 245.1 },
    { items: [line('espiga-panjamon', 2)] },
  )
  await sellLoaf(
    { meta: { corrects: order.invoice_number } },
    { items: [line('espiga-panjamon', 1)], customer_id: PEOPLE.maria.id },
  )
  // Both orders stand at the desk, and staff complete the old one by mistake.
  await moveTo(order, 'completed')
  await undo(order)
  const stored = world.orders.at(-1)!
  // One piece at 12 × 245.1 is Bs 2,941.20, half of what was ordered. The way of paying comes from
  // the first order, as the till sent none.
  expect(paymentsDue(stored).map(({ text }) => text)).toEqual([
    'Cobra Bs 2.941,20 al entregar, por punto de venta',
  ])
  await moveTo(stored, 'completed')
  // Only the correction's own amount is booked: completing the old order by mistake has left no
  // payment behind on the new one.
  expect(breakdownOf([stored])).toEqual({ bs_pos: 12 * 245.1 })
})

test.each([
  ['was a mistake', true],
  ['was corrected in turn', false],
])(
  'the money for an order counts once when its correction %s and is voided',
  async (_what, goesBack) => {
    // Ten pieces cost 120, of which 14,706 / 245.1 = 60 were sent by transfer.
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
    // Now a third order stands, which has taken over the transfer from the second.
    if (!goesBack) await correct(next.order.invoice_number, 8)
    await undo(next.order)
    const ended = await moveTo(order, 'cancelled')
    // If the correction was a mistake, its void hands the money back to the first order, and
    // cancelling that one leaves it due to the buyer. If a third order holds the money, the
    // cancelled one owes nothing.
    const due = refundDue(ended.order, 'María')
    expect(due.startsWith('Devuelve Bs 14.706,00 a María')).toBe(goesBack)
  },
)

// In each case the first attempt to correct would have been fine: $50 of 120 are paid and the rest
// is open. What happens in between makes the same correction end in a 409.
test.each(['is paid meanwhile', 'is charged anew already', 'is voided, and its money given back'])(
  "the till can't correct an invoice and leave its money due if that %s",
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
    // Entering the full total makes the invoice paid. Correcting it without a payment would turn
    // it into a debt again.
    if (what.includes('paid')) await enter(order, { cash_usdt: stored.total_usdt })
    else if (what.includes('voided')) await undo(order)
    else {
      const { order: next } = await correct()
      // The old invoice no longer asks for its rest, but points to the number of the one that
      // replaced it. A payment entered on the old one is refused for the same reason.
      expect(paymentsDue(toListed(world, stored))[0]!.text).toMatch(`#${next.invoice_number}`)
      expect(
        await enter(order, { cash_usdt: 80 }),
        'the payment would be lost with the void',
      ).toMatchObject({
        refused: 409,
      })
    }
    expect(await correct()).toMatchObject({ refused: 409 })
  },
)

test('a joint owner reads of each piece sold once, however often the invoice is corrected', async () => {
  const loaf = storeIn(world, espiga.id).products.find(({ id }) => id === 'espiga-canilla')!
  // Only the loaf has a joint owner. The malta in each sale must therefore never show up in what
  // she reads.
  loaf.conjunto_users = [{ id: PEOPLE.rosa.id }]
  // `splice(0)` empties the whole inbox, so each call returns just what came since the last one.
  // The fourth word of the title is the verb, "vendió" or "anuló", and the first line of the
  // content names the goods.
  const heard = () =>
    world.inboxMessages
      .splice(0)
      .filter(({ user_id, title }) => user_id === PEOPLE.rosa.id && title.includes('producto tuyo'))
      .map(({ title, content }) => `${title.split(' ')[3]} ${content.split('\n')[0]}`)
  const sell = async (loaves: number, corrects?: number) =>
    (
      await sellLoaf(
        { cash_usdt: '20', meta: { corrects } },
        { items: [line('espiga-canilla', loaves), line('espiga-malta')] },
      )
    ).order
  // Clears what the tests above have left in the inbox.
  heard()

  const first = await sell(2)
  expect(heard()).toEqual(['vendió • 2 × Pan canilla · $1,60'])
  const second = await sell(3, first.invoice_number)
  // From two loaves to three, one is news. Voiding the first invoice then tells her nothing, as
  // its two loaves live on in the second.
  expect(heard()).toEqual(['vendió • 1 × Pan canilla · $0,80'])
  await undo(first)
  expect(heard()).toEqual([])
  // One loaf is returned.
  await sell(2, second.invoice_number)
  expect(heard()).toEqual([])
  await undo(second)
  // From three loaves to two, one comes back. She reads of it when the old invoice is voided, not
  // at the correction, when both invoices still stand.
  expect(heard()).toEqual(['anuló • 1 × Pan canilla · $0,80'])
  const last = await sell(1)
  expect(heard()).toEqual(['vendió • 1 × Pan canilla · $0,80'])
  // Loaves sold from now on belong to somebody else.
  loaf.conjunto_users = [{ id: PEOPLE.sofia.id }]
  // The void goes to the owner at the time of the sale. Read from the product as it is now, it
  // would go to somebody who was never told of the sale.
  await undo(last)
  expect(heard()).toEqual(['anuló • 1 × Pan canilla · $0,80'])
})
