import { type ReactNode, useState } from 'react'
import { EmptyState } from '@/ui/EmptyState'
import { Loaded, type LoadedProps, NoRows } from './Loaded'
import { Pager } from './Pager'
import { type Selection, TableBar } from './TableBar'
import { type Column, type Sort, sortKeyOf, sortRows } from './tableColumns'
import type { RowLook } from './TableRow'
import { TableSheet } from './TableSheet'

export type { Column, RowKey } from './tableColumns'

/** A list's order and page, as `usePagedList` gives them, or `useListAddress` for rows at hand. */
export interface ListState {
  sort: Sort | null
  setSort: (sort: Sort | null) => void
  page: number
  setPage: (page: number) => void
  /** Rows on a page; without it there is one page. */
  limit?: number
  /** The count of all rows, if the read has only one page of them, already sorted. */
  total?: number
}

interface TableProps<Row> extends RowLook<Row> {
  label: string
  /** Shown for an answer without rows: a sentence, or an `EmptyState` with what one can do. */
  empty: ReactNode
  /** Without it the table remembers its order itself, and has one page. */
  list?: ListState
  /** Filters the rows after sorting, so that a typed letter doesn't sort them all again. */
  keeps?: (row: Row) => boolean
  selection?: Selection
  /** Shows only a few rows at a time; the others scroll inside. */
  isShort?: boolean
  /** For a part of a document: draws all rows, however many. */
  isPrinted?: boolean
}

/**
 * The rows of a read, however many, as a table. On a narrow screen they are small cards, with the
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

/** A hook of its own, so that React remembers the result by these three values alone. */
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
  // A page may be gone: the link is old, or its last row was deleted.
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
