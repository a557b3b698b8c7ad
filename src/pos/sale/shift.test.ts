/*
 * Checks that noteShift clears the customer's name once the shift last seen differs from the
 * current one, and that the shift last seen outlives a sign-out. The first test keeps that shift
 * in a plain variable; the second goes through shiftSeenAt over stubbed storage.
 */
import { expect, test, vi } from 'vitest'
import {
  adoptStoredSession,
  clearStoredSession,
  forgetDrafts,
  storeSession,
} from '@/core/session/storedSession'
import { stubStorage } from '@/core/stubStorage'
import { createCounter, soldTo } from './sale'
import { noteShift, shiftSeenAt } from './shift'

test('whoever was named and ordered nothing leaves with their shift, and nobody before', () => {
  const counter = createCounter('Mesa 1', null)
  let kept: { id: string } | null = null
  const seen = { read: () => kept, write: (shift: typeof kept) => void (kept = shift) }
  const named = (...shifts: (string | null)[]) => {
    counter.change(soldTo({ id: 'maria', full_name: 'María' }))
    for (const shift of shifts) noteShift(counter, seen, shift)
    return counter.sale().customerName
  }
  // Each call starts from the shift that the one before left in `kept`: null here, then monday,
  // then null, then tuesday.
  expect(named('monday')).toBe('María')
  expect(named('monday', null)).toBe('')
  // Named while the box is still closed.
  expect(named(null, 'tuesday')).toBe('María')
  expect(named('wednesday')).toBe('')
})

test('a till knows its last shift after a sign-out, too: the sale on it is still there', () => {
  vi.stubGlobal('window', globalThis)
  stubStorage('localStorage', 'sessionStorage')
  const signIn = () => {
    storeSession('token', { id: 'sofia' })
    adoptStoredSession()
  }
  signIn()
  shiftSeenAt('1').write({ id: 'monday' })
  clearStoredSession()
  forgetDrafts()
  signIn()
  expect(shiftSeenAt('1').read()).toEqual({ id: 'monday' })
})
