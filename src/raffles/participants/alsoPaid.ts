import { isSameReference, isTelling } from '@/store/orders/references'
import type { RafflePurchaseRequest } from '../records'

/**
 * The numbers of other requests that name the same transfer. That may be right, as when a parent
 * pays for ten buyers at once, or one receipt sent twice.
 */
export function alsoPaidBy(
  { requestId, status, requestData }: RafflePurchaseRequest,
  requests: readonly RafflePurchaseRequest[],
): number[] {
  const reference = requestData?.reference ?? ''
  if (status !== 'pending' || !isTelling(reference)) return []
  return requests.flatMap((one) =>
    one.requestId !== requestId &&
    one.status !== 'rejected' &&
    isSameReference(one.requestData?.reference ?? '', reference)
      ? (one.numbers ?? [])
      : [],
  )
}
