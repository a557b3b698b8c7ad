import { Trash2 } from 'lucide-react'
import { useState } from 'react'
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
  const [asked, setAsked] = useState({ isOpen: false, ids: [] as string[] })
  const closeQuestion = () => setAsked({ ...asked, isOpen: false })
  const confirm = async () => {
    if (await remove.run(asked.ids)) onChange(null)
    closeQuestion()
  }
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
          onClick={() => setAsked({ isOpen: true, ids })}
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
      <LateConfirmDialog
        isOpen={asked.isOpen}
        title="Borrar productos"
        confirmLabel="Borrar"
        isDangerous
        isBusy={remove.isRunning}
        onConfirm={confirm}
        onClose={closeQuestion}
      >
        ¿Seguro que deseas borrar {asked.ids.length} producto(s)? Esta acción no se puede deshacer.
        {booked && (
          <p className="mt-3 text-ink">
            Sigue reservado: {booked}. Borrarlo no cancela sus citas: hazlo en cada pedido.
          </p>
        )}
      </LateConfirmDialog>
    </>
  )
}
