import { useState } from 'react'

interface Place<Row> {
  row: Row
  index: number
}

interface Changing<Row> {
  keyOf: (row: Row) => string | number
  /** The answer about it is awaited. */
  isChanging: (row: Row) => boolean
}

/** The rows to show, and the places of those that are being changed; the same array while none is new. */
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
 * For a list whose rows leave or move at a press. A live event or a poll often tells of the change before
 * its answer does, and the next row would slide under a finger that taps twice: so a row that is being
 * changed stays where and as it was until the answer has come. Draw it greyed: `aria-busy:opacity-60`.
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
