/*
 * Lists the draft's lines under a row of titles and adds new ones at the end. Rows are keyed by
 * the line's own key, so removing one leaves the others' fields in place, while the shown number
 * is just the position plus one and moves up.
 */
import { Plus } from 'lucide-react'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { emptyItem } from './lines'
import { lineColumns, PurchaseLineRow } from './PurchaseLineRow'
import type { PurchaseForm } from './usePurchaseInvoiceForm'

export function PurchaseLinesTable({ form }: { form: PurchaseForm }) {
  const { lines, taxMode } = form.draft
  // Makes a new array instead of pushing into the draft's, so that React can see the change.
  const addItem = () => form.change({ lines: [...lines, emptyItem()] })
  return (
    <div className="@container grid grid-cols-1 gap-2">
      {/* The titles are hidden from screen readers, as each field has its own label. */}
      <div
        aria-hidden
        className={cx(
          'hidden gap-2 text-note font-medium text-soft @4xl:grid',
          lineColumns(taxMode),
        )}
      >
        <span className="col-span-2">Producto</span>
        <span>Cant</span>
        <span>Unid</span>
        <span>Costo $</span>
        <span>Costo Bs</span>
        {taxMode === 'per_line' && <span>IVA %</span>}
        <span className="text-right">Total $</span>
      </div>
      {lines.map((line, place) => (
        <PurchaseLineRow key={line.key} form={form} line={line} number={place + 1} />
      ))}
      <Button
        look="quiet"
        size="small"
        icon={<Plus />}
        className="justify-self-start"
        onClick={addItem}
      >
        Agregar línea
      </Button>
    </div>
  )
}
