import { expect, test } from 'vitest'
import { createCounter, soldTo } from './sale'
import { noteShift } from './shift'

test('whoever was named and ordered nothing leaves with their shift, and nobody before', () => {
  const counter = createCounter('Mesa 1', null)
  let kept: { id: string } | null = null
  const seen = { read: () => kept, write: (shift: typeof kept) => void (kept = shift) }
  const named = (...shifts: (string | null)[]) => {
    counter.change(soldTo({ id: 'maria', full_name: 'María' }))
    for (const shift of shifts) noteShift(counter, seen, shift)
    return counter.sale().customerName
  }
  expect(named('monday')).toBe('María')
  expect(named('monday', null)).toBe('')
  // Named while the box is still closed.
  expect(named(null, 'tuesday')).toBe('María')
  expect(named('wednesday')).toBe('')
})
