/*
 * Lists a store's suppliers in a dialog and opens further dialogs on top of it to create or
 * correct one. Both ways to a known supplier meet in the same handler: a click on its row, and
 * typing its RIF while creating a new one. The open dialogs and what they were opened with are
 * held by the dialog pile.
 */
import { useQuery } from '@tanstack/react-query'
import { Plus } from 'lucide-react'
import { type DialogControl, PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import type { WireId } from '@/core/wire'
import { purchaseQueries } from '@/store/stock/purchaseQueries'
import type { Supplier } from '@/store/stock/purchaseRecords'
import { Button } from '@/ui/Button'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { NoRows } from '@/ui/lists/Loaded'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { NewSupplierModal } from './NewSupplierModal'
import { NO_RIF, type Rif } from './rif'
import { SupplierDetailModal } from './SupplierDetailModal'

/**
 * An empty text gets the dash too, which ?? would let through as a blank cell.
 */
const COLUMNS: Column<Supplier>[] = [
  { title: 'Nombre', cell: ({ name }) => name },
  { title: 'Contacto', cell: ({ contact_name }) => contact_name || '-' },
  { title: 'Teléfono', cell: ({ phone }) => phone || '-' },
]

export function SuppliersListModal({ storeId, ...control }: DialogControl & { storeId: WireId }) {
  // The list is not fetched by this query until the dialog is open.
  const suppliers = useQuery({ ...purchaseQueries.suppliers(storeId), enabled: control.isOpen })
  // Names what each dialog is opened with: a RIF for creating, the supplier itself for correcting.
  const dialogs = useDialogPile<{ create: Rif; edit: Supplier }>()
  // Creating is closed first, as this also runs from within that dialog when the typed RIF is
  // known. Otherwise the half-filled new supplier would remain open beside the existing one.
  const edit = (supplier: Supplier) => {
    dialogs.close('create')
    dialogs.open('edit', supplier)
  }
  return (
    <Dialog
      {...control}
      title="Proveedores"
      note={suppliers.data && `${suppliers.data.length} registrado(s)`}
      width="wide"
    >
      <DataTable
        label="Proveedores"
        read={suppliers}
        columns={COLUMNS}
        keyOf={({ id }) => id}
        onOpen={edit}
        skeleton={<NoRows>Cargando proveedores…</NoRows>}
        failure="No pudimos cargar los proveedores"
        empty="Aún no tienes proveedores registrados."
      />
      <DialogActions>
        <Button icon={<Plus />} onClick={() => dialogs.open('create', NO_RIF)}>
          Nuevo proveedor
        </Button>
      </DialogActions>

      <PiledDialog of={dialogs} name="create">
        {(own) => <NewSupplierModal {...own} storeId={storeId} onSelectExistingSupplier={edit} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="edit">
        {(own, supplier) => <SupplierDetailModal {...own} {...{ storeId, supplier }} />}
      </PiledDialog>
    </Dialog>
  )
}
