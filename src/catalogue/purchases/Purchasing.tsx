import { useLayoutEffect, useRef } from 'react'
import { type DialogPile, PiledDialog } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import type { DashboardTabProps } from '@/store/dashboard'
import type { PurchaseInvoice } from '@/store/stock/purchaseRecords'
import { OpenPurchase } from './OpenPurchase'
import { PurchaseInvoiceList } from './PurchaseInvoiceList'
import { useSavePurchaseInvoice } from './purchaseWrites'

const SuppliersListModal = lazyPart(() =>
  import('../suppliers/SuppliersListModal').then((m) => m.SuppliersListModal),
)
const PurchaseInvoiceModal = lazyPart(() =>
  import('../purchaseForm/PurchaseInvoiceModal').then((m) => m.PurchaseInvoiceModal),
)
const PurchaseDetailModal = lazyPart(() =>
  import('./PurchaseDetailModal').then((m) => m.PurchaseDetailModal),
)

export interface PurchasingDialogs {
  suppliers: void
  /** Opened with `{}`, so that each invoice starts blank. */
  newPurchase: object
  purchase: PurchaseInvoice
}

/** The inventory's purchases: their list, and the dialogs that the tab's buttons open. */
export function Purchasing({
  dashboard,
  dialogs,
}: DashboardTabProps & { dialogs: DialogPile<PurchasingDialogs> }) {
  // Saving lives outside the form, as an invoice whose answer got lost may be settled after the form was
  // closed. Its outcome closes the form only if that still holds the same invoice.
  const isInForm = useRef(false)
  const form = dialogs.last.newPurchase?.round
  useLayoutEffect(() => void (isInForm.current = false), [form])
  const saving = useSavePurchaseInvoice(dashboard.store, () => {
    if (isInForm.current) dialogs.close('newPurchase')
  })

  return (
    <>
      <OpenPurchase saving={saving} />
      <PurchaseInvoiceList dashboard={dashboard} onOpen={(row) => dialogs.open('purchase', row)} />

      <PiledDialog of={dialogs} name="suppliers">
        {(control) => <SuppliersListModal {...control} storeId={dashboard.store.id} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="newPurchase">
        {(control) => (
          <PurchaseInvoiceModal
            {...control}
            {...{ dashboard, saving }}
            onSent={() => (isInForm.current = true)}
          />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="purchase">
        {(control, { id }) => (
          <PurchaseDetailModal {...control} dashboard={dashboard} invoiceId={id} />
        )}
      </PiledDialog>
    </>
  )
}
