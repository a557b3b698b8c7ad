/*
 * Runs a thousand random operations against one back end and checks the books after each.
 * `firesHeld` must add up to the Fires emitted less those burned, and the commissions pool must
 * match the unpaid parts. The operations share `world` and `chance`, and some need rows that
 * others leave: `review` needs pending requests, and `claim` needs messages with parts. A refusal
 * is a normal result, but by the end each operation must have succeeded at least once.
 */
import { expect, test } from 'vitest'
import { ROLE_BUCKETS } from '@/admin/referralRecords'
import { Tables } from '../games/tables.ts'
import { duelFor, leave, start } from '../games/tictactoe/duel.ts'
import { ticTacToe } from '../games/tictactoe/ticTacToe.ts'
import { deliver } from '../shell/inbox.ts'
import { collectInPool, payBucket, setAside } from '../wallet/settlements.ts'
import { pick, seededChance } from './chance.ts'
import { addUp, sumOf } from './money.ts'
import { ownBackend } from './ownBackend.ts'
import { PEOPLE, type PersonName, STORES, walletOf } from './people.ts'
import { Refusal, refuse } from './refusal.ts'
import { firesHeld } from './treasury.ts'
import { userIn } from './users.ts'

const { backend, world, call } = await ownBackend()
/**
 * The fixed seed repeats the same sequence of draws. One draw more or less, or another order of
 * operations, changes what the later rounds do.
 */
const chance = seededChance(29)
const { espiga } = STORES
const CROWD: PersonName[] = ['maria', 'carlos', 'rosa', 'valeria', 'patricia']
const someone = () => pick(CROWD, chance)
/** A random amount from 1 to `most`, with cents. */
const amount = (most: number) => 1 + chance((most - 1) * 100) / 100

/**
 * The hash comes from the number of requests so far, as "4-1" after four, so it changes as the
 * list grows. The payment is verified twice, and the second answer decides whether the round
 * counts as done.
 */
async function buyFires() {
  const [who, tx_hash] = [someone(), `${world.fireRequests.length}-1`]
  const usdt_amount = String(amount(10))
  const purchase = { payment_method: 'usdt_tron', network: 'TRON', usdt_amount, tx_hash }
  await call(who, 'POST /economy/request-fires', purchase)
  await call(who, `GET /economy/verify-tx/${tx_hash}`)
  return call(who, `GET /economy/verify-tx/${tx_hash}`)
}

const transfer = () =>
  call(someone(), 'POST /economy/transfer', {
    to_wallet_id: walletOf(pick([PEOPLE.luis.id, PEOPLE.rosa.id, espiga.id], chance)),
    amount: amount(60),
    client_operation_id: String(chance(1e9)),
  })

function withdrawal() {
  // Entered before each request, so that the withdrawal doesn't depend on what an earlier one left
  // in the set.
  world.verifiedCodes.add(`${PEOPLE.maria.id}:withdrawal_request`)
  return call('maria', 'POST /market/redeem-100-fire', {
    fires_amount: 100 + chance(50),
    payout_method: 'bs',
    cedula: 'V1',
    telefono: '+584145550100',
    bank_code: '0134',
  })
}

function review() {
  const isWithdrawal = chance(2) === 0
  const [path, rows] = isWithdrawal
    ? (['POST /market/redeems', world.redeems] as const)
    : (['PUT /economy/fire-requests', world.fireRequests] as const)
  const waiting = rows.filter(({ status }) => status === 'pending')
  // With nothing pending there is no id to call with, so the round counts as refused.
  if (waiting.length === 0) return { refused: 404 }
  // The two lists name their positive answer differently: "accept" for withdrawals, "approve" for
  // purchases of Fires.
  const decision = chance(2) === 0 ? 'reject' : isWithdrawal ? 'accept' : 'approve'
  const body = { reason: 'No coincide', transaction_id: '1' }
  return call('admin', `${path}/${pick(waiting, chance).id}/${decision}`, body)
}

async function shop() {
  const { order } = await call(someone(), 'POST /store/order/create', {
    store_id: espiga.id,
    items: [{ product_id: 'espiga-canilla', quantity: 1, modifiers: [], doc_forms: [] }],
    type: 'pickup',
    payment_method: { source: 'storefront', fires: 80 + chance(3) },
    change_to_fires: { enabled: true },
  })
  // The answer to the cancellation is ignored: the order alone makes the round count as done.
  if (order && chance(3) === 0) {
    await call('sofia', `POST /store/order/${order.id}/status`, { status: 'cancelled' })
  }
  return order ?? { refused: 400 }
}

/**
 * The list is built before `pick` chooses from it, so `amount(30)` uses up a draw whichever path
 * is taken.
 */
function runStore() {
  const [path, body] = pick<[string, object]>(
    [
      ['wallet/pay-commissions', {}],
      ['wallet/pay-seller-commissions', {}],
      ['subscription/pay', {}],
      ['wallet/external-withdrawals', { amount_fires: amount(30), payout_details: {} }],
    ],
    chance,
  )
  return call('luis', `POST /store/${espiga.id}/${path}`, body)
}

/**
 * Carlos drives, so he isn't among the passengers. After he accepts, the ride is cancelled, or
 * delivered and confirmed, in some cases after Rosa has paid through a session. Only the refusal
 * of the creation or of the last step is reported.
 */
async function ride() {
  const who = pick(['maria', 'valeria', 'patricia'] as const, chance)
  const { request, refused } = await call(who, 'POST /transport/create', {
    kind: 'ride',
    from_location: { coords: { lat: 10.4965, lng: -66.8489 } },
    to_location: { address: 'Calle Madrid, Las Mercedes' },
  })
  if (refused) return { refused }
  const step = (by: PersonName, name: string) => call(by, `POST /transport/${request.id}/${name}`)
  await step('carlos', 'accept')
  if (chance(4) === 0) return step(who, 'cancel')
  if (chance(3) === 0) {
    const { session_id } = await step('carlos', 'payment/start')
    await call('rosa', `POST /transport/payments/${session_id}/pay`)
  }
  await step('carlos', 'deliver')
  return step(who, 'confirm')
}

async function raffle() {
  // A refused creation has no `raffle`, so `refusal` carries its `refused` back to the test.
  const { raffle: made, ...refusal } = await call('rosa', 'POST /raffles/v2/', {
    name: 'Rifa',
    visibility: 'public',
    numbersRange: 10,
    drawMode: 'manual',
    ...pick<object>(
      [
        { mode: 'fires', entryPrice: amount(20) },
        { mode: 'prize', prizeMeta: { prizeDescription: 'Torta', prizeValue: 1, winnersCount: 1 } },
      ],
      chance,
    ),
  })
  if (!made) return refusal
  // Refusals are ignored here, so a raffle may sell fewer than three numbers.
  for (const idx of [1, 2, 3]) {
    const who = someone()
    await call(who, `POST /raffles/v2/${made.code}/numbers/${idx}/reserve`)
    await call(who, `POST /raffles/v2/${made.code}/numbers/${idx}/purchase`, {})
  }
  // Some raffles stay without a draw, so that `firesHeld` also has to count tickets paid in
  // raffles that are still active.
  return chance(4) === 0 ? {} : call('rosa', `POST /raffles/v2/${made.code}/draw-winner`)
}

/** A random row. If there is none, the operation is refused: it needs what another one leaves. */
const oneOf = <Row>(rows: readonly Row[]): Row => pick(rows, chance) ?? refuse(404, 'Nada')

/** Runs an operation that isn't a call, and ignores its refusal. */
function unlessRefused(run: () => unknown) {
  try {
    // Without `await`, only what is thrown at once is caught. That is enough for `claim`: `oneOf`
    // throws at once, while its call reports a refusal in the answer.
    return run()
  } catch (error) {
    if (error instanceof Refusal) return { refused: error.status }
    throw error
  }
}

function playBexo() {
  const host_id = PEOPLE.valeria.id
  const room = { ...duelFor(1, 'easy'), host_id, mode: 'fires' } as const
  const duel = new Tables(backend, ticTacToe).create(room, 1)
  start(duel, host_id)
  // Unless the draw is 0, the host leaves the duel; otherwise it stays as `start` left it.
  if (chance(4) > 0) leave(duel, host_id)
  return {}
}

const spendOrGet = () =>
  chance(2) === 0
    ? call(someone(), 'POST /experience/buy', { amount: 1 + chance(5) })
    : call('admin', 'POST /gifts/send', {
        target_type: 'single',
        target_user_id: PEOPLE[someone()].id,
        fires_amount: 1 + chance(9),
        coins_amount: 0,
        message: 'Gracias',
        auto_send: true,
      })

function collectCommissions() {
  const { treasury } = world
  // The new split is a fresh object because waiting commissions may refer to the old one, and a
  // change in place would alter their division too. With a draw of 5, the parts are 20 + 20 + 30 +
  // 15 + 5 = 90%, for commissions recorded from then on.
  const { source, operation_type } = oneOf(treasury.commissions)
  // Below 100%, the rest stays with the platform.
  treasury.split = { ...treasury.split, referidos_pct: chance(16) }
  collectInPool(world, source, operation_type)
  return {}
}

function sendClaims() {
  const { pools, shares } = world.treasury
  const { source, operation_type } = oneOf(shares)
  const pool = pick(Object.keys(pools) as (keyof typeof pools)[], chance)
  // The parts go into the message because `firesHeld` counts them there, under `claims`, until the
  // reader claims them.
  for (const [userId, theirs] of setAside(world, pool, source, operation_type)) {
    const metadata = { type: 'settlement_claim' }
    deliver(backend, userId, { title: 'Comisión', content: '', metadata, shares: theirs })
  }
  return {}
}

function claim() {
  // Claiming deletes `shares` from the message, so it can't be drawn a second time.
  const { id, user_id } = oneOf(world.inboxMessages.filter((message) => message.shares))
  const { username } = userIn(world, user_id)!
  // The reader has to make the call, as the route searches only the caller's own inbox.
  return call(username as PersonName, `POST /messages/${id}/claim`)
}

test('after a thousand random operations, every Fire is accounted for', async () => {
  const operations: Record<string, () => unknown> = {
    buyFires,
    transfer,
    withdrawal,
    review,
    shop,
    runStore,
    ride,
    raffle,
    playBexo: () => unlessRefused(playBexo),
    spendOrGet,
    collectCommissions: () => unlessRefused(collectCommissions),
    payLine: () => unlessRefused(() => payBucket(world, pick(ROLE_BUCKETS, chance).key)),
    sendClaims: () => unlessRefused(sendClaims),
    claim: () => unlessRefused(claim),
  }
  const names = Object.keys(operations)
  const { treasury } = world
  const done: Record<string, true> = {}
  const sources = new Set<string>()
  for (let round = 0; round < 1000; round++) {
    const name = pick(names, chance)
    // The result must be an object, since destructuring undefined would throw. That is why some
    // operations return `{}`.
    const { refused } = (await operations[name]!()) as { refused?: number }
    if (!refused) done[name] = true
    const held = addUp(Object.values(firesHeld(world)))
    // A purchase of 7.25 Fires raises both sides by 7.25, and a withdrawal of 100 lowers both by
    // 100 once it is burned. The name is in both arrays so that a failure shows which operation
    // caused it.
    expect([name, held]).toEqual([name, addUp([treasury.emitted, -treasury.burned])])
    const due = sumOf(treasury.shares, ({ fires }) => fires)
    expect([name, treasury.pools.tarvoqor_commissions]).toEqual([name, due])
    // Gathered in each round, since rows can leave `commissions` before the end.
    for (const { source } of treasury.commissions) sources.add(source)
  }
  // An operation that was refused every time would leave its bookkeeping untested. Both lists are
  // sorted because `done` has the order of first success.
  expect(Object.keys(done).toSorted()).toEqual(names.toSorted())
  expect(sources.size).toBe(6)
}, 60_000)
