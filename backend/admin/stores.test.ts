/*
 * Checks the rules for store settings through real calls to one backend, and reads or edits its
 * world directly where a call wouldn't show enough. The tests share that backend and run in order,
 * so each starts with what the earlier ones left. That is why the level goes back to 3 and the job
 * is made active again at the end of the second test. A new test should restore what it changes in
 * the same way.
 */
import { expect, test } from 'vitest'
import { garageStoreId } from '../market/garageSeed.ts'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES, walletOf } from '../server/people.ts'
import { accountOf } from '../store/storeMoney.ts'

const { world, call } = await ownBackend()
const ESPIGA = `/store/${STORES.espiga.id}`

test('the platform sets the terms of a store, and only its owner the subscription', async () => {
  // The caller is a parameter because the same address gives different answers to the store's
  // owner, an administrator and the platform's owner.
  const change = (who: PersonName, settings: object) =>
    call(who, `PATCH ${ESPIGA}/settings`, settings)
  expect(await change('luis', { commission_percentage: 0 })).toMatchObject({ refused: 403 })
  // An owner may change this field, as it isn't one of the restricted ones. The commission in the
  // call before is.
  expect(await change('luis', { public_info: 'Abrimos a las seis' })).toEqual({ success: true })
  expect(await change('admin', { subscription_status: 'inactive' })).toMatchObject({ refused: 403 })
  expect(await change('admin', { level: 4 })).toMatchObject({ refused: 400 })
  await change('admin', { commission_percentage: 4 })
  // This sends the same 4% again, and the hidden flag is repeated below as well. Neither repeat
  // may send a message, so six accepted changes by the platform leave only four.
  await change('admin', { commission_percentage: 4, description: 'Pan' })
  await change('admin', { is_hidden: true })
  await change('admin', { is_hidden: true, description: 'Pan' })
  await change('admin', { is_hidden: false })
  await change('mavo', { subscription_status: 'inactive' })
  const told = world.inboxMessages.filter(({ user_id }) => user_id === PEOPLE.luis.id)
  // The newest message comes first: the subscription was changed last and heads the list, while
  // the commission, changed first, ends it.
  expect(told.map(({ content }) => content)).toEqual([
    expect.stringMatching(/^No recibe pedidos\. /),
    'Los clientes la encuentran de nuevo en el Market.',
    'Los clientes no la encuentran en el Market. Si es un error, escribe a soporte.',
    'Es ahora del 4% de cada venta. Antes era del 3%.',
  ])
  // Level 3 shows that the refused level 4 left nothing behind.
  expect(world.stores[0]).toMatchObject({
    commission_percentage: 4,
    subscription_status: 'inactive',
    level: 3,
  })
  await call('luis', `POST ${ESPIGA}/subscription/pay`)
  // The filtered list holds the same message objects as the world, so the change made by the
  // payment shows here without filtering again.
  expect(told[0]!.is_read, 'the message that the store is inactive').toBe(true)

  // An administrator may own a store as well.
  world.staff.push({ ...world.staff[0]!, id: 'staff-admin', user_id: PEOPLE.admin.id })
  // The administrator is now on the staff of this store. Going from 4 to 0 is refused as a new
  // share, while 4 again is no change and lets the level through.
  expect(await change('admin', { commission_percentage: 0 })).toMatchObject({ refused: 409 })
  expect(await change('admin', { commission_percentage: 4, level: 2 })).toEqual({ success: true })
})

test('the level of a store decides whether its staff can pay and play', async () => {
  const setLevel = (level: number) => call('admin', `PATCH ${ESPIGA}/settings`, { level })
  // Each transfer gets a new operation id, so a later one can't be taken for a repeat of the
  // refused one.
  const send = () =>
    call('luis', 'POST /economy/transfer', {
      to_wallet_id: walletOf(PEOPLE.maria.id),
      amount: 1,
      client_operation_id: crypto.randomUUID(),
    })
  const join = (where = 'roulette/join/640271') => call('luis', `POST /${where}`, { mode: '1v1' })
  await setLevel(1)
  expect(await send()).toMatchObject({ refused: 403, store_level: 1 })
  // Level 1 stops payments, not reading: the balance must still be available.
  expect(await call('luis', 'GET /economy/balance')).not.toHaveProperty('refused')
  // A refused order leaves the stock as it was.
  const loaf = world.stores[0]!.products.find(({ id }) => id === 'espiga-canilla')!
  const order = {
    store_id: STORES.espiga.id,
    items: [{ product_id: loaf.id, quantity: 1, modifiers: [], doc_forms: [] }],
    type: 'pickup',
    payment_method: { source: 'storefront', fires: 80 },
  }
  expect(await call('luis', 'POST /store/order/create', order)).toMatchObject({ refused: 403 })
  expect(loaf.stock).toBe(40)
  await setLevel(2)
  expect(await send()).not.toHaveProperty('refused')
  // An undefined entry makes join use its default, the roulette room, so three kinds of game are
  // tried at level 2.
  for (const where of [undefined, 'tictactoe/matchmaking/join', 'moba/matchmaking/join']) {
    expect(await join(where), where).toMatchObject({ refused: 403, store_level: 2 })
  }
  await setLevel(3)
  expect(await join()).not.toHaveProperty('refused')
  await setLevel(1)
  const job = world.staff.find(({ user_id }) => user_id === PEOPLE.luis.id)!
  // The store is still at level 1 here. The transfer passes only because the job is off, which
  // shows that the limit comes with the job and not with the person.
  job.is_active = false
  expect(await send(), 'a former employee can use their own Fires').not.toHaveProperty('refused')
  job.is_active = true
  await setLevel(3)
})

test('a new store delivers once it has an address and can pay a driver', async () => {
  const { id } = await call('admin', 'POST /store/create', { name: 'Bodega', slug: 'bodega' })
  const delivers = async (slug = 'bodega') =>
    (await call('maria', `GET /store/by-slug/${slug}`)).can_do_delivery
  const places = [
    { address: 'Chacao', maps_url: null },
    // A place shared from a phone has no coordinates.
    { address: null, maps_url: 'https://maps.app.goo.gl/x1' },
  ]
  // The same places are tried with an empty account and with 1000, so the address alone is shown
  // not to be enough.
  for (const balance of [0, 1000]) {
    accountOf(world, id).balance = balance
    // Clearing the place first matters in the second round: without it the store would still have
    // the link from the first round, and the false below would fail.
    const location_patch = { address: null, maps_url: null }
    await call('admin', `PATCH /store/${id}/settings`, { location_patch })
    expect(await delivers()).toBe(false)
    for (const place of places) {
      await call('admin', `PATCH /store/${id}/settings`, { location_patch: place })
      expect(await delivers()).toBe(balance > 0)
    }
  }
  expect(await delivers('el-conuco'), 'a store of the seed').toBe(true)
})

test('a hidden garage sale sells to nobody, a hidden store to everybody with its link', async () => {
  const valerias = garageStoreId(PEOPLE.valeria.id)
  const buy = (store_id: string, product_id: string) =>
    call('maria', 'POST /store/order/create', {
      store_id,
      items: [{ product_id, quantity: 1, modifiers: [], doc_forms: [] }],
      type: 'pickup',
      payment_method: { source: 'storefront', fires: 80 },
    })
  for (const id of [valerias, STORES.espiga.id]) {
    await call('admin', `PATCH /store/${id}/settings`, { is_hidden: true })
  }
  const { results } = await call('maria', 'GET /communities/lobby?type=')
  // Both hidden stores are gone, and only the other neighbour's garage sale is left. Sets are
  // compared because one store can give several results.
  expect(new Set(results.map((one: { store_id: string }) => one.store_id))).toEqual(
    new Set([garageStoreId(PEOPLE.miguel.id)]),
  )
  // The page of a hidden garage sale still answers, but with no products.
  expect((await call('maria', `GET /store/by-slug/store-${valerias}`)).products).toEqual([])
  expect(await buy(valerias, 'garaje-bicicleta')).toMatchObject({
    refused: 400,
    error: 'Ya no está disponible: Bicicleta rin 26',
  })
  // The other store is hidden too, yet the same kind of order succeeds.
  expect(await buy(STORES.espiga.id, 'espiga-canilla')).toHaveProperty('order')
})
