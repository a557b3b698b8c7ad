import { positive, toAmountText, toNumber } from '@/core/numbers'
import type { NewPurchasePayment } from '@/store/stock/purchaseRecords'
import { isSameSum } from '@/store/stock/purchaseSums'
import { isInBolivars } from '../purchases/supplierPaymentMethods'
import type { Money, Rate } from './costs'

export interface PurchasePaymentDraft {
  method: string
  amount: string
  /** The invoice's total when this amount was typed; absent for an amount that was filled in. */
  typedAt?: Money
  /** A typed rate; without one, the day's rate holds. */
  rate?: string
}

export interface PaymentSplit {
  /** In the order in which they were ticked; there always is one. */
  drafts: PurchasePaymentDraft[]
}

export const BY_CARD: PaymentSplit = { drafts: [{ method: 'bs_pos', amount: '' }] }

/** The invoice's one rate: that typed for a payment in bolívares, else the day's. */
export function rateOf({ drafts }: PaymentSplit, dayRate: Rate): Rate {
  const typed = drafts.find(({ method, rate }) => isInBolivars(method) && positive(rate))
  return positive(typed?.rate) ?? dayRate
}

const dueBy = (method: string, total: Money) => (isInBolivars(method) ? total.ves : total.usd)

/** Whether a typed amount stays as it is. One that paid the whole total follows it instead. */
function isOwnAmount({ method, amount, typedAt }: PurchasePaymentDraft, total: Money): boolean {
  if (!typedAt) return false
  const isStillTyping = typedAt.usd === total.usd && typedAt.ves === total.ves
  return isStillTyping || !positive(amount) || !isSameSum(amount, dueBy(method, typedAt))
}

/** A single payment follows the invoice's total, until another amount is typed. */
export function draftsOf({ drafts }: PaymentSplit, total: Money): PurchasePaymentDraft[] {
  if (drafts.length > 1) return drafts
  return drafts.map((draft) => {
    if (isOwnAmount(draft, total)) return draft
    const due = dueBy(draft.method, total)
    return { ...draft, amount: due > 0 ? toAmountText(due) : '', typedAt: undefined }
  })
}

export function togglePaymentMethod(
  split: PaymentSplit,
  total: Money,
  method: string,
): PaymentSplit {
  const drafts = draftsOf(split, total)
  const removed = drafts.find((draft) => draft.method === method)
  if (!removed) return { drafts: [...drafts, { method, amount: '' }] }
  const others = drafts.filter((draft) => draft !== removed)
  if (others.length === 0 && method === 'bs_pos') return split
  const left = others.length > 0 ? others : BY_CARD.drafts
  // The supplier's rate stays when the way of payment changes.
  return { drafts: left.map((draft) => ({ ...draft, rate: draft.rate || removed.rate })) }
}

export const updatePaymentDraft = (
  split: PaymentSplit,
  total: Money,
  method: string,
  patch: Pick<Partial<PurchasePaymentDraft>, 'amount' | 'rate'>,
): PaymentSplit => ({
  drafts: draftsOf(split, total).map((one) =>
    one.method === method
      ? { ...one, ...patch, ...(patch.amount !== undefined && { typedAt: total }) }
      : one,
  ),
})

/** The payments as they are sent, without empty ones. */
export const paymentsOf = (drafts: PurchasePaymentDraft[], dayRate: Rate): NewPurchasePayment[] =>
  drafts
    .filter(({ amount }) => positive(amount))
    .map(({ method, amount, rate }) =>
      isInBolivars(method)
        ? {
            method,
            currency: 'bs',
            amount_original: amount,
            exchange_rate: positive(rate) ?? dayRate,
          }
        : {
            method,
            currency: 'usdt',
            amount_original: amount,
            amount_usdt: amount,
            exchange_rate: 1,
          },
    )

/** What was paid in both currencies. Bolívares are unknown if dollars were paid and the day has no rate. */
export function paidWith(payments: NewPurchasePayment[], dayRate: Rate) {
  const paid = { usd: 0, ves: 0 }
  for (const { currency, amount_original, exchange_rate } of payments) {
    const [amount, rate] = [toNumber(amount_original), positive(exchange_rate)]
    paid.usd += rate ? amount / rate : 0
    paid.ves += currency === 'bs' ? amount : amount * (dayRate ?? Number.NaN)
  }
  return { usd: paid.usd, ves: toNumber(paid.ves, null) }
}
