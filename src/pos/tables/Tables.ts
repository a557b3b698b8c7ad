import { isOutcomeUnknown, logFailure, statusOf } from '@/core/failures'
import { toast } from '@/ui/toast'
import { addToPosCart, type Cart, holdsAllOf, isSameGoods, withChange, without } from '../sale/cart'
import { type Counter, newSale, type Sale, type TableAccount } from '../sale/sale'
import type { TableTabs } from './tableTabs'

const CHANGED_ELSEWHERE =
  'La mesa fue actualizada desde otro dispositivo. Recarga antes de guardar.'
const TRIES_AT_A_BUSY_TABLE = 3

export const hasUnsavedLines = ({ cart, account }: Sale): boolean =>
  !isSameGoods(cart, account.lines)

/** What a sale was rung up on, and with which lines. */
export type PaidTable = Pick<Sale, 'table_label' | 'account' | 'cart'>

/** A payment's lines that are still to be taken off their table. */
interface Release {
  account: TableAccount
  gone: Cart
}

/**
 * Keeps the sale on the counter and its table's account in step. Other devices write the same
 * accounts, so what comes from the back end is merged into the cart and never replaces it.
 */
export class Tables {
  /** One table's calls go one after the other, or a read could bring back what was just paid. */
  private readonly queues = new Map<string, Promise<unknown>>()
  /** Releases that failed; they are made up for before the table is used again. */
  private readonly owed = new Map<string, Release>()
  /** Saves whose answer got lost. */
  private readonly unanswered = new Map<string, Cart>()
  private wanted?: string

  private readonly counter: Counter
  private readonly tabs: TableTabs

  constructor(counter: Counter, tabs: TableTabs) {
    this.counter = counter
    this.tabs = tabs
  }

  /** Shows a table's account; that of the current table joins the lines that are not saved yet. */
  async load(label: string): Promise<void> {
    this.wanted = label
    const left = this.counter.sale()
    try {
      await this.inTurn(label, async () => {
        const account = await this.read(label)
        if (this.wanted !== label) return
        if (this.counter.sale().table_label === label) return this.merge(account)
        // Saves of the table that was left no longer concern any cart.
        this.unanswered.clear()
        this.counter.change(({ cart }) => ({
          // A customer who was chosen before anything was rung up goes along to the table.
          ...(left.cart.length > 0 && newSale(label)),
          table_label: label,
          account,
          // What was tapped while the account was on its way is meant for it.
          cart: addToPosCart(account.lines, without(cart, left.cart)),
        }))
      })
    } catch (error) {
      this.say('Error al cargar la mesa', error)
    }
  }

  /** Writes the cart to its table, or empties both. Resolves to whether it worked. */
  async save({ clearAfterSave = false } = {}): Promise<boolean> {
    const { table_label: label, saleKey } = this.counter.sale()
    const isStillHere = () => this.counter.sale().saleKey === saleKey
    const readAgain = async () => {
      const account = await this.read(label)
      if (isStillHere()) this.merge(account)
    }
    return this.inTurn(label, async () => {
      try {
        const isInDoubt = this.unanswered.has(label) || this.owed.has(label)
        if (isInDoubt || this.counter.sale().account.version === null) await readAgain()
        if (!isStillHere()) return false
        const { cart, account: known } = this.counter.sale()
        const lines = clearAfterSave ? [] : cart
        const account = await this.tabs
          .write(label, lines, known.version)
          .catch((error: unknown) => {
            if (isOutcomeUnknown(error)) this.unanswered.set(label, lines)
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

  /** Before a payment: lines that another device has charged meanwhile must not be charged again. */
  async dropPaidElsewhere(): Promise<void> {
    const { table_label: label, saleKey, account: shown } = this.counter.sale()
    if (shown.lines.length === 0) return
    await this.inTurn(label, async () => {
      const account = await this.read(label)
      const now = this.counter.sale()
      if (now.saleKey !== saleKey || holdsAllOf(account.lines, now.account.lines)) return
      this.merge(account)
      toast.error('La mesa fue actualizada desde otro dispositivo. Revisa la cuenta.')
    }).catch((error: unknown) => logFailure('Error al cargar la mesa', error))
  }

  /** Takes the paid lines off their table, and no others. Its late answer never touches the cart. */
  async release({ table_label: label, account, cart }: PaidTable): Promise<void> {
    if (account.version === null) return
    const gone = without(account.lines, without(account.lines, cart))
    await this.inTurn(label, async () => {
      await this.makeUpForRelease(label)
      this.owed.set(label, { account, gone })
      await this.makeUpForRelease(label)
    }).catch((error: unknown) => this.say('Error al guardar la mesa', error))
  }

  private async makeUpForRelease(label: string): Promise<void> {
    const release = this.owed.get(label)
    if (!release) return
    const written = await this.takeOff(label, release)
    this.owed.delete(label)
    // The version counts only for a cart that knows all of the account.
    this.counter.change(({ table_label, account }) =>
      table_label === label && isSameGoods(account.lines, written.lines)
        ? { account: written }
        : {},
    )
  }

  private async takeOff(label: string, { account, gone }: Release): Promise<TableAccount> {
    for (let current = account, tries = 1; ; tries++) {
      const rest = without(current.lines, gone)
      try {
        return await this.tabs.write(label, rest, current.version)
      } catch (error) {
        if (statusOf(error) !== 409 || tries === TRIES_AT_A_BUSY_TABLE) throw error
      }
      current = await this.tabs.read(label)
      // An earlier try did arrive, or there is nothing of ours on it.
      if (gone.length === 0 || isSameGoods(current.lines, rest)) return current
    }
  }

  private async read(label: string): Promise<TableAccount> {
    await this.makeUpForRelease(label)
    return this.tabs.read(label)
  }

  private merge(account: TableAccount): void {
    this.counter.change(({ cart, table_label, account: known }) => {
      const sent = this.unanswered.get(table_label)
      this.unanswered.delete(table_label)
      // Our own save, if it arrived after all, is not another device's addition.
      const hasArrived =
        sent &&
        account.version !== known.version &&
        holdsAllOf(account.lines, sent) &&
        sent.length > 0
      return { account, cart: withChange(cart, hasArrived ? sent : known.lines, account.lines) }
    })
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
