/*
 * Shows a stored supplier and saves corrections to it. The form is filled from the supplier the
 * dialog was opened with, while the body that is sent is built at saving time from the row as it
 * is stored by then. The RIF is shown in a disabled field and is no part of the body.
 */
import { apiPath, http } from '@/core/net/http'
import type { DialogControl } from '@/core/screens/dialogPile'
import type { WireId } from '@/core/wire'
import { orSentAgain } from '@/core/writes/orFoundInPlace'
import { rowNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import { purchaseQueries, suppliersPath } from '@/store/stock/purchaseQueries'
import type { Supplier, SupplierFields } from '@/store/stock/purchaseRecords'
import { TextField } from '@/ui/fields/TextField'
import { Dialog } from '@/ui/overlays/Dialog'
import { formatRifForDisplay } from './rif'
import { SupplierForm } from './SupplierForm'

export function SupplierDetailModal({
  storeId,
  supplier,
  success = 'Proveedor actualizado',
  ...control
}: DialogControl & { storeId: WireId; supplier: Supplier; success?: string }) {
  const update = useWrite({
    // The whole supplier is sent, so it is made from the stored one: a colleague's correction must stay.
    send: (over: (today: Supplier) => SupplierFields) =>
      orSentAgain(async () => {
        // Read inside the function given to orSentAgain, so that each run of it starts from the
        // row as it is then, and not from one read before.
        const today = await rowNow(purchaseQueries.suppliers(storeId), supplier)
        // Lays the typed changes over today's row: if a colleague has stored a new phone since the
        // dialog opened, correcting the email alone sends that new phone along.
        return http.patch(suppliersPath(storeId) + apiPath`/${supplier.id}`, over(today))
      }),
    // The list of purchases shows the suppliers' names.
    refreshes: [
      purchaseQueries.suppliers(storeId).queryKey,
      purchaseQueries.list(storeId).queryKey,
    ],
    success,
    failure: 'Error al actualizar proveedor',
    onSuccess: control.onClose,
  })
  // The form hands update.run a function and not a finished body, which lets the body wait until
  // today's row is known.
  return (
    <Dialog {...control} title="Proveedor" width="wide" isBusy={update.isRunning}>
      <SupplierForm
        supplier={supplier}
        saveText="Guardar cambios"
        onSave={update.run}
        onCancel={control.onClose}
      >
        <TextField
          label="Identificador fiscal (RIF)"
          hint="El RIF no puede modificarse."
          disabled
          value={formatRifForDisplay(supplier.tax_id)}
          onChange={() => {}}
        />
      </SupplierForm>
    </Dialog>
  )
}
