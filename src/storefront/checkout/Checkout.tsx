import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { InsufficientFiresModal } from '@/core/money/InsufficientFiresModal'
import { getBackendErrorMessage, isOutcomeUnknown } from '@/core/net/failures'
import { readAgain } from '@/core/net/queryClient'
import { useAuth } from '@/core/session/session'
import type { Order } from '@/store/orders/orderRecords'
import { pollCatalogue } from '@/store/pollCatalogue'
import { storeBySlugQuery } from '@/store/storeBySlug'
import { toast } from '@/ui/overlays/toast'
import { useCart } from '../CartProvider'
import { isOfStore } from '../globalCart/cartLines'
import { adoptVisitorLines } from '../globalCart/cartStore'
import { QUOTES } from '../queries'
import { goodsOf } from './basket'
import { CartDrawer } from './CartDrawer'
import { DeliveryLocationModal } from './DeliveryLocationModal'
import { GuestInfoModal } from './GuestInfoModal'
import { Obstacles } from './Obstacles'
import { OpenPurchase } from './OpenPurchase'
import { hasOpenTransfer } from './openTransfer'
import { detailsRefusal } from './orderDetails'
import { toOrderRequest } from './orderRequest'
import { isTransferring } from './payment'
import { PaymentModal } from './PaymentModal'
import { PaymentSummary } from './PaymentSummary'
import { orderAt, partOf } from './purchase'
import type { StoreCheckoutProps } from './StoreCheckout'
import { UnansweredTransfer } from './UnansweredTransfer'
import { useBegunPayment } from './useBegunPayment'
import { useDelivery } from './useDelivery'
import { useDeliveryPlaces } from './useDeliveryPlaces'
import { useEndedOffers } from './useEndedOffers'
import { useOrderedElsewhere } from './useOrderedElsewhere'
import { useOrdering } from './useOrdering'
import { usePayment } from './usePayment'
import { usePaymentRates } from './usePaymentRates'
import { isForgotten, useTripToBank } from './useTripToBank'

/** Asked when the transfer was begun in another tab: this order goes out without its reference. */
const TRANSFERRED = 'Empezaste a pagar este pedido por transferencia. ¿Confirmarlo sin ella?'

/** The way from a store's cart to an order. */
export function Checkout({
  store,
  rates: pageRates,
  displayCurrencies,
  isCartOpen,
  onCloseCart,
  onReopenDocument,
  onOrdered,
}: StoreCheckoutProps) {
  const { user } = useAuth()
  const { cart } = useCart()
  const { holdPlace, forgetPlace } = useDeliveryPlaces()
  const begun = useBegunPayment(store.id)
  // The store is read again during the payment: the last unit may be sold while the buyer is at their bank.
  const catalogue = useQuery({
    ...storeBySlugQuery(store.slug),
    refetchInterval: (query) => begun.isOpen && !isForgotten(begun) && pollCatalogue(query),
    refetchIntervalInBackground: user !== null && isTransferring(begun.data, store),
    // No second try on a hidden page: it waits there, and holds up the next regular read.
    retry: (failures, error) => failures < 2 && isOutcomeUnknown(error) && !document.hidden,
  })
  const { details, askedAt } = begun
  const [isAskingPlace, setIsAskingPlace] = useState(false)
  const [isAskingDetails, setIsAskingDetails] = useState(false)
  const [isShortOfFires, setIsShortOfFires] = useState(false)

  const lines = cart.filter(isOfStore(store.id))
  const endedOffers = useEndedOffers(lines, askedAt)
  const goods = goodsOf(store.id, lines, catalogue.data, askedAt, endedOffers)
  const { basket, delivery } = useDelivery(store, goods)
  const paymentRates = usePaymentRates(pageRates, begun)
  const { rates } = paymentRates
  const payment = usePayment({ settings: store.settings, displayCurrencies, rates, basket, begun })
  const checkout = { store, basket, payment, details, customerId: user?.id ?? null }

  const finish = ({ invoice_number }: Pick<Order, 'invoice_number'>) => {
    onCloseCart()
    if (invoice_number) onOrdered(invoice_number)
  }
  useOrderedElsewhere(store.id, (order) => {
    if (ordering.isRunning) return
    begun.end()
    forgetPlace(store.id)
    if (!begun.isOpen) return
    toast('Ya hiciste este pedido en otra pestaña.')
    finish(order)
  })

  const readStoreAgain = () => {
    void catalogue.refetch()
    readAgain([QUOTES])
  }
  const ordering = useOrdering({
    isShown: isCartOpen,
    onPlaced: (orders) => {
      const order = orderAt(orders, store.id)
      if (order) finish(order)
      else toast('Era tu pedido anterior. Este aún falta por confirmar.')
    },
    onRefused: (error) => {
      const reason = getBackendErrorMessage(error, '')
      if (/fuegos insuficiente/i.test(reason)) return setIsShortOfFires(true)
      if (/no cubre|tasa/i.test(reason)) void paymentRates.renew()
      // Offers and holds that have ended since now show as such.
      begun.refused()
      readStoreAgain()
    },
  })

  const openPayment = () => {
    begun.open(basket)
    holdPlace(store.id, basket.place)
    paymentRates.hold()
    // The store's bank data must be current, however new the page is: money is sent by it.
    readStoreAgain()
  }

  // An order that is on its way, or has no answer, may have taken the last unit itself.
  const obstacle = ordering.isRunning || ordering.open ? undefined : basket.obstacles[0]
  useTripToBank({ store, begun, payment, paymentRates, lines, obstacle, readStoreAgain })

  const missingDetails = () => detailsRefusal(details, { isVisitor: !user, place: basket.place })

  const handleCheckout = () => {
    if (ordering.isRunning) return
    if (delivery.isLocating) {
      // The search for the device has a notice of its own, which says what it is for.
      toast('Espera un momento.')
      return
    }
    const refusal =
      basket.refusal ?? (payment.figures.isComplete ? null : 'Falta completar el pago')
    const missing = missingDetails()
    if (refusal) {
      toast.error(refusal)
      if (delivery.quote.state === 'failed') delivery.quote.askAgain()
    } else if (missing) {
      toast.error(missing)
      setIsAskingDetails(!user)
    } else if (
      isTransferring(payment.data, store) ||
      !hasOpenTransfer(store.id, cart) ||
      window.confirm(TRANSFERRED)
    ) {
      void ordering.run({ parts: [partOf(basket)], askedAt, order: toOrderRequest(checkout) })
    }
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
    adoptVisitorLines(userId)
    setIsAskingDetails(false)
    toast.success('Sesión iniciada. Ahora confirma tu pedido para continuar.')
  }

  // An order without an answer may have taken the last unit itself, even days ago, so it is
  // shown instead of obstacles.
  const notice = (
    <>
      <OpenPurchase ordering={ordering} />
      {!ordering.open && lines.length > 0 && (
        <>
          {basket.obstacles.length > 0 && <UnansweredTransfer storeId={store.id} />}
          <Obstacles {...basket} />
        </>
      )}
    </>
  )
  // Rendered inside the dialog that asks for the place, to lie above it.
  const placeDialog = (
    <DeliveryLocationModal
      {...{ store, delivery }}
      isOpen={isAskingPlace}
      onClose={() => setIsAskingPlace(false)}
      subtotal={basket.subtotal}
    />
  )

  return (
    <CartDrawer
      {...{ cart, store, basket, rates, displayCurrencies, onReopenDocument }}
      isOpen={isCartOpen}
      onClose={onCloseCart}
      isPlacing={ordering.isRunning}
      // The open payment shows the notice itself.
      notice={!begun.isOpen && notice}
      onChooseLocation={() => setIsAskingPlace(true)}
      onRemoveDelivery={() => delivery.want(false)}
      onPay={openPayment}
    >
      {!begun.isOpen && placeDialog}
      <PaymentModal
        {...{ basket, payment, paymentRates, ordering, handleCheckout }}
        isOpen={begun.isOpen}
        onBuyFires={() => setIsShortOfFires(true)}
        onClose={() => {
          begun.close()
          ordering.leave()
        }}
        summary={
          <>
            {!ordering.isRunning && <UnansweredTransfer storeId={store.id} />}
            <PaymentSummary
              {...{ payment, basket, delivery, details }}
              location={(catalogue.data?.store ?? store).location}
              onDeliver={store.can_do_delivery ? () => setIsAskingPlace(true) : undefined}
              onDetails={begun.changeDetails}
              onEditDetails={() => setIsAskingDetails(true)}
            />
          </>
        }
      >
        {begun.isOpen && placeDialog}
        <GuestInfoModal
          {...{ store, delivery, details, handleGuestConfirm }}
          isOpen={isAskingDetails && !user}
          onClose={() => setIsAskingDetails(false)}
          onChange={begun.changeDetails}
          onSignedIn={handleSignedIn}
        />
        <InsufficientFiresModal
          isOpen={isShortOfFires}
          onClose={() => setIsShortOfFires(false)}
          missingFires={payment.missingFires}
        />
      </PaymentModal>
    </CartDrawer>
  )
}
