import { formatUsd } from '@/core/format'
import { positive, toCents } from '@/core/numbers'
import { plainText } from '@/core/search'
import type { Product } from '@/store/records'
import { isCountedByVariants } from '../inventory/quantities'
import type { ProductImport, ProductImportRow } from '../records'
import { writtenStock } from './productsCsv'

interface Match {
  row: ProductImportRow
  /** The stored product that the row means; undefined for a new one. */
  product: Product | undefined
  /** Stored products that a new one would duplicate. */
  alike: Product[]
}

type Choice = Pick<ProductImport, 'strategy'> & { keepsStock: boolean }

/** What the preview of a file's first lines doesn't show. */
type Warning =
  | 'recounted'
  /** The stock is the sum of the variants', which the file doesn't have. */
  | 'byVariants'
  | 'unpriced'
  | 'unstocked'
  | 'doubled'
  /** The product has the name of another, so that staff can't tell them apart at the till. */
  | 'namesakes'

/** What the import does with a row. */
interface Verdict {
  sent: ProductImportRow
  warnings: Warning[]
}

const nameOf = ({ name }: ProductImportRow | Product) => plainText(name?.trim() ?? '')

/** A code without leading zeros, as a spreadsheet turns "000106" into 106. */
const bareCode = (sku: string | null | undefined) => sku?.replace(/^0+(?=\d)/, '')

/** Products with different codes are different, even with the same name. */
const haveOtherCodes = (row: ProductImportRow, { sku }: Product) =>
  Boolean(row.sku && sku && bareCode(row.sku) !== bareCode(sku))

/**
 * Finds the stored product that each row means: by id or code, else by its name, if only one product and
 * one row have it. `alike` are the products that the row would duplicate.
 */
function matched(rows: readonly ProductImportRow[], products: readonly Product[]): Match[] {
  const byId = new Map(products.map((product) => [String(product.id), product]))
  const bySku = new Map(products.map((product) => [product.sku, product]))
  const byBareCode = new Map<string | undefined, Product | undefined>()
  for (const product of products) {
    const bare = bareCode(product.sku)
    // A code that fits two products means neither.
    byBareCode.set(bare, byBareCode.has(bare) ? undefined : product)
  }
  const codedAs = (sku: string) => bySku.get(sku) ?? byBareCode.get(bareCode(sku))
  const byName = new Map<string, Product[]>()
  for (const product of products) {
    const name = nameOf(product)
    byName.set(name, [...(byName.get(name) ?? []), product])
  }
  const found = rows.map((row) => {
    const product = byId.get(String(row.id)) ?? (row.sku ? codedAs(row.sku) : undefined)
    return { row, product, namesakes: (!product && row.name && byName.get(nameOf(row))) || [] }
  })
  const called = found.map(({ product, namesakes }) => product ?? namesakes[0])
  const isCalledOnce = (product?: Product) =>
    called.indexOf(product) === called.lastIndexOf(product)
  return found.map(({ row, product, namesakes }) => {
    const alike = namesakes.filter((one) => !haveOtherCodes(row, one))
    const isSure = namesakes.length === 1 && isCalledOnce(namesakes[0])
    return { row, product: product ?? (isSure ? alike[0] : undefined), alike }
  })
}

/**
 * The names in rows that share a code. They become one product with the data of one row, so another medicine,
 * or the stock of a second box, would be lost.
 */
function mergedIn(matches: readonly Match[]) {
  const bearers = new Map<unknown, ProductImportRow[]>()
  for (const { row, product } of matches) {
    const key = product ?? row.sku
    if (key) bearers.set(key, [...(bearers.get(key) ?? []), row])
  }
  return [...bearers.values()]
    .filter((rows) => new Set(rows.map((row) => JSON.stringify(row))).size > 1)
    .map((rows) => rows.map((row) => row.name || row.sku || String(row.id)))
}

/** Names lower prices, as they may come from a file that was exported before the last increase. */
const cheaperIn = (matches: readonly Match[]) =>
  matches.flatMap(({ row: { price_usdt: price }, product }) => {
    const isCheaper = product && price !== undefined && toCents(price) < toCents(product.price_usdt)
    return isCheaper
      ? `${product.name}: ${formatUsd(price)} en vez de ${formatUsd(product.price_usdt)}`
      : []
  })

function changeOf(row: ProductImportRow, product: Product, choice: Choice): Verdict {
  const { stock, sku, ...others } = row
  const isOther = stock !== undefined && stock !== writtenStock(product)
  const isRecounted = choice.strategy === 'update' && isOther
  const byVariants = isCountedByVariants(product)
  // The stored code keeps its leading zeros, which the scanner reads and spreadsheets drop.
  const isSameCode = product.sku && bareCode(sku) === bareCode(product.sku)
  return {
    sent: {
      ...others,
      // An unchanged stock isn't sent, as it would undo sales made meanwhile.
      ...(isRecounted && !byVariants && !choice.keepsStock && { stock }),
      sku: isSameCode ? product.sku! : sku,
      id: product.id,
    },
    warnings: isRecounted ? [byVariants ? 'byVariants' : 'recounted'] : [],
  }
}

function additionOf({ row, alike }: Match, isNameShared: boolean): Verdict {
  const warnings: Warning[] = []
  if (row.name) {
    if (!positive(row.price_usdt)) warnings.push('unpriced')
    if (row.product_type !== 'service' && !positive(row.stock)) warnings.push('unstocked')
    if (alike.length > 0) warnings.push('doubled')
    else if (isNameShared) warnings.push('namesakes')
  }
  // The file may come from another store, so an id that wasn't found here means nothing.
  const { id: _, ...sent } = row
  return { sent, warnings }
}

/** Names that several products would share after the import. Rows with the same code are one product. */
function sharedNames(matches: readonly Match[], products: readonly Product[]) {
  const added = matches.flatMap(({ row, product }) => (!product && row.name ? row : []))
  const bearers = new Map<string, Set<unknown>>()
  for (const one of [...products, ...added]) {
    bearers.set(nameOf(one), (bearers.get(nameOf(one)) ?? new Set()).add(one.sku || one))
  }
  return new Set([...bearers].flatMap(([name, { size }]) => (size > 1 ? name : [])))
}

/** The rows as they are sent, and the warnings to read before. */
export function importOf(
  rows: readonly ProductImportRow[],
  products: readonly Product[],
  choice: Choice,
) {
  const matches = matched(rows, products)
  const shared = sharedNames(matches, products)
  const verdicts = matches.map((match) =>
    match.product
      ? changeOf(match.row, match.product, choice)
      : additionOf(match, shared.has(nameOf(match.row))),
  )
  const count = (warning: Warning) =>
    verdicts.filter(({ warnings }) => warnings.includes(warning)).length
  return {
    products: verdicts.map(({ sent }) => sent),
    effects: {
      merged: mergedIn(matches),
      cheaper: choice.strategy === 'update' ? cheaperIn(matches) : [],
      recounted: count('recounted'),
      byVariants: count('byVariants'),
      unpriced: count('unpriced'),
      unstocked: count('unstocked'),
      doubled: count('doubled'),
      namesakes: count('namesakes'),
    },
  }
}
