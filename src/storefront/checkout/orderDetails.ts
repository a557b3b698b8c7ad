import { backendNow } from '@/core/dates/backendClock'
import { clockInVenezuela } from '@/core/dates/venezuela'
import { toDate } from '@/core/format'
import type { Place } from './keptPlaces'
import { lacksAddress } from './places'

/** What a buyer says about the order besides its payment. Visitors also say who they are. */
export interface OrderDetails {
  name: string
  phone: string
  email: string
  /** When the order is wanted, by the store's clock; empty until chosen, null for now. */
  scheduledFor: string | null
}

const ONE_HOUR = 3_600_000

/** The earliest time that an order can be scheduled for, as a date-and-time field takes it. */
export const earliestSchedule = (now = backendNow()): string =>
  clockInVenezuela(Math.ceil((now + ONE_HOUR) / 60_000) * 60_000)

/** Why an order can't go out with these details; null when it can. */
export function detailsRefusal(
  { name, phone, scheduledFor }: OrderDetails,
  { isVisitor, place }: { isVisitor: boolean; place: Place },
  now = backendNow(),
): string | null {
  if (isVisitor && !(name.trim() && phone.trim())) {
    return 'Ingresa al menos tu nombre y teléfono para continuar sin registrarte'
  }
  // A visitor may have chosen a delivery and then signed in, before giving the address.
  if (lacksAddress(place)) {
    return 'Ingresa una dirección o link para el delivery'
  }
  if (scheduledFor === null) return null
  if (!toDate(scheduledFor)) return 'Selecciona una fecha y hora para tu pedido programado'
  return scheduledFor < earliestSchedule(now)
    ? 'El pedido debe programarse con al menos 1 hora de anticipación'
    : null
}
