/*
 * Tests what a purchase still owes, by calling the payment routes and then reading the balance
 * from the same world that the routes change. Both tests share that world, so the second adds its
 * own purchase and takes it from the front of the list.
 */
import { expect, test } from 'vitest'
import { ownBackend } from '../server/ownBackend.ts'
import { STORES } from '../server/people.ts'
import { balanceOf } from './purchases.ts'

const { world, call } = await ownBackend()
const STORE = `/store/${STORES.espiga.id}`

test('a supplier can be paid no more than is owed', async () => {
  const [purchase] = world.purchases
  const owed = () => balanceOf(purchase!).outstanding
  const pay = (amount_original: number, exchange_rate = 1) =>
    call('luis', `POST ${STORE}/inventory/purchases/${purchase!.id}/payments`, {
      currency: exchange_rate === 1 ? 'usdt' : 'bs',
      amount_original,
      exchange_rate,
    })
  // The newest seeded purchase owes 71, so 72 is refused. Then 51 dollars are paid in Bs at 245.1,
  // which leaves 20.
  const whole = owed()
  expect(await pay(whole + 1)).toMatchObject({ refused: 400, error: /solo se deben \$71,00/ })
  await pay((whole - 20) * 245.1, 245.1)
  expect(owed()).toBe(20)
  await pay(20)
  expect(await pay(1)).toMatchObject({ refused: 409 })
})

test('bought units of a new variant can be sold, and a rounding difference leaves no debt', async () => {
  const filled = world.stores
    .flatMap(({ products }) => products)
    .find(({ id }) => id === 'espiga-empanada')!
  const { group_name } = filled.modifiers![0]!
  const added = await call('luis', `POST ${STORE}/products/${filled.id}/modifiers`, {
    group_name,
    name: 'Mechada',
    price_adjustment_usdt: 0,
  })
  // The route appends the new option to the same product object, so the last one is the one just
  // added.
  const option = filled.modifiers!.at(-1)!
  expect(added).toMatchObject({ id: option.id, tracks_stock: true })
  await call('luis', `POST ${STORE}/inventory/purchases`, {
    items: [
      { product_id: filled.id, modifier_id: option.id, quantity: 20, total_cost_usdt: 16.16 },
    ],
  })
  expect(option.modifier_stock).toBe(20)

  const [purchase] = world.purchases
  expect(balanceOf(purchase!).outstanding).toBe(16.16)
  await call('luis', `POST ${STORE}/inventory/purchases/${purchase!.id}/payments`, {
    currency: 'bs',
    amount_original: 16.15 * 245.1,
    exchange_rate: 245.1,
  })
  // One cent is still unpaid, 16.16 against 16.15, yet it doesn't count as debt.
  expect(balanceOf(purchase!)).toMatchObject({ paid: 16.15, outstanding: 0 })
})
