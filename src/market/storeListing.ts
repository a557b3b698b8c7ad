/*
 * Gives a store card its cover and logo addresses, each the thumbnail or else the full-size
 * picture.
 */
import { mediaUrlVersioned } from '@/core/links/media'
import type { PublicStoreSummary } from '@/store/publicStores'

/** A card is small, so the thumbnail is preferred. */
function cardPicture(store: PublicStoreSummary, kind: 'cover' | 'logo') {
  const address = store[`${kind}_thumb_url`] || store[`${kind}_url`]
  // The store's update time serves as the version; without one, the address itself does.
  return mediaUrlVersioned(address, store.updated_at ?? address)
}

export const cardCoverOf = (store: PublicStoreSummary) => cardPicture(store, 'cover')
export const cardLogoOf = (store: PublicStoreSummary) => cardPicture(store, 'logo')
