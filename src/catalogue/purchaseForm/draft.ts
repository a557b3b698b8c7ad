import { like, rowsOf, type Shape } from '@/core/kept'
import { toNumber } from '@/core/numbers'
import { listOf, sameId } from '@/core/wire'
import type { Product } from '@/store/records'
import type { Ingredient } from '@/store/stock/inventoryRecords'
import type { PurchaseOcrResult, Supplier } from '@/store/stock/purchaseRecords'
import { typedQuantity } from '../inventory/quantities'
import { isNewRif, NO_RIF, parseRif, type Rif, supplierWithRif } from '../suppliers/rif'
import { type Rate, type Taxes, typedCost } from './costs'
import { emptyItem, hasContent, normalizeUnit, type PurchaseInvoiceLine } from './lines'
import { linkByName } from './links'
import { BY_CARD, type PaymentSplit } from './payments'

/** A supplier's invoice while it is being typed. */
export interface PurchaseDraft extends Taxes {
  supplierId: string
  rif: Rif
  invoiceNumber: string
  invoiceDate: string
  notes: string
  /** The paper's photo as a data URL. */
  invoiceImage: string
  /** The photo was too large to be kept when the phone dropped the page. */
  hasLostImage?: boolean
  /** Begun while it was unknown whether the invoice before had arrived. */
  isNext?: boolean
  /** The lines as last read, and their photo; "" if that was lost. An edited line is another object. */
  reading?: { photo: string; lines: PurchaseInvoiceLine[] }
  lines: PurchaseInvoiceLine[]
  split: PaymentSplit
}

export type DraftPatch = Partial<PurchaseDraft>

export const blankDraft = (): PurchaseDraft => ({
  supplierId: '',
  rif: NO_RIF,
  invoiceNumber: '',
  invoiceDate: '',
  notes: '',
  invoiceImage: '',
  taxMode: 'per_line',
  globalTaxRate: '0',
  lines: [emptyItem()],
  split: BY_CARD,
})

/** A kept draft. Fields that it lacks are empty. */
export const keptDraft: Shape<PurchaseDraft> = (kept) => {
  const draft = like(blankDraft())(kept)
  return { ...draft, lines: rowsOf(like(emptyItem()))(draft.lines) }
}

/** Chooses the supplier with a typed RIF; if none has it, the chosen one stays. */
export function searchedRif(rif: Rif, suppliers: readonly Supplier[]): DraftPatch {
  const match = supplierWithRif(suppliers, rif)
  return match ? { rif, supplierId: String(match.id) } : { rif }
}

export function chosenSupplier(supplierId: string, suppliers: readonly Supplier[]): DraftPatch {
  const rif = parseRif(suppliers.find(({ id }) => sameId(id, supplierId))?.tax_id)
  return rif.digits ? { rif, supplierId } : { supplierId }
}

/** Whether a RIF was typed that the purchase's supplier doesn't tell. It goes into the notes. */
export const isRifNoted = ({ rif, supplierId }: PurchaseDraft, suppliers: readonly Supplier[]) =>
  rif.digits !== '' && (!supplierId || isNewRif(rif, suppliers))

export type ReadingMode = 'preview' | 'extract'

function lineOf(item: NonNullable<PurchaseOcrResult['items']>[number], rate: Rate) {
  const price = toNumber(item.unit_price_ves, null)
  return {
    ...emptyItem(),
    searchTerm: item.description ?? '',
    description: item.description ?? '',
    quantity: typedQuantity(item.quantity),
    unit: item.unit ? normalizeUnit(item.unit) : '',
    // It stays in bolívares: rounded to dollars and cents, small amounts would be lost.
    ...(price !== null && typedCost('ves', price.toFixed(2), rate)),
    taxRate: String(toNumber(item.tax_rate_percent)),
  }
}

function supplierOf(reading: PurchaseOcrResult, { letter }: Rif, suppliers: readonly Supplier[]) {
  if (reading.supplier_id) return chosenSupplier(String(reading.supplier_id), suppliers)
  const rif = parseRif(reading.supplier_tax_id, letter)
  return rif.digits ? searchedRif(rif, suppliers) : {}
}

/**
 * Adds the lines read from a photo to the typed ones. They replace earlier lines from the same photo, except
 * those that were edited: an edited line stays in place of the newly read one.
 */
function withLinesRead(draft: PurchaseDraft, photo: string, read: PurchaseInvoiceLine[]) {
  if (read.length === 0) return {}
  const { photo: last, lines: known = [] } = draft.reading ?? {}
  const isSame = last === photo
  const earlier = isSame || last === '' ? known : []
  const kept = draft.lines.filter((line) => !earlier.includes(line))
  const editedTwinOf = (line: PurchaseInvoiceLine, place: number) => {
    const twin =
      isSame && earlier.length === read.length
        ? earlier[place]
        : earlier.find(({ description }) => description === line.description)
    return kept.some(({ key }) => key === twin?.key) ? twin : undefined
  }
  const fresh = read.filter((line, place) => !editedTwinOf(line, place))
  const keepsLines = fresh.length === 0 || kept.some(hasContent)
  return {
    reading: { photo, lines: read.map((line, place) => editedTwinOf(line, place) ?? line) },
    lines: keepsLines ? [...kept, ...fresh] : fresh,
  }
}

interface ReadingContext {
  mode: ReadingMode
  photo: string
  rate: Rate
  suppliers: readonly Supplier[]
  products: readonly Product[]
  ingredients: readonly Ingredient[]
}

/** Adds what was read from the photo to what was typed. Only an extraction also chooses the supplier. */
export function applyInvoiceReading(
  draft: PurchaseDraft,
  reading: PurchaseOcrResult,
  { mode, photo, rate, suppliers, products, ingredients }: ReadingContext,
): PurchaseDraft {
  const items = listOf(reading.items)
  const read = items.map((item) => {
    const line = lineOf(item, rate)
    return { ...line, ...linkByName(line, products, ingredients) }
  })
  // A second reading of the same photo brings the same notes.
  const isNoted = Boolean(reading.notes && draft.notes.includes(reading.notes))
  return {
    ...draft,
    ...(mode === 'extract' && supplierOf(reading, draft.rif, suppliers)),
    invoiceNumber: String(reading.invoice_number || draft.invoiceNumber),
    invoiceDate: reading.invoice_date || draft.invoiceDate,
    notes: isNoted ? draft.notes : [draft.notes, reading.notes].filter(Boolean).join('\n'),
    ...withLinesRead(draft, photo, read),
  }
}
