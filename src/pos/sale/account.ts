import { toNumber } from '@/core/numbers'
import { addToPosCart, type Cart, holdsAllOf, isSameGoods, shared, without } from './cart'

/** A table's account as this device last read or wrote it. */
export interface TableAccount {
  lines: Cart
  /** Null until it has been read. */
  version: number | null
  /** When the account had this version, by this device's clock. */
  readAt?: number
  /** The latest version that still held all these lines, besides others that were added. */
  seen?: number | null
  /**
   * Sales of this till that have taken lines off since then. They don't mean that the guests have changed.
   */
  ownSales?: readonly string[]
  /** What was written to it without an answer. It may have arrived. */
  sent?: Cart
  /**
   * Whether another till's sale has taken lines off since this device last saw it. Asked only
   * where the versions leave that open.
   */
  wasCharged?: boolean
}

export const UNREAD_ACCOUNT: TableAccount = { lines: [], version: null }

/** A sale's table, with its account, and the lines that the sale charges. */
export interface PaidTable {
  saleKey: string
  table_label: string
  account: TableAccount
  cart: Cart
}

/** What a payment takes off its table, with the lines of a save without an answer: it may have arrived. */
export const paidOffTable = ({ account: { lines, sent = [] }, cart }: PaidTable): Cart =>
  shared(addToPosCart(lines, without(sent, lines)), cart)

/**
 * How often a table was written since this device last saw it: each write raises the version by
 * one. To clear a table and serve other guests takes two.
 */
export const writesBetween = (before: TableAccount, now: TableAccount): number =>
  toNumber(now.version) - toNumber(before.seen ?? before.version)

/**
 * The lines of this device that are still on a table. If the table was written only once since,
 * comparing its lines tells whether that was this device's unanswered save. After several writes,
 * the save's lines count as arrived if they are there.
 */
export function leftAtTable(before: TableAccount, now: TableAccount): Cart {
  const { lines, sent = [] } = before
  const writes = writesBetween(before, now)
  const isLost = writes === 0 || (writes === 1 && !isSameGoods(now.lines, sent))
  const added = isLost ? [] : without(sent, lines)
  return addToPosCart(lines, shared(added, without(now.lines, lines)))
}

/**
 * Whether the same guests still sit at a table. After several writes even equal lines may be the
 * next guests', if the table was charged in between.
 */
export function isStillTheirs(before: TableAccount, now: TableAccount): boolean {
  const writes = writesBetween(before, now)
  const lines = leftAtTable(before, now)
  if (writes === 0) return true
  if (lines.length === 0 || now.lines.length === 0) return false
  return writes === 1 || (!now.wasCharged && holdsAllOf(now.lines, lines))
}
