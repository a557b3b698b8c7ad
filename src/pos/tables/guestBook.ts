import { anyRecord, or, record, type Shape } from '@/core/kept'
import { isStillTheirs, type TableAccount } from '../sale/account'
import { keptAccount, keptGuests } from '../sale/keptSale'
import { type Guests, guestsOf, type Sale } from '../sale/sale'

/** A table as its sale was left. */
interface Seated {
  account: TableAccount
  guests: Guests
  leftAt?: number
}

type Book = Record<string, Seated | undefined>

const keptSeat = or(record<Seated>({ account: keptAccount, guests: keptGuests }), undefined)
export const keptBook: Shape<Book> = (kept) =>
  Object.fromEntries(Object.entries(anyRecord(kept)).map(([table, one]) => [table, keptSeat(one)]))

/** Nobody sits for longer without an order: whoever orders there then is somebody else. */
const UNORDERED_MS = 3 * 3_600_000

export type GuestBook = ReturnType<typeof guestBookOf>

/**
 * Whom this device serves at each table, also once something else has taken the counter: the accounts at
 * the back end hold no customer, on whom the price depends. `draft` is the till's: a colleague may have
 * changed it since.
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
    /** The same, if they were named. */
    accountOfNamed: (label: string) => named(label)?.account,
    /** Whoever was named at a table, unless others sit there by now. */
    at(label: string, account: TableAccount): Guests | undefined {
      const known = named(label)
      return known && isStillTheirs(known.account, account) ? known.guests : undefined
    },
    /** Before a table has ordered, nobody stays there whose order was dropped. */
    keep(sale: Sale) {
      const { table_label, account, cart } = sale
      const isDropped = account.lines.length === 0 && cart.length > 0
      const seated = { account, guests: guestsOf(sale), leftAt: Date.now() }
      seat(table_label, isDropped ? undefined : seated)
    },
    /** Nor who made room there for an invoice of its own. */
    makeRoomAt(label: string) {
      if (!draft.read()?.[label]?.account.lines.length) seat(label, undefined)
    },
    forget: (label: string) => seat(label, undefined),
  }
}
