import { useQuery, type UseQueryResult } from '@tanstack/react-query'
import { toNumber } from '@/core/numbers'
import { useSettled } from '@/core/screens/useSettled'
import type { WireId } from '@/core/wire'
import type { DeliveryQuote } from '@/store/orders/cartRecords'
import { deliveryQuoteQuery } from '../queries'

export interface QuotedDelivery {
  /** "none" without an address, "ready" once the fee for this very address is known. */
  state: 'none' | 'asking' | 'ready' | 'failed'
  quote: DeliveryQuote | undefined
  /** In dollars; none unless ready. */
  fee: number | null
  error: unknown
  askAgain: () => void
}

export function readQuote(
  { data, error, fetchStatus, refetch }: UseQueryResult<DeliveryQuote>,
  { hasPlace, isSettled = true }: { hasPlace: boolean; isSettled?: boolean },
): QuotedDelivery {
  const fee = hasPlace && !error ? toNumber(data?.fee_usdt, null) : null
  const stateOf = () => {
    if (!hasPlace) return 'none'
    if (fee !== null) return 'ready'
    return isSettled && fetchStatus === 'idle' ? 'failed' : 'asking'
  }
  return {
    state: stateOf(),
    quote: fee === null ? undefined : data,
    fee,
    error,
    askAgain: () => void refetch(),
  }
}

/** What a store takes to bring its order to a place, asked once typing has paused for `pause` ms. */
export function useDeliveryQuote({
  storeId,
  subtotal,
  address,
  pause,
  isWanted = true,
}: {
  storeId: WireId
  subtotal: number
  address: string
  pause: number
  isWanted?: boolean
}): QuotedDelivery {
  const wanted = address.trim()
  const isSettled = useSettled(wanted, pause) === wanted
  // By the newest text: what was quoted for it already, in another dialog, is known at once.
  const reading = useQuery({
    ...deliveryQuoteQuery(storeId, subtotal, wanted, 'auto'),
    enabled: isWanted && isSettled && wanted !== '',
  })
  return readQuote(reading, { hasPlace: wanted !== '', isSettled })
}
