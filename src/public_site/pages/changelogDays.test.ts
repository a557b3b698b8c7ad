/*
 * Checks how runsOfDays splits a list into days.
 */
import { expect, test } from 'vitest'
import { runsOfDays } from './changelogDays'

test('entries keep their order, and an undated one belongs to the day of the entry before it', () => {
  // Each index becomes the entry's id. "ayer" can't be read as a date, and the last date repeats
  // an earlier day without rejoining it.
  const times = [null, '2026-03-05T23:30', '2026-03-05T00:10', 'ayer', '2026-03-04', '2026-03-05']
  const runs = runsOfDays(times.map((created_at, id) => ({ id, title: '', created_at })))
  expect(runs.map(({ dateLabel, entries }) => [dateLabel, entries.map(({ id }) => id)])).toEqual([
    [undefined, [0]],
    ['05 de marzo de 2026', [1, 2, 3]],
    ['04 de marzo de 2026', [4]],
    ['05 de marzo de 2026', [5]],
  ])
})
