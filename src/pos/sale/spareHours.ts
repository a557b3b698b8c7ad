import { mayBeOpen } from '@/core/writes/mayBeOpen'
import { forgetWishedHour, spareHour } from '@/options/wishedHour'
import type { Cart } from './cart'

/**
 * Somebody may still come at an hour that was taken out, unless a sale without an answer has sold it. Two
 * variants that were added together share theirs: it stays with whichever is `left`.
 */
export function spareHoursOf(gone: Cart, left: Cart = []): void {
  if (mayBeOpen('sale:')) return
  const kept = left.map(({ appointment }) => appointment?.hold_id)
  for (const { appointment } of gone) {
    if (appointment && !kept.includes(appointment.hold_id)) spareHour(appointment)
  }
}

export function keepHoursOf(cart: Cart): void {
  for (const { appointment } of cart) if (appointment) forgetWishedHour(appointment.hold_id)
}
