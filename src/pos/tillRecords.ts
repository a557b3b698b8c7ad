import type { WireId, WireNumber } from '@/core/wire'
import type { AppointmentHold, DocFormEntry } from '@/store/orders/cartRecords'
import type { Product, ProductModifier } from '@/store/records'

/** A product as it is rung up. */
export interface PosCartLine extends Omit<Product, 'price_usdt' | 'modifiers'> {
  /** The price of one unit with its options. */
  price_usdt: number
  quantity: number
  /**
   * The text of the quantity field while it is no valid quantity. Nothing is charged until it is corrected.
   */
  typed?: string
  /** Only the options that were chosen. */
  modifiers: ProductModifier[]
  doc_forms?: DocFormEntry[]
  appointment?: AppointmentHold | null
}

export type TableCartItem = Pick<
  PosCartLine,
  'id' | 'name' | 'price_usdt' | 'accepts_fires' | 'quantity' | 'modifiers'
>

/** A restaurant table's open account, which all of the store's devices share. */
export interface TableTab {
  cart_items: TableCartItem[]
  total_usdt: WireNumber
  /** Rises with each save; 1 for a table that was never saved. */
  version: WireNumber
}

export interface TableTabSummary extends Omit<TableTab, 'cart_items'> {
  table_label: string
}

export interface TableSave extends Omit<TableTab, 'version'> {
  previous_version: number | null
}

export interface StaffAppointment {
  id: WireId
  service_name?: string | null
  start_at: string
  customer_name?: string | null
  status?: string | null
}
