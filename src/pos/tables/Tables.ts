import { isOutcomeUnknown, logFailure, statusOf } from '@/core/net/failures'
import { toast } from '@/ui/overlays/toast'
import {
  isStillTheirs,
  leftAtTable,
  type PaidTable,
  paidOffTable,
  type TableAccount,
  UNREAD_ACCOUNT,
  writesBetween,
} from '../sale/account'
import { addToPosCart, type Cart, holdsAllOf, isSameGoods, withChange, without } from '../sale/cart'
import { maybePaid } from '../sale/correction'
import { type Counter, isApart, newSale, nothingEntered, type Sale, soldTo } from '../sale/sale'
import type { GuestBook } from './guestBook'
import { type Release, type Releases, takeOff, TRIES_AT_A_BUSY_TABLE } from './releases'
import type { TableTabs } from './tableTabs'

const CHANGED_ELSEWHERE =
  'La mesa fue actualizada desde otro dispositivo. Recarga antes de guardar.'
const CHANGED_MEANWHILE = 'La mesa fue actualizada desde otro dispositivo. Revisa la cuenta.'
const CHARGE_QUESTION = '¿Cobrar lo que ves? Pregunta antes si no lo cobró ya otra caja.'
const ALSO_QUESTION = (label: string, lines: Cart) =>
  `En ${label} se pidió también: ${inWords(lines)}. ¿Cobrarlo en esta misma factura?`
const RELEASE_AGAIN_MS = 5000
const PAYMENT_WAITS_MS = 5000

const inWords = (lines: Cart) => lines.map(({ quantity, name }) => `${quantity} ${name}`).join(', ')

export const hasUnsavedLines = ({ cart, account }: Sale): boolean =>
  !isSameGoods(cart, account.lines)

/** Whether none of a sale is on its table's account yet. Then others may be sitting there. */
export const isNewAtTable = ({ cart, account: { lines, sent } }: Sale): boolean =>
  cart.length > 0 && lines.length === 0 && !sent

/** Says what a save takes off the table's account: the cashier may only have left it out of one payment. */
export const takenOffBy = ({ cart, account }: Sale): string => {
  const gone = inWords(without(account.lines, cart))
  return gone && `Al guardar se quita de su cuenta: ${gone}.`
}

/** How long messages stay that the cashier has to decide by. */
const READING_MS = 8000

/**
 * Keeps the sale on the counter and its table's account in step. Other devices write the same
 * accounts, so what comes from the back end is merged into the cart and never replaces it.
 */
export class Tables {
  /** The calls for one table run one after the other: otherwise a read can bring back what was just paid. */
  private readonly queues = new Map<string, Promise<unknown>>()
  /** The table that was tapped last, until its account is here. Earlier taps no longer count. */
  private awaited: { label: string } | null = null

  constructor(
    private readonly counter: Counter,
    private readonly tabs: TableTabs,
    private readonly releases: Releases,
    private readonly guests: GuestBook,
  ) {
    let before = counter.sale()
    counter.watch(() => {
      const now = counter.sale()
      // Kept at every change, because a colleague may go on from here at any time.
      if (!isApart(now)) guests.keep(now)
      // A separate invoice has taken the counter at the same table.
      else if (!isApart(before) && now.table_label === before.table_label) {
        guests.makeRoomAt(now.table_label)
      }
      before = now
    })
  }

  /** Finishes what an earlier visit left undone, and shows its table as it is now. */
  async start(): Promise<void> {
    const owing = new Set(this.releases.all().map(({ label }) => label))
    await Promise.all([
      this.load(this.counter.sale().table_label, { isTapped: false }),
      // The current table is settled here, too, in case its account can't be read yet.
      ...[...owing].map((label) => this.settle(label)),
    ])
  }

  /** Shows a table's account. For the current table, the account joins the lines that aren't saved yet. */
  async load(label: string, { isTapped = true } = {}): Promise<void> {
    const tap = { label }
    this.awaited = tap
    const pressed = this.counter.press()
    try {
      await this.inTurn(label, async () => {
        const account = await this.read(label)
        const now = this.counter.sale()
        const isOtherInvoice = !pressed.isHere() && now.cart.length > 0
        // When the till opens, nobody has said yet that an order is for the guests of its table.
        const isForOthers = !isTapped && isNewAtTable(now)
        if (tap !== this.awaited || isOtherInvoice || isForOthers) return
        if (now.table_label === label) this.merge(account)
        else this.goTo(label, account, pressed.sale)
      })
    } catch (error) {
      this.say('Error al cargar la mesa', error)
    }
    if (tap === this.awaited) this.awaited = null
  }

  /** Whether a table was tapped and is still loading. What is added meanwhile is already meant for it. */
  isOnTheWayTo = (label: string): boolean => this.awaited?.label === label

  private goTo(label: string, account: TableAccount, left: Sale): void {
    const known = this.guests.at(label, account)
    // A customer who was chosen before anything was added moves on to a table where nobody is
    // named. With a delivery they stay: others would get its fee and its driver.
    const isBlank = left.cart.length === 0 && left.account.lines.length === 0 && !left.delivery
    const goesAlong = !known && isBlank
    this.counter.change(({ cart, account: { lines } }) => {
      const since = without(without(cart, left.cart), without(lines, left.account.lines))
      return {
        ...(!goesAlong && { ...newSale(label), ...known }),
        table_label: label,
        account,
        // Lines that were added while the account was loading are meant for this table.
        cart: addToPosCart(account.lines, since),
      }
    })
    if (goesAlong && !isApart(left)) this.guests.forget(left.table_label)
  }

  /**
   * Writes the cart to its table, or empties both. Resolves to whether it worked: a separate
   * invoice gets on a table's account only by a tap on that table. `setAside` gets what was
   * emptied, because nobody has paid for it.
   */
  async save({
    clearAfterSave = false,
    setAside,
  }: { clearAfterSave?: boolean; setAside?: (cleared: Sale) => void } = {}): Promise<boolean> {
    const pressed = this.counter.press()
    const { table_label: label, cart: shown, correction } = pressed.sale
    if (correction?.mayBePaid && !clearAfterSave) {
      const text = `Esta factura puede estar cobrada ya y no va a la cuenta de ${label}. Apártala con «Factura adicional».`
      toast.error(text, { duration: READING_MS })
      return false
    }
    // Stops waiting for a table that is still loading: otherwise these lines move there, and
    // its guests pay for them, too.
    this.awaited = null
    const write = async (tries = 1): Promise<boolean> => {
      try {
        const before = this.counter.sale()
        if (isApart(before) || before.account.sent || this.releasesAt(label).length > 0) {
          const account = await this.read(label)
          if (isApart(before) && !clearAfterSave && account.lines.length > 0) {
            const text = `${label} tiene otra cuenta. Aparta esta con «Factura adicional», o toca la mesa para sumarla.`
            toast.error(text, { duration: READING_MS })
            return false
          }
          if (pressed.isHere()) this.merge(account)
        }
        if (!pressed.isWanted()) return false
        const sale = this.counter.sale()
        const { cart, account: known } = sale
        if (clearAfterSave && !holdsAllOf(shown, cart)) {
          // The table isn't cleared: its account has lines that nobody here has seen, and that aren't paid.
          toast.error(CHANGED_MEANWHILE)
          return false
        }
        const lines = clearAfterSave ? [] : cart
        // Noted before the call, because a page that is reloaded gets no answer.
        this.counter.change({ account: { ...known, sent: lines } })
        const account = await this.tabs
          .write(label, lines, known.version)
          .catch((error: unknown) => {
            if (!isOutcomeUnknown(error) && pressed.isHere())
              this.counter.change({ account: known })
            throw error
          })
        if (clearAfterSave && cart.length > 0) setAside?.({ ...sale, account: UNREAD_ACCOUNT })
        if (pressed.isHere())
          this.counter.change({ ...(lines.length === 0 && newSale(label)), account })
        return true
      } catch (error) {
        const isOutdated = statusOf(error) === 409
        const account = isOutdated && (await this.read(label).catch(() => null))
        if (account && pressed.isHere()) {
          const before = this.counter.sale().cart
          this.merge(account, true)
          // The others have only added lines, so nobody has to look first.
          const isWhole = pressed.isWanted() && holdsAllOf(this.counter.sale().cart, before)
          if (isWhole && tries < TRIES_AT_A_BUSY_TABLE) return write(tries + 1)
        }
        this.say(isOutdated ? CHANGED_ELSEWHERE : 'Error al guardar la mesa', error)
        return false
      }
    }
    return this.inTurn(label, () => write())
  }

  /**
   * Reads the table's account before a payment, so that this includes what a waiter has added, and
   * nothing that another device has charged. False if the cashier has to look first, or if nothing
   * can be read; `isPaying` asks whether to go on.
   */
  async bringUpToDate({ isPaying = false } = {}): Promise<boolean> {
    if (isPaying) this.awaited = null
    const pressed = this.counter.press()
    const { table_label: label } = pressed.sale
    const late = new Promise<never>((_, fail) => {
      setTimeout(() => fail(new Error('no answer yet')), PAYMENT_WAITS_MS)
    })
    const look = this.inTurn(label, async () => {
      // Checked only now: an invoice that was set aside may have been joining its account again.
      if (!isApart(this.counter.sale())) {
        const account = await this.read(label)
        if (!pressed.isHere()) return false
        const sale = this.counter.sale()
        const { cart, account: known } = sale
        // The order was begun at a free table, where others may have sat down meanwhile.
        const wasFree = isNewAtTable(sale) && account.lines.length > 0
        // A guest who pays only a part doesn't get what the others have ordered since.
        const isForOne = !known.sent && !holdsAllOf(cart, known.lines)
        if (wasFree && !window.confirm(ALSO_QUESTION(label, account.lines))) {
          this.counter.change({ account: UNREAD_ACCOUNT })
        } else if (isForOne && holdsAllOf(account.lines, known.lines)) {
          this.counter.change({ account: { ...known, seen: account.version } })
        } else this.merge(account, wasFree)
      }
      return pressed.isWanted()
    })
    return Promise.race([look, late]).catch((error: unknown) => {
      const text = `No se pudo comprobar la cuenta de ${label}.`
      if (!isPaying) {
        logFailure(text, error)
        return false
      }
      // The order has changed: this press charges nothing, whatever the answer is.
      if (!pressed.isUnchanged()) return false
      // Guests can't wait until the tables work again, so the cashier may go on without them.
      // Offline that is no use: a payment gets no answer either.
      const isOffline = isOutcomeUnknown(error) && statusOf(error) === undefined
      if (!isOffline && statusOf(error) !== 401) return window.confirm(`${text} ${CHARGE_QUESTION}`)
      this.say(`${text} Prueba de nuevo.`, error)
      return false
    })
  }

  /**
   * A restored invoice joins its table's account again, unless that was cleared since. Joined
   * to a cleared account it loses its own lines, and gets the next guests'.
   */
  async rejoin(): Promise<void> {
    const pressed = this.counter.press()
    const { table_label: label, account } = pressed.sale
    if (isApart(pressed.sale)) return
    await this.inTurn(label, async () => {
      const current = await this.read(label).catch(() => account)
      if (pressed.isHere() && !isStillTheirs(account, current)) {
        this.counter.change(({ correction }) => ({
          account: UNREAD_ACCOUNT,
          correction: maybePaid(correction),
        }))
        this.doubt(
          `La cuenta de ${label} ya es otra. Revisa que esta factura no se haya cobrado ya.`,
        )
      }
    })
  }

  /** Takes the paid lines off their table, and no others. A late answer never changes the cart. */
  async release(paid: PaidTable): Promise<void> {
    const { saleKey, table_label: label, account } = paid
    const gone = paidOffTable(paid)
    if (gone.length === 0) return
    if (holdsAllOf(paid.cart, account.lines)) this.guests.forget(label)
    this.releases.keep({ saleKey, label, account, gone })
    await this.settle(label)
  }

  /** Repeats until it is done: every other till still offers the paid lines to be charged. */
  private settle(label: string): Promise<void> {
    return this.inTurn(label, () => this.makeUpForReleases(label)).catch((error: unknown) => {
      const isRefused = !isOutcomeUnknown(error) && ![409, 429].includes(statusOf(error) ?? 0)
      if (isRefused)
        this.say(`${label} aún muestra lo que ya se cobró: no lo cobres otra vez.`, error)
      else setTimeout(() => void this.settle(label), RELEASE_AGAIN_MS)
    })
  }

  private releasesAt(label: string): Release[] {
    return this.releases.all().filter((release) => release.label === label)
  }

  private async makeUpForReleases(label: string): Promise<void> {
    for (const release of this.releasesAt(label)) {
      const off = await takeOff(release, this.tabs, this.releases.keep)
      const { account: written, isUnsure, twice = [] } = off
      this.releases.drop(release)
      if (isUnsure) this.doubt(lookAt(label))
      else if (twice.length > 0) {
        const text = `Otra caja también cobró o quitó de ${label}: ${inWords(twice)}. Revisa que no se haya cobrado dos veces.`
        toast.error(text, { duration: READING_MS })
      }
      // The new version counts only for a cart that knows the whole account.
      const sale = this.counter.sale()
      const { table_label, account } = sale
      const isKnown = !isApart(sale) && !account.sent
      if (table_label === label && isKnown && isSameGoods(account.lines, written.lines)) {
        this.counter.change({ account: written })
      }
    }
  }

  /** The table's account, if it is on the counter. */
  private shownAt(label: string): TableAccount | undefined {
    const sale = this.counter.sale()
    return sale.table_label === label && !isApart(sale) ? sale.account : undefined
  }

  private async read(label: string): Promise<TableAccount> {
    await this.makeUpForReleases(label)
    const known = this.shownAt(label) ?? this.guests.accountAt(label)
    const account = await this.tabs.read(label, known)
    const before = this.shownAt(label) ?? this.guests.accountOfNamed(label)
    const mayBeOthers =
      before && writesBetween(before, account) > 1 && isStillTheirs(before, account)
    return mayBeOthers
      ? { ...account, wasCharged: await this.tabs.wasCharged(label, before) }
      : account
  }

  /** Makes the same changes to the cart that others have made to its table's account, and says so. */
  private merge(account: TableAccount, wasSaid = false): void {
    const sale = this.counter.sale()
    const { table_label, account: known, cart: shown } = sale
    const { lines, sent } = known
    const writes = writesBetween(known, account)
    const before = leftAtTable(known, account)
    if (sent && writes > 1 && !holdsAllOf(lines, sent)) this.doubt(lookAt(table_label))
    // The table was charged or cleared elsewhere: what is on the counter now is for other guests.
    const isOver = before.length > 0 && !isStillTheirs(known, account)
    if (isOver) this.counter.warn()
    this.counter.change(({ cart, saleKey }) => ({
      // The key stays, because a sale without an answer is found by it.
      ...(isOver && { ...soldTo(null), ...nothingEntered(), saleKey }),
      // A separate invoice that joins a table's account is for the customer who is named there.
      ...(isApart(sale) && account.lines.length > 0 && this.guests.at(table_label, account)),
      // Without a write since, a save without an answer may still arrive.
      account: writes === 0 ? { ...known, ...account } : account,
      cart: withChange(cart, before, account.lines),
    }))
    // An empty cart needs no warning: the tap on the table was made to see what it owes.
    const isNews = isOver || (shown.length > 0 && !isSameGoods(this.counter.sale().cart, shown))
    const isFromHere = isApart(sale) || (sent && isSameGoods(account.lines, sent))
    if (isNews && !isFromHere && !wasSaid) {
      toast.error(CHANGED_MEANWHILE, { duration: READING_MS })
    }
  }

  private inTurn<T>(label: string, work: () => Promise<T>): Promise<T> {
    const turn = (this.queues.get(label) ?? Promise.resolve()).then(work)
    this.queues.set(
      label,
      turn.catch(() => undefined),
    )
    return turn
  }

  private doubt(text: string): void {
    this.counter.warn()
    toast.error(text, { duration: READING_MS })
  }

  private say(text: string, error: unknown): void {
    logFailure(text, error)
    toast.error(text)
  }
}

const lookAt = (label: string) =>
  `Revisa la cuenta de ${label}: puede faltar algo, o tener algo que ya se cobró.`
