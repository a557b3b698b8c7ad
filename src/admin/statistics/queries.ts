import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { sharedKey } from '@/core/net/queryClient'
import type { PoolName, SettlementPreview } from '../platformRecords'

/** What a pool pays, and for which operations. */
export interface Payable {
  pool: PoolName
  source: string
  operation_type: string
}

export const SETTLEMENT_PREVIEWS = sharedKey('settlement-preview')

export const settlementPreview = ({ pool, source, operation_type }: Payable) =>
  queryOptions({
    queryKey: [...SETTLEMENT_PREVIEWS, pool, source, operation_type],
    queryFn: ({ signal }) =>
      http.get<SettlementPreview>(apiPath`/api/admin/platform-wallet/${pool}/preview`, {
        params: { source, operation_type },
        signal,
      }),
    enabled: operation_type !== '',
    // Commissions are settled elsewhere too: each opening reads it again.
    staleTime: 0,
    refetchInterval: pollEvery(30_000),
  })
