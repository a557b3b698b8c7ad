import { TILE } from './DungeonRunner'
import type { Tile } from './layout'
import type { Sprites } from './sprites'

/** Always the same drawing for a place, without a visible pattern. */
function pick<Name>(names: readonly Name[], x: number, y: number): Name {
  const mixed = Math.imul(x * 374_761_393 + y * 668_265_263, 1_274_126_177) >>> 8
  return names[mixed % names.length]!
}

const FLOORS =
  'floor floor2 floor floor2 floor floor2 floor floor2 floor floor2 floor floor3 grate'.split(' ')
const FRONTS = ['front', 'front', 'front', 'lamp', 'front', 'cables', 'front']
/** Darkens the walls that touch no floor, so that the rooms stand out. */
const BURIED = '#0a0f1a99'

const isBuried = (grid: Tile[][], x: number, y: number) =>
  [-1, 0, 1].every((dy) => [-1, 0, 1].every((dx) => (grid[y + dy]?.[x + dx] ?? 'wall') === 'wall'))

/** Paints the whole grid. Tiles with a shadow or light come after the floor that it falls on. */
export function paintTiles(
  context: CanvasRenderingContext2D,
  grid: Tile[][],
  sprites: Sprites,
): void {
  const layers: [string, number, number][][] = [[], [], []]
  for (const [y, row] of grid.entries()) {
    for (const [x, tile] of row.entries()) {
      const below = grid[y + 1]?.[x]
      if (tile === 'wall') {
        const isFront = below !== undefined && below !== 'wall'
        if (isFront) layers[1]!.push([pick(FRONTS, x, y), x, y])
        else layers[0]!.push(['wall', x, y])
        continue
      }
      layers[0]!.push([pick(FLOORS, x, y), x, y])
      if (tile !== 'floor') layers[tile === 'pillar' ? 2 : 1]!.push([tile, x, y])
    }
  }
  for (const [name, x, y] of layers.flat()) {
    sprites.drawTile(context, name, { x: (x + 0.5) * TILE, y: (y + 0.5) * TILE })
    if (name !== 'wall' || !isBuried(grid, x, y)) continue
    context.fillStyle = BURIED
    context.fillRect(x * TILE, y * TILE, TILE, TILE)
  }
}
