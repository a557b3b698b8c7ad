import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import type { DeliveryLocation } from '@/store/orders/cartRecords'

export interface Places {
  /** The one that was given last, in any store. */
  last: DeliveryLocation | null
  /**
   * Where each store shall deliver: empty for a buyer who hasn't said yet where to, null for an order
   * that is picked up, none until either is chosen.
   */
  own: Partial<Record<WireId, DeliveryLocation | null>>
}

export const NO_PLACES: Places = { last: null, own: {} }

/** Longer than a payment is honoured, which goes on with its place. */
const LASTS_MS = 3_600_000

const draft = () => privateDraft<Places & { keptAt: number }>('delivery', 'session')

/**
 * Finding the device opens a map, and a cheap phone drops the page behind it: the order would be one
 * that its buyer picks up, without a word.
 */
export const keepPlaces = (places: Places): void =>
  draft().write(places === NO_PLACES ? null : { ...places, keptAt: Date.now() })

export function readPlaces(): Places {
  const kept = draft().read()
  return kept && Date.now() - kept.keptAt < LASTS_MS ? kept : NO_PLACES
}
