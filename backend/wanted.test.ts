/*
 * Asks the back end for the records that `wanted.ts` describes and reports fields that its lists
 * don't name, then checks that a bare back end leaves such a field out of an answer and ignores
 * another in a call. Both tests work on one world and one back end, so the order of the first is
 * still there in the second. The second switches `isBare` on, and off again before its last call.
 */
import { expect, test } from 'vitest'
import { RAFFLE_CODES } from './raffles/seed.ts'
import { ownBackend } from './server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES } from './server/people.ts'
import { answers } from './wanted.ts'

const { world, backend, call } = await ownBackend()
const { espiga } = STORES

const card = {
  template_id: 'tarjeta-de-regalo',
  template_name: 'Tarjeta',
  field_values: { dedicatoria: 'Para Rosa' },
}

/** María orders a loaf with a card for next week, pays with a note of 20, and wants her change in Fires. */
const orderLoaf = () =>
  call('maria', 'POST /store/order/create', {
    store_id: espiga.id,
    items: [{ product_id: 'espiga-canilla', quantity: 1, modifiers: [], doc_forms: [card] }],
    type: 'pickup',
    payment_method: { source: 'storefront', cash_usdt: 20 },
    change_to_fires: { enabled: true },
    scheduled_order: { enabled: true, scheduled_for: '2099-01-02T10:00' },
  })

/** All records at the end of a path: recordsAt({ rows: [{ items: [a] }] }, ['rows', 'items']) gives [a]. */
function recordsAt(body: any, [name, ...deeper]: string[]): object[] {
  // A list takes no step of the path: each row gets the whole path, so lists may stand anywhere
  // along it, even at its end.
  if (Array.isArray(body)) return body.flatMap((one) => recordsAt(one, [name!, ...deeper]))
  if (typeof body !== 'object' || body === null) return []
  return name ? recordsAt(body[name], deeper) : [body]
}

test('records hold only fields that were agreed on or that `wanted.ts` explains', async () => {
  const { order } = await orderLoaf()
  const { room } = await call('maria', 'POST /tictactoe/create', {
    mode: 'coins',
    opponent_type: 'jov_ai',
  })
  const { table } = await call('maria', 'POST /poker/tables', {
    name: '',
    small_blind: 1,
    big_blind: 2,
    max_seats: 2,
    currency_type: 'coins',
    betting_structure: 'no_limit',
  })
  const things: Record<string, string> = {
    storeId: espiga.id,
    slug: espiga.slug,
    invoice: order.invoice_number,
    orderId: 'espiga-order-delivered',
    rideId: 'ride-maria',
    raffle: RAFFLE_CODES.coins,
    sessionId: world.cashSessions[0]!.id,
    qrId: world.orderBills[0]!.id,
    rideBill: world.rideBills[0]!.id,
    room: room.code,
    table: table.code,
    label: 'Mesa%202',
  }
  const unlisted = new Set<string>()
  const unseen = new Set<string>()
  for (const [kind, { in: places, agreed, wanted }] of Object.entries(answers)) {
    const listed = new Set([...agreed.join(' ').split(' '), ...Object.keys(wanted)])
    for (const place of places.filter((one) => one.startsWith('GET '))) {
      const [address = '', way = ''] = place.split(': ')
      const path = address.replaceAll(/:(\w+)/g, (_, name) => things[name] ?? name)
      // Who may read a place differs, so everybody in `PEOPLE` asks, and the refusals are dropped
      // below.
      const bodies = await Promise.all(
        Object.keys(PEOPLE).map((who) => call(who as PersonName, path)),
      )
      const records = bodies
        .filter((body) => !body.refused)
        .flatMap((body) => recordsAt(body, way ? way.split('.') : []))
      // A place without records would pass unchecked, so it has to be named at the end.
      if (records.length === 0) unseen.add(place)
      for (const field of records.flatMap((one) => Object.keys(one))) {
        if (!listed.has(field)) unlisted.add(`${kind}: ${field}`)
      }
    }
  }
  expect([...unlisted]).toEqual([])
  // No hand is being played.
  expect([...unseen]).toEqual(['GET /poker/tables/:table: currentHand'])
})

test('a bare back end knows only what was agreed on, in answers and in calls', async () => {
  backend.isBare = true
  const { order } = await orderLoaf()
  // The first row must be the order placed just now, though the first test has placed one in the
  // same world.
  const [listed] = await call('luis', `GET /store/order/${espiga.id}/orders/active`)
  expect(listed).toMatchObject({ id: order.id, payment_method: { cash_usdt: 20 } })
  expect(Object.keys(listed)).not.toContain('change_fires')

  // `payment_seen` says 1 both times, though the order holds 20 at first. Bare, the back end takes
  // the 5 regardless; once it knows the field, the stale 1 gets the 6 refused.
  const enter = (cash_usdt: number) =>
    call('luis', `PATCH /store/order/${order.id}/invoice`, {
      payment_method: { cash_usdt },
      payment_seen: { payment_method: { cash_usdt: 1 } },
    })
  expect(await enter(5)).not.toHaveProperty('refused')
  backend.isBare = false
  expect(await enter(6)).toMatchObject({ refused: 409 })
})
