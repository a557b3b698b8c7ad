import { useQuery, type UseQueryResult } from '@tanstack/react-query'
import { formatCount } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { useSettled } from '@/core/screens/useSettled'
import type { DeliveryQuote } from '@/store/orders/cartRecords'
import type { Store } from '@/store/records'
import { isValidPoint } from '@/transport/points'
import { deliveryQuoteQuery } from '../queries'

export interface QuotedDelivery {
  /** "none" without an address, "ready" once the fee for exactly this address is known. */
  state: 'none' | 'asking' | 'ready' | 'failed'
  quote: DeliveryQuote | undefined
  /** In dollars; null unless ready. */
  fee: number | null
  error: unknown
  askAgain: () => void
}

const FARTHEST_KM = 100

/**
 * An error for an unlikely distance: buyers abroad may send their own street. If the store has
 * no place on the map, the distance is only a guess, and doesn't count.
 */
function tooFar(quote: DeliveryQuote | undefined, location: Store['location']): Error | null {
  const km = toNumber(quote?.distance_km)
  return km > FARTHEST_KM && isValidPoint(location)
    ? new Error(`Esa ubicación está a ${formatCount(km)} km de la tienda`)
    : null
}

export function readQuote(
  { data, error: failure, fetchStatus, refetch }: UseQueryResult<DeliveryQuote>,
  {
    hasPlace,
    isSettled = true,
    location,
  }: { hasPlace: boolean; isSettled?: boolean; location: Store['location'] },
): QuotedDelivery {
  const distance = tooFar(data, location)
  const error = failure ?? distance
  const fee = hasPlace && !error ? toNumber(data?.fee_usdt, null) : null
  const stateOf = () => {
    if (!hasPlace) return 'none'
    if (fee !== null) return 'ready'
    return distance || (isSettled && fetchStatus === 'idle') ? 'failed' : 'asking'
  }
  return {
    state: stateOf(),
    quote: fee === null ? undefined : data,
    fee,
    error,
    askAgain: () => void refetch(),
  }
}

/** What a store charges to deliver an order. It is asked once the buyer has stopped typing for `pause` ms. */
export function useDeliveryQuote({
  store,
  subtotal,
  address,
  pause,
  isWanted = true,
}: {
  store: Store
  subtotal: number
  address: string
  pause: number
  isWanted?: boolean
}): QuotedDelivery {
  const wanted = address.trim()
  const isSettled = useSettled(wanted, pause) === wanted
  // Read by the newest text: a fee that another dialog has asked for is known at once.
  const reading = useQuery({
    ...deliveryQuoteQuery(store.id, subtotal, { address: wanted }, 'auto'),
    enabled: isWanted && isSettled && wanted !== '',
  })
  return readQuote(reading, { hasPlace: wanted !== '', isSettled, location: store.location })
}
