/*
 * Checks which recipes can be made, using the real recipe list with small invented inventories.
 * The quantities sit just at or below a limit, so a change to a recipe's numbers can break these
 * tests as well.
 */
import { expect, test } from 'vitest'
import type { PlanetState } from '@/games/arena/planetRecords'
import { PlanetForgeRecipes } from '@/games/arena/planetRules'
import { forgeability } from './forgeability'

/**
 * Builds a planet with just the fields that the calculation reads. Level 0 stands for a planet
 * without a command centre.
 */
function forge(
  id: string,
  quantity: number,
  items: Record<string, number>,
  { level = 2, learned = [] as string[], coins = 1000 } = {},
) {
  const state = {
    planet: { blueprints_unlocked: learned },
    buildings: level ? [{ type: 'command_center', level, current_hp: 0 }] : [],
    // Each item is in two rows, which count together.
    inventory: Object.entries(items).flatMap(([item_key, held]) => [
      { id: 1, item_key, quantity: held - 1 },
      { id: 2, item_key, quantity: 1 },
    ]),
    walletBalance: coins,
    firesBalance: '500.00',
  } as unknown as PlanetState
  // A mistyped recipe id would surface here as an error on undefined, not as a failed expectation.
  return forgeability(
    state,
    PlanetForgeRecipes.find((recipe) => recipe.id === id)!,
    quantity,
  )
}

test('a recipe needs its materials, its price and the command centre for the whole quantity', () => {
  const ore = { vazeduri_red: 25, cryon_blue: 25 }
  // Two units cost exactly 100, so 99 coins fail; 25 of each ore is enough for two units but not
  // for three.
  expect(forge('refine_violet_alloy', 2, ore, { coins: 100 }).isForgeable).toBe(true)
  expect(forge('refine_violet_alloy', 2, ore, { coins: 99 }).isForgeable).toBe(false)
  const short = forge('refine_violet_alloy', 3, ore)
  expect([short.isForgeable, short.needs[0]!.isMet]).toEqual([false, false])
  expect(forge('refine_violet_alloy', 1, ore, { level: 0 }).isForgeable).toBe(false)
  const chips = { logic_circuit: 10, stellar_iridium: 2, blueprint_research: 1 }
  // The default level 2 is the only thing lacking, as level 3 passes with the same items.
  expect(forge('build_research_center', 1, chips).isForgeable).toBe(false)
  expect(forge('build_research_center', 1, chips, { level: 3 }).isForgeable).toBe(true)
})

test('a vehicle needs its blueprint only once', () => {
  const parts = { structure_frame: 6, power_core: 3 }
  // Three vehicles are ordered while one blueprint at most is held.
  const plan = (items: Record<string, number>, learned?: string[]) =>
    forge('fleet_scout_vehicle', 3, items, { learned }).plan
  expect(plan(parts)).toBe('missing')
  expect(plan({ ...parts, blueprint_scout_vehicle: 1 })).toBe('available')
  // Learned blueprints are listed by recipe id, not by the key of the blueprint item.
  expect(plan(parts, ['fleet_scout_vehicle'])).toBe('learned')
})
