import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import { fiatQuery } from '@/core/money/fiat'
import { pollEvery } from '@/core/net/polling'
import { toCents, toNumber } from '@/core/numbers'
import { useDialogPile } from '@/core/screens/dialogPile'
import type { CashClosing } from '@/store/money/cashRecords'
import { useCashBox } from '@/store/money/useCashBox'
import type { DocFormEntry } from '@/store/orders/cartRecords'
import type { Product, Store } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import { shownClosing } from '../cashbox/shownClosing'
import type { OtherTotal } from '../checkout/OtherTotalDialog'
import { useCheckout } from '../checkout/useCheckout'
import { useQrPayment } from '../checkout/useQrPayment'
import type { InvoiceDeskDialogs } from '../invoices/InvoiceDesk'
import { WHOLE_ONLY } from '../sale/cart'
import { type Sale, soldTo } from '../sale/sale'
import { useDrafts } from '../sale/useDrafts'
import { tableLabelsOf } from '../tables/tableTabs'
import { counterOf } from './counterOf'
import { tellSold } from './tellSold'
import { useLastSale } from './useLastSale'

interface TillDialogs extends InvoiceDeskDialogs {
  options: Product
  letter: DocFormEntry
  payment: void
  openCash: void
  cashSummary: CashClosing
  /** When the dialog was opened: each opening starts with empty fields. */
  newCustomer: number
  delivery: Sale
  drafts: void
  otherTotal: OtherTotal
  quote: void
}

export type Till = ReturnType<typeof useTill>

/** Everything that one visit to the till works with, and how its pieces lead to each other. */
export function useTill(store: Store) {
  const [{ counter, tables }] = useState(() => counterOf(store))
  // Right after a store has set up its first tables, the catalogue is still one without tables.
  const hasTables = tableLabelsOf(store).length > 0
  useEffect(() => {
    if (hasTables) void tables.start()
  }, [tables, hasTables])
  const dialogs = useDialogPile<TillDialogs>()
  const isEmpty = () => counter.sale().cart.length === 0
  const cash = useCashBox(store.id, (closing) => dialogs.open('cashSummary', closing))
  const showAgain = useEffectEvent(() => {
    const closing = shownClosing(store.id).read()
    if (closing) dialogs.open('cashSummary', closing)
  })
  // oxlint-disable-next-line react/set-state-in-effect -- the browser's storage is outside React's state
  useEffect(() => showAgain(), [])
  const { shift } = cash
  useEffect(() => {
    // A customer who was named but ordered nothing has left by the end of the shift.
    if (shift === null && counter.sale().cart.length === 0) {
      counter.change({ ...soldTo(null), delivery: null })
    }
  }, [counter, shift])
  const drafts = useDrafts(store, counter, tables)
  const qr = useQrPayment(store.id)
  // The rates are read all day, because prices are said in bolívares. During a payment they
  // stay as its customer heard them.
  useQuery({
    ...fiatQuery,
    refetchInterval: dialogs.isOpen('payment') ? false : pollEvery(60_000),
    notifyOnChangeProps: [],
  })
  const { lastSale, changeDue, noteSale } = useLastSale(store.id, counter)
  const [seenOrders, setSeenOrders] = useState<readonly string[]>([])

  const checkout = useCheckout({
    store,
    counter,
    tables,
    onSold: (order, charge, isNextWaiting) => {
      if (!isNextWaiting) dialogs.close('payment')
      drafts.dropSold(charge)
      void tables.release(charge)
      noteSale(order, charge, isNextWaiting)
      if (charge.qrFires) qr.start(order, charge.qrFires)
      tellSold(store.id, charge, {
        isNextWaiting,
        look: (number) => dialogs.open('invoice', number),
      })
      const invoiced = toNumber(order.total_usdt, null)
      if (invoiced !== null && toCents(invoiced) !== toCents(charge.total)) {
        dialogs.open('otherTotal', {
          number: order.invoice_number,
          collected: charge.total,
          invoiced,
        })
      }
    },
    onBoxClosed: () => {
      cash.markClosed()
      dialogs.replace('payment', 'openCash')
    },
  })

  const withOpenBox = async (
    goOn: () => void,
    refusal = 'Caja cerrada. Debes abrir la caja para realizar ventas.',
  ) => {
    if (cash.isLoading) toast('Cargando estado de caja...')
    else if (cash.isOpen || (await cash.isOpenByNow())) goOn()
    else {
      toast.error(refusal)
      dialogs.replace('payment', 'openCash')
    }
  }
  const openPayment = (refusal?: string) =>
    withOpenBox(() => {
      if (isEmpty()) return void toast.error('El carrito está vacío')
      const unread = counter.sale().cart.find(({ typed }) => typed !== undefined)
      // The message names the product, because on a phone its line may be folded away.
      if (unread) return void toast.error(`${WHOLE_ONLY}: ${unread.name}`)
      dialogs.open('payment')
      checkout.lookAgain()
    }, refusal)
  const confirmPayment = () => {
    // A double tap confirms only once: at its second press the dialog is closing.
    if (!dialogs.isOpen('payment')) return
    if (cash.isOpen) void checkout.checkoutPos()
    // This press only opens the box. A new one takes the money.
    else void withOpenBox(() => undefined)
  }

  const onOrder = useEffectEvent(() => {
    // A colleague may charge the table while its payment is open here.
    if (isEmpty() && dialogs.isOpen('payment')) dialogs.close('payment')
  })
  useEffect(() => counter.watch(() => onOrder()), [counter])

  const onKey = useEffectEvent((event: KeyboardEvent) => {
    if (event.key === 'F8' && lastSale?.invoice_number) {
      return dialogs.open('invoice', lastSale.invoice_number)
    }
    if (event.key !== 'F9') return
    event.preventDefault()
    // F9 does nothing while options are being chosen: their product isn't in the order yet.
    if (event.repeat || dialogs.isOpen('options')) return
    if (dialogs.isOpen('payment')) confirmPayment()
    else if (isEmpty()) toast.error('El carrito está vacío')
    else void openPayment('La caja está cerrada. Debes abrirla para vender.')
  })
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKey(event)
    window.addEventListener('keydown', listener)
    return () => window.removeEventListener('keydown', listener)
  }, [])

  return {
    store,
    counter,
    tables,
    hasTables,
    dialogs,
    cash,
    drafts,
    qr,
    checkout,
    lastSale,
    changeDue,
    seenOrders,
    setSeenOrders,
    withOpenBox,
    openPayment: () => void openPayment(),
    confirmPayment,
  }
}
