import { formatUsd } from '@/core/format'
import { positive, toCents } from '@/core/numbers'
import { plainText } from '@/core/search'
import type { Product } from '@/store/records'
import { isCountedByVariants } from '../inventory/quantities'
import type { ProductImport, ProductImportRow } from '../records'
import { writtenStock } from './productsCsv'

interface Match {
  row: ProductImportRow
  /** The product that it means; else it is a new one. */
  product: Product | undefined
  /** Those that a new one would double. */
  alike: Product[]
}

type Choice = Pick<ProductImport, 'strategy'> & { keepsStock: boolean }

/** What nobody sees in a file's first lines. */
type Warning =
  | 'recounted'
  /** Its stock is the sum of its variants', which no file knows. */
  | 'byVariants'
  | 'unpriced'
  | 'unstocked'
  | 'doubled'
  /** Another product, but nobody at the till could tell which is which. */
  | 'namesakes'

/** What becomes of a row. */
interface Verdict {
  sent: ProductImportRow
  warnings: Warning[]
}

const nameOf = ({ name }: ProductImportRow | Product) => plainText(name?.trim() ?? '')

/** A spreadsheet takes "000106" for a number, and writes 106. */
const bareCode = (sku: string | null | undefined) => sku?.replace(/^0+(?=\d)/, '')

/** Two codes tell two products apart, whatever their names. */
const haveOtherCodes = (row: ProductImportRow, { sku }: Product) =>
  Boolean(row.sku && sku && bareCode(row.sku) !== bareCode(sku))

/**
 * Each row with the product that it means: by id or code, else by a name that only this product
 * bears and only this row calls. `alike` are those that it would double.
 */
function matched(rows: readonly ProductImportRow[], products: readonly Product[]): Match[] {
  const byId = new Map(products.map((product) => [String(product.id), product]))
  const bySku = new Map(products.map((product) => [product.sku, product]))
  const byBareCode = new Map<string | undefined, Product | undefined>()
  for (const product of products) {
    const bare = bareCode(product.sku)
    // Of two that it may mean it is neither.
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
 * The names of different lines that bear one code: they are one product, which keeps only what one of
 * them says. Another medicine would be lost, or the stock of a second box.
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

/** A file that was exported before the last new prices would bring the old ones back. */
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
  // The scanner reads the zeros that a spreadsheet drops.
  const isSameCode = product.sku && bareCode(sku) === bareCode(product.sku)
  return {
    sent: {
      ...others,
      // Sent without need, it would undo what the till sells meanwhile.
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
  // The id of another store's product, as its file has it, means nothing here.
  const { id: _, ...sent } = row
  return { sent, warnings }
}

/** The names that several products bear once the new ones are there: two rows with one code are one. */
function sharedNames(matches: readonly Match[], products: readonly Product[]) {
  const added = matches.flatMap(({ row, product }) => (!product && row.name ? row : []))
  const bearers = new Map<string, Set<unknown>>()
  for (const one of [...products, ...added]) {
    bearers.set(nameOf(one), (bearers.get(nameOf(one)) ?? new Set()).add(one.sku || one))
  }
  return new Set([...bearers].flatMap(([name, { size }]) => (size > 1 ? name : [])))
}

/** What is sent of a file's rows, and what its owner has to know before. */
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
