import { expect, test, vi } from 'vitest'
import { stubStorage } from '@/core/stubStorage'
import { privateDraft } from './privateDraft'

vi.mock('@/core/environment', () => ({ isNativeShell: true }))

test('a payment that was begun in the Android app outlasts its process', () => {
  stubStorage('localStorage')
  privateDraft('payment', 'session').write({ reference: '004512' })
  expect(privateDraft('payment', 'session').read()).toEqual({ reference: '004512' })
})
