import { expect, test } from 'vitest'
import { creditedOf } from './awaited'

const at = (minute: number) => `2026-05-04T10:0${minute}:00.000Z`
const asked = (id: string, amount: number, minute: number) => ({
  id,
  amount,
  created_at: at(minute),
})
const came = (type: string, amount: number, minute: number) => ({
  id: `${type}-${minute}`,
  type,
  amount,
  created_at: at(minute),
})

test('a purchase waits until its own Fires have come', () => {
  const awaited = [asked('first', 30, 1), asked('second', 30, 2), asked('other', 50, 3)]
  const credited = (...movements: ReturnType<typeof came>[]) =>
    creditedOf(awaited, movements).map(({ id }) => id)
  expect(credited(came('fire_purchase', 30, 0), came('transfer_in', 30, 4))).toEqual([])
  expect(credited(came('fire_purchase', 30, 5))).toEqual(['first'])
  expect(credited(came('fire_purchase', 50, 6), came('fire_purchase', -30, 5))).toEqual([
    'first',
    'other',
  ])
})
