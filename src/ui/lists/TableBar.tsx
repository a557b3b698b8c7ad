/*
 * Draws the bar above a table's rows: a checkbox for all given keys, the actions for a selection,
 * or a choice of order. Selection and sorting are both controlled from outside, so the bar only
 * reports a new `Set` or `Sort` and waits for the next props. While anything is selected, its
 * actions take the place of the order choice.
 */
import { type ReactNode, startTransition, useOptimistic } from 'react'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { Checkbox } from '@/ui/fields/Toggles'
import { FilterChoice } from './FilterChoice'
import { type Column, type RowKey, type Sort, sortKeyOf } from './tableColumns'

export interface Selection {
  /** The selected rows, also those of other pages and filters; the bar counts them all. */
  keys: ReadonlySet<RowKey>
  onChange: (keys: Set<RowKey>) => void
  /** Actions for the selected rows, shown while there are any. */
  actions?: ReactNode
  /** For a list whose "Seleccionar todo" means only this page. */
  isAllOnePage?: boolean
  clearLabel?: string
}

export interface Sorting<Row> {
  sort: Sort | null
  setSort: (sort: Sort | null) => void
  /**
   * Titles are matched with these by identity, so they must be the same objects as in the table's
   * `columns`.
   */
  sortable: readonly Column<Row>[]
}

export function select({ keys, onChange }: Selection, rows: readonly RowKey[], isOn: boolean) {
  // A copy, because `keys` is read-only and belongs to the caller.
  const next = new Set(keys)
  for (const key of rows) {
    if (isOn) next.add(key)
    else next.delete(key)
  }
  onChange(next)
}

/** The selection above the rows and, for cards, which have no titles to press, their order. */
export function TableBar<Row>({
  selection,
  keys,
  ...sorting
}: Sorting<Row> & { selection?: Selection; keys: readonly RowKey[] }) {
  const isSortable = sorting.sortable.length > 0
  if (!selection && !isSortable) return null
  const count = selection?.keys.size ?? 0
  return (
    <div
      className={cx(
        'flex flex-wrap items-center justify-end gap-x-2 border-b border-line px-4 py-1.5',
        !selection && '@lg:hidden',
      )}
    >
      {selection && <SelectAll {...{ selection, keys }} />}
      {selection && count > 0 ? (
        <>
          <Button look="plain" size="small" onClick={() => selection.onChange(new Set())}>
            {selection.clearLabel ?? 'Ninguno'}
          </Button>
          {selection.actions}
        </>
      ) : (
        isSortable && <SortChoice {...sorting} />
      )}
    </div>
  )
}

/** The tick shows at once; thousands of rows follow right after. */
function SelectAll({ selection, keys }: { selection: Selection; keys: readonly RowKey[] }) {
  const count = selection.keys.size
  // `every` is true for an empty list, so the length check keeps the box unticked when there are
  // no rows.
  const [isChecked, showChecked] = useOptimistic(
    keys.length > 0 && keys.every((key) => selection.keys.has(key)),
  )
  return (
    <Checkbox
      className="mr-auto"
      label={
        <span className="text-note font-medium text-soft">
          <span className={count > 0 ? 'sr-only' : undefined}>Seleccionar todo </span>
          {count > 0 && `${count.toLocaleString('es-VE')} seleccionado${count > 1 ? 's' : ''}`}
        </span>
      }
      checked={isChecked}
      onChange={(isOn) =>
        startTransition(() => {
          // The optimistic value lasts until the transition ends; then the tick follows
          // `selection.keys` again.
          showChecked(isOn)
          // With `isAllOnePage` it starts from an empty set, so keys of other pages drop out. If 1
          // and 9 are selected and the page has 1, 2, 3, ticking gives 1, 2, 3 instead of 1, 2, 3,
          // 9.
          select(selection.isAllOnePage ? { ...selection, keys: new Set() } : selection, keys, isOn)
        })
      }
    />
  )
}

function SortChoice<Row>({ sort, setSort, sortable }: Sorting<Row>) {
  // Two choices per column, rising and then falling. The label doubles as the option's value, so
  // titles must differ from each other; a value that matches no label sets the sort to null.
  const choices = sortable.flatMap((column) =>
    [false, true].map((isDescending) => ({
      label: `${column.title} ${isDescending ? '↓' : '↑'}`,
      sort: { key: sortKeyOf(column), isDescending },
    })),
  )
  const chosen = choices.find(
    (choice) => choice.sort.key === sort?.key && choice.sort.isDescending === sort.isDescending,
  )
  return (
    <FilterChoice
      className="@lg:hidden"
      label="Ordenar"
      allLabel="Sin ordenar"
      options={choices.map(({ label }) => ({ value: label, label }))}
      value={chosen?.label ?? ''}
      onChange={(value) => setSort(choices.find(({ label }) => label === value)?.sort ?? null)}
    />
  )
}
