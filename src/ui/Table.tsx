import type { ReactNode } from 'react'
import { Button } from './Button'
import { cx } from './cx'

export interface Column<Row> {
  title: string
  cell: (row: Row) => ReactNode
  /** Numbers stand on the right. */
  isNumber?: boolean
  /** On a phone it stands beside the first column, without its title. */
  isMain?: boolean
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
        {total > 0
          ? `Mostrando ${Math.min(offset + 1, total)} - ${last} de ${total}`
          : 'Sin resultados'}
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

/**
 * A table on a desktop. On a phone each row is a small card: the first column and the main one on
 * top, the others below in small print with their titles.
 */
export function Table<Row>({
  label,
  columns,
  rows,
  keyOf,
  empty,
  paging,
  isShort = false,
}: {
  label: string
  columns: readonly Column<Row>[]
  rows: readonly Row[]
  keyOf: (row: Row) => string | number
  /** Shown in place of the rows when there are none. */
  empty?: ReactNode
  paging?: Paging
  /** Keeps a long list to a part of the screen; it scrolls inside. */
  isShort?: boolean
}) {
  return (
    <div className="overflow-hidden rounded-card border border-line bg-panel">
      {rows.length === 0 ? (
        empty
      ) : (
        <div
          className={cx('overflow-auto', isShort && 'max-h-90')}
          {...(isShort && { role: 'region', 'aria-label': label, tabIndex: 0 })}
        >
          <table aria-label={label} className="w-full max-sm:block">
            <thead className="max-sm:sr-only">
              <tr>
                {columns.map(({ title, isNumber }) => (
                  <th
                    key={title}
                    scope="col"
                    className={cx(
                      'sticky top-0 bg-panel px-4 py-3 text-note font-medium text-soft',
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
                  className={cx(
                    'border-t border-line max-sm:flex max-sm:flex-wrap max-sm:items-baseline max-sm:gap-x-3 max-sm:px-4 max-sm:py-3 max-sm:first:border-t-0',
                    // An empty item that fills a line ends the first one.
                    'max-sm:after:order-2 max-sm:after:basis-full',
                  )}
                >
                  {columns.map(({ title, cell, isNumber, isMain }, index) => (
                    <td
                      key={title}
                      data-title={title}
                      className={cx(
                        'sm:px-4 sm:py-3',
                        isNumber && 'whitespace-nowrap sm:text-right sm:font-semibold',
                        index === 0 && 'max-sm:flex-1 max-sm:font-semibold max-sm:wrap-anywhere',
                        isMain && 'max-sm:font-semibold',
                        index > 0 &&
                          !isMain &&
                          'max-sm:order-3 max-sm:text-note max-sm:text-soft max-sm:before:mr-1 max-sm:before:text-faint max-sm:before:content-[attr(data-title)]',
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
