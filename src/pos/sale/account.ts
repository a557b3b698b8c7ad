import { toNumber } from '@/core/numbers'
import { addToPosCart, type Cart, holdsAllOf, isSameGoods, shared, without } from './cart'

/** A table's account as this device last read or wrote it. */
export interface TableAccount {
  lines: Cart
  /** Null until it has been read. */
  version: number | null
  /** When this was its version, by this device's clock. */
  readAt?: number
  /** The version that still held all these lines when it was last looked at, with others' beside them. */
  seen?: number | null
  /** This till's own that have taken from it since: whoever is named for the rest of it stays. */
  ownSales?: readonly string[]
  /** What was written to it without an answer, and may be there by now. */
  sent?: Cart
  /** Another till's sale has taken from it since this device saw it before; asked only where that isn't plain. */
  wasCharged?: boolean
}

export const UNREAD_ACCOUNT: TableAccount = { lines: [], version: null }

/** What a sale was rung up on, and with which lines. */
export interface PaidTable {
  saleKey: string
  table_label: string
  account: TableAccount
  cart: Cart
}

/** What a payment takes off its table, where a save without an answer may have arrived. */
export const paidOffTable = ({ account: { lines, sent = [] }, cart }: PaidTable): Cart =>
  shared(addToPosCart(lines, without(sent, lines)), cart)

/** Each write raises a table's version by one, and it takes two to clear it and serve others. */
export const writesBetween = (before: TableAccount, now: TableAccount): number =>
  toNumber(now.version) - toNumber(before.seen ?? before.version)

/**
 * What this device had on a table before others went on from there. If the table was written once
 * since, a save without an answer either was that write or never arrives; after more, what it added
 * counts as arrived as far as it is there.
 */
export function leftAtTable(before: TableAccount, now: TableAccount): Cart {
  const { lines, sent = [] } = before
  const writes = writesBetween(before, now)
  const isLost = writes === 0 || (writes === 1 && !isSameGoods(now.lines, sent))
  const added = isLost ? [] : without(sent, lines)
  return addToPosCart(lines, shared(added, without(now.lines, lines)))
}

/**
 * Whether a table's guests are still the same. After more than one write even the same lines may be the
 * next guests', if the table was charged in between.
 */
export function isStillTheirs(before: TableAccount, now: TableAccount): boolean {
  const writes = writesBetween(before, now)
  const lines = leftAtTable(before, now)
  if (writes === 0) return true
  if (lines.length === 0 || now.lines.length === 0) return false
  return writes === 1 || (!now.wasCharged && holdsAllOf(now.lines, lines))
}
