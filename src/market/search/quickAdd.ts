import { askedBeforeAdding, preselectedOf } from '@/options/whatOptionsAsk'
import { unitPriceUsd } from '@/store/products/prices'
import type { Product, ProductModifier } from '@/store/records'

export interface QuickAdd {
  priceUsd: number
  options: ProductModifier[]
  /** What the store's page asks for first: one press can't add it then. */
  asked: ReturnType<typeof askedBeforeAdding>
}

/**
 * What a row's "+" adds: the plain product. Where the options that its dialog opens with cost
 * something, they come along, so that row, dialog and cart show one price.
 */
export function quickAddOf(product: Product): QuickAdd {
  const preselected = preselectedOf(product)
  const priceUsd = unitPriceUsd(product, preselected)
  return {
    priceUsd,
    options: priceUsd === unitPriceUsd(product) ? [] : preselected,
    asked: askedBeforeAdding(product),
  }
}
