import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import type { PurchaseOcrResult, Supplier } from '@/store/stock/purchaseRecords'
import { NO_RIF, parseRif, type Rif, supplierWithRif } from '../suppliers/rif'
import type { Rate, Taxes } from './costs'
import { emptyItem, hasContent, normalizeUnit, type PurchaseInvoiceLine } from './lines'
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

/** A RIF that nobody has leaves the chosen supplier chosen. */
export function searchedRif(rif: Rif, suppliers: readonly Supplier[]): DraftPatch {
  const match = supplierWithRif(suppliers, rif)
  return match ? { rif, supplierId: String(match.id) } : { rif }
}

export function chosenSupplier(supplierId: string, suppliers: readonly Supplier[]): DraftPatch {
  const rif = parseRif(suppliers.find(({ id }) => sameId(id, supplierId))?.tax_id)
  return rif.digits ? { rif, supplierId } : { supplierId }
}

export type ReadingMode = 'preview' | 'extract'

function lineOf(item: NonNullable<PurchaseOcrResult['items']>[number], rate: Rate) {
  const price = toNumber(item.unit_price_ves, null)
  return {
    ...emptyItem(),
    searchTerm: item.description ?? '',
    description: item.description ?? '',
    quantity: String(toNumber(item.quantity, '')),
    unit: item.unit ? normalizeUnit(item.unit) : '',
    unitCostVES: price?.toFixed(2) ?? '',
    unitCost: price !== null && rate ? (price / rate).toFixed(2) : '',
    taxRate: String(toNumber(item.tax_rate_percent)),
  }
}

function supplierOf(reading: PurchaseOcrResult, { letter }: Rif, suppliers: readonly Supplier[]) {
  if (reading.supplier_id) return chosenSupplier(String(reading.supplier_id), suppliers)
  const rif = parseRif(reading.supplier_tax_id, letter)
  return rif.digits ? searchedRif(rif, suppliers) : {}
}

/** What was read from the photo joins what was typed. Only an extraction chooses the supplier. */
export function applyInvoiceReading(
  draft: PurchaseDraft,
  reading: PurchaseOcrResult,
  { mode, rate, suppliers }: { mode: ReadingMode; rate: Rate; suppliers: readonly Supplier[] },
): PurchaseDraft {
  const read = Array.isArray(reading.items) ? reading.items.map((item) => lineOf(item, rate)) : []
  const keepsLines = read.length === 0 || draft.lines.some(hasContent)
  return {
    ...draft,
    ...(mode === 'extract' && supplierOf(reading, draft.rif, suppliers)),
    invoiceNumber: String(reading.invoice_number || draft.invoiceNumber),
    invoiceDate: reading.invoice_date || draft.invoiceDate,
    notes: [draft.notes, reading.notes].filter(Boolean).join('\n'),
    lines: keepsLines ? [...draft.lines, ...read] : read,
  }
}
