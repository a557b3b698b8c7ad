import { sharedKey } from '@/core/net/queryClient'
import type { WireId } from '@/core/wire'

/**
 * Begins the key of every read that lists or sums what a store sells, wherever its screen is:
 * an order, a step of it or its void has them all read again.
 */
export const salesOf = (storeId: WireId) => sharedKey('store-sales', storeId)

/**
 * Begins the key of what sums a day's payments and debts order by order, page after page: too much
 * to read again for a step that moves no money.
 */
export const takingsOf = (storeId: WireId) => sharedKey('store-takings', storeId)

/** The same as `salesOf` for its economy, which expenses and purchases change too. */
export const economyOf = (storeId: WireId) => sharedKey(...salesOf(storeId), 'economy')

/** The stores' special offers, which the lobby shows too. */
export const OFFERS = sharedKey('store-offers')
