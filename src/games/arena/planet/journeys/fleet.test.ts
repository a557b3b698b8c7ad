/*
 * Checks the limits of the fleet and the choice of the countdown's expedition. The small builders
 * below make just the fields that these functions read, with ends counted in hours from the epoch.
 */
import { expect, test } from 'vitest'
import type { PlanetState } from '@/games/arena/planetRecords'
import { countdownText, fleetOf, nextEnd } from './fleet'

const HOUR = 3_600_000
const expedition = (id: number, hours: number, status = 'scanning') => ({
  id,
  status,
  target_x: 1,
  target_y: 1,
  ends_at: new Date(hours * HOUR).toISOString(),
})
const state = (radar: number, vehicles: number, activeExplorations: unknown[], hp = 100) =>
  ({
    buildings: [{ type: 'radar', level: radar, current_hp: hp }],
    inventory: [{ item_key: 'scout_vehicle_v1', quantity: vehicles }],
    activeExplorations,
  }) as PlanetState

test('radar and vehicles together limit the expeditions, and a failed one still occupies both', () => {
  expect(fleetOf(state(3, 2, [expedition(1, 1)]))).toMatchObject({ available: 1, freeVehicles: 1 })
  // The done one is dropped, which leaves 2 expeditions for 1 vehicle: min(2, 1) - 2 is -1, raised
  // to 0.
  const busy = [expedition(1, 1), expedition(2, 1, 'failed'), expedition(3, 1, 'done')]
  expect(fleetOf(state(2, 1, busy))).toMatchObject({ available: 0, freeVehicles: 0 })
  expect(fleetOf(state(3, 2, [], 0))).toMatchObject({ radarLevel: 0, available: 0 })
})

test('the countdown follows the first expedition that still runs, not the soonest', () => {
  // At time 1 the first has ended, so the second is chosen although the third ends an hour
  // earlier.
  const running = state(3, 3, [expedition(1, 0), expedition(2, 2), expedition(3, 1)])
  expect(nextEnd(running, 1)).toBe(2 * HOUR)
  expect(nextEnd(running, 2 * HOUR)).toBeUndefined()
  expect(countdownText(HOUR + 2 * 60_000 + 5500)).toBe('1h 2m 5s')
})
