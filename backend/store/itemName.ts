import { optionText } from '@/options/optionText'
import type { OrderItem } from '@/store/orders/orderRecords'
import { parseColorTag } from '@/store/products/colorNames'

/** A product with its size and its other options, for whoever packs or brings it without the invoice. */
export function itemName({ product_name = '', modifiers = [] }: OrderItem): string {
  const options = modifiers.flatMap((option) =>
    // A message has no dot to show the colour that a tag stands for.
    option ? (parseColorTag(option.name).color ? option.name! : optionText(option)) : [],
  )
  return `${product_name}${options.length > 0 ? ` (${options.join(', ')})` : ''}`
}
