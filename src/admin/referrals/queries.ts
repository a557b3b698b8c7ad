import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import type {
  CommissionSplit,
  ReferralConfig,
  ReferralStats,
  WaitingBuckets,
  WaitingSources,
} from '../referralRecords'

export const REFERRAL_STATS = sharedKey('referrals-stats')

export interface StatsFilter {
  from: string
  to: string
  source: string
  currency: string
  limit: number
  offset: number
}

/** The typed day as the back end reads it: it would ignore "26/12/2026". Anything else is sent as typed. */
function timeOf(typed: string): string {
  const [, day, month, year] = /^\s*(\d\d?)[/.-](\d\d?)[/.-]((?:20)?\d\d)\s*$/.exec(typed) ?? []
  return year ? `20${year.slice(-2)}-${month!.padStart(2, '0')}-${day!.padStart(2, '0')}` : typed
}

const isSameButPage = (one: unknown, other: StatsFilter) =>
  JSON.stringify({ ...(one as StatsFilter | undefined), offset: 0 }) ===
  JSON.stringify({ ...other, offset: 0 })

/** Reads without any cache, as payments are decided by these answers. */
const read = async <Answer>(path: string, signal: AbortSignal, params: object = {}) =>
  (await http.get<Answer | undefined>(path, { params: { _ts: Date.now(), ...params }, signal })) ??
  ({} as Answer)

export const referralQueries = {
  config: queryOptions({
    queryKey: ['referrals-config'],
    queryFn: ({ signal }) =>
      read<{ config?: Partial<ReferralConfig> }>('/api/referrals/config', signal),
  }),

  split: queryOptions({
    queryKey: ['commission-split'],
    queryFn: ({ signal }) =>
      read<{ config?: Partial<CommissionSplit> | null }>('/api/referrals/commission-split', signal),
  }),

  stats: (filter: StatsFilter) =>
    queryOptions({
      queryKey: [...REFERRAL_STATS, filter] as const,
      // The last figures stay while another page loads, but not with another filter: they would be wrong.
      placeholderData: (last: ReferralStats | undefined, before) =>
        isSameButPage(before?.queryKey.at(-1), filter) ? last : undefined,
      queryFn: ({ signal }) =>
        read<ReferralStats>(
          '/api/referrals/stats',
          signal,
          Object.fromEntries(
            Object.entries({
              ...filter,
              from: timeOf(filter.from),
              to: timeOf(filter.to),
            }).filter(([, value]) => value),
          ),
        ),
    }),

  sources: queryOptions({
    queryKey: ['settlements-pending'],
    queryFn: ({ signal }) => read<WaitingSources>('/api/referrals/settlements/pending', signal),
    staleTime: 0,
  }),

  buckets: queryOptions({
    queryKey: ['settlements-buckets'],
    queryFn: ({ signal }) => read<WaitingBuckets>('/api/referrals/settlements/buckets', signal),
    // The same pool is also paid from elsewhere, so it is read again at each opening.
    staleTime: 0,
  }),
}
