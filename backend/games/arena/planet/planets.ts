import { randomUUID } from 'node:crypto'
import type {
  BuildingType,
  PlanetBuilding,
  PlanetEvent,
  PlanetExplorationRecord,
  PlanetFind,
  PlanetResearchLevel,
  PlanetState,
} from '@/games/arena/planetRecords'
import { baseHashrate } from '@/games/arena/planetRules'
import { PEOPLE } from '../../../server/people.ts'
import { refuse } from '../../../server/refusal.ts'
import type { StoredUser, World } from '../../../server/world.ts'
import { countHeld, give, ITEM_KINDS, itemsOf, VEHICLE } from '../goods.ts'
import { groundAt } from './surface.ts'

export interface StoredExploration {
  id: string
  x: number
  y: number
  endsAt: number
  /** Decided at the start, and shown at the end. */
  isLost: boolean
}

export interface StoredPlanet {
  id: string
  user_id: string
  seed: string
  name: string
  /** The sector of the base. */
  x: number
  y: number
  image_url: string | null
  blueprints_unlocked: string[]
  buildings: PlanetBuilding[]
  /** The Coins in the storage at the time `storedAt`. Production has added to them since. */
  stored: number
  storedAt: number
  maintainedAt: number
  attackedAt: number
  researches: Partial<Record<PlanetResearchLevel['research_key'], number>>
  explorations: StoredExploration[]
  history: PlanetExplorationRecord[]
  events: PlanetEvent[]
  /** The explored part of each sector in percent, by its position, as "12,7". */
  explored: Record<string, number>
}

export interface PlanetsState {
  planets: StoredPlanet[]
}

declare module '../../../server/world.ts' {
  interface World extends PlanetsState {}
}

const HOUR_MS = 3_600_000
const DAY_MS = 24 * HOUR_MS
/** For this long after an attack, nobody can attack again. */
const SHIELD_MS = HOUR_MS
const ALARM_MS = 10 * 60_000
/** After this time without maintenance, production falls by a quarter each day. */
const MAINTAINED_MS = 3 * DAY_MS
export const SLOTS = 25
const MIDDLE_SLOT = 13
const HP_PER_LEVEL = 100

export const seedOf = (userId: string) => `VZ-${userId.slice(-4)}`
export const sectorKey = (x: number, y: number) => `${x},${y}`

export const newBuilding = (type: BuildingType, slot: number, level = 1): PlanetBuilding => ({
  id: randomUUID(),
  type,
  level,
  current_hp: HP_PER_LEVEL * level,
  max_hp: HP_PER_LEVEL * level,
  placed_at_slot: slot,
})

export const newPlanet = (userId: string, name: string, x: number, y: number, now: number) => {
  const planet: StoredPlanet = {
    id: randomUUID(),
    user_id: userId,
    seed: seedOf(userId),
    name,
    x,
    y,
    image_url: null,
    blueprints_unlocked: [],
    buildings: [newBuilding('command_center', MIDDLE_SLOT), newBuilding('radar', MIDDLE_SLOT - 5)],
    stored: 0,
    storedAt: now,
    maintainedAt: now,
    attackedAt: 0,
    researches: {},
    explorations: [],
    history: [],
    events: [],
    // Expeditions start beside an explored sector, so the base's own counts as one.
    explored: { [sectorKey(x, y)]: 100 },
  }
  return planet
}

/** Two neighbours, so that space isn't empty. */
export function planetsState(): PlanetsState {
  const now = Date.now()
  const caracas = newPlanet(PEOPLE.luis.id, 'Nueva Caracas', 20, 11, now - DAY_MS)
  const merida = newPlanet(PEOPLE.valeria.id, 'Alta Mérida', 41, 18, now - HOUR_MS)
  // A planet's place in space depends on its id. With these two, both are in sight at the beginning.
  Object.assign(caracas, { id: 'planet-2972079' })
  Object.assign(merida, { id: 'planet-6224354' })
  caracas.buildings.push(newBuilding('node', 12, 3), newBuilding('storage', 14, 2))
  merida.buildings.push(newBuilding('node', 14, 2))
  return { planets: [caracas, merida] }
}

/** Founds a user's first base, with a vehicle and what else it needs. */
export function settleIn(world: World, user: StoredUser, x: number, y: number): void {
  const { planets, clock } = world
  planets.push(newPlanet(user.id, `Nueva ${user.username}`, x, y, clock.now()))
  give(world, user, VEHICLE, 1)
  for (const key of ['vazeduri_red', 'cryon_blue', 'aurum_yellow']) give(world, user, key, 20)
  give(world, user, 'scrap', 100)
}

export const planetOf = ({ planets }: World, { id }: StoredUser): StoredPlanet =>
  planets.find(({ user_id }) => user_id === id) ?? refuse(409, 'Primero funda tu base')

export const biomeOf = ({ seed, x, y }: StoredPlanet) => groundAt(seed, x, y).biome

export const levelOf = ({ buildings }: StoredPlanet, type: BuildingType): number => {
  const building = buildings.find((one) => one.type === type)
  return building && building.current_hp > 0 ? building.level : 0
}

export const researchLevel = (
  { researches }: StoredPlanet,
  key: PlanetResearchLevel['research_key'],
) => researches[key] ?? 0

export const efficiencyOf = ({ maintainedAt }: StoredPlanet, now: number): number => {
  const daysLate = Math.max(0, now - maintainedAt - MAINTAINED_MS) / DAY_MS
  return Math.max(0, 1 - Math.ceil(daysLate) / 4)
}

const WORKS: BuildingType[] = ['power_plant', 'forge', 'research_center', 'factory']
const HASHRATE_PER_LEVEL = 10

function production(planet: StoredPlanet, now: number) {
  const biome = biomeOf(planet)
  const bonus = biome === 'cybernetic' ? 1.1 : 1
  const hashrate = baseHashrate(planet.buildings) * bonus
  const works = planet.buildings.filter(
    ({ type, current_hp }) => current_hp > 0 && WORKS.includes(type),
  )
  // These buildings only raise the production; the storage's size depends on the mines alone.
  const boost = works.reduce((sum, { level }) => sum + level * HASHRATE_PER_LEVEL, 0) * bonus
  const mining = 1 + researchLevel(planet, 'mining') / 10
  const storing = 1 + researchLevel(planet, 'storage') / 5
  const stores = planet.buildings.filter((one) => one.type === 'storage' && one.current_hp > 0)
  const storeLevels = stores.reduce((sum, { level }) => sum + level, 0)
  // The command centre alone stores half as much as the first store.
  const room = Math.max(0.5, storeLevels)
  return {
    perHour:
      (hashrate + boost) * mining * (biome === 'volcanic' ? 1.2 : 1) * efficiencyOf(planet, now),
    limit: hashrate * 3 * room * storing * (biome === 'crystal' ? 1.25 : 1),
  }
}

/** The Coins in the storage at this moment. */
export function storedIn(planet: StoredPlanet, now: number): number {
  const { perHour, limit } = production(planet, now)
  const grown = planet.stored + (perHour * (now - planet.storedAt)) / HOUR_MS
  return Math.max(planet.stored, Math.min(limit, grown))
}

/** Fixes the storage's content before a change to production, which must not count for the time before. */
export function keepStored(planet: StoredPlanet, now: number, taken = 0): void {
  planet.stored = storedIn(planet, now) - taken
  planet.storedAt = now
}

export const isShielded = ({ attackedAt }: StoredPlanet, now: number) =>
  now - attackedAt < SHIELD_MS

export function tell(
  { clock }: World,
  planet: StoredPlanet,
  type: PlanetEvent['type'],
  title: string,
  message: string,
  rewards?: PlanetFind[],
): void {
  const created_at = new Date(clock.now()).toISOString()
  const data = rewards ? { rewards } : null
  planet.events.unshift({
    id: randomUUID(),
    type,
    title,
    message,
    created_at,
    is_read: false,
    data,
  })
  planet.events.length = Math.min(planet.events.length, 50)
}

const KITS = ['node', 'radar', 'factory', 'storage', 'research_center', 'power_plant']
export const isKit = (item_key: string) => KITS.includes(item_key)

export const vehiclesOf = (world: World, user: StoredUser) => countHeld(world, user, VEHICLE)

/** All data for the planet's main page. */
export function stateOf(world: World, user: StoredUser): PlanetState | object {
  const planet = world.planets.find(({ user_id }) => user_id === user.id)
  if (!planet) return { needsSettlement: true, planet: { seed: seedOf(user.id) } }
  const now = world.clock.now()
  const { perHour, limit } = production(planet, now)
  const stored = storedIn(planet, now)
  const biome = biomeOf(planet)
  return {
    needsSettlement: false,
    planet: {
      seed: planet.seed,
      name: planet.name,
      description: 'Un mundo joven, con minas abiertas y cielos que nadie ha cartografiado.',
      visual_prompt: `${biome} planet, ${planet.name}, orbital view, night side lights`,
      settlement_biome: biome,
      terrain_type: biome,
      settlement_x: planet.x,
      settlement_y: planet.y,
      image_url: planet.image_url,
      is_attacked: now - planet.attackedAt < ALARM_MS,
      blueprints_unlocked: planet.blueprints_unlocked,
    },
    efficiency: efficiencyOf(planet, now),
    buildings: planet.buildings,
    coinsPerHour: perHour,
    storageLimit: limit,
    currentStorage: stored,
    isStorageFull: stored >= limit,
    walletBalance: user.coins_balance,
    firesBalance: user.fires_balance,
    inventory: itemsOf(world, user)
      .filter(({ item_key }) => ITEM_KINDS[item_key]?.game_source === 'td')
      .map(({ id, item_key, quantity }) => ({
        id,
        item_key,
        quantity,
        item_type: isKit(item_key) ? 'building' : 'item',
      })),
    activeExplorations: planet.explorations.map(({ id, x, y, endsAt, isLost }) => ({
      id,
      status: isLost && now >= endsAt ? 'failed' : 'scanning',
      target_x: x,
      target_y: y,
      ends_at: new Date(endsAt).toISOString(),
    })),
    researches: Object.entries(planet.researches).map(([research_key, level]) => ({
      research_key: research_key as PlanetResearchLevel['research_key'],
      level,
    })),
    explorationHistory: planet.history,
  } satisfies PlanetState
}
