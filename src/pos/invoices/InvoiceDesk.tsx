/*
 * Connects the till's pile of dialogs to the invoice screens: two lists and one detail dialog.
 * Choosing an invoice in either list swaps that list for the detail dialog, with the invoice's
 * number as the value passed on. Apart from the dialogs, order events and reconnections both
 * trigger the same new read of the store's orders.
 */
import { useReconnection } from '@/core/net/socket'
import { PiledDialog } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { readAfterStep, useStoreOrderEvents } from '@/store/orders/liveOrders'
import type { Product } from '@/store/records'
import type { Till } from '../screen/useTill'

const ActiveOrdersPanel = lazyPart(() => import('./lists').then((m) => m.ActiveOrdersPanel))
const InvoiceHistoryModal = lazyPart(() => import('./lists').then((m) => m.InvoiceHistoryModal))
const InvoiceDetailModal = lazyPart(() =>
  import('./InvoiceDetailModal').then((m) => m.InvoiceDetailModal),
)

/**
 * The value is what a dialog is opened with: the lists need none, the detail dialog can't do
 * without its number.
 */
export interface InvoiceDeskDialogs {
  activeOrders: void
  invoiceHistory: void
  /** The invoice's number. */
  invoice: number
}

/** The till's dialogs for finding an invoice, and for printing, correcting or voiding it. */
export function InvoiceDesk({ till, products }: { till: Till; products: readonly Product[] }) {
  const { store, dialogs } = till
  const readOrders = () => readAfterStep(store.id, true)
  useStoreOrderEvents(store.id, readOrders)
  // Orders are read again after a lost connection: a tablet that slept has missed some.
  useReconnection(readOrders)
  // `name` must be the dialog that shows the list, because `replace` puts the invoice in that
  // dialog's place.
  const list = (name: 'activeOrders' | 'invoiceHistory') => ({
    storeId: store.id,
    onSelectInvoice: (number: number) => dialogs.replace(name, 'invoice', number),
  })
  return (
    <>
      <PiledDialog of={dialogs} name="activeOrders">
        {(control) => <ActiveOrdersPanel {...control} {...list('activeOrders')} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="invoiceHistory">
        {(control) => <InvoiceHistoryModal {...control} {...list('invoiceHistory')} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="invoice">
        {(control, invoiceNumber) => (
          <InvoiceDetailModal {...control} {...{ till, products, invoiceNumber }} />
        )}
      </PiledDialog>
    </>
  )
}
