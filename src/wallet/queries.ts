import { queryOptions } from '@tanstack/react-query'
import { MONEY } from '@/core/money/balance'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { sharedKey } from '@/core/net/queryClient'
import { dueSince, readAwaited, settleAwaited } from './buy/awaited'
import type {
  TransactionPage,
  TxVerification,
  WalletLookup,
  WalletTab,
  WalletTransaction,
} from './records'
import { isWholeDestination } from './send/transfer'

export const PAGE_SIZE = 25
export const HISTORY_MS = 5000

/** Purchases that wait for an approval: the administrators' lists, and the buyer's own. */
export const FIRE_REQUESTS = sharedKey(...MONEY, 'fire-requests')

const FINAL_STATUSES = ['auto_approved', 'verified', 'verification_failed']

const readHistory = (userId: string, currency: WalletTab, page: number, signal: AbortSignal) =>
  http.get<TransactionPage>(apiPath`/api/profile/${userId}/transactions`, {
    params: { currency, limit: PAGE_SIZE, offset: page * PAGE_SIZE },
    signal,
    isPolled: true,
  })

/** More than anybody plays while they wait for a purchase. */
const MOST_PAGES = 40

/** All movements since a time. Bought Fires may have been played away since, in many small stakes. */
async function movementsSince(userId: string, since: number, signal: AbortSignal) {
  const found: WalletTransaction[] = []
  for (let page = 0; page < MOST_PAGES; page++) {
    const { transactions = [] } = await readHistory(userId, 'fires', page, signal)
    found.push(...transactions)
    const last = transactions.at(-1)
    if (!last || Date.parse(last.created_at) < since) break
  }
  return found
}

export const walletQueries = {
  history: (userId: string | undefined, currency: WalletTab, page: number) =>
    queryOptions({
      queryKey: [...MONEY, 'history', userId, currency, page],
      enabled: Boolean(userId),
      queryFn: ({ signal }) => readHistory(userId!, currency, page, signal),
      refetchInterval: HISTORY_MS,
    }),

  /** This device's purchases whose Fires haven't come yet. */
  awaited: (userId: string | undefined) =>
    queryOptions({
      queryKey: [...FIRE_REQUESTS, 'awaited', userId],
      enabled: Boolean(userId),
      queryFn: async ({ signal }) => {
        const awaited = readAwaited()
        if (awaited.length === 0) return awaited
        const since = Math.min(...awaited.map(dueSince))
        settleAwaited(await movementsSince(userId!, since, signal))
        return readAwaited()
      },
      staleTime: 0,
      refetchInterval: pollEvery(30_000),
    }),

  /** Whose wallet a destination is. This is only a help, so a refusal isn't shown. */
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
   * The final result for a USDT payment; null until its chain has confirmed it. A later answer
   * that isn't final doesn't replace a final one.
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
      // The next check comes by itself, and one by hand must not wait for a network.
      retry: false,
      networkMode: 'always',
      gcTime: 0,
    }),
}
