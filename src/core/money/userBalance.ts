import { queryOptions } from '@tanstack/react-query'
import { logFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import type { WireNumber } from '@/core/wire'

export interface WalletBalance {
  coins_balance?: WireNumber
  fires_balance?: WireNumber
}

/** The signed-in user's balances for the games and the till; null when they can't be read. */
export const userBalanceQuery = queryOptions({
  queryKey: ['user-balance'],
  queryFn: ({ signal }) =>
    http
      .get<WalletBalance | undefined>('/api/economy/balance', { signal, __suppress403Toast: true })
      .then(
        (balance) => balance ?? null,
        (error: unknown) => {
          if (!signal.aborted) logFailure('No balance:', error)
          return null
        },
      ),
  staleTime: 10_000,
  gcTime: 60_000,
})
