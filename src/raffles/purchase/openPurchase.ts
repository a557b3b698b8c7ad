import { rowsOf, asNumber, or, readKept, record } from '@/core/kept'
import { tabArea } from '@/core/session/privateDraft'
import { draftKey } from '@/core/session/storedSession'
import { writeStored } from '@/core/storage'
import { RAFFLE_LIMITS } from '../constants'

/** Numbers are kept this long for a buyer who is at the bank. */
export const LONGEST_HOLD_MS = 30 * 60_000
/** The last renewal may come at the very end, and holds for one reservation more. */
const LAPSED_MS = LONGEST_HOLD_MS + RAFFLE_LIMITS.RESERVATION_TIMEOUT_MS

interface OpenPurchase {
  numbers: number[]
  /** When they were reserved, in ms. */
  since: number
  /** The host's accounts that this purchase has shown, the oldest first. */
  accounts?: string[]
}

/** A purchase without a time counts as lapsed, but isn't dropped: its buyer may have paid. */
export const openPurchase = record<OpenPurchase>({
  numbers: rowsOf(asNumber),
  since: or(asNumber, 0),
})

/**
 * Which numbers this tab was paying for. The phone may drop the page while the buyer pays in the
 * bank's application. Another tab has its own purchase.
 */
export function openPurchaseOf(code: string) {
  const key = draftKey(`raffle-purchase:${code}`)
  const readLast = () => readKept(key, openPurchase, tabArea())
  const read = () => {
    const open = readLast()
    return open && Date.now() - open.since < LAPSED_MS ? open : null
  }
  return {
    /** The purchase, while some of its numbers may still be held. */
    read,
    /** The purchase, however old: its buyer may have paid after the numbers were let go. */
    readLast,
    /** Since when these numbers are kept. A reload doesn't begin a new half hour. */
    sinceFor(numbers: number[]): number {
      const open = read()
      return open && numbers.every((idx) => open.numbers.includes(idx)) ? open.since : Date.now()
    },
    write: (open: OpenPurchase | null) => void writeStored(key, open, tabArea()),
  }
}
