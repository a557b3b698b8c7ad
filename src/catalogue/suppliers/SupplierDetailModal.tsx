import type { DialogControl } from '@/core/dialogPile'
import { apiPath, http } from '@/core/http'
import { useWrite } from '@/core/useWrite'
import type { WireId } from '@/core/wire'
import { purchaseQueries, suppliersPath } from '@/store/purchaseQueries'
import type { Supplier, SupplierFields } from '@/store/purchaseRecords'
import { Dialog } from '@/ui/Dialog'
import { TextField } from '@/ui/TextField'
import { formatRifForDisplay } from './rif'
import { SupplierForm } from './SupplierForm'

export function SupplierDetailModal({
  storeId,
  supplier,
  success = 'Proveedor actualizado',
  ...control
}: DialogControl & { storeId: WireId; supplier: Supplier; success?: string }) {
  const update = useWrite({
    send: (body: SupplierFields) =>
      http.patch(suppliersPath(storeId) + apiPath`/${supplier.id}`, body),
    // The list of purchases names their suppliers.
    refreshes: [
      purchaseQueries.suppliers(storeId).queryKey,
      purchaseQueries.list(storeId).queryKey,
    ],
    success,
    failure: 'Error al actualizar proveedor',
    onSuccess: control.onClose,
  })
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
