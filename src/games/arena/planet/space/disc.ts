/** The size of a planet, so that it is sharp right in front of the camera. */
export const DISC = 140

/** From light to dark. */
const COLOURS: Record<string, string[]> = {
  crystal: ['#b0e0ff', '#5bc0f0', '#1a3a5c'],
  cybernetic: ['#00f2ff', '#0088aa', '#0a1520'],
  volcanic: ['#ff6a00', '#ff4500', '#220000'],
  frozen: ['#e0f0ff', '#88ccff', '#1a3355'],
  wasteland: ['#ffd500', '#b8860b', '#111111'],
}
const UNKNOWN = ['#555555', '#111111']

/** A planet seen from space. `brightness` is a share of its full light. */
export function paintDisc(context: CanvasRenderingContext2D, biome: string, brightness: number) {
  const radius = DISC / 2
  const light = context.createRadialGradient(
    radius * 0.7,
    radius * 0.65,
    radius * 0.05,
    radius,
    radius,
    radius,
  )
  const colours = COLOURS[biome] ?? UNKNOWN
  for (const [place, colour] of colours.entries()) {
    light.addColorStop(place / (colours.length - 1), colour)
  }
  context.beginPath()
  context.arc(radius, radius, radius - 1, 0, 2 * Math.PI)
  context.clip()
  context.fillStyle = light
  context.fillRect(0, 0, DISC, DISC)
  // Bands of cloud, which make its turning visible.
  context.lineWidth = radius * 0.12
  for (const [place, height] of [0.45, 0.75, 1.05, 1.35].entries()) {
    context.strokeStyle = place % 2 ? 'rgb(255 255 255 / 0.16)' : 'rgb(0 0 0 / 0.16)'
    context.beginPath()
    context.moveTo(0, radius * height)
    context.quadraticCurveTo(radius, radius * (height + 0.35), DISC, radius * height)
    context.stroke()
  }
  context.fillStyle = `rgb(0 0 0 / ${1 - brightness})`
  context.fillRect(0, 0, DISC, DISC)
}
