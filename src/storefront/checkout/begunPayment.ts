import { useEffect, useState } from 'react'
import { privateDraft } from '@/core/session/privateDraft'
import { useAuth } from '@/core/session/session'
import type { WireId } from '@/core/wire'
import { RATES_HOLD_MS } from '@/store/money/rates'
import type { CartLine, DeliveryLocation } from '@/store/orders/cartRecords'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import { isOfStore } from '../cartLines'
import { useCart } from '../CartProvider'
import { EMPTY_DETAILS, type OrderDetails } from './orderDetails'
import { EMPTY_PAYMENT, type PaymentData } from './payment'

/** The rates that a payment began with: its money may be on the way already. */
export interface HeldRates {
  rates: CurrencySnapshot
  since: number
  /** They replaced others, which the back end no longer took. */
  hasMoved: boolean
}

/** An order that is being paid, as far as it was entered. */
interface Begun {
  isOpen: boolean
  data: PaymentData
  details: OrderDetails
  held: HeldRates | null
  /** Where it goes; none until that was said. */
  place?: DeliveryLocation | null
}

const NOT_BEGUN: Begun = {
  isOpen: false,
  data: EMPTY_PAYMENT,
  details: EMPTY_DETAILS,
  held: null,
}

const draftOf = (storeId: WireId) => privateDraft<Begun>(`payment:${storeId}`, 'session')

function readBegun(storeId: WireId, cart: CartLine[]): Begun {
  const begun = draftOf(storeId).read()
  const isHonoured = Date.now() - (begun?.held?.since ?? 0) <= RATES_HOLD_MS
  // Without its lines it was ordered meanwhile.
  return begun && isHonoured && cart.some(isOfStore(storeId)) ? begun : NOT_BEGUN
}

/** Whether the page went while its payment was open: it then opens with it again. */
export const wasBeingPaid = (storeId: WireId, cart: CartLine[]): boolean =>
  readBegun(storeId, cart).isOpen

/**
 * What was entered for a store's order. Paying in Bs means a visit to the bank's app, while a cheap
 * phone drops the page: so it stays in this tab for as long as its rates hold, all but the photo.
 */
export function useBegunPayment(storeId: WireId) {
  const { user } = useAuth()
  const { cart, deliveryPlaces } = useCart()
  const [begun, setBegun] = useState(() => readBegun(storeId, cart))
  const chosen = deliveryPlaces[storeId]
  const place = chosen === undefined ? begun.place : chosen
  useEffect(() => {
    const data = { ...begun.data, cashProof: null }
    draftOf(storeId).write(begun.held && { ...begun, data, place })
  }, [storeId, begun, place, user?.id])

  const change = (changes: Partial<Begun>) => setBegun((now) => ({ ...now, ...changes }))
  return {
    ...begun,
    place,
    show: (isOpen: boolean) => change({ isOpen }),
    hold: (held: HeldRates) => change({ held }),
    changeData: (data: Partial<PaymentData>) =>
      setBegun((now) => ({ ...now, data: { ...now.data, ...data } })),
    changeDetails: (details: Partial<OrderDetails>) =>
      setBegun((now) => ({ ...now, details: { ...now.details, ...details } })),
    /** It was ordered: the next order is paid afresh, by the same person. */
    end: () => change({ isOpen: false, data: EMPTY_PAYMENT, held: null }),
  }
}

export type BegunPayment = ReturnType<typeof useBegunPayment>
