import { useState } from 'react'

interface Place<Row> {
  row: Row
  index: number
}

interface Changing<Row> {
  keyOf: (row: Row) => string | number
  /** Whether the answer about this row is still awaited. */
  isChanging: (row: Row) => boolean
}

/** The rows to show, with the places of those being changed; the same array without news. */
export function rowsInPlace<Row>(
  rows: readonly Row[],
  places: readonly Place<Row>[],
  { keyOf, isChanging }: Changing<Row>,
): { shown: readonly Row[]; places: readonly Place<Row>[] } {
  const kept = places.filter(({ row }) => isChanging(row))
  const keys = new Set(kept.map(({ row }) => keyOf(row)))
  const shown = rows.filter((row) => !keys.has(keyOf(row)))
  for (const { row, index } of kept) shown.splice(index, 0, row)
  const begun = shown.flatMap((row, index) =>
    isChanging(row) && !keys.has(keyOf(row)) ? { row, index } : [],
  )
  if (begun.length === 0 && kept.length === places.length) return { shown, places }
  return { shown, places: [...kept, ...begun].toSorted((one, next) => one.index - next.index) }
}

/**
 * For a list whose rows leave or move with a press: a row that is being changed stays as it was
 * until its answer has come. A live event or a poll often reports the change earlier, and a double
 * tap would press the next row. Draw it greyed: `aria-busy:opacity-60`.
 */
export function useRowsInPlace<Row>(rows: readonly Row[], changing: Changing<Row>): readonly Row[]
export function useRowsInPlace<Row>(
  rows: readonly Row[] | undefined,
  changing: Changing<Row>,
): readonly Row[] | undefined
export function useRowsInPlace<Row>(rows: readonly Row[] | undefined, changing: Changing<Row>) {
  const [places, setPlaces] = useState<readonly Place<Row>[]>([])
  const next = rowsInPlace(rows ?? [], places, changing)
  if (next.places !== places) setPlaces(next.places)
  return rows && (next.places.length > 0 ? next.shown : rows)
}
