/*
 * Checks that overlapping updates of one product are queued, with a product in memory answering
 * the reads and patches.
 */
import { expect, test, vi } from 'vitest'
import { http } from '@/core/net/http'
import type { Product } from '@/store/records'
import { updateProduct } from './productWrites'

test('two updates of one product at once keep the changes of each other', async () => {
  let stored: Product = { id: 'parrilla', name: 'Parrilla' }
  // A read answers with the product of that moment: without a queue both additions would start
  // from an empty description, and one letter would be lost.
  vi.spyOn(http, 'get').mockImplementation(() => Promise.resolve({ ...stored }))
  vi.spyOn(http, 'patch').mockImplementation((_path, body) => {
    if ((body as Product).name === 'refused') return Promise.reject(new Error('refused'))
    stored = { ...stored, ...(body as Product) }
    return Promise.resolve(stored)
  })
  const add = (letter: string) =>
    updateProduct({
      productId: 'parrilla',
      data: ({ description = '' }) => ({ description: description + letter }),
    })
  // The refused update goes first, so the additions also prove that a failure does not block the
  // queue: '' becomes 'a', then 'ab'.
  const refused = updateProduct({ productId: 'parrilla', data: { name: 'refused' } })
  await Promise.all([expect(refused).rejects.toThrow('refused'), add('a'), add('b')])
  expect(stored.description).toBe('ab')
})
