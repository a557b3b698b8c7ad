import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/http'

/** The goals that unlock a user's first withdrawal. */
export interface FirstRedeemProgress {
  is_first_redeem?: boolean
  all_metas_completed?: boolean
  metas?: { key: string; title: string; current: number; target: number; completed: boolean }[]
}

/** A withdrawal that the user asked for. */
export interface RedeemRequest {
  fires_amount: number | string
  created_at: string
  status: string
  processor_notes?: string | null
}

export const payoutQueries = {
  firstRedeem: queryOptions({
    queryKey: ['first-redeem-progress'],
    queryFn: ({ signal }) =>
      http.get<FirstRedeemProgress>('/api/market/first-redeem-progress', { signal }),
  }),
  redeems: queryOptions({
    queryKey: ['my-redeems'],
    queryFn: ({ signal }) => http.get<RedeemRequest[]>('/api/market/my-redeems', { signal }),
  }),
}
