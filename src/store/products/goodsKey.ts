import type { WireId } from '@/core/wire'
import type { ProductModifier } from '@/store/records'

/** A set of options as text, the same for any order of choosing. */
function modifierKey(modifiers: unknown): string {
  if (!Array.isArray(modifiers) || modifiers.length === 0) return 'none'
  return (modifiers as (Partial<ProductModifier> | null)[])
    .flatMap((modifier) =>
      modifier
        ? [String(modifier.id ?? `${modifier.group_name ?? ''}:${modifier.name ?? ''}`)]
        : [],
    )
    .toSorted((a, b) => (a < b ? -1 : a > b ? 1 : 0))
    .join('|')
}

/** The same for the same product with the same options, in the cart and at the till. */
export const goodsKey = ({ id, modifiers }: { id: WireId; modifiers: unknown }): string =>
  `${id}-${modifierKey(modifiers)}`
