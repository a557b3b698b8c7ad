import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import type { PlatformWallet } from '../platformRecords'

export const platformWalletQuery = queryOptions({
  queryKey: ['admin-platform-wallet'],
  queryFn: async ({ signal }) =>
    (await http.get<PlatformWallet | undefined>('/api/admin/platform-wallet', {
      signal,
      isPolled: true,
    })) ?? {},
  // Other sections change this wallet, so it is read again at each opening.
  staleTime: 0,
  refetchInterval: pollEvery(15_000),
})
