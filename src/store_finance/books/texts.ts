import { formatAmount } from '@/core/format'
import { positive } from '@/core/numbers'
import type { AccountingAccount, Amount } from '../bookRecords'

/** A figure that the back end leaves out reads "-", and not 0. */
const formatAccountingAmount = (amount: Amount) =>
  amount === null || amount === undefined ? '-' : formatAmount(amount)

export const usd = (amount: Amount) => `$${formatAccountingAmount(amount)}`
export const bs = (amount: Amount) => `Bs ${formatAccountingAmount(amount)}`

/** One side of a line: each line is a debit or a credit, and its other side stays blank. */
export const side = (amount: Amount, format = usd) => (positive(amount) ? format(amount) : null)

export const accountLabel = ({ code, name }: Omit<AccountingAccount, 'id'>) =>
  [code, name].filter(Boolean).join(' - ')
