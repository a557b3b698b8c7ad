/*
 * Checks what an order's payment does to its status, the store's Fires wallet, the cash drawer and
 * the messages people read. The tests place orders through the bakery's helpers, move or edit them
 * as staff, and then compare the stored order, `paymentsDue` (what is still to be collected) and
 * `breakdownOf` (what the money taken consists of). Many of them also reach into `world` to set a
 * balance, an exchange rate or a time, which stands in for days passing. The sums rest on a loaf
 * at $0.80 or 80 Fires, ten ham breads at $120, and 245.1 bolívares to the dollar unless a test
 * sets another rate.
 */
import { expect, test } from 'vitest'
import { formatUsd } from '@/core/format'
import { isSale } from '@/store/orders/orderStatus'
import { paymentsDue } from '@/store/orders/paymentsDue'
import { breakdownOf } from '../pos/cash.ts'
import { cents } from '../server/money.ts'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'
import { personIn } from '../server/users.ts'
import { IN_FIRES, line, ORDER, ownBakery, PHOTO } from './ownBakery.ts'

const {
  world,
  call,
  firesOf,
  stockOf,
  wallet,
  sellLoaf,
  orderOnline,
  orderLoafForTwenty,
  moveTo,
  undo,
  enter,
} = await ownBakery()
const { espiga, brisa } = STORES

// A loaf costs $0.80, so a note of 20 leaves $19.20 of change, which is 1920 Fires at 100 to the
// dollar. The same 1920 must leave the wallet and reach María.
test("change in Fires comes out of the store's wallet; without enough there, orders are neither paid nor accepted", async () => {
  const [before, marias] = [wallet().balance, firesOf('maria')]
  await sellLoaf({ cash_usdt: '20' }, IN_FIRES)
  expect([wallet().balance, firesOf('maria')]).toEqual([before - 1920, marias + 1920])
  expect(wallet().transactions[0]).toMatchObject({ type: 'pos_change_to_fires' })

  // With 100 Fires the wallet can't cover 1920. The refused sale must leave no trace: neither a
  // new order nor a loaf less in stock.
  wallet().balance = 100
  const [count, loaves] = [world.orders.length, stockOf('espiga-canilla')]
  expect(await sellLoaf({ cash_usdt: '20' }, IN_FIRES)).toMatchObject({ refused: 409 })
  expect([world.orders.length, stockOf('espiga-canilla')]).toEqual([count, loaves])

  // Ordering online still works with the poor wallet, as the change is only promised. Staff are
  // stopped when they accept the order, and it stays pending.
  const order = await orderLoafForTwenty()
  expect(await moveTo(order, 'confirmed')).toMatchObject({ refused: 409 })
  expect(world.orders.at(-1)!.status).toBe('pending')
  wallet().balance = 2000
  // The person who takes the note must not give the change in cash as well.
  expect(paymentsDue((await moveTo(order, 'confirmed')).order).map(({ text }) => text)).toEqual([
    'Cobra $20,00 al entregar',
    'No des cambio: recibe 1.920,00 🔥',
  ])
  // Accepting checks the wallet but takes nothing from it yet. The 1920 leave at handover, so 2000
  // becomes 80, and María has by then received her change twice: once at the till and once here.
  expect(wallet().balance).toBe(2000)
  await moveTo(order, 'completed')
  expect([wallet().balance, firesOf('maria')]).toEqual([80, marias + 2 * 1920])
})

// The order announces a note of 20, but staff enter $1. The change is then $1.00 less $0.80, so 20
// Fires move instead of 1920.
test('a buyer who pays less than announced gets change only for the amount that staff enter', async () => {
  const [before, marias] = [wallet().balance, firesOf('maria')]
  const { id, customer_id } = await orderLoafForTwenty()
  const payment_method = { source: 'storefront', cash_usdt: 1 }
  await call('luis', `PATCH ${ORDER}/${id}/invoice`, { customer_id, payment_method })
  expect(world.orders.at(-1)).toMatchObject({ payment_status: 'paid', change_fires: 20 })
  expect([wallet().balance, firesOf('maria')]).toEqual([before - 20, marias + 20])
  expect(world.inboxMessages.map(({ title }) => title)).toContain('Recibiste 20,00 🔥')
})

// Small shortfalls are forgiven. At 245.1 a price of $2.10 is Bs 514.71, so Bs 512 is worth about
// $2.09: one cent short, like the first row.
test.each([
  ['$2.09 for $2.10', { cash_usdt: 2.09 }],
  ['Bs 512 for Bs 514.71', { bs_cash: 512, bs: 512 }],
])('an accepted order with %s is paid once it is handed over', async (_, payment) => {
  world.stores[0]!.products.find(({ id }) => id === 'espiga-canilla')!.price_usdt = 2.1
  const { order } = await orderOnline(payment)
  await moveTo(order, 'completed')
  expect(world.orders.at(-1)).toMatchObject({ id: order.id, payment_status: 'paid' })
})

// The drawer keeps the price, not what was handed over: $0.80, or 0.80 × 245.1 = Bs 196.08. In the
// mixed row the dollars go back first: the $0.50 is returned with Bs 803.92, which leaves Bs
// 196.08. Change in Fires leaves the whole note in the drawer and shows as a negative amount of
// Fires.
test.each([
  ['dollars', { cash_usdt: '20' }, {}, { cash_usdt: 0.8 }],
  ['bolívares', { bs_cash: '1000' }, {}, { bs_cash: 196.08 }],
  ['both', { cash_usdt: '0.5', bs_cash: '1000' }, {}, { bs_cash: 196.08 }],
  ['Fires', { cash_usdt: '20' }, IN_FIRES, { cash_usdt: 20, fires: -1920 }],
])('change in %s is taken off the money collected', async (_, payment, fields, collected) => {
  await sellLoaf(payment, fields)
  expect(breakdownOf([world.orders.at(-1)!])).toEqual(collected)
})

// `bs` holds the bolívares altogether and `bs_cash` the part in cash, so setting only `bs_cash` to
// 0 turns the same Bs 196.08 into a transfer. In the second row `bs` is still there from the
// announcement, but the $0.80 entered pays everything, and no transfer may be counted.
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
])(
  'a buyer announces %s and %s: the drawer counts what came',
  async (_, __, announced, typed, came) => {
    const { order } = await orderOnline(announced)
    // The typed amounts are laid over the announced ones, so a field that staff leave alone keeps
    // its announced value.
    const payment_method = { ...announced, ...typed }
    await call('luis', `PATCH ${ORDER}/${order.id}/invoice`, { payment_method })
    expect(world.orders.at(-1)).toMatchObject({ id: order.id, payment_status: 'paid' })
    expect(breakdownOf([world.orders.at(-1)!])).toEqual(came)
  },
)

// Two sales are made in one shift. One is undone at once, the other only in the next shift, where
// its $0.80 has to appear as a negative amount.
test('a refund counts in the shift that gives it, and changes no closing that was printed', async () => {
  const sell = async (cash_usdt: string) => (await sellLoaf({ cash_usdt })).order
  const box = async (step: 'open' | 'close') => {
    // Two shifts must not begin in the same millisecond.
    await new Promise((go) => setTimeout(go, 2))
    return (await call('luis', `POST /store/${espiga.id}/cash/${step}`, {})).session
  }
  // The shift that is already open is closed first, so the sums below hold nothing but the sales
  // of this test.
  await box('close')
  await box('open')
  const yesterdays = await sell('20')
  await undo(await sell('0.8'))
  const printed = await box('close')
  // The sale for 20 leaves $0.80 after change, and the one undone within the shift adds nothing.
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
  // Read again after the later refund, the closing must match the printed one field by field. One
  // of the shift's two orders still counts as a sale, although both have been undone by now.
  expect(session).toEqual(printed)
  expect(orders.filter(isSale)).toHaveLength(1)
})

test('staff read which other orders name the same transfer, as it can pay only one', async () => {
  // The default amount pays for one loaf. A caller who names another store or product has to pass
  // the matching bolívares too.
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
  // Four digits alone are shared by many transfers, and raise no question.
  await orderWith('7766')
  // The first reference does end in 7766, so this shows that a match on four digits is ignored.
  // The six digits of the next order are enough.
  expect(await invoiceOf('luis', first)).not.toHaveProperty('same_reference')
  const second = await orderWith('887766')

  // The search leaves out the leading zeros of the first reference and must still find that order.
  const { rows } = await call('luis', `GET ${ORDER}/${espiga.id}/orders/history?q=99887766`)
  expect(rows).toMatchObject([
    { invoice_number: first.invoice_number, same_reference: [second.invoice_number] },
  ])
  expect(await invoiceOf('luis', second)).toMatchObject({
    same_reference: [first.invoice_number],
    payment_method: { meta: { transfer_reference: '887766' } },
  })
  // The buyer reads the invoice without the list of matching orders and without the reference
  // itself. Searching the whole answer as text also catches a copy in some nested field.
  expect(JSON.stringify(await invoiceOf('maria', second))).not.toMatch(/same_reference|887766/)
  // A cancelled order no longer competes for the transfer, so the first one drops out. The order
  // at the other store shares the reference too, but Luis doesn't work there yet.
  await moveTo(first, 'cancelled')
  const elsewhere = await orderWith('887766', {
    store: brisa,
    product: 'brisa-crema',
    bs: 1838.25,
  })
  expect(await invoiceOf('luis', second)).not.toHaveProperty('same_reference')
  // Stores of the same owner may share a bank account.
  world.staff.find(({ id }) => id === 'daniela')!.user_id = PEOPLE.luis.id
  // Once Luis is on the other store's staff, its order is reported as well, with the store's name
  // added because the invoice number belongs to another store.
  expect(await invoiceOf('luis', second)).toMatchObject({
    same_reference: [`${elsewhere.invoice_number} de ${brisa.name}`],
  })
})

// The last column is the status at which the order first counts as paid. In the mixed row $0.40 in
// cash and Bs 98.04, also worth $0.40, make up the price. The cash part is still missing when the
// transfer is accepted, so the whole order waits for the handover.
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
  // The loaf carries a form with text and a photo, because its document must stay pending for the
  // buyer until the order is paid. That makes the payment visible from the buyer's side as well.
  const { order } = await orderOnline(paid, { items: [{ ...line('espiga-canilla'), doc_forms }] })
  const stored = world.orders.find(({ id }) => id === order.id)!
  const active = await call('luis', `GET ${ORDER}/${espiga.id}/orders/active`)
  const { items } = active.find(({ id }: { id: string }) => id === order.id)
  expect(items[0], 'text and photo are there before the payment').toMatchObject({
    answers: ['Feliz 60'],
    photos: [expect.stringMatching(/^\/uploads\/pictures\/.+\.png$/)],
  })
  const seen: string[] = []
  // The order is already pending when the loop begins, so the first round only looks. `stored` is
  // the live object in `world`, and its payment status changes with every step.
  for (const status of ['pending', 'confirmed', 'preparing', 'ready', 'completed']) {
    if (status !== 'pending') await moveTo(order, status)
    const { documents } = await call('maria', `GET /documents/order/${order.id}`)
    expect(documents[0].status).toBe(stored.payment_status === 'paid' ? 'completed' : 'pending')
    if (stored.payment_status === 'paid') seen.push(status)
    // An edited note must not count as a payment.
    const { payment_method } = stored
    // The edit sends the stored payment back unchanged. If it counted as money received, the row
    // with cash would be paid one round too early, at "confirmed", and the check on `seen[0]`
    // would fail.
    await call('luis', `PATCH ${ORDER}/${order.id}/invoice`, { notes: 'Sin sal', payment_method })
  }
  expect(seen[0]).toBe(paidAt)
})

// Only the loaf can be bought with Fires, so 80 is the limit however many the buyer offers; the
// $1.10 in cash is for the drink. The refused attempt must leave María's 500 untouched, and the
// second takes exactly 80.
test('the till takes Fires only up to the price of the goods sold for them', async () => {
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
  expect(world.inboxMessages[0], 'the cashier may have picked the wrong María').toMatchObject({
    user_id: PEOPLE.maria.id,
    title: expect.stringContaining('Pagaste 80,00 🔥'),
  })
})

// The first order was announced in cash and is refused. The second id is an order from the seeded
// data that waits for a QR payment.
test('only a sale by QR is paid by QR', async () => {
  const start = (order_id: string) =>
    call('luis', `POST ${ORDER}/qr/start`, { order_id, total_fires: 80 })
  expect(await start((await orderLoafForTwenty()).id)).toMatchObject({ refused: 409 })
  expect(await start('espiga-order-qr')).toMatchObject({ total_fires: 80 })
})

// The accepted transfer of Bs 9,804 is worth $40 at 245.1, and a later Bs 12,000 is worth another
// $40 at 300. At the old rate the second part would count as $48.96. Whatever is left of the total
// after those $80 is due in cash.
test.each(['delivery', 'pickup'])(
  "part payments, each at its day's rate, and the rest with the goods pay an order in full: %s",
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
    // Taken from the stored total rather than written as a number, as the two rows need not have
    // the same total: one of them is a delivery.
    const last = cents(stored.total_usdt - 80)
    const payment_method = { ...stored.payment_method, cash_usdt: last, bs: 9804 + 12_000 }
    const { bcvRate } = world.fiat
    // The new rate holds only while the second transfer is entered. It is put back before the rest
    // is read, so the expected sum comes out only if that part has kept its own rate.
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

// Every part keeps the rate of the day it was entered. In the first row Bs 12,500 at 250 pays $50,
// the next 15,000 at 300 another $50, and the last 2,000 at 200 pays $10, which leaves $10 of the
// $120. In the third row 90,000 too many or too few are reckoned at 300: $350 paid is $230 too
// much, or Bs 69,000. Taking out 81,000 leaves 9,000 of that part, worth $30, and the rate of 350
// plays no role.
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
])('the rest of an order is asked for and counted: %s', async (_, said, parts, came) => {
  const { bcvRate } = world.fiat
  world.fiat.bcvRate = { rate: 250 }
  await orderOnline(said, { items: [line('espiga-panjamon', 10)] })
  const order = world.orders.at(-1)!
  // Staff type the running total of a currency, not the latest part: 27,500 after 12,500 means
  // that 15,000 came in at the new rate.
  for (const [rate, typed, rest] of parts) {
    world.fiat.bcvRate = { rate }
    await enter(order, typed)
    expect(paymentsDue(order).map(({ text }) => text)).toEqual([rest])
  }
  world.fiat.bcvRate = bcvRate
  // Handing over the goods collects whatever was still due, in dollars in these rows. So $10 more
  // lands in the drawer in the first row, and $20 on top of the $50 in the second.
  await moveTo(order, 'completed')
  expect(order.payment_status).toBe('paid')
  expect(breakdownOf([order])).toEqual(came)
})

// Bs 12,255 at 245.1 is $50, so a note of 100 brings $30 too much. The change comes out of the
// dollars and leaves $70; the transfer stays whole.
test('a transfer keeps its amount when a large note pays the rest', async () => {
  await orderOnline({ cash_usdt: 120 }, { items: [line('espiga-panjamon', 10)] })
  const order = world.orders.at(-1)!
  for (const typed of [{ bs: 12_255 }, { cash_usdt: 100 }]) {
    await enter(order, typed)
  }
  expect(order.payment_status).toBe('paid')
  expect(breakdownOf([order])).toEqual({ cash_usdt: 70, bs_transfer: 12_255 })
})

// Staff first enter $120 at a rate of 250, then replace it when the rate is 300. Cash in bolívares
// is taken as what really came on the first day: 29,990 / 250 = $119.96, so four cents are due. A
// transfer is new money of the second day: 36,000 / 300 = $120, and nothing is due.
test.each([
  ['when it came', { bs_cash: 29_990, bs: 29_990 }, ['Cobra $0,04 al entregar']],
  ['of the transfer that came in its place', { bs: 36_000 }, []],
])(
  'money that was announced in dollars and came in bolívares counts at the rate of the day %s',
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

// The client owes $120 and has paid $50. Unlike an order from the shop's page, handing over the
// goods doesn't settle the rest, so the order stays unpaid with the entered payment unchanged.
test("a field seller's client who has paid a part still owes the rest after the goods have come", async () => {
  const { order } = await call('luis', `POST /store/${espiga.id}/seller/orders`, {
    offline_client_id: 'shop-1',
    items: [{ product_id: 'espiga-panjamon', quantity: 10 }],
    type: 'pickup',
  })
  const payment_method = { source: 'seller', cash_usdt: 50 }
  await call('luis', `PATCH ${ORDER}/${order.id}/invoice`, { payment_method })
  await moveTo(order, 'completed')
  expect(world.orders.at(-1)).toMatchObject({ payment_status: 'unpaid', payment_method })
  // Staff enter one zero too many, and correct it long after the goods were delivered.
  for (const [bs, due] of [
    [122_550, []],
    [12_255, ['Debe $20,00']],
  ] as const) {
    await enter(order, { bs })
    expect(paymentsDue(world.orders.at(-1)!).map(({ text }) => text)).toEqual(due)
  }
})

test('when two people enter a part payment at once, the second reads of the first', async () => {
  const { order } = await call('luis', `POST /store/${espiga.id}/seller/orders`, {
    offline_client_id: 'shop-1',
    items: [{ product_id: 'espiga-panjamon', quantity: 10 }],
    type: 'pickup',
  })
  // `payment_seen` is the payment that the editor had on screen when the person began to type. An
  // edit based on an outdated one is refused, so it can't overwrite what a colleague has entered.
  const edit = (typed: object, payment_seen: object) =>
    call('luis', `PATCH ${ORDER}/${order.id}/invoice`, {
      payment_method: { source: 'seller', ...typed },
      payment_seen,
    })
  const seen = { payment_method: { source: 'seller' }, payment_status: 'unpaid' }
  const first = await edit({ cash_usdt: 50 }, seen)
  // Both edits still claim to have seen no payment, though $50 has been stored since. It makes no
  // difference whether they touch the same currency.
  expect(await edit({ bs_cash: 1000 }, seen)).toMatchObject({ refused: 409 })
  expect(await edit({ cash_usdt: 20 }, seen)).toMatchObject({ refused: 409 })
  // The same outdated view is accepted here because the edit asks for exactly what is stored
  // already. A client may therefore send its request again.
  expect(await edit({ cash_usdt: 50 }, seen), 'repeated after a lost answer').not.toHaveProperty(
    'refused',
  )
  await edit({ cash_usdt: 120 }, first.order)
  expect(world.orders.at(-1)).toMatchObject({ payment_status: 'paid' })
  // The editor still shows the announced payment, but the money was taken with the goods meanwhile.
  const announced = { payment_method: { cash_usdt: 120 }, payment_status: 'unpaid' }
  expect(await edit({ cash_usdt: 20 }, announced)).toMatchObject({ refused: 409 })
})

// The cashier may be holding the money already, so a bare refusal wouldn't do: the error has to
// say that it must be returned.
test('staff who take cash for an order that a colleague has cancelled read that it must be given back', async () => {
  const { order } = await orderOnline({ bs_cash: 200, bs: 200 })
  await moveTo(order, 'cancelled')
  expect(await enter(order, { cash_usdt: 0.8 })).toMatchObject({
    refused: 409,
    error: expect.stringContaining('devuelve el pago'),
  })
})

test('cash counts in the shift that took it, whenever the order was made', async () => {
  const { id } = await orderLoafForTwenty()
  const order = world.orders.at(-1)!
  const [today, yesterday] = world.cashSessions
  // Makes the order look as if it had been placed in the earlier shift, while its cash is entered
  // now. The $0.80 has to show up in today's sums, and yesterday's have to stay as they were.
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
  // Adding 0.8 to a sum of cents may leave a rounding error in floating point, hence `closeTo`.
  // The earlier shift must match exactly.
  expect(await takenIn()).toEqual([
    { ...before, cash_usdt: expect.closeTo((before.cash_usdt ?? 0) + 0.8) },
    printed,
  ])
})

test('money that staff entered by mistake and removed is still due, and counts in no drawer', async () => {
  const inDrawer = async () => {
    const { sessions } = await call('luis', `GET /store/${espiga.id}/cash/sessions`)
    return sessions[0].payment_breakdown.cash_usdt ?? 0
  }
  const before = await inDrawer()
  await orderOnline({ cash_usdt: 120 }, { items: [line('espiga-panjamon', 10)] })
  const order = world.orders.at(-1)!
  // First one zero too many, then an amount that belonged to another order.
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
  // $20 was still due after the last entry. The handover collects it, so the drawer ends with the
  // full $120 and not with the 100 that was typed.
  await moveTo(order, 'completed')
  expect(order.payment_status).toBe('paid')
  expect(await inDrawer()).toBeCloseTo(before + 120)
})

// Both rounds start with $50 paid in the earlier shift. A completed order brings the remaining $70
// into today's drawer; a cancelled one takes the $50 out of it, because the refund is given today.
test('a part payment counts in the shift that took it, and the rest in the shift that hands over the goods', async () => {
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
    // The part was entered a moment ago and counts today. Changing its time moves it to the
    // earlier shift, as if the goods were handed over a day later.
    stored.parts![0]!.at = yesterday!.closed_at!
    await moveTo(order, last)
    expect(await dollars()).toEqual([cents(tookToday! + rest), cents(tookThen! + 50)])
  }
  // Today ends with 70 − 50 = $20 more, and the earlier shift with the two parts of $50, which the
  // cancellation has not removed.
  expect(await dollars()).toEqual([cents(now! + 20), cents(then! + 100)])
})

// The transfer of Bs 12,255 covers $50 and the announced cash the other $70. Accepting the order
// counts the transfer at once, while the cash waits for the handover.
test('a transfer counts in the shift that accepted it, even if the rest is paid months later', async () => {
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
  // With the part dated back, completing the order must not count the transfer a second time:
  // today's sum returns to its starting value and the earlier shift keeps the 12,255.
  order.parts![0]!.at = yesterday!.closed_at!
  await moveTo(order, 'ready')
  await moveTo(order, 'completed')
  expect(order.payment_status).toBe('paid')
  expect(await bolivars()).toEqual([now, cents(then! + 12_255)])
})

// The sale is in María's name, but Rosa pays. Rosa may therefore read the invoice, and the refund
// must reach her rather than the customer on the order. Valeria has no part in it and gets a 403.
test("somebody who pays another customer's order by QR can read its invoice, and reads of a refund", async () => {
  personIn(world, PEOPLE.rosa.id).fires_balance = 500
  const { order } = await sellLoaf({ source: 'pos_qr' })
  const asked = { order_id: order.id, total_fires: 300 }
  const { qr_session_id } = await call('sofia', `POST ${ORDER}/qr/start`, asked)
  const { invoice_number } = await call('rosa', `POST ${ORDER}/qr/${qr_session_id}/pay`)
  const read = (who: PersonName) => call(who, `GET ${ORDER}/${espiga.id}/invoice/${invoice_number}`)
  expect([(await read('rosa')).refused, (await read('valeria')).refused]).toEqual([undefined, 403])
  // Goods sold for Fires have their own price in Fires, so no change was given.
  expect(breakdownOf([world.orders.at(-1)!])).toEqual({ fires: 300 })

  const refunds = () =>
    world.inboxMessages.flatMap(({ user_id, content }) =>
      content.includes('Te devolvimos 300,00') ? [user_id] : [],
    )
  // The refund needs 300 Fires and the wallet holds 100, so 200 are missing. The credit note is
  // refused as a whole, and Rosa must not read of a refund that didn't happen.
  wallet().balance = 100
  const refusal = await undo(order)
  expect([refusal.refused, refunds()]).toEqual([400, []])
  expect(refusal.error).toMatch('le faltan 200,00 🔥. Recárgala en «Billetera Fuegos»')
  wallet().balance = 1000
  await undo(order)
  // One message, to the payer alone, and Rosa is back at the 500 she started with.
  expect([refunds(), firesOf('rosa')]).toEqual([[PEOPLE.rosa.id], 500])
})

// The order keeps two people apart: the customer it was sold to, who has no account, and Rosa, who
// paid. Staff still read the customer's id on the invoice, while the order is listed among Rosa's
// own.
test('a sale to a customer without an account stays theirs when another person pays it by QR', async () => {
  personIn(world, PEOPLE.rosa.id).fires_balance = 500
  const { order } = await sellLoaf({ source: 'pos_qr' }, { customer_id: 'cliente-pedro' })
  const asked = { order_id: order.id, total_fires: 80 }
  const { qr_session_id } = await call('sofia', `POST ${ORDER}/qr/start`, asked)
  const { invoice_number } = await call('rosa', `POST ${ORDER}/qr/${qr_session_id}/pay`)
  const invoice = `GET ${ORDER}/${espiga.id}/invoice/${invoice_number}`
  // The till finds the customer's discount by this id when it corrects the sale.
  expect((await call('sofia', invoice)).order.customer_id).toBe('cliente-pedro')
  const { orders } = await call('rosa', 'GET /store/order/my')
  expect(orders).toMatchObject([{ id: order.id }])
})
