import { useDeferredValue } from 'react'

/** More than a screen shows. */
const FIRST = 24

/**
 * The rows of a list that may be long and is drawn whole: the first at once, all others as soon as
 * those are painted. Meanwhile the page takes every press. The same rows must stay the same array.
 */
export const useRowsInTurn = <Rows extends readonly unknown[] | undefined>(rows: Rows): Rows =>
  useDeferredValue(rows, rows?.slice(0, FIRST) as Rows)
