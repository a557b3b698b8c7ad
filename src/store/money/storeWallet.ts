import { keepPreviousData, queryOptions } from '@tanstack/react-query'
import { MONEY } from '@/core/money/balance'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { sharedKey } from '@/core/net/queryClient'
import type { WireId, WireNumber } from '@/core/wire'

export interface StoreWalletTransaction {
  id: WireId
  type?: string
  /** Negative when it leaves the wallet. */
  amount_fires?: WireNumber
  metadata?: { description?: string } | null
  created_at?: string
  order_id?: WireId | null
}

export interface StoreWallet {
  store?: {
    name?: string
    fires_wallet_balance?: WireNumber
    /** What the store owes: to the platform and to its sellers together. */
    fires_commission_payable?: WireNumber | null
    fires_commission_payable_platform?: WireNumber
    fires_commission_payable_sellers?: WireNumber
    /** The fares of deliveries that are sold and still wait for a driver. */
    fires_payable_drivers?: WireNumber | null
    store_wallet_address?: string | null
  }
  transactions?: StoreWalletTransaction[]
}

export interface StoreSubscriptionStatus {
  status?: 'active' | 'grace_period' | 'inactive'
  /** 0 on the due day itself, negative after it. */
  daysUntilDue?: WireNumber | null
  daysInGrace?: number | null
  annualDueDate?: string | null
  annualAmountFires?: WireNumber
  monthlyCommissionAmount?: WireNumber
  totalDue?: WireNumber
  canAfford?: boolean
}

export interface StoreSubscriptionReceipt {
  receipt_number: string
  amount?: WireNumber
}

export interface ExternalWithdrawalRequest {
  amount_fires: number
  payout_details: Record<'bank' | 'id_number' | 'phone' | 'account' | 'notes', string | null>
}

export interface StoreExternalWithdrawal {
  id: WireId
  amount_fires?: WireNumber
  payout_details?: ExternalWithdrawalRequest['payout_details']
  status?: string
  created_at?: string
}

export interface OwnerWithdrawalRequest {
  amount_fires: number
  target_user_id: string
}

export interface OwnerDepositRequest {
  amount_fires: number
  client_operation_id: string
}

/** Read again together with the viewer's own balance, as money often moves between the two. */
export const moneyOfStore = (storeId: WireId) => sharedKey(...MONEY, 'store', storeId)

/** The number of movements that come with the balance. */
export const LAST_MOVEMENTS = 5
/** A busy store has as many movements in a day or two. */
export const EARLIER_MOVEMENTS = 100

export const LAST_WITHDRAWALS = 10

const readWallet = async (storeId: WireId, limit: number, signal: AbortSignal) =>
  (await http.get<StoreWallet | undefined>(apiPath`/api/store/${storeId}/wallet`, {
    params: { limit, offset: 0 },
    signal,
    __suppress403Toast: true,
    isPolled: true,
  })) ?? {}

export const storeWalletQueries = {
  wallet: (storeId: WireId) =>
    queryOptions({
      queryKey: [...moneyOfStore(storeId), 'wallet'],
      queryFn: ({ signal }) => readWallet(storeId, LAST_MOVEMENTS, signal),
    }),

  /** The first read reaches far enough back to find a movement again while sales keep coming in. */
  movements: (storeId: WireId, limit = EARLIER_MOVEMENTS) =>
    queryOptions({
      queryKey: [...moneyOfStore(storeId), 'movements', limit],
      queryFn: async ({ signal }) => (await readWallet(storeId, limit, signal)).transactions ?? [],
      placeholderData: keepPreviousData,
    }),

  externalWithdrawals: (storeId: WireId, limit = LAST_WITHDRAWALS) =>
    queryOptions({
      queryKey: [...moneyOfStore(storeId), 'external-withdrawals', limit],
      placeholderData: keepPreviousData,
      queryFn: async ({ signal }) => {
        const answer = await http.get<{ withdrawals?: StoreExternalWithdrawal[] } | undefined>(
          apiPath`/api/store/${storeId}/wallet/external-withdrawals`,
          { params: { limit, offset: 0, status: 'all' }, signal },
        )
        return answer?.withdrawals ?? []
      },
    }),

  subscription: (storeId: WireId) =>
    queryOptions({
      queryKey: [...moneyOfStore(storeId), 'subscription'],
      refetchInterval: pollEvery(300_000),
      refetchIntervalInBackground: true,
      queryFn: async ({ signal }) => {
        const answer = await http.get<{ data?: StoreSubscriptionStatus } | undefined>(
          apiPath`/api/store/${storeId}/subscription/status`,
          { signal, __suppress403Toast: true },
        )
        return answer?.data ?? {}
      },
    }),

  receipts: (storeId: WireId) =>
    queryOptions({
      queryKey: [...moneyOfStore(storeId), 'receipts'],
      queryFn: async ({ signal }) => {
        const answer = await http.get<
          { data?: { receipts?: StoreSubscriptionReceipt[] } } | undefined
        >(apiPath`/api/store/${storeId}/subscription/receipts`, { signal })
        return answer?.data?.receipts ?? []
      },
    }),
}
