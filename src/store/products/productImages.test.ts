/*
 * Checks which addresses `productImageUrls` gathers from a product's fields, and in what order.
 */
import { expect, test } from 'vitest'
import { productImageUrls } from './productImages'

test('pictures come once each, from every field that may hold them', () => {
  // The second `/a.png` and the empty entries are dropped. `gallery` adds nothing, as its text is
  // neither JSON nor has a comma.
  const urls = productImageUrls({
    id: 1,
    name: 'Viaje',
    updated_at: '2',
    travel_plan_details: { hero_image_url: '/a.png', gallery_urls: '["/b.png", "/a.png"]' },
    image_urls: '/c.png, /d.png,',
    images: ['/e.png', ''],
    gallery: '/alone.png',
    image_url: 'https://fotos.test/uploads/f.png',
  })
  expect(urls).toEqual([
    '/a.png',
    '/b.png',
    '/c.png',
    '/d.png',
    '/e.png',
    'https://fotos.test/uploads/f.png?v=2',
  ])
  expect(productImageUrls({ id: 1, name: 'Pan', image_urls: null })).toEqual([])
})
