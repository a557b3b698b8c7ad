import { expect, test, vi } from 'vitest'
import { stubStorage } from '@/core/stubStorage'
import type { ShownProduct } from '../useProductDialog'
import { keepChoice, takeChoice } from './keptChoice'

vi.mock('@/core/environment', () => ({ isNativeShell: true }))

test('what a visitor chose in the Android application is there after they sign in with a code', () => {
  stubStorage('localStorage', 'sessionStorage')
  const breakfast = { id: 'desayuno' } as ShownProduct['product']
  keepChoice({ product: breakfast, quantity: 2 } as ShownProduct)
  // The code was read in another application, and the phone has ended this one.
  stubStorage('sessionStorage')
  expect(takeChoice(breakfast)).toEqual({ quantity: 2 })
})
