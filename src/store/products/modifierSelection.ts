import { groupsOf } from '@/core/groups'
import { toCents, toNumber } from '@/core/numbers'
import { plainText } from '@/core/search'
import { listOf, sameId, type WireId } from '@/core/wire'
import type { OfferPricing } from '@/store/orders/cartRecords'
import type { Product, ProductModifier } from '@/store/records'
import { parseColorTag } from './colorNames'
import { modifierPriceUsd, unitPriceUsd } from './prices'

/**
 * The options chosen of each group, in the order of choosing; for counted variants, how many of each. A list
 * of counted variants is a proposal of one unit each, and goes as soon as a variant is counted.
 */
export type ModifierSelection = Record<string, WireId[] | Record<string, number>>

/**
 * What a group is to a buyer:
 * - `choice`: every buyer takes one, so one is chosen from the start;
 * - `extras`: optional, and chosen from the start only if free;
 * - `variants`: each has a stock of its own, and each unit sold is one of them;
 * - `price`: the product has no price of its own, so one of these must be chosen.
 */
type GroupKind = 'choice' | 'extras' | 'variants' | 'price'

export interface SoldGroup {
  name: string
  kind: GroupKind
  /** How many options may be chosen together. */
  max: number
  /** It has variants with a stock of their own: each option is counted, and makes a line of its own. */
  isCounted: boolean
  options: ProductModifier[]
}
type Group = Omit<SoldGroup, 'kind'>

type WithOptions = Pick<Product, 'modifiers' | 'price' | 'price_usdt'>

const groupsByName = ({ modifiers }: WithOptions): Group[] =>
  groupsOf(modifiers ?? [], ({ group_name }) => group_name || 'Extras').map(([name, options]) => {
    const limit = options[0]!.max_selection || 1
    const isCounted = options.some(({ tracks_stock }) => tracks_stock === true)
    return { name, max: limit < 0 ? Infinity : limit, isCounted, options }
  })

const isPaid = (option: ProductModifier): boolean => modifierPriceUsd(option) > 0

/** "Sin cebolla" takes something away, so it is chosen only on request. */
const takesAway = ({ name }: ProductModifier): boolean => /^\s*sin\s/i.test(name)

/** Whether the option asks for a form, a CV or an hour by its "#" keyword. A colour's "#" doesn't count. */
const hasCommand = ({ name }: ProductModifier): boolean =>
  /#\w/.test(name) && parseColorTag(name).color === null

const isNeeded = ({ options }: Group): boolean =>
  options.some((option) => option.is_required || hasCommand(option))

const isCalledExtras = (group: Group): boolean =>
  /^\s*(extras?|adicional(es)?|agregados?|toppings?)\b/.test(plainText(group.name)) &&
  !group.isCounted &&
  !isNeeded(group)

function kindOf(group: Group): GroupKind {
  const { max, options, isCounted } = group
  if (isCounted) return 'variants'
  const isOnePaidExtra = options.length === 1 && options.every(isPaid) && !isNeeded(group)
  return max !== 1 || isCalledExtras(group) || options.every(takesAway) || isOnePaidExtra
    ? 'extras'
    : 'choice'
}

/**
 * The group that makes the price of a product without one: the dearest of those that always cost something. A
 * group that can be left out counts only if there is no such group.
 */
function pricingOf(product: WithOptions, groups: readonly Group[]): Group | undefined {
  if (unitPriceUsd(product) > 0) return undefined
  const priced = groups.filter((group) => group.options.some(isPaid) && !isCalledExtras(group))
  const alwaysPaid = priced.filter(
    (group) => kindOf(group) !== 'extras' && group.options.every(isPaid),
  )
  const dearest = ({ options }: Group) => Math.max(...options.map(modifierPriceUsd))
  return (alwaysPaid.length > 0 ? alwaysPaid : priced).toSorted(
    (a, b) => dearest(b) - dearest(a),
  )[0]
}

/**
 * A product's groups, each with what it is to a buyer. Owners type only names, prices and a maximum; the kind
 * that follows from them is decided here for all screens and the back end.
 */
export function modifierGroups(product: WithOptions): SoldGroup[] {
  const groups = groupsByName(product)
  const pricing = pricingOf(product, groups)
  return groups.map((group) => ({ ...group, kind: group === pricing ? 'price' : kindOf(group) }))
}

/** The group that makes the price of a product without one of its own. */
export const pricingGroup = (product: WithOptions): SoldGroup | undefined =>
  modifierGroups(product).find(({ kind }) => kind === 'price')

export const chosenOf = (selection: ModifierSelection, { name }: SoldGroup): WireId[] => {
  const value = selection[name]
  return listOf(value)
}

const countsOf = (selection: ModifierSelection, { name }: SoldGroup) => {
  const value = selection[name] ?? {}
  return Array.isArray(value) ? Object.fromEntries(value.map((id) => [id, 1])) : value
}
export const chosenUnitsOf = (
  selection: ModifierSelection,
  group: SoldGroup,
  { id }: ProductModifier,
): number => countsOf(selection, group)[id] ?? 0

/** How many there are of a variant; `Infinity` where it isn't counted. */
export const stockOf = ({ tracks_stock, modifier_stock }: ProductModifier): number =>
  tracks_stock ? Math.max(0, toNumber(modifier_stock)) : Infinity

/** Chooses an option or takes it back, unless one must be chosen. In a full group the oldest choice goes. */
export function toggleOption(
  selection: ModifierSelection,
  group: SoldGroup,
  { id }: ProductModifier,
): ModifierSelection {
  const chosen = chosenOf(selection, group)
  const isChosen = chosen.some((other) => sameId(other, id))
  if (isChosen && group.max === 1 && group.kind !== 'extras') return selection
  const others = chosen.filter((other) => !sameId(other, id))
  return { ...selection, [group.name]: isChosen ? others : [...others, id].slice(-group.max) }
}

/** Counts a variant up or down, within its stock. Proposals go, in all groups. */
export function countVariant(
  selection: ModifierSelection,
  group: SoldGroup,
  option: ProductModifier,
  by: number,
  groups: readonly SoldGroup[] = [group],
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

/** The options chosen from the start: required ones, then others while there is room, but no paid extras. */
function chosenAtFirst({ kind, max, options }: SoldGroup): ProductModifier[] {
  const required = options.filter(({ is_required }) => is_required === true)
  const others = options.filter((option) => !required.includes(option))
  const free = others.filter((option) => !isPaid(option))
  const extras = free.filter((option) => !takesAway(option))
  const wanted = {
    choice: [...free, ...others],
    extras,
    variants: [],
    price: max === 1 ? others : [...others.filter(isPaid).slice(0, 1), ...extras],
  }
  const room = Math.max(0, (max === Infinity ? 1 : max) - required.length)
  return [...required, ...wanted[kind].slice(0, room)]
}

/**
 * What is chosen when a product opens. One counted variant is proposed, so that the dialog shows what one press
 * adds; a trip with several travellers proposes as many units.
 */
export function defaultModifierSelection(
  product: Product,
  { countsFirstVariant = true, units = 1 } = {},
): ModifierSelection {
  const modifiers = product.modifiers?.filter(({ group_name }) => group_name)
  const groups = modifierGroups({ ...product, modifiers })
  const selection: ModifierSelection = Object.fromEntries(
    groups
      .filter(({ isCounted }) => !isCounted)
      .map((group) => [group.name, chosenAtFirst(group).map(({ id }) => id)]),
  )
  const variants = groups
    .filter(({ isCounted }) => isCounted)
    .flatMap((group) => group.options.map((option) => ({ group, option })))
    .filter(({ option }) => stockOf(option) > 0)
  const first = variants.find(({ option }) => option.is_required === true) ?? variants[0]
  if (!first || !countsFirstVariant) return selection
  const { id } = first.option
  const proposed = units > 1 ? { [id]: Math.min(units, stockOf(first.option)) } : [id]
  return { ...selection, [first.group.name]: proposed }
}

/** An earlier choice; undefined if the store no longer offers one of its options. */
export function stillOffered(
  product: Product,
  selection: ModifierSelection | undefined,
): ModifierSelection | undefined {
  const groups = modifierGroups(product)
  const isWhole = Object.entries(selection ?? {}).every(([name, chosen]) => {
    const options = groups.find((group) => group.name === name)?.options
    const ids = Array.isArray(chosen) ? chosen : Object.keys(chosen)
    return ids.every((id) => options?.some((option) => sameId(option.id, id)))
  })
  return isWhole ? selection : undefined
}

export interface ChosenLine {
  quantity: number
  modifiers: ProductModifier[]
}

/** The selection from which a line of the cart was made. */
export function selectionOfLine(
  product: Product,
  { quantity, modifiers }: ChosenLine,
): ModifierSelection {
  const selection: ModifierSelection = {}
  for (const { name, isCounted, options } of modifierGroups(product)) {
    const chosen = options.filter(({ id }) => modifiers.some((other) => sameId(other.id, id)))
    selection[name] = isCounted
      ? Object.fromEntries(chosen.map(({ id }) => [id, quantity]))
      : chosen.map(({ id }) => id)
  }
  return selection
}

/** The lines that a selection puts into the cart: one, or one for each counted variant. */
export function chosenLines(
  product: Product,
  selection: ModifierSelection,
  quantity: number,
): ChosenLine[] {
  const groups = modifierGroups(product)
  const chosen = groups.flatMap((group) => (group.isCounted ? [] : chosenOf(selection, group)))
  const options = (product.modifiers ?? []).filter(({ id }) =>
    chosen.some((other) => sameId(other, id)),
  )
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
 * Whether a choice leaves out the option that makes the price. A free option in its place is meant to be free:
 * a trial class instead of the month.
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

/** Whether a product's only prices are those of extras, and none was chosen. */
export const isFreeWithoutExtras = (product: Product, lines: readonly ChosenLine[]): boolean =>
  (product.modifiers ?? []).some(isPaid) &&
  !pricingGroup(product) &&
  lines.some(({ modifiers }) => unitPriceUsd(product, modifiers) === 0)

/** The sum of the lines. Where variants differ in price, the price of a unit is their average. */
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
