import { formatAmount } from '@/core/format'
import { toCents, toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import type { Discounted } from '@/store/money/discount'
import { debtOf, overpaidFor } from './debts'
import { amountBy, bsRatePaid, leftToPay, moneyOf, paidOf, worthOf } from './orderMoney'
import type { Invoice } from './orderRecords'
import { isCancelled } from './orderStatus'
import { soldIn, type SoldLine } from './soldLines'

// A sale that corrects an invoice keeps the terms of that invoice. Till and back end both ask here, so that
// the sum collected is the sum invoiced.

/** How far an invoice is paid. That may change until the sale that corrects it is charged. */
interface PaidTerms {
  /** Bolívares per dollar. */
  bs: number | null
  /** What was paid and counts for the new sale, in dollars. */
  paid?: number
  /** The ways in which it was paid. The new sale must count it in the same ones, or the cash box is wrong. */
  ways?: string
  /** What the buyer sent beyond the total; the store may have returned it already. */
  overpaid?: string
  /** Fires that go back to the buyer only when the invoice is voided. */
  fires?: number
  /** What the buyer may pay later, in dollars. */
  owed?: number
  /** The number of a sale that already corrects this invoice. */
  next?: number | null
}

/** The terms of an invoice. Goods that are given back are refunded at the price that was paid for them. */
export interface SoldTerms extends Discounted, PaidTerms {
  lines: SoldLine[]
  /** The address of a delivery, and the fee that the buyer pays for it. */
  delivery: { address: string; fee: number } | null
  customer_id: Invoice['customer_id']
  /** When the buyer wants the goods, if not at once. */
  scheduled_for?: string
  /** The booked hours, which the new sale may exchange for others. */
  hours?: Invoice['appointments']
}

/**
 * What the buyer may pay later: sums that aren't announced, and cash due as the goods are fetched. Nothing for
 * a delivery, whose driver collects the rest, nor for a voided or corrected invoice: what came for it has gone
 * back, or counts for the new one.
 */
function owedOf(invoice: Invoice): number {
  const { type, status, payment_status, corrected_by } = invoice
  const isOwed = payment_status === 'unpaid' && type !== 'delivery' && !corrected_by
  if (!isOwed || isCancelled(status)) return 0
  const { announced } = moneyOf(invoice)
  // An announced transfer may have come already: the buyer must not be asked for it again.
  if (announced.some(({ way }) => way.comesWith !== 'goods')) return 0
  // A buyer who pays with a large note owes only the price.
  return Math.min(debtOf(invoice) + worthOf(announced), leftToPay(invoice))
}

function waysOf(invoice: Invoice): string {
  const { received, returned } = moneyOf(invoice)
  const kept = received.flatMap(({ way, amount }) => {
    const cents = toCents(amount - amountBy(way.id, returned))
    return way.comesWith === 'order' || cents <= 0
      ? []
      : way.report.lead + formatAmount(cents / 100)
  })
  return kept.join(' · ')
}

export const paidTermsOf = (invoice: Invoice): PaidTerms => ({
  bs: bsRatePaid(invoice),
  paid: paidOf(invoice),
  ways: waysOf(invoice),
  overpaid: overpaidFor(invoice),
  fires: isCancelled(invoice.status) ? 0 : amountBy('fires', moneyOf(invoice).received),
  owed: owedOf(invoice),
  next: invoice.corrected_by,
})

export function soldTermsOf(invoice: Invoice): SoldTerms {
  const { type, delivery_info: place, delivery_fee_usdt, scheduled_order } = invoice
  const fee = toNumber(delivery_fee_usdt)
  return {
    lines: soldIn(invoice),
    delivery: type === 'delivery' && place?.address ? { address: place.address, fee } : null,
    customer_id: invoice.customer_id,
    discount_percentage: invoice.discount_percentage,
    scheduled_for: scheduled_order?.enabled ? scheduled_order.scheduled_for : undefined,
    hours: invoice.appointments,
    ...paidTermsOf(invoice),
  }
}

/** The till gives no credit: a correction may not raise what the buyer owes. */
export const isMoreOwed = ({ owed = 0, paid = 0 }: SoldTerms, total: number): boolean =>
  toCents(total - paid) > toCents(owed)

/** How much of a corrected sale may be paid later, less what was paid before; 0 if all is due now. */
export function stillOwed(before: SoldTerms, total: number): number {
  const left = toCents(total - (before.paid ?? 0))
  return left > 1 && !isMoreOwed(before, total) ? left / 100 : 0
}

/** The terms of a sale, besides the prices of its goods. */
interface Terms extends Discounted {
  bs: number | null
  /** The buyer who gets the discount. */
  customer_id: WireId | null
  address: string | null | undefined
  /** The delivery fee to that address. */
  fee: number
}

/**
 * Today's terms, with those of the corrected invoice in place of their own. To the same address the fee never
 * rises, even if fewer goods no longer earn free delivery.
 */
export function termsWith<Today extends Partial<Terms>>(
  before: SoldTerms | null | undefined,
  today: Today,
): Today {
  if (!before) return today
  const { bs, delivery, customer_id, discount_percentage } = before
  const kept: Partial<Terms> = {}
  if (bs !== null) kept.bs = bs
  if (delivery && delivery.address === today.address && today.fee !== undefined) {
    kept.fee = Math.min(delivery.fee, today.fee)
  }
  if (sameId(customer_id, today.customer_id) && discount_percentage != null) {
    kept.discount_percentage = discount_percentage
  }
  return { ...today, ...kept }
}
