import { like, readKept } from '@/core/kept'
import { writeStored } from '@/core/storage'

/** The last offer that the user opened. The store's page applies it for ten minutes. */
export interface LastOfferScan {
  offer_id: string
  scope: string | null
  store_id: string | null
  /** The code of the scanned link; null for an offer that was opened in the lobby. */
  short_code: string | null
  scanned_at: number
}

const KEY = 'ogt_last_scan'

export const rememberOffer = (offer: Omit<LastOfferScan, 'scanned_at'>) =>
  writeStored(KEY, { ...offer, scanned_at: Date.now() } satisfies LastOfferScan)

/** Any field may be missing, as older releases and other tabs write it too. */
export const readLastOffer = () => readKept(KEY, like<Partial<LastOfferScan>>({}))
export const forgetLastOffer = () => writeStored(KEY, null)
