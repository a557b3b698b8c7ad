/*
 * Keeps the payment begun in each store as a draft, and tells those who watch when one ends. What
 * was kept is read back through begunPayment, field by field.
 */
import { like, asNumber, or, record } from '@/core/kept'
import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import { EMPTY_DETAILS, EMPTY_PAYMENT } from './emptyPayment'
import type { Begun, HeldRates } from './keptPayment'
import { lastOrder, type Ordered } from './lastOrder'

export const begunPayment = record<Begun>({
  // Only a stored true counts as open; anything else reads as false.
  isOpen: (kept) => kept === true,
  data: like(EMPTY_PAYMENT),
  details: like(EMPTY_DETAILS),
  held: or(
    record<HeldRates>({
      rates: record<CurrencySnapshot>({ bs: asNumber, fires: asNumber }),
      since: asNumber,
      hasMoved: (kept) => kept === true,
    }),
    null,
  ),
  askedAt: or(asNumber, 0),
})

export const paymentDraft = (storeId: WireId) =>
  privateDraft(`payment:${storeId}`, begunPayment, 'session')

const endings = new Set<(storeId: WireId) => void>()

/**
 * The returned function stops the watching. A function added twice is called once, and one removal
 * ends both.
 */
export function watchEndedPayments(hear: (storeId: WireId) => void): () => void {
  endings.add(hear)
  return () => endings.delete(hear)
}

/** Ends a payment once its store has the order, whichever checkout has sent it. */
export function endPayment(storeId: WireId, invoice_number: Ordered['invoice_number']): void {
  // Both writes come before the calls, so a listener that reads them finds the payment ended.
  paymentDraft(storeId).write(null)
  lastOrder(storeId).write({ at: Date.now(), invoice_number })
  for (const hear of endings) hear(storeId)
}
