import { sameId, type WireId } from '@/core/wire'
import type { Product } from '@/store/records'

/** Whether a product is shown to customers of this tier; without a tier, to customers who have none. */
export function isForTier({ assigned_tiers }: Product, tier: WireId | null | undefined): boolean {
  const rules = assigned_tiers ?? []
  const isNamed = rules.some(({ tier_id }) => sameId(tier_id, tier))
  return rules.some(({ mode }) => mode === 'include') ? isNamed : !isNamed
}

/** Whether the till sells a product to the customer it has named. Only some products are limited there. */
export const isForTillBuyer = (product: Product, tier: WireId | null | undefined): boolean =>
  !product.tier_visibility_affects_pos || isForTier(product, tier)
