import { useQuery } from '@tanstack/react-query'
import { itemQueries } from './queries'

/** The signed-in user's items of all games. */
export const useGameInventory = () => useQuery(itemQueries.inventory)
