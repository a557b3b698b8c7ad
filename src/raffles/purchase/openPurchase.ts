import { draftKey } from '@/core/session/storedSession'
import { readStoredJson, writeStored } from '@/core/storage'

interface OpenPurchase {
  numbers: number[]
  /** When they were reserved, in ms. */
  since: number
}

/**
 * The phone may drop the page while its owner pays in the bank's application. This tab then finds
 * here which numbers were being paid for; another tab has a purchase of its own.
 */
export function openPurchaseOf(code: string) {
  const key = draftKey(`raffle-purchase:${code}`)
  return {
    read: () => readStoredJson<OpenPurchase>(key, 'session'),
    write: (open: OpenPurchase | null) => void writeStored(key, open, 'session'),
  }
}
