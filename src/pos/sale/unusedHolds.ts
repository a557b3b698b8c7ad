import { mayBeOpen } from '@/core/writes/mayBeOpen'
import { forgetUnusedHold, keepUnusedHold } from '@/options/unusedHold'
import type { Cart } from './cart'

/**
 * Keeps the reserved hours of removed lines, in case the customer still comes, unless a sale
 * without an answer may have sold them. An hour that lines in `left` share stays with those.
 */
export function keepUnusedHoldsOf(gone: Cart, left: Cart = []): void {
  if (mayBeOpen('sale:')) return
  const kept = left.map(({ appointment }) => appointment?.hold_id)
  for (const { appointment } of gone) {
    if (appointment && !kept.includes(appointment.hold_id)) keepUnusedHold(appointment)
  }
}

export function forgetUnusedHoldsOf(cart: Cart): void {
  for (const { appointment } of cart) if (appointment) forgetUnusedHold(appointment.hold_id)
}
