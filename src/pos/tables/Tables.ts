import { isOutcomeUnknown, logFailure, statusOf } from '@/core/net/failures'
import { toast } from '@/ui/overlays/toast'
import { addToPosCart, type Cart, holdsAllOf, isSameGoods, withChange, without } from '../sale/cart'
import {
  type Counter,
  newSale,
  nothingEntered,
  type Sale,
  soldTo,
  type TableAccount,
  UNREAD_ACCOUNT,
} from '../sale/sale'
import { type GuestBook, isStillTheirs, writesBetween } from './guestBook'
import type { Release, Releases } from './releases'
import type { TableTabs } from './tableTabs'

const CHANGED_ELSEWHERE =
  'La mesa fue actualizada desde otro dispositivo. Recarga antes de guardar.'
const CHANGED_MEANWHILE = 'La mesa fue actualizada desde otro dispositivo. Revisa la cuenta.'
const TRIES_AT_A_BUSY_TABLE = 3
const RELEASE_AGAIN_MS = 5000

export const hasUnsavedLines = ({ cart, account }: Sale): boolean =>
  !isSameGoods(cart, account.lines)

/** For what somebody has to decide by. */
const READING_MS = 8000

/** What a sale was rung up on, and with which lines. */
export type PaidTable = Pick<Sale, 'saleKey' | 'table_label' | 'account' | 'cart'>

/** What a payment takes off its table, where a save without an answer may have arrived. */
export const paidOffTable = ({ account: { lines, sent = lines }, cart }: PaidTable): Cart =>
  without(sent, without(sent, cart))

/**
 * Keeps the sale on the counter and its table's account in step. Other devices write the same
 * accounts, so what comes from the back end is merged into the cart and never replaces it.
 */
export class Tables {
  /** One table's calls go one after the other, or a read could bring back what was just paid. */
  private readonly queues = new Map<string, Promise<unknown>>()
  /** Only the last tap on a table counts: an earlier one knew another cart. */
  private taps = 0
  /** How often somebody was asked to look, before anything is charged or saved. */
  private doubts = 0

  constructor(
    private readonly counter: Counter,
    private readonly tabs: TableTabs,
    private readonly releases: Releases,
    private readonly guests: GuestBook,
  ) {
    let before = counter.sale()
    counter.watch(() => {
      const now = counter.sale()
      const isElsewhere = now.table_label !== before.table_label
      // An invoice of its own may have taken the counter, too.
      const isLeft = isElsewhere || now.account.version === null
      if (isLeft && before.account.version !== null) guests.keep(before, isElsewhere)
      before = now
    })
  }

  /** Finishes what an earlier visit left undone, and shows its table as it is by now. */
  async start(): Promise<void> {
    const { table_label: first, account, cart } = this.counter.sale()
    // An invoice of its own, begun at a table, was left for a moment and stays one.
    const isApart = account.version === null && cart.length > 0
    const owing = new Set(this.releases.all().map(({ label }) => label))
    await Promise.all([
      !isApart && this.load(first),
      // The first one too, in case it can't be read yet, which is said already.
      ...[...owing].map((label) => this.settle(label, label === first)),
    ])
  }

  /** Shows a table's account; that of the current table joins the lines that are not saved yet. */
  async load(label: string): Promise<void> {
    const tap = ++this.taps
    const left = this.counter.sale()
    try {
      await this.inTurn(label, async () => {
        const account = await this.read(label)
        if (tap !== this.taps) return
        const now = this.counter.sale()
        // Another invoice has taken the counter since.
        if (now.saleKey !== left.saleKey && now.cart.length > 0) return
        if (now.table_label === label) {
          if (this.merge(account)) toast.error(CHANGED_MEANWHILE)
          return
        }
        const known = this.guests.at(label, account)
        // Whoever was chosen before anything was rung up goes along to a table where nobody was.
        const goesAlong = !known && left.cart.length === 0 && left.account.lines.length === 0
        this.counter.change(({ cart }) => ({
          ...(!goesAlong && { ...newSale(label), ...known }),
          table_label: label,
          account,
          // What was tapped while the account was on its way is meant for it.
          cart: addToPosCart(account.lines, without(cart, left.cart)),
        }))
        if (goesAlong && left.account.version !== null) this.guests.forget(left.table_label)
      })
    } catch (error) {
      this.say('Error al cargar la mesa', error)
    }
  }

  /**
   * Writes the cart to its table, or empties both. Resolves to whether it worked: an invoice of its
   * own never ends up on what others owe, unless somebody taps their table.
   */
  async save({ clearAfterSave = false } = {}): Promise<boolean> {
    const { table_label: label, saleKey } = this.counter.sale()
    const { doubts } = this
    const isStillHere = () => this.counter.sale().saleKey === saleKey
    const readAgain = async () => {
      const account = await this.read(label)
      return isStillHere() && this.merge(account)
    }
    return this.inTurn(label, async () => {
      try {
        const { version, sent } = this.counter.sale().account
        const isApart = version === null
        if (isApart && !clearAfterSave && (await this.read(label)).lines.length > 0) {
          const text = `${label} tiene otra cuenta. Aparta esta con «Factura adicional», o toca la mesa para sumarla.`
          toast.error(text, { duration: READING_MS })
          return false
        }
        const isInDoubt = sent !== undefined || this.releasesAt(label).length > 0
        if ((isInDoubt || isApart) && (await readAgain())) toast.error(CHANGED_MEANWHILE)
        if (!isStillHere() || doubts !== this.doubts) return false
        const { cart, account: known } = this.counter.sale()
        const lines = clearAfterSave ? [] : cart
        // Before it leaves, since a page that is loaded anew hears no answer.
        this.counter.change({ account: { ...known, sent: lines } })
        const account = await this.tabs
          .write(label, lines, known.version)
          .catch((error: unknown) => {
            if (!isOutcomeUnknown(error) && isStillHere()) this.counter.change({ account: known })
            throw error
          })
        if (isStillHere()) this.counter.change({ ...(clearAfterSave && newSale(label)), account })
        return true
      } catch (error) {
        const isOutdated = statusOf(error) === 409
        this.say(isOutdated ? CHANGED_ELSEWHERE : 'Error al guardar la mesa', error)
        if (isOutdated) await readAgain().catch(() => undefined)
        return false
      }
    })
  }

  /**
   * Before a payment: what another device has charged meanwhile must not be charged again, and whoever
   * pays for the whole table also pays what a waiter has added. False when it can't be read, or
   * somebody has to look first.
   */
  async bringUpToDate(): Promise<boolean> {
    const { table_label: label, saleKey } = this.counter.sale()
    const { doubts } = this
    return this.inTurn(label, async () => {
      // Only now: an invoice that was set aside may have been on its way back to its account.
      const { lines: shown, sent } = this.counter.sale().account
      if (shown.length === 0 && !sent) return doubts === this.doubts
      const account = await this.read(label)
      const now = this.counter.sale()
      const { lines } = now.account
      const isWhole = lines.length > 0 && holdsAllOf(now.cart, lines)
      const isNews =
        sent !== undefined ||
        !holdsAllOf(account.lines, lines) ||
        (isWhole && !holdsAllOf(lines, account.lines))
      if (now.saleKey !== saleKey) return false
      if (isNews) {
        const isLess = this.merge(account)
        if (isLess || !isSameGoods(this.counter.sale().cart, now.cart))
          toast.error(CHANGED_MEANWHILE)
      } else this.counter.change({ account: { ...now.account, seen: account.version } })
      return doubts === this.doubts
    }).catch((error: unknown) => {
      this.say(`No se pudo comprobar la cuenta de ${label}. Prueba de nuevo.`, error)
      return false
    })
  }

  /**
   * An invoice that was set aside goes on with its table's account, unless that was cleared since: its
   * own lines would go with it, and the next guests' would come in their place.
   */
  async rejoin(): Promise<void> {
    const { table_label: label, saleKey, account } = this.counter.sale()
    if (account.version === null) return
    await this.inTurn(label, async () => {
      const current = await this.read(label).catch(() => account)
      if (this.counter.sale().saleKey === saleKey && !isStillTheirs(account, current)) {
        this.counter.change({ account: UNREAD_ACCOUNT })
        const text = `${label} tiene otra cuenta. Revisa que esta factura no se haya cobrado ya.`
        this.doubt(label, text)
      }
    })
  }

  /** Takes the paid lines off their table, and no others. Its late answer never touches the cart. */
  async release(paid: PaidTable): Promise<void> {
    const { saleKey, table_label: label, account } = paid
    const gone = paidOffTable(paid)
    if (gone.length === 0) return
    if (holdsAllOf(paid.cart, account.lines)) this.guests.forget(label)
    this.releases.keep({ saleKey, label, account, gone, paidAt: Date.now() })
    await this.settle(label)
  }

  /** Goes on until it is done: every other till offers what is still on a table to be charged. */
  private settle(label: string, wasSaid = false): Promise<void> {
    return this.inTurn(label, () => this.makeUpForReleases(label)).catch((error: unknown) => {
      if (!wasSaid) this.say('Error al guardar la mesa', error)
      const isRefused = !isOutcomeUnknown(error) && ![409, 429].includes(statusOf(error) ?? 0)
      if (!isRefused) setTimeout(() => void this.settle(label, true), RELEASE_AGAIN_MS)
    })
  }

  private releasesAt(label: string): Release[] {
    return this.releases.all().filter((release) => release.label === label)
  }

  private async makeUpForReleases(label: string): Promise<void> {
    for (const release of this.releasesAt(label)) {
      const written = await this.takeOff(release)
      this.releases.drop(release)
      this.guests.renew(label, written)
      // The version counts only for a cart that knows all of the account.
      this.counter.change(({ table_label, account }) =>
        table_label === label && !account.sent && isSameGoods(account.lines, written.lines)
          ? { account: written }
          : {},
      )
    }
  }

  private async takeOff(release: Release): Promise<TableAccount> {
    const { label, gone } = release
    for (let { account, mayBeDone } = release, tries = 1; ; tries++) {
      const left = without(account.lines, gone)
      this.releases.keep({ ...release, account, mayBeDone: true })
      try {
        return await this.tabs.write(label, left, account.version)
      } catch (error) {
        if (!isOutcomeUnknown(error)) this.releases.keep({ ...release, account, mayBeDone })
        if (statusOf(error) !== 409 || tries === TRIES_AT_A_BUSY_TABLE) throw error
      }
      const current = await this.tabs.read(label)
      if (isSameGoods(without(current.lines, gone), current.lines)) return current
      if (writesBetween(account, current) > 1) {
        // By now the same lines may be the next guests'.
        this.doubt(label)
        return current
      }
      if (mayBeDone && isSameGoods(current.lines, left)) return current
      mayBeDone = false
      account = current
    }
  }

  private async read(label: string): Promise<TableAccount> {
    await this.makeUpForReleases(label)
    return this.tabs.read(label)
  }

  /** Gives whether another device has taken lines away, which nobody at this one has seen go. */
  private merge(account: TableAccount): boolean {
    const { table_label, account: known } = this.counter.sale()
    const { sent } = known
    const isSame = writesBetween(known, account) === 0
    // One write later, the account is just what was sent, or that never arrived. After several, what
    // is missing of it may have been paid or lost, which only people know.
    const isLost = writesBetween(known, account) === 1 && !isSameGoods(account.lines, sent ?? [])
    const added = sent && !isLost ? without(sent, known.lines) : []
    const missing = without(added, without(account.lines, known.lines))
    const before = addToPosCart(known.lines, without(added, missing))
    if (!isSame && missing.length > 0) this.doubt(table_label)
    // Charged or cleared elsewhere: what is on the counter by now is for other guests.
    const isOver = before.length > 0 && !isStillTheirs(known, account)
    this.counter.change(({ cart }) => ({
      ...(isOver && { ...soldTo(null), ...nothingEntered() }),
      // An invoice of its own that joins a table is for whoever was named there.
      ...(known.version === null && this.guests.at(table_label, account)),
      // It may still arrive.
      account: isSame ? { ...account, sent } : account,
      cart: withChange(cart, before, account.lines),
    }))
    return sent?.length !== 0 && !holdsAllOf(account.lines, before)
  }

  private inTurn<T>(label: string, work: () => Promise<T>): Promise<T> {
    const turn = (this.queues.get(label) ?? Promise.resolve()).then(work)
    this.queues.set(
      label,
      turn.catch(() => undefined),
    )
    return turn
  }

  private doubt(
    label: string,
    text = `Revisa la cuenta de ${label}: puede tener productos que ya se cobraron.`,
  ): void {
    this.doubts++
    toast.error(text, { duration: READING_MS })
  }

  private say(text: string, error: unknown): void {
    logFailure(text, error)
    toast.error(text)
  }
}
