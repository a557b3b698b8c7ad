import { positive, toAmountText, toNumber } from '@/core/numbers'
import type { NewPurchasePayment } from '@/store/stock/purchaseRecords'
import { isSameSum } from '@/store/stock/purchaseSums'
import { isInBolivars } from '../purchases/supplierPaymentMethods'
import type { Money, Rate } from './costs'

export interface PurchasePaymentDraft {
  method: string
  amount: string
  /** The invoice's total when somebody typed this amount; absent for one that filled itself in. */
  typedAt?: Money
  /** Absent until somebody types one: the day's rate holds. */
  rate?: string
}

export interface PaymentSplit {
  /** In the order in which they were ticked; never none. */
  drafts: PurchasePaymentDraft[]
}

export const BY_CARD: PaymentSplit = { drafts: [{ method: 'bs_pos', amount: '' }] }

/** An invoice has one rate: that by which its supplier was paid, if somebody typed it, else the day's. */
export function rateOf({ drafts }: PaymentSplit, dayRate: Rate): Rate {
  const typed = drafts.find(({ method, rate }) => isInBolivars(method) && positive(rate))
  return positive(typed?.rate) ?? dayRate
}

const dueBy = (method: string, total: Money) => (isInBolivars(method) ? total.ves : total.usd)

/** Whoever typed less pays that much today, also once more goods are on the invoice. */
function isOwnAmount({ method, amount, typedAt }: PurchasePaymentDraft, total: Money): boolean {
  if (!typedAt) return false
  const isStillTyping = typedAt.usd === total.usd && typedAt.ves === total.ves
  return isStillTyping || !positive(amount) || !isSameSum(amount, dueBy(method, typedAt))
}

/** A single method pays the whole invoice, whatever its total becomes, until another amount is typed. */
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
  // The supplier's rate stays theirs, however they are paid in the end.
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

/** The drafts that pay something, as they are sent. */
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

/** In bolívars it is unknown when dollars were paid and the day has no rate. */
export function paidWith(payments: NewPurchasePayment[], dayRate: Rate) {
  const paid = { usd: 0, ves: 0 }
  for (const { currency, amount_original, exchange_rate } of payments) {
    const [amount, rate] = [toNumber(amount_original), positive(exchange_rate)]
    paid.usd += rate ? amount / rate : 0
    paid.ves += currency === 'bs' ? amount : amount * (dayRate ?? Number.NaN)
  }
  return { usd: paid.usd, ves: toNumber(paid.ves, null) }
}
