import { type ReactNode, useState } from 'react'
import { EmptyState } from '@/ui/EmptyState'
import { Loaded, type LoadedProps, NoRows } from './Loaded'
import { Pager } from './Pager'
import { type Selection, TableBar } from './TableBar'
import { type Column, type Sort, sortKeyOf, sortRows } from './tableColumns'
import type { RowLook } from './TableRow'
import { TableSheet } from './TableSheet'

export type { Column, RowKey } from './tableColumns'

/** A list's order and page: what `usePagedList` or, for rows at hand, `useListAddress` gives fits. */
export interface ListState {
  sort: Sort | null
  setSort: (sort: Sort | null) => void
  page: number
  setPage: (page: number) => void
  /** Rows on a page; without it there is one page. */
  limit?: number
  /** The count of all rows, where those of the read are one page of them, in their order already. */
  total?: number
}

interface TableProps<Row> extends RowLook<Row> {
  label: string
  /** For an answer without rows: a sentence, or an `EmptyState` with what to do about it. */
  empty: ReactNode
  /** Without it the table keeps its order by itself, and has one page. */
  list?: ListState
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
  const list = table.list ?? { sort, setSort, page: 1, setPage() {} }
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
  keeps,
  empty,
  ...look
}: TableProps<Row> & { rows: readonly Row[]; list: ListState }) {
  const { columns, keyOf, selection } = look
  const { sort, setSort, limit, total } = list
  const isArranged = total !== undefined
  const sorted = useSorted(rows, columns, isArranged ? null : sort)
  const kept = keeps ? sorted.filter((row) => keeps(row)) : sorted
  const count = total ?? kept.length

  const pages = limit ? Math.max(1, Math.ceil(count / limit)) : 1
  // The page of an old link, or one whose last row was deleted, no longer exists.
  const page = Math.min(list.page, pages)

  if (rows.length === 0 && count === 0) return <NoRows>{empty}</NoRows>
  const shown = limit && !isArranged ? kept.slice((page - 1) * limit, page * limit) : kept
  const sortable = columns.filter(({ sortBy, sortKey }) => (isArranged ? sortKey : sortBy))
  const sorting = { sort, setSort, sortable }
  return (
    <div className="@container min-w-0 overflow-hidden rounded-card border border-line bg-panel">
      <TableBar {...sorting} selection={selection} keys={selection ? shown.map(keyOf) : []} />
      {count === 0 ? (
        <EmptyState title="Sin resultados">Prueba con otra búsqueda u otros filtros.</EmptyState>
      ) : (
        <TableSheet
          {...look}
          {...sorting}
          rows={shown}
          summed={kept}
          view={[sort?.key, sort?.isDescending, page].join()}
        />
      )}
      {limit !== undefined && count > 0 && (
        <div className="border-t border-line px-4 py-3">
          <Pager of={{ ...list, page, pages, limit, total: count }} />
        </div>
      )}
    </div>
  )
}
