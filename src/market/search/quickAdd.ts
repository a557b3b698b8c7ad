import { chosenLines, defaultModifierSelection } from '@/store/products/modifierSelection'
import { unitPriceUsd } from '@/store/products/prices'
import type { Product, ProductModifier } from '@/store/records'
import { asksForAppointment } from '@/storefront/asksForAppointment'

export interface QuickAdd {
  priceUsd: number
  options: ProductModifier[]
  /** One press can't add it: its time is chosen on the store's page. */
  needsAppointment: boolean
}

/**
 * What a row's "+" adds: the plain product. Where the options that its dialog opens with cost
 * something, they come along, so that row, dialog and cart show one price.
 */
export function quickAddOf(product: Product): QuickAdd {
  const preselected = chosenLines(product, defaultModifierSelection(product), 1)[0]?.modifiers ?? []
  const priceUsd = unitPriceUsd(product, preselected)
  return {
    priceUsd,
    options: priceUsd === unitPriceUsd(product) ? [] : preselected,
    needsAppointment: asksForAppointment(product, preselected),
  }
}
