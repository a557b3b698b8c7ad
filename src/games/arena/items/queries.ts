/*
 * Describes how the player's items and the market's offers are read, as query options that the
 * hooks share. Both pass on the abort signal and count as stale at once.
 */
import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import type { GameItem, ItemListing } from '../itemRecords'

/**
 * The start of the key for each set of filters, so that a purchase can have the offers read again
 * without knowing the filters.
 */
export const ITEM_LISTINGS = sharedKey('item-listings')

export interface ListingFilters {
  game: string
  category: string
  rarity: string
  sort: string
  search: string
}

export const itemQueries = {
  inventory: queryOptions({
    queryKey: ['game-items'],
    queryFn: async ({ signal }) => {
      const params = { game: 'all' }
      return (
        (await http.get<{ items?: GameItem[] }>('/api/inventory', { params, signal })).items ?? []
      )
    },
    staleTime: 0,
  }),

  /** The offers that fit the filters. A filter without a choice isn't sent. */
  listings: (filters: ListingFilters) =>
    queryOptions({
      queryKey: [...ITEM_LISTINGS, filters],
      queryFn: async ({ signal }) => {
        const { game, category, rarity, sort, search } = filters
        const params = {
          game,
          category: category || null,
          rarity: rarity || null,
          sort,
          search: search || null,
        }
        const answer = await http.get<{ listings?: ItemListing[] }>('/api/market/listings', {
          params,
          signal,
        })
        // An answer without the field counts as an empty list.
        return answer.listings ?? []
      },
      staleTime: 0,
    }),
}
