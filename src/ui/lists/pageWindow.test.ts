/*
 * Checks that the window is centred, and stays within the pages near both ends.
 */
import { expect, test } from 'vitest'
import { pageWindow } from './pageWindow'

test.each([
  [1, 2, [1, 2]],
  [1, 10, [1, 2, 3, 4, 5]],
  [6, 10, [4, 5, 6, 7, 8]],
  [10, 10, [6, 7, 8, 9, 10]],
])('page %i of %i', (page, pages, shown) => {
  expect(pageWindow(page, pages)).toEqual(shown)
})
