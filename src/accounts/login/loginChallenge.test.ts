/*
 * Checks which ways to sign in follow from an answer about an account, and which identifier is
 * carried on.
 */
import { expect, test } from 'vitest'
import type { IdentifierCheck } from '../records'
import { loginChallenge } from './loginChallenge'

/**
 * An account that offers no way at all, to which the rows add what they test. phoneFormat must be
 * null, as undefined would count as a phone.
 */
const KNOWN: IdentifierCheck = { exists: true, phoneFormat: null }

test.each<[string, IdentifierCheck, string[]]>([
  ['a password', { ...KNOWN, hasPassword: true }, ['password']],
  [
    'a password and a phone',
    { ...KNOWN, hasPassword: true, phoneFormat: '+58414' },
    ['password', 'otp'],
  ],
  ['only Google', { ...KNOWN, hasGoogle: true }, ['google']],
  ['the advice to use a phone', { ...KNOWN, suggestedMethod: 'otp_phone' }, ['otp']],
  ['nothing at all', KNOWN, []],
  ['no account yet', { exists: false, phoneFormat: null }, ['otp']],
])('with %s', (_, check, ways) => {
  const { methods } = loginChallenge('maria', check)
  // Keeps the names of the ways that are true: password and otp give ['password', 'otp'].
  expect(Object.entries(methods).flatMap(([way, isOffered]) => (isOffered ? way : []))).toEqual(
    ways,
  )
})

test('a phone number is used in its normal form', () => {
  const check = { exists: true, phoneFormat: '+584145550100' }
  expect(loginChallenge('0414 555 01 00', check).identifier).toBe('+584145550100')
})
