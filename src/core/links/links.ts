/*
 * Builds absolute links to a store and its products, all on the origin that `publicOrigin` picks:
 * the page's own, or the configured one where others couldn't open that.
 */
import { isInNativeShell } from '@/core/inNativeShell'
import { parseUrl } from '@/core/parseUrl'
import { PUBLIC_WEB_ORIGIN } from '@/core/settings'
import { withQuery } from './paths'

/**
 * The origin of links that are sent to others: never a developer's machine or the Android shell.
 */
export function publicOrigin(): string {
  if (typeof window === 'undefined') return PUBLIC_WEB_ORIGIN
  const { origin } = window.location
  const page = parseUrl(origin)
  // An opaque origin reads "null", which is no URL, so it falls back too.
  if (!page || isInNativeShell(page, window.Capacitor)) return PUBLIC_WEB_ORIGIN
  return page.hostname === 'localhost' || page.hostname === '127.0.0.1' ? PUBLIC_WEB_ORIGIN : origin
}

export const storeUrl = (slug: string): string => `${publicOrigin()}/store/${slug}`
export const storeQrUrl = (slug: string): string => `${storeUrl(slug)}/qr`

export function productShareUrl(
  slug: string,
  productId: string | number | null | undefined,
  ref?: string | null,
): string {
  const query = new URLSearchParams()
  // An id of 0 or "" adds no parameter: the link then opens the store alone.
  if (productId) query.set('product', String(productId))
  if (ref) query.set('ref', ref)
  return withQuery(storeUrl(slug), query)
}
