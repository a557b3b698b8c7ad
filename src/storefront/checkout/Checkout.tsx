import { useState } from 'react'
import { toast } from '@/ui/toast'
import { useAuth } from '@/core/session'
import { useStoreBySlug } from '@/store/storeBySlug'
import { useCart } from '../CartProvider'
import { adoptVisitorLines } from '../cartStore'
import type { StoreCheckoutProps } from '../StoreCheckout'
import { atCurrentPrices, basketOf } from './basket'
import { CartDrawer } from './CartDrawer'
import { DeliveryLocationModal } from './DeliveryLocationModal'
import { GuestInfoModal } from './GuestInfoModal'
import { detailsRefusal, EMPTY_DETAILS, type OrderDetails } from './orderDetails'
import { orderRefusal } from './orderRequest'
import { PaymentModal } from './PaymentModal'
import { PaymentSummary } from './PaymentSummary'
import { useDelivery } from './useDelivery'
import { usePayment } from './usePayment'
import { usePlaceOrder } from './usePlaceOrder'

/** The way from a store's cart to an order: it holds what was entered, the dialogs show it. */
export function Checkout({
  store,
  rates,
  displayCurrencies,
  isCartOpen,
  onCloseCart,
  onReopenDocument,
}: StoreCheckoutProps) {
  const { user } = useAuth()
  const { data: catalogue } = useStoreBySlug(store.slug)
  const cart = atCurrentPrices(useCart().cart, store.id, catalogue?.products ?? [])
  const [details, setDetails] = useState(EMPTY_DETAILS)
  const [isLocating, setIsLocating] = useState(false)
  const [isPaying, setIsPaying] = useState(false)
  const [isAskingDetails, setIsAskingDetails] = useState(false)

  const basket = basketOf(cart, store.id)
  const delivery = useDelivery(store, basket)
  const payment = usePayment({
    settings: store.settings,
    displayCurrencies,
    rates,
    items: basket.items,
    total: basket.subtotal + delivery.fee,
  })
  const checkout = {
    store,
    basket,
    delivery,
    payment,
    details,
    customerId: user?.id ?? null,
  }
  const order = usePlaceOrder({
    onPlaced: () => {
      onCloseCart()
      setIsPaying(false)
      payment.reset()
    },
  })

  const changeDetails = (change: Partial<OrderDetails>) =>
    setDetails((current) => ({ ...current, ...change }))
  const missingDetails = () => detailsRefusal(details, { isVisitor: !user, delivery })

  const handleCheckout = () => {
    if (order.isPlacing) return
    const refusal = orderRefusal(checkout)
    const missing = missingDetails()
    if (refusal) {
      toast.error(refusal)
      if (delivery.quote.state === 'failed') delivery.quote.askAgain()
    } else if (missing) {
      toast.error(missing)
      setIsAskingDetails(!user)
    } else void order.place(checkout)
  }

  const handleGuestConfirm = () => {
    const missing = missingDetails()
    if (missing) {
      toast.error(missing)
      return
    }
    setIsAskingDetails(false)
    handleCheckout()
  }

  const handleSignedIn = (userId: string) => {
    adoptVisitorLines(userId, store.id)
    setIsAskingDetails(false)
    toast.success('Sesión iniciada. Ahora confirma tu pedido para continuar.')
  }

  return (
    <CartDrawer
      {...{ cart, store, basket, delivery, rates, displayCurrencies, onReopenDocument }}
      isOpen={isCartOpen}
      onClose={onCloseCart}
      isPlacing={order.isPlacing}
      onChooseLocation={() => setIsLocating(true)}
      onPay={() => setIsPaying(true)}
    >
      <DeliveryLocationModal
        {...{ store, delivery }}
        isOpen={isLocating}
        onClose={() => setIsLocating(false)}
        subtotal={basket.subtotal}
      />
      <PaymentModal
        {...{ payment, order, handleCheckout }}
        isOpen={isPaying}
        onClose={() => {
          setIsPaying(false)
          order.leave(checkout)
        }}
        summary={
          <PaymentSummary
            {...{ payment, delivery, details }}
            onDetails={changeDetails}
            onEditDetails={() => setIsAskingDetails(true)}
          />
        }
      >
        <GuestInfoModal
          {...{ store, delivery, details, handleGuestConfirm }}
          isOpen={isAskingDetails && !user}
          onClose={() => setIsAskingDetails(false)}
          onChange={changeDetails}
          onSignedIn={handleSignedIn}
        />
      </PaymentModal>
    </CartDrawer>
  )
}
