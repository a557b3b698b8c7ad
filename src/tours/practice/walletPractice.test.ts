/*
 * Pins down when a wallet request is refused, with the exact message, and how its figures are
 * worked out. Both tests lay a few fields over EMPTY_FORM, so each row shows only what matters to
 * it.
 */
import { expect, test } from 'vitest'
import type { WalletPhase } from '../records'
import { EMPTY_FORM, figuresOf, refusalOf, type WalletPracticeForm } from './walletPractice'

/**
 * Completes the personal data, so that the withdrawal rows using it turn on the bank or the wallet
 * alone.
 */
const person = { cedula: 'V-12345678', phone: '+584125550100' }

// A bank of only spaces counts as missing, and a bank reference doesn't stand in for the hash of a
// dollar payment.
test.each<[WalletPhase, Partial<WalletPracticeForm>, string | null]>([
  ['buy', {}, 'Ingresa un monto valido'],
  ['buy', { amount: '0' }, 'Ingresa un monto valido'],
  ['buy', { amount: '50' }, 'Ingresa la referencia bancaria'],
  ['buy', { amount: '50', reference: '1234' }, null],
  ['buy', { amount: '2', method: 'usdt', reference: '1234' }, 'Ingresa el hash de la transaccion'],
  ['buy', { amount: '2', method: 'usdt', hash: '0xabc' }, null],
  ['redeem', { amount: '99' }, 'El retiro minimo es 100 fuegos'],
  ['redeem', { amount: '100', ...person, bank: ' ' }, 'Completa todos los datos bancarios'],
  ['redeem', { amount: '100', ...person, bank: 'Banesco' }, null],
  ['redeem', { amount: '100', ...person, method: 'usdt' }, 'Completa todos los datos bancarios'],
  ['redeem', { amount: '100', ...person, method: 'usdt', hash: 'TLabc' }, null],
])('%s with %j: %s', (phase, form, refusal) => {
  expect(refusalOf(phase, { ...EMPTY_FORM, ...form })).toBe(refusal)
})

test('a withdrawal costs 5% more than is paid out, and a purchase in dollars becomes Fires', () => {
  expect(figuresOf('redeem', { ...EMPTY_FORM, amount: '1000' })).toMatchObject({
    fee: 50,
    total: 1050,
    usd: 10,
    bs: 400,
  })
  expect(figuresOf('buy', { ...EMPTY_FORM, method: 'usdt', amount: '2' })).toMatchObject({
    fee: 0,
    fires: 200,
  })
})
