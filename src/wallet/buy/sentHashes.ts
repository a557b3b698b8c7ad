import { rowsOf, readKept, asText } from '@/core/kept'
import { writeStored } from '@/core/storage'

/**
 * The transactions that were sent last. One still lies in the clipboard when the next payment begins, and
 * that is the device's: it may be somebody else's by then.
 */
const SENT_HASHES = 'tq_sent_hashes'
const MOST_HASHES = 5
const sentHashes = () => readKept(SENT_HASHES, rowsOf(asText)) ?? []

/** Who pays by TRON next has the one of BSC found without its "0x". */
export const wasSent = (hash: string): boolean => sentHashes().some((sent) => sent.endsWith(hash))
export const noteSent = (hash: string): void =>
  void writeStored(SENT_HASHES, [hash, ...sentHashes()].slice(0, MOST_HASHES))
