import { expect, test } from 'vitest'
import { ownBackend } from '../server/ownBackend.ts'
import { STORES } from '../server/people.ts'

const { call } = await ownBackend()
const CLIENTS = `/store/${STORES.espiga.id}/seller/clients`

test('a deleted client who is entered again comes back with their orders', async () => {
  const shop = { phone: '+584125550102', store_name: 'Abasto Central' }
  const { client } = await call('luis', `POST ${CLIENTS}`, shop)
  expect(await call('luis', `POST ${CLIENTS}`, shop)).toMatchObject({ refused: 409 })
  await call('luis', `POST /store/${STORES.espiga.id}/seller/orders`, {
    offline_client_id: client.id,
    items: [{ product_id: 'espiga-canilla', quantity: 1 }],
    type: 'pickup',
  })
  await call('luis', `DELETE ${CLIENTS}/${client.id}`)

  await call('luis', `POST ${CLIENTS}`, { ...shop, store_name: 'Abasto Nuevo' })
  const { clients } = await call('luis', `GET ${CLIENTS}?search=abasto`)
  expect(clients).toMatchObject([{ id: client.id, store_name: 'Abasto Nuevo', order_count: 1 }])

  await call('luis', `DELETE ${CLIENTS}/${client.id}`)
  const mistyped = { ...shop, phone: '+584125550120' }
  const { client: other } = await call('luis', `POST ${CLIENTS}`, mistyped)
  const corrected = await call('luis', `PUT ${CLIENTS}/${other.id}`, shop)
  expect(corrected.client).toMatchObject(shop)
})
