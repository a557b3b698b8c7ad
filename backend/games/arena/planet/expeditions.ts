/*
 * Sends expeditions to sectors of the planet's map and hands out what they find. explore checks
 * the request and stores an expedition with its end time and its fate, and claim removes it once
 * that time has come and pays the finds. No timer is involved: the clock is compared when the
 * claim arrives. Both work on the planet's explored record, in which a claim raises the progress
 * that later opens the neighbouring sectors.
 */
import { randomUUID } from 'node:crypto'
import { sameId, type WireId } from '@/core/wire'
import type { ClaimedExploration, PlanetFind } from '@/games/arena/planetRecords'
import { MAP_COLUMNS, MAP_ROWS } from '@/games/arena/planetRecords'
import { PlanetForgeRecipes } from '@/games/arena/planetRules'
import { pick } from '../../../server/chance.ts'
import { move } from '../../../server/money.ts'
import { refuse } from '../../../server/refusal.ts'
import type { StoredUser, World } from '../../../server/world.ts'
import { isWholeBetween } from '../../checks.ts'
import { give } from '../goods.ts'
import {
  biomeOf,
  levelOf,
  planetOf,
  sectorKey,
  type StoredPlanet,
  tell,
  vehiclesOf,
} from './planets.ts'
import { groundAt } from './surface.ts'

/**
 * An expedition lasts this long times the radar's level: 10 seconds at level 1, 30 at level 3.
 */
const MS_PER_RADAR_LEVEL = 10_000
/** All blueprints except the radar's, as no base can use a second one. */
const BLUEPRINTS = PlanetForgeRecipes.flatMap(({ result, blueprint }) =>
  blueprint && result !== 'radar' ? blueprint : [],
)

/**
 * Checks coordinates from a request, which count from 0. A missing body gives undefined
 * coordinates and is refused like any wrong value.
 */
export function sectorIn(body: { x?: unknown; y?: unknown } | undefined): [x: number, y: number] {
  const { x, y } = body ?? {}
  const isOnMap = isWholeBetween(x, 0, MAP_COLUMNS - 1) && isWholeBetween(y, 0, MAP_ROWS - 1)
  return isOnMap ? [x, y] : refuse(400, 'Sector no válido')
}

/** Whether a sector can be explored: one that is only partly explored, or a new one beside an explored one. */
function isReachable({ explored }: StoredPlanet, x: number, y: number): boolean {
  const progress = explored[sectorKey(x, y)]
  if (progress !== undefined) return progress < 100
  // Diagonal sectors don't count. From a base at 30, 15 the sector 31, 16 is out of reach until
  // 31, 15 or 30, 16 is fully explored.
  const sides: [number, number][] = [
    [x - 1, y],
    [x + 1, y],
    [x, y - 1],
    [x, y + 1],
  ]
  return sides.some((side) => (explored[sectorKey(...side)] ?? 0) >= 100)
}

export function explore(world: World, user: StoredUser, x: number, y: number): void {
  const planet = planetOf(world, user)
  const radar = levelOf(planet, 'radar')
  // Expeditions that are over but unclaimed still count, so they keep a vehicle and a place on the
  // radar busy.
  const busy = planet.explorations.length
  if (!isReachable(planet, x, y)) refuse(400, 'Ese sector está fuera de alcance')
  if (planet.explorations.some((one) => one.x === x && one.y === y)) {
    refuse(409, 'Ya hay una expedición en ese sector')
  }
  if (radar <= busy) refuse(409, 'Tu radar no puede seguir más expediciones')
  if (vehiclesOf(world, user) <= busy) refuse(409, 'No tienes vehículos libres')
  const { difficulty } = groundAt(planet.seed, x, y)
  // The fate is drawn now, so claiming later can't change it. At difficulty 4 a draw below 15
  // loses the expedition. The history grows only with claims, so all expeditions sent before the
  // first claim succeed.
  planet.explorations.push({
    id: randomUUID(),
    x,
    y,
    endsAt: world.clock.now() + MS_PER_RADAR_LEVEL * radar,
    // The first expedition always succeeds, and so do all to the easiest sectors.
    isLost: planet.history.length > 0 && world.chance(100) < 5 * (difficulty - 1),
  })
}

/** The finds of an expedition. The radar raises their number and value as its upgrade dialog says. */
function findsIn(world: World, planet: StoredPlanet, x: number, y: number): PlanetFind[] {
  const { chance } = world
  const radar = Math.max(1, levelOf(planet, 'radar'))
  // A radar of level 3 gives a share of 2 and a luck of 4.
  const [share, luck] = [1 + 0.5 * (radar - 1), 2 * (radar - 1)]
  const { difficulty, resources } = groundAt(planet.seed, x, y)
  // On frozen ground with a luck of 4, a chance of 30 becomes (30 + 4) × 1.15 = 39.1.
  const isLucky = (percent: number) =>
    chance(100) < (percent + luck) * (biomeOf(planet) === 'frozen' ? 1.15 : 1)
  const some = (least: number, spread: number) => Math.round((least + chance(spread)) * share)
  // Coins start at 20 per level of difficulty: at difficulty 2 with a share of 1.5, at least 60.
  // The set keeps scrap from being listed twice where the ground yields it anyway.
  const finds: PlanetFind[] = [
    { key: 'coins', amount: some(20 * difficulty, 30) },
    ...new Set([...resources, 'scrap']),
  ].map((find) => (typeof find === 'string' ? { key: find, amount: some(8, 8) } : find))
  if (radar >= 2 && isLucky(30)) {
    finds.push({ key: pick(['logic_circuit', 'power_core'], chance), amount: 1 })
  }
  if (radar >= 3 && isLucky(15)) {
    finds.push({
      key: pick([...BLUEPRINTS, 'quantum_chip_v1'], chance),
      amount: 1,
      isSpecial: true,
    })
  }
  return finds
}

export function claim(world: World, user: StoredUser, id: WireId): ClaimedExploration {
  const planet = planetOf(world, user)
  const expedition = planet.explorations.find((one) => sameId(one.id, id))
  if (!expedition) return refuse(404, 'Esta expedición ya se reclamó')
  const { x, y, endsAt, isLost } = expedition
  if (world.clock.now() < endsAt) return refuse(409, 'La expedición sigue en camino')
  // Removed before anything is paid, so a second claim finds nothing. This also frees the vehicle,
  // even if the expedition was lost.
  planet.explorations = planet.explorations.filter((one) => one !== expedition)
  const { biome, difficulty } = groundAt(planet.seed, x, y)
  // A loss enters the history with null in place of finds. The sector's progress stays as it was,
  // so it can be tried again.
  if (isLost) {
    const reason = 'Una tormenta obligó al vehículo a regresar.'
    planet.history.unshift({ target_x: x, target_y: y, biome, reward_data: null })
    tell(world, planet, 'exploration', `Sector [${x}, ${y}]`, reason)
    return { failed: true, reason }
  }
  const rewards = findsIn(world, planet, x, y)
  for (const { key, amount } of rewards) {
    if (key === 'coins') move(world, user, 'coins', amount, 'td_exploration', `Sector ${x}, ${y}`)
    else give(world, user, key, amount)
  }
  const key = sectorKey(x, y)
  // Sectors up to difficulty 2 are done after one success. Harder ones need two, going from 0 to
  // 50 to 100.
  const progress = (planet.explored[key] ?? 0) + (difficulty <= 2 ? 100 : 50)
  planet.explored[key] = Math.min(100, progress)
  planet.history.unshift({ target_x: x, target_y: y, biome, reward_data: rewards })
  tell(world, planet, 'exploration', `Sector [${x}, ${y}]`, 'Expedición completada.', rewards)
  return { success: true, rewards }
}
