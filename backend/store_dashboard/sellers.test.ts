/*
 * Plays through a field seller's work by way of the routes: the shops they sell to, their orders
 * and commissions, and the messages that people get about them. `call` takes who is asking and a
 * method with its path, and gives the answer, or `refused` with the status. The tests share one
 * `world` and run in order, so clients, orders and staff of one are still there in the next. The
 * last test takes away the rights of `luis`, so a test that needs them has to come before it.
 */
import { expect, test } from 'vitest'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, STORES } from '../server/people.ts'
import { userIn } from '../server/users.ts'

const { world, call } = await ownBackend()
const CLIENTS = `/store/${STORES.espiga.id}/seller/clients`

test("a field seller's deleted client comes back with their orders when entered again", async () => {
  const shop = {
    phone: '+584125550102',
    store_name: 'Abasto Central',
    location: { address: 'Calle 5' },
  }
  const { client } = await call('luis', `POST ${CLIENTS}`, shop)
  // A shop that is still on the list is refused as a duplicate. This shows that the later success
  // comes from the deletion, not from an entry that overwrites.
  expect(await call('luis', `POST ${CLIENTS}`, shop)).toMatchObject({ refused: 409 })
  await call('luis', `POST /store/${STORES.espiga.id}/seller/orders`, {
    offline_client_id: client.id,
    items: [{ product_id: 'espiga-canilla', quantity: 1 }],
    type: 'pickup',
    notes: 'Entregar en: Calle 5\nAntes de las 10',
  })
  await call('luis', `DELETE ${CLIENTS}/${client.id}`)

  // The same phone with another name has to bring back the old record: the same id, the new name,
  // and its one order still counted.
  await call('luis', `POST ${CLIENTS}`, { ...shop, store_name: 'Abasto Nuevo' })
  const { clients } = await call('luis', `GET ${CLIENTS}?search=abasto`)
  expect(clients).toMatchObject([{ id: client.id, store_name: 'Abasto Nuevo', order_count: 1 }])
  const corrected = { phone: '+584125550199', location: { address: 'Calle 15' } }
  // A correction has to reach the open order too. In its notes only the line with the address
  // changes; what was written below it stays.
  await call('luis', `PUT ${CLIENTS}/${client.id}`, { ...shop, ...corrected })
  expect(world.orders.at(-1), 'the open order’s phone and address').toMatchObject({
    invoice: { customer: { phone: '+584125550199' } },
    notes: 'Entregar en: Calle 15\nAntes de las 10',
  })
  // Puts the first phone back, so that the client deleted next holds the number to which the
  // mistyped one is corrected.
  await call('luis', `PUT ${CLIENTS}/${client.id}`, shop)

  await call('luis', `DELETE ${CLIENTS}/${client.id}`)
  const mistyped = { ...shop, phone: '+584125550120' }
  const { client: other } = await call('luis', `POST ${CLIENTS}`, mistyped)
  // Correcting a phone to that of a deleted client must not be refused as a duplicate. The check
  // covers the shop's details, not which id remains.
  const { client: second } = await call('luis', `PUT ${CLIENTS}/${other.id}`, shop)
  expect(second).toMatchObject(shop)
})

test('a field seller earns their share of an order, also after the till has corrected it', async () => {
  const store = `/store/${STORES.espiga.id}`
  const owed = () => world.storeAccounts[STORES.espiga.id]!.owedToSellers
  // A copy, as the backend may change the record in place, and `before` would then change with it.
  const before = { ...owed() }
  const { order } = await call('luis', `POST ${store}/seller/orders`, {
    offline_client_id: 'shop-1',
    items: [{ product_id: 'espiga-panjamon', quantity: 10 }],
    type: 'pickup',
  })
  // The shop orders two more by phone, and pays at the counter.
  const sell = async (quantity: number, corrects: number) =>
    (
      await call('sofia', 'POST /store/order/create', {
        store_id: STORES.espiga.id,
        items: [{ product_id: 'espiga-panjamon', quantity, modifiers: [], doc_forms: [] }],
        type: 'dine_in',
        payment_method: { source: 'pos', cash_usdt: '200', meta: { corrects } },
      })
    ).order
  // Each sale is voided only after its correction exists, so the chain of 10, 11 and 12 units is
  // never broken: the void finds an invoice that takes over from it.
  const undo = (id: string) =>
    call('luis', `POST /store/order/${id}/credit-note`, { reason: 'Otra cantidad' })
  const second = await sell(11, order.invoice_number)
  await undo(order.id)
  const { total_usdt } = await sell(12, second.invoice_number)
  await undo(second.id)

  const earned = await call('luis', `GET ${store}/seller/commissions`)
  // Of the three invoices only the last may count, with a twentieth of its total: 60 would earn 3.
  expect(earned).toMatchObject({
    total_orders: 1,
    total_commission_usdt: total_usdt / 20,
    top_clients: [{ total_usdt }],
  })
  // Compares the whole record: the other sellers' sums stay as they were, and `luis` is owed
  // exactly what the report says, with nothing left over from the voided invoices.
  expect(owed()).toEqual({ ...before, [PEOPLE.luis.id]: earned.total_commission_fires })
})

test("a field seller, and a shop with an account, read what becomes of the shop's order", async () => {
  const store = `/store/${STORES.espiga.id}`
  const items = [{ product_id: 'espiga-canilla', quantity: 10 }]
  // Uses `client`, which is declared further down. That works only because the first call comes
  // after that line.
  const order = async () =>
    (
      await call('miguel', `POST ${store}/seller/orders`, {
        offline_client_id: client.id,
        items,
        type: 'pickup',
      })
    ).order
  // Makes `miguel` a field seller with the rights of `luis`. The spread makes a new record, so
  // setting `user_id` on it next doesn't change the one it was copied from.
  world.staff.push({ ...world.staff.find(({ user_id }) => user_id === PEOPLE.luis.id)!, id: 'm' })
  world.staff.at(-1)!.user_id = PEOPLE.miguel.id
  // The shop is entered with the phone of `rosa`'s account, and she then gets messages about
  // orders that `miguel` enters for it.
  const { phone } = userIn(world, PEOPLE.rosa.id)!
  const { client } = await call('miguel', `POST ${CLIENTS}`, { phone, store_name: 'Abasto Rosa' })
  // Takes the first match and is expected to give the latest message, so it relies on the inbox
  // having the newest first.
  const heard = (who: 'miguel' | 'rosa') =>
    world.inboxMessages.find(({ user_id }) => user_id === PEOPLE[who].id)!

  const first = await order()
  await call('luis', `POST /store/order/${first.id}/status`, { status: 'ready' })
  expect(heard('miguel').title).toMatch(/tiene listo el pedido de Abasto Rosa$/)
  expect(heard('rosa').title).toMatch(/^Tu pedido #.* está listo$/)
  await call('luis', `POST /store/order/${first.id}/status`, { status: 'cancelled' })
  expect(heard('miguel').title).toMatch(/canceló el pedido de Abasto Rosa$/)
  expect(heard('rosa').title).toMatch(/canceló tu pedido #/)

  const second = await order()
  await call('sofia', 'POST /store/order/create', {
    store_id: STORES.espiga.id,
    items: [{ ...items[0], modifiers: [], doc_forms: [] }],
    type: 'dine_in',
    payment_method: {
      source: 'pos',
      cash_usdt: '8',
      meta: { corrects: second.invoice_number },
    },
  })
  // The correction already exists when the order is voided, so the seller reads that the order was
  // corrected and what its new number is, not that it was cancelled.
  await call('luis', `POST /store/order/${second.id}/credit-note`, { reason: 'Otra cantidad' })
  expect(heard('miguel')).toMatchObject({
    title: expect.stringMatching(/corrigió el pedido de Abasto Rosa$/),
    content: expect.stringContaining('Ahora es el #'),
  })
})

test('the order history names the correction of each invoice, paid or not, for staff who may void', async () => {
  const store = `/store/${STORES.espiga.id}`
  const { order: first } = await call('luis', `POST ${store}/seller/orders`, {
    offline_client_id: 'shop-2',
    items: [{ product_id: 'espiga-canilla', quantity: 30 }],
    type: 'pickup',
  })
  await call('luis', `POST /store/order/${first.id}/status`, { status: 'completed' })
  // Sofía takes back unsold goods. She may charge, but not void.
  const takeBack = async (quantity: number, corrects: number, cash_usdt?: string) =>
    (
      await call('sofia', 'POST /store/order/create', {
        store_id: STORES.espiga.id,
        items: [{ product_id: 'espiga-canilla', quantity, modifiers: [], doc_forms: [] }],
        type: 'dine_in',
        payment_method: { source: 'pos', cash_usdt, meta: { corrects } },
      })
    ).order
  // No cash is given here, so the chain of 30, 24, 20 and 18 units has an unpaid correction as
  // well as paid ones.
  const owed = await takeBack(24, first.invoice_number)
  const paid = await takeBack(20, owed.invoice_number, '200')
  const last = await takeBack(18, paid.invoice_number, '200')

  const { rows } = await call('luis', `GET /store/order/${STORES.espiga.id}/orders/history`)
  // Looks rows up by number, so their order doesn't matter, but all four invoices must be on the
  // page that is returned.
  const next = (number: number) =>
    rows.find((row: { invoice_number: number }) => row.invoice_number === number).corrected_by
  // Each invoice names the one that directly follows it, not the end of the chain, and the last
  // names none.
  expect([first, owed, paid, last].map(({ invoice_number }) => next(invoice_number))).toEqual([
    owed.invoice_number,
    paid.invoice_number,
    last.invoice_number,
    undefined,
  ])
})

test("a store's new owner finds the shops that it sells to, but not the former seller's earnings", async () => {
  const { order } = await call('luis', `POST /store/${STORES.espiga.id}/seller/orders`, {
    offline_client_id: 'shop-1',
    items: [{ product_id: 'espiga-canilla', quantity: 10 }],
    type: 'pickup',
  })
  // This is the live record, not a copy: the changes to it below take effect in the backend at
  // once.
  const seller = world.staff.find(({ user_id }) => user_id === PEOPLE.luis.id)!
  // Has to be copied before the role changes below, so that the new owner gets the full rights.
  world.staff.push({ ...seller, id: 'buyer', user_id: PEOPLE.teresa.id })
  const shops = async () => (await call('teresa', `GET ${CLIENTS}`)).clients.length
  // While the former owner can still work as a field seller, the shops stay theirs and the new
  // owner sees none.
  expect(await shops()).toBe(0)
  // Luis sold the store, and stays for a month at the till.
  Object.assign(seller, { role: 'seller', permissions: ['store.pos.access'] })
  expect(await shops()).toBeGreaterThan(1)
  // The order was entered by `luis`, but the news of it now goes to the person who has taken over
  // the shops.
  await call('sofia', `POST /store/order/${order.id}/status`, { status: 'cancelled' })
  const heard = world.inboxMessages.find(({ user_id }) => user_id === PEOPLE.teresa.id)!
  expect(heard.title).toMatch(/canceló el pedido de Bodega Doña Carmen$/)
  // Leaving altogether must give the same result as staying with fewer rights.
  seller.is_active = false
  expect(await shops()).toBeGreaterThan(1)
  // Only the shops pass on: commissions stay with whoever made the sales, so the new owner starts
  // from zero.
  expect(await call('teresa', `GET /store/${STORES.espiga.id}/seller/commissions`)).toMatchObject({
    total_orders: 0,
    total_commission_usdt: 0,
  })
})
