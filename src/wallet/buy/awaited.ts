import { toCents } from '@/core/numbers'
import { privateDraft } from '@/core/session/privateDraft'
import type { FireRequest, WalletTransaction } from '../records'

export type AwaitedPurchase = Pick<
  FireRequest,
  'id' | 'amount' | 'reference' | 'tx_hash' | 'created_at'
>

/** By then somebody has decided. */
const LASTS_MS = 3 * 86_400_000

const kept = () => privateDraft<AwaitedPurchase[]>('awaited-purchases')

export const proofOf = ({ reference, tx_hash }: AwaitedPurchase) => reference || tx_hash

/** Nobody but administrators can list requests, so the device remembers its own. */
export const readAwaited = (): AwaitedPurchase[] =>
  (kept().read() ?? []).filter(({ created_at }) => Date.now() - Date.parse(created_at) < LASTS_MS)

/** The same payment may be asked for again, once its amount or reference was corrected. */
export function awaitPurchase(request: FireRequest): void {
  if (request.status !== 'pending') return
  const { id, amount, reference, tx_hash, created_at } = request
  const others = readAwaited().filter((one) => one.id !== id && proofOf(one) !== proofOf(request))
  kept().write([...others, { id, amount, reference, tx_hash, created_at }])
}

export function forgetAwaited(ids: readonly string[]): void {
  if (ids.length > 0) kept().write(readAwaited().filter(({ id }) => !ids.includes(id)))
}

/** Those whose Fires have come. Each movement stands for one of them. */
export function creditedOf(
  awaited: readonly AwaitedPurchase[],
  movements: readonly WalletTransaction[],
): AwaitedPurchase[] {
  const credits = movements.filter(({ type }) => type === 'fire_purchase')
  return awaited.filter(({ amount, created_at }) => {
    const place = credits.findIndex(
      (credit) =>
        Math.abs(toCents(credit.amount)) === toCents(amount) &&
        Date.parse(credit.created_at) >= Date.parse(created_at),
    )
    if (place >= 0) credits.splice(place, 1)
    return place >= 0
  })
}
