/*
 * Follows the platform's Fires through its own backend, from a transfer that earns commission,
 * through preview and settlement, to the message in which a person claims the money. Withdrawals
 * and redemptions are judged by the balances and totals they leave. Calls are made under a
 * username, and results are read both from the answers and straight from `world`, which the tests
 * also change to set up a case.
 */
import { expect, test } from 'vitest'
import { addUp } from '../server/money.ts'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, walletOf } from '../server/people.ts'
import { personIn } from '../server/users.ts'
import { collectInPool } from '../wallet/settlements.ts'

const { world, call } = await ownBackend()

const settle = (pool: string, key: string) =>
  call('mavo', `POST /admin/platform-wallet/${pool}/create-settlement`, {
    source: 'transfer',
    operation_type: 'transfer',
    message_text: 'Son {{amount}}',
    client_operation_id: key,
  })
const preview = (pool: string) =>
  call('mavo', `GET /admin/platform-wallet/${pool}/preview?source=transfer&operation_type=transfer`)
const balanceOf = (who: keyof typeof PEOPLE) =>
  world.users.find(({ username }) => username === who)!.fires_balance

/**
 * Makes commissions due with a transfer of 200 Fires, then runs `collectInPool` for that source
 * and type. Each call brings its own id, so that the second transfer is a new operation and not a
 * repeat.
 */
async function earnCommission(transferId: string) {
  await call('maria', 'POST /economy/transfer', {
    to_wallet_id: walletOf(PEOPLE.carlos.id),
    amount: 200,
    client_operation_id: transferId,
  })
  collectInPool(world, 'transfer', 'transfer')
}

test('the owner pays due commissions once, out of a pool that has enough', async () => {
  await earnCommission('1')
  const { pending_amount, pending_count, can_settle } = await preview('games_pool')
  expect([pending_amount > 0, pending_count > 0, can_settle]).toEqual([true, true, true])

  world.treasury.pools.transport_pool = 0.01
  // The pool's 0.01 is less than the amount due. The refusal doesn't use up the key `a`, which
  // pays out of the other pool next.
  expect(await settle('transport_pool', 'a')).toMatchObject({ refused: 409 })
  const first = await settle('games_pool', 'a')
  // More is due by now, but the repeated key moves nothing.
  await earnCommission('2')
  expect(await settle('games_pool', 'a')).toEqual(first)
  // The pool started with 3260 and has lost the first preview's amount just once.
  expect(world.treasury.pools.games_pool).toBe(addUp([3260, -pending_amount]))

  const messages = world.inboxMessages.filter(({ content }) => content.startsWith('Son '))
  // Each person gets one message, as `pending_count` counts people and not their separate shares.
  expect(messages).toHaveLength(pending_count)
  const { id, metadata, content } = messages.find(({ user_id }) => user_id === PEOPLE.rosa.id)!
  expect(content).toBe(`Son ${String(metadata!.amount).replace('.', ',')}`)
  const before = balanceOf('rosa')
  await call('rosa', `POST /messages/${id}/claim`)
  expect(await call('rosa', `POST /messages/${id}/claim`)).toMatchObject({ alreadyClaimed: true })
  // Of the two claims, just the first has added to the balance.
  expect(balanceOf('rosa')).toBe(addUp([before, Number(metadata!.amount)]))
})

test('only the owner can move the money of the platform, and no more than there is', async () => {
  const withdraw = (who: 'admin' | 'mavo', amount_fires: number) =>
    call(who, 'POST /admin/platform-wallet/withdraw', { amount_fires, destination: 'Efectivo' })
  expect(await withdraw('admin', 1)).toMatchObject({ refused: 403 })
  // An administrator enters the owner's Telegram number in their own profile while it is free.
  const [owner, admin] = [personIn(world, PEOPLE.mavo.id), personIn(world, PEOPLE.admin.id)]
  ;[owner.tg_id, admin.tg_id] = [null, owner.tg_id]
  // The administrator now has the owner's number but not the role `mavo`, and `checkOwner` wants
  // both.
  expect(await withdraw('admin', 1)).toMatchObject({ refused: 403 })
  ;[owner.tg_id, admin.tg_id] = [admin.tg_id, null]
  // The wallet holds 640.5, so 640.51 is one cent too many, while withdrawing the whole balance
  // works.
  for (const amount of [0, -5, 640.51]) {
    expect(await withdraw('mavo', amount)).toMatchObject({ refused: 400 })
  }
  await withdraw('mavo', 640.5)
  expect(await call('admin', 'GET /admin/platform-wallet')).toMatchObject({
    wallet: { fires_balance: 0 },
    transactions: [{ amount_fires: -640.5, balance_after: 0 }, {}, {}],
  })
})

test('all emitted Fires are in circulation, reserved or burned', async () => {
  // Checks both sums each time it is called, so they must hold before the request as well as after
  // it.
  const supplyNow = async () => {
    const { supply } = await call('admin', 'GET /admin/stats')
    const { total_emitted, total_circulating, total_reserved, total_burned, breakdown } = supply
    expect(addUp([total_circulating, total_reserved, total_burned])).toBe(total_emitted)
    expect(addUp(Object.values(breakdown))).toBe(total_circulating)
    return supply
  }
  const before = await supplyNow()
  world.verifiedCodes.add(`${PEOPLE.maria.id}:withdrawal_request`)
  const asked = await call('maria', 'POST /market/redeem-100-fire', {
    fires_amount: 200,
    payout_method: 'bs',
    cedula: 'V1',
    telefono: '+584145550100',
    bank_code: '0134',
  })
  expect(asked).toEqual({ success: true })
  const after = await supplyNow()
  // The withdrawal isn't paid yet, so its Fires may come back.
  expect(after.total_burned).toBe(before.total_burned)
  // The 200 Fires asked for are set aside until the payment, so they count as reserved and not yet
  // as burned.
  expect(after.total_reserved).toBe(addUp([before.total_reserved, 200]))
})
