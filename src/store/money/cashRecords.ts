import type { WireNumber } from '@/core/wire'
import type { Order } from '@/store/orders/orderRecords'

/** What lies in the box at the start of a shift; it never counts as sales. */
export interface OpeningBalance {
  usdt: number
  bs: number
  fires: number
  tron: number
}

export interface CashSession {
  id: string
  status: 'open' | 'closed'
  opened_at: string
  closed_at?: string | null
  opening_balance?: Partial<OpeningBalance>
  /** The shift's sales, at its close. */
  closing_totals?: { usdt?: WireNumber } | null
  /** What was collected by each method, in the method's own currency. */
  payment_breakdown?: Record<string, WireNumber> | null
  notes?: string | null
}

export interface CashSessionSummary {
  order_count?: number
  items_sold?: number
  commission_usdt?: WireNumber
  total_sales_usdt?: WireNumber
  total_sales_bsv?: WireNumber | null
}

export interface CashClosing {
  session: CashSession
  summary?: CashSessionSummary
}

export interface CashSessionDetail extends CashClosing {
  orders?: Order[]
}
