import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { sharedKey } from '@/core/net/queryClient'
import type { PoolName, SettlementPreview } from '../platformRecords'

/** A pool and the kind of operation that it pays for. */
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
    // Commissions are also settled elsewhere, so this is read again at each opening.
    staleTime: 0,
    refetchInterval: pollEvery(30_000),
  })
