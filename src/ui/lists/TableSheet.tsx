/*
 * Draws the table with its titles, rows and an optional line of sums, inside a frame that scrolls.
 * Short or printed tables draw every row; long ones go through `RowsNearTheFrame`, which draws the
 * rows near the visible part and fills the rest with gaps. Both ways use `eachRow`, so a row that
 * fails is replaced alone. The frame element is kept in state because the long version needs it
 * before it can measure anything.
 */
import { useVirtualizer } from '@tanstack/react-virtual'
import { ArrowDown, ArrowUp, ChevronsUpDown } from 'lucide-react'
import { type Ref, useLayoutEffect, useState } from 'react'
import { cx } from '@/ui/cx'
import { eachAlone, ODD_ROW } from './eachAlone'
import type { Selection, Sorting } from './TableBar'
import { type Column, nextSort, sortKeyOf } from './tableColumns'
import { Cell, pinnedClass, rowClass, type RowLook, TableRow } from './TableRow'

/** Up to this many, all rows are drawn, for the browser's search and for printing. */
const FEW_ROWS = 100
/**
 * Only a first guess for rows not yet measured: 1000 of them begin as 53000 pixels of scrolling
 * height.
 */
const ROW_PX = 53
const ROWS_AHEAD = 4

type RowsProps<Row> = RowLook<Row> & { rows: readonly Row[]; selection?: Selection }

/**
 * Makes the callback that draws one row. `eachAlone` also catches a throw from `keyOf`, and the
 * replacement row spans two columns more than `columns`, for the selection and the actions. Only
 * the long version passes a `ref`.
 */
const eachRow = <Row,>(body: RowsProps<Row>, ref?: Ref<HTMLTableRowElement>) =>
  eachAlone<Row>(
    (row, index) => <TableRow key={body.keyOf(row)} {...body} ref={ref} row={row} index={index} />,
    <tr className={rowClass}>
      <td colSpan={body.columns.length + 2} className="h-13 px-4 text-soft">
        {ODD_ROW}
      </td>
    </tr>,
  )

/** The table itself. Many rows scroll inside it, below titles that stay. */
export function TableSheet<Row>({
  label,
  isShort,
  isPrinted,
  summed,
  view,
  sort,
  setSort,
  sortable,
  ...body
}: RowsProps<Row> &
  Sorting<Row> & {
    label: string
    isShort?: boolean
    isPrinted?: boolean
    /**
     * The rows that the last line adds up, given apart from `rows`, which are the ones drawn.
     */
    summed: readonly Row[]
    /** Names the order and the page: with another one, the table scrolls back to its first row. */
    view: string
  }) {
  const { rows, columns, selection, actions } = body
  // Setting state from the `ref` renders again once the element exists; until then a long table
  // has an empty body.
  const [frame, setFrame] = useState<HTMLElement | null>(null)
  // 100 rows are still drawn whole, 101 are not.
  const isLong = rows.length > FEW_ROWS && !isPrinted
  // A layout effect, so the old scroll position is never painted with the new order or page.
  useLayoutEffect(() => {
    frame?.scrollTo({ top: 0 })
  }, [frame, view])
  return (
    <div
      ref={setFrame}
      role="group"
      aria-label={`Filas: ${label}`}
      // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- the keys must scroll it
      tabIndex={0}
      className={cx(
        'relative scroll-py-14 overflow-auto -outline-offset-2 [overflow-anchor:none]',
        isShort ? 'max-h-(--short-list,22.5rem)' : isLong && 'max-h-[70dvh]',
      )}
    >
      <table
        aria-label={label}
        aria-rowcount={rows.length + 1}
        className={cx(
          'w-full @max-lg:block',
          body.isDense && '@lg:text-note @lg:[&_:is(th,[data-title])]:px-1.5',
        )}
      >
        <thead className="sticky top-0 z-1 bg-panel shadow-[0_1px_var(--color-line)] @max-lg:hidden">
          <tr>
            {selection && <ControlsTitle name="Selección" />}
            {columns.map((column) => (
              <Title key={column.title} {...{ column, sort, setSort, sortable }} />
            ))}
            {actions && (
              <ControlsTitle name="Acciones" className={body.pinsActions && pinnedClass} />
            )}
          </tr>
        </thead>
        <tbody className="@max-lg:block">
          {isLong ? frame && <RowsNearTheFrame {...body} frame={frame} /> : rows.map(eachRow(body))}
        </tbody>
        {columns.some(({ sum }) => sum) && (
          <tfoot className="sticky bottom-0 bg-raised font-bold @max-lg:block">
            <tr className={rowClass}>
              {selection && <td aria-hidden className="@max-lg:hidden" />}
              {columns.map((column, place) => (
                <Cell key={column.title} column={column} isFirst={place === 0}>
                  {column.sum?.(summed) ?? (place === 0 ? 'Total' : null)}
                </Cell>
              ))}
              {actions && <td aria-hidden className="@max-lg:hidden" />}
            </tr>
          </tfoot>
        )}
      </table>
    </div>
  )
}

/**
 * The width of one pixel lets the column shrink to its controls; the name is there for screen
 * readers only.
 */
const ControlsTitle = ({ name, className }: { name: string; className?: string | false }) => (
  <th scope="col" className={cx('w-px', className)}>
    <span className="sr-only">{name}</span>
  </th>
)

function Title<Row>({ column, sort, setSort, sortable }: Sorting<Row> & { column: Column<Row> }) {
  const key = sortKeyOf(column)
  // Stays undefined for a column that isn't sorted, which leaves `aria-sort` out and picks the
  // double arrow.
  const order = sort?.key === key ? (sort.isDescending ? 'descending' : 'ascending') : undefined
  const Arrow = order ? { ascending: ArrowUp, descending: ArrowDown }[order] : ChevronsUpDown
  return (
    <th
      scope="col"
      aria-sort={order}
      className={cx(
        'h-11 px-4 text-note font-medium text-soft',
        column.isNumber ? 'text-right' : 'text-left',
      )}
    >
      {sortable.includes(column) ? (
        <button
          type="button"
          onClick={() => setSort(nextSort(sort, key))}
          className={cx(
            'inline-flex min-h-11 items-center gap-1 -outline-offset-2 hover:text-ink',
            column.isNumber && 'flex-row-reverse',
            order && 'text-ink',
          )}
        >
          {column.title}
          <Arrow className={cx('size-3.5 shrink-0', order ? 'text-accent' : 'text-faint')} />
        </button>
      ) : (
        column.title
      )}
    </th>
  )
}

/** Fixes the widths of the columns, which would otherwise change while one scrolls. */
function holdWidths(table: HTMLTableElement): () => void {
  // `:scope >` leaves out the titles of a table nested in a cell.
  const titles = [...table.querySelectorAll<HTMLElement>(':scope > thead th')]
  // All widths are read before the first is set, since setting one can change the others. As
  // percentages they still fit when the table is resized: 200 of 1000 pixels becomes 20%.
  const widths = titles.map((title) => (100 * title.offsetWidth) / table.offsetWidth)
  // A width of zero, as when the titles are hidden on cards, sets nothing.
  titles.forEach(({ style }, place) => (style.width = widths[place] ? `${widths[place]}%` : ''))
  // Clears the widths, so that the next measurement starts from the natural ones.
  return () => titles.forEach(({ style }) => style.removeProperty('width'))
}

/**
 * Takes the room of the rows not drawn, so the scrollbar keeps its proportions; at zero height it
 * draws nothing.
 */
const Gap = ({ height }: { height: number }) =>
  height > 0 && <tr aria-hidden className="@max-lg:block" style={{ height }} />

function RowsNearTheFrame<Row>({ frame, ...body }: RowsProps<Row> & { frame: HTMLElement }) {
  const { rows } = body
  // oxlint-disable-next-line react/incompatible-library -- nothing here relies on being memoised
  const list = useVirtualizer({
    count: rows.length,
    getScrollElement: () => frame,
    estimateSize: () => ROW_PX,
    overscan: ROWS_AHEAD,
    // Drawing at once would make the scrolling stutter; the rows drawn ahead bridge the moment.
    useFlushSync: false,
  })
  // `measureElement` replaces the guessed height with the real one. It finds the row's index in
  // the `data-index` that `TableRow` sets.
  const drawRow = eachRow(body, list.measureElement)
  const items = list.getVirtualItems()
  const hasRows = items.length > 0
  // Waits for the first rows, because their content decides the widths. Scrolling changes neither
  // dependency, so the widths hold until the rows go away or the frame changes.
  useLayoutEffect(
    () => (hasRows ? holdWidths(frame.querySelector('table')!) : undefined),
    [hasRows, frame],
  )
  return (
    <>
      <Gap height={items[0]?.start ?? 0} />
      {items.map(({ index }) => drawRow(rows[index]!, index))}
      <Gap height={list.getTotalSize() - (items.at(-1)?.end ?? 0)} />
    </>
  )
}
