/*
 * Checks pageWindow with too few pages, and at the start, middle and end.
 */
import { expect, test } from 'vitest'
import { pageWindow } from './pageWindow'

test.each([
  [0, 2, [0, 1]],
  [0, 10, [0, 1, 2, 3, 4]],
  [5, 10, [3, 4, 5, 6, 7]],
  [9, 10, [5, 6, 7, 8, 9]],
])('page %i of %i', (page, pages, shown) => {
  expect(pageWindow(page, pages)).toEqual(shown)
})
