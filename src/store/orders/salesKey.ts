import { sharedKey } from '@/core/net/queryClient'
import type { WireId } from '@/core/wire'

/**
 * Begins the key of every read that lists or sums what a store sells, wherever its screen is:
 * an order, a step of it or its void has them all read again.
 */
export const salesOf = (storeId: WireId) => sharedKey('store-sales', storeId)

/** The same for its economy, which expenses and purchases change too. */
export const economyOf = (storeId: WireId) => sharedKey(...salesOf(storeId), 'economy')

/** The stores' special offers, which the lobby shows too. */
export const OFFERS = sharedKey('store-offers')
