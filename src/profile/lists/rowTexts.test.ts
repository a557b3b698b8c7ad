import { expect, test } from 'vitest'
import { paymentText } from './rowTexts'

test.each([
  ['pending', 'unpaid', 'Por confirmar'],
  ['cancelled', 'unpaid', 'No confirmado'],
  ['void', 'paid', 'Pagado'],
])('nobody waits for the payment of an order that is %s and %s', (status, payment_status, text) => {
  expect(paymentText({ id: 1, status, payment_status })).toBe(text)
})
