import { toCents, toNumber } from '@/core/numbers'
import type { WireNumber } from '@/core/wire'

export interface Discounted {
  /** The customer's own discount, else that of their tier. */
  discount_percentage?: WireNumber | null
}

export const discountPercentOf = (customer: Discounted | null | undefined): number =>
  Math.min(100, Math.max(0, toNumber(customer?.discount_percentage)))

/**
 * Whether a customer's discount still comes off a line. Prices in the web shop already include it (`pricedFor`
 * in the back end).
 */
export const takesDiscount = ({ holds_discount }: { holds_discount?: boolean }): boolean =>
  !holds_discount

/** A customer's discount, in dollars, on goods worth so many dollars. Till and back end both use it. */
export const discountOn = (dollars: number, customer: Discounted | null | undefined): number =>
  toCents((dollars * discountPercentOf(customer)) / 100) / 100
