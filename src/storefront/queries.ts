import { queryOptions } from '@tanstack/react-query'
import { logFailure } from '@/core/failures'
import { http } from '@/core/http'
import type { WireId } from '@/core/storeRecords'
import type { DeliveryLocation, DeliveryQuote } from './records'

/** What a store takes for a delivery of this worth to this place. */
export const deliveryQuoteQuery = (
  storeId: WireId,
  subtotalUsd: number,
  location: DeliveryLocation,
) =>
  queryOptions({
    queryKey: ['delivery-quote', storeId, location, subtotalUsd],
    retry: false,
    queryFn: async ({ signal }) => {
      try {
        return await http.post<DeliveryQuote>(
          '/api/store/order/delivery-quote',
          {
            store_id: storeId,
            subtotal_usdt: subtotalUsd,
            delivery_info: typeof location === 'string' ? { address: location } : location,
          },
          { signal },
        )
      } catch (error) {
        logFailure(`[Cart] Error quoting delivery for store ${storeId}:`, error)
        throw error
      }
    },
  })
