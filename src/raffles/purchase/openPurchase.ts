import { rowsOf, asNumber, or, readKept, record } from '@/core/kept'
import { tabArea } from '@/core/session/privateDraft'
import { draftKey } from '@/core/session/storedSession'
import { writeStored } from '@/core/storage'
import { RAFFLE_LIMITS } from '../constants'

/** For so long numbers are kept for a buyer who is at the bank. */
export const LONGEST_HOLD_MS = 30 * 60_000
/** The last reservation outlasts that. */
const LAPSED_MS = LONGEST_HOLD_MS + RAFFLE_LIMITS.RESERVATION_TIMEOUT_MS

interface OpenPurchase {
  numbers: number[]
  /** When they were reserved, in ms. */
  since: number
  /** The host's, as its buyer has seen them, one after the other. */
  accounts?: string[]
}

/** Without its time, its numbers count as let go: its buyer may have paid all the same. */
const openPurchase = record<OpenPurchase>({ numbers: rowsOf(asNumber), since: or(asNumber, 0) })

/**
 * The phone may drop the page while its owner pays in the bank's application. This tab then finds
 * here which numbers were being paid for; another tab has a purchase of its own.
 */
export function openPurchaseOf(code: string) {
  const key = draftKey(`raffle-purchase:${code}`)
  const readLast = () => readKept(key, openPurchase, tabArea())
  const read = () => {
    const open = readLast()
    return open && Date.now() - open.since < LAPSED_MS ? open : null
  }
  return {
    /** Only while some of its numbers may still be held. */
    read,
    /** However old: nothing is held any more, but its buyer may have paid. */
    readLast,
    /** Since when these numbers are kept: one purchase has one half hour, also over a reload. */
    sinceFor(numbers: number[]): number {
      const open = read()
      return open && numbers.every((idx) => open.numbers.includes(idx)) ? open.since : Date.now()
    },
    write: (open: OpenPurchase | null) => void writeStored(key, open, tabArea()),
  }
}
