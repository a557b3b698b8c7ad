import type { EnemyKey } from './kinds'

type Context = CanvasRenderingContext2D

/** How fast each turns, in radians for a ms. */
export const SPIN: Record<EnemyKey, number> = { troll: 0.001, hacker: 0.003, inflacion: 0 }

function tracePolygon(context: Context, corners: number, radius: number, turn: number): void {
  for (let corner = 0; corner < corners; corner++) {
    const angle = (2 * Math.PI * corner) / corners + turn
    context.lineTo(radius * Math.cos(angle), radius * Math.sin(angle))
  }
  context.closePath()
}

/** Each kind has a shape of its own, for whoever can't tell the colours apart. */
export function paintEnemy(context: Context, type: EnemyKey, radius: number, fill: string): void {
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

/** A full bar, in the colours of that share of life. */
export function paintLifeBar(
  context: Context,
  share: number,
  { width, height }: { width: number; height: number },
): void {
  const [from, to] =
    share > 0.5
      ? ['#00ff88', '#00cc66']
      : share > 0.25
        ? ['#ffcc00', '#ff8800']
        : ['#ff3333', '#cc0000']
  const colours = context.createLinearGradient(0, 0, width, 0)
  colours.addColorStop(0, from)
  colours.addColorStop(1, to)
  context.fillStyle = colours
  context.fillRect(0, 0, width, height)
}
