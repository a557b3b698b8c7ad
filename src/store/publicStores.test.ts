/*
 * Checks that the query for all stores joins several pages into one list, with `http.get` mocked
 * to cut pages from an array.
 */
import { QueryClient } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'
import { http } from '@/core/net/http'
import { publicStoresQuery } from './publicStores'

test('the list of all stores goes on past its first page', async () => {
  // One more than the page size of 200, so a single page can't hold them all.
  const stores = Array.from({ length: 201 }, (_, id) => ({ id, slug: `tienda-${id}` }))
  vi.spyOn(http, 'get').mockImplementation((_path, { params } = {}) => {
    const { limit, offset } = params as { limit: number; offset: number }
    return Promise.resolve(stores.slice(offset, offset + limit))
  })
  expect(await new QueryClient().fetchQuery(publicStoresQuery)).toEqual(stores)
})
