import { backendDate } from '@/core/dates/backendClock'
import { rowsOf, asNumber, or, record, type Shape, asText } from '@/core/kept'
import { toCents } from '@/core/numbers'
import { privateDraft } from '@/core/session/privateDraft'
import type { FireRequest, WalletTransaction } from '../records'

export interface AwaitedPurchase extends Pick<
  FireRequest,
  'id' | 'amount' | 'reference' | 'tx_hash' | 'created_at'
> {
  /**
   * The time of the newest movement that was compared. No movement up to then has brought this
   * purchase's Fires.
   */
  lookedUntil?: number
  /**
   * Whether the chain didn't know this payment. It may still come; or its hash was wrong, and the
   * next equal purchase has the right one.
   */
  isRefused?: boolean
}

/** Kept for two weeks: during holidays nobody approves purchases, and a buyer may forget theirs. */
const LASTS_MS = 14 * 86_400_000

/** A purchase without a time counts as made just now, so that its Fires are still awaited. */
export const awaitedPurchase: Shape<AwaitedPurchase> = (purchase) =>
  record<AwaitedPurchase>({
    id: asText,
    amount: or(asNumber, NaN),
    created_at: or(asText, backendDate().toISOString()),
  })(purchase)
const kept = () => privateDraft('kept:awaited-purchases', rowsOf(awaitedPurchase))

export const proofOf = ({ reference, tx_hash }: AwaitedPurchase) => reference || tx_hash

/** The purchases of this device. It remembers them, because only administrators can list requests. */
export const readAwaited = (): AwaitedPurchase[] =>
  (kept().read() ?? []).filter(({ created_at }) => Date.now() - Date.parse(created_at) < LASTS_MS)

/** The open request with this proof. */
export const awaitedBy = (proof: string): AwaitedPurchase | undefined =>
  readAwaited().find((one) => proofOf(one) === proof)

export const noteRefused = (hash: string): void =>
  kept().write(
    readAwaited().map((one) => (one.tx_hash === hash ? { ...one, isRefused: true } : one)),
  )

/**
 * Notes a request. It replaces those that it corrects: the same payment can be sent again with
 * another amount or reference.
 */
export function awaitPurchase(request: FireRequest): void {
  if (request.status !== 'pending') return
  const { id, amount, reference, tx_hash } = request
  const created_at = request.created_at || backendDate().toISOString()
  const isReplaced = (one: AwaitedPurchase) =>
    one.id === id ||
    proofOf(one) === proofOf(request) ||
    (one.isRefused && toCents(one.amount) === toCents(amount))
  const others = readAwaited().filter((one) => !isReplaced(one))
  kept().write([...others, { id, amount, reference, tx_hash, created_at }])
}

export const forgetAwaited = (id: string): void =>
  kept().write(readAwaited().filter((one) => one.id !== id))

/** The earliest time at which its Fires can have come. */
export const dueSince = ({ created_at, lookedUntil = 0 }: AwaitedPurchase): number =>
  Math.max(Date.parse(created_at), lookedUntil + 1)

function names({ description }: WalletTransaction, purchase: AwaitedPurchase): boolean {
  const proof = proofOf(purchase)
  return Boolean(proof && description?.split(/\W+/).includes(proof))
}

/**
 * The purchases whose Fires haven't come. Each movement counts for one purchase only, also in later checks.
 */
export function stillAwaited(
  awaited: readonly AwaitedPurchase[],
  movements: readonly WalletTransaction[],
): AwaitedPurchase[] {
  const credits = movements.filter(({ type }) => type === 'fire_purchase')
  // Old movements may have no time.
  const times = movements.map(({ created_at }) => Date.parse(created_at) || 0)
  const leave = (purchases: readonly AwaitedPurchase[], standsFor: typeof names = () => true) =>
    purchases.filter((purchase) => {
      const place = credits.findIndex(
        (credit) =>
          Math.abs(toCents(credit.amount)) === toCents(purchase.amount) &&
          Date.parse(credit.created_at) >= dueSince(purchase) &&
          standsFor(credit, purchase),
      )
      if (place >= 0) credits.splice(place, 1)
      return place < 0
    })
  // First by the payment that a movement names: of two equal purchases, the later may be confirmed first.
  const left = leave(leave(awaited, names))
  // Another tab may have checked newer ones meanwhile.
  return left.map((purchase) => ({
    ...purchase,
    lookedUntil: Math.max(purchase.lookedUntil ?? 0, ...times),
  }))
}

export const settleAwaited = (movements: readonly WalletTransaction[]): void =>
  kept().write(stillAwaited(readAwaited(), movements))
