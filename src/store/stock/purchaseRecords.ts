import type { WireId, WireNumber } from '@/core/wire'

export interface SupplierFields {
  name: string
  /** The RIF as letter and digits, "J307915248". It is set once, with the supplier. */
  tax_id?: string | null
  contact_name?: string | null
  phone?: string | null
  email?: string | null
  address?: string | null
}

export interface Supplier extends SupplierFields {
  id: WireId
}

/** One thing bought: a product, one of its options, or an ingredient. Costs include the VAT. */
export interface PurchaseInvoiceItem {
  product_id: WireId | null
  ingredient_id: WireId | null
  modifier_id: string | null
  modifier_ids: string[]
  description: string | null
  /** In single units, even if they came in packages. */
  quantity: WireNumber
  unit_cost_usdt: WireNumber
  total_cost_usdt: WireNumber
  sale_price_usdt: number | null
  price_adjustment_usdt?: number | null
}

export interface NewPurchasePayment {
  /** Free text, or the id of a checkout method. */
  method: string | null
  currency: 'usdt' | 'bs'
  amount_original: WireNumber
  /** The back end works it out for bolívares. */
  amount_usdt?: WireNumber | null
  exchange_rate: WireNumber | null
  paid_at?: string | null
  reference?: string | null
  notes?: string | null
}

export interface PurchasePayment extends Partial<NewPurchasePayment> {
  id: WireId
}

export interface NewPurchaseInvoice {
  supplier_id: WireId | null
  invoice_number: string | null
  invoice_date: string | null
  notes: string | null
  items: PurchaseInvoiceItem[]
  /** The paper's photo as a data URL. */
  invoice_image_url: string | null
  selected_payment_methods: string[]
  payments_draft: NewPurchasePayment[]
}

export interface CreatedPurchase {
  invoice?: { id?: WireId }
  invoice_id?: WireId
  /** The payments recorded with the invoice. If it is missing, the drafts still have to be sent. */
  payments?: PurchasePayment[]
}

interface PurchaseHead {
  id: WireId
  supplier_name?: string | null
  invoice_number?: string | null
  invoice_date?: string | null
  created_at?: string
  total_cost_usdt?: WireNumber
}

/** A supplier's invoice in the store's list. */
export interface PurchaseInvoice extends PurchaseHead {
  amount_paid_usdt?: WireNumber
}

export interface PurchasedItem extends Partial<PurchaseInvoiceItem> {
  id: WireId
  product_name?: string | null
  ingredient_name?: string | null
  ingredient_unit?: string | null
  modifier_name?: string | null
}

export interface PurchaseInvoiceDetail {
  invoice: Partial<PurchaseHead> & {
    notes?: string | null
    invoice_image_url?: string | null
    paid_usdt?: WireNumber
    outstanding_usdt?: WireNumber
  }
  items: PurchasedItem[]
}

/** What the back end reads from an invoice's photo. */
export interface PurchaseOcrResult {
  invoice_number?: string | number | null
  invoice_date?: string | null
  notes?: string | null
  supplier_id?: WireId | null
  supplier_tax_id?: string | null
  items?: {
    description?: string | null
    quantity?: WireNumber | null
    unit?: string | null
    unit_price_ves?: WireNumber | null
    tax_rate_percent?: WireNumber | null
  }[]
}
