/*
 * Checks the pure calculations behind the base screen: stored coins over time, the mood of the
 * base, and the yields and prices of upgrades. Time is passed in as plain numbers, so no clock has
 * to be faked.
 */
import { expect, test } from 'vitest'
import type { PlanetState } from '@/games/arena/planetRecords'
import { upgradePrice } from '@/games/arena/planetRules'
import { moodOf, percentFull, inStorage, yieldOf } from './production'

/**
 * A healthy base by default, earning 3600 coins an hour, which is one each second. A test
 * overrides just the fields it is about.
 */
const state = (change: Partial<PlanetState>) =>
  ({
    planet: { is_attacked: false },
    efficiency: 1,
    coinsPerHour: 3600,
    storageLimit: 12,
    currentStorage: 5,
    isStorageFull: false,
    ...change,
  }) as PlanetState

test('the storage grows each second up to its limit, but not while production stands still', () => {
  const after = (ms: number, change = {}) => inStorage(state(change), 1000, 1000 + ms)
  // 999 ms is no whole second yet and adds nothing; 60 seconds would give 65, but the limit holds
  // it at 12.
  expect([after(0), after(999), after(3000), after(60_000)]).toEqual([5, 5, 8, 12])
  expect(after(3000, { efficiency: 0 })).toBe(5)
  expect(after(3000, { isStorageFull: true })).toBe(5)
  expect([percentFull(6, 12), percentFull(0, 0)]).toEqual([50, 0])
})

test('a base has the light of its worst problem', () => {
  const moods = [{}, { efficiency: 0.99 }, { efficiency: 0 }].map((one) => moodOf(state(one)))
  expect(moods).toEqual(['active', 'low', 'zero'])
  // Efficiency 0 alone would be 'zero', so this proves that the attack is looked at first.
  expect(moodOf(state({ efficiency: 0, planet: { is_attacked: true } as never }))).toBe('attacked')
})

test('the upgrade dialog names yields and prices, and destroyed buildings add nothing', () => {
  const buildings = [
    { type: 'command_center', level: 2, current_hp: 1 },
    { type: 'node', level: 3, current_hp: 0 },
  ] as never
  // Level 1 storage holds three times the base hashrate, so 600 stands for 200, and the node with
  // 0 hp has no share in it.
  expect(yieldOf('storage', 1, buildings)).toBe('600 DC')
  expect([1, 2].map((level) => yieldOf('radar', level, buildings))).toEqual([
    '+0% / x1.0',
    '+2% / x1.5',
  ])
  expect(upgradePrice({ type: 'storage', level: 4 })).toBe(4000)
  expect(upgradePrice({ type: 'node', level: 2 })).toBe(2828)
})
