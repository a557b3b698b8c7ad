import type { WireId, WireNumber } from '@/core/wire'

/** A product as a store's staff show it to a customer. */
export interface CardProduct {
  id: WireId
  name: string
  description?: string | null
  sku?: string | null
  price?: WireNumber | null
  image_url?: string | null
  category_name?: string | null
  /** What its buyers read in the shop while there is none, where the back end tells. */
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
