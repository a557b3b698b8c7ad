/*
 * Connects the pile of open dialogs with the ones for invoices. A caller opens one by its name and
 * hands over the order, which comes back here together with the controls; the store's id is the
 * same for all of them.
 */
import { type DialogControl, type DialogPile, PiledDialog } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import type { WireId } from '@/core/wire'
import type { Order } from '@/store/orders/orderRecords'

/**
 * Loaded by a dynamic import, so that the order list doesn't carry the code of the forms. The
 * import must pick the component, as these modules have no default export.
 */
const VoidDialog = lazyPart(() => import('./VoidDialog').then((m) => m.VoidDialog))
const EditDialog = lazyPart(() => import('./EditDialog').then((m) => m.EditDialog))
const AuditDialog = lazyPart(() => import('./AuditDialog').then((m) => m.AuditDialog))

export type InvoiceDialogs = Record<'void' | 'edit' | 'audit', Order>
export type InvoiceDialogProps = DialogControl & { storeId: WireId; order: Order }

/** The dialogs that edit or void a sale, or show its changes. */
export function InvoiceModals({
  storeId,
  dialogs,
}: {
  storeId: WireId
  dialogs: DialogPile<InvoiceDialogs>
}) {
  return (
    <>
      <PiledDialog of={dialogs} name="void">
        {(control, order) => <VoidDialog {...control} {...{ storeId, order }} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="edit">
        {(control, order) => <EditDialog {...control} {...{ storeId, order }} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="audit">
        {(control, order) => <AuditDialog {...control} {...{ storeId, order }} />}
      </PiledDialog>
    </>
  )
}
