import { apiPath, http } from '@/core/net/http'
import { rememberOffer } from '@/store/products/lastOfferScan'
import { readLink, shortCodeOf } from '../paymentLink'
import type { ShortLink } from '../payoutQueries'

/** The address behind a six-digit link. Any other link, or an unknown code, is returned as it is. */
export async function resolveShortLink(address: URL): Promise<URL> {
  const code = shortCodeOf(address)
  if (!code) return address
  try {
    const { target_url, metadata } = await http.get<ShortLink>(
      apiPath`/api/short-links/resolve/${code}`,
      { __suppress403Toast: true },
    )
    if (metadata?.type === 'gran_tarvo_offer' && metadata.offer_id) {
      // The store's page then shows the offer.
      rememberOffer({
        offer_id: metadata.offer_id,
        scope: metadata.scope ?? null,
        store_id: metadata.store_id ?? null,
        short_code: code,
      })
    }
    return (target_url && readLink(target_url)) || address
  } catch {
    return address
  }
}
