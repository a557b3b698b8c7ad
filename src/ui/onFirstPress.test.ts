/*
 * Sends four quick presses from one button through `onOwnPress`: 3 becomes 2, then 1, the third
 * removes the row, and the fourth is dropped before it reaches the next row.
 */
import type { MouseEvent } from 'react'
import { expect, test } from 'vitest'
import { onOwnPress } from './onFirstPress'

test("fast presses count a row down, and none takes the next one's letter or hour", () => {
  const button = {}
  const rows = [3, 1]
  for (const detail of [1, 2, 3, 4]) {
    const [count = 0] = rows
    const takeOne = () => (count > 1 ? rows.splice(0, 1, count - 1) : rows.shift())
    const press = { nativeEvent: { detail }, currentTarget: button } as unknown as MouseEvent
    onOwnPress(takeOne, count === 1)(press)
  }
  expect(rows).toEqual([1])
})
