import type { ReactNode } from 'react'
import { useListAddress } from '@/core/links/useListAddress'
import { Section } from '@/ui/Card'
import { type Column, DataTable, type RowKey } from '@/ui/lists/DataTable'
import { atHand } from '@/ui/lists/Loaded'
import { Pager, type Paging } from '@/ui/lists/Pager'

interface StatsTableProps<Row> {
  title: string
  note?: ReactNode
  rows: readonly Row[] | null | undefined
  columns: readonly Column<Row>[]
  keyOf: (row: Row) => RowKey
  empty: string
  /** For rows that the back end sends page by page. */
  paging?: Paging
}

const rangeOf = (first: number, last: number, total: number) => `${first}-${last} / ${total}`

export const StatsTable = <Row,>({
  title,
  note,
  rows,
  columns,
  keyOf,
  empty,
  paging,
}: StatsTableProps<Row>) => (
  <Section title={title}>
    {note && <p className="-mt-2 text-note text-soft">{note}</p>}
    <DataTable label={title} read={atHand(rows ?? [])} {...{ columns, keyOf, empty }} />
    {paging && (
      <Pager of={paging} label={`Páginas: ${title}`} range={rangeOf} previous="Prev" next="Next" />
    )}
  </Section>
)

const PAGE = 20

/** A table of rows that are all at hand, shown in pages. `name` keeps the page in the address. */
export function PagedStatsTable<Row>({
  name,
  rows: known,
  ...table
}: StatsTableProps<Row> & { name: string }) {
  const rows = known ?? []
  const { page: asked, setPage } = useListAddress(name)
  const pages = Math.max(1, Math.ceil(rows.length / PAGE))
  // After a change of filter there may be fewer pages.
  const page = Math.min(asked, pages)
  return (
    <StatsTable
      {...table}
      rows={rows.slice((page - 1) * PAGE, page * PAGE)}
      paging={{ page, setPage, pages, total: rows.length, limit: PAGE }}
    />
  )
}
