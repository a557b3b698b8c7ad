import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useTabOwner } from '@/core/session/useSessionRenewal'
import { sameId, type WireId } from '@/core/wire'
import { useCart } from '../CartProvider'
import type { Basket } from './basket'
import { EMPTY_DETAILS, EMPTY_PAYMENT } from './emptyPayment'
import { type Begun, type HeldRates, keepPayment, keptPayment } from './keptPayment'
import { beginTransfer, endTransfer } from './openTransfer'
import { type OrderDetails } from './orderDetails'
import { isTransferring, type PaymentData, pricedIn, pricesOf } from './payment'
import { watchEndedPayments } from './paymentDraft'

const NOT_BEGUN: Begun = {
  isOpen: false,
  data: EMPTY_PAYMENT,
  details: EMPTY_DETAILS,
  held: null,
  askedAt: 0,
}

/**
 * What was entered for a store's order. It outlasts a reload: paying in bolívares means a visit
 * to the bank's application, and a cheap phone drops the page then.
 */
export function useBegunPayment(storeId: WireId) {
  const owner = useTabOwner()
  const { cart } = useCart()
  const [begun, setBegun] = useState(() => keptPayment(storeId, cart) ?? NOT_BEGUN)
  const [begunBy, setBegunBy] = useState(owner)
  if (begunBy !== owner) {
    setBegunBy(owner)
    // A visitor who signs in goes on paying. Another user must not find what was typed.
    if (begunBy !== null) setBegun(NOT_BEGUN)
  }
  useEffect(() => keepPayment(storeId, begun), [storeId, begun, owner])
  const isTransfer = begun.isOpen && isTransferring(begun.data, undefined)
  const wasTransfer = useRef(false)
  useEffect(() => {
    if (isTransfer) beginTransfer(storeId)
    // A transfer ends with its payment, not when the screen is left: its reference may still be asked for.
    // A payment that began no transfer ends none, as in a tab that was opened after the visit to the bank.
    else if (wasTransfer.current) endTransfer(storeId)
    wasTransfer.current = isTransfer
  }, [storeId, isTransfer, owner])

  const end = () => {
    // The placed order has ended its transfer. One that is open now is the next order's.
    wasTransfer.current = false
    // The next order is wanted at once again.
    setBegun(({ details, ...now }) => ({
      ...now,
      isOpen: false,
      data: EMPTY_PAYMENT,
      details: { ...details, scheduledFor: null },
      held: null,
    }))
  }
  const hearEnd = useEffectEvent((endedId: WireId) => {
    if (sameId(endedId, storeId)) end()
  })
  useEffect(() => watchEndedPayments((endedId) => hearEnd(endedId)), [])

  const change = (changes: Partial<Begun>) => setBegun((now) => ({ ...now, ...changes }))
  return {
    ...begun,
    open: (basket: Basket) =>
      change({
        isOpen: true,
        askedAt: Date.now(),
        prices: pricesOf(pricedIn(basket)),
      }),
    close: () => change({ isOpen: false }),
    refused: () => change({ askedAt: Date.now() }),
    hold: (held: HeldRates) => change({ held }),
    changeData: (data: Partial<PaymentData>) =>
      setBegun((now) => ({ ...now, data: { ...now.data, ...data } })),
    changeDetails: (details: Partial<OrderDetails>) =>
      setBegun((now) => ({ ...now, details: { ...now.details, ...details } })),
    /** Called for an order that another tab has placed, maybe long ago. */
    end,
  }
}

export type BegunPayment = ReturnType<typeof useBegunPayment>
