import { queryOptions } from '@tanstack/react-query'
import { MONEY } from '@/core/money/balance'
import { logFailure, unlessGone } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'

/** The goals that unlock a user's first withdrawal. */
export interface FirstRedeemProgress {
  is_first_redeem?: boolean
  all_metas_completed?: boolean
  metas?: { key: string; title: string; current: number; target: number; completed: boolean }[]
}

export const hasOpenGoals = (progress: FirstRedeemProgress | undefined) =>
  Boolean(progress?.is_first_redeem && !progress.all_metas_completed)

/** A withdrawal that the user asked for. */
export interface RedeemRequest {
  fires_amount: number | string
  created_at: string
  status: string
  processor_notes?: string | null
  /** The account that it is paid to, as far as the list tells. */
  payout_method?: PayoutMethod
  bank_code?: string | null
  phone?: string | null
  wallet_address?: string | null
}

/** The account that the user wants to be paid to, as saved in the profile. */
export interface PayoutData {
  payout_cedula?: string | null
  payout_phone?: string | null
  payout_bank_code?: string | null
  payout_bank_name?: string | null
  payout_bank_account?: string | null
  payout_usdt_tron?: string | null
}

export type PayoutMethod = 'bs' | 'usdt_tron'

/** A request for a withdrawal. The fields of the other method are sent, too. */
export interface WithdrawalOrder {
  cedula: string
  telefono: string
  bank_code: string
  bank_name: string
  fires_amount: number
  wallet_address: string
  network: 'TRON'
  payout_method: PayoutMethod
}

/** The user's experience and balances after buying points. */
export interface ExperiencePurchase {
  newExperience: number | string
  newCoinsBalance: number | string
  newFiresBalance: number | string
}

/** What a six-digit link leads to. */
export interface ShortLink {
  target_url?: string | null
  metadata?: {
    type?: string
    offer_id?: string | null
    scope?: string | null
    store_id?: string | null
  } | null
}

export const payoutQueries = {
  firstRedeem: queryOptions({
    queryKey: [...MONEY, 'first-redeem-progress'],
    queryFn: ({ signal }) =>
      http.get<FirstRedeemProgress>('/api/market/first-redeem-progress', { signal }),
  }),
  redeems: queryOptions({
    queryKey: [...MONEY, 'redeems'],
    queryFn: ({ signal }) => http.get<RedeemRequest[]>('/api/market/my-redeems', { signal }),
  }),
  /** The address of the user's own wallet. It is read each time that it is shown. */
  ownAddress: (userId: string) =>
    queryOptions({
      queryKey: ['own-wallet-address', userId],
      queryFn: ({ signal }) =>
        http
          .get<{ wallet_address?: string | null }>(apiPath`/api/profile/${userId}`, { signal })
          .then(({ wallet_address }) => wallet_address || null)
          .catch(unlessGone(signal, (error) => logFailure('Error al leer la billetera:', error))),
      enabled: userId !== '',
      retry: false,
      staleTime: 0,
      gcTime: 0,
    }),
}
