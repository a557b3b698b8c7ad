import type { Held } from '../play/Held'
import type { Point } from '../play/points'
import type { StoryMission } from '../storyRecords'
import { UnifiedGameEngine } from './UnifiedGameEngine'

/** In tiles. The view is the visible part of the grid. */
export const GRID = { w: 30, h: 20 }
const VIEW = { w: 15, h: 10 }
/** In px. */
export const TILE = 48
export const CANVAS = { width: VIEW.w * TILE, height: VIEW.h * TILE }

const DEFAULT_ROOMS = 5

const PLAYER = 'p1'

export const roomsOf = ({ map_config }: StoryMission) => map_config?.rooms ?? DEFAULT_ROOMS

/** One player's game: the engine, and the camera that follows the player. */
export class DungeonRunner {
  readonly engine: UnifiedGameEngine
  /** The view's top-left corner, in tiles. */
  readonly camera: Point = { x: 0, y: 0 }

  constructor(mission: StoryMission) {
    this.engine = new UnifiedGameEngine({
      gridW: GRID.w,
      gridH: GRID.h,
      roomCount: roomsOf(mission),
      bossConfig: mission.boss_config ?? null,
    })
    this.engine.addPlayer(PLAYER, 'Player', 1)
  }

  get player() {
    return this.engine.players.get(PLAYER)!
  }

  getClampedBombTarget({ x, y }: Point, strength = 1): Point {
    return this.engine.getClampedBombTarget(PLAYER, x, y, strength)
  }

  launchBomb({ x, y }: Point): void {
    this.engine.launchBomb(PLAYER, x, y)
  }

  update(ms: number, keys: Held, how: { shooting: boolean; isAimed: boolean }): void {
    const { engine, player } = this
    if (engine.victory || player.hp <= 0) return
    engine.setPlayerInput(PLAYER, {
      ...keys.direction(),
      ...how,
      dash: keys.has('shift'),
      aiming: { ...player.facing },
    })
    engine.update(ms)
  }

  /** Moves the camera a part of the way to the player, in every frame. */
  moveCamera(): void {
    const { camera, player } = this
    camera.x += (player.x - VIEW.w / 2 - camera.x) * 0.15
    camera.y += (player.y - VIEW.h / 2 - camera.y) * 0.15
  }
}
