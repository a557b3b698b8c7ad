/*
 * Checks the order from `sortRows`: Spanish letters, numbers within texts, missing values last in
 * both directions, and "ana" and "Ana" as equals that keep their order.
 */
import { expect, test } from 'vitest'
import { sortRows } from './tableColumns'

test.each([
  [['Óscar', 'ana', 'Zoe', 'Ñato', 'Nuria'], false, ['ana', 'Nuria', 'Ñato', 'Óscar', 'Zoe']],
  [['Mesa 10', 'Mesa 2'], false, ['Mesa 2', 'Mesa 10']],
  [[2.5, null, -10, 0, 2.15], false, [-10, 0, 2.15, 2.5, null]],
  [['', 'ana', 'Ana', 'Luis'], true, ['Luis', 'ana', 'Ana', '']],
])('sorts %j (falling: %s) as people would', (values, isDescending, sorted) => {
  expect(sortRows<string | number | null>(values, (value) => value, isDescending)).toEqual(sorted)
})
