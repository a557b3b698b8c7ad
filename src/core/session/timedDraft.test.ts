/*
 * Checks on a fake clock that the sweep goes by each draft's stored end: after 2000 ms the draft
 * lasting 1000 is gone, while the one lasting 5000 still reads back without its time fields.
 */
import { expect, test, vi } from 'vitest'
import { anyRecord } from '@/core/kept'
import { storedKeys } from '@/core/storage'
import { forgetEndedDrafts, timedDraft } from './timedDraft'

test('a draft that has ended is deleted, even if nobody reads it again', () => {
  vi.useFakeTimers()
  timedDraft('identity-papers', anyRecord, 1000, 'local').write({ selfie: 'data:' })
  timedDraft('payment', anyRecord, 5000, 'local').write({ reference: '004512' })
  vi.advanceTimersByTime(2000)
  forgetEndedDrafts()
  expect(storedKeys('')).toEqual([expect.stringContaining('payment')])
  expect(timedDraft('payment', anyRecord, 5000, 'local').read()).toEqual({ reference: '004512' })
})
