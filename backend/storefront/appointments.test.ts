/*
 * Follows appointments from a free time through hold, order and confirmation to their move,
 * cancellation or reminder. The tests call routes as named people, then compare the answers, the
 * records in `world` and the messages in each person's inbox. A refused call gives an object with
 * its status in `refused`, so refusals are compared like other answers. Where a test needs a time
 * already past or a lapsed hold, it writes to `world` directly. Many tests start from
 * `world.appointments[0]`, a massage with Patricia, so its fields matter to almost all of them.
 */
import { expect, test } from 'vitest'
import type { InboxMessage } from '@/shell/records'
import type { OrderType } from '@/store/orders/orderRecords'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, type PersonName, STORES } from '../server/people.ts'
import { storeMomentOf } from '../server/storeDays.ts'
import { tellUnaccepted } from '../store/tellUnaccepted.ts'
import { workdaysOf } from '../store_finance/calendars.ts'
import { remindCustomers } from './remindCustomers.ts'

const { backend, world, call } = await ownBackend()
const APPOINTMENTS = `/store/${STORES.brisa.id}/appointments`

const lineAt = (hold_id: string) => ({
  product_id: 'brisa-masaje',
  quantity: 1,
  modifiers: [],
  doc_forms: [],
  appointment: { hold_id },
})

/** An order for a massage at the time that is held. */
const massageAt = (hold_id: string, source = 'storefront') => ({
  store_id: STORES.brisa.id,
  items: [lineAt(hold_id)],
  type: 'pickup',
  payment_method: { source, cash_usdt: 25 },
})

// `end` is both the name of the case and the last part of the path that is called, so the two ways
// to end an order must have the same effects.
test.each([
  ['status', { status: 'cancelled' }],
  ['credit-note', { reason: 'Prueba' }],
])('an order that ends by %s frees its appointment, and everybody sees that', async (end, body) => {
  const { start_at } = world.appointments[0]!
  // The span starts and ends at the same moment, so the answer holds one slot if that time is free
  // and none if it is taken.
  const isFreeAt = async (store: string, staff: string) => {
    const query = `staff_id=${staff}&from=${start_at}&to=${start_at}`
    const path = `/store/${store}/appointments/availability?${query}`
    return (await call('valeria', `GET ${path}`)).slots.length === 1
  }
  // Patricia works at two salons on the same days, and can be at only one of them.
  const calendarOf = (staff: string) => world.calendars.find(({ staff_id }) => staff_id === staff)!
  // Both calendars now share one list of hours. The time is thus within her hours at either salon,
  // and only the appointment can make it unavailable.
  calendarOf('aurora-patricia').schedules = calendarOf('patricia').schedules
  // The two salons must agree before the common answer is returned, so each later call also checks
  // that neither offers a time that the other has taken.
  const isFree = async () => {
    const other = await isFreeAt(STORES.aurora.id, 'aurora-patricia')
    expect(await isFreeAt(STORES.brisa.id, 'patricia')).toBe(other)
    return other
  }
  // Four views of one appointment: the store's agenda, Patricia's own list there, and the profiles
  // of Patricia and Maria. `join` gives a bare status only if a view lists exactly one
  // appointment; a second would give "confirmed,confirmed" and fail.
  const states = () =>
    Promise.all(
      [
        ['patricia', APPOINTMENTS],
        ['patricia', `${APPOINTMENTS}/mine`],
        ['patricia', `/profile/${PEOPLE.patricia.id}/appointments`],
        ['maria', `/profile/${PEOPLE.maria.id}/appointments`],
      ].map(async ([who, path]) => {
        const { appointments } = await call(who as PersonName, `GET ${path}`)
        return appointments.map(({ status }: { status: string }) => status).join()
      }),
    )
  expect([await isFree(), ...(await states())]).toEqual([false, ...Array(4).fill('confirmed')])
  // After she has left the first, colleagues there see its clients.
  const job = world.staff.find(({ id }) => id === 'patricia')!
  // Only her job at Brisa stops, and its appointment no longer blocks her at Aurora. The job is
  // restored before the order ends, so that the change seen afterwards comes from the order alone.
  job.is_active = false
  expect(await isFreeAt(STORES.aurora.id, 'aurora-patricia')).toBe(true)
  job.is_active = true
  await call('admin', `POST /store/order/brisa-order-1/${end}`, body)
  expect([await isFree(), ...(await states())]).toEqual([true, ...Array(4).fill('cancelled')])
  // The newest message comes first, so this reads what the end of the order has just sent.
  const [news] = (await call('maria', 'GET /messages')).messages
  expect(news).toMatchObject({
    title: expect.stringContaining('canceló tu pedido'),
    is_read: false,
  })
  expect(news.content).toContain('Ya no tienes la cita del')
  const [toAttendant] = (await call('patricia', 'GET /messages')).messages
  expect(toAttendant.title).toBe(
    `Ya no tienes la cita del ${storeMomentOf(start_at)} en Brisa Spa y Viajes`,
  )
})

test('a store that closes at midnight, entered as 23:59, can sell the last hour', () => {
  // Taken literally, 22:00 to 23:59 is 119 minutes and fits a single hour. Two slots are right
  // only if 23:59 counts as midnight: 22:00 and 23:00.
  const hours = { start_time: '22:00', end_time: '23:59', break_minutes_between_appointments: 0 }
  // The same hours on all seven weekdays make the result independent of the day on which the test
  // runs.
  const schedules = [0, 1, 2, 3, 4, 5, 6].map((weekday) => ({ weekday, ...hours }))
  const calendar = { staff_id: 'patricia', default_slot_minutes: 60, schedules }
  const [workday] = workdaysOf(calendar, Date.now(), Date.now(), null)
  expect(workday!.slots).toHaveLength(2)
})

test('customers can change to a time that overlaps the one they hold, which is then free', async () => {
  const day = Date.parse(world.appointments[0]!.start_at)
  const at = (hoursLater: number) => new Date(day + hoursLater * 3_600_000).toISOString()
  // `replaces_hold_id` names the hold to give up. Left undefined, it drops out of the request, and
  // the customer's own hold then blocks like anybody else's.
  const hold = (hoursLater: number, replaces_hold_id?: string) =>
    call('valeria', `POST ${APPOINTMENTS}/hold`, {
      staff_id: 'patricia',
      service_product_id: 'brisa-masaje',
      start_at: at(hoursLater),
      replaces_hold_id,
    })
  const massage = backend.storeOf(STORES.brisa.id).products.find(({ id }) => id === 'brisa-masaje')!
  const minutes = massage.default_duration_minutes
  // Three hours make neighbouring times overlap: a massage at +1 lasts until +4, so one at +2
  // collides with it.
  massage.default_duration_minutes = 180
  // The first answer is lost, so the second try names the same wish.
  await hold(1, 'wish')
  // 'wish' is the ID of no hold, but the first hold keeps it in `replaces`. The repeated call
  // finds that hold by it, lets it lapse and takes the same time again.
  const { hold_id } = await hold(1, 'wish')
  expect(await hold(2)).toMatchObject({ refused: 409 })
  const query = `staff_id=patricia&service_product_id=brisa-masaje&from=${at(2)}&to=${at(2)}`
  const slots = async (replaced = '') =>
    (
      await call(
        'valeria',
        `GET ${APPOINTMENTS}/availability?${query}&replaces_hold_id=${replaced}`,
      )
    ).slots.length
  // The same time is taken for a request that names no hold, and free for one that names the hold
  // in its way.
  expect([await slots(), await slots(hold_id)]).toEqual([0, 1])
  // The answer is lost, and the same time is asked for again.
  await hold(2, hold_id)
  // `hold_id` has lapsed by now. The hold made by the lost call carries it in `replaces`, so the
  // old name still leads to the one that blocks the time.
  const changed = await hold(2, hold_id)
  expect(changed).toMatchObject({ start_at: at(2) })
  // She changes back to the first time, which is free again.
  const { hold_id: last } = await hold(1, changed.hold_id)
  // A `held_until` in the past ends the hold, and the service gets back its own length, so neither
  // is left behind in the shared records.
  world.appointments.find(({ id }) => id === last)!.held_until = 0
  massage.default_duration_minutes = minutes
})

test("the till can move a sold appointment to a time that overlaps it; customers can't", async () => {
  const { id, start_at, staff_id, service_product_id } = world.appointments[0]!
  // Asks for the very time of the sold appointment and names that appointment as the one to
  // replace.
  const move = (who: PersonName) =>
    call(who, `POST ${APPOINTMENTS}/hold`, {
      staff_id,
      service_product_id,
      start_at,
      replaces_hold_id: id,
    })
  // Sold appointments count as replaceable only for staff with access to the till, so for Valeria
  // the sold one still blocks its time.
  expect(await move('valeria')).toMatchObject({ refused: 409 })
  const { hold_id } = await move('admin')
  const moved = world.appointments.find((one) => one.id === hold_id)!
  expect(moved).toMatchObject({ start_at })
  // The new hold was never sold, so it is made to lapse.
  moved.held_until = 0
})

test('an order can book only the services that it sold', async () => {
  // The holds start one or two hours after the first appointment, which is sold and keeps its own
  // time.
  const hold = async (hoursLater: number) => {
    const start_at = Date.parse(world.appointments[0]!.start_at) + hoursLater * 3_600_000
    const { hold_id } = await call('valeria', `POST ${APPOINTMENTS}/hold`, {
      staff_id: 'patricia',
      service_product_id: 'brisa-masaje',
      start_at: new Date(start_at).toISOString(),
    })
    return hold_id as string
  }
  // The order names no hold, so it is the confirmation that ties a time to it.
  const buy = async (product_id: string) =>
    (
      await call('valeria', 'POST /store/order/create', {
        store_id: STORES.brisa.id,
        items: [{ product_id, quantity: 1, modifiers: [], doc_forms: [] }],
        type: 'pickup',
        payment_method: { source: 'storefront', cash_usdt: 25 },
      })
    ).order.id
  const confirm = (order_id: string, ...hold_ids: string[]) =>
    call('valeria', `POST ${APPOINTMENTS}/confirm`, { hold_ids, order_id })
  // The array awaits its elements one after the other, so the second hold is asked for when the
  // first exists.
  const [first, second] = [await hold(1), await hold(2)]
  const massage = await buy('brisa-masaje')
  // The order holds only a cream, which can't pay for a massage.
  expect(await confirm(await buy('brisa-crema'), first)).toMatchObject({ refused: 409 })
  // One massage was bought, so two holds are too many. The call is refused before it books either,
  // and `first` can still be confirmed alone.
  expect(await confirm(massage, first, second)).toMatchObject({ refused: 409 })
  expect(await confirm(massage, first)).toEqual({ success: true })
  // A repeated call succeeds, as the first answer may be lost.
  expect(await confirm(massage, first)).toEqual({ success: true })
  // The order's one massage already has its time, so a second hold is refused even when it comes
  // in a call of its own.
  expect(await confirm(massage, second)).toMatchObject({ refused: 409 })
})

test('a customer can pay at the till after the appointment is over', async () => {
  await call('admin', `POST /store/${STORES.brisa.id}/cash/open`, {})
  // The appointment began two hours ago and ended one hour ago. It has no order yet, so it is
  // still unsold.
  const hold = {
    ...world.appointments[0]!,
    id: 'servida',
    start_at: new Date(Date.now() - 7_200_000).toISOString(),
    end_at: new Date(Date.now() - 3_600_000).toISOString(),
    order_id: undefined,
  }
  world.appointments.push(hold)
  const pay = (source: string) =>
    call('admin', 'POST /store/order/create', massageAt(hold.id, source))
  // Both attempts have the same buyer and the same hold. Only `source` differs, so it alone
  // decides whether a time that is over can be sold.
  expect(await pay('storefront')).toMatchObject({ refused: 409 })
  const { order } = await pay('pos')
  const confirmation = { hold_ids: [hold.id], order_id: order.id }
  expect(await call('admin', `POST ${APPOINTMENTS}/confirm`, confirmation)).toEqual({
    success: true,
  })
})

test("the store's desk and the person who gives an appointment read its time; the desk also reads with whom", async () => {
  // A copy with its own ID and no order, 60 hours ahead, so that it is unsold and lies in the
  // future.
  const hold = {
    ...world.appointments[0]!,
    id: 'avisada',
    start_at: new Date(Date.now() + 60 * 3_600_000).toISOString(),
    end_at: new Date(Date.now() + 61 * 3_600_000).toISOString(),
    order_id: undefined,
  }
  world.appointments.push(hold)
  const { order } = await call('valeria', 'POST /store/order/create', massageAt(hold.id))
  // Daniela reads the time as soon as the order is placed, before anything is confirmed.
  const [news] = (await call('daniela', 'GET /messages')).messages
  expect(news.content).toContain(`Cita: ${storeMomentOf(hold.start_at)} con Patricia León`)
  const confirmation = { hold_ids: [hold.id], order_id: order.id }
  const confirm = () => call('valeria', `POST ${APPOINTMENTS}/confirm`, confirmation)
  await confirm()
  // The call is repeated, as its answer may be lost.
  await confirm()
  const bookings = async () =>
    (await call('patricia', 'GET /messages')).messages.filter(({ title }: { title: string }) =>
      title.startsWith('Tienes una cita en Brisa Spa y Viajes: '),
    )
  const read = await bookings()
  // The second confirmation finds the hold with its order already set, so it books nothing new and
  // tells Patricia nothing.
  expect(read).toHaveLength(1)
  // Her message goes from the time straight to the customer, without the name of the attendant,
  // which is her own.
  expect(read[0].content).toMatch(`${storeMomentOf(hold.start_at)}\nCliente: Valeria Soto`)
  await call('daniela', `POST /store/order/${order.id}/status`, { status: 'cancelled' })
  expect(await bookings(), 'the booking is no longer unread').toMatchObject([{ is_read: true }])

  // Another customer books the same time, after Patricia has read that it is free.
  const next = { ...hold, id: 'otra-vez', order_id: undefined }
  // The copy clears `order_id` because the confirmation has set it on `hold`; with it, this time
  // would count as sold.
  world.appointments.push(next)
  const sale = await call('maria', 'POST /store/order/create', {
    ...massageAt(next.id),
    type: 'delivery',
    delivery_info: { address: 'Calle Páez, El Hatillo' },
    payment_method: { source: 'storefront', cash_usdt: 90 },
  })
  const again = { hold_ids: [next.id], order_id: sale.order.id }
  await call('maria', `POST ${APPOINTMENTS}/confirm`, again)
  const hour = storeMomentOf(hold.start_at)
  // Newest first, and the lengths must match, so Patricia has exactly three messages: the new
  // booking, the cancellation and the first booking. The new one says "Vuelves a tener" because
  // the last thing she read about this hour was that she had lost it, and both older ones are
  // marked read.
  expect((await call('patricia', 'GET /messages')).messages).toMatchObject([
    {
      title: `Vuelves a tener una cita en Brisa Spa y Viajes: ${hour}`,
      content: expect.stringContaining('A domicilio: Calle Páez, El Hatillo'),
      message_type: 'reserva_cambiada',
    },
    { title: `Ya no tienes la cita del ${hour} en Brisa Spa y Viajes`, is_read: true },
    { is_read: true },
  ])
})

test('when the till moves an appointment, the customer reads the old and the new time and person', async () => {
  await call('admin', `POST /store/${STORES.brisa.id}/cash/open`, {})
  const now = Date.now()
  // Puts a hold into the world, sells it and confirms it. The ID is built from buyer and day, such
  // as "valeria-en-52-dias", so that a later call can name it in `replaces`. As `now` is fixed
  // once, two bookings with the same `days` start at the same moment.
  const bookIn = async (
    days: number,
    buyer: PersonName,
    payment: object = {},
    replaces?: string,
    staff_id = 'patricia',
  ) => {
    const start = now + days * 24 * 3_600_000
    const hold = {
      ...world.appointments[0]!,
      id: `${buyer}-en-${days}-dias`,
      staff_id,
      start_at: new Date(start).toISOString(),
      end_at: new Date(start + 3_600_000).toISOString(),
      order_id: undefined,
      replaces,
    }
    world.appointments.push(hold)
    const sale = massageAt(hold.id)
    const payment_method = { ...sale.payment_method, ...payment }
    const { order } = await call(buyer, 'POST /store/order/create', { ...sale, payment_method })
    await call(buyer, `POST ${APPOINTMENTS}/confirm`, { hold_ids: [hold.id], order_id: order.id })
    return { ...order, start_at: hold.start_at, hour: storeMomentOf(hold.start_at) }
  }
  const first = await bookIn(50, 'valeria')
  const meta = { corrects: first.invoice_number }
  // Same hour, other person: the till sells a correction of Valeria's invoice with Daniela, and
  // for now both invoices stand.
  await bookIn(50, 'admin', { source: 'pos', meta }, undefined, 'daniela')
  // 50 × 24 − 2 = 1198 hours from now is two hours before the appointment, when a reminder would
  // otherwise be due.
  remindCustomers(backend, now + (50 * 24 - 2) * 3_600_000)
  // An appointment that was moved brings no reminder, even before the old invoice is voided.
  expect((await call('valeria', 'GET /messages')).messages).toEqual([])
  // Voiding the old invoice completes the move, and only then does the customer get her one
  // message about it.
  await call('admin', `POST /store/order/${first.id}/credit-note`, { reason: 'Otro día' })
  const [news] = (await call('valeria', 'GET /messages')).messages
  expect(news.message_type).toBe('reserva_cambiada')
  expect(news.content).toContain(
    `Ya no tienes la cita del ${first.hour} con Patricia León\nAhora tienes la cita del ${first.hour} con Daniela Rojas`,
  )

  // An appointment that stays in a correction is no news: a message would make Patricia stay away.
  const told = async () =>
    (await call('patricia', 'GET /messages')).messages.filter(
      ({ message_type }: { message_type: string }) => message_type.startsWith('cita'),
    ).length
  const kept = await bookIn(52, 'valeria')
  const before = await told()
  const corrected = { source: 'pos', meta: { corrects: kept.invoice_number } }
  // Time, person and service stay the same, and the new hold names the old one as replaced. Only
  // the invoice changes, so Patricia's count must not move.
  await bookIn(52, 'admin', corrected, 'valeria-en-52-dias')
  await call('admin', `POST /store/order/${kept.id}/credit-note`, { reason: 'Otro precio' })
  expect(await told()).toBe(before)

  // The client may have a new address.
  const address = 'Calle Páez, El Hatillo'
  const edit = { payment_method: kept.payment_method, delivery_info: { address } }
  const home = await bookIn(53, 'valeria')
  // Each run sets the type and clears the stored address, so that the same PATCH is a change of
  // address both times.
  const readAfter = async (type: OrderType) => {
    const stored = world.orders.find(({ id }) => id === home.id)!
    Object.assign(stored, { type })
    stored.invoice.delivery_info = null
    await call('admin', `PATCH /store/order/${home.id}/invoice`, edit)
    return (await call('patricia', 'GET /messages')).messages[0]
  }
  // The newest message is still the booking itself, so the change of address sent nothing.
  expect((await readAfter('pickup')).title, 'an address doesn’t matter at the salon').toContain(
    'Tienes una cita',
  )
  const place = await readAfter('delivery')
  expect(place).toMatchObject({
    title: `Cambió la dirección de tu cita del ${home.hour} en Brisa Spa y Viajes`,
    content: expect.stringContaining(`Ahora es en: ${address}`),
  })

  // When an appointment is moved forward, Patricia reads both times. The old one alone would look
  // like a free day.
  const late = await bookIn(55, 'valeria')
  // The new time is a day earlier than the old one, 54 days ahead instead of 55.
  const soon = await bookIn(54, 'admin', { source: 'pos', meta: { corrects: late.invoice_number } })
  await call('admin', `POST /store/order/${late.id}/credit-note`, { reason: 'Otra hora' })
  const [moved, booked] = (await call('patricia', 'GET /messages')).messages
  expect(moved).toMatchObject({
    title: `Cambió tu cita en Brisa Spa y Viajes: ${soon.hour}, ya no ${late.hour}`,
    message_type: 'reserva_cambiada',
  })
  // The message for the new booking is marked read once the move is told, which leaves Patricia a
  // single unread one.
  expect(booked, 'one message for both').toMatchObject({ message_type: 'cita', is_read: true })

  // Staff who serve at home read the new place, as they already know the old address.
  const placeAfter = async (day: number, nextDay: number, nextPlace: string | null) => {
    // Type and address are set together on the stored order, as an address counts only for a
    // delivery.
    const send = (id: string, to: string | null) => {
      const stored = world.orders.find((one) => one.id === id)!
      stored.type = to ? 'delivery' : 'pickup'
      stored.invoice.delivery_info = to ? { address: to } : null
    }
    const old = await bookIn(day, 'valeria')
    send(old.id, 'Calle Sucre, Chacao')
    const correction = { source: 'pos', meta: { corrects: old.invoice_number } }
    const next = await bookIn(nextDay, 'admin', correction, `valeria-en-${day}-dias`)
    send(next.id, nextPlace)
    await call('admin', `POST /store/order/${old.id}/credit-note`, { reason: 'Otro lugar' })
    return (await call('patricia', 'GET /messages')).messages[0].content
  }
  expect(await placeAfter(56, 57, address)).toContain(`Ahora es en: ${address}`)
  expect(await placeAfter(58, 59, null)).toContain('Ahora es en: Brisa Spa y Viajes')
  // Day and time are equal here, so a new place alone is enough to be told.
  expect(await placeAfter(60, 60, null)).toContain('Ahora es en: Brisa Spa y Viajes')
  // The time changes but the address doesn't, so the message leaves the place out.
  expect(await placeAfter(61, 62, 'Calle Sucre, Chacao')).not.toContain('Ahora es en')
})

test('a service under way keeps its appointment when its invoice is corrected, and nobody reads that it is cancelled', async () => {
  await call('admin', `POST /store/${STORES.brisa.id}/cash/open`, {})
  // Sells a massage with no time attached, because the test ties the appointment to the order by
  // hand.
  const sell = async (who: PersonName, payment: object) => {
    const { items, ...sale } = massageAt('')
    const payment_method = { ...sale.payment_method, ...payment }
    const plain = items.map((item) => ({ ...item, appointment: null }))
    const asked = { ...sale, items: plain, payment_method }
    return (await call(who, 'POST /store/order/create', asked)).order
  }
  const losses = async () => {
    const inboxes = await Promise.all(
      (['valeria', 'patricia'] as const).map((who) => call(who, 'GET /messages')),
    )
    // Splitting gives one piece more than there are matches. That is enough here, as the results
    // are only compared with each other.
    return JSON.stringify(inboxes).split('Ya no tienes').length
  }
  const order = await sell('valeria', {})
  // Began ten minutes ago and lasts another two and a half hours, so it is under way throughout
  // the test.
  const hour = {
    ...world.appointments[0]!,
    id: 'en-curso',
    start_at: new Date(Date.now() - 600_000).toISOString(),
    end_at: new Date(Date.now() + 9_000_000).toISOString(),
    order_id: order.id,
  }
  world.appointments.push(hour)
  const before = await losses()
  // The correction is sold while the old invoice still stands, so there is an order to take over
  // the appointment when the old one is voided.
  const next = await sell('admin', { source: 'pos', meta: { corrects: order.invoice_number } })
  // A new appointment for another service doesn't affect this one.
  world.appointments.push({
    ...hour,
    id: 'nueva',
    service_product_id: 'brisa-corte',
    start_at: hour.end_at,
    order_id: next.id,
  })
  await call('admin', `POST /store/order/${order.id}/credit-note`, { reason: 'Más trabajo' })
  // The record itself passes to the new order. Had it stayed with the voided one, it would be lost
  // with it.
  expect(hour.order_id).toBe(next.id)
  expect(await losses()).toBe(before)
})

test("a customer who is offered their own lapsed time again doesn't book it twice", async () => {
  const start = Date.now() + 40 * 3_600_000
  // Two holds for one person at one moment, both lapsed. Neither is a live hold that could stand
  // in the other's way, so the clash has to be found between the lines of the order itself.
  const holds = ['primera', 'segunda'].map((id) => ({
    id,
    staff_id: 'patricia',
    service_product_id: 'brisa-masaje',
    start_at: new Date(start).toISOString(),
    end_at: new Date(start + 3_600_000).toISOString(),
    held_until: 0,
  }))
  world.appointments.push(...holds)
  const order = {
    store_id: STORES.brisa.id,
    items: holds.map(({ id }) => lineAt(id)),
    type: 'pickup',
    payment_method: { source: 'storefront', cash_usdt: 50 },
  }
  // The message names the time, so the customer knows which appointment to choose again.
  expect(await call('valeria', 'POST /store/order/create', order)).toMatchObject({
    refused: 409,
    error: expect.stringContaining(`La cita del ${storeMomentOf(holds[1]!.start_at)}`),
  })
})

test('an appointment takes as long as its service, plus the pause of its staff', async () => {
  const calendar = world.calendars.find(({ staff_id }) => staff_id === 'daniela')!
  // Starts are offered every 30 minutes. In UTC the opening hours read the same as the ISO times
  // in the answers.
  Object.assign(calendar, { default_slot_minutes: 30, timezone: 'UTC' })
  calendar.schedules = [
    { weekday: 1, start_time: '10:00', end_time: '12:00', break_minutes_between_appointments: 0 },
  ]
  const [cut] = world.stores.find(({ id }) => id === STORES.brisa.id)!.products
  // The length is given as text on purpose: the hold below must end at 10:45, so it has to be read
  // as a number.
  cut!.default_duration_minutes = '45'
  const monday = new Date()
  // Goes back to this week's Monday and on by two weeks. On a Wednesday, (3 + 6) % 7 = 2, so 12
  // days are added; on a Sunday, 6, so 8 are. The result is always a Monday at least eight days
  // ahead.
  monday.setUTCDate(monday.getUTCDate() + 14 - ((monday.getUTCDay() + 6) % 7))
  const day = monday.toISOString().slice(0, 10)
  const free = async (service: string) => {
    const query = `staff_id=daniela&service_product_id=${service}&from=${day}T00:00Z&to=${day}T23:59Z`
    const { slots } = await call('maria', `GET ${APPOINTMENTS}/availability?${query}`)
    return slots.map(({ start_at }: { start_at: string }) => start_at.slice(11, 16)).join(' ')
  }
  // A cut at 11:30 would end at 12:15, after closing, so 11:00 is the last start.
  expect(await free('brisa-corte')).toBe('10:00 10:30 11:00')
  const held = await call('maria', `POST ${APPOINTMENTS}/hold`, {
    staff_id: 'daniela',
    service_product_id: 'brisa-corte',
    start_at: `${day}T10:00:00.000Z`,
  })
  expect(held.end_at).toBe(`${day}T10:45:00.000Z`)
  // The hold until 10:45 takes both 10:00 and 10:30. At 11:30 there is room for a manicure but not
  // for the 45 minutes of a cut.
  expect([await free('brisa-corte'), await free('brisa-manicure')]).toEqual([
    '11:00',
    '11:00 11:30',
  ])
  // With the pause, the held cut keeps Daniela busy until 11:15, so 11:00 is gone as well, and no
  // start at all is expected.
  calendar.schedules[0]!.break_minutes_between_appointments = 30
  expect(await free('brisa-manicure')).toBe('')
})

test('an appointment stays on the list until it is over, as the customer may come late', async () => {
  const [massage] = world.appointments
  const listed = async (from: string) =>
    (await call('patricia', `GET ${APPOINTMENTS}/mine?from=${from}`)).appointments.length
  const late = new Date(Date.parse(massage!.start_at) + 60_000).toISOString()
  // A minute after its start the appointment is still listed. At its exact end it isn't, as
  // `end_at` must be later than `from`.
  expect([await listed(late), await listed(massage!.end_at)]).toEqual([1, 0])
})

test('staff who take no more appointments still see those already sold', async () => {
  // This takes her out of the staff that customers can choose, while her own list goes by her
  // employment and still finds the sold appointment.
  world.staff.find(({ id }) => id === 'patricia')!.accepts_appointments = false
  const { appointments } = await call('patricia', `GET ${APPOINTMENTS}/mine`)
  expect(appointments.length).toBeGreaterThan(0)
})

test('a deleted service keeps its name in appointments still to come', async () => {
  const body = { product_ids: ['brisa-masaje'] }
  await call('admin', `POST /store/${STORES.brisa.id}/products/bulk-delete`, body)
  // Both the agenda and the personal list look the name up by product ID when they are read, so
  // deletion must leave the product findable.
  for (const path of [APPOINTMENTS, `${APPOINTMENTS}/mine`]) {
    const { appointments } = await call('patricia', `GET ${path}`)
    expect(appointments).toContainEqual(
      expect.objectContaining({ service_name: 'Masaje relajante' }),
    )
  }
})

test('sold appointments of somebody who has left stay in the agenda; held ones can no longer be bought', async () => {
  const agenda = () => call('daniela', `GET ${APPOINTMENTS}`)
  const held = { ...world.appointments[0]!, id: 'apartada', order_id: undefined }
  const before = await agenda()
  expect(before.appointments).not.toEqual([])
  await call('admin', 'DELETE /admin/store-staff/patricia')
  // The whole answer must be equal, so the appointment also keeps the user ID of the person who
  // has left.
  expect(await agenda()).toEqual(before)
  expect(await call('patricia', `GET ${APPOINTMENTS}`)).toMatchObject({ refused: 403 })
  // Added after she has left, so the refusal comes from her absence and not from a sale made
  // earlier.
  world.appointments.push(held)
  const order = await call('valeria', 'POST /store/order/create', massageAt(held.id))
  expect(order).toMatchObject({ refused: 409 })
  // Messages no longer tell her of the store's customers either.
  await call('admin', 'POST /store/order/brisa-order-1/status', { status: 'cancelled' })
  // Her newest message is still the one about lost access, so the cancellation just before sent
  // her nothing.
  const [last] = (await call('patricia', 'GET /messages')).messages
  expect(last).toMatchObject({
    title: 'Ya no tienes acceso a Brisa Spa y Viajes',
    message_type: 'reserva_cambiada',
  })
})

test('customers are reminded of an appointment as often as the calendar says, unless it is cancelled', async () => {
  const start = Date.parse(world.appointments[0]!.start_at)
  const reminders = async () =>
    (await call('maria', 'GET /messages')).messages.filter(({ title }: { title: string }) =>
      title.startsWith('Recuerda tu cita'),
    ).length
  // The moment is passed in as an argument, so the test moves through time without waiting. A
  // negative number lies after the start.
  const countAt = async (hoursBefore: number) => {
    remindCustomers(backend, start - hoursBefore * 3_600_000)
    return reminders()
  }
  const counts = []
  for (const hoursBefore of [25, 24, 23, 2, 1, -1]) counts.push(await countAt(hoursBefore))
  // One reminder comes at 24 hours and one at 2. The calls at 23 and 1 hours add nothing, so a
  // reminder isn't sent twice.
  expect(counts).toEqual([0, 1, 1, 2, 2, 2])
  const unread = async () =>
    (await call('maria', 'GET /messages')).messages.filter(
      ({ title, is_read }: InboxMessage) => !is_read && title.startsWith('Recuerda tu cita'),
    ).length
  expect(await unread(), 'only the latest reminder').toBe(1)
  await countAt(-2)
  expect(await unread(), 'the appointment is over').toBe(0)
  const appointment = world.appointments[0]!
  const order = world.orders.find(({ id }) => id === appointment.order_id)!
  Object.assign(order, { status: 'pending' })
  // Clearing `told_at` lets the appointment be reminded of again, now with an order that the store
  // hasn't accepted.
  appointment.told_at = undefined
  expect(await countAt(1)).toBe(3)
  const lastOf = async (who: 'maria' | 'daniela') => (await call(who, 'GET /messages')).messages[0]
  expect((await lastOf('maria')).content).toContain('aún no ha aceptado tu pedido')
  // The same pass also warns the desk that the appointment is near and its order still waits.
  expect(await lastOf('daniela')).toMatchObject({
    title: `Cita sin aceptar en Brisa Spa y Viajes: ${storeMomentOf(appointment.start_at)}`,
    message_type: 'pedido nuevo',
  })
  // Without a reminder, this message alone says that the store hasn't accepted the order.
  tellUnaccepted(backend, start - 3_600_000)
  expect((await lastOf('maria')).title).toMatch(/aún no ha aceptado tu pedido #/)
  await call('admin', 'POST /store/order/brisa-order-1/status', { status: 'confirmed' })
  expect((await lastOf('maria')).content).toContain('Tu cita: ')
  // Once the order is accepted, the same hour brings one more reminder, since the former one told
  // Maria that acceptance was missing.
  expect(await countAt(1)).toBe(4)
  expect((await lastOf('maria')).content, 'the store has accepted it').not.toContain('pregúntale')
  expect(await unread()).toBe(1)
  // With `told_at` cleared a reminder could come again, so the unchanged count of 4 is due to the
  // cancellation.
  appointment.told_at = undefined
  await call('admin', 'POST /store/order/brisa-order-1/status', { status: 'cancelled' })
  expect(await countAt(1)).toBe(4)
})
