/*
 * Checks what is derived from a message alone: its labels, tabs, age, facts and urgency. Each case
 * overrides a few fields of one unread base message. Times are fixed, so the results don't depend
 * on when the tests run.
 */
import { describe, expect, test } from 'vitest'
import type { InboxMessage } from '../records'
import { saidUntil } from './kinds'
import { categoryOf, inboxTabs, kindLabel, messageAge, messageFacts } from './messages'

const message = (fields: Partial<InboxMessage>): InboxMessage => ({
  id: '1',
  title: 'Hola',
  content: '',
  is_read: false,
  created_at: '2026-12-20T15:00:00Z',
  ...fields,
})

// Only the transport category adds a sign, so the first case has none. In the fourth, `kind` picks
// the car whatever its case, but the label still comes from the type, here the fallback.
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

  test('a message of an unknown category looks like the system’s, and is only under all', () => {
    // The tabs compare the raw category, while `categoryOf` falls back to the system's, so no
    // system tab appears for this one.
    const promo = message({ category: 'promo' })
    expect(categoryOf(promo).label).toBe('Sistema')
    expect(labels([promo])).toEqual(['📬 Todos (1)'])
  })

  test('a driver always has the tab of requests', () => {
    expect(labels([message({ category: 'games' })], true)).toEqual([
      '📬 Todos (1)',
      '🚚 Transporte (0)',
      '🎮 Juegos (1)',
    ])
  })
})

test('the age of a message is a time, then days, then a date', () => {
  const now = new Date(2026, 11, 20, 9, 5).getTime()
  const hoursAgo = (hours: number) =>
    messageAge(new Date(now - hours * 3_600_000).toISOString(), now)
  // The first is 3.6 seconds in the future, as when clocks differ: its -1 days are raised to 0.
  // Days are rounded down, so 6.5 gives 6, and exactly 7 is already a date.
  expect([-0.001, 0, 26, 6.5 * 24, 7 * 24].map(hoursAgo)).toEqual([
    '09:05',
    '09:05',
    'Ayer',
    'Hace 6 días',
    '13/12/2026',
  ])
})

// A winning number of 0 is left out, but a prize of 0 is shown, because only a missing or null
// prize is skipped.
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

/**
 * Forty minutes after the base message's `created_at`, so a trip's fallback hour still has twenty
 * to run.
 */
const NOW = Date.parse('2026-12-20T15:40:00Z')
const inMinutes = (minutes: number) => new Date(NOW + minutes * 60_000).toISOString()

// A `say_until` takes precedence over the trip's hour, even when it is null: that gives 0, so the
// message is never urgent. Only a message without the field falls back to `created_at`.
test.each([
  ['whose time hasn’t passed', { metadata: { say_until: inMinutes(1) } }, true],
  ['whose time has passed', { metadata: { say_until: inMinutes(-1), request_id: '1' } }, false],
  ['that was read', { is_read: true, metadata: { say_until: inMinutes(1) } }, false],
  ['of a trip, from a back end that names no time', { metadata: { request_id: '1' } }, true],
  [
    'of a trip, two hours later',
    { created_at: inMinutes(-120), metadata: { request_id: '1' } },
    false,
  ],
  ['of a trip, for the inbox alone', { metadata: { request_id: '1', say_until: null } }, false],
  [
    'that asks for a driver',
    { message_type: 'ride_request', metadata: { request_id: '1' } },
    false,
  ],
  ['of anything else', { metadata: { url: '/profile' } }, false],
])('a message %s: whether it is said over any page', (_, fields, isSaid) => {
  expect(saidUntil(message(fields)) > NOW).toBe(isSaid)
})
