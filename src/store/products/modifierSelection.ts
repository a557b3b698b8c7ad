import { toCents, toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import type { OfferPricing } from '@/store/orders/cartRecords'
import type { Product, ProductModifier } from '@/store/records'
import { modifierPriceUsd, unitPriceUsd } from './prices'

/**
 * The options chosen of each group, in the order of choosing; or how many of each variant. A list of
 * variants is a proposal, of one unit each: the first that somebody counts takes its place.
 */
export type ModifierSelection = Record<string, WireId[] | Record<string, number>>

export interface ModifierGroup {
  name: string
  /** How many options may be chosen together. */
  max: number
  /** It has variants with a stock of their own: each option is counted and makes its own line. */
  isCounted: boolean
  options: ProductModifier[]
}

export function modifierGroups(modifiers: Product['modifiers']): ModifierGroup[] {
  const groups = new Map<string, ModifierGroup>()
  for (const option of modifiers ?? []) {
    const name = option.group_name || 'Extras'
    const limit = option.max_selection || 1
    const group = groups.get(name) ?? {
      name,
      max: limit < 0 ? Infinity : limit,
      isCounted: false,
      options: [],
    }
    group.isCounted ||= option.tracks_stock === true
    group.options.push(option)
    groups.set(name, group)
  }
  return [...groups.values()]
}

export const chosenOf = (selection: ModifierSelection, { name }: ModifierGroup): WireId[] => {
  const value = selection[name]
  return Array.isArray(value) ? value : []
}

const countsOf = (selection: ModifierSelection, { name }: ModifierGroup) => {
  const value = selection[name] ?? {}
  return Array.isArray(value) ? Object.fromEntries(value.map((id) => [id, 1])) : value
}
export const chosenUnitsOf = (
  selection: ModifierSelection,
  group: ModifierGroup,
  { id }: ProductModifier,
): number => countsOf(selection, group)[id] ?? 0

/** How many there are of a variant; no limit where that isn't counted. */
export const stockOf = ({ tracks_stock, modifier_stock }: ProductModifier): number =>
  tracks_stock ? Math.max(0, toNumber(modifier_stock)) : Infinity

/** "Sin cebolla" takes something away: nobody gets it who didn't ask for it. */
const takesAway = ({ name }: ProductModifier): boolean => /^\s*sin\s/i.test(name)

/**
 * Where one option is to be chosen, there is always one. A single extra that costs something can be
 * left out, unless its name has a command: then it is what the product is made from.
 */
export function canBeEmpty({ max, options }: ModifierGroup): boolean {
  const [option, another] = options
  if (max !== 1 || options.every(takesAway)) return true
  if (!option || another || option.is_required) return false
  return modifierPriceUsd(option) > 0 && !/#\w/.test(option.name)
}

/** Chooses an option or takes it back. In a full group the oldest choice makes room. */
export function toggleOption(
  selection: ModifierSelection,
  group: ModifierGroup,
  { id }: ProductModifier,
): ModifierSelection {
  const chosen = chosenOf(selection, group)
  const isChosen = chosen.some((other) => sameId(other, id))
  if (isChosen && !canBeEmpty(group)) return selection
  const others = chosen.filter((other) => !sameId(other, id))
  return { ...selection, [group.name]: isChosen ? others : [...others, id].slice(-group.max) }
}

/** Counts a variant up or down, within its stock; what was only proposed in any of the groups goes. */
export function countVariant(
  selection: ModifierSelection,
  group: ModifierGroup,
  option: ProductModifier,
  by: number,
  groups: readonly ModifierGroup[] = [group],
): ModifierSelection {
  const count = chosenUnitsOf(selection, group, option)
  const next = Math.min(stockOf(option), Math.max(0, count + by))
  const proposed = groups.filter(
    ({ name, isCounted }) => isCounted && Array.isArray(selection[name]),
  )
  const chosen = { ...selection, ...Object.fromEntries(proposed.map(({ name }) => [name, {}])) }
  const { [option.id]: _, ...others } = countsOf(chosen, group)
  return { ...chosen, [group.name]: next > 0 ? { ...others, [option.id]: next } : others }
}

/**
 * What is chosen when a product opens: in each group what is required, then further options while
 * there is room; of all counted variants one is proposed, so that the dialog shows what one press adds.
 * Nobody pays for extras they didn't ask for: where none has to be chosen, only free ones are,
 * unless the product has no other price.
 */
export function defaultModifierSelection(
  product: Product,
  { countsFirstVariant = true } = {},
): ModifierSelection {
  const groups = modifierGroups(product.modifiers?.filter(({ group_name }) => group_name))
  const selection: ModifierSelection = {}
  for (const group of groups.filter(({ isCounted }) => !isCounted)) {
    const { name, max, options } = group
    const required = options.filter(({ is_required }) => is_required === true)
    const others = options.filter(
      (option) =>
        !required.includes(option) &&
        (!canBeEmpty(group) || (modifierPriceUsd(option) <= 0 && !takesAway(option))),
    )
    const room = Math.max(0, (max === Infinity ? 1 : max) - required.length)
    selection[name] = [...required, ...others.slice(0, room)].map(({ id }) => id)
  }
  const pricing = pricingGroup(product)
  if (pricing && isGivenAway(product, chosenLines(product, selection, 1))) {
    const first = pricing.options.find((option) => modifierPriceUsd(option) > 0)!
    Object.assign(selection, toggleOption(selection, pricing, first))
  }
  const variants = groups
    .filter(({ isCounted }) => isCounted)
    .flatMap((group) => group.options.map((option) => ({ group, option })))
    .filter(({ option }) => stockOf(option) > 0)
  const first = variants.find(({ option }) => option.is_required === true) ?? variants[0]
  return first && countsFirstVariant
    ? { ...selection, [first.group.name]: [first.option.id] }
    : selection
}

export interface ChosenLine {
  quantity: number
  modifiers: ProductModifier[]
}

/** The selection that made a line of the cart. */
export function selectionOfLine(
  product: Product,
  { quantity, modifiers }: ChosenLine,
): ModifierSelection {
  const selection: ModifierSelection = {}
  for (const { name, isCounted, options } of modifierGroups(product.modifiers)) {
    const chosen = options.filter(({ id }) => modifiers.some((other) => sameId(other.id, id)))
    selection[name] = isCounted
      ? Object.fromEntries(chosen.map(({ id }) => [id, quantity]))
      : chosen.map(({ id }) => id)
  }
  return selection
}

/** The lines that a selection puts into the cart: one, or one for each counted variant. */
export function chosenLines(
  { modifiers }: Product,
  selection: ModifierSelection,
  quantity: number,
): ChosenLine[] {
  const groups = modifierGroups(modifiers)
  const chosen = groups.flatMap((group) => (group.isCounted ? [] : chosenOf(selection, group)))
  const options = (modifiers ?? []).filter(({ id }) => chosen.some((other) => sameId(other, id)))
  const counted = groups.filter(({ isCounted }) => isCounted)
  if (counted.length === 0) return [{ quantity, modifiers: options }]
  return counted.flatMap((group) =>
    group.options
      .map((option) => ({
        quantity: chosenUnitsOf(selection, group, option),
        modifiers: [option, ...options],
      }))
      .filter((line) => line.quantity > 0),
  )
}

/**
 * The options that make the price of a product that has none of its own: where several groups cost
 * something, the dearest. Nobody buys coffee by its grinding alone. Where something must be paid for
 * anyway, what can be left out is an extra, however dear: the polish of a washed car.
 */
export function pricingGroup(product: Product): ModifierGroup | undefined {
  if (unitPriceUsd(product) > 0) return undefined
  const dearest = ({ options }: ModifierGroup) => Math.max(...options.map(modifierPriceUsd))
  const priced = modifierGroups(product.modifiers).filter((group) => dearest(group) > 0)
  // Options without a group are extras: a product opens with none of them.
  const alwaysPaid = priced.filter(
    (group) =>
      (group.isCounted || !canBeEmpty(group)) &&
      group.options.every((one) => one.group_name && modifierPriceUsd(one) > 0),
  )
  return (alwaysPaid.length > 0 ? alwaysPaid : priced).toSorted(
    (a, b) => dearest(b) - dearest(a),
  )[0]
}

/**
 * Whether the option that makes the price was left out of a choice. What costs nothing in the place of
 * one that does is free on purpose: a trial class beside the month.
 */
export function isGivenAway(product: Product, lines: readonly ChosenLine[]): boolean {
  const pricing = pricingGroup(product)
  if (!pricing) return false
  const isInstead = ({ id }: ProductModifier) =>
    pricing.max === 1 && pricing.options.some((one) => sameId(one.id, id))
  return lines.some(
    ({ modifiers }) => unitPriceUsd(product, modifiers) === 0 && !modifiers.some(isInstead),
  )
}

/** What the lines come to; the price of a unit is their average where variants differ in price. */
export function priceOfLines(
  product: Product,
  lines: readonly ChosenLine[],
  offer?: OfferPricing | null,
) {
  const units = lines.reduce((sum, { quantity }) => sum + quantity, 0)
  const cents = lines.reduce(
    (sum, { quantity, modifiers }) =>
      sum + toCents(unitPriceUsd(product, modifiers, offer)) * quantity,
    0,
  )
  return { units, totalUsd: cents / 100, unitUsd: units > 0 ? cents / units / 100 : 0 }
}
