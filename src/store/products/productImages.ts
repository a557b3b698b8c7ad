import { mediaUrlVersioned } from '@/core/links/media'
import { FALLBACK_PRODUCT_PHOTO } from '@/core/settings'
import type { Product } from '@/store/records'

/** Older records hold a list of addresses as text, in JSON or between commas. */
function addressesIn(source: unknown): unknown[] {
  if (Array.isArray(source)) return source.flat()
  const text = typeof source === 'string' ? source.trim() : ''
  if (!text) return []
  try {
    const list: unknown = JSON.parse(text)
    return Array.isArray(list) ? list.flat() : []
  } catch {
    return text.includes(',') ? text.split(',').map((part) => part.trim()) : []
  }
}

/** All pictures of a product without duplicates, the best one first. */
export function productImageUrls(product: Product): string[] {
  const { travel_plan_details: trip, image_urls, images, gallery, image_url } = product
  const addresses = [
    trip?.hero_image_url,
    ...addressesIn(trip?.gallery_urls),
    ...[image_urls, images, gallery].flatMap(addressesIn),
    image_url,
  ]
  const version = product.updated_at ?? product.id
  const urls = addresses.flatMap((address) => {
    const url = mediaUrlVersioned(address, version)
    return typeof url === 'string' && url ? [url] : []
  })
  return [...new Set(urls)]
}

/** What to show of a product: its pictures, else the photo that stands in for any product. */
export function shownImageUrls(product: Product): string[] {
  const urls = productImageUrls(product)
  return urls.length > 0 || !FALLBACK_PRODUCT_PHOTO ? urls : [FALLBACK_PRODUCT_PHOTO]
}
