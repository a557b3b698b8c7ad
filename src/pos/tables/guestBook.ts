import { isStillTheirs, type TableAccount } from '../sale/account'
import { type Guests, guestsOf, type Sale } from '../sale/sale'

/** A table as its sale was left. */
interface Seated {
  account: TableAccount
  guests: Guests
}

type Book = Record<string, Seated | undefined>

export type GuestBook = ReturnType<typeof guestBookOf>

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
  const named = (label: string) => {
    const known = book[label]
    return known && Object.values(known.guests).some(Boolean) ? known : undefined
  }
  return {
    /** A table's account when somebody who was named there was last served. */
    accountOfNamed: (label: string) => named(label)?.account,
    /** Whoever was named at a table, unless others sit there by now. */
    at(label: string, account: TableAccount): Guests | undefined {
      const known = named(label)
      return known && isStillTheirs(known.account, account) ? known.guests : undefined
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
  }
}
