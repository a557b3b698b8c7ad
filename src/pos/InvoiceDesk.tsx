/*
 * Draws the invoice dialogs of a pile that the caller owns: two lists and a single invoice.
 * Picking an invoice in either list replaces that list with the invoice dialog and hands over the
 * number. While this is mounted, the store's order events have the reads behind the dialogs made
 * again.
 */
import { type DialogPile, PiledDialog } from '@/core/dialogPile'
import { lazyPart } from '@/core/lazyPart'
import { readAgain } from '@/core/queryClient'
import { useStoreOrderEvents } from '@/store/liveOrders'
import { INVOICE_DESK_READS } from '@/store/orderQueries'
import type { Invoice } from '@/store/orderRecords'
import type { Store } from '@/store/records'

/**
 * The dialogs' code is imported on demand and not together with the till. Both lists come from one
 * module, so the second finds it already loaded.
 */
const ActiveOrdersPanel = lazyPart(() =>
  import('./invoices/lists').then((m) => m.ActiveOrdersPanel),
)
const InvoiceHistoryModal = lazyPart(() =>
  import('./invoices/lists').then((m) => m.InvoiceHistoryModal),
)
const InvoiceDetailModal = lazyPart(() =>
  import('./invoices/InvoiceDetailModal').then((m) => m.InvoiceDetailModal),
)

/**
 * Maps each dialog's name to the value that it opens with. The lists need none; the invoice's
 * number reaches its dialog as the second argument of the render function.
 */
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
  onLoadToCart: (invoice: Invoice) => void
}) {
  // Pairs each name with the store's id to form a query key, so other stores' reads are left
  // alone.
  useStoreOrderEvents(store.id, () => readAgain(INVOICE_DESK_READS.map((name) => [name, store.id])))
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
