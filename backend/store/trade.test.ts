/*
 * Runs a store's trade through the API of a backend in memory and checks that sales, costs,
 * expenses and debts agree across its reports. The helpers act as the seller, the customer and the
 * driver, and pass on the ids that each next step needs. All tests work on the one `world` object
 * behind `call`: they replace its purchases and other records first, act through requests, then
 * compare report figures with sums worked out by hand. Expected values are therefore exact, and an
 * extra sale or purchase in a test changes several of them.
 */
import { expect, test } from 'vitest'
import { isSale } from '@/store/orders/orderStatus'
import { balanceOf } from '../catalogue/purchases.ts'
import { sumOf } from '../server/money.ts'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'
import { personIn } from '../server/users.ts'
import { totalOf } from './sales.ts'
import type { StoredOrder } from './storedOrder.ts'
import { unitCostsOf } from './trade.ts'

/**
 * Tests replace properties of `world` in place. Assigning to a copy would leave the backend behind
 * `call` working with the old records.
 */
const { world, call } = await ownBackend()
const { id } = STORES.espiga
const CAKE = 'espiga-torta'
const CANDLE = 'espiga-vela'
const PHOTO = { photo_base64: 'data:image/png;base64,AAAA' }
const read = (path: string) => call('luis', `GET /store/${id}/${path}`)

/** A new cake for $10 and a candle without a cost, in a store without any other trade. */
function openNewBook() {
  // Earlier orders, purchases, batches and expenses would add to the totals below. Without
  // purchases or batches, the cakes can only take their cost from the batch that is baked next.
  Object.assign(world, { orders: [], purchases: [], batches: [], expenses: [] })
  // The fixed fare makes a delivered cake cost exactly 10 + 2.20 = 12.20.
  world.deliverySettings[id] = { customTotalFare: '2.2' }
  const { products } = world.stores.find((store) => store.id === id)!
  // Copying an existing product fills the fields that don't matter here. The modifiers are emptied
  // so that no option adds a price or a linked cost, and the stock of 0 means that the cakes for
  // sale come from the batch.
  const made = { ...products[0]!, category_id: 'dulces', modifiers: [], stock: 0 }
  products.push(
    { ...made, id: CAKE, name: 'Torta de zanahoria', sku: 'TZ-1', price_usdt: 10 },
    { ...made, id: CANDLE, name: 'Vela', price_usdt: 0, stock: 10 },
  )
}

/** 5 kg of flour, 2 of butter, 1 of sugar and 21 eggs: $5.50, $15.60, $1.30 and $4.20. */
async function bakeTen() {
  // Butter is given in grams on purpose: its 2000 g must be costed as 2 kg.
  const components = [
    ['harina', 5, 'kg'],
    ['mantequilla', 2000, 'g'],
    ['azucar', 1, 'kg'],
    ['huevos', 21, 'unit'],
  ]
  const { id: recipe_id } = await call('luis', `POST /store/inventory/${id}/production/recipes`, {
    name: 'Tortas',
    target_product_id: CAKE,
    yields_quantity: 10,
    yields_unit: 'unit',
    items: components.map(([name, quantity, unit]) => ({
      component_type: 'ingredient',
      ingredient_id: `ing-${name}`,
      quantity,
      unit,
    })),
  })
  // The planned quantity equals the recipe's yield, so the ingredients are used once: 26.60 / 10
  // gives 2.66 a cake.
  const batch = { recipe_id, planned_quantity: 10 }
  return call('luis', `POST /store/inventory/${id}/production/batches`, batch)
}

/** An order of some cakes, each with a candle. */
const order = async (who: PersonName, cakes: number, fields: object) => {
  const line = { modifiers: [], doc_forms: [] }
  const answer = await call(who, 'POST /store/order/create', {
    store_id: id,
    items: [
      { ...line, product_id: CAKE, quantity: cakes },
      { ...line, product_id: CANDLE, quantity: 1 },
    ],
    type: 'pickup',
    ...fields,
  })
  return answer.order
}
/**
 * Luis places these orders himself, so they count towards his commission. The cash is what the
 * customer hands over, which may be more than the price.
 */
const sell = (cakes: number, cash_usdt: string, customer_id: string | null = null) =>
  order('luis', cakes, { payment_method: { source: 'pos', cash_usdt }, customer_id })

const HOME = { type: 'delivery', delivery_info: { address: '10.4925,-66.8660' } }
/**
 * Maria orders from the storefront, so the sale has no seller and brings Luis no commission. The
 * result is the order's id, still without a driver.
 */
const orderHome = async () => {
  const payment_method = { source: 'storefront', cash_usdt: 12.2 }
  const placed = await order('maria', 1, { ...HOME, payment_method })
  await call('luis', `POST /store/order/${placed.id}/status`, { status: 'confirmed' })
  return placed.id
}
/**
 * Gives the id of the ride, not of the order: the transport requests that follow need it.
 */
const takeOut = async (orderId: string) =>
  (await call('carlos', `POST /store/order/delivery/${orderId}/accept-driver`)).request.id
/**
 * The ride must have been accepted first, and its steps go in this order. The driver reports them,
 * and the store confirms at the end.
 */
async function bring(rideId: string) {
  for (const step of ['arrive', 'pickup', 'deliver']) {
    await call('carlos', `POST /transport/${rideId}/${step}`, PHOTO)
  }
  await call('luis', `POST /transport/${rideId}/confirm`)
}
/** Somebody pays both the store's QR and the driver's in Fires. */
async function sellHomeByQr() {
  personIn(world, PEOPLE.maria.id).fires_balance = 2000
  const { id: order_id } = await order('luis', 1, { ...HOME, payment_method: { source: 'pos_qr' } })
  // These Fires pay for the $10 cake alone. The fare is left out, as the driver collects it
  // through a session of his own.
  const asked = { order_id, total_fires: 1000 }
  const { qr_session_id } = await call('luis', 'POST /store/order/qr/start', asked)
  const { invoice_number } = await call('maria', `POST /store/order/qr/${qr_session_id}/pay`)
  const { order: invoice } = await call('maria', `GET /store/order/${id}/invoice/${invoice_number}`)
  expect(invoice).toMatchObject({ total_usdt: 10, delivery_fee_usdt: 2.2 })
  const rideId = await takeOut(order_id)
  // As the customer pays this fare, it must not show up among the store's delivery expenses.
  const { session_id } = await call('carlos', `POST /transport/${rideId}/payment/start`)
  await call('maria', `POST /transport/payments/${session_id}/pay`)
  await bring(rideId)
}

test('a day with baking, change, a discount, deliveries and a refund gives the right profit', async () => {
  openNewBook()
  const { totals: before } = await read('financial/balance')
  expect(await bakeTen()).toMatchObject({ total_cost_usdt: 26.6 })
  // Baking turns ingredients into cakes of the same value, so no total of the balance may move.
  expect((await read('financial/balance')).totals).toEqual(before)

  // A $20 note for a $10 cake: only 10 may count as cash, which the sum of 37.20 below shows.
  await sell(1, '20')
  const customer = world.storeCustomers.find(({ user_id }) => user_id === PEOPLE.valeria.id)!
  // Two cakes at 10 less 25% come to 15, the exact cash paid in the next sale.
  customer.discount_override_percentage = 25
  await sell(2, '15', customer.user_id)
  const refunded = await sell(1, '10')
  await call('luis', `POST /store/order/${refunded.id}/credit-note`, { reason: 'Error' })
  await bring(await takeOut(await orderHome()))
  const calledOff = await orderHome()
  // A driver accepts before the order is cancelled, so the fare has to come back to the store.
  // `deliveryExpensesOf` then finds a sum of 0 for this order and skips it.
  await takeOut(calledOff)
  await call('luis', `POST /store/order/${calledOff}/status`, { status: 'cancelled' })
  await sellHomeByQr()
  // The candles' purchase is entered after they were sold.
  await call('luis', `POST /store/${id}/inventory/purchases`, {
    items: [{ product_id: CANDLE, quantity: 10, unit_cost_usdt: 0.1, total_cost_usdt: 1 }],
  })
  // The cake is deleted before any sales report is read: its name, SKU, category and cost must
  // survive in them.
  await call('luis', `POST /store/${id}/products/bulk-delete`, { product_ids: [CAKE] })

  // Sales: 10 + 15 + 12.20 + 10. Costs: five cakes at 2.66 and four candles at 0.10. The platform
  // takes 3% of each sale, Luis 5% of his own, and the driver gets 2.20.
  const { kpis, by_category } = await read('economy/summary')
  // 3% of 47.20 is 1.416, rounded to 1.42. Luis's own sales are 10 + 15 + 10 = 35, of which 5% is
  // 1.75. The profit is 47.20 - 13.70 - 1.42 - 1.75 - 2.20 = 28.13.
  expect(kpis).toMatchObject({
    total_sales_usdt: 47.2,
    cogs_usdt: 13.7,
    commission_usdt: 1.42,
    seller_commission_usdt: 1.75,
    expenses_usdt: 2.2,
    real_profit_usdt: 28.13,
  })
  expect(by_category).toEqual([
    { category: 'Dulces', total_usdt: 45 },
    { category: 'Envíos y otros cargos', total_usdt: 2.2 },
  ])
  // The discount of 5 lowers the cakes' gross from 50 to 45. Candles given away at no price still
  // cost 4 × 0.10, so their row shows a loss.
  expect((await read('reports/sales/by-product')).products).toMatchObject([
    { product_sku: 'TZ-1', units_sold: 5, gross_usdt: 45, cost_usdt: 13.3, profit_usdt: 31.7 },
    { units_sold: 4, gross_usdt: 0, cost_usdt: 0.4, profit_usdt: -0.4 },
  ])
  expect((await read('reports/expenses/by-category')).categories).toEqual([
    { category: 'Delivery', total_usdt: 2.2 },
  ])
  const { orders } = await read('economy/orders-for-report')
  // The report also lists the refunded and the cancelled order, which `isSale` drops.
  const sales: StoredOrder[] = orders.filter(isSale)
  const paidBy = (method: 'cash_usdt' | 'fires') =>
    sumOf(sales, ({ payment_method }) => payment_method[method] ?? 0)
  // Cash is 10 + 15 + 12.20 = 37.20; the other 10 of the 47.20 came as 1000 Fires.
  expect([totalOf(sales), paidBy('cash_usdt'), paidBy('fires')]).toEqual([47.2, 37.2, 1000])
  const { session } = await call('luis', `POST /store/${id}/cash/close`)
  expect(session).toMatchObject({
    closing_totals: { usdt: 47.2 },
    payment_breakdown: { cash_usdt: 37.2, fires: 1000 },
  })
})

test("wages and the subscription are expenses; a commission paid together with it isn't counted again", async () => {
  const account = world.storeAccounts[id]!
  Object.assign(world, { orders: [], purchases: [], expenses: [] })
  // The account is changed in place, as `account` is read again below. Emptying its transactions
  // removes older fares and subscriptions from the expenses.
  Object.assign(account, { balance: 12_449, transactions: [] })
  world.stores.find((store) => store.id === id)!.subscription_status = 'inactive'
  const pay = () => call('luis', `POST /store/${id}/subscription/pay`)
  // One Fire short, the payment must be refused and take nothing. The array is evaluated from left
  // to right, so the balance is read after the attempt.
  expect([await pay(), account.balance]).toEqual([
    expect.objectContaining({ refused: 400 }),
    12_449,
  ])
  account.balance += 1
  await pay()
  expect(account.balance).toBe(0)

  const books = `/store/${id}/accounting`
  await call('luis', `PATCH ${books}/payroll-periods/espiga-payroll`, { status: 'closed' })
  const figures = async () => {
    const { kpis } = await read('economy/summary')
    const { categories } = await read('reports/expenses/by-category')
    return [kpis.expenses_usdt, kpis.real_profit_usdt, categories]
  }
  const year = { category: 'Suscripción', total_usdt: 120 }
  // Wages of 320 and the subscription's 120 make 440. With no sales, the profit is the same sum
  // below zero. The commission settled with the subscription adds nothing here.
  expect(await figures()).toEqual([440, -440, [{ category: 'Nómina', total_usdt: 320 }, year]])

  // Looks up the newest entry at each call, so closing the payroll must be the last thing booked
  // before the first one. The second call then reverses the reversal, which makes the payroll
  // count again.
  const reverseLast = () =>
    call('luis', `POST ${books}/journal-entries/${world.journal.at(-1)!.id}/reverse`, {
      reason: 'Error',
    })
  const payroll = async () => (await call('luis', `GET ${books}/payroll-periods`))[0].status
  await reverseLast()
  expect([await payroll(), ...(await figures())]).toEqual(['reversed', 120, -120, [year]])
  await reverseLast()
  expect([await payroll(), (await figures())[0]]).toEqual(['closed', 440])
})

test('one medicine bought in two boxes at different costs counts at their average cost', async () => {
  // Batches go too, since `unitCostsOf` ranks them together with purchases and takes the newest
  // cost.
  Object.assign(world, { purchases: [], batches: [] })
  const [medicine] = world.stores.find((store) => store.id === id)!.products
  const box = { product_id: medicine!.id, quantity: 10 }
  await call('luis', `POST /store/${id}/inventory/purchases`, {
    items: [
      { ...box, unit_cost_usdt: 10, total_cost_usdt: 100 },
      { ...box, quantity: 30, unit_cost_usdt: 12, total_cost_usdt: 360 },
    ],
  })
  // (10 × 10 + 30 × 12) / 40 = 11.50, where a plain average of the two costs would give 11. The
  // moment asked for must not precede the purchase, or its cost would be only a fallback.
  expect(unitCostsOf(world, id)(medicine!.id, new Date().toISOString())).toBe(11.5)
})

test('a product used by an option leaves the stock by weight, and counts as a cost', async () => {
  Object.assign(world, { orders: [], purchases: [] })
  const { products } = world.stores.find((store) => store.id === id)!
  const [loaf] = products
  // The product's editor saves no unit here.
  products.push({ ...loaf!, id: 'queso', name: 'Queso', unit: null, stock: 2, modifiers: [] })
  // The quantity is text and in grams, while the stock is counted in kilos.
  const uses = { linked_product_id: 'queso', linked_product_qty: '50', linked_product_unit: 'g' }
  loaf!.modifiers = [{ id: 'con-queso', name: 'Con queso', ...uses }]
  await call('luis', `POST /store/${id}/inventory/purchases`, {
    items: [
      { product_id: 'queso', quantity: 1, unit_cost_usdt: 8, total_cost_usdt: 8 },
      { product_id: loaf!.id, quantity: 10, unit_cost_usdt: 0.3, total_cost_usdt: 3 },
    ],
  })
  const line = { product_id: loaf!.id, doc_forms: [], modifiers: loaf!.modifiers }
  await call('luis', 'POST /store/order/create', {
    store_id: id,
    items: [{ ...line, quantity: 2 }],
    type: 'pickup',
    payment_method: { source: 'pos', cash_usdt: '20' },
  })
  // 2 in stock + 1 bought - 2 loaves × 0.05 = 2.9.
  expect(products.find((product) => product.id === 'queso')!.stock).toBe(2.9)

  // Deleting a product doesn't change past profits.
  await call('luis', `POST /store/${id}/products/bulk-delete`, { product_ids: ['queso'] })
  // Two loaves at 0.30 and 0.1 kg of cheese at 8 make 0.60 + 0.80 = 1.40.
  expect((await read('economy/summary')).kpis.cogs_usdt).toBe(1.4)
})

test('a purchase paid in April is a debt on March 31, and its unpaid rest is one in April too', async () => {
  const [purchase] = world.purchases
  const [payment] = purchase!.payments
  // Needs a purchase with at least one payment. Keeping just that one makes the sum paid in April
  // equal its amount.
  world.purchases = [
    {
      ...purchase!,
      invoice_date: '2025-03-31',
      payments: [{ ...payment!, paid_at: '2025-04-01' }],
    },
  ]
  const owedOn = async (day: string) =>
    (await read(`financial/balance?as_of=${day}`)).totals.liabilities_usdt
  const { total, outstanding } = balanceOf(world.purchases[0]!)
  expect([await owedOn('2025-03-31'), await owedOn('2025-04-01')]).toEqual([total, outstanding])

  const { kpis } = await read('economy/summary?from=2025-04-01&to=2025-04-30')
  // The invoice's date leaves the purchase out of April's purchases, yet its debt carries over and
  // its payment falls within the month.
  expect(kpis).toMatchObject({
    purchases_total_usdt: 0,
    payables_outstanding_usdt: outstanding,
    payables_paid_usdt: payment!.amount_usdt,
  })
})

test('a payment in March for goods that came in April counts in March', async () => {
  const [purchase] = world.purchases
  const [payment] = purchase!.payments
  world.purchases = [
    {
      ...purchase!,
      invoice_date: '2025-04-02',
      payments: [{ ...payment!, paid_at: '2025-03-30' }],
    },
  ]
  const paidIn = async (query: string) =>
    (await read(`economy/summary?${query}`)).kpis.payables_paid_usdt
  // `payablesOf` collects payments from all purchases, not just those already invoiced by the end
  // of the period; otherwise March would show 0.
  expect([
    await paidIn('from=2025-03-01&to=2025-03-31'),
    await paidIn('from=2025-04-01&to=2025-04-30'),
  ]).toEqual([payment!.amount_usdt, 0])
})

// The last column is the debt on the invoice's day. A part payment of 4 leaves the whole 10 owed
// then, not 6, because it counts from a later day.
test.each([
  ['in full was no debt', 10, 0],
  ['in part was one', 4, 10],
])('a purchase that is entered late and paid %s', async (_, amount_original, owed) => {
  world.purchases = []
  const [loaf] = world.stores.find((store) => store.id === id)!.products
  const path = `POST /store/${id}/inventory/purchases`
  const { invoice } = await call('luis', path, {
    invoice_date: '2025-03-31',
    items: [{ product_id: loaf!.id, quantity: 1, unit_cost_usdt: 10, total_cost_usdt: 10 }],
  })
  // No date is sent with the payment, so the backend decides on which day it counts.
  const payments = [{ method: 'cash_usdt', currency: 'usdt', amount_original }]
  await call('luis', `${path}/${invoice.id}/payments`, { payments })
  const { totals } = await read('financial/balance?as_of=2025-03-31')
  expect(totals.liabilities_usdt).toBe(owed)
})
