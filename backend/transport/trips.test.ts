/*
 * Sends transport calls as different people to a running backend, then checks the answers, the
 * stored trips, the balances and the inbox messages. The tests share one backend and its world,
 * and also change that world directly where a state would be slow or awkward to reach by calls.
 * They nevertheless count on the starting records being in place each time: `delivery-espiga`, for
 * example, is accepted in two separate tests. A refusal comes back as a value with `refused` and a
 * status, so it can be compared like any other answer. Exact balances depend on the starting ones,
 * so changing those breaks several sums here.
 */
import { expect, test, vi } from 'vitest'
import { staysUntilDone } from '@/shell/untilDone'
import { tripEnds } from '@/transport/locations'
import type { LatLng } from '@/transport/records'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'
import { personIn } from '../server/users.ts'
import { orderIn } from '../store/sales.ts'
import { accountOf } from '../store/storeMoney.ts'
import { remindTrips } from './remindTrips.ts'
import { rideIn } from './state.ts'

/**
 * Calls act on this same `world`, so a test can prepare a case by writing to it and see a call's
 * effect by reading it.
 */
const { backend, world, call } = await ownBackend()
const post = (who: PersonName, path: string, body = {}) =>
  call(who, `POST /transport/${path}`, body)
/**
 * Looks the person up at each use, so that calls before and after a payment give different
 * balances.
 */
const firesOf = (who: PersonName) => personIn(world, PEOPLE[who].id).fires_balance

/**
 * The destination has only an address, so its coordinates must come from the backend. Several
 * alternatives are requested because the first test picks the second route.
 */
const RIDE = {
  kind: 'ride',
  from_location: { coords: { lat: 10.4965, lng: -66.8489 } },
  to_location: { address: 'Calle Madrid, Las Mercedes' },
  max_alternatives: 3,
}
/**
 * Needed for a delivery's pickup: the same step without a photo is expected to give 400 in the
 * table of refusals below.
 */
const PHOTO = { photo_base64: 'data:image/png;base64,AAAA' }

test('a ride costs what was quoted, and a cancellation gives all of it back', async () => {
  const { quote } = await post('maria', 'quote', RIDE)
  // The fare of 1 sent along must have no effect: the sum taken is checked below against the quote
  // for route 1.
  const asked = { ...RIDE, route_index: 1, quote_snapshot: { fare_fires: 1 } }
  const { request } = await post('maria', 'create', asked)
  expect(request.route_snapshot.geometry).toEqual(quote.routes[1].geometry)
  // Spied on only after the ride was created, so that the news of its creation can't satisfy the
  // check meant for the raise.
  const emit = vi.spyOn(backend, 'emit')
  const { request: raised } = await post('maria', `${request.id}/boost`, { add_fires: 50 })
  const news = expect.objectContaining({ fare_usdt: raised.fare_usdt })
  expect(emit).toHaveBeenCalledWith(expect.anything(), 'transport:new_request', news)
  // The match also fixes the length of the list: the raise leaves one offer for Carlos, not a
  // second beside the one from the creation.
  const offers = backend.world.inboxMessages.filter((one) => one.offered_trip === request.id)
  expect(offers, 'a raise offers the ride again').toMatchObject([
    { user_id: PEOPLE.carlos.id, title: expect.stringContaining('aumentó su oferta: ganas') },
  ])
  // She began with 500: the raise took 50, and the rest of the difference is the fare of the
  // chosen route.
  expect(firesOf('maria')).toBe(450 - quote.routes[1].gross_fare_fires)
  // The missing sum is worked out after the refusal, from the balance that she still has, so a
  // refused raise must not change that balance.
  expect(await post('maria', `${request.id}/boost`, { add_fires: 1000 })).toMatchObject({
    refused: 402,
    code: 'INSUFFICIENT_FIRES',
    missingFires: 1000 - firesOf('maria'),
  })
  // Cancelled twice on purpose: a second refund would bring her above the 500 that she started
  // with.
  await post('maria', `${request.id}/cancel`)
  await post('maria', `${request.id}/cancel`)
  expect(firesOf('maria')).toBe(500)
  const calls = backend.world.inboxMessages.filter((one) => one.metadata?.request_id === request.id)
  expect(calls, 'a cancelled ride is offered to nobody').toEqual([])
  expect((await post('maria', `${request.id}/location`, { lat: 1, lng: 1 })).refused).toBe(409)
})

test("a passenger who was driven must pay; one who wasn't picked up, or whose driver is silent, can cancel", async () => {
  // This is the stored ride itself, not a copy: the test sets its status and its track below, and
  // the calls see that.
  const ride = rideIn(world, 'ride-patricia')
  const { from, to } = tripEnds(ride)
  const driveTo = (place: LatLng | null) => post('carlos', 'ride-patricia/location', place!)
  // After a cancellation that succeeds, the status is put back to `accepted`, so that the next
  // case starts with a ride under way. A refusal changes nothing, so nothing is put back.
  const cancel = async () => {
    const { refused } = await post('patricia', 'ride-patricia/cancel')
    if (!refused) ride.status = 'accepted'
    return refused
  }
  // The order of places matters. The destination alone proves no trip with the passenger; only the
  // start followed by the destination makes her cancellation fail with 409.
  await driveTo(to)
  expect(await cancel(), 'a driver who was never at the start').toBeUndefined()
  await driveTo(from)
  expect(await cancel(), 'a driver at the start').toBeUndefined()
  await driveTo(to)
  expect(await cancel()).toBe(409)
  // Moves the last report 15 minutes (900,000 ms) into the past instead of waiting for the clock.
  ride.driver_track!.seen_at -= 15 * 60_000
  expect(await cancel(), 'a driver whose phone is silent').toBeUndefined()
  // The phone is heard again, at the destination. The refusal applies to the passenger only: the
  // driver can still cancel.
  await driveTo(to)
  expect((await post('carlos', 'ride-patricia/cancel')).refused).toBeUndefined()
})

test('a driver reads what the passenger adds to the fare', async () => {
  const { request } = await post('patricia', 'ride-patricia/boost', { add_fires: 50 })
  // New messages stand first in the inbox. The expected text adds `,00` to the payout, so it fits
  // only a whole number of Fires.
  expect(world.inboxMessages[0]).toMatchObject({
    user_id: PEOPLE.carlos.id,
    content: expect.stringContaining(`${request.pricing_snapshot.driver_payout_fires},00 🔥`),
    metadata: { request_id: request.id },
  })
})

test('a driver who loses the role finishes the present trip, and later ones are cancelled', async () => {
  const taken = async (when: object): Promise<string> => {
    const { request } = await post('maria', 'create', { ...RIDE, ...when })
    await post('carlos', `${request.id}/accept`)
    return request.id
  }
  const read = async (id: string) => (await call('maria', `GET /transport/requests/${id}`)).request
  const now = await taken({})
  // A date this far off keeps the ride a later one whenever the test is run.
  const later = await taken({ scheduled_at: '2099-01-02T12:30:00.000Z' })
  const { fare_fires } = await read(later)
  // Read when both fares are already held, so the expected gain is the later ride's fare alone;
  // the present trip's fare stays held.
  const before = firesOf('maria')
  // Written straight into the world, so that the next call is made by somebody with the role.
  personIn(world, PEOPLE.mavo.id).roles = ['mavo']
  await call('mavo', `PATCH /admin/users/${PEOPLE.carlos.id}/roles`, { roles: ['user'] })
  expect(await read(now)).toMatchObject({ status: 'accepted' })
  expect(await read(later)).toMatchObject({ status: 'cancelled' })
  expect(firesOf('maria')).toBe(before + fare_fires)
  // Her two newest messages are compared by sorted title, so the order in which they were sent
  // doesn't matter. The ride's 12:30 UTC reads 08:30 in Venezuela, four hours behind.
  const told = world.inboxMessages.filter(({ user_id }) => user_id === PEOPLE.maria.id)
  expect(
    told
      .slice(0, 2)
      .map(({ title }) => title)
      .toSorted(),
  ).toEqual([
    'Tu transportista ya no conduce en TarvoQOR',
    expect.stringMatching(/^Viaje cancelado: .+, 02\/01\/2099, 08:30$/),
  ])
  // A driver with a passenger in the car can still mark the arrival.
  const driven = world.inboxMessages.filter(
    ({ user_id, metadata }) => user_id === PEOPLE.carlos.id && metadata?.request_id === now,
  )
  expect(driven).toMatchObject([{ title: 'Aún tienes un viaje por terminar' }])
  expect(staysUntilDone(driven[0]!), 'no page lists the trip to its driver').toBe(true)
  const { metas } = await call('carlos', 'GET /market/first-redeem-progress')
  expect(metas, 'no goals for somebody who has driven').toEqual([])
  // The trip doesn't count as cancelled by its driver, so that their phone shows the message.
  expect(rideIn(world, later).cancelled_by_user_id).toBe(PEOPLE.mavo.id)
})

test.each([
  ['Santiago', { lat: -33.4489, lng: -70.6693 }],
  ['Bogotá', { lat: 4.6533, lng: -74.0836 }],
])("a ride can't begin abroad, where its payer may be: %s", async (_, coords) => {
  // Spread after `RIDE`, this replaces its start, while the destination stays in Caracas. The
  // quote already refuses, before a trip exists or a fare is held.
  const from_location = { coords }
  const refused = { refused: 400, error: expect.stringContaining('Escribe dónde empieza') }
  expect(await post('maria', 'quote', { ...RIDE, from_location })).toMatchObject(refused)
})

test("drivers read of a new ride, and its passenger reads the scheduled time in Venezuela's time", async () => {
  const scheduled_at = '2099-01-02T12:30:00.000Z'
  const { request } = await post('maria', 'create', { ...RIDE, scheduled_at })
  // Filters the inbox anew at each call, as messages about the ride are both added and removed
  // during the test.
  const told = () =>
    world.inboxMessages.filter(({ metadata }) => metadata?.request_id === request.id)
  expect(told()).toMatchObject([{ user_id: PEOPLE.carlos.id, message_type: 'ride_request' }])
  await post('carlos', `${request.id}/accept`)
  // The offer to the other drivers has ended.
  expect(told()).toMatchObject([{ user_id: PEOPLE.maria.id, message_type: 'ride_accepted' }])
  expect(told()[0]?.content).toContain('02/01/2099, 08:30')
  await post('carlos', `${request.id}/cancel`)
  // The unread "accepted" must end: beside the cancellation, it would look like another driver's.
  expect(told().filter(({ is_read }) => !is_read)).toMatchObject([
    { title: expect.stringMatching(/^Viaje cancelado: .+, 02\/01\/2099, 08:30$/) },
  ])
})

// These calls have an empty body. The pickup therefore fails with 400 for want of a photo, while
// Maria's location gives 403: who is calling is checked before what was sent.
test.each<[PersonName, string, number]>([
  ['maria', 'ride-valeria/accept', 403],
  ['admin', 'ride-patricia/accept', 409],
  ['carlos', 'ride-valeria/cancel', 403],
  ['carlos', 'ride-patricia/arrive', 409],
  ['patricia', 'ride-patricia/deliver', 403],
  ['patricia', 'ride-patricia/confirm', 409],
  ['maria', 'ride-patricia/location', 403],
  ['patricia', 'ride-patricia/payment/start', 403],
  ['carlos', 'delivery-at-store/pickup', 400],
  ['carlos', 'delivery-picked-up/cancel', 409],
  ['carlos', 'delivery-delivered/confirm', 403],
])('%s is refused %s', async (who, path, status) => {
  expect((await post(who, path)).refused).toBe(status)
})

test("drivers can't take a ride that they ordered themselves", async () => {
  const { request } = await post('carlos', 'create', RIDE)
  // Carlos may drive, but not for himself. The admin's success afterwards shows that the refusal
  // left the ride open.
  expect((await post('carlos', `${request.id}/accept`)).refused).toBe(409)
  expect((await post('admin', `${request.id}/accept`)).request.driver_user_id).toBe(PEOPLE.admin.id)
})

test('everybody sees their own trips, and drivers also the open ones', async () => {
  const idsFor = async (who: PersonName, query: string) =>
    (await call(who, `GET /transport/requests?${query}`)).requests.map(
      ({ id }: { id: string }) => id,
    )
  expect(await idsFor('maria', '')).toEqual(['ride-maria'])
  // Not the admin's own trip: it is listed because it is open and a driver may take it.
  expect(await idsFor('admin', 'kind=ride')).toEqual(['ride-valeria'])
  expect(await idsFor('sofia', 'status=open')).toEqual(['delivery-espiga'])
  // The answer is 404 rather than 403, so it doesn't confirm that such a trip exists.
  expect((await call('maria', 'GET /transport/requests/ride-valeria')).refused).toBe(404)
})

test("a store's staff can take its deliveries, but not another store's", async () => {
  expect((await post('patricia', 'delivery-espiga/accept')).refused).toBe(403)
  const { request } = await post('sofia', 'delivery-espiga/accept')
  expect(request).toMatchObject({ status: 'accepted', driver_user_id: PEOPLE.sofia.id })
  // Other couriers of the store see who has taken the order.
  const { requests } = await call('luis', 'GET /transport/requests')
  // The trip stores only the driver's id; `toRequest` looks up the username for each answer.
  expect(requests).toContainEqual(
    expect.objectContaining({ id: 'delivery-espiga', driver_username: 'sofia' }),
  )
})

test('a courier who gets another role in the store still finds the order that they are bringing', async () => {
  // Kept to show at the end that the role really changed, so that the later delivery is made by
  // somebody who no longer has the courier's role.
  const job = world.staff.find(({ user_id }) => user_id === PEOPLE.sofia.id)!
  const roles = `/store/${STORES.espiga.id}/roles`
  const assign = (role_key: string) =>
    call('luis', `POST ${roles}/assign`, { user_id: PEOPLE.sofia.id, role_key })
  const told = () =>
    world.inboxMessages.filter(({ message_type }) => message_type === 'por terminar')
  await assign('delivery')
  await post('sofia', 'delivery-espiga/accept')
  await post('sofia', 'delivery-espiga/arrive')
  await post('sofia', 'delivery-espiga/pickup', PHOTO)
  expect(told(), 'the lobby still lists the trip').toEqual([])
  await assign('seller')
  await assign('marketing')
  // Two changes of role leave a single message, as the match also requires a list of one.
  expect(told()).toMatchObject([
    { user_id: PEOPLE.sofia.id, metadata: { request_id: 'delivery-espiga' } },
  ])
  expect(job.role).toBe('marketing')
  await post('sofia', 'delivery-espiga/deliver', PHOTO)
  // `moveOn` settles the trip's messages at `delivered_pending`, so the reminder is read before
  // anybody confirms the delivery.
  expect(told()).toMatchObject([{ is_read: true }])
})

test("an order shows its delivery's steps; the store pays that once, at the price in the order", async () => {
  // `tellStore` copies each step to this stored order, so the loop below can read
  // `transport_status` without fetching the order again.
  const order = orderIn(world, 'brisa-order-2')
  const waiting = () => call('carlos', 'GET /store/order/delivery/active')
  expect(await waiting()).toMatchObject([{ id: order.id, status: 'pending' }])
  const { request } = await call(
    'carlos',
    `POST /store/order/delivery/${order.id}/accept-driver`,
    {},
  )
  expect(await waiting()).toEqual([])
  const seen = [order.transport_status]
  for (const step of ['arrive', 'pickup', 'deliver']) {
    await post('carlos', `${request.id}/${step}`, PHOTO)
    seen.push(order.transport_status)
  }
  expect(seen).toEqual(['accepted', 'arrived_at_store', 'picked_up', 'delivered_pending'])
  await post('admin', `${request.id}/confirm`)
  // The repeated confirmation must not pay again. The store's 1200 drops by one fare of 185 to
  // 1015, and Carlos's 666.5 fits 500 plus 90% of that fare.
  await post('admin', `${request.id}/confirm`)
  expect(order).toMatchObject({ status: 'completed', transport_driver_username: 'carlos' })
  expect([accountOf(world, STORES.brisa.id).balance, firesOf('carlos')]).toEqual([1015, 666.5])
})

test('cancelling an order cancels its delivery, and the store gets its Fires back', async () => {
  await post('admin', 'create', { kind: 'delivery', order_id: 'brisa-order-2' })
  await call('admin', 'POST /store/order/brisa-order-2/status', { status: 'cancelled' })
  // `openTrip` puts a new trip at the front, so the first one is the delivery just created.
  expect(world.rides[0]!.status).toBe('cancelled')
  expect(accountOf(world, STORES.brisa.id).balance).toBe(1200)
})

test("a delivery's commission counts for the store's owner, whoever of its staff ordered it", async () => {
  world.rides.find(({ id }) => id === 'delivery-delivered')!.requester_user_id = PEOPLE.sofia.id
  // Emptied so that the list afterwards holds only what this confirmation adds.
  world.treasury.commissions = []
  await post('sofia', 'delivery-delivered/confirm')
  expect(world.treasury.commissions).toMatchObject([{ payer_ids: [PEOPLE.luis.id] }])
})

test('a paid invoice replaces the held fare and all other invoices of the trip', async () => {
  const invoice = async () => (await post('carlos', 'ride-patricia/payment/start')).session_id
  // Both invoices are open at once; paying the first must end the second, which then gives 410.
  const [first, second] = [await invoice(), await invoice()]
  await post('maria', `payments/${first}/pay`)
  expect(world.inboxMessages.slice(0, 2)).toMatchObject([
    { user_id: PEOPLE.patricia.id, title: 'María Pérez pagó tu viaje' },
    { user_id: PEOPLE.carlos.id, title: 'María Pérez pagó tu factura' },
  ])
  expect((await post('patricia', `payments/${second}/pay`)).refused).toBe(410)
  await post('carlos', 'ride-patricia/deliver')
  await post('patricia', 'ride-patricia/confirm')
  // Maria pays 180 (500 to 320) and Patricia gets her held 180 back (500 to 680). Carlos's 662
  // fits 500 plus 90% of 180, so completing the trip charges nobody a second time.
  expect([firesOf('maria'), firesOf('patricia'), firesOf('carlos')]).toEqual([320, 680, 662])
})

test("somebody who paid a driver's invoice gets the Fires back when the ride is cancelled", async () => {
  const [maria, patricia] = [firesOf('maria'), firesOf('patricia')]
  const { session_id } = await post('carlos', 'ride-patricia/payment/start')
  await post('maria', `payments/${session_id}/pay`)
  expect([firesOf('maria'), firesOf('patricia')]).toEqual([maria - 180, patricia + 180])
  await post('carlos', 'ride-patricia/cancel')
  // Only Maria is refunded now. Patricia got her held fare back when Maria paid, so a second
  // refund would give her 180 too much.
  expect([firesOf('maria'), firesOf('patricia')]).toEqual([maria, patricia + 180])
  const told = world.inboxMessages.filter(({ title }) => title.startsWith('Viaje cancelado'))
  expect(told.map(({ user_id, content }) => [user_id, content.includes('Te devolvimos')])).toEqual([
    [PEOPLE.maria.id, true],
    [PEOPLE.patricia.id, false],
  ])
  // The link leads to her wallet, as she can't open a trip that isn't hers.
  expect(told[0]!.metadata).toEqual({ url: '/profile?tab=fires', say_until: null })
})

test('driver and passenger are reminded once of a scheduled ride, or its passenger reads that nobody has taken it', async () => {
  const start = Date.now() + 90 * 60_000
  const scheduled_at = new Date(start).toISOString()
  const ask = async () => (await post('maria', 'create', { ...RIDE, scheduled_at })).request.id
  const [taken, open] = [await ask(), await ask()]
  await post('carlos', `${taken}/accept`)
  // Drops the messages about creating and accepting, so that only the reminders are counted.
  world.inboxMessages = []
  // Passes a pretended present to `remindTrips`, so no clock has to run. The inbox isn't emptied
  // between calls, so a repeated reminder would show as a longer list.
  const told = (minutesBefore: number) => {
    remindTrips(backend, start - minutesBefore * 60_000)
    return world.inboxMessages.map(({ user_id, metadata }) => [user_id, metadata?.request_id])
  }
  expect(told(61)).toEqual([])
  const { maria, carlos } = PEOPLE
  const all = [
    [maria.id, taken],
    [carlos.id, taken],
    [maria.id, open],
  ]
  // Nothing was sent 61 minutes before the start, and at 59 all three are there. Pairs become
  // strings because a set compares arrays by identity; their order is left open.
  expect(new Set(told(59).map(String))).toEqual(new Set(all.map(String)))
  expect(told(5)).toHaveLength(all.length)

  await post('carlos', `${open}/accept`)
  const nobody = world.inboxMessages.find(({ title }) => title.startsWith('Nadie ha tomado'))
  // The ride can still be taken after that message, which then stays in the inbox but counts as
  // read.
  expect(nobody!.is_read).toBe(true)
})

test('a ride that nobody takes is refunded, and one that nobody confirms is paid to its driver', async () => {
  const HOUR = 3_600_000
  // Enough for three fares held at the same time.
  personIn(world, PEOPLE.maria.id).fires_balance = 5000
  const [maria, carlos] = [firesOf('maria'), firesOf('carlos')]
  const ask = async (): Promise<string> => (await post('maria', 'create', RIDE)).request.id
  const rideOf = (id: string) => world.rides.find((one) => one.id === id)!
  const [untaken, driven, unproven] = [await ask(), await ask(), await ask()]
  for (const id of [driven, unproven]) await post('carlos', `${id}/accept`)
  // Only `driven` reports the start and then the destination. `unproven` is marked as delivered
  // without any location, which decides below whether it completes by itself.
  for (const place of ['from_location', 'to_location'] as const) {
    await post('carlos', `${driven}/location`, rideOf(driven)[place]!.coords!)
  }
  for (const id of [driven, unproven]) await post('carlos', `${id}/deliver`)
  // Hours count from the present, and states carry over between calls, so the calls must go
  // forward in time.
  const stateAfter = (hours: number) => {
    remindTrips(backend, Date.now() + hours * HOUR)
    return [untaken, driven, unproven].map((id) => rideOf(id).status)
  }
  expect(stateAfter(1)).toEqual(['open', 'delivered_pending', 'delivered_pending'])
  // The three rides are alike and all their fares are still held, so a third of what has left her
  // balance is one fare.
  const fare = (maria - firesOf('maria')) / 3
  expect(stateAfter(3)).toEqual(['cancelled', 'delivered_pending', 'delivered_pending'])
  expect(firesOf('maria')).toBe(maria - 2 * fare)
  // After 25 hours the trip with a proven route is completed and paid without the passenger, while
  // the unproven one goes on waiting for her confirmation.
  expect(stateAfter(25)).toEqual(['cancelled', 'completed', 'delivered_pending'])
  expect(firesOf('carlos')).toBeGreaterThan(carlos)
})
