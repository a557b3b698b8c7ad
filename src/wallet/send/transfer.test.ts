/*
 * Checks the rules of a transfer with tables of inputs and expected results: cost, errors and
 * identity. The functions depend on their arguments alone, so no screen or server is set up.
 */
import { expect, test } from 'vitest'
import { destinationError, transferAmountError, transferCost, transferIdentity } from './transfer'

const ADDRESS = '7f3c9a10-22d8-4b6e-9a51-0c4d8f1e2b3a'

// 33.33 is 3333 cents, and 5% of that is 166.65, rounded to 167. For 1.1 it is 5.5 cents, rounded
// to 6.
test.each([
  ['100', false, 5, 105],
  ['33.33', false, 1.67, 35],
  // Half a cent is rounded up, however the computer stores it.
  ['1.1', false, 0.06, 1.16],
  ['9999.99', true, 0, 9999.99],
  ['', false, 0, 0],
])('sending %s (store: %s) costs a fee of %d, %d in all', (amount, isToStore, fee, total) => {
  expect(transferCost(amount, isToStore)).toMatchObject({ fee, total })
})

// Digits alone are complete at any length, so "7" passes, while "70010x" is 30 characters short of
// 36.
test.each([
  ['', 'Dirección de billetera requerida'],
  [ADDRESS.slice(1), 'Falta 1 carácter para completar la dirección'],
  ['70010x', 'Faltan 30 caracteres para completar la dirección'],
  [ADDRESS, null],
  ['7', null],
  ['7'.repeat(36), null],
])('destination "%s": %s', (destination, error) => {
  expect(destinationError(destination)).toBe(error)
})

// The fee counts as well: 100 needs 105, so 104.99 fails by one cent.
test.each([
  ['', 500, 'Monto requerido'],
  ['0.5', 500, 'Mínimo 1 fuego'],
  ['10000.01', 99_999, 'Máximo 10,000 fuegos'],
  ['10000', 10_500, null],
  ['100', 104.99, 'Balance insuficiente (tienes 104,99 fuegos)'],
  ['100', 105, null],
])('amount "%s" with a balance of %d: %s', (amount, balance, error) => {
  const { total } = transferCost(amount, false)
  expect(transferAmountError(amount, total, balance)).toBe(error)
})

// Amounts are compared in cents: 25.50 and 25.5 both give 2550.
test('a transfer is the same, however its amount is written', () => {
  const identity = (amount: string) => transferIdentity({ to_wallet_id: ADDRESS, amount })
  expect(identity('25.50')).toBe(identity('25.5'))
  expect(identity('25.51')).not.toBe(identity('25.5'))
})
