/*
 * Pins down the edge cases of the form rules: how a phone is normalised, which security answers
 * are refused, and what counts as a Telegram id.
 */
import { expect, test } from 'vitest'
import { isTelegramId, normalPhone, securityChangeOf, securityProblem } from './rules'

test.each([
  [' 04125550123 ', '+584125550123'],
  ['+58 412 5550123', '+58 412 5550123'],
  ['4125550123', '4125550123'],
])('the phone %j travels as %j', (typed, sent) => {
  expect(normalPhone(typed)).toBe(sent)
})

// Each case overrides one field of a valid draft. Lengths count after trimming, so "ab " has 2
// characters and fails, while a blank question becomes undefined and isn't checked.
test.each([
  [{ answer: 'ab ' }, 'al menos 3 caracteres'],
  [{ question: 'abcd ' }, 'al menos 5 caracteres'],
  [{ question: 'a'.repeat(256) }, 'demasiado larga'],
  [{ password: '' }, 'tu contraseña actual'],
  [{ question: 'abcde' }, null],
  [{ question: 'a'.repeat(255) }, null],
  [{ question: '  ' }, null],
])('a security answer, case %#', (fields, problem) => {
  const change = securityChangeOf({ question: '', answer: 'abc', password: ' x', ...fields })
  expect(securityProblem(change)).toEqual(problem && expect.stringContaining(problem))
})

test('a Telegram id is a number', () => {
  expect([' 700200 ', '70a', '  '].map(isTelegramId)).toEqual([true, false, false])
})
