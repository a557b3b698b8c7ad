import { useQueryClient } from '@tanstack/react-query'
import { useEffect } from 'react'
import { formatInvoiceNumber } from '@/core/format'
import { PiledDialog } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { asksForAppointment } from '@/options/whatOptionsAsk'
import { discountPercentOf } from '@/store/money/discount'
import type { Invoice } from '@/store/orders/orderRecords'
import { scheduledTime } from '@/store/orders/schedule'
import type { Product } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import { buyerNow } from '../customers/buyerNow'
import { InvoiceDesk } from '../invoices/InvoiceDesk'
import { useTillTemplates } from '../options/tillTemplates'
import { atTodaysPrices, type Cart, linesOfInvoice, subtotalOf } from '../sale/cart'
import { deliveryDue, newSale, soldTo } from '../sale/sale'
import type { Till } from './useTill'

// What every sale needs comes as soon as the products are there, the rest when it is asked for.
const PosPaymentDialog = lazyPart(() =>
  import('../checkout/PosPaymentDialog').then((m) => m.PosPaymentDialog),
)
const PosModifierDialog = lazyPart(() =>
  import('../options/PosModifierDialog').then((m) => m.PosModifierDialog),
)
const OpenCashDialog = lazyPart(() =>
  import('../cashbox/cashDialogs').then((m) => m.OpenCashDialog),
)
const NEEDED_SOON = [PosPaymentDialog, PosModifierDialog, OpenCashDialog]

const CashCloseSummaryDialog = lazyPart(() =>
  import('../cashbox/cashDialogs').then((m) => m.CashCloseSummaryDialog),
)
const OtherTotalDialog = lazyPart(() =>
  import('../checkout/OtherTotalDialog').then((m) => m.OtherTotalDialog),
)
const PosDraftsModal = lazyPart(() =>
  import('../sale/PosDraftsModal').then((m) => m.PosDraftsModal),
)
const NewCustomerForm = lazyPart(() =>
  import('../customers/NewCustomerForm').then((m) => m.NewCustomerForm),
)
const PosDeliveryModal = lazyPart(() =>
  import('../delivery/PosDeliveryModal').then((m) => m.PosDeliveryModal),
)
const QuickQuoteModal = lazyPart(() => import('../quote/QuickQuote').then((m) => m.QuickQuoteModal))

const REPLACE_QUESTION =
  'El carrito tiene productos. ¿Deseas reemplazarlos con los de esta factura?'

export function TillDialogs({
  till,
  products,
  onAdd,
}: {
  till: Till
  products: readonly Product[]
  onAdd: (lines: Cart) => void
}) {
  const { store, counter, dialogs } = till
  const templates = useTillTemplates(store.id)
  const queryClient = useQueryClient()
  useEffect(() => NEEDED_SOON.forEach((dialog) => dialog.preload()), [])

  /** A discount hangs on who somebody is, not on the name that an invoice prints. */
  const recallBuyer = async ({ customer_id: id, customer, discount_usdt }: Invoice) => {
    if (!id || !customer) return
    const { saleKey } = counter.sale()
    const { name: full_name, ci: ci_full, phone, email } = customer
    const named = { id, full_name, ci_full, phone, email }
    const buyer = await buyerNow(queryClient, store.id, named)
    const { saleKey: now, selectedCustomer } = counter.sale()
    if (!buyer || now !== saleKey || selectedCustomer) return
    // The shop's own prices hold the discount already, and the till takes it off the list prices.
    const isInPrices = discountPercentOf(buyer) > 0 && !discount_usdt
    counter.change(({ cart }) => ({
      selectedCustomer: buyer,
      cart: isInPrices ? atTodaysPrices(cart, [], products).cart : cart,
    }))
  }
  const loadInvoice = (invoice: Invoice, corrects: number) => {
    const { items, customer } = invoice
    if (!items || (counter.sale().cart.length > 0 && !window.confirm(REPLACE_QUESTION))) return
    const cart = linesOfInvoice(items, products)
    counter.change(({ table_label }) => ({
      // Without the table's account: its guests still owe what they have ordered.
      ...newSale(table_label),
      cart,
      delivery: deliveryDue(invoice),
      corrects,
      ...(customer && {
        customerName: customer.name ?? '',
        customerPhone: customer.phone ?? '',
        customerEmail: customer.email ?? '',
        customerCI: customer.ci ?? '',
      }),
    }))
    void recallBuyer(invoice)
    dialogs.close('invoice')
    toast.success('Productos cargados al carrito para modificar')
    const isForLater = Number(scheduledTime(invoice)) > Date.now()
    if (isForLater || cart.some((line) => asksForAppointment(line, line.modifiers))) {
      const text = `Si anulas la factura #${formatInvoiceNumber(corrects)}, se pierde su hora reservada. Cobra solo lo nuevo.`
      toast(text, { duration: 10_000 })
    }
  }

  return (
    <>
      <InvoiceDesk {...{ store, dialogs }} onLoadToCart={loadInvoice} />
      <PiledDialog of={dialogs} name="quote">
        {(control) => <QuickQuoteModal {...control} products={products} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="options">
        {(control, product) => (
          <PosModifierDialog {...control} {...{ product, store, templates, onAdd }} />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="payment">
        {(control) => <PosPaymentDialog {...control} till={till} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="openCash">
        {(control) => <OpenCashDialog {...control} cash={till.cash} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="cashSummary">
        {(control, closing) => <CashCloseSummaryDialog {...control} closing={closing} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="otherTotal">
        {(control, sums) => (
          <OtherTotalDialog
            {...control}
            {...sums}
            onInvoice={(number) => dialogs.replace('otherTotal', 'invoice', number)}
          />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="drafts">
        {(control) => <PosDraftsModal {...control} of={till.drafts} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="newCustomer">
        {(control) => (
          <NewCustomerForm
            {...control}
            storeId={store.id}
            onCreated={(customer) => counter.change(soldTo(customer))}
          />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="delivery">
        {(control, sale) => (
          <PosDeliveryModal
            {...control}
            store={store}
            subtotalUsdt={subtotalOf(sale.cart)}
            saved={sale.delivery}
            onSave={(delivery) => {
              counter.change({ delivery })
              control.onClose()
              if (delivery) toast.success('Entrega configurada')
            }}
          />
        )}
      </PiledDialog>
    </>
  )
}
