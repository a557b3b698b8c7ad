import { rowsOf, readKept, asText } from '@/core/kept'
import { writeStored } from '@/core/storage'

/**
 * The latest transactions that this device has sent. They are no new payment, although they may
 * still be in the clipboard. Kept for all accounts, as the clipboard is.
 */
const SENT_HASHES = 'tq_sent_hashes'
const MOST_HASHES = 5
const sentHashes = () => readKept(SENT_HASHES, rowsOf(asText)) ?? []

/** Compared by its end: for TRON, a hash of BSC is found without its "0x". */
export const wasSent = (hash: string): boolean => sentHashes().some((sent) => sent.endsWith(hash))
export const noteSent = (hash: string): void =>
  void writeStored(SENT_HASHES, [hash, ...sentHashes()].slice(0, MOST_HASHES))
