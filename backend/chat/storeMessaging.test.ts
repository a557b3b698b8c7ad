import { expect, test } from 'vitest'
import { ownBackend } from '../server/ownBackend.ts'
import { STORES } from '../server/people.ts'

test('nobody writes to a store that takes no messages', async () => {
  const { call } = await ownBackend()
  const write = () =>
    call('maria', `POST /store/messaging/${STORES.espiga.id}/customer/messages`, {
      message: 'Hola',
    })
  const setMessaging = (enabled: boolean) =>
    call('luis', `PATCH /store/${STORES.espiga.id}/settings`, {
      settings_patch: { messaging: { enabled, notify_roles: ['owner'] } },
    })
  await setMessaging(false)
  expect(await write()).toMatchObject({ refused: 409 })
  await setMessaging(true)
  expect(await write()).toHaveProperty('conversation')
})

test('staff find a product by any of its words, accents or not, and by its own code', async () => {
  const { call, world } = await ownBackend()
  const product = world.stores
    .find(({ id }) => id === STORES.espiga.id)!
    .products.find(({ name }) => name === 'Cachito de jamón')!
  product.sku = '7591001'
  const { conversation } = await call(
    'rosa',
    `POST /store/messaging/${STORES.espiga.id}/customer/messages`,
    { message: '¿Tienen cachitos?' },
  )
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
