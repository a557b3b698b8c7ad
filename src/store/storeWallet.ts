/*
 * Reads a store's wallet and the state of its subscription, and describes the shape of both
 * answers. Nearly all fields are optional, so a reader has to allow for each being absent. Both
 * queries carry the store's id in their key, which keeps the cached answers of two stores apart,
 * and hand on the signal that cancels a read no longer wanted.
 */
import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/http'
import type { WireId, WireNumber } from '@/core/wire'

export interface StoreWalletTransaction {
  id: WireId
  type?: string
  /** Below 0 it leaves the wallet. */
  amount_fires?: WireNumber
  metadata?: { description?: string | null } | null
  created_at?: string
  order_id?: string | null
}

export interface StoreWallet {
  store?: {
    name?: string
    fires_wallet_balance?: WireNumber
    /** The platform's part and the sellers' together. */
    fires_commission_payable?: WireNumber | null
    fires_commission_payable_platform?: WireNumber
    fires_commission_payable_sellers?: WireNumber
    store_wallet_address?: string | null
  }
  transactions?: StoreWalletTransaction[]
}

export interface StoreSubscriptionStatus {
  status?: 'active' | 'grace_period' | 'inactive'
  /** 0 on the day itself, below 0 after it. */
  daysUntilDue?: number | null
  daysInGrace?: number | null
  annualDueDate?: string | null
  annualAmountFires?: WireNumber
  monthlyCommissionAmount?: WireNumber
  totalDue?: WireNumber
  canAfford?: boolean
}

export const storeWalletQueries = {
  wallet: (storeId: WireId) =>
    queryOptions({
      queryKey: ['store-wallet', storeId],
      // TanStack Query takes undefined for a failed read, so an empty answer becomes an empty
      // object.
      queryFn: async ({ signal }) =>
        (await http.get<StoreWallet | undefined>(apiPath`/api/store/${storeId}/wallet`, {
          params: { limit: 5, offset: 0 },
          signal,
        })) ?? {},
    }),

  subscription: (storeId: WireId) =>
    queryOptions({
      queryKey: ['store-subscription-status', storeId],
      queryFn: async ({ signal }) => {
        const answer = await http.get<{ data?: StoreSubscriptionStatus } | undefined>(
          apiPath`/api/store/${storeId}/subscription/status`,
          { signal },
        )
        // This answer comes wrapped in `data`, unlike the wallet. If either layer is absent, the
        // result is {} and `status` is undefined, which is not the same as 'inactive'.
        return answer?.data ?? {}
      },
    }),
}
