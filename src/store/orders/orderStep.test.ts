/*
 * Turns the error of refuseOvertaken into a boolean to check which steps it lets through.
 */
import { expect, test } from 'vitest'
import type { OrderStatus } from './orderRecords'
import { refuseOvertaken } from './orderStep'

test('a step is refused if a colleague went further, but not if the order was only accepted', () => {
  const isRefused = (from: OrderStatus, status: OrderStatus, now?: OrderStatus) => {
    try {
      refuseOvertaken(from, status, now)
      return false
    } catch {
      return true
    }
  }
  expect(isRefused('pending', 'preparing', 'ready')).toBe(true)
  expect(isRefused('pending', 'confirmed', 'preparing')).toBe(true)
  expect(isRefused('pending', 'preparing', 'confirmed')).toBe(false)
  // Ready lies beyond preparing, but the order still stands where the screen showed it, so going
  // back is allowed.
  expect(isRefused('ready', 'preparing', 'ready')).toBe(false)
  expect(isRefused('pending', 'preparing')).toBe(false)
})
