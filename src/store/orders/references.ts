import { displayText, formatAmount } from '@/core/format'
import { digitsOf } from '@/core/typedNumbers'
import { PAYMENT_METHODS, type PaymentMethod } from '@/store/money/paymentMethods'
import { amountSaid } from './orderMoney'
import { type Paid, paymentIn } from './paymentIn'

/** The references that find a payment at the bank: the buyer's, and what staff have typed since. */
export function referencesBy(order: Paid, method: PaymentMethod): string[] {
  const paid = paymentIn(order)
  const { id, comesWith, proof } = method
  // A form may still hold the reference of a buyer who paid cash in the end.
  const isUsed = comesWith === 'acceptance' && amountSaid(order, id) > 0
  if (!isUsed) return []
  const typed = [proof && paid?.meta?.[proof], id === 'bs_transfer' && paid?.reference]
  return [...new Set(typed.map((text) => displayText(text || '').trim()).filter(Boolean))]
}

export const referencesOf = (order: Paid): string[] =>
  PAYMENT_METHODS.flatMap((method) => referencesBy(order, method))

/** "Transf. Bs 6.389,75 ref. 00112233": to compare with the bank's statement. */
export const transfersOf = (order: Paid): string[] =>
  PAYMENT_METHODS.flatMap((method) => {
    const references = referencesBy(order, method).join(', ')
    const amount = formatAmount(amountSaid(order, method.id))
    return references ? `${method.report.lead}${amount} ref. ${references}` : []
  })

/** Two references rarely share so many digits by chance. */
const TELLING_DIGITS = 6

/** Some type a bank's reference without the zeros in front, others only its last digits. */
export function isSameReference(one: string, other: string): boolean {
  if (one === other) return true
  const [shorter, longer] = [one, other]
    .map((reference) => digitsOf(reference).replace(/^0+/, ''))
    .toSorted((a, b) => a.length - b.length) as [string, string]
  return shorter.length >= TELLING_DIGITS && longer.endsWith(shorter)
}

/** Four digits tell no transfer apart: many references end in the same ones. */
export const isTelling = (reference: string): boolean =>
  digitsOf(reference).length >= TELLING_DIGITS

export const tellingReferencesOf = (order: Paid): string[] => referencesOf(order).filter(isTelling)
