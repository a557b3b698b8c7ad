import { optionText } from '@/options/optionText'
import type { OrderItem } from '@/store/orders/orderRecords'
import { parseColorTag } from '@/store/products/colorNames'

/** A product's name with its size and other options, for people who pack or bring it without the invoice. */
export function itemName({ product_name = '', modifiers = [] }: OrderItem): string {
  const options = modifiers.flatMap((option) =>
    // A colour is named in words, as a message can't show its dot.
    option ? (parseColorTag(option.name).color ? option.name! : optionText(option)) : [],
  )
  return `${product_name}${options.length > 0 ? ` (${options.join(', ')})` : ''}`
}
