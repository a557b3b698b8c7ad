/*
 * Checks the payment and planned-time texts of an order against their exact Spanish wording.
 */
import { expect, test, vi } from 'vitest'
import { dueText, paymentText } from './rowTexts'

// The last case shows that a cancellation changes only unpaid orders: a void one that was paid
// still reads "Pagado".
test.each([
  ['pending', 'unpaid', 'Por confirmar'],
  ['cancelled', 'unpaid', 'No confirmado'],
  ['void', 'paid', 'Pagado'],
])('the payment of an order that is %s and %s reads %j', (status, payment_status, text) => {
  expect(paymentText({ id: 1, status, payment_status })).toBe(text)
})

test.each([
  ['confirmed', 'Para el 05/01/2099, 10:00'],
  ['completed', ''],
])('an order that is %s shows its planned time: %j', (status, text) => {
  vi.stubEnv('TZ', 'America/Caracas')
  const scheduled_order = { enabled: true, scheduled_for: '2099-01-05T10:00' }
  expect(dueText({ id: 1, status, scheduled_order })).toBe(text)
})
