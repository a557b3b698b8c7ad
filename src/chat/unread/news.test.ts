/*
 * Checks the page-by-page search for a store's slug.
 */
import { expect, test, vi } from 'vitest'
import { http } from '@/core/net/http'
import { noteAnswer } from './news'
import { knownStores } from './unread'

test('the store that answers is found on any page of the list', async () => {
  const stores = Array.from({ length: 401 }, (_, id) => ({ id, slug: `tienda-${id}` }))
  vi.spyOn(http, 'get').mockImplementation((_path, { params } = {}) => {
    const { limit, offset } = params as { limit: number; offset: number }
    return Promise.resolve(stores.slice(offset, offset + limit))
  })
  // With pages of 200, store 400 stands alone at offset 400. That short page also ends the search
  // for `unlisted`, which gets no slug and isn't kept.
  for (const storeId of ['400', 'unlisted']) await noteAnswer(storeId, new Date().toISOString())
  expect(knownStores()).toEqual([['400', 'tienda-400', expect.any(Number)]])
})
