import { useDeferredValue } from 'react'

/** More rows than a screen shows. */
const FIRST = 24

/**
 * For a long list that is drawn whole: first gives the rows in sight, and all others once those are
 * painted. The page takes presses meanwhile. The same rows must stay the same array.
 */
export const useRowsInTurn = <Rows extends readonly unknown[] | undefined>(rows: Rows): Rows =>
  useDeferredValue(rows, rows?.slice(0, FIRST) as Rows)
