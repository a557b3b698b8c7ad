import { queryOptions } from '@tanstack/react-query'
import { MONEY } from '@/core/money/balance'
import { apiPath, http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import type { TransactionPage, TxVerification, WalletLookup, WalletTab } from './records'
import { isWholeDestination } from './send/transfer'

export const PAGE_SIZE = 25
export const HISTORY_MS = 5000

/** The lists from which administrators approve purchases; an approval moves money. */
export const FIRE_REQUESTS = sharedKey(...MONEY, 'fire-requests')

const FINAL_STATUSES = ['auto_approved', 'verified', 'verification_failed']

export const walletQueries = {
  history: (userId: string | undefined, currency: WalletTab, page: number) =>
    queryOptions({
      queryKey: [...MONEY, 'history', userId, currency, page],
      enabled: Boolean(userId),
      queryFn: ({ signal }) =>
        http.get<TransactionPage>(apiPath`/api/profile/${userId!}/transactions`, {
          params: { currency, limit: PAGE_SIZE, offset: page * PAGE_SIZE },
          signal,
        }),
      refetchInterval: HISTORY_MS,
    }),

  /** Whose wallet a destination is. It is only a help: a refusal stays silent. */
  lookup: (destination: string) =>
    queryOptions({
      queryKey: ['wallet-lookup', destination],
      enabled: isWholeDestination(destination),
      queryFn: ({ signal }) =>
        http.get<WalletLookup>(apiPath`/api/economy/wallet-lookup/${destination}`, {
          signal,
          __suppress403Toast: true,
        }),
      retry: false,
    }),

  /**
   * The final word about a USDT payment; none while its chain still confirms it. A later answer
   * that settles nothing leaves the last final one standing.
   */
  verification: (hash: string) =>
    queryOptions({
      queryKey: ['tx-verification', hash],
      queryFn: async ({ client, queryKey, signal }) => {
        const answer = await http.get<TxVerification>(apiPath`/api/economy/verify-tx/${hash}`, {
          signal,
          __suppress403Toast: true,
        })
        const isFinal = FINAL_STATUSES.includes(answer.verification_status ?? '')
        return isFinal ? answer : (client.getQueryData<TxVerification>(queryKey) ?? null)
      },
      refetchInterval: 10_000,
      // The next check comes anyway, and one that was asked for must not wait for a network.
      retry: false,
      networkMode: 'always',
      gcTime: 0,
    }),
}
