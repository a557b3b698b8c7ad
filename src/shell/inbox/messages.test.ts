import { describe, expect, test } from 'vitest'
import type { InboxMessage } from '../records'
import { categoryOf, inboxTabs, kindLabel, messageAge, messageFacts } from './messages'
import { isUrgent } from './urgent'
import { timesAgain } from './useLiveNews'

const message = (fields: Partial<InboxMessage>): InboxMessage => ({
  id: '1',
  title: 'Hola',
  content: '',
  is_read: false,
  created_at: '2026-12-20T15:00:00Z',
  ...fields,
})

test.each([
  [{ message_type: 'ride_request' }, 'Solicitud de viaje'],
  [{ message_type: 'RIDE_ACCEPTED', category: 'transport' }, '🚗 Viaje aceptado'],
  [{ message_type: 'delivery_request', category: 'transport' }, '📦 Solicitud de delivery'],
  [{ category: 'transport', metadata: { kind: 'Ride' } }, '🚗 generic'],
  [{ metadata: { type: 'settlement_claim' } }, 'settlement claim'],
])('names the kind of %j', (fields, label) => {
  expect(kindLabel(message(fields))).toBe(label)
})

describe('tabs', () => {
  const labels = (messages: InboxMessage[], isDriver = false) =>
    inboxTabs(messages, isDriver).map(({ label }) => label)

  test('an unknown category is shown as the system’s but only counts under all', () => {
    const promo = message({ category: 'promo' })
    expect(categoryOf(promo).label).toBe('Sistema')
    expect(labels([promo])).toEqual(['📬 Todos (1)'])
  })

  test('a driver always has the requests', () => {
    expect(labels([message({ category: 'games' })], true)).toEqual([
      '📬 Todos (1)',
      '🚚 Transporte (0)',
      '🎮 Juegos (1)',
    ])
  })
})

test('the age of a message goes from the time over the days to the date', () => {
  const now = new Date(2026, 11, 20, 9, 5).getTime()
  const hoursAgo = (hours: number) =>
    messageAge(new Date(now - hours * 3_600_000).toISOString(), now)
  expect([-0.001, 0, 26, 6.5 * 24, 7 * 24].map(hoursAgo)).toEqual([
    '09:05',
    '09:05',
    'Ayer',
    'Hace 6 días',
    '13/12/2026',
  ])
})

test.each([
  [
    { raffleCode: '482913', winningNumber: 27, prizeAmount: 1250.5, currency: 'fires' },
    ['Rifa: #482913', 'Número ganador: 27', 'Premio: 1.250,50 🔥'],
  ],
  [{ winningNumber: 0, prizeAmount: 0, currency: 'coins' }, ['Premio: 0 🪙']],
  [{ type: 'welcome_event', coins_amount: 100 }, ['🎁 100🪙  0🔥']],
  [{ type: 'gift_pending', coins_amount: 100 }, []],
])('tells the facts of %j', (metadata, facts) => {
  expect(messageFacts(message({ metadata }))).toEqual(facts)
})

const ORDER = { store_slug: 'la-espiga', invoice_number: 21 }
const inHours = (hours: number) => new Date(Date.now() + hours * 3_600_000).toISOString()

test.each([
  ['a trip, to a phone that slept', 40, { request_id: 'ride' }, true],
  ['a trip of this morning', 180, { request_id: 'ride' }, false],
  ['an arrival to be confirmed', 180, { request_id: 'ride', type: 'trip_arrived' }, true],
  ['one that nobody has taken by its hour', 70, { request_id: 'ride', type: 'trip_open' }, true],
  ['one for tomorrow', 180, { request_id: 'ride', scheduled_at: '2099-01-02T09:00:00Z' }, true],
  ['Fires that were rejected at night', 600, { type: 'fires_rejected' }, true],
  ['a withdrawal that was rejected at night', 600, { type: 'retiro_rechazado' }, true],
  ['an order cancelled at night', 600, { ...ORDER, type: 'order_cancelled' }, true],
  ['one whose driver still waits for a yes', 180, { ...ORDER, type: 'order_arrived' }, true],
  ['one that still has to be fetched', 180, { ...ORDER, type: 'order_ready' }, true],
  ['one that isn’t ready after all', 180, { ...ORDER, type: 'order_not_ready' }, true],
  ['one that was accepted at night', 600, ORDER, false],
  ['an order without its driver', 1, { type: 'driver_gone', invoice_number: 21 }, true],
  ['Saturday’s delivery, on Monday', 2400, { type: 'delivery_check', invoice_number: 21 }, true],
  ['rejected raffle numbers', 1, { type: 'solicitud_rechazada', raffleCode: '1' }, true],
  ['a store’s Fires that a partner took out at night', 600, { type: 'aviso a dueños' }, true],
  ['a radio that a neighbour sold on Monday', 7000, { type: 'venta a un vecino' }, true],
  ['an hour that was booked for next week', 1, { type: 'cita', scheduled_at: inHours(170) }, false],
  ['one for today', 20, { type: 'cita', scheduled_at: inHours(1) }, true],
  ['one that has begun', 90, { type: 'cita', scheduled_at: inHours(-1) }, false],
  ['a draw that waits for its host', 600, { type: 'sorteo_en_espera', raffleCode: '1' }, true],
  ['a seat that was lost while its player was away', 600, { type: 'apuesta_devuelta' }, true],
  ['an approved one', 1, { url: '/profile?tab=fires' }, false],
])('%s: whether it is said on any page', (_, minutes, metadata, isSaid) => {
  const created_at = new Date(Date.now() - minutes * 60_000).toISOString()
  expect(isUrgent(message({ created_at, metadata }))).toBe(isSaid)
})

test('what waits to be done is said again, ever more rarely, and also the next morning', () => {
  const now = Date.now()
  const timesAfter = (hours: number, metadata: InboxMessage['metadata']) =>
    timesAgain(
      message({ created_at: new Date(now - hours * 3_600_000).toISOString(), metadata }),
      now,
    )
  const draw = { type: 'sorteo_en_espera', raffleCode: '1' }
  expect([0, 0.3, 1.1, 4.1, 17].map((hours) => timesAfter(hours, draw))).toEqual([0, 1, 2, 3, 4])
  expect(timesAfter(17, { type: 'solicitud_rechazada', raffleCode: '1' })).toBe(0)
})
