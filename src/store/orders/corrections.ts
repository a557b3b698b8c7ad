import { formatAmount } from '@/core/format'
import { toCents, toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import type { Discounted } from '@/store/money/discount'
import { debtOf, overpaidFor } from './debts'
import { amountBy, bsRatePaid, leftToPay, moneyOf, paidOf, worthOf } from './orderMoney'
import type { Invoice } from './orderRecords'
import { isCancelled } from './orderStatus'
import { soldIn, type SoldLine } from './soldLines'

// What an invoice was sold at holds for the sale that corrects it. Till and back end both ask here, so that
// what is collected is what is invoiced.

/** How far an invoice is paid, which may change until the sale that corrects it is charged. */
interface PaidTerms {
  /** Bolívares per dollar. */
  bs: number | null
  /** What the new sale counts again, in dollars. */
  paid?: number
  /** How that came: counted in another way, no drawer agrees by currency. */
  ways?: string
  /** What its buyer has sent beyond that; it may have gone back already. */
  overpaid?: string
  /** Fires that go back to its buyer once it is voided, and not before. */
  fires?: number
  /** What its buyer pays later, in dollars. */
  owed?: number
  /** The number of a sale that corrects it already. */
  next?: number | null
}

/** What an invoice was sold at. Whoever gives part of it back gets what that cost, and no less. */
export interface SoldTerms extends Discounted, PaidTerms {
  lines: SoldLine[]
  /** Where it is brought, and what its buyer pays for that. */
  delivery: { address: string; fee: number } | null
  customer_id: Invoice['customer_id']
  /** When its buyer wants it, if not at once. */
  scheduled_for?: string
  /** What it has booked, which is given up for another hour. */
  hours?: Invoice['appointments']
}

/**
 * What nobody has announced, and the cash that comes as the goods are fetched. A driver collects what a
 * delivery leaves to pay. What came for an invoice that is charged anew counts there, and goes back with
 * one that is voided: neither can be taken over once more.
 */
function owedOf(invoice: Invoice): number {
  const { type, status, payment_status, corrected_by } = invoice
  const isOwed = payment_status === 'unpaid' && type !== 'delivery' && !corrected_by
  if (!isOwed || isCancelled(status)) return 0
  const { announced } = moneyOf(invoice)
  // A transfer that nobody has looked up would be asked for once more.
  if (announced.some(({ way }) => way.comesWith !== 'goods')) return 0
  // Who brings a large note owes no more than the price.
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

/** The till gives no credit: nobody may owe more than they did. */
export const isMoreOwed = ({ owed = 0, paid = 0 }: SoldTerms, total: number): boolean =>
  toCents(total - paid) > toCents(owed)

/**
 * What a sale of this total may leave to pay later if it takes over what was paid before; 0 where it must
 * be paid now.
 */
export function stillOwed(before: SoldTerms, total: number): number {
  const left = toCents(total - (before.paid ?? 0))
  return left > 1 && !isMoreOwed(before, total) ? left / 100 : 0
}

/** What a sale is reckoned at besides its goods. */
interface Terms extends Discounted {
  bs: number | null
  /** To whom the discount is given. */
  customer_id: WireId | null
  address: string | null | undefined
  /** What bringing it there costs. */
  fee: number
}

/**
 * Today's terms, or as many of them as are asked about, with those that still hold of an invoice. To the
 * same place its goods get no dearer, though fewer of them may not be brought for nothing any more.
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
