import { queryOptions } from '@tanstack/react-query'
import { logFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import type { WireId } from '@/core/wire'
import type { DeliveryQuote } from '@/store/orders/cartRecords'
import type { DeliveryQuoteRequest, OgtOffer } from '@/store/orders/orderRecords'

/** An offer as it was at `askedAt`; null if it had ended. */
export const offerQuery = (offerId: WireId, askedAt: number) =>
  queryOptions({
    queryKey: ['offer', offerId, askedAt],
    staleTime: Infinity,
    queryFn: async ({ signal }) => {
      const { active, offer } = await http.get<{ active?: boolean; offer?: OgtOffer }>(
        '/api/gran-tarvo-offers/resolve',
        { params: { offer_id: offerId }, signal },
      )
      return active && offer ? offer : null
    },
  })

export const QUOTES = sharedKey('delivery-quote')

/**
 * What a store charges for delivering an order of this value to a place. With "auto" the back
 * end also chooses how the distance is measured.
 */
export const deliveryQuoteQuery = (
  storeId: WireId,
  subtotalUsd: number,
  place: DeliveryQuoteRequest['delivery_info'],
  costing?: 'auto',
) =>
  queryOptions({
    queryKey: [...QUOTES, storeId, place.address, subtotalUsd, costing],
    retry: false,
    queryFn: async ({ signal }) => {
      try {
        return await http.post<DeliveryQuote>(
          '/api/store/order/delivery-quote',
          {
            store_id: storeId,
            subtotal_usdt: subtotalUsd,
            delivery_info: place,
            costing,
          } satisfies DeliveryQuoteRequest,
          { signal },
        )
      } catch (error) {
        logFailure(`[Cart] Error quoting delivery for store ${storeId}:`, error)
        throw error
      }
    },
  })
