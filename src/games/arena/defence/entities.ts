import type { Point } from '../play/points'
import type { EnemyKey, TowerKey, TowerKind } from './kinds'

export interface Enemy extends Point {
  id: number
  type: EnemyKey
  /** The index of the next corner of the path. */
  waypointIndex: number
  /** The speed in this frame. `baseSpeed` is the speed without any slow effect. */
  speed: number
  baseSpeed: number
  hp: number
  maxHp: number
  reward: number
  color: string
  radius: number
  /** The time that is left of each, in ms. */
  effects: { slowTimer: number; poisonTimer: number; poisonTick: number }
}

export interface Tower extends Point {
  id: number
  gridX: number
  gridY: number
  towerKey: TowerKey
  type: TowerKind['type']
  color: string
  baseDamage: number
  baseRange: number
  baseFireRate: number
  damage: number
  range: number
  fireRate: number
  /** The time until the next shot, in ms. */
  cooldown: number
  level: number
  /** The price of the tower with all its upgrades. */
  totalCost: number
  maxTargets: number
}

export interface Bullet extends Point {
  targetId: number
  speed: number
  damage: number
  type: TowerKind['type']
  color: string
}

export interface Particle extends Point {
  vx: number
  vy: number
  life: number
  maxLife: number
  color: string
  size: number
}

export const towerUpgradePrice = ({ totalCost }: Tower) => Math.floor(0.8 * totalCost)
export const refundOf = ({ totalCost }: Tower) => Math.floor(0.5 * totalCost)

export const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)

/** Moves straight towards a point, and not beyond it. Returns whether it has arrived. */
export function approach(mover: Point, to: Point, step: number): boolean {
  const way = distance(mover, to)
  if (way <= step) return true
  mover.x += ((to.x - mover.x) / way) * step
  mover.y += ((to.y - mover.y) / way) * step
  return false
}
