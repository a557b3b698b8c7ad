/*
 * Shows a stock figure as a button and, while its cell is the edited one, as a small form. Which
 * cell is open is kept in `corrections`, so opening one closes another of the same table; only the
 * typed text and the focus flag live here. Enter and blur both go through `save`. The form closes
 * when that save succeeds, so after a failure the text is still there to try again.
 */
import { Pencil } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { toNumber } from '@/core/numbers'
import type { Ingredient } from '@/store/stock/inventoryRecords'
import { MoneyField } from '@/ui/fields/MoneyField'
import { decimalsIn } from './quantities'
import { type Corrections, FIELD_LABELS } from './useCorrections'

/** A figure that turns into a field when pressed, and is saved by Enter or by leaving it. */
export function CorrectableFigure({
  row,
  field,
  corrections,
  children,
}: {
  row: Ingredient
  field: 'override_stock' | 'min_stock_alert'
  corrections: Corrections
  children: ReactNode
}) {
  const [typed, setTyped] = useState('')
  /** After Enter the focus returns to this cell, so that the keyboard goes on from here. */
  const [takesFocusBack, setTakesFocusBack] = useState(false)
  const cell = { id: row.id, field }
  const label = `${FIELD_LABELS[field]} de ${row.name ?? ''}`
  const save = () => corrections.save(cell, toNumber(typed))

  if (!corrections.isAllowed) return children
  if (!corrections.isEdited(cell)) {
    return (
      <button
        type="button"
        title={label}
        autoFocus={takesFocusBack}
        className="inline-flex min-h-11 items-center gap-1.5 @max-lg:-my-1.5 hover:text-accent"
        onBlur={() => setTakesFocusBack(false)}
        onClick={() => {
          // The text is filled before the cell opens, so the field starts with the current figure.
          // A stored 0 is falsy and leaves no zero to delete.
          setTyped(String(toNumber(row[field]) || ''))
          corrections.edit(cell)
        }}
      >
        {children}
        <Pencil className="size-3.5 text-faint" />
      </button>
    )
  }
  return (
    <form
      className="inline-block w-24 align-middle"
      onFocus={({ target }) => target instanceof HTMLInputElement && target.select()}
      onBlur={save}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the page again.
        event.preventDefault()
        setTakesFocusBack(true)
        save()
      }}
    >
      <MoneyField
        isCompact
        isLabelHidden
        autoFocus
        label={label}
        decimals={decimalsIn(row.unit)}
        value={typed}
        onChange={setTyped}
      />
    </form>
  )
}
