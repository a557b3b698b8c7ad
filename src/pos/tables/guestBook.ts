import { toNumber } from '@/core/numbers'
import { type Cart, holdsAllOf, isSameGoods } from '../sale/cart'
import { type Guests, guestsOf, type Sale, type TableAccount } from '../sale/sale'

/** A table as its sale was left. */
interface Seated {
  account: TableAccount
  guests: Guests
}

type Book = Record<string, Seated | undefined>

export type GuestBook = ReturnType<typeof guestBookOf>

/** Each write raises a table's version by one, and it takes two to clear it and serve others. */
export const writesBetween = (before: TableAccount, now: TableAccount): number =>
  toNumber(now.version) - toNumber(before.seen ?? before.version)

/**
 * Whether a table's guests are still the same. After more than one write even the same lines may be the
 * next guests', and only an account that grew is theirs.
 */
export function isStillTheirs(before: TableAccount, now: TableAccount): boolean {
  const writes = writesBetween(before, now)
  // What was sent without an answer may be there, or not.
  const isTheirs = (lines: Cart) =>
    lines.length > 0 &&
    now.lines.length > 0 &&
    (writes === 1 || (holdsAllOf(now.lines, lines) && !holdsAllOf(lines, now.lines)))
  return writes === 0 || isTheirs(before.lines) || isTheirs(before.sent ?? [])
}

/**
 * Whom this device was serving at each table when something else took the counter: the accounts at
 * the back end hold no customer, on whom the price depends. `draft` outlasts a reload.
 */
export function guestBookOf(draft: { read: () => Book | null; write: (book: Book) => void }) {
  let book = draft.read() ?? {}
  const seat = (label: string, seated: Seated | undefined) => {
    book = { ...book, [label]: seated }
    draft.write(book)
  }
  return {
    /** Whoever was named at a table, unless others may sit there by now. */
    at(label: string, account: TableAccount): Guests | undefined {
      const known = book[label]
      const isNamed = known && Object.values(known.guests).some(Boolean)
      return isNamed && isStillTheirs(known.account, account) ? known.guests : undefined
    },
    /**
     * Before a table has ordered, nobody stays there whose order was dropped, or who made room at the
     * same table for an invoice of its own.
     */
    keep(sale: Sale, isElsewhere: boolean) {
      const { table_label, account, cart } = sale
      const isDropped = account.lines.length === 0 && (cart.length > 0 || !isElsewhere)
      seat(table_label, isDropped ? undefined : { account, guests: guestsOf(sale) })
    },
    forget: (label: string) => seat(label, undefined),
    /** This device's own write is no sign of other guests. */
    renew(label: string, account: TableAccount) {
      const known = book[label]
      if (known && isSameGoods(known.account.lines, account.lines))
        seat(label, { ...known, account })
    },
  }
}
