import { expect, test } from 'vitest'
import { ownBackend } from '../server/ownBackend.ts'
import { STORES } from '../server/people.ts'
import { balanceOf } from './purchases.ts'

const { world, call } = await ownBackend()

test('a supplier is paid what is owed, and no more', async () => {
  const [purchase] = world.purchases
  const owed = () => balanceOf(purchase!).outstanding
  const pay = (amount_original: number, exchange_rate = 1) =>
    call('luis', `POST /store/${STORES.espiga.id}/inventory/purchases/${purchase!.id}/payments`, {
      currency: exchange_rate === 1 ? 'usdt' : 'bs',
      amount_original,
      exchange_rate,
    })
  const whole = owed()
  expect(await pay(whole + 1)).toMatchObject({ refused: 400, error: /solo se deben \$71,00/ })
  await pay((whole - 20) * 245.1, 245.1)
  expect(owed()).toBe(20)
  await pay(20)
  expect(await pay(1)).toMatchObject({ refused: 409 })
})
