/*
 * Runs a store's customer register through the backend's own routes, with a fresh world for each
 * run. The first test promises a discount to a phone at the till and checks that the online
 * account behind that phone gets it, in three orders of events. The second enters the same person
 * repeatedly and checks when that corrects the entry and when it is refused.
 */
import { expect, test } from 'vitest'
import { ONE_TIME_CODE } from '../accounts/signIn.ts'
import { ownBackend } from '../server/ownBackend.ts'
import { PASSWORD, PEOPLE, STORES } from '../server/people.ts'
import { userIn } from '../server/users.ts'

const STORE = `/store/${STORES.espiga.id}`
const ENTERED = { ci_prefix: 'V', ci_number: '9876543', full_name: 'Bodega La Fe', email: '' }

test.each([
  'the till enters them first',
  'they buy online first',
  'their number has changed since',
])(
  'a customer gets the discount that the till has promised to their phone, when %s',
  async (when) => {
    const { world, call } = await ownBackend()
    const grocer = userIn(world, PEOPLE.miguel.id)!
    // Changes the user inside the world, so the backend sees the verified phone too. The local
    // phone is reassigned when the number changes.
    let { phone } = Object.assign(grocer, { phone: '+584145001001', is_phone_verified: true })
    // The grocer must start without an entry in the register, or the cases would not differ in who
    // comes first.
    world.storeCustomers = world.storeCustomers.filter(({ user_id }) => user_id !== grocer.id)
    const buy = async () =>
      (
        await call('miguel', 'POST /store/order/create', {
          store_id: STORES.espiga.id,
          items: [{ product_id: 'espiga-canilla', quantity: 10, modifiers: [], doc_forms: [] }],
          type: 'pickup',
          payment_method: { source: 'storefront', cash_usdt: '50' },
        })
      ).order.total_usdt
    const { price_usdt } = world.stores
      .find(({ id }) => id === STORES.espiga.id)!
      .products.find(({ id }) => id === 'espiga-canilla')!
    // Only 'they buy online first' matches, as 'their' doesn't start with 'they'. There is no tier
    // yet, so ten units cost the full price.
    if (when.startsWith('they')) expect(await buy()).toBeCloseTo(Number(price_usdt) * 10)
    const { id: tier_id } = await call('luis', `POST ${STORE}/customer-tiers`, {
      name: 'Bodegas',
      discount_percentage: 20,
    })
    const entered = await call('luis', `POST ${STORE}/customers`, { ...ENTERED, phone })
    // The id in the answer to an entry is the register's user_id, which is what user_ids expects.
    await call('luis', `POST ${STORE}/customers/bulk-tier`, { tier_id, user_ids: [entered.id] })
    if (when.startsWith('their')) {
      phone = '+584245002002'
      await call('miguel', `POST /profile/${grocer.id}/check-password`, { password: PASSWORD })
      await call('miguel', 'POST /auth/otp/phone/request', { phone })
      await call('miguel', 'POST /auth/otp/phone/verify', { phone, code: ONE_TIME_CODE })
    }

    // Ten units less 20 % cost as much as eight: 10 × (1 − 0.20) = 8.
    expect(await buy()).toBeCloseTo(Number(price_usdt) * 8)
    // The till's sale was set aside before the customer bought online.
    const { order } = await call('sofia', 'POST /store/order/create', {
      store_id: STORES.espiga.id,
      items: [{ product_id: 'espiga-canilla', quantity: 10, modifiers: [], doc_forms: [] }],
      type: 'dine_in',
      customer_id: entered.id,
      payment_method: { source: 'pos', cash_usdt: '50' },
    })
    expect(order.total_usdt).toBeCloseTo(Number(price_usdt) * 8)
    expect(order.customer_id, 'the invoice is in the customer’s account').toBe(grocer.id)
    const register = await call('luis', `GET ${STORE}/customers`)
    const theirs = register.filter((one: { phone: string }) => one.phone === phone)
    // One row must match, so the entry and the account have not become two customers. The count is
    // 1 although online orders were placed as well, so placing an order is not enough to be
    // counted.
    expect(theirs).toMatchObject([
      {
        user_id: grocer.id,
        full_name: 'Bodega La Fe',
        discount_percentage: 20,
        orders_count: 1,
      },
    ])
    // The document and part of the entered name come from the register, the display name from the
    // account. Each must find the person once.
    for (const text of ['9876543', 'bodega la', String(grocer.display_name)]) {
      const found = await call('luis', `GET ${STORE}/customers/search?q=${text}`)
      expect(found, text).toMatchObject([{ id: grocer.id, discount_percentage: 20 }])
    }
  },
)

test('a customer entered with a wrong digit is corrected by entering them again, also in their open orders', async () => {
  const { call } = await ownBackend()
  const enter = (typed: object) =>
    call('sofia', `POST ${STORE}/customers`, { ...ENTERED, phone: '+584145001001', ...typed })
  const { id } = await enter({})
  const { order } = await call('sofia', 'POST /store/order/create', {
    store_id: STORES.espiga.id,
    items: [{ product_id: 'espiga-canilla', quantity: 1, modifiers: [], doc_forms: [] }],
    type: 'dine_in',
    customer_id: id,
    delivery_info: { customer: { name: 'Bodega La Fe', phone: '+584145001001' } },
    payment_method: { source: 'pos', cash_usdt: '5' },
  })
  // Name and document are the same and only the phone differs, so the entry is corrected and keeps
  // its id.
  expect(await enter({ phone: '+584145001002' })).toMatchObject({ id, phone: '+584145001002' })
  const invoice = await call(
    'sofia',
    `GET /store/order/${STORES.espiga.id}/invoice/${order.invoice_number}`,
  )
  expect(invoice.order.customer.phone).toBe('+584145001002')
  // A document that belongs to another customer is refused.
  expect(await enter({ full_name: 'Ana', phone: '+584145001003' })).toMatchObject({ refused: 409 })
  // Without a phone nothing counts as a correction, so the document collides with the entry that
  // already has it.
  expect(await enter({ phone: '' })).toMatchObject({ refused: 409 })
})
