/*
 * Checks the field rules of the registration, the sums of the captcha and the link to the login.
 * The sums are drawn at random, so their test asserts limits that hold for every draw instead of
 * fixed values.
 */
import { expect, test } from 'vitest'
import { isSolvedBy, newSum } from './captcha'
import { loginLink, type RegistrationField, validateRegisterField } from './registration'

test.each<[RegistrationField, string, string | undefined]>([
  ['username', 'ma', 'Mínimo 3 caracteres'],
  ['username', 'm'.repeat(21), 'Máximo 20 caracteres'],
  ['username', 'maría', 'Solo letras, números y guiones bajos'],
  ['username', 'Maria_7', undefined],
  ['email', 'maria@correo', 'Email inválido'],
  ['email', 'a@b@c.ve', 'Email inválido'],
  ['email', 'maria@correo.com.ve', undefined],
  ['password', '12345', 'Mínimo 6 caracteres'],
])('%s "%s": %s', (field, text, error) => {
  expect(validateRegisterField(field, text)).toBe(error)
})

test('sums stay small, never go below 0, and are solved by their own result', () => {
  // Many rounds, so that all three operators come up. The upper limit is 10 * 10 = 100; additions
  // reach 40 and differences 28.
  for (let round = 0; round < 500; round++) {
    const sum = newSum()
    const { first, operator, second } = sum
    const result = { '+': first + second, '-': first - second, '*': first * second }[operator]
    expect(result).toBeGreaterThanOrEqual(0)
    expect(result).toBeLessThanOrEqual(100)
    expect(isSolvedBy(String(result), sum)).toBe(true)
  }
})

test.each([
  ['0', true],
  ['0,4', true],
  ['', false],
  ['x', false],
])('"%s" solves 7 - 7: %s', (answer, isRight) => {
  // The result is 0 here, which tells a typed "0" from an empty text: that one parses to NaN and
  // equals nothing.
  expect(isSolvedBy(answer, { first: 7, operator: '-', second: 7 })).toBe(isRight)
})

test('the link to the login keeps the invitation and the destination', () => {
  expect(loginLink(null, undefined)).toBe('/login')
  // The "&" within the invitation must be encoded, or it would start another parameter.
  expect(loginLink('M&P', '/store/a?b=1')).toBe('/login?ref=M%26P&next=%2Fstore%2Fa%3Fb%3D1')
})
