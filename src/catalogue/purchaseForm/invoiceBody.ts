/*
 * Turns a typed draft into the purchase that is sent, and judges whether it may be. The totals
 * come first, because a single payment takes its amount from them; items, notes and payments are
 * then built from the same draft and rate. The objection and the remaining debt are computed from
 * that same result, so they judge what would really be sent. Nothing here changes the draft.
 */
import { withCentury } from '@/core/dates/dayRange'
import { formatBs, formatUsd } from '@/core/format'
import { toCents, toNumber } from '@/core/numbers'
import type {
  NewPurchaseInvoice,
  PurchaseInvoiceItem,
  Supplier,
} from '@/store/stock/purchaseRecords'
import { isSameSum, owedOf, totalOfItems } from '@/store/stock/purchaseSums'
import { convertQuantity, tidyQuantity } from '@/store/stock/stockUnits'
import { formatRifForDisplay, storedRif } from '../suppliers/rif'
import {
  costOf,
  type Money,
  type Rate,
  resolveUnitCosts,
  type Taxes,
  totalsOf,
  vatOf,
} from './costs'
import { isRifNoted, type PurchaseDraft } from './draft'
import {
  type BoughtOption,
  goodsUnitOf,
  type PurchaseInvoiceLine,
  quantityOf,
  unitsPerPackageOf,
} from './lines'
import { draftsOf, paidWith, paymentsOf } from './payments'

/**
 * Looks at the line's own quantity and not at its options. A cost in bolívares counts as zero
 * while the rate is unknown.
 */
export const hasQuantityAndCost = (line: PurchaseInvoiceLine, rate: Rate) =>
  quantityOf(line) > 0 && resolveUnitCosts(line, rate).usd > 0

/** One item for the line, or one for each of its options that was bought. */
function itemsOf(line: PurchaseInvoiceLine, taxes: Taxes, rate: Rate): PurchaseInvoiceItem[] {
  // Goods without a cost stay out of the purchase, and so do their options.
  if (resolveUnitCosts(line, rate).usd <= 0) return []
  const itemOf = (option?: BoughtOption): PurchaseInvoiceItem => {
    const units = quantityOf(line, option) * unitsPerPackageOf(line)
    // An item has no unit: 500 g of goods that are counted in kilograms are sent as 0.5.
    const quantity = tidyQuantity(convertQuantity(units, line.unit, goodsUnitOf(line)))
    // The total is computed first and the unit cost divided from it, so that both agree: 3
    // packages of 12 at $24 with 16% give 83.52, and 83.52 / 36 is 2.32 a piece. The quantity must
    // be above zero here, which is checked before each call below.
    const total = tidyQuantity(costOf(line, rate, option).usd * (1 + vatOf(line, taxes)))
    return {
      product_id: line.product?.id ?? null,
      ingredient_id: line.ingredient?.id ?? null,
      modifier_id: null,
      modifier_ids: [],
      description: line.description || null,
      quantity,
      unit_cost_usdt: total / quantity,
      total_cost_usdt: total,
      sale_price_usdt: toNumber(line.salePriceUSD, null),
    }
  }
  // New options have no id yet and are missing here, although they count in the totals; comparing
  // the sums in objectionTo notices that.
  const options = Object.entries(line.selectedModifiers).filter(
    ([, option]) => quantityOf(line, option) > 0,
  )
  // Once an option was bought, the line's own quantity is no longer sent.
  if (options.length === 0) return quantityOf(line) > 0 ? [itemOf()] : []
  return options.map(([id, option]) => ({
    ...itemOf(option),
    modifier_id: id,
    modifier_ids: [id],
    price_adjustment_usdt: toNumber(option.price, null),
  }))
}

/** A note with the VAT: the items' costs include it, and it can only be deducted if the sum is known. */
function vatNote({ usd, ves }: Money): string {
  // VAT that rounds to zero cents gets no note.
  if (toCents(usd) <= 0) return ''
  return `IVA incluido: ${formatUsd(usd)}${ves > 0 ? ` (${formatBs(ves)})` : ''}`
}

/**
 * Gives false when there is nothing to note, which the filter in invoiceOf drops.
 */
const rifNote = (draft: PurchaseDraft, suppliers: readonly Supplier[]) =>
  isRifNoted(draft, suppliers) && `RIF: ${formatRifForDisplay(storedRif(draft.rif))}`

/**
 * The suppliers matter to the RIF note alone, so callers that need just items or payments may
 * leave them out.
 */
export function invoiceOf(
  draft: PurchaseDraft,
  rate: Rate,
  suppliers: readonly Supplier[] = [],
): NewPurchaseInvoice {
  const { tax, total } = totalsOf(draft, rate)
  const drafts = draftsOf(draft.split, total)
  return {
    supplier_id: draft.supplierId || null,
    invoice_number: draft.invoiceNumber.trim() || null,
    invoice_date: withCentury(draft.invoiceDate) || null,
    notes:
      [draft.notes.trim(), rifNote(draft, suppliers), vatNote(tax)].filter(Boolean).join('\n') ||
      null,
    items: draft.lines.flatMap((line) => itemsOf(line, draft, rate)),
    invoice_image_url: draft.invoiceImage || null,
    selected_payment_methods: drafts.map(({ method }) => method),
    payments_draft: paymentsOf(drafts, rate),
  }
}

/** The lines with goods that aren't linked to a product or ingredient yet. */
export const unlinkedLines = (lines: readonly PurchaseInvoiceLine[], rate: Rate) =>
  lines.filter((line) => hasQuantityAndCost(line, rate) && !line.product && !line.ingredient)

/** Says why the invoice can't be registered yet; null if it can. */
export function objectionTo(draft: PurchaseDraft, rate: Rate): string | null {
  // The order of the checks decides which message is shown when several apply.
  const { items, payments_draft: payments } = invoiceOf(draft, rate)
  const total = totalsOf(draft, rate).total.usd
  const [bought, paid] = [totalOfItems(items), paidWith(payments, rate).usd]
  const difference = (sum: number) => `(diferencia: ${formatUsd(Math.abs(total - sum))})`

  // Such lines do yield items, with neither a product nor an ingredient id, so nothing but this
  // check holds them back.
  if (unlinkedLines(draft.lines, rate).length > 0) {
    return 'Selecciona o crea el producto/ingrediente para cada línea con cantidad y costo antes de registrar la compra'
  }
  if (items.length === 0) return 'Agrega al menos un ítem válido'
  // Comes before the sums, as an amount in bolívares without a rate can't be compared with
  // dollars.
  if (payments.some((one) => !one.exchange_rate)) return 'Falta tasa de cambio para un método en Bs'
  if (total <= 0) return 'Total de factura inválido'
  // Paying less is no objection: the rest becomes debt, see creditOf.
  if (paid > total && !isSameSum(total, paid)) {
    return `Los pagos no coinciden con el total. Total: ${formatUsd(total)} / Pagado: ${formatUsd(paid)} ${difference(paid)}`
  }
  // Catches what the totals count but no item carries, such as an option not yet created.
  if (!isSameSum(total, bought)) {
    return `Los ítems no coinciden con el total. Total: ${formatUsd(total)} / Ítems: ${formatUsd(bought)} ${difference(bought)}. Revisa que cada línea tenga cantidad y costo, y cada modificador nuevo su grupo y su nombre.`
  }
  return null
}

/** What the store owes the supplier after the payments on this invoice. */
export const creditOf = (draft: PurchaseDraft, rate: Rate): number =>
  owedOf(totalsOf(draft, rate).total.usd, paidWith(invoiceOf(draft, rate).payments_draft, rate).usd)
