/*
 * Follows messages from the moment they are shown above the pages until they go, by reading the
 * inbox records of the shared world instead of a page. The first two tests drive one bakery's back
 * end through a ride and an online order, and after the steps compare what `saidTo` finds for the
 * people involved. The last test needs no back end and calls `ifSoon` alone. The ride's test moves
 * the clock itself, so its minute costs no waiting.
 */
import { expect, test, vi } from 'vitest'
import { formatInvoiceNumber } from '@/core/format'
import { PEOPLE, type PersonName } from '../server/people.ts'
import { ownBakery } from '../store/ownBakery.ts'
import { ifSoon } from './inbox.ts'

const HOUR = 3_600_000
const { backend, world, call, orderOnline, moveTo } = await ownBakery()

/**
 * The messages shown to somebody above every page: each title with its hours, or "" if it stays
 * until it is read.
 */
const saidTo = (who: PersonName) =>
  world.inboxMessages.flatMap(({ user_id, title, is_read, created_at, metadata }) => {
    // Without `say_until` the date is NaN, and so is `ms`. `!(ms > 0)` drops such messages too,
    // whereas `ms <= 0` would let them through.
    const ms = Date.parse(metadata?.say_until ?? '') - Date.parse(created_at)
    if (user_id !== PEOPLE[who].id || is_read || !(ms > 0)) return []
    // The hours span from the message's creation to its end, not what is left of them: 3,600,000
    // ms give "(1 h)" however late this is asked. Above 24 hours no span is written.
    return `${title}${ms > 24 * HOUR ? '' : ` (${Math.round(ms / HOUR)} h)`}`
  })

test("a ride's messages are shown above every page: to drivers after a minute, to the passenger at each step", async () => {
  world.clock.hold()
  const from_location = { coords: { lat: 10.4965, lng: -66.8489 } }
  const to_location = { coords: { lat: 10.49, lng: -66.88 } }
  const asked = { kind: 'ride', from_location, to_location }
  const { request } = await call('maria', 'POST /transport/create', asked)
  const step = (who: PersonName, name: string, body = {}) =>
    call(who, `POST /transport/${request.id}/${name}`, body)
  expect(saidTo('carlos')).toEqual([])
  world.clock.pass(60_000)
  expect(saidTo('carlos')).toEqual(['María Pérez busca transportista (1 h)'])

  await step('carlos', 'accept')
  expect([saidTo('carlos'), saidTo('maria')]).toEqual([[], ['Tu viaje fue aceptado (1 h)']])
  await step('carlos', 'location', to_location.coords)
  expect(saidTo('maria')).toEqual(['Tu viaje fue aceptado (1 h)'])
  for (let times = 0; times < 2; times++) await step('carlos', 'location', from_location.coords)
  expect(saidTo('maria')).toEqual(['Tu transportista llegó: te espera (1 h)'])
  // The driver leaves the passenger's place again, which ends "te espera" without her reading it.
  await step('carlos', 'location', to_location.coords)
  expect(saidTo('maria'), 'they are on their way').toEqual([])
  await step('carlos', 'deliver')
  // Reading the whole inbox doesn't end this message: it is still shown afterwards, and goes when
  // she confirms.
  await call('maria', 'PUT /messages/read-all')
  expect(saidTo('maria')).toEqual(['Tu transportista marcó la llegada'])
  await step('maria', 'confirm')
  expect([saidTo('carlos'), saidTo('maria')]).toEqual([[], []])
})

test('an order is shown above every page: at the desk until it is accepted, to its buyer when it is ready or cancelled', async () => {
  const { order } = await orderOnline({ cash_usdt: 1 })
  const number = `#${formatInvoiceNumber(order.invoice_number)}`
  expect(saidTo('luis')).toEqual([`Nuevo pedido ${number} en Panadería La Espiga`])
  const emit = vi.spyOn(backend, 'emit')
  await moveTo(order, 'confirmed')
  expect(saidTo('luis')).toEqual([])
  // `waiting` holds the order's id. The message is looked up after the order was accepted, so it
  // stays in the inbox as a read one.
  const { id, title } = world.inboxMessages.find(({ waiting }) => waiting === order.id)!
  const over = { id, title, is_read: true }
  expect(emit, 'it disappears from his open pages').toHaveBeenCalledWith(
    `user:${PEOPLE.luis.id}`,
    'notification',
    over,
  )
  expect(saidTo('maria'), 'an acceptance is only in the inbox').toEqual([])
  const steps = [
    ['ready', `Tu pedido ${number} de Panadería La Espiga está listo (1 h)`],
    ['preparing', `Tu pedido ${number} de Panadería La Espiga aún no está listo`],
    ['cancelled', `Panadería La Espiga canceló tu pedido ${number}`],
  ]
  // Each list has exactly one entry, so every step also takes away the message of the step before.
  for (const [status, said] of steps) {
    await moveTo(order, status!)
    expect(saidTo('maria')).toEqual([said])
  }
})

test('an appointment is shown above every page from three hours before it', () => {
  const inHours = (hours: number) => new Date(Date.now() + hours * HOUR).toISOString()
  // Of the three times, one is past and one lies beyond three hours. The one in two hours gives
  // the hour for which it is shown, not the two hours left.
  expect([-1, 2, 4].map((hours) => ifSoon(inHours(hours)))).toEqual([undefined, HOUR, undefined])
  // The new time, 30 hours away, would give undefined by itself; the old time, two hours away,
  // makes the news urgent.
  expect(ifSoon(inHours(30), inHours(2)), 'an appointment in two hours, moved to tomorrow').toBe(
    HOUR,
  )
})
