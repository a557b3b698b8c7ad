import { clamp } from '../sky/motion'

export interface Point {
  x: number
  y: number
}
export interface Size {
  w: number
  h: number
}

/**
 * A planet: its top-left corner and size in pixels, its rotation in degrees, and its speeds per
 * second.
 */
export interface Body extends Point, Size {
  isMain: boolean
  vx: number
  vy: number
  rot: number
  vr: number
}

const BOUNCE = 0.86

/** A random value within half of `span` on either side of 0. */
const spread = (span: number) => (Math.random() - 0.5) * span

export function placeInside(body: Body, { x, y }: Point, room: Size): void {
  body.x = clamp(x, 0, room.w - body.w)
  body.y = clamp(y, 0, room.h - body.h)
}

export function seed(size: Size, isMain: boolean, room: Size): Body {
  const base = isMain ? 0.22 : 0.1
  const [vx, vy] = [spread(60 + 120 * base), spread(50 + 100 * base)]
  const body = { ...size, isMain, x: 0, y: 0, vx, vy, rot: spread(6), vr: spread(10) }
  const x = (0.5 + spread(0.78)) * room.w - size.w / 2
  const y = (0.5 + spread(0.78)) * room.h - size.h / 2
  placeInside(body, { x, y }, room)
  return body
}

/** How much the wheel speeds up the planets, from 0 to 1, in either direction. */
export const boostOf = (impulse: number) => clamp((Math.abs(impulse) - 0.2) / 2.2, 0, 1)

function flee(body: Body, pointer: Point, boost: number, dt: number): void {
  const [dx, dy] = [body.x + body.w / 2 - pointer.x, body.y + body.h / 2 - pointer.y]
  const distance = Math.hypot(dx, dy)
  const reach = body.isMain ? 240 : 170
  if (distance <= 1 || distance >= reach) return
  const nearness = 1 - distance / reach
  const push = ((120 + 260 * boost) * nearness * dt) / distance
  body.vx += dx * push
  body.vy += dy * push
  body.vr += spread(10) * nearness * dt
}

const bounced = (place: number, speed: number, limit: number) =>
  place < 0 ? BOUNCE * Math.abs(speed) : place > limit ? -BOUNCE * Math.abs(speed) : speed

/** Moves a planet that isn't being dragged by one frame. */
export function drift(body: Body, room: Size, pointer: Point, boost: number, dt: number): void {
  flee(body, pointer, boost, dt)
  const fastest = (body.isMain ? 240 : 200) + 180 * boost
  const vx = clamp(body.vx + spread(12) * dt, -fastest, fastest)
  const vy = clamp(body.vy + spread(12) * dt, -fastest, fastest)
  const next = { x: body.x + vx * dt, y: body.y + vy * dt }
  placeInside(body, next, room)
  body.rot += body.vr * dt
  body.vx = bounced(next.x, vx, room.w - body.w) * 0.996
  body.vy = bounced(next.y, vy, room.h - body.h) * 0.996
  body.vr *= 0.995
}
