/*
 * Pins down how a movement is named, signed and matched to its withdrawal request. The first table
 * runs label and amount together for each type, and the second test sets up requests that compete
 * for the same movement.
 */
import { expect, test } from 'vitest'
import { movementLabel, redeemOf, signedAmount } from './movements'

const movement = (type: string, amount: number | string) => ({
  id: '1',
  type,
  amount,
  created_at: '2026-12-24T12:00:00Z',
})

// `fire_purchase` with -500 shows a plus because its type outranks the sign, while `transfer_in`
// with -3 has no such rule and keeps its minus. An unreadable amount counts as 0.
test.each([
  ['fire_purchase', -500, 'Compra de Fuegos', '+500,00 🔥'],
  ['transfer_in', -3, 'Recibido', '-3,00 🔥'],
  ['transfer_out', '1250.5', 'Enviado', '-1.250,50 🔥'],
  ['admin_grant', 10, 'Regalo Admin', '+10,00 🔥'],
  ['raffle_prize_win', 40, 'Raffle Prize Win', '+40,00 🔥'],
  ['ticket_purchase', 5, 'Ticket Purchase', '-5,00 🔥'],
  ['market_redeem', 200, 'Market Redeem', '-200,00 🔥'],
  ['', 'nada', 'Desconocido', '+0,00 🔥'],
])('%s of %s reads "%s", "%s"', (type, amount, label, shown) => {
  expect(movementLabel(type)).toBe(label)
  expect(signedAmount(movement(type, amount), 'fires')).toBe(shown)
})

test('of two equal withdrawals within a minute, each shows its own decision', () => {
  const redeem = (fires_amount: string, time: string, status: string) => ({
    fires_amount,
    created_at: `2026-12-24T${time}Z`,
    status,
  })
  // For the movement at 12:00:00 the first request differs in amount, the second is exactly 60
  // seconds off and so just outside the limit, and of the others 1 second beats 40.
  const redeems = [
    redeem('150', '12:00:00', 'other amount'),
    redeem('200.00', '12:01:00', 'a minute later'),
    redeem('200.00', '12:00:40', 'rejected'),
    redeem('200.00', '12:00:01', 'completed'),
  ]
  const later = { ...movement('market_redeem', -200), created_at: '2026-12-24T12:00:40Z' }
  expect(redeemOf(movement('market_redeem', -200), redeems)?.status).toBe('completed')
  expect(redeemOf(later, redeems)?.status).toBe('rejected')
  expect(redeemOf(movement('market_redeem', -80), redeems)).toBeUndefined()
})
