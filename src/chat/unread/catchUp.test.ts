/*
 * Runs the catch-up functions against a mocked `http.get` and checks the shared unread state and
 * the number of requests.
 */
import { expect, test, vi } from 'vitest'
import { http } from '@/core/net/http'
import { noteAnswer, noteMissedQuestions } from './catchUp'
import { knownStores, openUnread } from './unread'

test('the store that answers is found on any page of the list', async () => {
  const stores = Array.from({ length: 401 }, (_, id) => ({ id, slug: `tienda-${id}` }))
  vi.spyOn(http, 'get').mockImplementation((_path, { params } = {}) => {
    const { limit, offset = 0 } = params as { limit: number; offset?: number }
    return Promise.resolve(stores.slice(offset, offset + limit))
  })
  for (const storeId of ['400', 'unlisted']) await noteAnswer(storeId, new Date().toISOString())
  expect(knownStores()).toEqual([['400', 'tienda-400', expect.any(Number)]])
})

test('after months away only the latest questions are read, not hundreds', async () => {
  vi.stubGlobal('window', new EventTarget())
  // Has to come first: until then `newsSince` is Infinity, so no question would count as news and
  // no thread would be read.
  openUnread()
  const last_message_at = new Date().toISOString()
  const conversations = Array.from({ length: 300 }, (_, id) => ({ id, last_message_at }))
  const get = vi.spyOn(http, 'get').mockReset().mockResolvedValue({ conversations, messages: [] })
  await noteMissedQuestions({ storeId: '1', storeSlug: 'la-espiga' }, 'luis')
  // One read of the list and 40 of threads: the 41st conversation exceeds `MOST_READ` and ends the
  // loop.
  expect(get).toHaveBeenCalledTimes(41)
})
