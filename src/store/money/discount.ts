import { toCents, toNumber } from '@/core/numbers'
import type { WireNumber } from '@/core/wire'

export interface Discounted {
  /** In force for the customer: their own, else their tier's. */
  discount_percentage?: WireNumber | null
}

export const discountPercentOf = (customer: Discounted | null | undefined): number =>
  Math.min(100, Math.max(0, toNumber(customer?.discount_percentage)))

/** What goods worth so many dollars cost a customer less. Till and back end both ask here. */
export const discountOn = (dollars: number, customer: Discounted | null | undefined): number =>
  toCents((dollars * discountPercentOf(customer)) / 100) / 100
