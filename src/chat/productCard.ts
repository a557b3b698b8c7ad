import type { WireId, WireNumber } from '@/core/wire'

/** A product as a store's staff send it to a customer. */
export interface CardProduct {
  id: WireId
  name: string
  description?: string | null
  sku?: string | null
  price?: WireNumber | null
  image_url?: string | null
  category_name?: string | null
  /** The shop's word for a sold-out product, if the back end tells it. */
  sold_out?: string | null
}

export interface ProductCardData {
  type: 'product_card'
  product: CardProduct
  store_logo?: string | null
}

export function readProductCard(metadata: unknown): ProductCardData | null {
  let data = metadata
  if (typeof data === 'string') {
    try {
      data = JSON.parse(data)
    } catch {
      return null
    }
  }
  const card = data as Partial<ProductCardData> | null | undefined
  return card?.type === 'product_card' && card.product ? (card as ProductCardData) : null
}
