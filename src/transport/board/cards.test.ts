/*
 * Pins the rules behind the board's cards: which actions a viewer is offered, who sees notes and
 * fares, how the amounts are worked out, and which orders and rides are listed in what order.
 * Nothing is rendered; each test feeds plain objects, mostly from the request helper, to the
 * functions that the cards and lists rely on.
 */
import { expect, test } from 'vitest'
import { isScheduledAhead, ongoingRidesOf } from '../activeRide'
import type { TransportRequest } from '../records'
import { cardActions, isToldDues, notesFor } from './cardActions'
import { cardFares, looseNumber } from './cardFares'
import { uncarriedOrders } from './storeOrders'

/**
 * The defaults give an open ride that ana asked for and that already names carlos as its driver. A
 * test about an untaken request has to pass driver_user_id: null, because leaving the field out
 * keeps carlos.
 */
const request = (fields: Partial<TransportRequest>): TransportRequest => ({
  id: 'trip',
  kind: 'ride',
  status: 'open',
  requester_user_id: 'ana',
  driver_user_id: 'carlos',
  ...fields,
})

// Everyone here views as a driver, ana included, so her open ride also proves that drivers aren't
// offered their own rides. The labels are compared as lists, which makes the order of the buttons
// part of the rule.
test.each([
  ['open', 'ride', 'ana', ['Cancelar']],
  ['open', 'ride', 'carlos', ['Aceptar']],
  ['accepted', 'ride', 'another driver', []],
  ['accepted', 'ride', 'ana', ['Cancelar']],
  ['accepted', 'ride', 'carlos', ['Seguimiento', 'Marcar Llegada', 'Factura QR', 'Cancelar']],
  [
    'accepted',
    'delivery',
    'carlos',
    ['Seguimiento', 'Llegué a la tienda', 'Factura QR', 'Cancelar'],
  ],
  ['picked_up', 'delivery', 'ana', []],
  ['delivered_pending', 'delivery', 'ana', ['Confirmo que entregó']],
  ['delivered_pending', 'ride', 'carlos', ['Factura QR']],
  ['completed', 'ride', 'carlos', []],
] as const)('a card of an %s %s offers %s %j', (status, kind, id, labels) => {
  const offered = cardActions(request({ status, kind }), { id, isDriver: true })
  expect(offered.map(({ label }) => label)).toEqual(labels)
})

test("a store's own people may take its deliveries, and nobody's rides", () => {
  // With no driver assigned and isDriver false, only the last branch of isCarrier can say yes: it
  // wants a delivery that somebody else requested. That admits pedro to the delivery, and leaves
  // ana with her cancel button.
  const offeredTo = (id: string, kind: 'ride' | 'delivery') =>
    cardActions(request({ kind, driver_user_id: null }), { id, isDriver: false }).map(
      ({ label }) => label,
    )
  expect(offeredTo('pedro', 'delivery')).toEqual(['Aceptar'])
  expect(offeredTo('ana', 'delivery')).toEqual(['Cancelar'])
  expect(offeredTo('pedro', 'ride')).toEqual([])
})

test.each([
  ['its buyer', 'ana', { kind: 'delivery' }, false],
  ['its buyer, who brings it', 'ana', { kind: 'delivery', driver_user_id: 'ana' }, true],
  ['its driver', 'carlos', { kind: 'delivery' }, true],
  ['who may take it', 'pedro', { kind: 'delivery', driver_user_id: null }, true],
  ['its passenger', 'ana', { kind: 'ride' }, true],
] as const)('what a driver collects and earns is for who carries it: %s', (_, id, fields, told) => {
  // Each row is asked twice, as a non-driver and as a driver, because the answer must hang on the
  // viewer's part in this request and not on the driver role.
  const seen = [false, true].map((isDriver) => isToldDues(request(fields), { id, isDriver }))
  expect(seen).toEqual([told, told])
})

/**
 * Spelled out again because cardActions keeps this text inside notesFor; a change of wording has
 * to be made in both places.
 */
const ASK = 'Pregunta en la tienda qué debes cobrar al entregar'

// Rows without a notes field stand for a back end that sends none, which differs from notes: '',
// where the store has nothing to say. Only the first case makes the driver ask, and only while a
// next step is left, so 'delivered_pending' gives an empty text.
test.each([
  ['its driver', 'carlos', {}, ASK],
  ['its driver, who has handed it over', 'carlos', { status: 'delivered_pending' }, ''],
  ['its driver, with nothing to collect', 'carlos', { notes: '' }, ''],
  ['its driver, told by the store', 'carlos', { notes: 'Cobra $5,00' }, 'Cobra $5,00'],
  ['the driver of a ride', 'carlos', { kind: 'ride' }, ''],
  ['its buyer', 'ana', {}, ''],
  ['who may take it', 'pedro', { driver_user_id: null, status: 'open' }, ''],
] as const)(
  'a back end without notes has a driver ask for the dues: %s',
  (_, id, fields, notes) => {
    // The row's fields come last and can override both the kind and the status set here.
    const delivery = request({ kind: 'delivery', status: 'picked_up', ...fields })
    expect(notesFor(delivery, { id, isDriver: id !== 'ana' })).toBe(notes)
  },
)

// Each pair is fires, then USDT. In the first row a payout of 0 against a fare of 100 counts as
// unknown, so 90 % is estimated: 90. In the second, 2.5 × 40 gives 100 fires, and the driver's
// shares are 90 and 2.25. A payout that was told stays unrounded, as 41.5 does, and the last row
// turns 2 USDT into 80 fires although no fare is known.
test.each([
  [
    { pricing_snapshot: { gross_fare_fires: 100, driver_payout_fires: 0 } },
    [100, null],
    [90, null],
  ],
  [{ fare_usdt: '2,50', pricing_snapshot: { fires_per_usdt: 40 } }, [100, 2.5], [90, 2.25]],
  [{ fare_fires: 50, pricing_snapshot: { driver_payout_fires: '41.5' } }, [50, null], [41.5, null]],
  [{ pricing_snapshot: { driver_payout_usdt: 2, fires_per_usdt: 40 } }, [null, null], [80, 2]],
])('%j costs %j and brings its driver %j', (fares, cost, earning) => {
  const shown = (isForDriver: boolean) => {
    const { fires, usd } = cardFares(fares, isForDriver)
    return [fires, usd]
  }
  expect([shown(false), shown(true)]).toEqual([cost, earning])
})

test('a loose number ends at its second point', () => {
  // Commas become points first, so "1.234,56" turns into "1.234.56", and parseFloat stops at the
  // second point. Texts without digits leave nothing to parse and give null.
  expect(['1.234,56', '$ 3', ' ', 'gratis'].map(looseNumber)).toEqual([1.234, 3, null, null])
})

test('a trip counts as scheduled from more than a minute ahead', () => {
  // The second argument sets the current time to 0, the start of the epoch, so the seconds passed
  // in are exactly how far ahead the trip lies.
  const ahead = (seconds: number) =>
    isScheduledAhead(request({ scheduled_at: new Date(seconds * 1000).toISOString() }), 0)
  expect([59, 61].map(ahead)).toEqual([false, true])
})

// Orders and deliveries are matched by order_id. 'carried' has an open delivery and drops out,
// 'dropped' returns because its delivery was cancelled, and 'new' never had one.
test('an order shows as its delivery, and again as itself once that is cancelled', () => {
  const orders = ['carried', 'dropped', 'new'].map((id) => ({ id, status: 'pending' }))
  const deliveries = [
    request({ order_id: 'carried' }),
    request({ order_id: 'dropped', status: 'cancelled' }),
  ]
  expect(uncarriedOrders(orders, deliveries).map(({ id }) => id)).toEqual(['dropped', 'new'])
})

test('an arrival that waits to be confirmed comes first, then the soonest ride', () => {
  const ride = (id: string, minutes: number | null, status: TransportRequest['status'] = 'open') =>
    request({
      id,
      status,
      scheduled_at: minutes === null ? null : new Date(minutes * 60_000).toISOString(),
    })
  // Deliberately out of order. 'arrived early' is set for minute 300, later than two of the
  // others, and still has to lead; 'now' has no time and goes before the timed rides; 'over' is
  // completed and must not appear.
  const rides = [
    ride('next week', 10_080),
    ride('in two hours', 120),
    ride('in an hour', 60),
    ride('over', null, 'completed'),
    ride('now', null),
    ride('arrived early', 300, 'delivered_pending'),
  ]
  expect(ongoingRidesOf(rides, 'ana').map(({ id }) => id)).toEqual([
    'arrived early',
    'now',
    'in an hour',
    'in two hours',
    'next week',
  ])
})
