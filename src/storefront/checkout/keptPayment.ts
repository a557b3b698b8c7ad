import type { WireId } from '@/core/wire'
import { PAYMENT_KEPT_MS } from '@/store/money/rates'
import type { CartLine } from '@/store/orders/cartRecords'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import { isOfStore, isStillInCart } from '../globalCart/cartLines'
import { wasOrderedSince } from './lastOrder'
import type { OrderDetails } from './orderDetails'
import type { PaymentData } from './payment'
import { paymentDraft } from './paymentDraft'

/** The rates that a payment began with. They stay, because its money may be on the way. */
export interface HeldRates {
  rates: CurrencySnapshot
  since: number
  /** They have replaced others, which the back end no longer accepted. */
  hasMoved: boolean
}

/** What was entered for an order that is being paid. */
export interface Begun {
  isOpen: boolean
  data: PaymentData
  details: OrderDetails
  held: HeldRates | null
  /** When the payment was opened or refused. Holds that lapse after that are left to the back end. */
  askedAt: number
  /** What each line cost when the payment opened, in dollars, by the line's signature. */
  prices?: Record<string, number>
}

/** Kept in this tab, without the photo. */
export function keepPayment(storeId: WireId, begun: Begun): void {
  const kept = begun.held && { ...begun, data: { ...begun.data, cashProof: null } }
  paymentDraft(storeId).write(kept)
}

/**
 * A payment that was begun before a reload. If all its goods were replaced since, it opens only by a press.
 */
export function keptPayment(storeId: WireId, cart: CartLine[]): Begun | null {
  const begun = paymentDraft(storeId).read()
  if (!begun || Date.now() - (begun.held?.since ?? begun.askedAt) > PAYMENT_KEPT_MS) return null
  const isOver = !cart.some(isOfStore(storeId)) || wasOrderedSince(storeId, begun.askedAt)
  if (isOver) return null
  return { ...begun, isOpen: begun.isOpen && isStillInCart(cart, storeId, begun.askedAt) }
}
