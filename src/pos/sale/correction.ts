import { type SoldTerms, soldTermsOf } from '@/store/orders/corrections'
import type { Invoice } from '@/store/orders/orderRecords'
import { type Traveller, travellersOf } from './travellers'

/** Set when a sale charges an invoice's goods again. */
export interface Correction {
  /** The number of that invoice, which counts until it is voided. Null if none counts any more. */
  of: number | null
  /** The prices and rates that it was sold at. They hold for this sale, too. */
  terms: SoldTerms | null
  /** The table that the kitchen brings it to, whichever is on the counter; "" for none. */
  table: string | null
  /**
   * Whether the goods may be paid already. Then they must not get on a table's account, where
   * the next guests pay for them.
   */
  mayBePaid: boolean
  /** The day that the buyer wants it for now, if it has changed. */
  scheduled_for?: string
  /** The passengers of its trips, without those who were taken off. */
  travellers?: readonly Traveller[]
}

export const correctionOf = (invoice: Invoice, number: number): Correction => ({
  of: number,
  terms: soldTermsOf(invoice),
  table: invoice.table_number ?? '',
  mayBePaid: true,
  travellers: travellersOf(invoice),
})

/** For goods that another till may have charged, in an invoice whose number isn't known. */
export const maybePaid = (correction: Correction | null): Correction => ({
  of: null,
  terms: null,
  table: null,
  ...correction,
  mayBePaid: true,
})
