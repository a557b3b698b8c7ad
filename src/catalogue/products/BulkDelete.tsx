import { Trash2 } from 'lucide-react'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { LateConfirmDialog } from '@/core/screens/lateDialogs'
import type { Product, Store } from '@/store/records'
import { useStillBooked } from '@/store_finance/useStillBooked'
import { Button } from '@/ui/Button'
import type { RowKey } from '@/ui/lists/DataTable'
import { useBulkDeleteProducts } from '../productWrites'

/** The products ticked for deleting; null while nobody is choosing any. */
export type Ticked = ReadonlySet<RowKey> | null

export function BulkDelete({
  store,
  products,
  ticked,
  onChange,
}: {
  store: Store
  products: readonly Product[]
  ticked: Ticked
  onChange: (ticked: Ticked) => void
}) {
  const remove = useBulkDeleteProducts(store)
  const dialogs = useDialogPile<{ remove: string[] }>()
  const leave = () => onChange(null)
  const ids = [...(ticked ?? [])].map(String)
  // Read from the first tick on, so that it stands there when the question comes.
  const booked = useStillBooked(
    store,
    products.filter(({ id }) => ids.includes(String(id))),
  )

  return (
    <>
      {ids.length > 0 ? (
        <Button
          look="danger"
          size="small"
          icon={<Trash2 />}
          isBusy={remove.isRunning}
          onClick={() => dialogs.open('remove', ids)}
        >
          {remove.isRunning ? 'Borrando…' : `Borrar seleccionados (${ids.length})`}
        </Button>
      ) : (
        <Button
          look="quiet"
          size="small"
          icon={<Trash2 />}
          onClick={ticked ? leave : () => onChange(new Set())}
        >
          {ticked ? 'Cancelar borrado' : 'Borrar productos'}
        </Button>
      )}
      {ids.length > 0 && (
        <Button look="quiet" size="small" disabled={remove.isRunning} onClick={leave}>
          Cancelar
        </Button>
      )}
      <PiledDialog of={dialogs} name="remove">
        {(control, asked) => (
          <LateConfirmDialog
            {...control}
            title="Borrar productos"
            confirmLabel="Borrar"
            isDangerous
            isBusy={remove.isRunning}
            onConfirm={async () => {
              if (await remove.run(asked)) onChange(null)
              control.onClose()
            }}
          >
            ¿Seguro que deseas borrar {asked.length} producto(s)? Esta acción no se puede deshacer.
            {booked && (
              <p className="mt-3 text-ink">
                Sigue reservado: {booked}. Borrarlo no cancela sus citas: hazlo en cada pedido.
              </p>
            )}
          </LateConfirmDialog>
        )}
      </PiledDialog>
    </>
  )
}
