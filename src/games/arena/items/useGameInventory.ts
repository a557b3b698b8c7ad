import { useQuery } from '@tanstack/react-query'
import { useRefetchOnNews } from '@/core/net/useRefetchOnNews'
import { itemQueries } from './queries'

/** The signed-in user's items of all games. */
export function useGameInventory() {
  const inventory = useQuery(itemQueries.inventory)
  // Others can send items, and the message about them leads here.
  useRefetchOnNews(inventory)
  return inventory
}
