import { positive, toCents, toNumber } from '@/core/numbers'
import { convertQuantity } from '@/store/stock/stockUnits'
import {
  type BoughtOption,
  boughtOptionsOf,
  goodsUnitOf,
  type LinePatch,
  type PurchaseInvoiceLine,
  quantityOf,
  unitsPerPackageOf,
} from './lines'

/** Bolívares per dollar; null while unknown. */
export type Rate = number | null

export interface Money {
  usd: number
  ves: number
}

export interface Taxes {
  taxMode: 'per_line' | 'global'
  globalTaxRate: string
}

/** The cost as typed in one currency, with the other field's value worked out. */
export function typedCost(currency: keyof Money, text: string, rate: Rate): LinePatch {
  if (!rate) return currency === 'usd' ? { unitCost: text } : { unitCostVES: text }
  const cost = toNumber(text, null)
  if (cost === null) return { unitCost: '', unitCostVES: '', lastEditedCurrency: null }
  return currency === 'usd'
    ? { unitCost: text, unitCostVES: (cost * rate).toFixed(2), lastEditedCurrency: 'usd' }
    : { unitCost: (cost / rate).toFixed(2), unitCostVES: text, lastEditedCurrency: 'ves' }
}

const ofDollars = (usd: number, rate: Rate): Money => ({ usd, ves: usd * (rate ?? 0) })

export function resolveUnitCosts(line: PurchaseInvoiceLine, rate: Rate): Money {
  // Bolívares may have been typed before the rate was known; then there is no cost in dollars.
  const isInBolivars = line.lastEditedCurrency === 'ves' || (rate && !line.unitCost)
  if (!isInBolivars) return ofDollars(toNumber(line.unitCost), rate)
  const ves = toNumber(line.unitCostVES)
  return { usd: rate ? ves / rate : 0, ves }
}

/** What the cost fields show. The currency that wasn't typed follows the rate. */
export function shownCosts(line: PurchaseInvoiceLine, rate: Rate): Record<keyof Money, string> {
  const { unitCost, unitCostVES, lastEditedCurrency: typed } = line
  const { usd, ves } = resolveUnitCosts(line, rate)
  return {
    usd: rate && typed === 'ves' ? usd.toFixed(2) : unitCost,
    ves: rate && typed === 'usd' ? ves.toFixed(2) : unitCostVES,
  }
}

/** The cost before VAT of one unit in which the goods are counted: a kilogram, not a package or a gram. */
export const costOfOneUnit = (line: PurchaseInvoiceLine, rate: Rate): number =>
  resolveUnitCosts(line, rate).usd /
  convertQuantity(unitsPerPackageOf(line), line.unit, goodsUnitOf(line))

/** Whether goods lack a cost: an invoice can't hold them, so they wouldn't reach the stock. */
export const lacksCost = (line: PurchaseInvoiceLine, rate: Rate): boolean =>
  (quantityOf(line) > 0 || boughtOptionsOf(line).length > 0) &&
  resolveUnitCosts(line, rate).usd <= 0

/** The first price of a new product: its cost in whole cents, at least one. */
export function priceOfNew(line: PurchaseInvoiceLine, rate: Rate): number {
  const cost = costOfOneUnit(line, rate)
  return cost > 0 ? Math.max(1, toCents(cost)) / 100 : 0
}

/** The price at which the shop offers goods that the invoice gives none; new products cost what was paid. */
export function offeredUnpricedAt(line: PurchaseInvoiceLine, rate: Rate): number | null {
  const { kind, product, searchTerm, salePriceUSD } = line
  const isBought = quantityOf(line) > 0 && resolveUnitCosts(line, rate).usd > 0
  if (kind !== 'product' || !searchTerm.trim() || !isBought || positive(salePriceUSD)) return null
  if (!product) return priceOfNew(line, rate)
  const options = product.modifiers?.map((option) => option.price_adjustment_usdt) ?? []
  return [product.price_usdt, product.price_fires, ...options].some(positive) ? null : 0
}

const times = ({ usd, ves }: Money, factor: number) => ({ usd: usd * factor, ves: ves * factor })
const sum = (amounts: Money[]) =>
  amounts.reduce((a, b) => ({ usd: a.usd + b.usd, ves: a.ves + b.ves }), { usd: 0, ves: 0 })

/** The cost before VAT of the line's own quantity, or of one of its options. */
export function costOf(line: PurchaseInvoiceLine, rate: Rate, option?: BoughtOption): Money {
  const own = positive(option?.cost)
  const each = own ? ofDollars(own, rate) : resolveUnitCosts(line, rate)
  return times(each, quantityOf(line, option))
}

/** The line's cost before VAT. Once an option has a quantity, the line's own doesn't count. */
export function calculateLineSubtotal(line: PurchaseInvoiceLine, rate: Rate): Money {
  const options = boughtOptionsOf(line)
  return options.length > 0
    ? sum(options.map((option) => costOf(line, rate, option)))
    : costOf(line, rate)
}

/** The VAT as a fraction: 0.16. */
export const vatOf = (line: PurchaseInvoiceLine, { taxMode, globalTaxRate }: Taxes) =>
  toNumber(taxMode === 'global' ? globalTaxRate : line.taxRate) / 100

export function totalsOf(invoice: Taxes & { lines: PurchaseInvoiceLine[] }, rate: Rate) {
  const subtotals = invoice.lines.map((line) => calculateLineSubtotal(line, rate))
  const subtotal = sum(subtotals)
  const tax = sum(invoice.lines.map((line, at) => times(subtotals[at]!, vatOf(line, invoice))))
  return { subtotal, tax, total: sum([subtotal, tax]) }
}
