import { sharedKey } from '@/core/net/queryClient'
import type { WireId } from '@/core/wire'

/**
 * Begins the key of every read that lists or sums a store's sales, on any screen: all are read again after an
 * order, a step or a void.
 */
export const salesOf = (storeId: WireId) => sharedKey('store-sales', storeId)

/**
 * Begins the key of a day's payments and debts. They are summed order by order, page after page: too much to
 * read again for a step that moves no money.
 */
export const takingsOf = (storeId: WireId) => sharedKey('store-takings', storeId)

/** Begins the key of a store's economy, which expenses and purchases change too. */
export const economyOf = (storeId: WireId) => sharedKey(...salesOf(storeId), 'economy')

/** The stores' special offers, which the lobby shows too. */
export const OFFERS = sharedKey('store-offers')
