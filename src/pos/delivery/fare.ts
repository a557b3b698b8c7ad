import { positive, toCents, toNumber } from '@/core/numbers'
import type { TransportQuote } from '@/transport/records'

/** A store pays its drivers in Fires, and offers deliveries only with at least this many in its wallet. */
export const FIRES_FOR_DELIVERY = 6000
/** While a delivery is being set up the wallet is read this often, so that a top-up shows by itself. */
export const WALLET_POLL_MS = 8000

/**
 * Whether the store's wallet can pay a fare, besides the fares that it `owes` already. A figure
 * that isn't known blocks nothing.
 */
export function coverOf(
  walletFires: number | null | undefined,
  quote: TransportQuote | undefined,
  owes = 0,
) {
  const balance = walletFires ?? toNumber(quote?.store_fires_balance, null)
  const [dollars, rate] = [toNumber(quote?.fare_usdt, null), positive(quote?.fires_per_usdt)]
  const required =
    toNumber(quote?.fare_fires, null) ??
    (dollars !== null && rate ? toCents(dollars * rate) / 100 : null)
  const isAllowed = balance === null || balance >= FIRES_FOR_DELIVERY
  const missing = balance === null || required === null ? 0 : Math.max(0, required + owes - balance)
  return { balance, owes, required, missing, isAllowed, canSave: isAllowed && missing === 0 }
}
