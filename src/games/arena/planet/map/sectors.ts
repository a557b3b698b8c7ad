import {
  MAP_COLUMNS,
  MAP_ROWS,
  type PlanetExploration,
  type PlanetMap,
  type PlanetMapCell,
  type Sector,
} from '@/games/arena/planetRecords'

/** The distance from one sector to the next, in pixels: a square and a gap of 1. */
export const PITCH = 15
export const SQUARE = PITCH - 1
export const SURFACE = { width: MAP_COLUMNS * PITCH, height: MAP_ROWS * PITCH }

/** What a sector is chosen for: the first base, a new place for the base, or an expedition. */
export type MapMode = 'settle' | 'move' | 'explore'

export const keyOf = ({ x, y }: Sector) => `${x},${y}`
const progressOf = ({ exploration_progress = 0 }: PlanetMapCell) => exploration_progress

/** Sectors that are partly explored, or new with a finished one on one of their four sides. */
export function explorableSectors(cells: readonly PlanetMapCell[]): Set<string> {
  const completed = new Set(
    cells.filter((cell) => cell.explored && progressOf(cell) >= 100).map(keyOf),
  )
  const touchesCompleted = ({ x, y }: Sector) =>
    [
      { x: x - 1, y },
      { x: x + 1, y },
      { x, y: y - 1 },
      { x, y: y + 1 },
    ].some((side) => completed.has(keyOf(side)))
  return new Set(
    cells
      .filter((cell) => (cell.explored ? progressOf(cell) < 100 : touchesCompleted(cell)))
      .map(keyOf),
  )
}

/** Whether a sector can be chosen. */
export function choosableSectors(map: PlanetMap, mode: MapMode): (cell: PlanetMapCell) => boolean {
  if (mode === 'settle') return () => true
  if (mode === 'move') return ({ explored }) => explored
  const explorable = explorableSectors(map.cells)
  return (cell) => explorable.has(keyOf(cell))
}

/**
 * The sectors that are being scanned. A new expedition shows at once, before the back end has
 * answered.
 */
export const scannedSectors = (
  explorations: readonly PlanetExploration[],
  sent?: Sector,
): Set<string> =>
  new Set([
    ...explorations
      .filter(({ status }) => status === 'scanning')
      .map(({ target_x, target_y }) => keyOf({ x: target_x, y: target_y })),
    ...(sent ? [keyOf(sent)] : []),
  ])

/** Where a sector is drawn. Sectors come row by row. */
export const cornerOf = (place: number) => ({
  left: (place % MAP_COLUMNS) * PITCH,
  top: Math.floor(place / MAP_COLUMNS) * PITCH,
})

/** The index of the sector at a point of the surface; undefined outside and in a gap. */
export function placeAt(x: number, y: number): number | undefined {
  const isOnSurface = x >= 0 && y >= 0 && x < SURFACE.width && y < SURFACE.height
  if (!isOnSurface || x % PITCH >= SQUARE || y % PITCH >= SQUARE) return undefined
  return Math.floor(y / PITCH) * MAP_COLUMNS + Math.floor(x / PITCH)
}

/** A fingertip covers several sectors. It chooses the nearest possible one within this distance. */
const FINGER = 24

export function placeUnderFinger(
  x: number,
  y: number,
  cells: readonly PlanetMapCell[],
  isChoosable: (cell: PlanetMapCell) => boolean,
): number | undefined {
  let nearest: number | undefined
  let least = FINGER
  for (const [place, cell] of cells.entries()) {
    const { left, top } = cornerOf(place)
    const distance = Math.hypot(left + SQUARE / 2 - x, top + SQUARE / 2 - y)
    if (distance < least && isChoosable(cell)) [nearest, least] = [place, distance]
  }
  return nearest ?? placeAt(x, y)
}
