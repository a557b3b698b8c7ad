import { anyRecord, or, record, type Shape } from '@/core/kept'
import { isStillTheirs, type TableAccount } from '../sale/account'
import { keptAccount, keptGuests } from '../sale/keptSale'
import { type Guests, guestsOf, type Sale } from '../sale/sale'

/** A table's account and its guests, as they were when its sale was last on the counter. */
interface Seated {
  account: TableAccount
  guests: Guests
  leftAt?: number
}

type Book = Record<string, Seated | undefined>

const keptSeat = or(record<Seated>({ account: keptAccount, guests: keptGuests }), undefined)
export const keptBook: Shape<Book> = (kept) =>
  Object.fromEntries(Object.entries(anyRecord(kept)).map(([table, one]) => [table, keptSeat(one)]))

/** Guests without an order are forgotten after three hours: by then others sit there. */
const UNORDERED_MS = 3 * 3_600_000

export type GuestBook = ReturnType<typeof guestBookOf>

/**
 * The customers whom this device serves at each table. The accounts at the back end hold none,
 * and the price depends on them. The `draft` is read each time: a colleague may have changed it.
 */
export function guestBookOf(draft: { read: () => Book | null; write: (book: Book) => void }) {
  const seat = (label: string, seated: Seated | undefined) =>
    draft.write({ ...draft.read(), [label]: seated })
  const named = (label: string) => {
    const known = draft.read()?.[label]
    if (!known || !Object.values(known.guests).some(Boolean)) return undefined
    const hasOrdered = known.account.lines.length > 0
    return hasOrdered || Date.now() - (known.leftAt ?? 0) < UNORDERED_MS ? known : undefined
  }
  return {
    /** A table's account when somebody was last served there. */
    accountAt: (label: string) => draft.read()?.[label]?.account,
    /** The same, if a customer was named. */
    accountOfNamed: (label: string) => named(label)?.account,
    /** The guests who were named at a table, unless others sit there by now. */
    at(label: string, account: TableAccount): Guests | undefined {
      const known = named(label)
      return known && isStillTheirs(known.account, account) ? known.guests : undefined
    },
    /**
     * Notes the guests of a table. Until their first order is saved it may be dropped, so nobody is noted.
     */
    keep(sale: Sale) {
      const { table_label, account, cart } = sale
      const isDropped = account.lines.length === 0 && cart.length > 0
      const seated = { account, guests: guestsOf(sale), leftAt: Date.now() }
      seat(table_label, isDropped ? undefined : seated)
    },
    /** Forgets guests without an order when a separate invoice takes the counter. */
    makeRoomAt(label: string) {
      if (!draft.read()?.[label]?.account.lines.length) seat(label, undefined)
    },
    forget: (label: string) => seat(label, undefined),
  }
}
