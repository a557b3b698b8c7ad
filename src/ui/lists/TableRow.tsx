import type { MouseEvent, ReactNode, Ref } from 'react'
import { cx } from '@/ui/cx'
import { Checkbox } from '@/ui/fields/Toggles'
import { select, type Selection } from './TableBar'
import type { Column, RowKey } from './tableColumns'

const TINTS = { bad: 'bg-bad/10', warning: 'bg-coin/10' }

export interface RowLook<Row> {
  columns: readonly Column<Row>[]
  keyOf: (row: Row) => RowKey
  /** Called for a press anywhere on the row. For the keyboard, its first cell is a button. */
  onOpen?: (row: Row) => void
  /** The end of the row: a `Menu`, or an `IconButton` or two. */
  actions?: (row: Row) => ReactNode
  /**
   * Keeps the actions in sight at the right edge, where the columns need more room than there is.
   */
  pinsActions?: boolean
  /** Makes a row stand out, because it is new or its detail is open. */
  isMarked?: (row: Row) => boolean
  /** Colours a row that needs attention. */
  tintOf?: (row: Row) => keyof typeof TINTS | null
  /** Shades every other row, which guides the eye along many columns. */
  isStriped?: boolean
  /** Puts the columns close together, so that many fit. */
  isDense?: boolean
}

export const rowClass = cx(
  'border-t border-line @max-lg:relative @max-lg:flex @max-lg:flex-wrap @max-lg:items-baseline @max-lg:gap-x-3 @max-lg:px-4 @max-lg:py-3',
  // An empty item as wide as the card: it ends the first line.
  '@max-lg:after:order-2 @max-lg:after:basis-full',
)

/** Stays at the right edge; the other columns scroll below it. */
export const pinnedClass = '@lg:sticky @lg:right-0 @lg:bg-panel'

export function Cell<Row>({
  column: { title, isNumber, isMain, isControl, isOffCards },
  isFirst,
  children,
}: {
  column: Column<Row>
  isFirst: boolean
  children: ReactNode
}) {
  return (
    <td
      data-title={title}
      // Screen readers say this cell with the buttons of its row: "Juan Pérez, Rechazar".
      role={isFirst ? 'rowheader' : undefined}
      className={cx(
        '@max-lg:empty:hidden @lg:h-13 @lg:px-4 @lg:py-2 @lg:wrap-break-word',
        isOffCards && '@max-lg:hidden',
        isNumber && 'whitespace-nowrap @lg:text-right',
        (isFirst || isMain) && 'font-semibold',
        // A name keeps room for its words: with large letters, the cells beside it go below.
        isFirst && '@max-lg:min-w-[min(100%,8ch)] @max-lg:flex-1 @max-lg:wrap-anywhere',
        !isFirst &&
          !isMain &&
          !isControl &&
          '@max-lg:order-3 @max-lg:text-note @max-lg:text-soft @max-lg:before:mr-1 @max-lg:before:text-faint @max-lg:before:content-[attr(data-title)]',
      )}
    >
      {children}
    </td>
  )
}

/**
 * Whether a press means the row itself: it isn't on a control or in a menu, and selects no text.
 */
export function isPressOnRow({ currentTarget, target }: MouseEvent): boolean {
  const pressed = target as Element
  return (
    currentTarget.contains(pressed) &&
    !pressed.closest('a, button, input, label, select, textarea') &&
    !window.getSelection()?.toString()
  )
}

export function TableRow<Row>({
  row,
  index,
  columns,
  keyOf,
  onOpen,
  actions,
  pinsActions,
  isMarked,
  tintOf,
  isStriped,
  selection,
  ref,
}: RowLook<Row> & {
  row: Row
  index: number
  selection?: Selection
  ref?: Ref<HTMLTableRowElement>
}) {
  const isSelected = selection?.keys.has(keyOf(row)) ?? false
  const tint = tintOf?.(row)
  return (
    <tr
      ref={ref}
      data-index={index}
      aria-rowindex={index + 2}
      onClick={onOpen && ((event) => isPressOnRow(event) && onOpen(row))}
      className={cx(
        rowClass,
        '@max-lg:first:border-t-0',
        selection && '@max-lg:pl-13',
        onOpen && 'cursor-pointer',
        tint && TINTS[tint],
        isSelected || isMarked?.(row)
          ? 'bg-accent/8'
          : cx(onOpen && 'hover:bg-raised', isStriped && index % 2 === 1 && 'bg-raised/50'),
      )}
    >
      {selection && (
        <td className="top-0.5 left-0 @max-lg:absolute">
          <Checkbox
            className="gap-0! pr-2 pl-4"
            label={<span className="sr-only">Seleccionar fila {index + 1}</span>}
            checked={isSelected}
            onChange={(isOn) => select(selection, [keyOf(row)], isOn)}
          />
        </td>
      )}
      {columns.map((column, place) => (
        <Cell key={column.title} column={column} isFirst={place === 0}>
          {place === 0 && onOpen ? (
            <button type="button" className="text-left" onClick={() => onOpen(row)}>
              {column.cell(row)}
            </button>
          ) : (
            column.cell(row)
          )}
        </Cell>
      ))}
      {actions && (
        <td
          className={cx(
            '@max-lg:-my-2.5 @max-lg:-mr-3 @max-lg:ml-auto @max-lg:self-center @max-lg:has-[button+button]:order-3 @lg:pr-2',
            pinsActions && pinnedClass,
            pinsActions && isSelected && '@lg:bg-linear-to-r @lg:from-accent/8 @lg:to-accent/8',
          )}
        >
          <div className="flex items-center justify-end gap-1">{actions(row)}</div>
        </td>
      )}
    </tr>
  )
}
