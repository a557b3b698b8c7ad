/*
 * Holds what a buyer has typed, tells whether it is enough to go on, and turns it into the body of
 * a purchase request. The two checks look at the entries as typed; cleaning happens only when the
 * request is built.
 */
import { digitsOf } from '@/core/typedNumbers'
import type { RafflePaymentMethod, RafflePurchaseForm } from '../records'

export interface BuyerEntries {
  name: string
  document: string
  phone: string
  email: string
  method: RafflePaymentMethod | null
  reference: string
  proof: File | null
}

export const NO_ENTRIES: BuyerEntries = {
  name: '',
  document: '',
  phone: '',
  email: '',
  method: null,
  reference: '',
  proof: null,
}

const needsReference = (method: BuyerEntries['method']) => method === 'mobile' || method === 'bank'

export const namesBuyer = ({ name, document, phone }: BuyerEntries) =>
  Boolean(name && document && phone)

/**
 * Cash and Fires need no more than the choice itself, while "mobile" and "bank" also need a
 * reference.
 */
export const namesPayment = ({ method, reference }: BuyerEntries) =>
  method !== null && (!needsReference(method) || reference !== '')

/** A Venezuelan number gets its "+58"; any other is sent as its digits. */
export function normalizeBuyerPhone(typed: string): string {
  const compact = typed.replaceAll(/[^\d+]/g, '')
  if (/^\+58\d{10}$/.test(compact)) return compact
  // Only eleven digits that begin with 0 match: "0414-123.45.67" gives 04141234567, then
  // +584141234567. Ten digits without the 0 stay as they are.
  return digitsOf(typed).replace(/^0(\d{10})$/, '+58$1')
}

/** A promotion is sent as "cash", without any payment. */
export function purchaseFormOf(entries: BuyerEntries, proof?: string): RafflePurchaseForm {
  const { name, document, phone, email, method, reference } = entries
  return {
    buyerName: name,
    buyerDocument: document.toUpperCase().replaceAll(/[^A-Z0-9]/g, ''),
    buyerPhone: normalizeBuyerPhone(phone),
    buyerEmail: email.trim() || undefined,
    paymentMethod: method ?? 'cash',
    paymentReference: needsReference(method)
      ? reference.toUpperCase().replaceAll(/\s/g, '')
      : undefined,
    paymentProofBase64: proof || undefined,
  }
}
