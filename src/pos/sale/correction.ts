import { type SoldTerms, soldTermsOf } from '@/store/orders/corrections'
import type { Invoice } from '@/store/orders/orderRecords'
import { type Traveller, travellersOf } from './travellers'

/** Goods are rung up again that an invoice has had. */
export interface Correction {
  /** The number of that invoice, which counts as well until it is voided; null once none does. */
  of: number | null
  /** What it was sold at, which holds for this sale too. */
  terms: SoldTerms | null
  /** Its table, "" for none: the kitchen brings it there, whichever is on the counter. */
  table: string | null
  /** Its goods may be paid already, and must not end up on what a table's next guests owe. */
  mayBePaid: boolean
  /** When its buyer wants it by now, if that is another day than it was. */
  scheduled_for?: string
  /** Who travelled on its trips, without those who were taken off. */
  travellers?: readonly Traveller[]
}

export const correctionOf = (invoice: Invoice, number: number): Correction => ({
  of: number,
  terms: soldTermsOf(invoice),
  table: invoice.table_number ?? '',
  mayBePaid: true,
  travellers: travellersOf(invoice),
})

/** Another till may have charged them, by an invoice that nobody has named. */
export const maybePaid = (correction: Correction | null): Correction => ({
  of: null,
  terms: null,
  table: null,
  ...correction,
  mayBePaid: true,
})
