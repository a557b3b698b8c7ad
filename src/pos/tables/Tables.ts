import { isOutcomeUnknown, logFailure, statusOf } from '@/core/net/failures'
import { toNumber } from '@/core/numbers'
import { toast } from '@/ui/overlays/toast'
import { addToPosCart, type Cart, holdsAllOf, isSameGoods, withChange, without } from '../sale/cart'
import {
  type Counter,
  newSale,
  nothingEntered,
  type Sale,
  soldTo,
  type TableAccount,
} from '../sale/sale'
import { type GuestBook, isStillTheirs } from './guestBook'
import type { Release, Releases } from './releases'
import type { TableTabs } from './tableTabs'

const CHANGED_ELSEWHERE =
  'La mesa fue actualizada desde otro dispositivo. Recarga antes de guardar.'
const CHANGED_MEANWHILE = 'La mesa fue actualizada desde otro dispositivo. Revisa la cuenta.'
const TRIES_AT_A_BUSY_TABLE = 3
const RELEASE_AGAIN_MS = 5000
/** After this long, the same lines on a table that was written meanwhile may be its next guests'. */
const SAME_GUESTS_MS = 15 * 60_000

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
  private wanted?: string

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
    this.wanted = label
    const left = this.counter.sale()
    try {
      await this.inTurn(label, async () => {
        const account = await this.read(label)
        if (this.wanted !== label) return
        if (this.counter.sale().table_label === label) {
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
    const { table_label: label } = this.counter.sale()
    let { saleKey } = this.counter.sale()
    const isStillHere = () => this.counter.sale().saleKey === saleKey
    const readAgain = async () => {
      const account = await this.read(label)
      if (!isStillHere()) return false
      const isLess = this.merge(account)
      // An account that was charged elsewhere ends its sale.
      saleKey = this.counter.sale().saleKey
      return isLess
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
        if (!isStillHere()) return false
        const { cart, account: known } = this.counter.sale()
        const lines = clearAfterSave ? [] : cart
        const account = await this.tabs
          .write(label, lines, known.version)
          .catch((error: unknown) => {
            if (isOutcomeUnknown(error) && isStillHere())
              this.counter.change({ account: { ...known, sent: lines } })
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
   * pays for the whole table also pays what a waiter has added.
   */
  async bringUpToDate(): Promise<void> {
    const { table_label: label, saleKey } = this.counter.sale()
    await this.inTurn(label, async () => {
      // Only now: an invoice that was set aside may have been on its way back to its account.
      const { lines: shown, sent } = this.counter.sale().account
      if (shown.length === 0 && !sent) return
      const account = await this.read(label)
      const now = this.counter.sale()
      const { lines } = now.account
      const isWhole = lines.length > 0 && holdsAllOf(now.cart, lines)
      const isNews =
        sent !== undefined ||
        !holdsAllOf(account.lines, lines) ||
        (isWhole && !holdsAllOf(lines, account.lines))
      if (now.saleKey !== saleKey || !isNews) return
      this.merge(account)
      const { saleKey: key, cart } = this.counter.sale()
      if (key !== saleKey || !isSameGoods(cart, now.cart)) toast.error(CHANGED_MEANWHILE)
    }).catch((error: unknown) => logFailure('Error al cargar la mesa', error))
  }

  /**
   * An invoice that was set aside goes on with its table's account, unless that was cleared since: its
   * own lines would go with it, and the next guests' would come in their place.
   */
  async rejoin(account: TableAccount): Promise<void> {
    const { table_label: label, saleKey } = this.counter.sale()
    if (account.lines.length === 0 && !account.sent) return
    await this.inTurn(label, async () => {
      const current = await this.read(label).catch(() => account)
      if (this.counter.sale().saleKey !== saleKey) return
      if (isStillTheirs(account, current)) this.counter.change({ account })
      else {
        const text = `${label} tiene otra cuenta. Revisa que esta factura no se haya cobrado ya.`
        toast.error(text, { duration: READING_MS })
      }
    })
  }

  /** Takes the paid lines off their table, and no others. Its late answer never touches the cart. */
  async release(paid: PaidTable): Promise<void> {
    const { saleKey, table_label: label, account } = paid
    const gone = paidOffTable(paid)
    if (gone.length === 0) return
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
        table_label === label && isSameGoods(account.lines, written.lines)
          ? { account: written }
          : {},
      )
    }
  }

  private async takeOff(release: Release): Promise<TableAccount> {
    const { label, gone, paidAt, mayBeDone } = release
    for (let { account } = release, tries = 1; ; tries++) {
      this.releases.keep({ ...release, account, mayBeDone: true })
      try {
        return await this.tabs.write(label, without(account.lines, gone), account.version)
      } catch (error) {
        if (!isOutcomeUnknown(error)) this.releases.keep({ ...release, account })
        if (statusOf(error) !== 409 || tries === TRIES_AT_A_BUSY_TABLE) throw error
      }
      const current = await this.tabs.read(label)
      const isDone = mayBeDone
        ? !holdsAllOf(current.lines, account.lines)
        : isSameGoods(without(current.lines, gone), current.lines)
      if (isDone) return current
      if (Date.now() - paidAt > SAME_GUESTS_MS) {
        toast.error(`Revisa la cuenta de ${label}: puede tener productos que ya se cobraron.`)
        return current
      }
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
    // It takes a second write to clear what the first one brought.
    const isCleared =
      account.lines.length === 0 && toNumber(account.version) > toNumber(known.version) + 1
    // Our own save, if it arrived after all, is not another device's addition.
    const hasArrived =
      sent &&
      sent.length > 0 &&
      account.version !== known.version &&
      (isCleared || holdsAllOf(account.lines, sent))
    const before = hasArrived ? sent : known.lines
    // Charged or cleared elsewhere: what is on the counter by now is for other guests.
    const isOver = before.length > 0 && !isStillTheirs(known, account)
    this.counter.change(({ cart }) => ({
      ...(isOver && { ...soldTo(null), ...nothingEntered() }),
      // An invoice of its own that joins a table is for whoever was named there.
      ...(known.version === null && this.guests.at(table_label, account)),
      account,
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

  private say(text: string, error: unknown): void {
    logFailure(text, error)
    toast.error(text)
  }
}
