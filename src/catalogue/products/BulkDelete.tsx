import { Trash2 } from 'lucide-react'
import { useState } from 'react'
import { LateConfirmDialog } from '@/core/screens/lateDialogs'
import type { Store } from '@/store/records'
import { Button } from '@/ui/Button'
import type { RowKey } from '@/ui/lists/DataTable'
import { useBulkDeleteProducts } from '../productWrites'

/** The products ticked for deleting; null while nobody is choosing any. */
export type Ticked = ReadonlySet<RowKey> | null

export function BulkDelete({
  store,
  ticked,
  onChange,
}: {
  store: Store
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
      </LateConfirmDialog>
    </>
  )
}
