/*
 * Exercises what the device remembers between sign-ins: saved accounts, a promoter's invite and a
 * user's referral. Each test starts with a stubbed local storage and a fake clock at 1 December
 * 2026, then moves that clock by hand, so the limits on age can be checked to the millisecond.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { writeStored } from '@/core/storage'
import { stubStorage } from '@/core/stubStorage'
import { forgetAccount, readSavedAccounts, saveAccount } from './account/savedAccounts'
import { captureInvite, captureReferral, endUsedInvite, readInvite, readReferral } from './referral'

beforeEach(() => {
  stubStorage('localStorage')
  vi.useFakeTimers({ now: new Date('2026-12-01') })
})

const signIn = (id: string, token = `token-${id}`) => {
  // Gives each sign-in a later time than the one before, so that "last" is never a tie.
  vi.advanceTimersByTime(1000)
  saveAccount({ id, username: id, roles: [] }, token)
}
const savedIds = () => readSavedAccounts().map(({ id }) => id)

test('the five accounts that signed in last are kept, and a new sign-in keeps its place', () => {
  for (const id of ['a', 'b', 'c', 'd', 'e']) signIn(id)
  signIn('b', 'newer')
  expect(savedIds()).toEqual(['a', 'b', 'c', 'd', 'e'])
  expect(readSavedAccounts()[1]!.token).toBe('newer')

  // The new sign-in of `b` now counts: `f` and `g` push out `a` and `c`, while `b` outlives `c`.
  signIn('f')
  signIn('g')
  expect(savedIds()).toEqual(['d', 'e', 'b', 'f', 'g'])
  forgetAccount('e')
  expect(savedIds()).toEqual(['d', 'b', 'f', 'g'])
})

test('a stored value that is no list of accounts gives none', () => {
  for (const foreign of ['{', '{"id":1}', 'null']) {
    writeStored('tq_accounts', foreign)
    expect(readSavedAccounts()).toEqual([])
  }
})

test("a promoter's invite counts for a month", () => {
  captureInvite(new URLSearchParams('ruvo=rosa'))
  vi.advanceTimersByTime(30 * 86_400_000)
  // A visit without parameters must not restart the month, because the day of the invite is
  // already stored.
  captureInvite(new URLSearchParams())
  expect(readInvite()).toBe('rosa')
  vi.advanceTimersByTime(1)
  expect(readInvite()).toBeUndefined()
})

test('an invite ends when an account has just been created, and not with an old one', () => {
  captureInvite(new URLSearchParams('ruvo=rosa'))
  endUsedInvite({})
  endUsedInvite({ created_at: '2025-03-01T12:00:00Z' })
  expect(readInvite()).toBe('rosa')
  // Under an hour old, so the account counts as just created.
  endUsedInvite({ created_at: new Date().toISOString() })
  expect(readInvite()).toBeUndefined()
})

test('an invitation counts for seven days to the millisecond', () => {
  captureReferral('  MP77 ')
  vi.advanceTimersByTime(604_800_000)
  expect(readReferral()).toBe('MP77')
  vi.advanceTimersByTime(1)
  expect(readReferral()).toBeNull()
})
