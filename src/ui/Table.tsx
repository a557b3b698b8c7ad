import type { ReactNode } from 'react'
import { Button } from './Button'
import { cx } from './cx'

export interface Column<Row> {
  title: string
  cell: (row: Row) => ReactNode
  /** Numbers stand on the right. */
  isNumber?: boolean
}

export interface Paging {
  offset: number
  limit: number
  total: number
  onOffset: (offset: number) => void
}

/** Where a long list stands, with the way to its neighbours. */
export function Pager({ offset, limit, total, onOffset }: Paging) {
  const last = Math.min(offset + limit, total)
  return (
    <div className="flex items-center justify-between gap-3">
      <span className="text-note text-faint">
        {total > 0 ? `Mostrando ${offset + 1} - ${last} de ${total}` : 'Sin resultados'}
      </span>
      <span className="flex gap-2">
        <Button
          look="quiet"
          size="small"
          disabled={offset === 0}
          onClick={() => onOffset(Math.max(0, offset - limit))}
        >
          Anterior
        </Button>
        <Button
          look="quiet"
          size="small"
          disabled={last >= total}
          onClick={() => onOffset(offset + limit)}
        >
          Siguiente
        </Button>
      </span>
    </div>
  )
}

/** A table on a desktop; on a phone each row becomes a small card of labelled values. */
export function Table<Row>({
  label,
  columns,
  rows,
  keyOf,
  empty,
  paging,
}: {
  label: string
  columns: readonly Column<Row>[]
  rows: readonly Row[]
  keyOf: (row: Row) => string | number
  /** Shown in place of the rows when there are none. */
  empty?: ReactNode
  paging?: Paging
}) {
  return (
    <div className="overflow-hidden rounded-card border border-line bg-panel">
      {rows.length === 0 ? (
        empty
      ) : (
        <div className="overflow-x-auto">
          <table aria-label={label} className="w-full max-sm:block">
            <thead className="max-sm:sr-only">
              <tr>
                {columns.map(({ title, isNumber }) => (
                  <th
                    key={title}
                    scope="col"
                    className={cx(
                      'px-4 py-3 text-note font-medium text-soft',
                      isNumber ? 'text-right' : 'text-left',
                    )}
                  >
                    {title}
                  </th>
                ))}
              </tr>
            </thead>
            <tbody className="max-sm:block">
              {rows.map((row) => (
                <tr
                  key={keyOf(row)}
                  className="border-t border-line max-sm:block max-sm:px-4 max-sm:py-2 max-sm:first:border-t-0"
                >
                  {columns.map(({ title, cell, isNumber }) => (
                    <td
                      key={title}
                      data-title={title}
                      className={cx(
                        'px-4 py-3 max-sm:flex max-sm:items-baseline max-sm:justify-between max-sm:gap-4 max-sm:px-0 max-sm:py-1 max-sm:text-right',
                        'max-sm:before:text-note max-sm:before:text-faint max-sm:before:content-[attr(data-title)]',
                        isNumber && 'text-right font-semibold whitespace-nowrap',
                      )}
                    >
                      {cell(row)}
                    </td>
                  ))}
                </tr>
              ))}
            </tbody>
          </table>
        </div>
      )}
      {paging && paging.total > 0 && (
        <div className="border-t border-line px-4 py-3">
          <Pager {...paging} />
        </div>
      )}
    </div>
  )
}
