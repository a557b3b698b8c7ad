import { expect, test } from 'vitest'
import { garageStoreId } from '../market/garageSeed.ts'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE } from '../server/people.ts'

test('nobody buys from a neighbour whose account is deleted', async () => {
  const { call } = await ownBackend()
  const { id } = PEOPLE.miguel
  const order = {
    store_id: garageStoreId(id),
    payment_method: 'usd_cash',
    items: [{ product_id: 'garaje-radio', quantity: 1 }],
  }
  await call('miguel', `DELETE /profile/${id}/delete-account`, { confirmation: 'ELIMINAR' })
  expect(await call('maria', 'POST /store/order/create', order)).toMatchObject({ refused: 400 })
})
