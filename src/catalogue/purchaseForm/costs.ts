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

/** Bolívars per dollar; null while none is known. */
export type Rate = number | null

export interface Money {
  usd: number
  ves: number
}

export interface Taxes {
  taxMode: 'per_line' | 'global'
  globalTaxRate: string
}

/** A cost typed in one currency, and what the field of the other then shows. */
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
  // Bolívars that were typed before the rate was known have no dollars beside them.
  const isInBolivars = line.lastEditedCurrency === 'ves' || (rate && !line.unitCost)
  if (!isInBolivars) return ofDollars(toNumber(line.unitCost), rate)
  const ves = toNumber(line.unitCostVES)
  return { usd: rate ? ves / rate : 0, ves }
}

/** What the fields of a line's cost show: the currency in which it wasn't typed follows the rate. */
export function shownCosts(line: PurchaseInvoiceLine, rate: Rate): Record<keyof Money, string> {
  const { unitCost, unitCostVES, lastEditedCurrency: typed } = line
  const { usd, ves } = resolveUnitCosts(line, rate)
  return {
    usd: rate && typed === 'ves' ? usd.toFixed(2) : unitCost,
    ves: rate && typed === 'usd' ? ves.toFixed(2) : unitCostVES,
  }
}

/** Before VAT, of what the goods are counted and sold by: not of a package, nor of a gram of cheese. */
export const costOfOneUnit = (line: PurchaseInvoiceLine, rate: Rate): number =>
  resolveUnitCosts(line, rate).usd /
  convertQuantity(unitsPerPackageOf(line), line.unit, goodsUnitOf(line))

/** An invoice holds no goods without a cost, so those never reach the stock. */
export const lacksCost = (line: PurchaseInvoiceLine, rate: Rate): boolean =>
  (quantityOf(line) > 0 || boughtOptionsOf(line).length > 0) &&
  resolveUnitCosts(line, rate).usd <= 0

/** A cost in bolívars is a long fraction of dollars; a price has cents, and at least one. */
export function priceOfNew(line: PurchaseInvoiceLine, rate: Rate): number {
  const cost = costOfOneUnit(line, rate)
  return cost > 0 ? Math.max(1, toCents(cost)) / 100 : 0
}

/** At what the shop offers a line's goods while nobody has priced them: new ones at their cost. */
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

/** Before VAT: the line's own quantity, or that of one of its options. */
export function costOf(line: PurchaseInvoiceLine, rate: Rate, option?: BoughtOption): Money {
  const own = positive(option?.cost)
  const each = own ? ofDollars(own, rate) : resolveUnitCosts(line, rate)
  return times(each, quantityOf(line, option))
}

/** Once any option has a quantity, the line's own no longer counts. */
export function calculateLineSubtotal(line: PurchaseInvoiceLine, rate: Rate): Money {
  const options = boughtOptionsOf(line)
  return options.length > 0
    ? sum(options.map((option) => costOf(line, rate, option)))
    : costOf(line, rate)
}

/** As a fraction: 0.16. */
export const vatOf = (line: PurchaseInvoiceLine, { taxMode, globalTaxRate }: Taxes) =>
  toNumber(taxMode === 'global' ? globalTaxRate : line.taxRate) / 100

export function totalsOf(invoice: Taxes & { lines: PurchaseInvoiceLine[] }, rate: Rate) {
  const subtotals = invoice.lines.map((line) => calculateLineSubtotal(line, rate))
  const subtotal = sum(subtotals)
  const tax = sum(invoice.lines.map((line, at) => times(subtotals[at]!, vatOf(line, invoice))))
  return { subtotal, tax, total: sum([subtotal, tax]) }
}
