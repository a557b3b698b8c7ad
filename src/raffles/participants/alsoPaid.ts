import { isSameReference, isTelling } from '@/store/orders/references'
import type { RafflePurchaseRequest } from '../records'

/**
 * Which other numbers the same transfer is said to pay: a parent may send the money of ten buyers at once,
 * or two of them the same receipt.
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
