/*
 * Turns a planet's seed into a fixed map of cells. The seed becomes a number for a seeded source
 * of chance, which first places the regions and then fills the cells in order. `surfaceOf` keeps
 * each finished map in `known`, so `groundAt` builds it at most once per seed.
 */
import { type Biome, MAP_COLUMNS, MAP_ROWS, type PlanetMapCell } from '@/games/arena/planetRecords'
import { pick, seededChance } from '../../../server/chance.ts'

const BIOMES: Biome[] = ['frozen', 'wasteland', 'cybernetic', 'crystal', 'volcanic']
const RESOURCES: Record<Biome, string[]> = {
  frozen: ['cryon_blue', 'scrap'],
  wasteland: ['scrap', 'vazeduri_red'],
  cybernetic: ['scrap', 'aurum_yellow'],
  crystal: ['aurum_yellow', 'cryon_blue'],
  volcanic: ['vazeduri_red', 'scrap'],
}
const REGIONS = 24

export type Ground = Required<Pick<PlanetMapCell, 'x' | 'y' | 'biome' | 'difficulty' | 'resources'>>

const known = new Map<string, Ground[]>()

/** A planet's ground, row by row. The same seed always gives the same ground. */
export function surfaceOf(seed: string): Ground[] {
  const made = known.get(seed)
  if (made) return made
  const chance = seededChance(
    Array.from(seed).reduce((sum, letter) => sum * 31 + letter.charCodeAt(0), 7),
  )
  // The draws here and in the cells below share one sequence. One more, one fewer or another order
  // changes the ground of existing planets.
  const regions = Array.from({ length: REGIONS }, (_, place) => ({
    x: chance(MAP_COLUMNS),
    y: chance(MAP_ROWS),
    biome: BIOMES[place % BIOMES.length]!,
    difficulty: 1 + chance(4),
  }))
  const surface = Array.from({ length: MAP_COLUMNS * MAP_ROWS }, (_, place) => {
    const [x, y] = [place % MAP_COLUMNS, Math.floor(place / MAP_COLUMNS)]
    const distanceTo = (region: { x: number; y: number }) => Math.hypot(region.x - x, region.y - y)
    const { biome, difficulty } = regions.reduce((nearest, region) =>
      distanceTo(region) < distanceTo(nearest) ? region : nearest,
    )
    // Drawing the first resource again leaves only one: `scrap, scrap, vazeduri_red` cut to two
    // becomes `scrap`.
    const resources = [pick(RESOURCES[biome], chance), ...RESOURCES[biome]].slice(0, 1 + chance(2))
    return { x, y, biome, difficulty: difficulty + chance(2), resources: [...new Set(resources)] }
  })
  known.set(seed, surface)
  return surface
}

/**
 * Needs `x` below `MAP_COLUMNS`; a larger one would read a cell of the next row.
 */
export const groundAt = (seed: string, x: number, y: number): Ground =>
  surfaceOf(seed)[y * MAP_COLUMNS + x]!
