/*
 * Drives the mode in which products are ticked and deleted together. The parent owns the ticks:
 * null means the mode is off, an empty set that it is on with nothing chosen. Deleting first reads
 * which of the ticked products are still booked, then asks for confirmation, and only then sends
 * the ids.
 */
import { Trash2 } from 'lucide-react'
import { useState } from 'react'
import { useIsHere } from '@/core/screens/useIsHere'
import type { Product, Store } from '@/store/records'
import { stillBooked } from '@/store_finance/stillBooked'
import { Button } from '@/ui/Button'
import type { RowKey } from '@/ui/lists/DataTable'
import { useBulkDeleteProducts } from '../productWrites'

/** The products ticked for deleting; null while that mode is off. */
export type Ticked = ReadonlySet<RowKey> | null

/**
 * `booked` is a text that is empty if nothing is reserved; the second paragraph is then left out.
 */
const questionBefore = (count: number, booked: string) =>
  `¿Seguro que deseas borrar ${count} producto(s)? Esta acción no se puede deshacer.` +
  (booked && `\n\nSigue reservado: ${booked}. Borrarlo no cancela sus citas: hazlo en cada pedido.`)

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
  const [isReading, setIsReading] = useState(false)
  const isHere = useIsHere()
  // Covers both waits, the read of the bookings and the deletion, so the button can't start a
  // second round in between.
  const isBusy = isReading || remove.isRunning
  const leave = () => onChange(null)
  // Compared as text on both sides, so that 7 and "7" are the same product.
  const ids = [...(ticked ?? [])].map(String)
  const removeTicked = async () => {
    setIsReading(true)
    const booked = await stillBooked(
      store,
      products.filter(({ id }) => ids.includes(String(id))),
    )
    setIsReading(false)
    // Whether the user is still here has to be asked after the wait, or the question could appear
    // over another screen.
    if (!isHere() || !window.confirm(questionBefore(ids.length, booked))) return
    // The mode ends only if the deletion succeeds; otherwise the ticks stay for another try.
    if (await remove.run(ids)) leave()
  }

  return (
    <>
      {ids.length > 0 ? (
        <Button
          look="danger"
          size="small"
          icon={<Trash2 />}
          isBusy={isBusy}
          onClick={() => void removeTicked()}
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
        <Button look="quiet" size="small" disabled={isBusy} onClick={leave}>
          Cancelar
        </Button>
      )}
    </>
  )
}
