/*
 * Drives deliveries through the calls that the pages of buyers, staff and drivers make, and checks
 * the orders, rides, wallets and messages that result. The helpers place an order of loaves, move
 * it through the store's steps and the driver's steps, and read what each person was told. The
 * first half follows single orders from offer to payment. The second half corrects an order at
 * each stage of its delivery, by a new sale that names the old invoice and a credit note that
 * voids the old one. Steps have to run in the driver's order: accept, arrive, pickup, deliver,
 * confirm.
 */
import { expect, test, vi } from 'vitest'
import { formatBs, formatInvoiceNumber, formatUsd } from '@/core/format'
import type { Order, OrderPlace } from '@/store/orders/orderRecords'
import { questionBefore } from '@/store/orders/questions'
import { tripEnds } from '@/transport/locations'
import { breakdownOf } from '../pos/cash.ts'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'
import { hoursAgo } from '../server/storeDays.ts'
import { employmentOf, storeIn } from '../server/stores.ts'
import { personIn } from '../server/users.ts'
import { callsTo } from '../shell/inbox.ts'
import { deliveryPricingOf } from '../store/delivery.ts'
import { orderIn, toListed } from '../store/sales.ts'
import { accountOf } from '../store/storeMoney.ts'
import { tellEmptyWallets } from '../store/tellEmptyWallets.ts'
import { hoursOf } from '../storefront/bookings.ts'

/**
 * `call` acts as a named person, while `world` is the state behind it. Tests read `world` directly
 * for what no page shows, and change it to set up a case.
 */
const { backend, world, call } = await ownBackend()
const { espiga } = STORES
/**
 * Sent with each step of a driver, also with those that have no use for a picture, so that one
 * helper can make all of them.
 */
const PHOTO = { photo_base64: 'data:image/png;base64,AAAA' }
/**
 * Coordinates as an address: a later test checks that the ride no longer ends at this point once
 * the store has corrected the address.
 */
const ADDRESS = '10.4925,-66.8660'
const DRIVERS = `/transport/store/${espiga.id}/delivery-staff`
/**
 * Reads the balance at the moment of the call. Tests take it before and after a step, and compare
 * the difference with the fare or the payout.
 */
const firesOf = (who: PersonName) => personIn(world, PEOPLE[who].id).fires_balance
const wallet = () => accountOf(world, espiga.id).balance

const LOAVES = {
  store_id: espiga.id,
  items: [{ product_id: 'espiga-canilla', quantity: 10, modifiers: [], doc_forms: [] }],
  type: 'delivery',
  delivery_info: { address: ADDRESS },
}
/** Orders ten loaves for 8 dollars, for delivery. */
const orderLoaves = async (who: PersonName, payment_method: object, fields = {}) =>
  (await call(who, 'POST /store/order/create', { ...LOAVES, payment_method, ...fields })).order
/** The same from the shop's page, to be paid at the door with a note of 20. */
const orderBread = (fields = {}, who: PersonName = 'maria') =>
  orderLoaves(who, { source: 'storefront', cash_usdt: 20 }, fields)
/**
 * The owner presses the buttons of the desk. The answer isn't checked here, so a refused change
 * shows up only in what a test expects afterwards.
 */
const moveTo = (id: string, status: string) =>
  call('luis', `POST /store/order/${id}/status`, { status })
/**
 * Drivers may take an order once the store has accepted it, so most rides below begin here. The
 * result is the order as it was answered on creation: use `orderIn` to see its later state.
 */
const orderAccepted = async (...bread: Parameters<typeof orderBread>) => {
  const order = await orderBread(...bread)
  await moveTo(order.id, 'confirmed')
  return order
}
/** Staff enter a payment, made or announced. */
const enter = (id: string, payment_method: object) =>
  call('luis', `PATCH /store/order/${id}/invoice`, {
    payment_method,
    delivery_info: LOAVES.delivery_info,
  })
/**
 * A credit note gives the order the status "void", in contrast to moveTo with "cancelled", which
 * the desk uses for an order that is called off.
 */
const voidIt = ({ id }: Pick<Order, 'id'>) =>
  call('luis', `POST /store/order/${id}/credit-note`, { reason: 'Eran cinco' })
/**
 * A refused call has no `request` in its answer, so this gives undefined, and tests use that to
 * show that an order can't be taken.
 */
const take = async (id: string) =>
  (await call('carlos', `POST /store/order/delivery/${id}/accept-driver`)).request
/**
 * The steps run one after another, as each depends on the state that the one before has left. An
 * answer with `refused` doesn't stop the loop.
 */
const drive = async (id: string, ...steps: string[]) => {
  for (const step of steps) await call('carlos', `POST /transport/${id}/${step}`, PHOTO)
}
/** María pays a sale by QR at the till. */
const payByQr = async (order_id: string) => {
  // Ten loaves cost 8 dollars, at 100 Fires to the dollar. The delivery isn't in this sum: after a
  // sale by QR, the driver charges for it separately.
  const asked = { order_id, total_fires: 800 }
  const { qr_session_id } = await call('luis', 'POST /store/order/qr/start', asked)
  await call('maria', `POST /store/order/qr/${qr_session_id}/pay`)
}
/** María pays the invoice of the driver who brings her order. */
const payDriver = async (requestId: string) => {
  // The driver opens a payment session for the ride, and the buyer pays that session. This is
  // apart from the payment of the goods in `payByQr`.
  const { session_id } = await call('carlos', `POST /transport/${requestId}/payment/start`)
  await call('maria', `POST /transport/payments/${session_id}/pay`)
}
/**
 * The inbox has its newest message first, so the list is reversed to read in the order of events.
 * Invoice numbers are cut out of the titles, as they differ from run to run of orders.
 */
const newsFor = (who: PersonName) =>
  world.inboxMessages
    .filter((one) => one.user_id === PEOPLE[who].id && one.message_type === 'pedido')
    .map(({ title }) => title.replace(/ #\d+/, ''))
    .toReversed()
/**
 * The list as this one driver sees it. It leaves out his own orders, so it isn't the same for all
 * drivers.
 */
const waiting = async () =>
  (await call('carlos', 'GET /store/order/delivery/active')).map(({ id }: { id: string }) => id)
/**
 * Counts events to open pages, not messages in the inbox. Spying again on a method gives the same
 * spy, so mockClear is what starts the count at zero for each caller.
 */
const listenForCalls = () => {
  const emit = vi.spyOn(backend, 'emit').mockClear()
  return () => emit.mock.calls.filter(([, event]) => event === 'transport:new_request').length
}

// Goes through a whole delivery paid in cash at the door. The store's acceptance opens the order
// to drivers, and its confirmation at the end counts the cash and pays the driver.
test('an order is offered to drivers once, and its cash counts when the delivery is confirmed', async () => {
  const calls = listenForCalls()
  const { id, total_usdt } = await orderBread()
  expect([calls(), await waiting()]).toEqual([0, ['brisa-order-2']])
  // The store hasn't accepted the order yet, so it can't be taken, even by a driver who knows its
  // id.
  expect(await take(id)).toBeUndefined()

  // The order enters an accepted state and moves back and forth within it. Drivers are called
  // once, for the first of these steps.
  for (const status of ['preparing', 'confirmed', 'preparing']) await moveTo(id, status)
  expect([calls(), await waiting()]).toEqual([1, [id, 'brisa-order-2']])
  // Drivers see how much change they need before they take an order.
  expect((await call('carlos', 'GET /store/order/delivery/active'))[0].notes).toBe(
    `Cobra $20,00 al entregar y da ${formatUsd(20 - total_usdt)} de cambio`,
  )
  const emit = vi.spyOn(backend, 'emit')
  expect(toListed(world, orderIn(world, id)).transport_status).toBe('open')
  const request = await take(id)
  const drivers = expect.arrayContaining([`user:${PEOPLE.carlos.id}`])
  expect(emit, 'the order leaves the other drivers’ lists').toHaveBeenCalledWith(
    drivers,
    'transport:request_gone',
    { id },
  )
  // The buyer's name and phone appear after the driver has taken the order. Before that, the list
  // shows the cash and the change alone.
  expect(request.notes).toMatch(/^Pedido #\d+ · María Pérez · \+58.*\nCobra \$20,00 al entregar/)

  // The kitchen marks it as ready late: the buyer doesn't read that, as the order is already on its way.
  await drive(request.id, 'arrive', 'pickup')
  // Both steps come while the driver has the goods. They must not end the ride or count the cash:
  // the driver can still deliver, and the order is unpaid until the store confirms below.
  await moveTo(id, 'ready')
  await moveTo(id, 'completed')
  await drive(request.id, 'deliver')
  // The owner may be away from the desk, and the driver waits to be paid.
  expect(world.inboxMessages[0]).toMatchObject({
    user_id: PEOPLE.luis.id,
    title: `Entregaron un pedido de ${espiga.name}`,
  })
  // Finds the messages about the order's progress by their titles. Those that were read give an
  // empty array, which flatMap drops.
  const steps = () =>
    world.inboxMessages.flatMap(({ is_read, title }) =>
      !is_read && / tu pedido| llegó$/i.test(title) ? title : [],
    )
  expect(steps(), 'only the last step is unread').toEqual([expect.stringMatching(/llegó$/)])
  const order = orderIn(world, id)
  expect(order.payment_status).toBe('unpaid')
  const seen = await call('carlos', `GET /transport/requests/${request.id}`)
  expect(seen.request.notes).toContain('Cobra $20,00 al entregar')
  // Taken after the ride was made, so the fare has already left the store's wallet. Confirming
  // therefore changes the driver's balance and leaves this one as it is.
  const [stores, carlos] = [wallet(), firesOf('carlos')]
  await call('luis', `POST /transport/${request.id}/confirm`)
  expect(order).toMatchObject({ status: 'completed', payment_status: 'paid' })
  expect(steps()).toEqual([])
  // The buyer hands over 20 dollars, but the drawer gains the price alone, as the change goes
  // back.
  expect(breakdownOf([order])).toEqual({ cash_usdt: total_usdt })
  expect([wallet(), firesOf('carlos')]).toEqual([
    stores,
    carlos + request.pricing_snapshot.driver_payout_fires,
  ])
  expect(newsFor('maria')).toEqual([
    `${espiga.name} aceptó tu pedido`,
    `Tu pedido de ${espiga.name} va en camino`,
    `Tu pedido de ${espiga.name} llegó`,
  ])
})

// Follows who holds an open offer while the store changes its own drivers and its staff. The same
// order must reach new people without being sent twice to those who have it.
test("a store's drivers get a message about an order, until somebody has taken it", async () => {
  // Each entry is a reader and whether the message names the address. Messages without an
  // `offered_trip` aren't offers, and are left out.
  const called = () =>
    world.inboxMessages
      .filter(({ offered_trip }) => offered_trip !== undefined)
      .map(({ user_id, content }) => [user_id, content.includes(ADDRESS)])
  // A second driver on the platform is needed to tell "all drivers" from "the store's own
  // drivers".
  const rosa = personIn(world, PEOPLE.rosa.id)
  rosa.roles = [...rosa.roles, 'transportista']
  const { id } = await orderBread()
  expect(called()).toEqual([])
  await moveTo(id, 'confirmed')
  // The store has chosen nobody yet, so both drivers of the platform are asked.
  expect(called()).toEqual([
    [rosa.id, true],
    [PEOPLE.carlos.id, true],
  ])
  // Taking the order removes the offer from the inbox of the other driver as well, not just from
  // the one who took it.
  await take(id)
  expect(called()).toEqual([])

  await call('luis', `POST ${DRIVERS}`, { userId: rosa.id })
  expect(world.inboxMessages[0]).toMatchObject({
    user_id: rosa.id,
    title: `${espiga.name} te eligió como transportista`,
  })
  const second = await orderBread()
  await moveTo(second.id, 'ready')
  // With Rosa on the store's list, the other driver of the platform isn't asked.
  expect(called()).toEqual([[rosa.id, true]])
  // Rosa doesn't come, and the store chooses another driver.
  await call('luis', `POST ${DRIVERS}`, { userId: PEOPLE.carlos.id })
  // A change of the list offers waiting orders again. Rosa keeps her one message, because people
  // who already have an offer for the trip are passed over.
  expect(called()).toEqual([
    [PEOPLE.carlos.id, true],
    [rosa.id, true],
  ])
  await call('luis', `DELETE ${DRIVERS}/${PEOPLE.carlos.id}`)
  await moveTo(second.id, 'cancelled')
  expect(called()).toEqual([])

  // Sofía delivers for the store alone: she has no driver's role on the platform, and no access to
  // the desk.
  const sofia = employmentOf(world, personIn(world, PEOPLE.sofia.id), espiga.id)!
  // Kept so that the end of this test can give the employee her old place back, after her role was
  // changed and her job removed.
  const { role, permissions } = sofia
  const third = await orderBread()
  await moveTo(third.id, 'ready')
  await call('luis', `POST /store/${espiga.id}/roles/assign`, {
    user_id: sofia.user_id,
    role_key: 'delivery',
  })
  // Couriers among the staff are asked in addition to the store's list of drivers, so her message
  // joins Rosa's and doesn't replace it.
  expect(called()).toEqual([
    [sofia.user_id, true],
    [rosa.id, true],
  ])
  // She loses her job before she has fetched the order, so it is offered again.
  await call('sofia', `POST /store/order/delivery/${third.id}/accept-driver`)
  expect(called()).toEqual([])
  await call('admin', `DELETE /admin/store-staff/${sofia.id}`)
  // Her acceptance ends with her job. Rosa is still on the store's list, so the order goes to her
  // and not to all drivers.
  expect(called()).toEqual([[rosa.id, true]])
  // Rosa is taken off the list of drivers, and nobody else is on it.
  const order = orderIn(world, third.id)
  // Waiting orders are offered again if they were due, or else created, less than a day ago. 25
  // hours lies just outside that limit, and the 23 hours below just inside.
  order.created_at = hoursAgo(25)
  await call('luis', `DELETE ${DRIVERS}/${rosa.id}`)
  expect(called(), 'too old: the store may have brought it itself').toEqual([[rosa.id, true]])
  order.created_at = hoursAgo(23)
  // Adding and removing Rosa repeats the change of the list with the younger order. With the list
  // empty again, the offer goes to all drivers, so Carlos gets one, and Rosa has hers already.
  await call('luis', `POST ${DRIVERS}`, { userId: rosa.id })
  await call('luis', `DELETE ${DRIVERS}/${rosa.id}`)
  expect(called()).toEqual([
    [PEOPLE.carlos.id, true],
    [rosa.id, true],
  ])
  // Puts Rosa on the list once more, so that the last part has an entry that must disappear with
  // her role.
  await call('luis', `POST ${DRIVERS}`, { userId: rosa.id })
  await moveTo(third.id, 'cancelled')
  Object.assign(sofia, { is_active: true, role, permissions })

  // Once Rosa has lost the driver's role, the store's list no longer names her.
  await call('mavo', `PATCH /admin/users/${rosa.id}/roles`, { roles: ['user', 'ruvo'] })
  const { staff } = await call('luis', `GET ${DRIVERS}`)
  expect(staff).toEqual([])
  // The message that the store has chosen her ends too: it would otherwise call her to a job that
  // she can't do.
  expect(callsTo(world, `courier:${espiga.id}`, rosa.id)).toEqual([])
})

// The chosen driver is left out once he has given the order back. That leaves nobody of the
// store's list to ask, and the offer falls back to the other drivers of the platform.
test('an order given back by its driver is offered to all others, even if the store has chosen only that driver', async () => {
  const rosa = personIn(world, PEOPLE.rosa.id)
  rosa.roles = [...rosa.roles, 'transportista']
  await call('luis', `POST ${DRIVERS}`, { userId: PEOPLE.carlos.id })
  const { id } = await orderAccepted()
  await drive((await take(id)).id, 'cancel')
  const offers = world.inboxMessages.filter(({ offered_trip }) => offered_trip === id)
  // Carlos isn't in the list for two reasons: his first offer was removed when he took the order,
  // and he gets no second one after giving it back.
  expect(offers.map(({ user_id }) => user_id)).toEqual([rosa.id])
  await call('luis', `DELETE ${DRIVERS}/${PEOPLE.carlos.id}`)
  expect(world.inboxMessages[0]?.title).toBe(`Ya no eres transportista de ${espiga.name}`)
  // Rosa is a driver for this test alone.
  rosa.roles = rosa.roles.filter((role) => role !== 'transportista')
})

test('a driver reads when their order is ready, and when it was set back', async () => {
  const { id } = await orderAccepted()
  const request = await take(id)
  // Changes the status, then gives the driver's unread titles about readiness. One title at a time
  // shows that each new message ends the one before: "ready" and "not ready yet" must not both
  // call for attention.
  const told = async (status: string) => {
    await moveTo(id, status)
    return world.inboxMessages.flatMap(({ user_id, is_read, title }) =>
      user_id === PEOPLE.carlos.id && !is_read && title.includes('listo') ? title : [],
    )
  }
  expect(await told('ready')).toEqual([expect.stringContaining('ya está listo')])
  expect(await told('preparing')).toEqual([expect.stringContaining('aún no está listo')])
  await drive(request.id, 'arrive')
  expect(await told('ready'), 'the driver waits outside').toEqual([
    expect.stringContaining('ya está listo'),
  ])
  await drive(request.id, 'pickup')
  // After the pickup the driver has the goods, so the kitchen's status is no news, and the earlier
  // message no longer stands unread.
  expect(await told('preparing')).toEqual([])

  const later = await orderAccepted({
    scheduled_order: { enabled: true, scheduled_for: '2099-01-05T10:00' },
  })
  await take(later.id)
  await moveTo(later.id, 'ready')
  expect(
    world.inboxMessages[0]!.user_id,
    'an order for another day is no news for its driver',
  ).toBe(PEOPLE.maria.id)
})

test('owners read that their store offers no delivery any more, until its wallet can pay drivers again', () => {
  const account = accountOf(world, espiga.id)
  // Sets the balance, runs the check and gives the owners whose warning is unread. The balances
  // form a sequence: enough, too little, still too little, enough again.
  const toldWith = (balance: number) => {
    account.balance = balance
    tellEmptyWallets(backend)
    return world.inboxMessages.flatMap(({ user_id, is_read, title }) =>
      !is_read && title.includes('ya no pueden pedir delivery') ? user_id : [],
    )
  }
  expect(toldWith(8000)).toEqual([])
  expect(toldWith(10)).toEqual([PEOPLE.luis.id])
  // The wallet is still too low at the second check. The owner has one unread warning and not two.
  expect(toldWith(9)).toEqual([PEOPLE.luis.id])
  // Once the wallet can pay again, the warning ends without the owner having to read it.
  expect(toldWith(8000)).toEqual([])
})

test('an order that its driver gives back waits for the next driver', async () => {
  const { id } = await orderBread({
    scheduled_order: { enabled: true, scheduled_for: '2099-01-05T10:00' },
  })
  await moveTo(id, 'ready')
  // Read before the order is taken, as taking it holds the fare. The same balance after the driver
  // cancels shows that the whole fare came back.
  const before = wallet()
  // Drivers see the order's time before and after they take it.
  const scheduled_at = '2099-01-05T14:00:00.000Z'
  // 10:00 at the store is 14:00 in UTC, four hours later. The list and the ride carry the UTC
  // time, while the message below shows the store's own time.
  expect((await call('carlos', 'GET /store/order/delivery/active'))[0]).toMatchObject({
    scheduled_at,
  })
  const request = await take(id)
  expect(request.scheduled_at).toBe(scheduled_at)
  expect(world.inboxMessages[0]?.content).toContain('Programado: 05/01/2099, 10:00')
  const calls = listenForCalls()
  await drive(request.id, 'cancel')
  // The order keeps its status "ready", as the goods are still at the store. Just its transport
  // goes back to "open".
  expect(orderIn(world, id)).toMatchObject({ status: 'ready', transport_status: 'open' })
  expect([calls(), wallet(), await waiting()]).toEqual([1, before, [id, 'brisa-order-2']])
  const told = world.inboxMessages.filter(({ title }) => title.includes('sin transportista'))
  expect(told.map(({ user_id }) => user_id)).toContain(PEOPLE.luis.id)
  // The same driver may take the order again from the list, although no new offer is written to
  // him. The fare is the one of the first ride.
  expect((await take(id)).fare_fires).toBe(request.fare_fires)
  // The warning that the order has no driver ends as soon as somebody takes it.
  expect(told.every(({ is_read }) => is_read)).toBe(true)
})

// The driver has accepted but hasn't fetched the goods. When the store completes the order now, it
// must have brought it itself, so the ride is cancelled and the cash counts at once.
test("a store that brings an order itself counts its money, and gets the missing driver's fare back", async () => {
  const { id, total_usdt } = await orderAccepted()
  // Array elements are evaluated from left to right, so the wallet is read before the driver takes
  // the order and the fare is held.
  const [stores, request] = [wallet(), await take(id)]
  const [listed] = await call('luis', `GET /store/order/${espiga.id}/orders/active`)
  expect(questionBefore(listed, 'completed')).toMatch(/¿Ya lo llevó la tienda/)
  await moveTo(id, 'completed')
  const order = orderIn(world, id)
  expect(breakdownOf([order])).toEqual({ cash_usdt: total_usdt })
  expect(order).toMatchObject({ status: 'completed', payment_status: 'paid' })
  expect(wallet()).toBe(stores)
  expect(world.inboxMessages[0]).toMatchObject({
    user_id: PEOPLE.carlos.id,
    title: expect.stringMatching(/^Delivery cancelado/),
  })
  // The driver may still have the old page open. His next step is refused, as the ride has ended.
  expect(await call('carlos', `POST /transport/${request.id}/arrive`)).toMatchObject({
    refused: 409,
  })
})

// There are two ways to a ride: taking the order from the list, and accepting a request that the
// store has made. Both have to refuse a driver who is the buyer.
test("drivers aren't paid for bringing their own orders", async () => {
  const order = await orderAccepted({}, 'carlos')
  expect(await waiting()).not.toContain(order.id)
  const takeOrder = `POST /store/order/delivery/${order.id}/accept-driver`
  expect(await call('carlos', takeOrder)).toMatchObject({ refused: 409 })
  const asked = { kind: 'delivery', order_id: order.id }
  const { request } = await call('luis', 'POST /transport/create', asked)
  const takeRequest = `POST /transport/${request.id}/accept`
  expect(await call('carlos', takeRequest)).toMatchObject({ refused: 409 })
  await moveTo(order.id, 'cancelled')
})

test('a store reads that an order has lost its driver, also when the buyer cancelled the delivery', async () => {
  const { id } = await orderAccepted()
  const request = await take(id)
  // Empties the inbox, so that the messages found below come from the cancelled delivery.
  world.inboxMessages = []
  await call('maria', `POST /transport/${request.id}/cancel`)
  const told = world.inboxMessages.filter(({ title }) => title.includes('sin transportista'))
  expect(told.map(({ user_id }) => user_id)).toContain(PEOPLE.luis.id)
  await moveTo(id, 'cancelled')
})

// Confirmation by the buyer and by the store are two separate events. The first pays the driver
// for the ride, the second says that the cash has reached the store.
test('when the buyer confirms a delivery, its driver is paid, and the store still counts the cash that they bring', async () => {
  const { id, total_usdt } = await orderAccepted()
  const request = await take(id)
  await drive(request.id, 'arrive', 'pickup', 'deliver')
  const carlos = firesOf('carlos')
  const confirmAs = (who: PersonName) => call(who, `POST /transport/${request.id}/confirm`)
  expect((await confirmAs('maria')).request.status).toBe('completed')
  expect(firesOf('carlos')).toBe(carlos + request.pricing_snapshot.driver_payout_fires)
  expect(world.inboxMessages[0]).toMatchObject({
    user_id: PEOPLE.carlos.id,
    content: expect.stringContaining(`Entrega ${formatUsd(total_usdt)} a la tienda`),
  })
  const order = orderIn(world, id)
  const desk = async () =>
    (await call('luis', `GET /store/order/${espiga.id}/orders/active`)).map((one: Order) => one.id)
  // The store's message about this ride. It has to stay unread after the buyer's confirmation,
  // because the store hasn't yet checked that the driver handed over the money.
  const toCheck = world.inboxMessages.find(({ waiting: ride }) => ride === request.id)!
  // The order is still on the desk's list. If it left the list now, nobody would be reminded of
  // the unpaid cash.
  expect([order.payment_status, await desk()]).toEqual(['unpaid', expect.arrayContaining([id])])
  expect(toCheck.is_read).toBe(false)
  await confirmAs('luis')
  expect([order.payment_status, await desk()]).toEqual(['paid', expect.not.arrayContaining([id])])
  expect(toCheck.is_read).toBe(true)
  // The store's later confirmation must not pay the driver a second time.
  expect(firesOf('carlos')).toBe(carlos + request.pricing_snapshot.driver_payout_fires)
})

test.each(['sofia', 'luis', 'admin'] as const)(
  '%s can buy from any store, also their own: the cash counts once the store has it',
  async (buyer) => {
    const order = await orderAccepted({}, buyer)
    const request = await take(order.id)
    await drive(request.id, 'arrive', 'pickup', 'deliver')
    await call(buyer, `POST /transport/${request.id}/confirm`)
    expect(world.inboxMessages[0]).toMatchObject({
      user_id: PEOPLE.carlos.id,
      content: expect.stringContaining(`Entrega ${formatUsd(order.total_usdt)} a la tienda`),
    })
    // Reads both states from the stored order at each call, since the two change at different
    // steps.
    const stands = () => {
      const { payment_status, transport_status } = orderIn(world, order.id)
      return [payment_status, transport_status]
    }
    // These buyers also have a part in running the store or the platform. Their confirmation as a
    // buyer still doesn't count the cash, which the driver has.
    expect(stands()).toEqual(['unpaid', 'delivered_pending'])
    // The first press of "Verificar Entrega". For Luis, an owner, his own confirmation was that press.
    if (buyer !== 'luis') await call('luis', `POST /transport/${request.id}/confirm`)
    await moveTo(order.id, 'completed')
    expect(stands()).toEqual(['paid', 'completed'])
  },
)

// The seller is buyer's contact, driver and staff in one. Without a second person, she could
// confirm her own delivery and be paid for it.
test('staff who bring their own sale are paid once somebody at the desk has confirmed it', async () => {
  personIn(world, PEOPLE.sofia.id).roles = ['transportista']
  const order = await orderLoaves('sofia', { source: 'pos', cash_usdt: '20' })
  const asked = { kind: 'delivery', order_id: order.id }
  const { request } = await call('sofia', 'POST /transport/create', asked)
  const path = `POST /transport/${request.id}`
  for (const step of ['accept', 'arrive', 'pickup', 'deliver']) {
    await call('sofia', `${path}/${step}`, PHOTO)
  }
  const sofia = firesOf('sofia')
  // Her own confirmation is refused and moves no Fires. The one by the owner then pays her the
  // usual payout.
  expect((await call('sofia', `${path}/confirm`)).refused).toBe(409)
  expect(firesOf('sofia')).toBe(sofia)
  await call('luis', `${path}/confirm`)
  expect(firesOf('sofia')).toBe(sofia + request.pricing_snapshot.driver_payout_fires)
})

// Each row gives the name of the case, how the order ends, the driver's steps before that, and the
// state in which the ride must end. What decides is whether the goods were brought: from "deliver"
// on, the ride is completed and paid, whatever happens to the order.
test.each([
  ['is completed before anybody took it', 'completed', [], 'cancelled'],
  ['is cancelled on its way', 'cancelled', ['arrive', 'pickup'], 'cancelled'],
  ['is cancelled after it was brought', 'cancelled', ['arrive', 'pickup', 'deliver'], 'completed'],
  ['is voided after it was brought', 'void', ['arrive', 'pickup', 'deliver'], 'completed'],
])('an order that %s ends its delivery', async (_, end, steps, delivery) => {
  const { id } = await orderBread()
  await moveTo(id, 'ready')
  const [stores, carlos] = [wallet(), firesOf('carlos')]
  const { request } = await call('luis', 'POST /transport/create', {
    kind: 'delivery',
    order_id: id,
  })
  // Before a driver takes it, they see what to collect, but not the buyer.
  const open = await call('carlos', `GET /transport/requests/${request.id}`)
  expect(open.request.notes).toMatch(/^Cobra \$20,00 al entregar y da .* de cambio$/)
  // The fare leaves the store's wallet when the delivery is asked for, before any driver has
  // accepted.
  expect(wallet()).toBe(stores - request.fare_fires)
  if (steps.length > 0) await drive(request.id, 'accept', ...steps)
  if (end === 'void') await voidIt({ id })
  else await moveTo(id, end)
  expect(orderIn(world, id)).toMatchObject({ status: end, transport_status: delivery })
  const isPaid = delivery === 'completed'
  const { driver_payout_fires } = request.pricing_snapshot
  // Both sides have to agree: either the store loses the fare and the driver gains the payout, or
  // both balances are as they were before.
  expect([wallet(), firesOf('carlos')]).toEqual([
    isPaid ? stores - request.fare_fires : stores,
    isPaid ? carlos + driver_payout_fires : carlos,
  ])
  // Nothing may stay held on an ended ride, as those Fires would belong neither to the store nor
  // to the driver.
  expect(world.rides.find((ride) => ride.id === request.id)!.held_fires).toBe(0)
})

// The ride is cancelled, but the goods are in the driver's hands. He needs to know which order it
// was and whom to ask.
test('a driver with the goods of a cancelled order reads to ask the store what to do with them', async () => {
  const { id, invoice_number } = await orderAccepted()
  const request = await take(id)
  await drive(request.id, 'arrive', 'pickup')
  const [listed] = await call('luis', `GET /store/order/${espiga.id}/orders/active`)
  expect(questionBefore(listed, 'cancelled')).toMatch(/ya lleva este pedido/)
  await moveTo(id, 'cancelled')
  const told = world.inboxMessages.find(({ user_id }) => user_id === PEOPLE.carlos.id)
  expect(told).toMatchObject({
    // The number tells it from other orders for the same office.
    title: `Delivery cancelado: #${invoice_number} de Panadería La Espiga`,
    content: expect.stringContaining('Pregunta en la tienda'),
  })
  const { request: ended } = await call('carlos', `GET /transport/requests/${request.id}`)
  // What is left of the notes is the order's number. The buyer's name and phone, and the cash to
  // collect, are gone with the ride.
  expect(ended.notes).toBe(`Pedido #${invoice_number}`)
})

// The owner takes the order himself, so he is the driver and the desk at once. Messages to either
// of them about his own actions would tell him what he just did.
test('staff who bring orders and work at the desk get no unread messages of their own steps', async () => {
  const { id } = await orderAccepted()
  const { request } = await call('luis', `POST /store/order/delivery/${id}/accept-driver`)
  for (const step of ['arrive', 'pickup']) {
    await call('luis', `POST /transport/${request.id}/${step}`, PHOTO)
  }
  await call('luis', `PATCH /store/order/${id}/invoice`, {
    payment_method: { ...orderIn(world, id).payment_method, cash_usdt: 8 },
    delivery_info: { address: 'Calle Sucre, casa 4' },
  })
  expect(callsTo(world, request.id, PEOPLE.luis.id)).toEqual([])
  // The message still reaches their phone, marked as read, as it names the new address.
  expect(world.inboxMessages[0]).toMatchObject({ user_id: PEOPLE.luis.id, waiting: request.id })
  await moveTo(id, 'cancelled')
  expect(world.inboxMessages.map(({ title }) => title).join()).not.toContain('Delivery cancelado')
})

// The way to pay changes from dollars to bolívares in cash. Neither has been received yet, so
// entering the new one must not mark the order as paid.
test('a buyer who changes from one way to pay at the door to another still pays there', async () => {
  const { id, total_bsv } = await orderAccepted()
  const request = await take(id)
  await enter(id, { source: 'storefront', bs_cash: total_bsv })
  const order = orderIn(world, id)
  expect(order.payment_status).toBe('unpaid')
  // The driver's page shows the old payment until a message makes it load again.
  expect(world.inboxMessages[0]).toMatchObject({
    user_id: PEOPLE.carlos.id,
    content: expect.stringContaining(`Cobra ${formatBs(total_bsv)} al entregar`),
  })
  await drive(request.id, 'arrive', 'pickup', 'deliver')
  await call('luis', `POST /transport/${request.id}/confirm`)
  expect(order.payment_status).toBe('paid')
})

// The payment is entered four times in turn, and the driver's notes must follow each time:
// collect, nothing, collect, nothing.
test('a driver reads that a transfer has come, and to collect the money again if it belonged to another order', async () => {
  const { id, total_bsv, total_usdt } = await orderAccepted()
  const { id: rideId, notes } = await take(id)
  expect(notes).toContain('Cobra $20,00 al entregar')
  await enter(id, { source: 'storefront', bs: total_bsv, bs_transfer: total_bsv })
  const read = async () => (await call('carlos', `GET /transport/requests/${rideId}`)).request.notes
  expect(await read()).toMatch(/\nNo cobres nada al entregar$/)
  // The transfer belonged to another order.
  await enter(id, { source: 'storefront', cash_usdt: total_usdt })
  expect(await read()).toContain(`Cobra ${formatUsd(total_usdt)} al entregar`)
  await enter(id, { source: 'storefront', bs: total_bsv, bs_transfer: total_bsv })
  expect(await read()).toMatch(/\nNo cobres nada al entregar$/)
  await drive(rideId, 'arrive', 'pickup', 'deliver')
  // After the delivery, the notes don't mention collecting at all, not even that there is nothing
  // to collect.
  expect(await read()).not.toContain('cobres')
})

test('a driver reads the options of the goods: two bouquets may differ only in size', async () => {
  const breakfast = backend
    .storeOf(espiga.id)
    .products.find(({ id: productId }) => productId === 'espiga-desayuno')!
  // The whole modifier of the store's product goes into the order, and its name has to come back
  // in brackets after the product's name.
  const juice = breakfast.modifiers!.find(({ name }) => name === 'Jugo de parchita')
  const { id } = await orderAccepted({
    items: [{ product_id: breakfast.id, quantity: 1, modifiers: [juice], doc_forms: [] }],
  })
  const name = 'Desayuno criollo (Jugo de parchita)'
  expect(await call('carlos', 'GET /store/order/delivery/active')).toContainEqual(
    expect.objectContaining({ id, items: [{ name, quantity: 1 }] }),
  )
  expect((await take(id)).order_items).toEqual([{ product_name: name, quantity: 1 }])
})

// The address changes twice: while the order is on offer, and after a driver has taken it. The
// first has to reach the offers, the second the ride.
test('an address that the store corrects leads the driver there, for the same fare', async () => {
  const { id } = await orderAccepted()
  const correctTo = (address: string) =>
    call('luis', `PATCH /store/order/${id}/invoice`, {
      payment_method: orderIn(world, id).payment_method,
      delivery_info: { address },
    })
  // Drivers who read the offer must see the new address.
  await correctTo('Calle Sucre, casa 4')
  const offers = world.inboxMessages.filter(({ offered_trip }) => offered_trip === id)
  // One offer, with the new address. A second message beside the old one would leave two addresses
  // to choose from.
  expect(offers.map(({ content }) => content)).toEqual([
    expect.stringContaining('Calle Sucre, casa 4'),
  ])
  const { id: rideId, fare_fires } = await take(id)
  const address = 'Terrazas del Ávila, edif. Cima'
  await correctTo(address)
  const ride = world.rides.find((one) => one.id === rideId)!
  // The fare stays as it was agreed when the driver accepted, even if the new place lies nearer or
  // farther.
  expect(ride).toMatchObject({ to_location: { address }, fare_fires })
  // The old address was a pair of coordinates. If they stayed on the ride, the map would lead to
  // the old place under the new address.
  expect(tripEnds(ride).to).not.toEqual({ lat: 10.4925, lng: -66.866 })
  expect(world.inboxMessages[0]).toMatchObject({
    user_id: PEOPLE.carlos.id,
    content: expect.stringContaining(address),
  })
})

test("a buyer who announced a transfer and then pays the driver doesn't count as paid before", async () => {
  const { id, total_usdt } = await orderBread({
    payment_method: { source: 'storefront', bs: 5000, bs_transfer: 5000 },
  })
  // The announced transfer is still in the entry beside the cash. It must not count as money
  // received, so the driver collects the full price and hands all of it over.
  await enter(id, { source: 'storefront', cash_usdt: total_usdt, bs_transfer: 5000 })
  await moveTo(id, 'confirmed')
  expect(orderIn(world, id).payment_status).toBe('unpaid')
  const sum = formatUsd(total_usdt)
  expect((await take(id)).notes).toContain(`Cobra ${sum} al entregar\nEntrega ${sum} a la tienda`)
})

// The buyer announced 5000, but 500 came. The driver had nothing to collect, so the missing 4500
// must not appear as cash when the store confirms.
test('money missing from a transfer after the goods have come counts in no drawer', async () => {
  const { id } = await orderAccepted({
    payment_method: { source: 'storefront', bs: 5000, bs_transfer: 5000 },
  })
  const request = await take(id)
  await drive(request.id, 'arrive', 'pickup', 'deliver')
  await enter(id, { source: 'storefront', bs: 500 })
  await call('luis', `POST /transport/${request.id}/confirm`)
  expect(breakdownOf([orderIn(world, id)])).toEqual({ bs_transfer: 500 })
})

test('when a paid order is cancelled after a new sale at the till, its buyer reads that the transfer may count there', async () => {
  world.inboxMessages = []
  const { id } = await orderBread({
    payment_method: { source: 'storefront', bs: 5000, bs_transfer: 5000 },
  })
  // The same buyer, and the same 5000 at the till. The transfer for the cancelled order may be the
  // money that was counted in this sale, so the message mentions that case.
  await orderLoaves('luis', { source: 'pos', bs: 5000 }, { customer_id: PEOPLE.maria.id })
  await voidIt({ id })
  expect(newsFor('maria')).toEqual([
    `${espiga.name} aceptó tu pedido`,
    `${espiga.name} canceló tu pedido`,
  ])
  expect(world.inboxMessages[0]!.content).toContain('y no lo contaron en otra factura')
})

/**
 * The keys are read by the correction test as well as shown in its name: "by QR" adds the buyer's
 * payment, and an ending in "free" sets the limit for free delivery.
 */
const PAYMENTS = {
  'at the door': { source: 'storefront', cash_usdt: 20 },
  'in Fires': { source: 'storefront', fires: 1400 },
  'at the till': { source: 'pos', cash_usdt: '20' },
  'by QR': { source: 'pos_qr', fires: 0, meta: { mode: 'qr_fires_only' } },
  'at the door, delivered free': { source: 'storefront', cash_usdt: 20 },
}
/**
 * The driver's steps in order, of which the last is the store's. Its slices describe how far a
 * ride has come: the first three are a ride whose goods were picked up.
 */
const BY_DRIVER = ['accept', 'arrive', 'pickup', 'deliver', 'confirm']
/**
 * Four states outside the usual path, and one for each step on it. With the five payments, that
 * makes 45 cases.
 */
const STATES: [string, string[]][] = [
  ['nobody was asked to bring', []],
  ['waits for a driver', ['ask']],
  ['its driver gave back', ['accept', 'cancel']],
  ['the store brought itself', ['complete']],
  ...BY_DRIVER.map((step, at): [string, string[]] => [
    `stands at "${step}"`,
    BY_DRIVER.slice(0, at + 1),
  ]),
]

/**
 * Sells the same loaves again at the till, in a sale that names the invoice it corrects. The first
 * order isn't voided here: tests do that themselves, since what happens between the two steps
 * matters.
 */
const correct = async (
  first: Order,
  quantity: number,
  cash: number,
  isDelivery = true,
  place: OrderPlace = { address: ADDRESS },
) => {
  // The till enters cash in full, even where the buyer is still to pay at the door. What the order
  // then counts as paid depends on the order that it corrects.
  const order = await orderLoaves(
    'luis',
    { source: 'pos', cash_usdt: String(cash), meta: { corrects: first.invoice_number } },
    {
      items: [{ ...LOAVES.items[0]!, quantity }],
      type: isDelivery ? 'delivery' : 'dine_in',
      delivery_info: isDelivery ? place : null,
    },
  )
  if (isDelivery) await stepOf(order.id, 'ask')
  // Gives the stored order, not the answer to the call, so that later expectations on it see the
  // changes made since.
  return orderIn(world, order.id)
}
/**
 * Maps a name from STATES to the call and the person who makes it. The ride is looked up by order,
 * so after a correction has taken over a ride, its remaining steps can be made through the new
 * order's id.
 */
async function stepOf(order_id: string, name: string) {
  if (name === 'ask') return call('luis', 'POST /transport/create', { kind: 'delivery', order_id })
  if (name === 'complete') return moveTo(order_id, 'completed')
  if (name === 'accept') return take(order_id)
  const { id } = world.rides.find((ride) => ride.order_id === order_id)!
  return call(name === 'confirm' ? 'luis' : 'carlos', `POST /transport/${id}/${name}`, PHOTO)
}

test.each(
  STATES.flatMap(([state, steps]) =>
    Object.entries(PAYMENTS).map(([how, payment]) => ({ state, steps, how, payment })),
  ),
)(
  'an order paid $how that $state is corrected: one fee, one fare, one driver',
  async ({ steps, how, payment }) => {
    // Starts each case without orders, rides and expenses, so that the drawer, the trips and the
    // report at the end contain this case alone.
    Object.assign(world, { orders: [], rides: [], expenses: [] })
    const pricing = deliveryPricingOf(world, espiga.id)
    // A limit of 1 dollar lies below the price of ten and of five loaves, so the buyer pays no
    // fee. The store still pays the driver's fare.
    const free_delivery_from_usdt = how.endsWith('free') ? 1 : null
    world.deliveryPricing[espiga.id] = { ...pricing, free_delivery_from_usdt }
    personIn(world, PEOPLE.maria.id).fires_balance = 2000
    const [marias, carlos, stores] = [firesOf('maria'), firesOf('carlos'), wallet()]
    const isTill = payment.source !== 'storefront'
    // Sales at the till are made by the owner, the others by the buyer. The latter need the
    // store's acceptance, while a sale by QR needs the buyer's payment.
    const first = await orderLoaves(isTill ? 'luis' : 'maria', payment)
    if (how === 'by QR') await payByQr(first.id)
    else if (!isTill) await moveTo(first.id, 'confirmed')
    for (const name of steps) await stepOf(first.id, name)

    const isHere = steps.includes('confirm') || steps.includes('complete')
    // After a sale by QR, the driver has asked for the delivery's price.
    const hasFee = how !== 'by QR' || !(isHere || steps.includes('deliver'))
    // Five loaves cost 4 dollars. The fee is taken over from the first order, unless the buyer has
    // already been charged for the delivery by the driver, and the correction is no delivery.
    const total = 4 + (hasFee ? orderIn(world, first.id).invoice.delivery_fee_usdt! : 0)
    const second = await correct(first, 5, total, hasFee)
    const isCarried = steps.includes('accept') && !steps.includes('cancel')
    // Until the first order is voided, the correction may wait for a driver just if the goods are
    // still at the store. Otherwise a second driver would be called for the same delivery.
    expect((await waiting()).includes(second.id)).toBe(!isHere && !isCarried)
    await voidIt(first)

    // The steps that are still missing after the void. A ride at "arrive" has two of five behind
    // it, so pickup, deliver and confirm follow. If its driver gave it back, all five start again.
    const left = isHere || !hasFee ? [] : BY_DRIVER.slice(isCarried ? steps.length : 0)
    for (const name of left) {
      if (name === 'deliver') {
        const { id } = world.rides.find(({ order_id }) => order_id === second.id)!
        // Looked at just before the goods are handed over: the driver must see the corrected five
        // loaves, and collect the new price only if the order wasn't paid at the till.
        const { request } = await call('carlos', `GET /transport/requests/${id}`)
        expect(request.order_items).toMatchObject([{ quantity: 5 }])
        expect(request.notes.includes(`Cobra ${formatUsd(total)} al entregar`)).toBe(!isTill)
      }
      await stepOf(second.id, name)
    }

    expect(second).toMatchObject({ payment_status: 'paid', total_usdt: total })
    if (hasFee) expect(second.status).toBe('completed')
    const { session } = await call('luis', `POST /store/${espiga.id}/cash/close`)
    // The first order's payment is gone from the drawer, and the correction's is in it once.
    expect(session.payment_breakdown).toEqual({ cash_usdt: total })
    const trips = world.rides.filter(({ status }) => status !== 'cancelled')
    expect(trips).toHaveLength(steps.includes('complete') ? 0 : 1)
    const { fare_fires = 0, pricing_snapshot } = trips[0] ?? {}
    // The buyer has back whatever was paid in Fires, as the correction is paid in cash. One payout
    // and one fare remain, or none of both if the store brought the goods.
    expect([firesOf('maria'), firesOf('carlos'), wallet()]).toEqual([
      marias,
      carlos + (pricing_snapshot?.driver_payout_fires ?? 0),
      stores - fare_fires,
    ])
    const spent = await call('luis', `GET /store/${espiga.id}/reports/expenses/by-category`)
    // The fare appears as an expense in dollars, at 100 Fires to the dollar. It must be there
    // once, also if a first ride was cancelled.
    expect(spent.categories).toEqual(
      fare_fires ? [{ category: 'Delivery', total_usdt: fare_fires / 100 }] : [],
    )
  },
)

test.each([
  ['before it is corrected', true],
  ['at the door, before it is voided', false],
])(
  "somebody who pays the driver of a sale by QR %s gets that back: the correction's price includes the delivery",
  async (_, isBefore) => {
    // 2000 less 800 for the loaves leaves 1200, from which the fare goes to pay the driver. All of
    // it returns in the end.
    personIn(world, PEOPLE.maria.id).fires_balance = 2000
    const stores = wallet()
    const first = await orderLoaves('luis', { source: 'pos_qr', fires: 0 })
    await payByQr(first.id)
    const { id, fare_fires } = await take(first.id)
    if (isBefore) await payDriver(id)
    // The correction costs 20 dollars in cash with the delivery included, so the fare that the
    // buyer has paid in Fires would be charged twice.
    await correct(first, 5, 20)
    await drive(id, 'arrive', 'pickup', 'deliver')
    if (!isBefore) await payDriver(id)
    expect(firesOf('maria')).toBe(1200 - fare_fires)
    await voidIt(first)
    await call('luis', `POST /transport/${id}/confirm`)
    // The buyer has the 2000 back. The store is left with the fare alone as its cost, since it now
    // gets the price of the delivery in cash.
    expect([firesOf('maria'), wallet()]).toEqual([2000, stores - fare_fires])
  },
)

test('after a corrected sale is paid by QR again, its driver reads that the delivery is still to be charged', async () => {
  personIn(world, PEOPLE.maria.id).fires_balance = 2000
  // Without an argument this is a first sale. With an invoice number, it corrects that sale and
  // has to be paid by QR anew.
  const charge = (corrects?: number) =>
    orderLoaves('luis', { source: 'pos_qr', fires: 0, meta: { corrects } })
  const first = await charge()
  await payByQr(first.id)
  await take(first.id)
  const second = await charge(first.invoice_number)
  // Voided before the correction is paid. For a moment the driver carries goods that nobody has
  // paid for, and must not hand them over yet.
  await voidIt(first)
  const told = () =>
    world.inboxMessages.find(({ user_id }) => user_id === PEOPLE.carlos.id)!.content
  expect(told(), 'the buyer may never open the link').toContain('Entrégalo cuando haya pagado')
  await payByQr(second.id)
  // The goods are paid now, but a sale by QR doesn't include the delivery, so the driver has to
  // charge for that.
  expect(told()).toContain('Cobra el delivery con «Factura QR»')
})

test('a driver brings the last of several corrections, whichever is voided first', async () => {
  const first = await orderAccepted()
  const { id } = await take(first.id)
  const second = await correct(first, 5, 20)
  const third = await correct(second, 6, 20)
  // The one in the middle goes first. When the first order is voided after it, the ride has to
  // pass over the voided correction and reach the third order.
  await voidIt(second)
  await voidIt(first)
  // It is the same ride with its driver, moved to another order. A new one would cost a second
  // fare.
  expect(world.rides.find((ride) => ride.id === id)).toMatchObject({
    order_id: third.id,
    status: 'accepted',
  })
  const toldTo = (who: PersonName) =>
    world.inboxMessages.find(({ user_id }) => user_id === PEOPLE[who].id)!
  expect(toldTo('carlos').content).toContain('Cobra $20,00 al entregar')
  // A message of "canceló" alone might make María order elsewhere.
  expect(toldTo('maria')).toMatchObject({
    title: expect.stringContaining('corrigió tu pedido'),
    content: expect.stringContaining(`Ahora es el #${formatInvoiceNumber(third.invoice_number)}`),
  })
})

// The goods were brought before the correction, and the store hasn't confirmed yet. Its call to do
// so must lead to the new invoice, as the old one is void.
test('a store reads that a driver waits to be paid, also after the delivered order was corrected', async () => {
  const first = await orderAccepted()
  const { id } = await take(first.id)
  await drive(id, 'arrive', 'pickup', 'deliver')
  const { invoice_number } = await correct(first, 5, 20)
  await voidIt(first)
  expect(callsTo(world, id, PEOPLE.luis.id)).toMatchObject([{ metadata: { invoice_number } }])
  await call('luis', `POST /transport/${id}/confirm`)
  expect(callsTo(world, id)).toEqual([])
})

test('a buyer reads that a corrected order is no longer brought, until they have it', async () => {
  const first = await orderAccepted()
  await take(first.id)
  // The correction is no longer a delivery: the buyer, who waits at home, has to fetch the goods.
  const next = await correct(first, 5, 20, false)
  await voidIt(first)
  const told = world.inboxMessages.find(({ user_id }) => user_id === PEOPLE.maria.id)!
  expect(told).toMatchObject({
    title: `${espiga.name} ya no te lleva el pedido #${formatInvoiceNumber(next.invoice_number)}`,
    message_type: 'reserva_cambiada',
    is_read: false,
  })
  await moveTo(next.id, 'completed')
  // Once the order is completed, the buyer has the goods, and the warning has served its purpose.
  expect(told.is_read).toBe(true)
})

test('drivers can take only one of an order and its correction', async () => {
  const first = await orderAccepted()
  // Asks for a driver for the first order too, so that an open request exists, which is the second
  // way to take it.
  const { request: open } = await stepOf(first.id, 'ask')
  const second = await correct(first, 5, 20)
  // While neither is taken, both are on the list. The first driver's choice settles which of the
  // two is brought.
  expect(await waiting()).toEqual(expect.arrayContaining([first.id, second.id]))
  const { id } = await take(second.id)
  expect(await waiting()).not.toContain(first.id)
  for (const way of [
    `/store/order/delivery/${first.id}/accept-driver`,
    `/transport/${open.id}/accept`,
  ]) {
    // The list has hidden the first order, but a page that was loaded earlier may still show it.
    // Both calls have to refuse.
    expect(await call('carlos', `POST ${way}`)).toMatchObject({ refused: 409 })
  }
  // The correction itself is voided.
  await voidIt(second)
  // The driver had the correction's ride, which ends with it. The first order stands again, and so
  // has to be offered anew.
  expect(world.rides.find((ride) => ride.id === id)!.status).toBe('cancelled')
  expect(await waiting()).toContain(first.id)
  expect(world.inboxMessages.map(({ offered_trip }) => offered_trip)).toContain(first.id)
})

test('when a driver gives back an order that is being corrected, the new one is offered to the other drivers', async () => {
  const first = await orderAccepted()
  const { id } = await take(first.id)
  const second = await correct(first, 5, 20)
  const rosa = personIn(world, PEOPLE.rosa.id)
  rosa.roles = [...rosa.roles, 'transportista']
  await drive(id, 'cancel')
  await voidIt(first)
  const readers = (order: Order) =>
    world.inboxMessages
      .filter(({ offered_trip }) => offered_trip === order.id)
      .map(({ user_id }) => user_id)
  // The new order has had no driver of its own. The search for people who gave it back also goes
  // through the orders that it corrects, which finds Carlos.
  expect(readers(second), 'not to the driver who gave it back').toEqual([rosa.id])

  // The reverse case: the correction is voided instead, and the first order is what remains to be
  // brought.
  const kept = await orderAccepted()
  const ride = await take(kept.id)
  const mistaken = await correct(kept, 5, 20)
  await drive(ride.id, 'cancel')
  await voidIt(mistaken)
  expect(readers(kept), 'the first order, if the correction is voided').toContain(rosa.id)
  rosa.roles = rosa.roles.filter((role) => role !== 'transportista')
})

test('the last loaves, on their way to a wrong address, can be sold again in a correction to the right one', async () => {
  const canilla = backend
    .storeOf(espiga.id)
    .products.find(({ id }) => id === LOAVES.items[0]!.product_id)!
  // Ten of twelve go into the first order, which leaves two. A correction of eleven is possible
  // just because the ten of the corrected order count as available again.
  canilla.stock = 12
  const first = await orderAccepted()
  const { id } = await take(first.id)
  const ends = () => tripEnds(world.rides.find((ride) => ride.id === id)!)
  const wrong = ends().to
  // The address is the same text as before, but the link points elsewhere. The point in the link
  // has to win over the one in the address.
  const pin = { address: ADDRESS, link: 'https://maps.google.com/?q=10.5,-66.9' }
  const second = await correct(first, 11, 20, true, pin)
  const told = () => world.inboxMessages.find(({ user_id }) => user_id === PEOPLE.carlos.id)!.title
  await voidIt(first)
  // Twelve less the eleven of the correction leaves one, as the first ten came back with the void.
  expect([canilla.stock, ends().to]).toEqual([1, { lat: 10.5, lng: -66.9 }])
  expect(told(), 'same address, another point on the map').toMatch(
    /^Cambió la dirección del pedido/,
  )
  await correct(second, 11, 20, true, { address: 'Calle Sucre, casa 4' })
  await voidIt(second)
  expect(canilla.stock).toBe(1)
  // The new address has no coordinates. The ride must fall back on the address, and not keep the
  // first point or the one of the link.
  expect([wrong, { lat: 10.5, lng: -66.9 }]).not.toContainEqual(ends().to)
  expect(told()).toMatch(/^Cambió la dirección del pedido/)
  // Enough again for orders of ten loaves.
  canilla.stock = 1000
})

test('a buyer who has paid a part at the store pays the driver the rest, also after a correction', async () => {
  // Reads the cash of the first session listed. An empty breakdown has no entry for cash, which
  // counts as 0.
  const inDrawer = async () => {
    const { sessions } = await call('luis', `GET /store/${espiga.id}/cash/sessions`)
    return sessions[0].payment_breakdown.cash_usdt ?? 0
  }
  // A drawer may have been closed before this test, and the part payment needs an open one to
  // count in.
  if (!(await call('luis', `GET /store/${espiga.id}/cash/status`)).session) {
    await call('luis', `POST /store/${espiga.id}/cash/open`, {})
  }
  const before = await inDrawer()
  const first = await orderAccepted()
  const { id } = await take(first.id)
  // Five dollars of the price are paid at the store while the driver has the order. The driver
  // collects what is left.
  await enter(first.id, { source: 'storefront', cash_usdt: 5 })
  // The till enters the whole amount, as it doesn't know of the part payment.
  const second = await correct(first, 11, 50)
  await voidIt(first)
  // One zero too many, then corrected: the order must not stay paid.
  for (const cash_usdt of [50, 5]) {
    // The first entry of 50 covers the price, and the second takes that back. Afterwards, 5
    // dollars are received and the rest is owed at the door.
    await enter(second.id, { ...second.payment_method, cash_usdt })
  }
  const rest = formatUsd(second.total_usdt - 5)
  expect(
    world.inboxMessages.find(({ user_id }) => user_id === PEOPLE.carlos.id)!.content,
  ).toContain(`Cobra ${rest} al entregar\nEntrega ${rest} a la tienda`)
  // Before the delivery, the drawer has gained the 5 dollars alone, although 50 were entered for a
  // while.
  expect(await inDrawer()).toBeCloseTo(before + 5)
  await drive(id, 'arrive', 'pickup', 'deliver')
  await call('luis', `POST /transport/${id}/confirm`)
  expect(second.payment_status).toBe('paid')
  // The driver's cash has joined the part payment, and together they make the price once.
  expect(await inDrawer()).toBeCloseTo(before + second.total_usdt)
})

test("a correction keeps its order's date, and the driver reads of a new one", async () => {
  const scheduled_order = { enabled: true, scheduled_for: '2099-01-05T10:00' }
  const first = await orderAccepted({ scheduled_order })
  const { id } = await take(first.id)
  const second = await correct(first, 5, 20)
  // The correction was sent without a date, so it must have taken it from the order that it
  // corrects.
  expect(second).toMatchObject({ scheduled_order })
  await voidIt(first)
  const told = () => world.inboxMessages.find(({ user_id }) => user_id === PEOPLE.carlos.id)!.title
  // With the date unchanged, the message is about the payment. A title about a new date would send
  // the driver looking for a difference that isn't there.
  expect(told()).toMatch(/^Cambió el pago/)
  await orderLoaves(
    'luis',
    {
      source: 'pos',
      cash_usdt: '20',
      meta: { corrects: second.invoice_number, scheduled_for: '2099-01-12T10:00' },
    },
    { type: 'delivery', delivery_info: { address: ADDRESS } },
  )
  await voidIt(second)
  expect(told()).toMatch(/ahora es para el 12\/01\/2099, 10:00$/)
  // The ride itself moves to the new date, not just the message: 10:00 at the store is again 14:00
  // in UTC.
  expect(world.rides.find((ride) => ride.id === id)!.scheduled_at).toBe('2099-01-12T14:00:00.000Z')
})

// The reverse order of steps: the credit note comes first, so the old order is already void when
// the correction is entered. What has happened to the goods has to be found through it all the
// same.
test.each([
  ['delivered: no second driver', BY_DRIVER, { status: 'completed', payment_status: 'paid' }],
  [
    'brought by the store: no driver',
    ['complete'],
    { status: 'completed', payment_status: 'paid' },
  ],
  ['not brought yet: paid at the door', [], { status: 'confirmed', payment_status: 'unpaid' }],
])('an order that is voided first and corrected later, %s', async (_, steps, expected) => {
  const first = await orderAccepted()
  for (const name of steps) await stepOf(first.id, name)
  await voidIt(first)
  const second = await correct(first, 5, 20)
  // Goods that have arrived make the correction completed and paid at once. Otherwise it waits to
  // be brought, and its cash is still to come.
  expect(second).toMatchObject(expected)
})

test('the driver charges for the delivery only of a sale by QR, and only once that is paid', async () => {
  personIn(world, PEOPLE.maria.id).fires_balance = 2000
  const calls = listenForCalls()
  // The sale is for somebody without an account's name on it: the contact given at the till is
  // what the driver must see.
  const order = await orderLoaves('sofia', PAYMENTS['by QR'], {
    delivery_info: { customer: { name: 'Ana', phone: '+584165550142' }, address: ADDRESS },
  })
  await call('sofia', 'POST /transport/create', { kind: 'delivery', order_id: order.id })
  // The sale isn't paid yet, so no driver is called for it, although the store has asked for one.
  expect([calls(), await waiting()]).toEqual([0, ['brisa-order-2']])
  await payByQr(order.id)
  expect([calls(), newsFor('maria')]).toEqual([1, []])

  // Read after the 800 Fires for the goods have come in, and before the fare is held.
  const stores = wallet()
  const request = await take(order.id)
  expect(request.notes).toMatch(
    /^Pedido #\d+ · Ana · \+584165550142\nCobra el delivery con «Factura QR»$/,
  )
  await payDriver(request.id)
  // Taking the order held the fare, and the buyer's payment to the driver brought it back to the
  // store, so the wallet stands where it was.
  expect([firesOf('maria'), wallet()]).toEqual([1200 - request.fare_fires, stores])
  // When the store can't deliver after all, both payments are given back.
  await voidIt(order)
  // The buyer gets both payments back. The store loses the 800 for the goods and no more, as the
  // fare that it held returns as well.
  expect([firesOf('maria'), wallet()]).toEqual([2000, stores - 800])

  // An order from the shop's page has the delivery in its price. Its driver must not be able to
  // charge for it again.
  const bread = await orderAccepted()
  const paidWithOrder = await take(bread.id)
  expect(await call('carlos', `POST /transport/${paidWithOrder.id}/payment/start`)).toMatchObject({
    refused: 409,
    error: 'El cliente ya paga este delivery con su pedido',
  })
})

test('staff who serve a client at home go there alone: no driver is offered the trip, or paid', async () => {
  const { brisa } = STORES
  const order = orderIn(world, 'brisa-order-1')
  // Just the massage is kept. An order counts as served at home if each of its items has an
  // appointment: goods among them would need a driver.
  const items = order.items.filter(({ product_id }) => product_id === 'brisa-masaje')
  Object.assign(order, { type: 'delivery', status: 'confirmed', items })
  order.invoice.delivery_info = { address: ADDRESS }
  expect(await waiting()).not.toContain(order.id)
  expect(await take(order.id)).toBeUndefined()
  const asked = { kind: 'delivery', order_id: order.id }
  // Asking for a driver is answered with nothing instead of a refusal, and no ride is made.
  expect(await call('daniela', 'POST /transport/create', asked)).toEqual({})
  // The desk doesn't show that the order waits for a driver.
  expect(toListed(world, order).transport_status).toBeUndefined()

  // The appointment has begun. The invoice is corrected, but not voided yet.
  for (const hour of hoursOf(world, order)) hour.start_at = new Date(0).toISOString()
  await call('daniela', `POST /store/${brisa.id}/cash/open`, { opening_balance: {} })
  const corrected = await call('daniela', 'POST /store/order/create', {
    store_id: brisa.id,
    items: [{ product_id: 'brisa-masaje', quantity: 1, modifiers: [], doc_forms: [] }],
    type: 'delivery',
    delivery_info: { address: ADDRESS },
    payment_method: { source: 'pos', cash_usdt: 50, meta: { corrects: order.invoice_number } },
  })
  const next = { kind: 'delivery', order_id: corrected.order.id }
  expect(await call('daniela', 'POST /transport/create', next)).toEqual({})
  expect(await waiting()).not.toContain(next.order_id)

  // An empty wallet can't pay a driver. This matters as long as the store also sells goods that
  // somebody would have to bring.
  accountOf(world, brisa.id).balance = 0
  const quote = () =>
    call('maria', 'POST /store/order/delivery-quote', {
      store_id: brisa.id,
      subtotal_usdt: 40,
      delivery_info: { address: ADDRESS },
    })
  expect((await quote()).error).toBe('Delivery no disponible: saldo insuficiente en tienda')
  const salon = storeIn(world, brisa.id)
  // Leaves the products with a calendar, for which staff go to the client. The wallet is still
  // empty, but no longer stands in the way.
  salon.products = salon.products.filter(({ has_calendar }) => has_calendar)
  expect(
    (await quote()).fee_usdt,
    'staff need no driver, but the client pays for their way',
  ).toBeGreaterThan(0)
})

// Three people are concerned: a driver on the way to the store, and two buyers who pick up their
// orders there.
test('when a store moves, buyers who pick up there and drivers read the new address', async () => {
  const route = `PATCH /store/${espiga.id}/settings`
  const maps_url = 'https://www.google.com/maps/@10.49,-66.88,17z'
  const old = { address: 'Calle Real 12', maps_url, lat: 10.49, lng: -66.88 }
  await call('luis', route, { location_patch: old })
  const { id } = await orderAccepted()
  const { id: rideId } = await take(id)
  // The ride's start is worked out at each call, so the same function shows it before and after
  // the move.
  const start = () => tripEnds(world.rides.find((one) => one.id === rideId)!).from
  expect(start()).toEqual({ lat: 10.49, lng: -66.88 })
  const { id: fetched } = await orderBread({ type: 'pickup', delivery_info: undefined })
  await orderLoaves('valeria', {}, { type: 'pickup', delivery_info: undefined })
  const address = 'Plaza Altamira'
  // Counts the messages that end with the new address, for each of the three.
  const told = () =>
    ['maria', 'carlos', 'valeria'].map(
      (who) =>
        world.inboxMessages.filter(
          ({ user_id, content }) =>
            user_id === PEOPLE[who as PersonName].id && content.endsWith(address),
        ).length,
    )
  // A place shared from a phone has no coordinates, and must not keep those of the old one.
  const next = { address, maps_url: 'https://maps.app.goo.gl/x1' }
  await call('luis', route, { location_patch: next })
  // The same address is saved a second time. That is no move, so each of them still has one
  // message.
  await call('luis', route, { location_patch: next })
  expect(told()).toEqual([1, 1, 1])
  expect(start()).not.toEqual({ lat: 10.49, lng: -66.88 })
  await moveTo(fetched, 'cancelled')
})
