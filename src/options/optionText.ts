import { toNumber } from '@/core/numbers'
import { withoutTags } from '@/documents/triggers'
import type { ProductModifier } from '@/store/records'

type Option = Partial<ProductModifier>

/** The amount of the linked product that an option contains: " (0,5 kg)". */
export function unitText({
  linked_product_id,
  linked_product_qty,
  linked_product_unit,
}: Option): string {
  if (!linked_product_id) return ''
  const quantity = toNumber(String(linked_product_qty ?? '').replace(',', '.'))
  const number = (quantity > 0 ? quantity : 1).toLocaleString('es-VE')
  const unit = linked_product_unit === 'unit' ? 'unid' : linked_product_unit
  return ` (${[number, unit].filter(Boolean).join(' ')})`
}

/**
 * The same without the amount of a single piece. Other amounts stay, as a quarter and half a kilo of a
 * cheese may be options with the same name.
 */
export const amountText = (option: Option): string =>
  unitText(option).replace(/^ \(1( unid)?\)$/, '')

/** An option's name for buyers and the till, with its amount. */
export const optionText = (option: Option): string => withoutTags(option.name) + amountText(option)
