import type { ReactNode } from 'react'

export type RowKey = string | number
type SortValue = string | number | null | undefined

export interface Column<Row> {
  title: string
  cell: (row: Row) => ReactNode
  /** Sets numbers to the right. */
  isNumber?: boolean
  /** On a card it stands beside the first column, without its title. */
  isMain?: boolean
  /** For a column of buttons: on a card it ends the first line, without its title. */
  isControl?: boolean
  /** Left out on cards. */
  isOffCards?: boolean
  /** Allows sorting by this value: amounts as numbers, dates as ISO texts. */
  sortBy?: (row: Row) => SortValue
  /** Its name in the address, by default the title; where the back end sorts, the name for that. */
  sortKey?: string
  /**
   * The column's cell in a last line, made from all filtered rows at hand, not only this page's.
   */
  sum?: (rows: readonly Row[]) => ReactNode
}

export interface Sort {
  key: string
  isDescending: boolean
}

export const sortKeyOf = <Row>({ sortKey, title }: Column<Row>) => sortKey ?? title

/** Each press on a title leads on: rising, falling, and back to the original order. */
export const nextSort = (sort: Sort | null, key: string): Sort | null =>
  sort?.key !== key
    ? { key, isDescending: false }
    : sort.isDescending
      ? null
      : { key, isDescending: true }

const alphabet = new Intl.Collator('es', { numeric: true, sensitivity: 'base' })
const isMissing = (value: SortValue) => value === null || value === undefined || value === ''
const compare = (a: SortValue, b: SortValue) =>
  typeof a === 'number' && typeof b === 'number' ? a - b : alphabet.compare(`${a}`, `${b}`)

/**
 * Sorts rows. Equal ones keep their order, and those without a value come last in both directions.
 */
export function sortRows<Row>(
  rows: readonly Row[],
  sortBy: Column<Row>['sortBy'],
  isDescending = false,
): readonly Row[] {
  if (!sortBy) return rows
  const direction = isDescending ? -1 : 1
  return rows
    .map((row) => ({ row, value: sortBy(row) }))
    .toSorted(({ value: a }, { value: b }) =>
      isMissing(a) || isMissing(b)
        ? Number(isMissing(a)) - Number(isMissing(b))
        : direction * compare(a, b),
    )
    .map(({ row }) => row)
}
