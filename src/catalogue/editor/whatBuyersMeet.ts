import { formatUsd } from '@/core/format'
import { decimalOf } from '@/core/typedNumbers'
import { optionText } from '@/options/optionText'
import {
  defaultModifierSelection,
  type SoldGroup,
  modifierGroups,
} from '@/store/products/modifierSelection'
import { modifierPriceUsd } from '@/store/products/prices'
import type { Product, ProductModifier } from '@/store/records'
import { type ModifierGroup, savedGroups } from './modifierGroups'

/** The product as buyers would find it if the typed options were saved. */
function soldAs(groups: readonly ModifierGroup[], price_usdt: string): Product {
  const modifiers = savedGroups(groups).flatMap(
    ({ groupName, maxSelection, tracks_stock, options }, place) =>
      options.map((option, index): ProductModifier => ({
        ...option,
        id: `${place}_${index}`,
        group_name: groupName,
        max_selection: maxSelection,
        tracks_stock,
        price_adjustment_usdt: option.priceAdjustmentUsdt,
      })),
  )
  return { id: '', name: '', price_usdt: decimalOf(price_usdt), modifiers }
}

function comesChosen(options: ProductModifier[]): string {
  const names = options.map((option) => {
    const price = modifierPriceUsd(option)
    return `«${optionText(option)}»${price > 0 ? ` (+${formatUsd(price)})` : ''}`
  })
  if (names.length === 0) return ''
  return ` ${names.length === 1 ? 'Viene elegido' : 'Vienen elegidos'} ${names.join(', ')}.`
}

const asOptional = (group: ModifierGroup): ModifierGroup => ({
  ...group,
  groupName: `Extras: ${group.groupName.trim()}`,
})

/** Tells what a group will be to buyers; null until it has a name and an option. */
export function whatBuyersMeet(
  groups: readonly ModifierGroup[],
  place: number,
  price_usdt: string,
): {
  text: string
  /** The group with a name that makes it optional, if every buyer would have to pay for it now. */
  optional: ModifierGroup | null
} | null {
  const edited = groups[place]!
  const groupIn = (product: Product, { groupName }: ModifierGroup): SoldGroup | undefined =>
    modifierGroups(product).find(({ name }) => name === groupName.trim())
  const product = soldAs(groups, price_usdt)
  const group = groupIn(product, edited)
  if (!group) return null
  const ids = defaultModifierSelection(product)[group.name]
  const chosen = group.options.filter(({ id }) => Array.isArray(ids) && ids.includes(id))
  const texts = {
    choice: `Cada cliente elige siempre uno.${comesChosen(chosen)}`,
    extras: `Opcional: nadie tiene que elegir.${comesChosen(chosen)}`,
    variants: 'Cada cliente elige cuántos lleva de cada uno.',
    price: 'De aquí sale el precio: cada cliente elige al menos uno.',
  }
  const optional = asOptional(edited)
  const isPaidByAll = group.kind === 'choice' && chosen.some((one) => modifierPriceUsd(one) > 0)
  // A group that asks for a form or an hour is never optional, whatever its name.
  const canBeOptional = () =>
    groupIn(soldAs(groups.with(place, optional), price_usdt), optional)?.kind === 'extras'
  return { text: texts[group.kind], optional: isPaidByAll && canBeOptional() ? optional : null }
}
