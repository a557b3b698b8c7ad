/*
 * Checks the sector rules on a grid of 1800 cells with one finished sector and one at 40 percent,
 * then the lookup of sectors from points.
 */
import { expect, test } from 'vitest'
import { MAP_COLUMNS, type PlanetMap, type PlanetMapCell } from '@/games/arena/planetRecords'
import { choosableSectors, explorableSectors, placeAt, placeUnderFinger } from './sectors'

const explored: Record<string, number> = { '5,5': 100, '10,5': 40 }
const cells = Array.from({ length: 1800 }, (_, place) => {
  const [x, y] = [place % MAP_COLUMNS, Math.floor(place / MAP_COLUMNS)]
  const progress = explored[`${x},${y}`]
  const cell = { x, y, biome: 'frozen', difficulty: 1, explored: progress !== undefined }
  return { ...cell, exploration_progress: progress } as PlanetMapCell
})

test('expeditions reach half explored sectors, and the four neighbours of finished ones', () => {
  // The order is that of strings, so '10,5' comes before '4,5'.
  expect([...explorableSectors(cells)].toSorted()).toEqual(['10,5', '4,5', '5,4', '5,6', '6,5'])
  const map = { cells, settlementX: 5, settlementY: 5 } satisfies PlanetMap
  const counts = (['settle', 'move', 'explore'] as const).map(
    (mode) => cells.filter(choosableSectors(map, mode)).length,
  )
  expect(counts).toEqual([1800, 2, 5])
})

test('a finger chooses the nearest possible sector, a mouse exactly the one below it', () => {
  const isFree = ({ x, y }: PlanetMapCell) => x === 6 && y === 5
  expect(placeAt(5 * 15 + 3, 5 * 15 + 3)).toBe(5 * MAP_COLUMNS + 5)
  // 89.5 % 15 is 14.5, which is past the square of 14 and so in the gap.
  expect(placeAt(5 * 15 + 14.5, 5 * 15)).toBeUndefined()
  // The centre of 6,5 is at 97,82, about 19.4 pixels from 78,78 and so within the finger's 24.
  expect(placeUnderFinger(5 * 15 + 3, 5 * 15 + 3, cells, isFree)).toBe(5 * MAP_COLUMNS + 6)
  expect(placeUnderFinger(300, 300, cells, isFree)).toBe(placeAt(300, 300))
})
