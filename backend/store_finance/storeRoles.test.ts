/*
 * Checks who may change roles, offers and settings, and which inbox messages follow. Requests go
 * through call under a person's name, and the tests read the outcome from the answer or directly
 * from world. Within a test the order of calls matters, as each expectation builds on the state
 * left by the calls before it. The tests on payment accounts count unread messages only, so a
 * message that has ended drops out of the count.
 */
import { expect, test } from 'vitest'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'
import { hoursAgo } from '../server/storeDays.ts'
import { line } from '../store/ownBakery.ts'

const { world, call } = await ownBackend()
const assign = (by: PersonName, to: PersonName, role_key: string) =>
  call(by, `POST /store/${STORES.espiga.id}/roles/assign`, { user_id: PEOPLE[to].id, role_key })
/**
 * Finds the person's first staff record in any store, and throws if there is none.
 */
const roleOf = (name: PersonName) =>
  world.staff.find(({ user_id }) => user_id === PEOPLE[name].id)!.role

test("only an owner can give or take away the owner's role", async () => {
  // As an admin sofia may manage settings, so the refusals below come from the rule about owners
  // and not from a missing right.
  await assign('luis', 'sofia', 'admin')
  expect(await assign('sofia', 'sofia', 'owner')).toMatchObject({ refused: 403 })
  expect(await assign('sofia', 'luis', 'seller')).toMatchObject({ refused: 403 })
  expect([roleOf('luis'), roleOf('sofia')]).toEqual(['owner', 'admin'])
  // Sofia has to become an owner first, as the store can't lose its only one.
  await assign('luis', 'sofia', 'owner')
  await assign('sofia', 'luis', 'seller')
  expect([roleOf('luis'), roleOf('sofia')]).toEqual(['seller', 'owner'])
})

test('somebody new at the desk gets one message each for the order and the delivery that wait there', async () => {
  await assign('luis', 'sofia', 'seller')
  await call('maria', 'POST /store/order/create', {
    store_id: STORES.espiga.id,
    items: [line('espiga-canilla')],
    type: 'pickup',
    payment_method: { source: 'storefront', cash_usdt: 1 },
  })
  // Counts sofia's messages of each kind, read or not, so repeats show up even after she has read
  // the first.
  const told = () =>
    ['Nuevo pedido #', 'Entregaron un pedido de'].map(
      (news) =>
        world.inboxMessages.filter(
          ({ user_id, title }) => user_id === PEOPLE.sofia.id && title.startsWith(news),
        ).length,
    )
  expect(told()).toEqual([0, 0])
  // An old order that the store never completed brings no message.
  world.orders.push({ ...world.orders.at(-1)!, id: 'old', created_at: hoursAgo(8 * 24) })
  await assign('luis', 'sofia', 'manager')
  // With the messages read, a check for unread ones alone would not prevent a repeat. The move
  // from manager to admin must still bring nothing new.
  for (const message of world.inboxMessages) message.is_read = true
  await assign('luis', 'sofia', 'admin')
  expect(told()).toEqual([1, 1])
  const job = { user_id: PEOPLE.sofia.id, store_id: STORES.espiga.id, role: 'admin' }
  // Removal goes by the id of the staff record, so it is looked up by user first.
  const [{ id }] = await call('admin', `GET /admin/store-staff/user/${job.user_id}`)
  await call('admin', `DELETE /admin/store-staff/${id}`)
  await call('admin', 'POST /admin/store-staff/assign', job)
  expect(told(), 'removed by mistake, and back').toEqual([2, 2])
  await assign('luis', 'sofia', 'marketing')
  await assign('luis', 'sofia', 'manager')
  // Two changes of role raise each count by just one.
  expect(told(), 'back from another role').toEqual([3, 3])
})

test('staff who see the marketing tab can use it', async () => {
  await assign('luis', 'sofia', 'marketing')
  const store = `/store/${STORES.espiga.id}`
  // Gives the status of a refusal, or undefined when the request is accepted.
  const write = async (request: string, body: object) =>
    (await call('sofia', request, body)).refused
  const offer = { title: 'Cachitos', product_id: world.stores[0]!.products[0]!.id }
  const { id } = await call('sofia', `POST /gran-tarvo-offers${store}`, offer)
  expect(await write(`PATCH /gran-tarvo-offers/${id}`, { is_active: false })).toBeUndefined()
  expect(await write(`PUT ${store}/loyalty`, { loyalty_enabled: false })).toBeUndefined()
  const plan = { marketing_plan: 'Más pan' }
  expect(await write(`PATCH ${store}/settings`, { settings_patch: plan })).toBeUndefined()
  // A second key beside marketing_plan means that the request is no longer just the plan, so it
  // needs the right to manage settings.
  const more = { settings_patch: { ...plan, tables_count: 9 } }
  expect(await write(`PATCH ${store}/settings`, more)).toBe(403)
})

test('owners read which account customers pay to when one of the staff changes it', async () => {
  const { id: store_id } = STORES.espiga
  const job = { user_id: PEOPLE.sofia.id, store_id, role: 'admin' }
  await call('admin', 'POST /admin/store-staff/assign', job)
  const save = (who: 'sofia' | 'luis', instructions: string) =>
    call(who, `PATCH /store/${store_id}/settings`, {
      settings_patch: { payment_methods: { bs_transfer: { instructions } } },
    })
  // Counts unread messages in anybody's inbox that name this number, whether as the present or an
  // earlier account.
  const told = () =>
    world.inboxMessages.filter(
      ({ content, is_read }) => content.includes('0414-9990000') && !is_read,
    ).length
  await save('sofia', 'Banesco 0414-9990000')
  // Only a trailing space differs. Accounts are compared trimmed, so this is no change and brings
  // no second message.
  await save('sofia', 'Banesco 0414-9990000 ')
  expect(told()).toBe(1)
  await save('luis', 'Mercantil 0414-9990000')
  expect(told(), 'the owner’s own change ends the message').toBe(0)
  await call('admin', 'POST /admin/store-staff/assign', { ...job, role: 'owner' })
  expect(told(), 'a new owner reads the present account').toBe(1)
  // Sofia's own message about the present account ends with her change, while luis gets one that
  // lists the number under the earlier accounts. The count stays at 1, but for another message.
  await save('sofia', 'Provincial 0412-3330000')
  expect(told(), 'the other owner reads it as the earlier account').toBe(1)
  // The unread message is replaced, and its earlier accounts are carried over into the new one.
  // Otherwise the number would be lost, as it was not the account just before this change.
  await save('sofia', 'Provincial 0412-3330001')
  expect(told(), 'the earlier account is still named after a small correction').toBe(1)
})

test('an owner who changes an account reads which of their other stores still have the old one', async () => {
  const old = { payment_methods: { bs_transfer: { instructions: 'Banesco 0414-1110000' } } }
  const save = (store: { id: string }, settings_patch: object) =>
    call('daniela', `PATCH /store/${store.id}/settings`, { settings_patch })
  const told = () =>
    world.inboxMessages.filter(
      ({ title, is_read }) => title.endsWith('aún pagan a los datos de antes') && !is_read,
    )
  await save(STORES.aurora, old)
  await save(STORES.brisa, old)
  // Brisa has only now taken on this account, so no store is left with one that was given up.
  expect(told()).toEqual([])
  const now = { payment_methods: { bs_transfer: { instructions: 'Mercantil 0414-2220000' } } }
  await save(STORES.aurora, now)
  expect(told()).toMatchObject([
    { user_id: PEOPLE.daniela.id, content: expect.stringContaining('Banesco 0414-1110000') },
  ])
  // The message ends when the old account is restored, or changed in the other store as well.
  await save(STORES.aurora, old)
  expect(told()).toEqual([])
  await save(STORES.aurora, now)
  expect(told()).toHaveLength(1)
  // Brisa now matches aurora, which ends the message about brisa.
  await save(STORES.brisa, now)
  expect(told()).toEqual([])

  // When two accounts are changed, each has its message.
  const both = (bank: string, chain: string) => ({
    payment_methods: { bs_transfer: { instructions: bank }, usdt_tron: { instructions: chain } },
  })
  // Both stores start with equal accounts, so the first change in aurora leaves brisa behind on
  // the bank account only.
  for (const store of [STORES.aurora, STORES.brisa]) await save(store, both('Banco 1', 'Tron 1'))
  await save(STORES.aurora, both('Banco 2', 'Tron 1'))
  await save(STORES.aurora, both('Banco 2', 'Tron 2'))
  expect(told()).toHaveLength(2)
  // The bank account now agrees and its message ends. The one about the other account stays, as
  // messages are kept by store and payment method.
  await save(STORES.brisa, both('Banco 2', 'Tron 1'))
  expect(told()).toMatchObject([{ content: expect.stringContaining('Tron 1') }])
})
