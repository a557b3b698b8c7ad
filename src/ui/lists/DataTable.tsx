import { type ReactNode, useEffect, useState } from 'react'
import { EmptyState } from '@/ui/EmptyState'
import { Loaded, type LoadedProps, NoRows } from './Loaded'
import { Pager } from './Pager'
import { type Selection, TableBar } from './TableBar'
import { type Column, type Sort, sortKeyOf, sortRows } from './tableColumns'
import type { RowLook } from './TableRow'
import { TableSheet } from './TableSheet'

export type { Column, RowKey } from './tableColumns'

/** A list's order and page: what `useListAddress` gives fits. */
export interface ListState {
  sort: Sort | null
  setSort: (sort: Sort | null) => void
  offset: number
  setOffset: (offset: number) => void
  /** Rows on a page; without it there is one page. */
  limit?: number
}

interface TableProps<Row> extends RowLook<Row> {
  label: string
  /** For an answer without rows: a sentence, or an `EmptyState` with what to do about it. */
  empty: ReactNode
  /** Without it the table keeps its order by itself, and has one page. */
  list?: ListState
  /** Where the back end pages: its count of all rows. The rows are then shown as they come. */
  total?: number
  /** Filters the rows at hand. Given here, a typed letter doesn't sort them all again. */
  keeps?: (row: Row) => boolean
  selection?: Selection
  /** Keeps the rows to a small part of the screen; they scroll inside. */
  isShort?: boolean
  /** Part of a document: all its rows are drawn, however many. */
  isPrinted?: boolean
}

/**
 * The rows of a read, any number of them: a table where there is room, else small cards with the
 * first column and the main one on top.
 */
export function DataTable<Row>({
  read,
  failure,
  skeleton,
  ...table
}: LoadedProps<readonly Row[]> & TableProps<Row>) {
  const [sort, setSort] = useState<Sort | null>(null)
  const list = table.list ?? { sort, setSort, offset: 0, setOffset() {} }
  return (
    <Loaded {...{ read, failure, skeleton }}>
      {(rows) => <Rows {...table} rows={rows} list={list} />}
    </Loaded>
  )
}

function useSorted<Row>(rows: readonly Row[], columns: readonly Column<Row>[], sort: Sort | null) {
  const { sortBy } = columns.find((column) => sortKeyOf(column) === sort?.key) ?? {}
  return useSortedBy(rows, sortBy, sort?.isDescending)
}

/** A hook of its own, so that it is remembered by these three alone. */
function useSortedBy<Row>(rows: readonly Row[], by: Column<Row>['sortBy'], isFalling?: boolean) {
  'use memo'
  return sortRows(rows, by, isFalling)
}

function Rows<Row>({
  rows,
  list,
  total,
  keeps,
  empty,
  ...look
}: TableProps<Row> & { rows: readonly Row[]; list: ListState }) {
  const { columns, keyOf, selection } = look
  const { sort, setSort, offset, setOffset, limit } = list
  const isPagedByBackEnd = total !== undefined
  const sorted = useSorted(rows, columns, isPagedByBackEnd ? null : sort)
  const kept = keeps ? sorted.filter((row) => keeps(row)) : sorted
  const count = total ?? kept.length

  // The page of an old link, or one whose last row was deleted, no longer exists.
  const start = limit ? Math.min(offset, Math.max(0, Math.ceil(count / limit) - 1) * limit) : 0
  const isPastTheEnd = isPagedByBackEnd && start < offset
  useEffect(() => {
    if (isPastTheEnd) setOffset(start)
  }, [isPastTheEnd, start, setOffset])

  if (rows.length === 0 && count === 0) return <NoRows>{empty}</NoRows>
  const page = limit && !isPagedByBackEnd ? kept.slice(start, start + limit) : kept
  const sortable = columns.filter(({ sortBy, sortKey }) => (isPagedByBackEnd ? sortKey : sortBy))
  const sorting = { sort, setSort, sortable }
  return (
    <div className="@container min-w-0 overflow-hidden rounded-card border border-line bg-panel">
      <TableBar {...sorting} selection={selection} keys={selection ? page.map(keyOf) : []} />
      {count === 0 ? (
        <EmptyState title="Sin resultados">Prueba con otra búsqueda u otros filtros.</EmptyState>
      ) : (
        <TableSheet
          {...look}
          {...sorting}
          rows={page}
          summed={kept}
          view={[sort?.key, sort?.isDescending, start].join()}
        />
      )}
      {limit !== undefined && count > 0 && (
        <div className="border-t border-line px-4 py-3">
          <Pager offset={start} limit={limit} total={count} onOffset={setOffset} />
        </div>
      )}
    </div>
  )
}
