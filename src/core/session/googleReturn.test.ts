/*
 * Checks the steps between Google's return link and a sign-in: recognising the link, decoding its
 * user and refusing a token that was taken before.
 */
import { expect, test } from 'vitest'
import { stubStorage } from '@/core/stubStorage'
import { decodeGoogleUser, isHeardBefore, readGoogleReturn } from './googleReturn'

const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url')

test('a name with accents is read correctly, whatever the padding', () => {
  for (const display_name of ['María Ñáñez', 'José ☕', 'Ángel??>>']) {
    expect(decodeGoogleUser(encode({ id: '1', display_name }))).toEqual({ id: '1', display_name })
  }
})

test('a return that names no user is refused', () => {
  // In turn: text that is no base64url, JSON that holds null, and a user without an `id`.
  for (const text of ['%%%', encode(null), encode({ username: 'maria' })]) {
    expect(() => decodeGoogleUser(text)).toThrow()
  }
})

test("a link signs in only if its path is Google's return", () => {
  const link = 'https://tarvo.test/auth/google/callback?token=t&next=%2Fmarket'
  expect(readGoogleReturn(link)?.get('next')).toBe('/market')
  // The address is cut at the first `?` or `#` before the path is looked for, so a callback path
  // behind either doesn't count.
  expect(readGoogleReturn('https://tarvo.test/x?next=/auth/google/callback&token=t')).toBeNull()
  expect(readGoogleReturn('https://tarvo.test/x#/auth/google/callback?token=t')).toBeNull()
})

test('a return that the phone reports at each start signs in only once', () => {
  stubStorage('localStorage')
  // The last one is still known after Friday's, because a list of marks is kept, not just the
  // latest.
  const returns = ['token-of-monday', 'token-of-monday', 'token-of-friday', 'token-of-monday']
  expect(returns.map(isHeardBefore)).toEqual([false, true, false, true])
})
