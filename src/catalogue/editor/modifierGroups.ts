import { positive, toCents, toNumber } from '@/core/numbers'
import { decimalOf, wholeNumberOf } from '@/core/typedNumbers'
import { sameId, type WireId } from '@/core/wire'
import type { Product, ProductModifier } from '@/store/records'
import { amountOfProduct } from '@/store/stock/stockUnits'
import { quantityIn, typedQuantity } from '../inventory/quantities'
import type { SavedGroup, SavedOption } from '../records'

/** An option as typed. */
export interface ModifierOption {
  id: WireId
  name: string
  linked_product_id: string
  linked_product_qty: string
  linked_product_unit: string
  priceAdjustmentUsdt: string
  priceAdjustmentFires: string
  modifier_stock: string
  /** The option as the editor read it. A field that still holds the same wasn't edited. */
  read?: Partial<ModifierOption>
  /** The owner has typed the dollar price, so no proposal replaces it. */
  isPriceTyped?: boolean
}

export interface ModifierGroup {
  id: string
  groupName: string
  maxSelection: string
  tracks_stock: boolean
  color: string
  options: ModifierOption[]
  read?: Partial<ModifierGroup>
}

export const idAfter = (siblings: readonly unknown[]) => `${Date.now()}_${siblings.length}`

export const newOption = (id: string): ModifierOption => ({
  id,
  name: '',
  linked_product_id: '',
  linked_product_qty: '1',
  linked_product_unit: 'unit',
  priceAdjustmentUsdt: '',
  priceAdjustmentFires: '',
  modifier_stock: '',
})

export const newGroup = (id: string): ModifierGroup => ({
  id,
  groupName: '',
  maxSelection: '1',
  tracks_stock: false,
  color: '#00E5FF',
  options: [newOption(`${id}_0`)],
})

const priceText = (value: unknown) => String(toNumber(value) || '')
const atLeastOne = (text: unknown) => Math.max(1, wholeNumberOf(text))

const asRead = <Row extends { read?: Partial<Row> }>(row: Row): Row => ({ ...row, read: row })

const optionOf = (row: ProductModifier, fallbackId: string): ModifierOption => ({
  id: row.id ?? fallbackId,
  name: row.name ?? '',
  linked_product_id: String(row.linked_product_id ?? ''),
  linked_product_qty: typedQuantity(row.linked_product_qty) || '1',
  linked_product_unit: row.linked_product_unit || 'unit',
  // Older rows have their price in another field; without it, 0 would be saved.
  priceAdjustmentUsdt: priceText(row.price_adjustment_usdt ?? row.price_adjustment),
  priceAdjustmentFires: priceText(row.price_adjustment_fires),
  modifier_stock: String(toNumber(row.modifier_stock)),
})

/** Groups a product's flat rows. The first row of a group sets the rules for the whole group. */
export function groupsOf(rows: Product['modifiers']): ModifierGroup[] {
  const groups = new Map<string, ModifierGroup>()
  for (const row of rows ?? []) {
    const name = row?.group_name?.trim()
    if (!name) continue
    const group = groups.get(name) ?? {
      ...asRead({
        ...newGroup(name),
        groupName: name,
        maxSelection: String(atLeastOne(row.max_selection)),
        tracks_stock: Boolean(row.tracks_stock),
      }),
      options: [],
    }
    group.options.push(asRead(optionOf(row, `${name}_${group.options.length}`)))
    groups.set(name, group)
  }
  return [...groups.values()]
}

/** The amount of the linked product. Pieces are rounded to whole ones. */
export function quantityOf({ linked_product_qty, linked_product_unit: unit }: ModifierOption) {
  const quantity = positive(quantityIn(linked_product_qty, unit)) ?? 1
  return unit.toLowerCase() === 'unit' ? Math.max(1, Math.round(quantity)) : quantity
}

/** Whether an option has a price or a stock, but no name: it wouldn't be saved. */
export const lacksName = (option: ModifierOption, { tracks_stock }: ModifierGroup): boolean =>
  !option.name.trim() &&
  [
    option.priceAdjustmentUsdt,
    option.priceAdjustmentFires,
    tracks_stock && option.modifier_stock,
  ].some((typed) => typed && decimalOf(typed) > 0)

function savedOption(option: ModifierOption, maxSelection: number): SavedOption {
  const linked = option.linked_product_id.trim() || null
  return {
    id: (typeof option.id === 'string' && option.id.trim()) || null,
    name: option.name.trim(),
    linked_product_id: linked,
    linked_product_qty: linked ? quantityOf(option) : 1,
    linked_product_unit: linked && (option.linked_product_unit.trim() || 'unit'),
    priceAdjustmentUsdt: Math.max(0, decimalOf(option.priceAdjustmentUsdt)),
    priceAdjustmentFires: Math.max(0, decimalOf(option.priceAdjustmentFires)),
    maxSelection,
    modifier_stock: option.modifier_stock || '0',
  }
}

/** The groups as they are saved, without nameless options and empty groups. */
export const savedGroups = (groups: readonly ModifierGroup[]): SavedGroup[] =>
  groups
    .map((group) => ({
      groupName: group.groupName.trim(),
      maxSelection: atLeastOne(group.maxSelection),
      tracks_stock: group.tracks_stock,
      color: group.color.trim() || null,
      options: group.options
        .map((option) => savedOption(option, atLeastOne(group.maxSelection)))
        .filter(({ name }) => name),
    }))
    .filter(({ groupName, options }) => groupName && options.length > 0)

/** An edited row with today's values in the fields that weren't edited. */
function overToday<Row extends { read?: Partial<Row> }>(edited: Row, today?: Row): Row {
  const fields = Object.keys(edited.read ?? {}) as (keyof Row)[]
  const untouched = fields.filter((field) => edited[field] === edited.read?.[field])
  return today
    ? { ...edited, ...Object.fromEntries(untouched.map((field) => [field, today[field]])) }
    : edited
}

/**
 * Edited groups laid over the product's rows of today, which sales and colleagues may have changed. Options
 * that aren't among the `known` rows were added since, and stay.
 */
export function withRowsOf(
  rows: Product['modifiers'],
  groups: readonly ModifierGroup[],
  known = rows,
): ModifierGroup[] {
  const today = groupsOf(rows)
  const optionsOf = (some: readonly ModifierGroup[]) => some.flatMap(({ options }) => options)
  const seen = new Set(optionsOf([...groupsOf(known), ...groups]).map(({ id }) => String(id)))
  // A new option may be stored already, if the answer to its first saving got lost. It must not be added twice.
  const isSentAgain = ({ groupName }: ModifierGroup, { name }: ModifierOption) =>
    optionsOf(groups.filter((group) => group.groupName.trim() === groupName)).some(
      (typed) => !typed.read && typed.name.trim() === name,
    )
  const newIn = (group?: ModifierGroup) =>
    group?.options.filter((one) => !seen.has(String(one.id)) && !isSentAgain(group, one)) ?? []
  const edited = groups.map((group) => {
    const stored = today.find(({ id }) => id === group.id)
    const options = group.options.map((option) =>
      overToday(
        option,
        optionsOf(today).find(({ id }) => sameId(id, option.id)),
      ),
    )
    return { ...overToday(group, stored), options: [...options, ...newIn(stored)] }
  })
  const added = today
    .filter((group) => !groups.some(({ id }) => id === group.id))
    .map((group) => ({ ...group, options: newIn(group) }))
  return [...edited, ...added.filter(({ options }) => options.length > 0)]
}

/** The stock of all counted variants together; null if no group is counted. */
export function variantStock(groups: readonly ModifierGroup[]): number | null {
  const counted = groups.filter(({ tracks_stock }) => tracks_stock)
  if (counted.length === 0) return null
  return counted
    .flatMap(({ options }) => options)
    .reduce((sum, { modifier_stock }) => sum + Math.max(0, decimalOf(modifier_stock)), 0)
}

/** What is typed after an "@" in an option's name; null without one. */
export const mentionIn = (name: string): string | null =>
  /(?:^|\s)@([^@]*)$/.exec(name)?.[1] ?? null

/** The price of an option's amount of its linked product: 50 g at $8 a kilogram are $0.40. */
const linkedPrice = (option: ModifierOption, { price_usdt, unit }: Product) =>
  toNumber(price_usdt) * amountOfProduct(quantityOf(option), option.linked_product_unit, unit)

/** Proposes the linked product's price for the quantity, unless the option has a price of its own. */
function withProposedPrice(next: ModifierOption, before: ModifierOption, product?: Product) {
  const unitPrice = toNumber(product?.price_usdt)
  if (!product || unitPrice <= 0) return next
  const held = decimalOf(before.priceAdjustmentUsdt)
  const wasProposed =
    !before.isPriceTyped &&
    [unitPrice, linkedPrice(before, product)].some((price) => Math.abs(price - held) < 1e-6)
  if (held !== 0 && !wasProposed) return next
  const price = Number(linkedPrice(next, product).toFixed(6))
  return { ...next, priceAdjustmentUsdt: String(price), isPriceTyped: false }
}

export function linkedTo(option: ModifierOption, product: Product): ModifierOption {
  const next = {
    ...option,
    name: product.name,
    linked_product_id: String(product.id),
    priceAdjustmentFires: priceText(decimalOf(option.priceAdjustmentFires) || product.price_fires),
  }
  return withProposedPrice(next, option, product)
}

/** The option with another quantity or unit of the linked product. */
export const withAmount = (
  option: ModifierOption,
  amount: Partial<Pick<ModifierOption, 'linked_product_qty' | 'linked_product_unit'>>,
  linked?: Product,
) => withProposedPrice({ ...option, ...amount }, option, linked)

/**
 * The groups after a product's price has changed: options that cost exactly their share of the old price get
 * their share of the new one. Null if there are none. Free options stay free.
 */
export function atNewPrice(
  groups: readonly ModifierGroup[],
  before: Product,
  price_usdt: number,
): ModifierGroup[] | null {
  const after = { ...before, price_usdt }
  const follows = (option: ModifierOption) => {
    const cost = toCents(linkedPrice(option, before))
    return (
      sameId(option.linked_product_id, before.id) &&
      cost > 0 &&
      cost === toCents(decimalOf(option.priceAdjustmentUsdt)) &&
      cost !== toCents(linkedPrice(option, after))
    )
  }
  if (!groups.some(({ options }) => options.some(follows))) return null
  const priced = (option: ModifierOption) =>
    follows(option)
      ? { ...option, priceAdjustmentUsdt: String(toCents(linkedPrice(option, after)) / 100) }
      : option
  return groups.map((group) => ({ ...group, options: group.options.map(priced) }))
}
