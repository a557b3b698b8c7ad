import type { ReactNode } from 'react'

export type RowKey = string | number
type SortValue = string | number | null | undefined

export interface Column<Row> {
  title: string
  cell: (row: Row) => ReactNode
  /** Numbers stand on the right. */
  isNumber?: boolean
  /** On a card it stands beside the first column, without its title. */
  isMain?: boolean
  /** Its cell is a button: on a card it ends the first line, without its title. */
  isControl?: boolean
  /** Only where there is room for columns: a card does without it. */
  isOffCards?: boolean
  /** Lets people sort by it. Amounts as numbers, dates as ISO texts. */
  sortBy?: (row: Row) => SortValue
  /** Its name in the address, else the title; where the back end pages, the name it sorts by. */
  sortKey?: string
  /** Its cell in a last line, from the rows of all pages at hand that the filter keeps. */
  sum?: (rows: readonly Row[]) => ReactNode
}

export interface Sort {
  key: string
  isDescending: boolean
}

export const sortKeyOf = <Row>({ sortKey, title }: Column<Row>) => sortKey ?? title

/** A column's title leads from rising to falling, and then back to the order as it came. */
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

/** Equal rows keep their order, and those without a value come last in both directions. */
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
