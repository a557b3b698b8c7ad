import { expect, test, vi } from 'vitest'
import { privateDraft } from './privateDraft'

vi.mock('@/core/environment', () => ({ isNativeShell: true }))

test('a payment that was begun in the Android app outlasts its process', () => {
  const stored = new Map<string, string>()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  })
  privateDraft('payment', 'session').write({ reference: '004512' })
  expect(privateDraft('payment', 'session').read()).toEqual({ reference: '004512' })
})
