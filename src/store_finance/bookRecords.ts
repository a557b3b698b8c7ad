/*
 * Describes what the accounting screens read from the back end and send to it, from journal
 * entries and statements to payroll and tax books. The types hold no logic. Figures that are read
 * are mostly an `Amount`, which may lack a value, while the create requests demand plain numbers,
 * so a form has to convert what was typed before it sends.
 */
import type { WireNumber } from '@/core/wire'

/**
 * Both `null` and `undefined` are allowed, so a reader has to settle what a missing figure means
 * before it calculates or compares.
 */
export type Amount = WireNumber | null | undefined

export interface AccountingAccount {
  id: string
  code: string
  name: string
}

export interface JournalEntryLine {
  id: string
  account_id: string
  debit_usdt: Amount
  credit_usdt: Amount
  debit_bs: Amount
  credit_bs: Amount
}

export interface JournalEntry {
  id: string
  entry_date: string
  description: string
  /** "posted", "reversed", or another word of the back end. */
  status: string
  total_debit_usdt: Amount
  /**
   * May be absent; the journal then shows the entry as one without lines.
   */
  lines?: JournalEntryLine[]
}

export interface JournalEntryList {
  entries: JournalEntry[]
  /** The number of entries in the period; the list may hold fewer. */
  count: number
}

export interface JournalEntryCreateRequest {
  /** Without it, the back end takes today. */
  entry_date?: string
  description: string
  /**
   * Amounts go out in USDT alone, though a line that is read back has bolívar amounts as well.
   * Both sides are required, so the unused one needs a number too.
   */
  lines: { account_id: string; debit_usdt: number; credit_usdt: number; description: string }[]
}

/**
 * `Figures` adds the amounts that differ between the statements to an account's code and name. The
 * account's `id` is left out, so the statement cards use `code` as the key of a row.
 */
interface StatementSection<Figures> {
  items?: (Omit<AccountingAccount, 'id'> & Figures)[]
  total_usdt?: Amount
}

export type BalanceSheetSection = StatementSection<{ balance_usdt: Amount; balance_bs: Amount }>

export interface BalanceSheet {
  as_of?: string
  balanced?: boolean
  assets?: BalanceSheetSection
  liabilities?: BalanceSheetSection
  equity?: BalanceSheetSection
}

export type IncomeStatementSection = StatementSection<{ amount_usdt: Amount }>

export interface IncomeStatement {
  income?: IncomeStatementSection
  expenses?: IncomeStatementSection
  net_profit_usdt?: Amount
}

export interface LedgerLine {
  id?: string
  entry_date?: string | null
  created_at?: string
  entry_description?: string | null
  debit_usdt: Amount
  credit_usdt: Amount
  /** The account's balance after this line. */
  balance_usdt: Amount
}

interface BankAccountNames {
  bank_name: string
  /**
   * `null` means that there is no number; the form sends it when the field is left empty.
   */
  account_number: string | null
  account_type: 'checking' | 'savings' | 'cash'
  currency: 'usdt' | 'usd' | 'bs'
}

export interface BankAccountCreateRequest extends BankAccountNames {
  opening_balance_usdt: number
  opening_balance_bs: number
}

export interface BankAccount extends BankAccountNames {
  id: string
  is_active: boolean
  current_balance_usdt: Amount
  current_balance_bs: Amount
}

export interface PayrollPeriodCreateRequest {
  period_start: string
  period_end: string
  notes?: string
}

export interface PayrollPeriod extends PayrollPeriodCreateRequest {
  id: string
  /** "open", "closed", or another word of the back end. */
  status: string
  total_gross_usdt: Amount
  total_deductions_usdt: Amount
  total_net_usdt: Amount
}

export interface PayrollEntryCreateRequest {
  employee_name: string
  employee_id_doc?: string
  gross_salary_usdt: number
  notes?: string
}

export interface TaxSettings {
  iva_rate_percent: number
  is_iva_exempt: boolean
  islr_rate_percent: number
  islr_applies_from_usdt: number
  retention_iva_rate_percent: number
  tax_id_rif: string
  seniat_resolution: string
}

export type SeniatBook = 'sales' | 'purchases'

interface SeniatInvoice {
  invoice_number?: WireNumber | null
  fecha?: string | null
}

export interface SeniatSalesBookLine extends SeniatInvoice {
  cliente?: string | null
  total_usdt?: Amount
  tax_usdt?: Amount
}

export interface SeniatPurchasesBookLine extends SeniatInvoice {
  proveedor?: string | null
  total_cost_usdt?: Amount
  rif_proveedor?: string | null
}
