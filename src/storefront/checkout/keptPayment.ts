import type { WireId } from '@/core/wire'
import { PAYMENT_KEPT_MS } from '@/store/money/rates'
import type { CartLine } from '@/store/orders/cartRecords'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import { isOfStore, isStillInCart } from '../globalCart/cartLines'
import { wasOrderedSince } from './lastOrder'
import type { OrderDetails } from './orderDetails'
import type { PaymentData } from './payment'
import { paymentDraft } from './paymentDraft'

/** The rates that a payment began with: its money may be on the way already. */
export interface HeldRates {
  rates: CurrencySnapshot
  since: number
  /** They replaced others, which the back end no longer took. */
  hasMoved: boolean
}

/** An order that is being paid, as far as it was entered. */
export interface Begun {
  isOpen: boolean
  data: PaymentData
  details: OrderDetails
  held: HeldRates | null
  /** When the payment was opened or refused: a hold that lapses later is the back end's to judge. */
  askedAt: number
  /** What each line cost when the payment opened, in dollars, by the line's signature. */
  prices?: Record<string, number>
}

/** Stays in this tab, all but the photo. */
export function keepPayment(storeId: WireId, begun: Begun): void {
  const kept = begun.held && { ...begun, data: { ...begun.data, cashProof: null } }
  paymentDraft(storeId).write(kept)
}

/** A payment that began before the page did. Over goods that were all taken since, it opens only by a press. */
export function keptPayment(storeId: WireId, cart: CartLine[]): Begun | null {
  const begun = paymentDraft(storeId).read()
  if (!begun || Date.now() - (begun.held?.since ?? begun.askedAt) > PAYMENT_KEPT_MS) return null
  const isOver = !cart.some(isOfStore(storeId)) || wasOrderedSince(storeId, begun.askedAt)
  if (isOver) return null
  return { ...begun, isOpen: begun.isOpen && isStillInCart(cart, storeId, begun.askedAt) }
}
