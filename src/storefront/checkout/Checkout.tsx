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

/** In another tab, whose reference the store would never get. */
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
  // Its buyer is at the bank while the only one of its kind is sold at the till.
  const catalogue = useQuery({
    ...storeBySlugQuery(store.slug),
    refetchInterval: (query) => begun.isOpen && !isForgotten(begun) && pollCatalogue(query),
    refetchIntervalInBackground: user !== null && isTransferring(begun.data, store),
    // Behind the bank's application a second try would wait for its buyer, and hold up the next turn.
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
      // Offers and holds that have ended meanwhile now show as such.
      begun.refused()
      readStoreAgain()
    },
  })

  const openPayment = () => {
    begun.open(basket)
    holdPlace(store.id, basket.place)
    paymentRates.hold()
    // However fresh the page: money is sent by what stands here.
    readStoreAgain()
  }

  // An order on its way, or without an answer, may be what took the last one.
  const obstacle = ordering.isRunning || ordering.open ? undefined : basket.obstacles[0]
  useTripToBank({ store, begun, payment, paymentRates, lines, obstacle, readStoreAgain })

  const missingDetails = () => detailsRefusal(details, { isVisitor: !user, place: basket.place })

  const handleCheckout = () => {
    if (ordering.isRunning) return
    if (delivery.isLocating) {
      // The search has a notice of its own, which says for what.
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

  // An order without an answer may be what took the last unit, also days later.
  const notice = ordering.open ? (
    <OpenPurchase ordering={ordering} />
  ) : (
    lines.length > 0 && (
      <>
        {basket.obstacles.length > 0 && <UnansweredTransfer storeId={store.id} />}
        <Obstacles {...basket} />
      </>
    )
  )
  // Above whichever dialog asked for it.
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
      // The payment above says it itself.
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
