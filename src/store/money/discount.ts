import { toCents, toNumber } from '@/core/numbers'
import type { WireNumber } from '@/core/wire'

export interface Discounted {
  /** In force for the customer: their own, else their tier's. */
  discount_percentage?: WireNumber | null
}

export const discountPercentOf = (customer: Discounted | null | undefined): number =>
  Math.min(100, Math.max(0, toNumber(customer?.discount_percentage)))

/**
 * Whether a customer's discount still comes off a line. The web shop's prices hold it already: the back
 * end's `pricedFor` takes it off there.
 */
export const takesDiscount = ({ holds_discount }: { holds_discount?: boolean }): boolean =>
  !holds_discount

/** What such goods, worth so many dollars, cost a customer less. Till and back end both ask here. */
export const discountOn = (dollars: number, customer: Discounted | null | undefined): number =>
  toCents((dollars * discountPercentOf(customer)) / 100) / 100
