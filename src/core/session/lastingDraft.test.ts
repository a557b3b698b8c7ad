/*
 * Writes two drafts with different lifetimes and lets the sweep run between their ends.
 */
import { expect, test, vi } from 'vitest'
import { anyRecord } from '@/core/kept'
import { storedKeys } from '@/core/storage'
import { forgetEndedDrafts, lastingDraft } from './lastingDraft'

test('a draft that has ended is deleted, even if nobody reads it again', () => {
  vi.useFakeTimers()
  lastingDraft('identity-papers', anyRecord, 1000, 'local').write({ selfie: 'data:' })
  lastingDraft('payment', anyRecord, 5000, 'local').write({ reference: '004512' })
  // After 2000 ms the first draft, which lasts 1000, has ended; the second, which lasts 5000, must
  // survive the sweep and stay readable.
  vi.advanceTimersByTime(2000)
  forgetEndedDrafts()
  expect(storedKeys('')).toEqual([expect.stringContaining('payment')])
  expect(lastingDraft('payment', anyRecord, 5000, 'local').read()).toEqual({ reference: '004512' })
})
