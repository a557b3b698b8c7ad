/*
 * Tests store messaging through its requests, each test with a backend from ownBackend. Most of
 * them play a customer, such as Rosa, against Luis, who answers for La Espiga, and change the
 * world's records directly where a request would be a detour. They cover switching messages off,
 * the product search in chat, prices that come from options, and who is told of a question.
 */
import { expect, test } from 'vitest'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, STORES } from '../server/people.ts'

test('nobody can write to a store that takes no messages', async () => {
  const { call } = await ownBackend()
  // A function, because the same request is sent once with messaging off and once with it on.
  const write = () =>
    call('maria', `POST /store/messaging/${STORES.espiga.id}/customer/messages`, {
      message: 'Hola',
    })
  const setMessaging = (enabled: boolean) =>
    call('luis', `PATCH /store/${STORES.espiga.id}/settings`, {
      settings_patch: { messaging: { enabled, notify_roles: ['owner'] } },
    })
  await setMessaging(false)
  // A refusal comes back as a value with its status, so it is compared and not caught.
  expect(await write()).toMatchObject({ refused: 409 })
  await setMessaging(true)
  expect(await write()).toHaveProperty('conversation')
})

test('staff find a product by any of its words, with or without accents, and by its code', async () => {
  const { call, world } = await ownBackend()
  const product = world.stores
    .find(({ id }) => id === STORES.espiga.id)!
    .products.find(({ name }) => name === 'Cachito de jamón')!
  // Set by hand so that the search has a code to find.
  product.sku = '7591001'
  const { conversation } = await call(
    'rosa',
    `POST /store/messaging/${STORES.espiga.id}/customer/messages`,
    { message: '¿Tienen cachitos?' },
  )
  // The first term has the words in reverse order and lacks the accent of "jamón".
  for (const term of ['jamon cachito', '7591001']) {
    expect(
      await call(
        'luis',
        `POST /store/messaging/${STORES.espiga.id}/conversations/${conversation.id}/messages`,
        { message: `/SKU ${term}` },
      ),
    ).toMatchObject({ results: [{ name: 'Cachito de jamón', sku: '7591001' }] })
  }
})

test('a product priced by its options has the same price in chat, front page and shop', async () => {
  const { call, world } = await ownBackend()
  const [product] = world.stores.find(({ id }) => id === STORES.espiga.id)!.products
  const options = { '500 g': 3.75, '1 kg': 7.5 }
  // The product itself costs 0, so a price can come from the options alone.
  Object.assign(product!, {
    price_usdt: 0,
    has_modifiers: true,
    modifiers: Object.entries(options).map(([name, price_adjustment_usdt]) => ({
      id: name,
      name,
      group_name: 'Peso',
      max_selection: 1,
      price_adjustment_usdt,
    })),
  })
  const path = `POST /store/messaging/${STORES.espiga.id}`
  const { conversation } = await call('rosa', `${path}/customer/messages`, { message: 'Hola' })
  const answer = await call('luis', `${path}/conversations/${conversation.id}/messages`, {
    message: `/SKU ${product!.name}`,
  })
  // The cheaper option counts: 3.75 for 500 g, not 7.5 for 1 kg.
  expect(answer).toMatchObject({ results: [{ name: product!.name, price: 3.75 }] })
  Object.assign(product!, { price_usdt: 2, has_modifiers: false })
  const switchedOff = await call('luis', `${path}/conversations/${conversation.id}/messages`, {
    message: `/SKU ${product!.name}`,
  })
  // The options are still on the product, yet the price is its own 2 and not 2 + 3.75.
  expect(switchedOff, 'options that are switched off don’t count').toMatchObject({
    results: [{ price: 2 }],
  })
  Object.assign(product!, { price_usdt: 0, has_modifiers: true })
  const { products } = await call('maria', 'GET /public/random-products?limit=500')
  expect(products).toContainEqual(expect.objectContaining({ id: product!.id, price_usdt: 3.75 }))
})

test('the roles that a store has chosen get one message for a question until it is answered', async () => {
  const { call, world } = await ownBackend()
  const path = `/store/messaging/${STORES.espiga.id}`
  const ask = (message: string) => call('rosa', `POST ${path}/customer/messages`, { message })
  // Newest first, as the expectations below rely on.
  const told = () =>
    world.inboxMessages
      .filter(({ message_type }) => message_type === 'mensaje de cliente')
      .map(({ user_id }) => user_id)
  const { conversation } = await ask('Hola')
  await ask('Buenas tardes')
  // The second line follows at once and Luis still has the first message waiting, so he gets no
  // other.
  expect(told()).toEqual([PEOPLE.luis.id])
  // The greeting was read, but the question is new.
  const greeting = world.inboxMessages.shift()!
  greeting.is_read = true
  await ask('¿Tienen pan sin azúcar?')
  expect(told()).toEqual([PEOPLE.luis.id])
  await call('luis', `PATCH /store/${STORES.espiga.id}/settings`, {
    settings_patch: { messaging: { enabled: true, notify_roles: ['seller'] } },
  })
  await call('luis', `POST ${path}/conversations/${conversation.id}/messages`, { message: 'Sí' })
  await ask('¿A cuánto?')
  // Luis's answer ended the earlier question, so this one is new and goes to the seller, Sofía.
  // Luis's older message stays in the list.
  expect(told()).toEqual([PEOPLE.sofia.id, PEOPLE.luis.id])
  // Luis answers by phone and closes the conversation.
  await ask('¿Y con pasas?')
  await call('luis', `POST ${path}/conversations/${conversation.id}/status`, { status: 'closed' })
  await ask('¿Abren el domingo?')
  // "¿Y con pasas?" added nothing, as Sofía's message was still waiting. Closing settled that one,
  // so the Sunday question brings the third.
  expect(told()).toHaveLength(3)
  // Sofía, the only one with the chosen role, has left.
  await call('luis', `POST ${path}/conversations/${conversation.id}/messages`, { message: 'Sí' })
  world.staff.find(({ user_id }) => user_id === PEOPLE.sofia.id)!.is_active = false
  await ask('¿Hasta qué hora?')
  // With no active seller left, the owner is told instead.
  expect(told()[0]).toBe(PEOPLE.luis.id)
})
