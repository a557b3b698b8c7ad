import type { ArenaFighter, ArenaInput, Spot } from '../matchRecords'
import type { Held } from '../play/Held'
import { directionOf } from '../play/points'
import type { Stick } from '../play/TouchPad'

/** The longest pull of a thumb, in page pixels. */
export const STICK_REACH = 60
/** A shorter pull has no clear direction yet. */
const LEAST_PUSH = 0.1
const BOMB_TILES = 4

/**
 * What the player holds with keys, mouse and thumbs. "mouse", "shoot" and "dash" are names in
 * `held`.
 */
export interface Controls {
  held: Held
  stick: Stick
  /** From the middle of the canvas, where the player's fighter is; null until the mouse has moved. */
  pointer: Spot | null
}

const facingOf = (own: ArenaFighter): Spot => own.facing ?? { x: 1, y: 0 }

/** What the player does in this frame. */
export function inputOf({ held, stick, pointer }: Controls, own: ArenaFighter | undefined) {
  const push = { x: stick.x / STICK_REACH, y: stick.y / STICK_REACH }
  const keys = held.direction()
  const way = stick.isHeld ? push : { x: keys.dx, y: keys.dy }
  const { x: dx, y: dy } = (way.x !== 0 && way.y !== 0 && directionOf(way)) || way
  const aim = (): Spot => {
    if (!own) return { x: 0, y: 0 }
    if (stick.isHeld) return directionOf(push, LEAST_PUSH) ?? push
    if (pointer) return directionOf(pointer) ?? pointer
    return dx !== 0 || dy !== 0 ? { x: dx, y: dy } : facingOf(own)
  }
  return {
    dx,
    dy,
    shooting: held.has(' ') || held.has('mouse') || held.has('shoot'),
    aiming: aim(),
    dash: held.has('shift') || held.has('dash'),
  } satisfies ArenaInput
}

/** Where a bomb lands: some tiles ahead. */
export function bombFrom(own: ArenaFighter): Spot {
  const { x, y } = facingOf(own)
  return { x: own.x + BOMB_TILES * x, y: own.y + BOMB_TILES * y }
}
