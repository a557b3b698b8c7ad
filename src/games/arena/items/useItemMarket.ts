import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { formatShortAmount } from '@/core/format'
import { apiPath, http } from '@/core/net/http'
import { readAgain } from '@/core/net/queryClient'
import { useRefetchOnNews } from '@/core/net/useRefetchOnNews'
import { type GameItem, type ItemListing, unitPriceOf } from '../itemRecords'
import { useGameWrite } from '../play/useGameWrite'
import { ITEM_LISTINGS, itemQueries, type ListingFilters } from './queries'

/** Without the number of units: the purchase itself changes it. */
type Purchase = Pick<ItemListing, 'id' | 'item_key'>

const countHeld = (items: GameItem[], { item_key }: Purchase) =>
  items.find((item) => item.item_key === item_key)?.quantity ?? 0

/** The offers of other players, and the function to buy one unit. */
export function useItemMarket(filters: ListingFilters) {
  const listings = useQuery({
    ...itemQueries.listings(filters),
    placeholderData: keepPreviousData,
  })
  // A seller gets a message about each sale.
  useRefetchOnNews(listings)
  const purchase = useGameWrite({
    name: 'item-purchase',
    send: ({ id }: Purchase) => http.post(apiPath`/api/market/buy/${id}`, { quantity: 1 }),
    state: itemQueries.inventory,
    hasHappened: (before, now, order) => countHeld(now, order) > countHeld(before, order),
    failure: 'No se pudo comprar',
    onSuccess: () => window.alert('Compra exitosa'),
  })
  const buyItem = (listing: ItemListing) => {
    const { id, item_name, item_key, currency } = listing
    const price = formatShortAmount(unitPriceOf(listing))
    const question = `Comprar ${item_name || item_key} x1 por ${price} ${currency}?`
    if (!window.confirm(question)) return
    // Also after a refusal: the last unit may be sold.
    void purchase.run({ id, item_key }).then(() => readAgain([ITEM_LISTINGS]))
  }
  return { listings, buyItem, isBuying: purchase.isRunning }
}
