import { directionOf, type Point } from '../play/points'
import type { Body, Ground } from './Ground'

export interface PlayerInput {
  /** Each -1, 0 or 1. */
  dx: number
  dy: number
  /** Whether the attack is held. */
  shooting: boolean
  dash: boolean
  /** A unit vector. */
  aiming: Point
  /** Whether the player aims. Otherwise an attack turns to the nearest visible enemy. */
  isAimed: boolean
}

export interface Player extends Body {
  name: string
  team: number
  facing: Point
  hp: number
  maxHp: number
  /** In seconds, like all times below. */
  dashDuration: number
  dashCooldown: number
  bombCooldown: number
  hitFlash: number
  /** The time in which nothing hurts. */
  iframe: number
  /** From 1 to 0 while a swing is shown. */
  attackAnim: number
  attackCooldown: number
  /** Set by the caller. */
  bombPreviewTarget: Point | null
}

const HP = 100
const RADIUS = 0.3
/** In tiles for each second. */
const SPEED = 4.3
export const DASH = { speed: 13, seconds: 0.2, cooldown: 1.2 }

const COUNTED_DOWN = [
  'dashDuration',
  'dashCooldown',
  'bombCooldown',
  'hitFlash',
  'iframe',
  'attackCooldown',
] as const

export const createPlayer = (name: string, team: number, { x, y }: Point): Player => ({
  x,
  y,
  name,
  team,
  radius: RADIUS,
  facing: { x: 1, y: 0 },
  hp: HP,
  maxHp: HP,
  dashDuration: 0,
  dashCooldown: 0,
  bombCooldown: 0,
  hitFlash: 0,
  iframe: 0,
  attackAnim: 0,
  attackCooldown: 0,
  bombPreviewTarget: null,
})

/** Walks and dashes, and counts the player's times down. */
export function movePlayer(
  player: Player,
  input: PlayerInput | undefined,
  ground: Ground,
  seconds: number,
): void {
  for (const time of COUNTED_DOWN) player[time] = Math.max(0, player[time] - seconds)
  player.attackAnim = Math.max(0, player.attackAnim - 4 * seconds)
  if (!input) return

  if (input.dash && player.dashCooldown === 0) {
    player.dashDuration = DASH.seconds
    player.dashCooldown = DASH.cooldown
    player.iframe = Math.max(player.iframe, DASH.seconds)
  }
  const isDashing = player.dashDuration > 0
  const way = directionOf({ x: input.dx, y: input.dy }) ?? (isDashing ? player.facing : null)
  const length = (isDashing ? DASH.speed : SPEED) * seconds
  if (way) ground.move(player, way.x * length, way.y * length)
}
