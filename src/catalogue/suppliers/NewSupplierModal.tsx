/*
 * Creates a supplier from a RIF and the contact fields typed in a dialog. The RIF is state of this
 * component, outside the shared supplier form, and joins the form's fields when they are sent.
 * Each change of it is looked up in the cached supplier list, so that a known supplier can be
 * handed to the caller instead of being typed again. After a save the dialog closes, the supplier
 * goes into that cached list, and the caller receives it.
 */
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { like } from '@/core/kept'
import { http } from '@/core/net/http'
import type { DialogControl } from '@/core/screens/dialogPile'
import type { WireId } from '@/core/wire'
import { orFoundAsNew } from '@/core/writes/orFoundAsNew'
import { AN_HOUR_MS, useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import { useWrite } from '@/core/writes/useWrite'
import { purchaseQueries, suppliersPath } from '@/store/stock/purchaseQueries'
import type { Supplier, SupplierFields } from '@/store/stock/purchaseRecords'
import { Dialog } from '@/ui/overlays/Dialog'
import { NO_RIF, type Rif, storedRif, supplierWithRif } from './rif'
import { RifField } from './RifField'
import { SupplierForm } from './SupplierForm'

export function NewSupplierModal({
  storeId,
  initialRif = NO_RIF,
  success = 'Proveedor creado',
  onCreated,
  onSelectExistingSupplier,
  ...control
}: DialogControl & {
  storeId: WireId
  initialRif?: Rif
  success?: string
  onCreated?: (supplier: Supplier) => void
  /** Takes over as soon as the typed RIF is that of a known supplier. */
  onSelectExistingSupplier?: (supplier: Supplier) => void
}) {
  const queryClient = useQueryClient()
  const { queryKey } = purchaseQueries.suppliers(storeId)
  // Kept by its RIF, as another RIF means another supplier.
  const workName = `supplier:${storeId}:${initialRif.digits}`
  // A name of its own, as the form keeps its fields under workName itself: for store 5 and digits
  // 123 the two are "supplier:5:123" and "supplier:5:123:rif".
  const rifOf = `${workName}:rif`
  // The RIF is kept too: it can't be added to a supplier later.
  const rifFromBefore = useWorkFromBefore(rifOf, like(NO_RIF), AN_HOUR_MS)
  // What was kept wins over the given RIF. Both count at mounting only, as state ignores a later
  // initialRif.
  const [rif, setRif] = useState(rifFromBefore ?? initialRif)
  // A letter without digits is not worth keeping, so null is handed over then, as it is while the
  // dialog is closed.
  useKeptWork(rifOf, control.isOpen && rif.digits ? rif : null)
  const create = useWrite({
    send: (body: SupplierFields) =>
      orFoundAsNew(
        http.post<Supplier | undefined>(suppliersPath(storeId), body),
        body.name,
        purchaseQueries.suppliers(storeId),
      ),
    refreshes: [queryKey],
    success,
    failure: 'Error al crear proveedor',
    onSuccess: (supplier) => {
      control.onClose()
      // A reply without an id still closes the dialog, but reaches neither the cached list nor the
      // caller.
      if (!supplier?.id) return
      // A list that was never loaded stays undefined, rather than becoming a list of one that
      // looks complete. Filtering by id first keeps the supplier from appearing twice if the list
      // already has it.
      queryClient.setQueryData(
        queryKey,
        (held) => held && [...held.filter(({ id }) => id !== supplier.id), supplier],
      )
      onCreated?.(supplier)
    },
  })

  const typeRif = (typed: Rif) => {
    setRif(typed)
    // Looks in the cache without sending a request, so no RIF counts as known until the list has
    // been loaded.
    const known = supplierWithRif(queryClient.getQueryData(queryKey) ?? [], typed)
    if (known) onSelectExistingSupplier?.(known)
  }

  return (
    <Dialog {...control} title="Nuevo proveedor" width="wide" isBusy={create.isRunning}>
      <SupplierForm
        keptAs={workName}
        isOpen={control.isOpen}
        saveText="Guardar proveedor"
        onSave={(over) => create.run({ ...over(), tax_id: storedRif(rif) || undefined })}
        onCancel={control.onClose}
      >
        <fieldset className="grid gap-1.5">
          <legend className="mb-1.5 text-note font-medium text-soft">
            Identificador fiscal (RIF)
          </legend>
          <RifField value={rif} onChange={typeRif} placeholder="12345678-9" />
          <p className="text-note text-faint">
            Escribe el RIF. Si ya existe un proveedor con ese RIF se cargarán sus datos.
          </p>
        </fieldset>
      </SupplierForm>
    </Dialog>
  )
}
