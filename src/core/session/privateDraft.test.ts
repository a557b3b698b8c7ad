import { expect, test, vi } from 'vitest'
import { anyRecord } from '@/core/kept'
import { stubStorage } from '@/core/stubStorage'
import { privateDraft } from './privateDraft'

vi.mock('@/core/environment', () => ({ isNativeShell: true }))

test('a payment that was begun in the Android app outlasts its process', () => {
  stubStorage('localStorage')
  privateDraft('payment', anyRecord, 'session').write({ reference: '004512' })
  expect(privateDraft('payment', anyRecord, 'session').read()).toEqual({ reference: '004512' })
})
