import { useState } from 'react'
import {
  getBackendErrorMessage,
  isOutcomeUnknown,
  logFailure,
  showFailure,
  statusOf,
} from '@/core/net/failures'
import { whenIdle } from '@/core/screens/whenIdle'
import { useOperation } from '@/core/writes/useOperation'
import { readsOfOrders } from '@/store/orders/orderQueries'
import type { Order } from '@/store/orders/orderRecords'
import type { Store } from '@/store/records'
import { catalogueOf } from '@/store/storeBySlug'
import { toast } from '@/ui/overlays/toast'
import { rememberCustomer } from '../customers/recentCustomers'
import { holdsAllOf, isSameGoods } from '../sale/cart'
import { type Counter, isOpenSale, totalOf, useSaleRates } from '../sale/sale'
import type { Tables } from '../tables/Tables'
import { afterCharge } from './afterCharge'
import { type Charge, counterCharge, keptCharge, qrCharge, sendCharge } from './charge'
import { leftForLater, paymentOf, qrRefusal } from './payment'
import { useTodaysPrices } from './useTodaysPrices'

/**
 * Shown when a sale without an answer is to be paid in another way: sent again, it would keep its
 * first payment.
 */
const OTHER_WAY = ({ qrFires }: Charge) =>
  `Esta venta puede estar registrada ya, ${qrFires ? 'para pagar por QR' : 'con el primer pago'}. Pulsa «Confirmar de nuevo»; luego, en su factura, «Modificar» para cobrarla de otra forma.`

const tenderOf = ({ order: { payment_method, change_to_fires } }: Charge) =>
  JSON.stringify([{ ...payment_method, meta: null }, change_to_fires.enabled])

/**
 * Whether the same goods are now paid in another way. With other goods the amount differs, too:
 * that is said once the first sale has succeeded.
 */
const isPaidOtherwise = (open: Charge, wanted: Charge): boolean =>
  Boolean(open.qrFires) !== Boolean(wanted.qrFires) ||
  (isSameGoods(open.cart, wanted.cart) && tenderOf(open) !== tenderOf(wanted))

const isBoxClosed = (error: unknown) =>
  statusOf(error) === 409 && /caja cerrada/i.test(getBackendErrorMessage(error))

export type Checkout = ReturnType<typeof useCheckout>

/** Turns the sale into an order, and only once: its id is kept until the outcome is known. */
export function useCheckout({
  store,
  counter,
  tables,
  onSold,
  onBoxClosed,
}: {
  store: Store
  counter: Counter
  tables: Tables
  /** `isNextWaiting`: the order is of an earlier sale, and the one on the counter is still to be charged. */
  onSold: (order: Order, charge: Charge, isNextWaiting: boolean) => void
  onBoxClosed: () => void
}) {
  const [allowsFires, setAllowsFires] = useState(false)
  const terms = { rates: useSaleRates(counter), allowsFires }

  const { run, ...operation } = useOperation({
    name: `sale:${store.id}`,
    input: keptCharge,
    send: sendCharge,
    identity: ({ saleKey, order }: Charge) => [
      saleKey,
      order.items,
      order.delivery_info?.address,
      order.payment_method.source,
    ],
    refreshes: [...readsOfOrders(store.id), catalogueOf(store.slug)],
    failure: null,
    // A duplicated tab has the same sale on its counter, so a charge there clears it here.
    onDoneElsewhere: (sold) => {
      if (isOpenSale(counter.sale(), sold)) counter.change((sale) => afterCharge(sale, sold))
    },
    onSuccess: (order, sold) => {
      const before = counter.sale()
      const isEarlier = before.saleKey !== sold.saleKey || !holdsAllOf(sold.cart, before.cart)
      counter.change((sale) => afterCharge(sale, sold, order.id))
      rememberCustomer(sold.order.delivery_info?.customer)
      // An earlier sale was invoiced as it was sent, including what was taken out since.
      const total = isEarlier ? sold.total : totalOf(before)
      onSold(order, { ...sold, total }, isEarlier && counter.sale().cart.length > 0)
    },
    onFailure: (error) => {
      logFailure('Error al crear orden', error)
      // An unknown outcome shows no error here: a cashier who reads "Error" charges again.
      // `OpenSale` says what is known.
      if (isOutcomeUnknown(error)) return
      showFailure(error, 'Error al crear orden')
      if (isBoxClosed(error)) onBoxClosed()
    },
  })

  const prices = useTodaysPrices(store, counter)
  const [isChecking, setIsChecking] = useState(false)
  const charge = async (chargeOf: typeof counterCharge) => {
    if (isChecking) return
    const pressed = counter.press()
    const wanted = chargeOf(store.id, pressed.sale, terms)
    const { open } = operation
    if (open && isOpenSale(pressed.sale, open) && isPaidOtherwise(open, wanted)) {
      toast.error(OTHER_WAY(open), { duration: 10_000 })
      return
    }
    if (operation.isRunning || operation.open) {
      await run(wanted)
      return
    }
    setIsChecking(true)
    // Another device may have charged the same table while the payment was open here.
    const [isRead] = await Promise.all([tables.bringUpToDate({ isPaying: true }), prices.settle()])
    setIsChecking(false)
    // A sale that has changed isn't charged by this press: the dialog says what is different first.
    if (isRead && pressed.isUnchanged()) {
      await run(chargeOf(store.id, counter.sale(), terms))
    }
  }

  return {
    ...operation,
    isRunning: operation.isRunning || isChecking,
    terms,
    priceChangesIn: prices.changesIn,
    /** Called when a payment opens: reads today's prices and the table's account. */
    lookAgain: () => {
      // A sale that may have been charged keeps its prices.
      if (!isOpenSale(counter.sale(), operation.open)) prices.read()
      whenIdle(() => void tables.bringUpToDate())
    },
    allowFires: (isAllowed: boolean) => {
      setAllowsFires(isAllowed)
      if (!isAllowed) counter.change(({ payments }) => ({ payments: { ...payments, fires: '' } }))
    },
    checkoutPos: async () => {
      const sale = counter.sale()
      if (sale.cart.length === 0) toast.error('El carrito está vacío')
      else if (!paymentOf(sale, terms).isComplete && leftForLater(sale) === 0) {
        toast.error('Falta completar el pago')
      } else await charge(counterCharge)
    },
    startQrSale: async () => {
      const sale = counter.sale()
      const refusal = qrRefusal(sale, terms.rates)
      if (refusal) toast.error(refusal)
      else await charge(qrCharge)
    },
  }
}
