/*
 * Lists a store's categories for renaming, renumbering, dragging into order and deleting. What the
 * user typed or moved is kept apart from the stored categories and laid over them at each render,
 * so a fresh read doesn't wipe unsaved work. A row can be saved alone, while a new order is saved
 * for all rows together and stays on screen until the categories are read again.
 */
import { useState } from 'react'
import { digitsOf } from '@/core/typedNumbers'
import type { WireId } from '@/core/wire'
import type { ProductCategory, Store } from '@/store/records'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { NoRows } from '@/ui/lists/Loaded'
import { SortableList } from '@/ui/lists/SortableList'
import { DialogFooter } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import {
  type CategoryDraftRow,
  type CategoryTexts,
  NAME_MISSING,
  textsOf,
  useDeleteCategory,
  useSaveCategoryOrder,
  useUpdateCategory,
} from './categoryWrites'

/** The categories with what was typed and moved. Saving one row leaves the changes of the others. */
function useRows(categories: ProductCategory[]) {
  // Holds just the touched fields of each row, by category id. An untouched field follows the
  // stored value.
  const [typed, setTyped] = useState<Record<WireId, Partial<CategoryTexts>>>({})
  // `ids` is the order after dragging. `savedOver` is the categories array that was current when
  // the order was saved; it is compared by identity, so a newly read array ends the local order.
  const [moved, setMoved] = useState<{ ids: WireId[]; savedOver?: ProductCategory[] }>()
  // A saved order stays until the categories have been read again.
  const ids = moved && (moved.savedOver ?? categories) === categories ? moved.ids : []
  // Ids that aren't in the moved order go last: with order 7, 3 a new category 9 gets place 2.
  // With no moved order each row gets place 0, and the stable sort keeps the order of
  // `categories`.
  const placeOf = ({ id }: CategoryDraftRow) => (ids.includes(id) ? ids.indexOf(id) : ids.length)
  return {
    rows: categories
      .map((category) => {
        // `own` is spread after the stored texts so that typing wins, and is also passed on as
        // `typed`, which tells the writes what to take from the user.
        const own = typed[category.id] ?? {}
        return { id: category.id, ...textsOf(category), ...own, typed: own }
      })
      .toSorted((a, b) => placeOf(a) - placeOf(b)),
    isMoved: moved !== undefined && !moved.savedOver,
    type: (id: WireId, texts: Partial<CategoryTexts>) =>
      setTyped({ ...typed, [id]: { ...typed[id], ...texts } }),
    move: (rows: CategoryDraftRow[]) => {
      setMoved({ ids: rows.map(({ id }) => id) })
      // Each row's number becomes its index from 0, and a typed name is kept. Dragging the last of
      // three rows to the top gives it "0" and the others "1" and "2".
      setTyped(
        Object.fromEntries(
          rows.map(({ id }, place) => [id, { ...typed[id], sortOrder: String(place) }]),
        ),
      )
    },
    // `categories` is the array of the render in which the save was clicked. If a new read came in
    // during the save, the two already differ and the stored order shows at once.
    markSaved: () => setMoved((now) => now && { ...now, savedOver: categories }),
    // Drops typed names and numbers as well as the order, also in rows that weren't dragged.
    reset: () => {
      setMoved(undefined)
      setTyped({})
    },
  }
}

/**
 * A name of spaces counts as missing. One toast is shown however many names are missing, and the
 * false result stops the caller's `&&` chain before the write.
 */
function haveNames(rows: CategoryDraftRow[]): boolean {
  const isNamed = rows.every(({ name }) => name.trim())
  if (!isNamed) toast.error(NAME_MISSING)
  return isNamed
}

/**
 * The name is the one on screen, which may be typed and not yet saved.
 */
const questionBefore = ({ name }: CategoryDraftRow) =>
  `¿Eliminar la categoría "${name}"? Los productos asociados pasarán a "Sin categoría".`

export function CategoryList({
  store,
  categories,
}: {
  store: Store
  categories: ProductCategory[]
}) {
  const { rows, isMoved, type, move, markSaved, reset } = useRows(categories)
  const update = useUpdateCategory(store)
  const remove = useDeleteCategory(store)
  const saveOrder = useSaveCategoryOrder(store)

  // `isMoved || undefined` removes the attribute when nothing is moved; React would write a plain
  // false as the text "false".
  return (
    <section data-unsaved={isMoved || undefined} className="grid grid-cols-1 gap-2">
      <div className="flex items-baseline justify-between gap-3">
        <h3 className="text-section">Categorías existentes</h3>
        <span className="text-note text-soft">{rows.length} registradas</span>
      </div>
      <p className="text-note text-soft">
        💡 <b>Para reordenar:</b> Arrastra y suelta las categorías usando el icono ⋮⋮. Los cambios
        se marcarán como "sin guardar" hasta que presiones "Guardar orden".
      </p>
      {rows.length === 0 && <NoRows>Aún no tienes categorías configuradas.</NoRows>}
      <SortableList
        label="Categorías"
        rows={rows}
        keyOf={({ id }) => id}
        nameOf={({ name }) => name}
        onChange={move}
      >
        {(row, place) => (
          <div className="grid grid-cols-[auto_1fr_4.5rem] items-center gap-2 py-1 sm:grid-cols-[auto_1fr_5.5rem_auto]">
            <span className="w-6 text-note text-faint">#{place}</span>
            <TextField
              label="Nombre"
              isLabelHidden
              value={row.name}
              onChange={(name) => type(row.id, { name })}
            />
            <TextField
              label="Orden"
              isLabelHidden
              inputMode="numeric"
              value={row.sortOrder}
              onChange={(text) => type(row.id, { sortOrder: digitsOf(text) })}
            />
            <div className="flex justify-end gap-2 max-sm:col-span-full">
              <Button
                look="quiet"
                size="small"
                isBusy={update.isRunningFor(row.id)}
                onClick={() => haveNames([row]) && update.run(row)}
              >
                Guardar
              </Button>
              <Button
                look="danger"
                size="small"
                isBusy={remove.isRunningFor(row.id)}
                onClick={() => window.confirm(questionBefore(row)) && void remove.run(row.id)}
              >
                Borrar
              </Button>
            </div>
          </div>
        )}
      </SortableList>
      {isMoved && (
        <DialogFooter className="flex flex-wrap items-center justify-end gap-3 border-t border-line">
          <span className="mr-auto font-semibold text-coin max-sm:basis-full">
            Hay cambios sin guardar
          </span>
          <Button look="quiet" disabled={saveOrder.isRunning} onClick={reset}>
            Cancelar
          </Button>
          <Button
            isBusy={saveOrder.isRunning}
            onClick={async () => haveNames(rows) && (await saveOrder.run(rows)) && markSaved()}
          >
            Guardar orden
          </Button>
        </DialogFooter>
      )}
    </section>
  )
}
