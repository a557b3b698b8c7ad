import { formatAmount } from '@/core/format'
import type { Product } from '@/store/records'
import type { CommunityLobbyListing, PostType } from '../garageRecords'

export const priceText = (usd: unknown) => `US$ ${formatAmount(usd)}`

export const typeName = (type?: PostType) => (type === 'service' ? 'Servicio' : 'Producto')

/** A listing in the form that the product dialog and the cart need. */
export const productOf = (listing: CommunityLobbyListing): Product => ({
  id: listing.product_id,
  name: listing.product_name,
  description: listing.description,
  price_usdt: listing.price_usdt,
  image_url: listing.image_url,
  product_type: listing.product_type,
  store_id: listing.store_id,
  store_name: listing.store_name,
  // A listing lacks its store's slug. The store's page also answers to its id in this form.
  store_slug: `store-${listing.store_id}`,
  store_contact_phone: listing.contact_phone ?? undefined,
  store_contact_email: listing.contact_email ?? undefined,
  store_location: listing.location ?? undefined,
  modifiers: [],
  gallery: [],
  images: [],
  links: [],
})
