import { useRef, useState } from 'react'
import {
  getBackendErrorMessage,
  isOutcomeUnknown,
  logFailure,
  showFailure,
  statusOf,
} from '@/core/net/failures'
import { useOperation } from '@/core/writes/useOperation'
import { useRates } from '@/store/money/useRates'
import { readsOfOrders } from '@/store/orders/orderQueries'
import type { Order } from '@/store/orders/orderRecords'
import type { Store } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import { rememberCustomer } from '../customers/recentCustomers'
import { addToPosCart, isSameGoods, without } from '../sale/cart'
import { type Counter, newSale, type Sale } from '../sale/sale'
import type { Tables } from '../tables/Tables'
import { type Charge, counterCharge, qrCharge, sendCharge } from './charge'
import { paymentOf, qrRefusal } from './payment'

/** The sale on the screen once a charge stands, which may be an earlier one whose answer was lost. */
function afterCharge(sale: Sale, charge: Charge): Partial<Sale> {
  const isThisSale = sale.saleKey === charge.saleKey
  const unpaid = without(charge.account.lines, charge.cart)
  if (isThisSale) {
    return {
      ...newSale(sale.table_label),
      account: { ...charge.account, lines: unpaid },
      cart: addToPosCart(unpaid, without(sale.cart, charge.cart)),
    }
  }
  if (sale.table_label !== charge.table_label) return {}
  // After a reload the table was read with the paid lines still on it.
  const lines = without(sale.account.lines, without(charge.account.lines, unpaid))
  return {
    account: { ...sale.account, lines },
    cart: without(sale.cart, without(sale.account.lines, lines)),
  }
}

const isBoxClosed = (error: unknown) =>
  statusOf(error) === 409 && /caja cerrada/i.test(getBackendErrorMessage(error))

export type Checkout = ReturnType<typeof useCheckout>

/** Turns the sale into an order, once: its id stays until its outcome is known. */
export function useCheckout({
  store,
  counter,
  tables,
  onSold,
  onBoxClosed,
}: {
  store: Store
  counter: Counter
  tables: Tables | null
  onSold: (order: Order, charge: Charge) => void
  onBoxClosed: () => void
}) {
  const [allowsFires, setAllowsFires] = useState(false)
  const terms = { rates: useRates(), allowsFires }

  const { run, ...operation } = useOperation({
    name: `sale:${store.id}`,
    send: sendCharge,
    identity: ({ saleKey, order }: Charge) => [
      saleKey,
      order.items,
      order.delivery_info?.address,
      order.payment_method.source,
    ],
    refreshes: [
      ...readsOfOrders(store.id),
      ['store-catalogue', store.slug],
      ['store-wallet', store.id],
      ['pos-my-appointments', store.id],
    ],
    failure: null,
    onSuccess: (order, sold) => {
      counter.change((sale) => afterCharge(sale, sold))
      rememberCustomer(sold.order.delivery_info?.customer)
      onSold(order, sold)
    },
    onFailure: (error) => {
      logFailure('Error al crear orden', error)
      // "Error" would have the cashier charge again; `OpenSale` says what is known.
      if (isOutcomeUnknown(error)) return
      showFailure(error, 'Error al crear orden')
      if (isBoxClosed(error)) onBoxClosed()
    },
  })

  const checks = useRef(false)
  const [isChecking, setIsChecking] = useState(false)
  /** Another device may have charged the same table while this one's payment stood open. */
  const charge = async (wanted: Charge) => {
    if (checks.current) return
    if (tables && wanted.account.lines.length > 0 && !operation.isRunning && !operation.open) {
      checks.current = true
      setIsChecking(true)
      await tables.dropPaidElsewhere()
      checks.current = false
      setIsChecking(false)
      // This look, or the one made on opening the payment, found it changed.
      if (!isSameGoods(counter.sale().cart, wanted.cart)) return
    }
    await run(wanted)
  }

  return {
    ...operation,
    isRunning: operation.isRunning || isChecking,
    terms,
    allowFires: (isAllowed: boolean) => {
      setAllowsFires(isAllowed)
      if (!isAllowed) counter.change(({ payments }) => ({ payments: { ...payments, fires: '' } }))
    },
    checkoutPos: () => {
      const sale = counter.sale()
      if (sale.cart.length === 0) toast.error('El carrito está vacío')
      else if (!paymentOf(sale, terms).isComplete) toast.error('Falta completar el pago')
      else void charge(counterCharge(store.id, sale, terms))
    },
    startQrSale: () => {
      const sale = counter.sale()
      const refusal = qrRefusal(sale, terms.rates)
      if (refusal) toast.error(refusal)
      else void charge(qrCharge(store.id, sale, terms))
    },
  }
}
