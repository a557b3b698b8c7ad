import { expect, test } from 'vitest'
import { shownImageUrls } from '@/store/products/productImages'
import { ownBackend } from '../server/ownBackend.ts'
import { STORES } from '../server/people.ts'

const { world, call } = await ownBackend()
const STORE = `/store/${STORES.espiga.id}`

test('a picture that comes with a purchase or a file is the one that the shop shows', async () => {
  const [product] = world.stores.find(({ id }) => id === STORES.espiga.id)!.products
  const { id } = product!
  await call('luis', `PATCH /store/product/${id}`, { image_url: '/a.png', image_urls: ['/a.png'] })
  const shown = () => shownImageUrls(product!).map((url) => new URL(url, 'http://x').pathname)
  await call('luis', `PATCH ${STORE}/products/${id}`, { image_url: '/b.png' })
  expect(shown()).toEqual(['/b.png', '/a.png'])
  const products = [{ id, image_url: '/c.png' }]
  await call('luis', `POST ${STORE}/products/bulk`, { products, strategy: 'update' })
  expect(shown()).toEqual(['/c.png', '/b.png', '/a.png'])
})
