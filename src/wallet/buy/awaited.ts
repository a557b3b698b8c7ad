import { backendDate } from '@/core/dates/backendClock'
import { rowsOf, asNumber, or, record, type Shape, asText } from '@/core/kept'
import { toCents } from '@/core/numbers'
import { privateDraft } from '@/core/session/privateDraft'
import type { FireRequest, WalletTransaction } from '../records'

export interface AwaitedPurchase extends Pick<
  FireRequest,
  'id' | 'amount' | 'reference' | 'tx_hash' | 'created_at'
> {
  /** The newest movement that was looked at: its Fires came with none up to then. */
  lookedUntil?: number
  /** Its chain doesn't know the payment: it may come yet, or the next equal one names the right hash. */
  isRefused?: boolean
}

/** Nobody decides over Carnival: whoever no longer reads of it would pay a second time. */
const LASTS_MS = 14 * 86_400_000

/** One that lacks its time was sent just now: its Fires may still come. */
const awaitedPurchase: Shape<AwaitedPurchase> = (purchase) =>
  record<AwaitedPurchase>({
    id: asText,
    amount: or(asNumber, NaN),
    created_at: or(asText, backendDate().toISOString()),
  })(purchase)
const kept = () => privateDraft('awaited-purchases', rowsOf(awaitedPurchase))

export const proofOf = ({ reference, tx_hash }: AwaitedPurchase) => reference || tx_hash

/** Nobody but administrators can list requests, so the device remembers its own. */
export const readAwaited = (): AwaitedPurchase[] =>
  (kept().read() ?? []).filter(({ created_at }) => Date.now() - Date.parse(created_at) < LASTS_MS)

/** The request that was sent with this proof and hasn't been answered yet. */
export const awaitedBy = (proof: string): AwaitedPurchase | undefined =>
  readAwaited().find((one) => proofOf(one) === proof)

export const noteRefused = (hash: string): void =>
  kept().write(
    readAwaited().map((one) => (one.tx_hash === hash ? { ...one, isRefused: true } : one)),
  )

/** The same payment may be asked for again, once its amount or reference was corrected. */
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

/** From when on its Fires may have come. */
export const dueSince = ({ created_at, lookedUntil = 0 }: AwaitedPurchase): number =>
  Math.max(Date.parse(created_at), lookedUntil + 1)

function names({ description }: WalletTransaction, purchase: AwaitedPurchase): boolean {
  const proof = proofOf(purchase)
  return Boolean(proof && description?.split(/\W+/).includes(proof))
}

/** Leaves those whose Fires haven't come. Each movement stands for one, also in the next look. */
export function stillAwaited(
  awaited: readonly AwaitedPurchase[],
  movements: readonly WalletTransaction[],
): AwaitedPurchase[] {
  const credits = movements.filter(({ type }) => type === 'fire_purchase')
  // An old movement may name no time.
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
  // Of two equal ones, the later may be confirmed first.
  const left = leave(leave(awaited, names))
  // Another tab may have looked further meanwhile.
  return left.map((purchase) => ({
    ...purchase,
    lookedUntil: Math.max(purchase.lookedUntil ?? 0, ...times),
  }))
}

export const settleAwaited = (movements: readonly WalletTransaction[]): void =>
  kept().write(stillAwaited(readAwaited(), movements))
