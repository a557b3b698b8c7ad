import { directionOf, type Point } from '../play/points'
import { type Body, distanceOf, type Ground } from './Ground'

export type FoeKind = 'crawler' | 'leaper' | 'spitter' | 'boss'

export interface Enemy extends Body {
  kind: FoeKind
  /** "#" and six hex digits. */
  color: string
  hp: number
  maxHp: number
  isBoss: boolean
  hitFlash: number
  /** The room in which it began. */
  room: number
  /** Whether it has seen the player, or was hit. */
  isAwake: boolean
  /** Seconds until its next action. */
  pause: number
  /** The leap or charge that it is making. */
  leap: { direction: Point; left: number } | null
}

interface Kind {
  color: string
  radius: number
  hp: number
  /** What touching it, or its shot, costs the player. */
  damage: number
  /** In tiles for each second. */
  speed: number
}

export const KINDS: Record<FoeKind, Kind> = {
  crawler: { color: '#ef4444', radius: 0.28, hp: 50, damage: 10, speed: 3 },
  leaper: { color: '#fb923c', radius: 0.3, hp: 55, damage: 12, speed: 1.4 },
  spitter: { color: '#a3e635', radius: 0.33, hp: 40, damage: 8, speed: 2 },
  boss: { color: '#a855f7', radius: 0.65, hp: 380, damage: 12, speed: 1.5 },
}

/** What an enemy knows of the game, and can do in it. */
export interface Fight {
  ground: Ground
  prey: Point
  chance: () => number
  spit: (from: Enemy, direction: Point) => void
}

/** How far enemies see: as far as the player's light reaches. */
const SIGHT = 5.5
const LEAP = { speed: 8.5, seconds: 0.32, pause: 1.1 }
const SPIT = { nearest: 3, farthest: 5, pause: 1.5 }
const BOSS = { pause: 2.6, rays: 9 }

export function createFoe(kind: FoeKind, at: Point, room: number, chance: () => number): Enemy {
  const { color, radius, hp } = KINDS[kind]
  return {
    ...at,
    kind,
    color,
    radius,
    hp,
    room,
    maxHp: hp,
    isBoss: kind === 'boss',
    hitFlash: 0,
    isAwake: false,
    // Random, so that enemies don't move in step.
    pause: 0.6 + chance() * 0.8,
    leap: null,
  }
}

const toward = (from: Point, to: Point) => directionOf({ x: to.x - from.x, y: to.y - from.y })

function walk(
  foe: Enemy,
  { ground }: Fight,
  direction: Point | null,
  seconds: number,
  speed: number,
) {
  if (direction) ground.move(foe, direction.x * speed * seconds, direction.y * speed * seconds)
}

/** Moves straight at the player, or around the corner. */
function chase(foe: Enemy, fight: Fight, seconds: number, speed: number): void {
  const { ground, prey } = fight
  const next = ground.sees(foe, prey) ? prey : ground.nextOnTheWay(foe, prey)
  walk(foe, fight, toward(foe, next), seconds, speed)
}

/** Continues a leap. Returns false when there is none. */
function keepLeaping(foe: Enemy, fight: Fight, seconds: number): boolean {
  if (!foe.leap) return false
  walk(foe, fight, foe.leap.direction, seconds, LEAP.speed)
  foe.leap.left -= seconds
  if (foe.leap.left <= 0) foe.leap = null
  return true
}

const ACTS: Record<FoeKind, (foe: Enemy, fight: Fight, seconds: number) => void> = {
  crawler: (foe, fight, seconds) => chase(foe, fight, seconds, KINDS.crawler.speed),

  leaper(foe, fight, seconds) {
    if (keepLeaping(foe, fight, seconds)) return
    if (!fight.ground.sees(foe, fight.prey)) {
      return chase(foe, fight, seconds, 2 * KINDS.leaper.speed)
    }
    chase(foe, fight, seconds, KINDS.leaper.speed)
    const direction = toward(foe, fight.prey)
    if (foe.pause > 0 || !direction) return
    foe.leap = { direction, left: LEAP.seconds }
    foe.pause = LEAP.pause + LEAP.seconds + fight.chance() * 0.5
  },

  spitter(foe, fight, seconds) {
    const { prey, ground } = fight
    const { speed } = KINDS.spitter
    const direction = toward(foe, prey)
    const distance = distanceOf(foe, prey)
    const isInSight = ground.sees(foe, prey)
    if (!isInSight || distance > SPIT.farthest) return chase(foe, fight, seconds, speed)
    if (direction && distance < SPIT.nearest) {
      walk(foe, fight, { x: -direction.x, y: -direction.y }, seconds, speed)
    }
    if (foe.pause > 0 || !direction) return
    fight.spit(foe, direction)
    foe.pause = SPIT.pause + fight.chance() * 0.6
  },

  /** Follows the player, and in turns charges or spits in all directions. */
  boss(foe, fight, seconds) {
    if (keepLeaping(foe, fight, seconds)) return
    chase(foe, fight, seconds, KINDS.boss.speed)
    const direction = toward(foe, fight.prey)
    if (foe.pause > 0 || !direction || !fight.ground.sees(foe, fight.prey)) return
    foe.pause = BOSS.pause
    if (fight.chance() < 0.4) {
      foe.leap = { direction, left: 2 * LEAP.seconds }
      return
    }
    const turn = fight.chance()
    for (let ray = 0; ray < BOSS.rays; ray++) {
      const angle = ((ray + turn) / BOSS.rays) * 2 * Math.PI
      fight.spit(foe, { x: Math.cos(angle), y: Math.sin(angle) })
    }
  },
}

export function act(foe: Enemy, fight: Fight, seconds: number): void {
  const distance = distanceOf(foe, fight.prey)
  foe.isAwake ||= distance < SIGHT && fight.ground.sees(foe, fight.prey)
  if (!foe.isAwake) return
  foe.pause = Math.max(0, foe.pause - seconds)
  ACTS[foe.kind](foe, fight, seconds)
}
