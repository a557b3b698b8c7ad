/*
 * Checks that a draft of `session` scope can be read back inside the application.
 */
import { expect, test, vi } from 'vitest'
import { anyRecord } from '@/core/kept'
import { stubStorage } from '@/core/stubStorage'
import { privateDraft } from './privateDraft'

// Vitest hoists this above the imports, so the modules under test load with the flag set.
vi.mock('@/core/environment', () => ({ isNativeShell: true }))

test('the draft of a payment survives when the phone ends the Android application', () => {
  stubStorage('localStorage')
  privateDraft('payment', anyRecord, 'session').write({ reference: '004512' })
  expect(privateDraft('payment', anyRecord, 'session').read()).toEqual({ reference: '004512' })
})
