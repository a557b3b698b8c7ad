import type { EnemyKey } from './kinds'

type Context = CanvasRenderingContext2D

/**
 * How fast each enemy turns, in radians for each ms, and how many times in a turn it looks the
 * same.
 */
const SPIN: Record<EnemyKey, { speed: number; corners: number }> = {
  troll: { speed: 0.001, corners: 5 },
  hacker: { speed: 0.003, corners: 4 },
  inflacion: { speed: 0, corners: 6 },
}
const STEPS = 10

/**
 * How far an enemy has turned, in radians. There are only a few steps, as each of them is a picture
 * of its own.
 */
export function turnOf(type: EnemyKey, time: number): number {
  const { speed, corners } = SPIN[type]
  const step = (2 * Math.PI) / corners / STEPS
  return (Math.floor((speed * time) / step) % STEPS) * step
}

function tracePolygon(context: Context, corners: number, radius: number, turn: number): void {
  for (let corner = 0; corner < corners; corner++) {
    const angle = (2 * Math.PI * corner) / corners + turn
    context.lineTo(radius * Math.cos(angle), radius * Math.sin(angle))
  }
  context.closePath()
}

/** Each kind has its own shape, for players who can't tell the colours apart. */
export function paintEnemy(
  context: Context,
  type: EnemyKey,
  { radius, fill, turn }: { radius: number; fill: string; turn: number },
): void {
  context.rotate(turn)
  context.beginPath()
  if (type === 'hacker') tracePolygon(context, 4, radius, 0)
  else if (type === 'inflacion') tracePolygon(context, 6, radius, -Math.PI / 6)
  else context.arc(0, 0, radius, 0, 2 * Math.PI)
  context.fillStyle = fill
  context.fill()
  const light = context.createRadialGradient(0, 0, 0, 0, 0, radius)
  light.addColorStop(0, 'rgb(255 255 255 / 45%)')
  light.addColorStop(0.5, 'rgb(255 255 255 / 0%)')
  light.addColorStop(1, 'rgb(0 0 0 / 35%)')
  context.fillStyle = light
  context.fill()
  context.strokeStyle = 'rgb(255 255 255 / 55%)'
  context.stroke()
  if (type !== 'troll') return
  context.fillStyle = 'rgb(0 0 0 / 30%)'
  for (let dot = 0; dot < 5; dot++) {
    const angle = (2 * Math.PI * dot) / 5
    context.beginPath()
    context.arc(0.7 * radius * Math.cos(angle), 0.7 * radius * Math.sin(angle), 3, 0, 2 * Math.PI)
    context.fill()
  }
}

/** The rest of a life, in its frame. */
export function paintLifeBar(
  context: Context,
  length: number,
  { width, height }: { width: number; height: number },
): void {
  context.fillStyle = 'rgb(0 0 0 / 60%)'
  context.fillRect(0, 0, width + 2, height + 2)
  const share = length / width
  const [from, to] =
    share > 0.5
      ? ['#00ff88', '#00cc66']
      : share > 0.25
        ? ['#ffcc00', '#ff8800']
        : ['#ff3333', '#cc0000']
  const colours = context.createLinearGradient(1, 0, 1 + length, 0)
  colours.addColorStop(0, from)
  colours.addColorStop(1, to)
  context.fillStyle = colours
  context.fillRect(1, 1, length, height)
}
