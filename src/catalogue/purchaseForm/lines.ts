import { positive, randomId, toNumber } from '@/core/numbers'
import type { Product } from '@/store/records'
import type { Ingredient } from '@/store/stock/inventoryRecords'
import { countedIn, tidyQuantity } from '@/store/stock/stockUnits'
import { isCountedByVariants, quantityIn } from '../inventory/quantities'

/** One option of a line and how many were bought. Without a cost of its own it has the line's. */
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

/** One line of the form, with its figures as typed. */
export interface PurchaseInvoiceLine {
  /** Finds the line when an answer comes, even if lines above it were removed. */
  key: string
  kind: 'product' | 'ingredient'
  /** A linked line has one of these two. */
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
  /** The currency in which the cost was typed: that field is exact, the other is rounded. */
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

/** The SKU goes too, so that the next goods in this line don't get that of the last. */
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

/** Whether a product counted by variants lacks them: the bought quantity couldn't be sold. */
export const lacksVariants = (line: PurchaseInvoiceLine): boolean =>
  isCountedByVariants(line.product) && quantityOf(line) > 0 && boughtOptionsOf(line).length === 0

/** The sum of the options' quantities, which counts instead of the line's own; null if both agree. */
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

/** Lays the changes between `before` and `after` over the lines as they are now. */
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
/** The unit in which the goods are counted. A package may hold 0.4 kg of cheese. */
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
/** The unit of a new product. Packages are unpacked, and their pieces counted. */
export const stockUnitOf = (line: PurchaseInvoiceLine) =>
  (!isInPackages(line) && line.unit) || 'unit'

/** Whether a new option has a name and any figure: only then is it created. */
export const isWorthCreating = ({ name, qty, cost, price }: NewOptionDraft) =>
  name.trim() !== '' &&
  [quantityIn(qty, null), cost, price].some((figure) => toNumber(figure) !== 0)

/** Whether new options would be created. A group that was only opened must not switch options on. */
export const hasNewOptions = ({ newModifiersDraft }: PurchaseInvoiceLine) =>
  newModifiersDraft.some(
    ({ groupName, options }) => groupName.trim() !== '' && options.some(isWorthCreating),
  )
