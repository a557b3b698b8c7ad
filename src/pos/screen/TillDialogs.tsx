/*
 * Connects the till's pile of dialogs to the components that draw them. Each `PiledDialog` stands
 * for one name in `till.dialogs` and hands its render function the control props and, for names
 * opened with a value, that value. What the cashier decides flows back through the counter, the
 * till's checkout, cash box and drafts, or `onAdd`, so nothing is kept in state here.
 */
import { useEffect } from 'react'
import { PiledDialog } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import type { Product } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import { InvoiceDesk } from '../invoices/InvoiceDesk'
import { useTillTemplates } from '../options/tillTemplates'
import { type Cart, subtotalOf } from '../sale/cart'
import { soldTo } from '../sale/sale'
import type { Till } from './useTill'

// The dialogs that every sale needs load right after the products, the others on demand.
const PosPaymentDialog = lazyPart(() =>
  import('../checkout/PosPaymentDialog').then((m) => m.PosPaymentDialog),
)
const PosModifierDialog = lazyPart(() =>
  import('../options/PosModifierDialog').then((m) => m.PosModifierDialog),
)
const LetterDialog = lazyPart(() => import('../options/LetterDialog').then((m) => m.LetterDialog))
const OpenCashDialog = lazyPart(() =>
  import('../cashbox/cashDialogs').then((m) => m.OpenCashDialog),
)
/**
 * Choosing options, opening the box and paying lie on the way of an ordinary sale. A dialog
 * missing from this list still opens, but its code is not fetched in advance.
 */
const NEEDED_SOON = [PosPaymentDialog, PosModifierDialog, OpenCashDialog]

/**
 * Comes from the same module as `OpenCashDialog`, so preloading that one brings this code along
 * too.
 */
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

export function TillDialogs({
  till,
  products,
  onAdd,
}: {
  till: Till
  /**
   * Also searched by id when options are chosen. If the picked product is no longer in this list,
   * the one stored when the dialog was opened is shown instead.
   */
  products: readonly Product[]
  /**
   * Gets the lines made in the options dialog. Putting them into the order is left to the parent.
   */
  onAdd: (lines: Cart) => void
}) {
  const { store, counter, dialogs } = till
  // The forms are read before the first option asks for one.
  useTillTemplates(store.id)
  // Runs once per mount. `forEach` returns undefined, so the short arrow gives React no cleanup
  // function by mistake.
  useEffect(() => NEEDED_SOON.forEach((dialog) => dialog.preload()), [])

  // `counter.sale()` in these render functions is a plain read at the moment they run, not a
  // subscription. The delivery dialog works differently: its sale key, subtotal and saved delivery
  // come from the sale it was opened with, so they don't follow later changes on the counter.
  return (
    <>
      <InvoiceDesk {...{ till, products }} />
      <PiledDialog of={dialogs} name="quote">
        {(control) => <QuickQuoteModal {...control} {...{ products, store }} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="options">
        {(control, picked) => (
          <PosModifierDialog
            {...control}
            {...{ store, onAdd }}
            saleKey={counter.sale().saleKey}
            // The product as last read: the catalogue may be newer than the tap on it.
            product={products.find(({ id }) => id === picked.id) ?? picked}
            booked={counter
              .sale()
              .correction?.terms?.hours?.find(({ service_name }) => service_name === picked.name)}
          />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="letter">
        {(control, letter) => (
          <LetterDialog {...control} {...{ counter, letter }} storeId={store.id} />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="payment">
        {(control) => (
          <PosPaymentDialog
            {...control}
            {...{ store, products, counter }}
            checkout={till.checkout}
            isBoxOpen={till.cash.isOpen}
            onConfirm={till.confirmPayment}
          />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="openCash">
        {(control) => <OpenCashDialog {...control} store={store} cash={till.cash} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="cashSummary">
        {(control, closing) => (
          <CashCloseSummaryDialog {...control} storeId={store.id} closing={closing} />
        )}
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
            saleKey={counter.sale().saleKey}
            onCreated={(customer) => counter.change(soldTo(customer))}
          />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="delivery">
        {(control, sale) => (
          <PosDeliveryModal
            {...control}
            store={store}
            saleKey={sale.saleKey}
            subtotalUsdt={subtotalOf(sale.cart)}
            saved={sale.delivery}
            isPaidBefore={Boolean(sale.correction?.terms?.delivery)}
            onSave={(delivery) => {
              // Goes to the sale that is on the counter now, not to the `sale` passed in at the
              // opening. Only the delivery is handed over, so the lines and the customer aren't
              // overwritten with older ones.
              counter.change({ delivery })
              control.onClose()
              // Taking a delivery off is saved and closes the dialog as well, only without this
              // message.
              if (delivery) toast.success('Entrega configurada')
            }}
          />
        )}
      </PiledDialog>
    </>
  )
}
