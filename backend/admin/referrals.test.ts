/*
 * Follows commissions from a payment to the wallets: a transfer leaves a fee, `settle` moves
 * waiting fees into the pool and divides them into shares, and `release` pays the shares of one
 * role. That order matters, as `release` finds only what `settle` has divided. The tests call the
 * routes as named people and then compare the treasury, the balances and the panels. Most figures
 * come from a transfer of 200, whose fee is 10.
 */
import { beforeEach, expect, test } from 'vitest'
import { addUp, cents } from '../server/money.ts'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES, walletOf } from '../server/people.ts'
import { userIn } from '../server/users.ts'
import { dueToPeople } from '../wallet/settlements.ts'

const { world, call } = await ownBackend()
/**
 * Feeds every generated `client_operation_id`. Since a repeated id moves nothing, helpers need a
 * new one for each call, and a test that wants a repetition passes its own.
 */
let ids = 0
/**
 * The first step: all waiting commissions of one source go into the pool, and become shares of
 * people and of the platform.
 */
const settle = (source = 'transfer', id = `settle-${++ids}`) =>
  call('admin', 'POST /referrals/settlements/release', {
    source,
    operation_type: source,
    client_operation_id: id,
  })
/**
 * The second step: pays the shares of one role out of the pool.
 */
const release = (role_bucket: string, id = `release-${++ids}`) =>
  call('admin', 'POST /referrals/settlements/buckets/release', {
    role_bucket,
    client_operation_id: id,
  })
/** Luis wasn't invited by anybody, and has invited nobody. */
const transfer = (who: PersonName, amount: number) =>
  call(who, 'POST /economy/transfer', {
    to_wallet_id: walletOf(PEOPLE.luis.id),
    amount,
    client_operation_id: String(++ids),
  })
const balanceOf = (who: PersonName) =>
  world.users.find(({ id }) => id === PEOPLE[who].id)!.fires_balance
/** The parts that are due, as "ruvo rosa": 1.5. */
const due = () => {
  const sums: Record<string, number> = {}
  // Shares whose user can't be found are added up as the platform's. Rounding after each addition
  // keeps float noise out of the exact comparisons below.
  for (const { role_bucket, user_id, fires } of world.treasury.shares) {
    const name = userIn(world, user_id)?.username ?? 'platform'
    sums[`${role_bucket} ${name}`] = cents((sums[`${role_bucket} ${name}`] ?? 0) + fires)
  }
  return sums
}

// Empties both waiting lists and the pool, so that the sums in a test come from its own payments.
beforeEach(() => {
  world.treasury.commissions = []
  world.treasury.shares = []
  world.treasury.pools.tarvoqor_commissions = 0
})

// Each row adds up to the fee of 10. Without a rest from rounding, the parts are 2, 2, 3, 1.5 and
// 1.5. For Patricia the 3 and the 1.5 that an inviter would get join the platform's 2, which makes
// 6.5.
test.each<[who: PersonName, shares: Record<string, number>]>([
  // Rosa, a promoter, has invited María, and María has invited Valeria.
  [
    'maria',
    {
      'mavo mavo': 2,
      // One cent can't be halved, and goes to the platform.
      'tarvoqor platform': 2.01,
      'ruvo rosa': 3,
      'directo rosa': 1.5,
      'referidos maria': 0.75,
      'referidos rosa': 0.37,
      'referidos valeria': 0.37,
    },
  ],
  [
    'valeria',
    {
      'mavo mavo': 2,
      'tarvoqor platform': 2,
      'ruvo rosa': 3,
      'directo maria': 1.5,
      'referidos valeria': 1,
      'referidos maria': 0.25,
      'referidos rosa': 0.25,
    },
  ],
  // Nobody has invited Patricia, so those parts go to the platform.
  ['patricia', { 'mavo mavo': 2, 'referidos patricia': 1.5, 'tarvoqor platform': 6.5 }],
])('a fee of 10 paid by %s is divided among the line of invitations', async (who, shares) => {
  await transfer(who, 200)
  expect(await settle()).toEqual({ total_amount_fires: 10, pool_reserved_fires: 10 })
  expect(due()).toEqual(shares)
})

test('a promoter keeps their part of earlier payments when others become promoters', async () => {
  const setRoles = (who: PersonName, roles: string[]) =>
    call('mavo', `PATCH /admin/users/${PEOPLE[who].id}/roles`, { roles })
  // The roles as they were, kept to be put back at the end of the test.
  const [rosa, maria] = [PEOPLE.rosa, PEOPLE.maria].map((one) => userIn(world, one.id)!.roles)
  // The payment comes before the change of roles and the settlement after it. Rosa still gets the
  // 3, so the promoter is fixed when the payment is made, not when it is settled.
  await transfer('valeria', 200)
  await setRoles('maria', ['user', 'ruvo'])
  await setRoles('rosa', ['user'])
  await settle()
  expect(due()).toMatchObject({ 'ruvo rosa': 3 })
  await transfer('valeria', 200)
  await settle()
  // Rosa's 3 is still the share from the first payment; the second payment gives its 3 to María.
  expect(due()).toMatchObject({ 'ruvo rosa': 3, 'ruvo maria': 3 })
  await setRoles('rosa', rosa!)
  await setRoles('maria', maria!)
})

test('each step moves money once for an id, and both panels show the same', async () => {
  // Both panels add up these records, so they must start empty for the 4.5 below to come from this
  // one payment.
  world.commissions = []
  await transfer('maria', 200)
  await settle('transfer', 'one')
  // The repeated id gets the stored answer, so the pool holds 10 and not 20. A new id finds
  // nothing left to collect and is refused.
  await settle('transfer', 'one')
  expect(world.treasury.pools.tarvoqor_commissions).toBe(10)
  expect(await settle()).toMatchObject({ refused: 409 })

  const before = balanceOf('rosa')
  // Both calls report 3, but only the first one pays, which the balance below proves.
  for (const id of ['two', 'two']) {
    expect(await release('ruvo', id)).toEqual({
      role_bucket: 'ruvo',
      settled_amount_fires: 3,
      payouts_failed: 0,
    })
  }
  await release('directo')
  await release('mavo')
  // 3 as promoter and 1.5 for the direct invitation. Her 0.37 from "referidos" stays out, because
  // that bucket isn't released here.
  expect(balanceOf('rosa')).toBe(before + 4.5)
  const { summary } = await call('rosa', 'GET /commissions/ruvo/me/summary')
  expect(summary).toMatchObject({
    total_ruvo_commission: 4.5,
    total_ruvo_referral: 4.5,
    operations: 1,
  })
  const { rows } = await call('rosa', 'GET /referrals/commissions/chain')
  expect(rows).toMatchObject([{ operations_count: 1, total_amount: 4.5 }])
  const stats = await call('admin', 'GET /referrals/stats?limit=50')
  expect(stats.top_referrers_by_commission).toMatchObject([
    { username: 'rosa', total_commission: 4.5 },
  ])
  // Three buckets were released, but only Rosa's two records count as earned by referring. The
  // payouts below do include the third, "mavo".
  expect(stats.recent_commissions).toMatchObject({
    total: 2,
    rows: [
      { referrer_username: 'rosa', referred_username: 'maria', source: 'transfer', level: 1 },
      {},
    ],
  })
  expect(stats.payouts.by_bucket).toHaveLength(3)

  // Copies the number before the release, so that the comparison below measures this payout alone.
  const { platformBalance } = world.treasury
  await release('tarvoqor')
  expect(world.treasury.platformBalance).toBe(addUp([platformBalance, 2.01]))
  // The extra cent has a record of its own, but doesn't count as another operation.
  const { payouts } = await call('admin', 'GET /referrals/stats')
  expect(payouts.by_bucket).toContainEqual({
    role_bucket: 'tarvoqor',
    currency: 'fires',
    operations_count: 1,
    rows_count: 2,
    total_amount: 2.01,
  })
})

test('changed switches and divisions hold from the next commission on', async () => {
  await transfer('maria', 200)
  // Sends numbers, numeric text and an empty field together, as a form may: '10' counts as 10 and
  // '' as 0.
  const split = {
    mavo_pct: 0,
    tarvoqor_pct: '10',
    ruvo_pct: 100,
    directo_pct: '',
    referidos_pct: 0,
  }
  await call('admin', 'POST /referrals/commission-split', split)
  // A transfer of 20 has a fee of 1, and the promoter's 100 percent of it is 1.
  await transfer('maria', 20)
  await call('admin', 'POST /referrals/config', { enabled: true, enable_transfers: false })
  await transfer('maria', 20)
  await settle()
  // 3 from the first transfer, 1 from the second, nothing from the third.
  expect(due()).toMatchObject({ 'mavo mavo': 2, 'ruvo rosa': 4, 'directo rosa': 1.5 })
  expect(await call('admin', 'POST /referrals/commission-split', { mavo_pct: -1 })).toMatchObject({
    refused: 400,
  })
})

test('commissions above the pool leave a deficit, and wait until the pool can pay them', async () => {
  // With 130 percent, the promoter's part of the fee of 10 is 13. The parts are then 2, 2, 13, 1.5
  // and 1.49, so 19.99 is due from a pool of 10.
  world.treasury.split = { ...world.treasury.split, ruvo_pct: 130 }
  await transfer('maria', 200)
  await settle()
  const { groups, ...pool } = await call('admin', 'GET /referrals/settlements/buckets')
  expect(pool).toEqual({ pool_balance: 10, total_pending_all: 19.99, pool_deficit: 9.99 })
  // 13 doesn't fit into the pool of 10, but the 2 of "mavo" does: a bucket is held back by its own
  // size, not by the deficit of all buckets together.
  expect(groups.find(({ role_bucket }: any) => role_bucket === 'ruvo').can_settle).toBe(false)
  expect(await release('ruvo')).toMatchObject({ refused: 409 })
  expect(await release('mavo')).toMatchObject({ settled_amount_fires: 2 })
})

test('a table that has lost to its players pays no commissions until it has earned that back', async () => {
  // A negative amount is what the table lost to its players, a positive one what it took in.
  const lose = (fires: number) =>
    world.treasury.collect('bingo_room', 'bingo_room', fires, [PEOPLE.maria.id])
  lose(-30)
  lose(20)
  // -30 and 20 leave -10. The group shows its debt, while the total counts it as 0.
  expect(await call('admin', 'GET /referrals/settlements/pending')).toMatchObject({
    groups: [{ total_pending: -10, can_settle: false }],
    total_pending_all: 0,
  })
  expect(await settle('bingo_room')).toMatchObject({ refused: 409 })
  // Another 20 turns -10 into 10, and exactly that is settled and divided.
  lose(20)
  expect(await settle('bingo_room')).toMatchObject({ total_amount_fires: 10 })
  expect(addUp(Object.values(due()))).toBe(10)
})

test('a store owes no commission for a sale that it refunds', async () => {
  const owed = async () =>
    (await call('luis', `GET /store/${STORES.espiga.id}/wallet`)).store
      .fires_commission_payable_platform
  const sell = async () =>
    (
      await call('maria', 'POST /store/order/create', {
        store_id: STORES.espiga.id,
        items: [{ product_id: 'espiga-canilla', quantity: 1, modifiers: [], doc_forms: [] }],
        type: 'pickup',
        payment_method: { source: 'storefront', fires: 80 },
      })
    ).order
  const pay = () => call('luis', `POST /store/${STORES.espiga.id}/wallet/pay-commissions`)
  // Clears what the store may already owe, so that the debt after the sale is the commission of
  // that sale alone.
  await pay()
  const { id } = await sell()
  const commission = await owed()
  expect(commission).toBeGreaterThan(0)
  await pay()
  await call('luis', `POST /store/order/${id}/status`, { status: 'cancelled' })
  // The commission was paid before the order was cancelled, so the store is now one commission
  // ahead. That shows as 0, not as a negative debt.
  expect(await owed()).toBe(0)
  await sell()
  // The credit from the refund covers this sale. The next one is owed in full again.
  expect(await owed()).toBe(0)
  await sell()
  expect(await owed()).toBe(commission)
})

test('statistics count the same users everywhere, and only those who have invited somebody are among the top', async () => {
  const { users } = await call('admin', 'GET /referrals/stats')
  const accounts = new Set(world.users.map(({ id }) => id))
  // Without this, the comparison of counts below could fail, because the statistics skip
  // invitations of accounts that don't exist.
  expect(world.referrals.filter(({ id }) => !accounts.has(id))).toEqual([])
  expect(users.with_referrer).toBe(world.referrals.length)

  // This is still January 1 in Venezuela.
  world.commissions[0]!.created_at = '2026-01-02T02:00:00Z'
  // The same day as both bounds covers that whole day in Venezuela, which is four hours behind
  // UTC: 02:00 on January 2 there is 22:00 on January 1.
  const day = await call('admin', 'GET /referrals/stats?from=2026-01-01&to=2026-01-01')
  expect(day.recent_commissions.total).toBe(1)

  world.commissions = []
  // Patricia's own part is 1.5, more than María's 0.75 or Rosa's 0.37. She is still missing from
  // the top, because she has invited nobody.
  for (const who of ['patricia', 'maria'] as const) await transfer(who, 200)
  await settle()
  await release('referidos')
  const top = (await call('admin', 'GET /referrals/stats')).top_referrers_by_commission
  expect(top.map(({ username }: { username: string }) => username)).toEqual(['maria', 'rosa'])
})

test('the commissions of a deleted account go to the platform', async () => {
  const { id } = PEOPLE.maria
  world.rides = []
  await transfer('valeria', 100)
  await settle()
  await call('maria', `DELETE /profile/${id}/delete-account`, { confirmation: 'ELIMINAR' })
  // María's share is still due after her account is deleted, but she must not be among the people
  // to be told about it.
  const messaged = dueToPeople(world, 'transfer', 'transfer').map(({ user_id }) => user_id)
  expect(messaged).toContain(PEOPLE.valeria.id)
  expect(messaged).not.toContain(id)
  const before = due()['tarvoqor platform']!
  // The fee of 5 gives the direct inviter 15 percent, 0.75. It can't be paid to María, so it
  // counts as one failed payout and becomes due to the platform.
  expect(await release('directo')).toMatchObject({ settled_amount_fires: 0, payouts_failed: 1 })
  expect(due()['tarvoqor platform']).toBe(cents(before + 0.75))
})
