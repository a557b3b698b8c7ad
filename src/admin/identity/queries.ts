/*
 * Reads the queue of pending submissions page by page, and checks against fresh pages whether one
 * of them is still waiting. Pages share a key prefix and differ by offset.
 */
import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import { type WireId, sameId } from '@/core/wire'
import { readNow } from '@/core/writes/storedNow'
import type { KycQueue } from '../kycRecords'

export const KYC_QUEUE = sharedKey('admin-kyc-pending')
export const PAGE = 20

export const kycQueue = (offset: number) =>
  queryOptions({
    queryKey: [...KYC_QUEUE, offset, PAGE],
    // An absent answer becomes an empty object, so the query still has data.
    queryFn: async ({ signal }) =>
      (await http.get<KycQueue | undefined>('/api/kyc/admin/pending', {
        params: { limit: PAGE, offset },
        signal,
        isPolled: true,
      })) ?? {},
  })

/** Whether a submission has left the queue. It may have moved to an earlier page through other decisions. */
export async function isDecided(id: WireId, offset: number): Promise<boolean> {
  // From offset 40 this reads the pages at 40, 20 and 0.
  for (let start = offset; start >= 0; start -= PAGE) {
    const { verifications } = await readNow(kycQueue(start))
    if (verifications?.some((one) => sameId(one.id, id))) return false
  }
  return true
}
