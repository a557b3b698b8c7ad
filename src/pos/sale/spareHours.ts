import { mayBeOpen } from '@/core/writes/mayBeOpen'
import { forgetWishedHour, spareHour } from '@/options/wishedHour'
import type { Cart } from './cart'

/** Somebody may still come at an hour that was taken out, unless a sale without an answer has sold it. */
export function spareHoursOf(gone: Cart): void {
  if (mayBeOpen('sale:')) return
  for (const { appointment } of gone) if (appointment) spareHour(appointment)
}

export function keepHoursOf(cart: Cart): void {
  for (const { appointment } of cart) if (appointment) forgetWishedHour(appointment.hold_id)
}
