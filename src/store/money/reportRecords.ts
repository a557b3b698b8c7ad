import type { WireId, WireNumber } from '@/core/wire'
import type { Order, OrderType } from '@/store/orders/orderRecords'
import type { CashSession } from './cashRecords'

/** Instants or plain days. The back end chooses an end that is left out. */
export interface ReportRange {
  from?: string
  to?: string
}

export interface ReportFilter extends ReportRange {
  type?: OrderType
}

export interface SalesTotals {
  total_sales_usdt?: WireNumber
  /** The bolívares of the same sales, each at the rate of its day. */
  total_sales_bsv?: WireNumber | null
  avg_ticket_usdt?: WireNumber
  order_count_completed?: WireNumber
  order_count_cancelled?: WireNumber
  /** A fraction of 1. */
  completion_rate?: WireNumber
  commission_usdt?: WireNumber
}

export interface SalesKpi {
  totals?: SalesTotals
  by_type?: { type?: string | null; total_usdt?: WireNumber }[]
}

/** The sum of some sales, and the platform's share of it. */
export interface SalesSum {
  order_count?: WireNumber
  total_usdt?: WireNumber
  commission_usdt?: WireNumber
}

export interface SalesSeriesPoint extends SalesSum {
  /** When its day, week or month begins. */
  bucket?: string | null
}

export interface SalesBySellerRow extends SalesSum {
  seller_id?: string | null
  seller_display_name?: string | null
  seller_username?: string | null
}

export interface SalesByHourRow extends SalesSum {
  hour_of_day: WireNumber
}

export interface SalesByProductRow {
  product_id?: WireId
  product_name?: string | null
  product_sku?: string | null
  units_sold?: WireNumber
  gross_usdt?: WireNumber
  cost_usdt?: WireNumber
  profit_usdt?: WireNumber
  /** A fraction of 1. */
  profit_margin?: WireNumber
}

export interface CategoryTotal {
  category?: string | null
  total_usdt?: WireNumber
}

export interface StoreExpense {
  id: WireId
  /** A plain day. */
  expense_date: string
  category?: string | null
  description?: string | null
  amount_usdt: number
}

/** Without a day, the back end takes today. */
export type NewStoreExpense = Omit<StoreExpense, 'id' | 'expense_date'> & {
  expense_date: string | null
}

export type EconomyKpis = Partial<
  Record<
    | `${'total_sales' | 'purchases_total' | 'cogs' | 'net_profit' | 'real_profit'}_${'usdt' | 'ves'}`
    | `${'gross_profit' | 'commission' | 'seller_commission' | 'expenses' | 'cancelled_total'}_usdt`
    | `payables_${'outstanding' | 'paid'}_usdt`
    | `order_count_${'completed' | 'cancelled'}`
    | `${'purchase_invoices' | 'expenses'}_count`,
    WireNumber
  >
>

export interface PaymentMethodTotal {
  method?: string
  label?: string
  /** Only methods in dollars have it; the others have their amount in `total_currency`. */
  total_usdt?: WireNumber
  total_currency?: WireNumber
}

/** A store's management accounts for a period, over all types of order. */
export interface EconomySummary {
  interval?: string
  range?: ReportRange
  fx?: { ves_per_usd?: WireNumber | null; rate_date?: string | null; captured_at?: string | null }
  kpis?: EconomyKpis
  series?: {
    sales?: SalesSeriesPoint[]
    purchases?: { bucket?: string | null; total_cost_usdt?: WireNumber }[]
    expenses?: { bucket?: string | null; total_usdt?: WireNumber }[]
  }
  by_category?: CategoryTotal[]
  by_payment_method?: PaymentMethodTotal[]
  by_staff?: (SalesSum & { staff_name?: string | null })[]
  recent?: { orders?: Order[]; purchases?: unknown[] }
  cash?: { session?: CashSession | null }
  wallet?: { store?: { fires_wallet_balance?: WireNumber }; transactions?: unknown[] }
}

export interface ValuedStock {
  name?: string | null
  stock?: WireNumber
  last_unit_cost_usdt?: WireNumber
  inventory_value_usdt?: WireNumber
}

/** A store's assets and debts at a moment, for its management. Its books have a balance sheet of their own. */
export interface FinancialBalance {
  assets?: {
    inventory?: { total_value_usdt?: WireNumber; items?: ValuedStock[] }
    /** Only while a cash session is open. */
    cash?: { cash_usdt_estimated?: WireNumber | null } | null
  }
  liabilities?: { payables?: { outstanding_usdt?: WireNumber } }
  totals?: Partial<Record<`${'assets' | 'liabilities' | 'equity'}_usdt`, WireNumber>>
}

interface Party {
  display_name?: string | null
  username?: string | null
}

/** An order in the detailed sales report. */
export interface ReportOrder extends Order {
  seller?: Party | null
  customer?: (Party & Order['customer']) | null
}
