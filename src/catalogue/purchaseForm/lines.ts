import { positive, randomId, toNumber } from '@/core/numbers'
import type { Product } from '@/store/records'
import type { Ingredient } from '@/store/stock/inventoryRecords'
import { countedIn, tidyQuantity } from '@/store/stock/stockUnits'
import { isCountedByVariants, quantityIn } from '../inventory/quantities'

/** How many of one option were bought. Without a cost of its own it has the line's. */
export interface BoughtOption {
  qty: string
  cost: string
  price: string
}

export interface NewOptionDraft extends BoughtOption {
  key: string
  name: string
}

export interface NewModifierGroupDraft {
  key: string
  groupName: string
  options: NewOptionDraft[]
}

/** One line of the form, with its figures as they were typed. */
export interface PurchaseInvoiceLine {
  /** An answer finds its line by it, also when lines above were removed meanwhile. */
  key: string
  kind: 'product' | 'ingredient'
  /** The line is linked once it has one of these two. */
  product: Product | null
  ingredient: Ingredient | null
  searchTerm: string
  sku: string
  description: string
  /** With the unit "paquete", quantity and costs are those of whole packages. */
  quantity: string
  unit: string
  unitsPerPackage: string
  unitCost: string
  unitCostVES: string
  /** That cost is exact; the other field only shows it rounded. */
  lastEditedCurrency: 'usd' | 'ves' | null
  taxRate: string
  /** By the id of the product's option. */
  selectedModifiers: Record<string, BoughtOption>
  newModifiersDraft: NewModifierGroupDraft[]
  salePriceUSD: string
  priceMode: 'fixed' | 'markup'
  markupPercent: string
  imageUrlDraft: string
}

export type LinePatch = Partial<PurchaseInvoiceLine>

/** With its SKU: the next goods that are typed would be sold under that of the last. */
export const UNLINKED = {
  product: null,
  ingredient: null,
  searchTerm: '',
  sku: '',
  selectedModifiers: {},
}
export const NOT_BOUGHT: BoughtOption = { qty: '', cost: '', price: '' }

export const emptyItem = (): PurchaseInvoiceLine => ({
  ...UNLINKED,
  key: randomId(),
  kind: 'product',
  description: '',
  quantity: '',
  unit: '',
  unitsPerPackage: '',
  unitCost: '',
  unitCostVES: '',
  lastEditedCurrency: null,
  taxRate: '0',
  newModifiersDraft: [],
  salePriceUSD: '',
  priceMode: 'fixed',
  markupPercent: '',
  imageUrlDraft: '',
})

export const emptyOption = (): NewOptionDraft => ({ ...NOT_BOUGHT, key: randomId(), name: '' })
export const emptyGroup = (): NewModifierGroupDraft => ({
  key: randomId(),
  groupName: '',
  options: [emptyOption()],
})

/** How much was bought, in the line's unit: of the line itself, or of one of its options. */
export const quantityOf = (line: PurchaseInvoiceLine, option?: BoughtOption) =>
  toNumber(quantityIn(option ? option.qty : line.quantity, line.unit))

/** The options of which some were bought, known and new ones. */
export const boughtOptionsOf = (line: PurchaseInvoiceLine): BoughtOption[] =>
  [
    ...Object.values(line.selectedModifiers),
    ...line.newModifiersDraft.flatMap(({ options }) => options),
  ].filter((option) => quantityOf(line, option) > 0)

/** Of a product that is counted by variant, nobody could buy what raises the stock of none. */
export const lacksVariants = (line: PurchaseInvoiceLine): boolean =>
  isCountedByVariants(line.product) && quantityOf(line) > 0 && boughtOptionsOf(line).length === 0

/**
 * What is registered in place of the line's own quantity, which no longer counts once any option has
 * one; null where both say the same.
 */
export function countedByOptions(line: PurchaseInvoiceLine): number | null {
  const options = boughtOptionsOf(line)
  const sum = tidyQuantity(options.reduce((all, option) => all + quantityOf(line, option), 0))
  const own = quantityOf(line)
  return options.length > 0 && own > 0 && sum !== own ? sum : null
}

export const hasContent = (line: PurchaseInvoiceLine) =>
  Boolean(line.product ?? line.ingredient ?? line.searchTerm.trim()) ||
  [quantityOf(line), line.unitCost, line.unitCostVES].some(positive)

export const patched = <Row extends { key: string }>(
  rows: Row[],
  key: string,
  patch: Partial<Row>,
) => rows.map((row) => (row.key === key ? { ...row, ...patch } : row))
export const without = <Row extends { key: string }>(rows: Row[], key: string) =>
  rows.filter((row) => row.key !== key)

/** What a pass over the lines has changed, laid over those that stand by now. */
export const withChangesOf = (
  now: PurchaseInvoiceLine[],
  before: readonly PurchaseInvoiceLine[],
  after: readonly PurchaseInvoiceLine[],
) =>
  now.map((line) => {
    const place = before.findIndex(({ key }) => key === line.key)
    const [old, next] = [before[place], after[place]]
    if (!old || !next || old === next) return line
    const fields = Object.keys(next) as (keyof PurchaseInvoiceLine)[]
    const changed = fields.filter((field) => next[field] !== old[field])
    return { ...line, ...Object.fromEntries(changed.map((field) => [field, next[field]])) }
  })

export const LINE_UNITS = [
  { value: 'unit', label: 'Unid', words: [] },
  { value: 'paquete', label: 'Paq', words: ['paquete', 'paquetes', 'pack', 'package'] },
  { value: 'kg', label: 'kg', words: ['kilogramo', 'kilogramos', 'kg'] },
  { value: 'g', label: 'g', words: ['gramo', 'gramos', 'g'] },
  { value: 'L', label: 'L', words: ['litro', 'litros', 'l'] },
  { value: 'ml', label: 'ml', words: ['mililitro', 'mililitros', 'ml'] },
]

export function normalizeUnit(text: string | null | undefined): string {
  const word = text?.trim().toLowerCase()
  return LINE_UNITS.find(({ words }) => words.some((known) => known === word))?.value ?? 'unit'
}

export const isInPackages = ({ unit }: PurchaseInvoiceLine) => unit === 'paquete'
/** In what the goods are counted: a package of cheese may hold 0.4 kg. */
export const goodsUnitOf = (line: PurchaseInvoiceLine) => {
  const { product, ingredient, unit } = line
  return product && !isInPackages(line)
    ? countedIn(product.unit, unit)
    : (product ?? ingredient)?.unit
}
export const packageSizeOf = (line: PurchaseInvoiceLine) =>
  positive(quantityIn(line.unitsPerPackage, goodsUnitOf(line)))
export const unitsPerPackageOf = (line: PurchaseInvoiceLine) =>
  (isInPackages(line) && packageSizeOf(line)) || 1
/** Packages are unpacked: stock counts their units. */
export const stockUnitOf = (line: PurchaseInvoiceLine) =>
  (!isInPackages(line) && line.unit) || 'unit'

/** A new option is worth creating once it has a name and any figure. */
export const isWorthCreating = ({ name, qty, cost, price }: NewOptionDraft) =>
  name.trim() !== '' &&
  [quantityIn(qty, null), cost, price].some((figure) => toNumber(figure) !== 0)

/** A group that was only opened brings no options: it would switch on those that its product has off. */
export const hasNewOptions = ({ newModifiersDraft }: PurchaseInvoiceLine) =>
  newModifiersDraft.some(
    ({ groupName, options }) => groupName.trim() !== '' && options.some(isWorthCreating),
  )
