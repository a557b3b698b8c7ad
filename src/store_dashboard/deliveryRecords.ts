/*
 * Shapes of the data that the delivery cards and queries exchange with the server. Settings may be
 * absent or null, and a quoted place carries coordinates just when some were found.
 */
import type { Coordinates } from '@/core/places/coordinates'
import type { WireId, WireNumber } from '@/core/wire'

export type StoreDeliverySettings = Partial<
  Record<'customKmRate' | 'customTotalFare' | 'customValhallaFare', WireNumber | null>
>

export interface GlobalTransporter {
  /** The driver's user id. */
  id: WireId
  username: string
  display_name?: string | null
}

export type QuotedPlace = { address: string; label: string } & Partial<Coordinates>
