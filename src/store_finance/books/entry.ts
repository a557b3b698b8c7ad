/*
 * Turns a typed journal entry into the request that is sent, and judges whether it can be booked.
 * The order matters: `objectionTo` works on the request, so it counts and sums only the rows that
 * survived the filter in `toEntryRequest`.
 */
import { withCentury } from '@/core/dates/dayRange'
import { positive, toNumber } from '@/core/numbers'
import type { JournalEntryCreateRequest } from '../bookRecords'

export interface EntryRow {
  account_id: string
  debit_usdt: string
  credit_usdt: string
}

export interface JournalEntryForm {
  entry_date: string
  description: string
  lines: EntryRow[]
}

export const EMPTY_ROW: EntryRow = { account_id: '', debit_usdt: '', credit_usdt: '' }

/**
 * Decimal amounts rarely add up exactly in floating point: 0.1 + 0.2 gives 0.30000000000000004,
 * which must still balance 0.3. A credit of 100.00005 against 100 passes, 100.001 doesn't.
 */
const TOLERANCE = 0.0001

/** The entry as it is sent, without rows that lack an account or an amount. */
export const toEntryRequest = (form: JournalEntryForm): JournalEntryCreateRequest => ({
  entry_date: withCentury(form.entry_date) || undefined,
  description: form.description,
  lines: form.lines
    .filter((row) => row.account_id && (positive(row.debit_usdt) || positive(row.credit_usdt)))
    .map((row) => ({
      account_id: row.account_id,
      debit_usdt: toNumber(row.debit_usdt),
      credit_usdt: toNumber(row.credit_usdt),
      description: '',
    })),
})

/**
 * Also used after a lost answer, where the debit total helps to recognise the entry in the
 * journal.
 */
export const sidesOf = ({ lines }: JournalEntryCreateRequest) => ({
  debit: lines.reduce((sum, line) => sum + line.debit_usdt, 0),
  credit: lines.reduce((sum, line) => sum + line.credit_usdt, 0),
})

/** Says why an entry can't be booked; null if it can. */
export function objectionTo(entry: JournalEntryCreateRequest): string | null {
  if (entry.lines.length < 2) return 'Mínimo 2 líneas'
  const { debit, credit } = sidesOf(entry)
  return Math.abs(debit - credit) > TOLERANCE ? 'Asiento desbalanceado' : null
}
