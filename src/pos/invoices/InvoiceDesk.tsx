import { useReconnection } from '@/core/net/socket'
import { type DialogPile, PiledDialog } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { readAfterStep, useStoreOrderEvents } from '@/store/orders/liveOrders'
import type { Invoice } from '@/store/orders/orderRecords'
import type { Store } from '@/store/records'

const ActiveOrdersPanel = lazyPart(() => import('./lists').then((m) => m.ActiveOrdersPanel))
const InvoiceHistoryModal = lazyPart(() => import('./lists').then((m) => m.InvoiceHistoryModal))
const InvoiceDetailModal = lazyPart(() =>
  import('./InvoiceDetailModal').then((m) => m.InvoiceDetailModal),
)

export interface InvoiceDeskDialogs {
  activeOrders: void
  invoiceHistory: void
  /** Its number. */
  invoice: number
}

/** The till's dialogs for finding an invoice, and for printing, reloading or voiding it. */
export function InvoiceDesk({
  store,
  dialogs,
  onLoadToCart,
}: {
  store: Store
  dialogs: DialogPile<InvoiceDeskDialogs>
  onLoadToCart: (invoice: Invoice, invoiceNumber: number) => void
}) {
  const readOrders = () => readAfterStep(store.id, true)
  useStoreOrderEvents(store.id, readOrders)
  // A tablet that slept has missed what was ordered meanwhile.
  useReconnection(readOrders)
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
          <InvoiceDetailModal {...control} {...{ store, invoiceNumber, onLoadToCart }} />
        )}
      </PiledDialog>
    </>
  )
}
