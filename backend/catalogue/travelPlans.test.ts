/*
 * Tests what happens to bookings, seat counts and messages when a store changes a trip that people
 * have already booked. The steps run through the backend's routes and build on one another in a
 * single shared world, so their order matters. Whether the old departure has passed decides the
 * outcome: travellers follow a trip that has yet to leave, while a new date after departure starts
 * an empty trip.
 */
import { expect, test } from 'vitest'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'
import { inDays } from '../server/storeDays.ts'
import { isPast } from '../store/onSale.ts'

const { world, call } = await ownBackend()
const TRIP = 'brisa-losroques'
const PLAN = `/store/product/${TRIP}/travel-plan`
const products = () => world.stores.find(({ id }) => id === STORES.brisa.id)!.products
const plan = () => products().find(({ id }) => id === TRIP)!.travel_plan_details!
/**
 * Sends the whole current plan with a new departure. It also sets the destination back to Los
 * Roques, which matters after a step that changed it.
 */
const save = (departure_at: string) =>
  call('admin', `PUT ${PLAN}`, { ...plan(), destination: 'Los Roques', departure_at })

test("a trip's departure is in its store's time", () => {
  // Builds a local time without a zone, as a form would send it: UTC less 240 minutes, cut after
  // the minutes. The cut loses up to 59 seconds, so two minutes either way keep each case on its
  // own side of now.
  const typed = (minutes: number) =>
    new Date(Date.now() + (minutes - 240) * 60_000).toISOString().slice(0, 16)
  expect([typed(-2), typed(2), inDays(-1), inDays(1), null].map(isPast)).toEqual([
    true,
    false,
    true,
    false,
    false,
  ])
})

test('seats and travellers belong to one departure', async () => {
  const book = async () =>
    (
      await call('valeria', 'POST /store/order/create', {
        store_id: STORES.brisa.id,
        items: [{ product_id: TRIP, quantity: 2, modifiers: [], doc_forms: [] }],
        type: 'pickup',
        payment_method: { source: 'storefront', cash_usdt: 360 },
      })
    ).order.id as string
  const departures = async () =>
    (await call('valeria', 'GET /store/order/travel-bookings/my')).bookings.map(
      ({ departure_at }: { departure_at: string }) => departure_at,
    )
  const [lastWeek, soon, later, next] = [-7, 7, 9, 14].map(inDays) as [
    string,
    string,
    string,
    string,
  ]
  // The departure must lie ahead before anyone books, and the next save then moves a trip that
  // already has a booking.
  await save(soon)
  const first = await book()
  await save(later)
  // The seats stay taken and the booking shows the new day, because this departure was moved, not
  // replaced.
  expect([plan().booked_count, await departures()]).toEqual([13, [later]])
  // Saving the same day again must not send a second message.
  await save(later)
  const told = () =>
    world.inboxMessages.filter(
      ({ user_id, title }) => user_id === PEOPLE.valeria.id && title.startsWith('Cambió la salida'),
    )
  expect(told(), 'one message').toHaveLength(1)
  await call('admin', `PUT ${PLAN}`, { ...plan(), meeting_point: 'Muelle 2' })
  expect(told().filter(({ content }) => content.includes('Muelle 2'))).toHaveLength(1)
  // A newer message replaces the older one as the unread one, so a traveller doesn't act on
  // outdated details.
  expect(
    told().filter(({ is_read }) => !is_read),
    'only the latest change is unread',
  ).toHaveLength(1)
  const tellsReturn = async (day: string) => {
    await call('admin', `PUT ${PLAN}`, { ...plan(), return_at: `2099-01-${day}T15:00` })
    expect(world.inboxMessages[0]).toMatchObject({
      user_id: PEOPLE.valeria.id,
      title: expect.stringContaining(`retorno ${day}/01/2099, 15:00`),
    })
  }
  await tellsReturn('03')
  // Only a space is added here, and it must not show up in the title checked below.
  await call('admin', `PUT ${PLAN}`, { ...plan(), destination: 'Los Roques ' })
  await call('admin', `PUT ${PLAN}`, { ...plan(), destination: 'Cayo Sal' })
  await call('admin', `PUT ${PLAN}`, { ...plan(), departure_at: next })
  // The last save changed only the departure, yet the title also has the new destination, the
  // meeting point and the return, since the traveller hasn't read the earlier changes.
  expect(world.inboxMessages[0]).toMatchObject({
    user_id: PEOPLE.valeria.id,
    title: expect.stringMatching(
      /tu viaje a Los Roques: ahora a Cayo Sal, .*, Muelle 2, retorno 03/,
    ),
  })
  const order = world.orders.find(({ id }) => id === first)!
  // A customer who paid at the pier, without an account.
  order.customer_id = null
  // Without an account there is nobody to write to, so the count for the customer stays at two and
  // the store's admin gets a message with the invoice number instead.
  await save(soon)
  await save(later)
  order.customer_id = PEOPLE.valeria.id
  expect(told()).toHaveLength(2)
  expect(world.inboxMessages[0]).toMatchObject({
    user_id: PEOPLE.admin.id,
    content: expect.stringContaining(String(order.invoice_number)),
  })
  // The trip is still ahead and has seats sold, so neither its plan nor the whole product may be
  // deleted.
  expect(await call('admin', `DELETE ${PLAN}`)).toMatchObject({
    refused: 409,
    error: expect.stringContaining('tiene 13 cupos vendidos.'),
  })
  const whole = { product_ids: [TRIP] }
  expect(
    await call('admin', `POST /store/${STORES.brisa.id}/products/bulk-delete`, whole),
  ).toMatchObject({ refused: 409 })

  // After the departure has passed, its travellers are still told when the return changes.
  await save(lastWeek)
  await tellsReturn('04')
  // The boat had to stay in port, and its travellers leave with the next.
  await call('admin', `PUT ${PLAN}`, { ...plan(), departure_at: soon, keeps_travellers: true })
  expect([plan().booked_count, await departures()]).toEqual([13, [soon]])

  // The same change from a past day to a future one, but without `keeps_travellers`: the new
  // departure starts with no seats taken.
  await save(lastWeek)
  await save(next)
  expect(plan().booked_count).toBe(0)
  await book()
  // The cancelled order belongs to the past departure, so the two seats just booked on the next
  // one must stay counted.
  await call('admin', `POST /store/order/${first}/status`, { status: 'cancelled' })
  expect(plan().booked_count).toBe(2)
  expect((await departures()).toSorted()).toEqual([lastWeek, next])

  // Set directly, without the route, so that the departure passes without any traveller being
  // moved or told. The plan can then be deleted, and both bookings keep their own departure days.
  plan().departure_at = lastWeek
  expect(await call('admin', `DELETE ${PLAN}`)).toEqual({ success: true })
  expect(await departures()).toHaveLength(2)
})

test("a message tells each of an order's two trips that leaves earlier, also after the order is corrected", async () => {
  const back = 'ferry-back'
  const trip = products().find(({ id }) => id === TRIP)!
  const planBack = { ...plan(), id: 'plan-back', destination: 'Porlamar', departure_at: inDays(20) }
  // The second trip is a copy of the first with its own product and plan ids, so one order can
  // hold two trips that change separately.
  products().push({ ...trip, id: back, travel_plan_details: planBack })
  const items = [TRIP, back].map((product_id) => ({ product_id, quantity: 1 }))
  // The order is Maria's whoever enters it, so the admin's correction later still belongs to the
  // same traveller.
  const buy = async (buyer: PersonName, payment: object) =>
    (
      await call(buyer, 'POST /store/order/create', {
        store_id: STORES.brisa.id,
        items: items.map((item) => ({ ...item, modifiers: [], doc_forms: [] })),
        type: 'pickup',
        customer_id: PEOPLE.maria.id,
        payment_method: { cash_usdt: 360, ...payment },
      })
    ).order
  const order = await buy('maria', { source: 'storefront' })
  await save(inDays(15))
  const moved = { ...planBack, departure_at: inDays(19) }
  await call('admin', `PUT /store/product/${back}/travel-plan`, moved)
  const unreadOf = ({ invoice_number }: { invoice_number: number }) =>
    world.inboxMessages.filter(
      ({ is_read, message_type, metadata }) =>
        !is_read &&
        message_type === 'reserva_cambiada' &&
        metadata?.invoice_number === invoice_number,
    )
  expect(unreadOf(order)).toHaveLength(2)
  await call('admin', `POST /store/${STORES.brisa.id}/cash/open`, {})
  // The correction is a new order with its own invoice number, and the original is then credited.
  // The unread messages must be found under the new number.
  const corrected = await buy('admin', { source: 'pos', meta: { corrects: order.invoice_number } })
  await call('admin', `POST /store/order/${order.id}/credit-note`, { reason: 'Otro precio' })
  expect(unreadOf(corrected)).toHaveLength(2)
  await save(inDays(14))
  // Moving the first trip again replaces its own unread message and leaves the other trip's alone,
  // so there are still two.
  expect(unreadOf(corrected), 'only the latest change is unread').toHaveLength(2)
})
