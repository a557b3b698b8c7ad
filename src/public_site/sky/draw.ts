/*
 * Paints one frame of the sky on a 2D canvas from the state that './motion' keeps, and changes
 * nothing in that state. `draw` clears the canvas, then paints the stars and over them the net of
 * edges, moving dots and nodes. All shapes go through `disc` and `line`, which set their own alpha
 * and colour, so the order of calls decides only what covers what.
 */
import { boostOf, clamp, FARTHEST, type Sky } from './motion'

type Context = CanvasRenderingContext2D
interface Point {
  x: number
  y: number
}

const EDGE_COLOUR = '#e6edf3'
const MARGIN = 40

function disc(context: Context, { x, y }: Point, radius: number, hue: string, alpha: number) {
  context.globalAlpha = clamp(alpha, 0, 1)
  context.fillStyle = hue
  context.beginPath()
  context.arc(x, y, radius, 0, 2 * Math.PI)
  context.fill()
}

function line(context: Context, from: Point, to: Point, hue: string, alpha: number) {
  context.globalAlpha = clamp(alpha, 0, 1)
  context.strokeStyle = hue
  context.beginPath()
  context.moveTo(from.x, from.y)
  context.lineTo(to.x, to.y)
  context.stroke()
}

function drawStars(context: Context, { w, h, stars, warp }: Sky, time: number): void {
  const pulse = 0.5 + 0.5 * Math.sin(time / 850)
  const [driftX, driftY] = [0.025 * Math.sin(time / 3200), 0.02 * Math.cos(time / 3600)]
  const streak = clamp((warp - 1.2) / 8, 0, 1)
  for (const { x, y, z, hue, size } of stars) {
    // Dividing by `z` moves a star away from the centre as it comes nearer. Leaving the drift
    // aside, x = 0.5 on a width of 1000 lies 260000 / 1200 ≈ 217 px from the centre at z = 1200,
    // and 433 px at z = 600.
    const [dx, dy] = [(w * 520 * (x + driftX)) / z, (h * 520 * (y + driftY)) / z]
    // The widest glow has a radius of about 34 px, so with a margin of 40 it has left the canvas
    // before its star is skipped.
    if (Math.abs(dx) > w / 2 + MARGIN || Math.abs(dy) > h / 2 + MARGIN) continue
    const outward = (share: number) => ({ x: w / 2 + dx * share, y: h / 2 + dy * share })
    const depth = 1 - z / FARTHEST
    const alpha = (0.06 + 0.44 * depth) * (0.72 + 0.28 * pulse)
    const radius = Math.max(0.1, size * (0.8 + 2.4 * depth))
    if (streak > 0.02) {
      const [tail, head] = [outward(1 - 0.018 * streak), outward(1 + 2.2 * 0.018 * streak)]
      line(context, tail, head, hue, alpha * (0.35 + 0.55 * streak))
    }
    disc(context, outward(1), radius, hue, alpha)
    disc(context, outward(1), 6 * radius, hue, 0.12 * alpha)
  }
}

function drawNet(context: Context, sky: Sky, time: number): void {
  const breath = 0.55 + 0.45 * Math.sin(time / 920)
  const boost = boostOf(sky)
  for (const { from, to, dist, strength } of sky.edges) {
    // `dist` stays as it was when the edge was built, so an edge doesn't fade as its nodes move.
    const nearness = Math.max(0, 1 - dist / (0.58 * Math.min(sky.w, sky.h)))
    const alpha = (0.08 * strength + 0.05 * breath) * nearness * (0.95 + 0.65 * boost)
    line(context, from, to, EDGE_COLOUR, alpha)
  }
  for (const { edge, p, size, hue } of sky.flows) {
    // A sky without edges still has flows, and theirs is undefined.
    if (!edge) continue
    const { from, to } = edge
    const point = { x: from.x + (to.x - from.x) * p, y: from.y + (to.y - from.y) * p }
    disc(context, point, size, hue, 0.88)
    disc(context, point, 6.2 * size, hue, 0.16)
  }
  const alpha = (0.18 + 0.22 * breath) * (0.95 + 0.55 * boost)
  for (const node of sky.nodes) {
    disc(context, node, node.r, node.hue, alpha)
    disc(context, node, 4.6 * node.r, node.hue, alpha / 10)
  }
}

/** Draws the sky at `time`, in ms. */
export function draw(context: Context, sky: Sky, time: number): void {
  context.clearRect(0, 0, sky.w, sky.h)
  drawStars(context, sky, time)
  drawNet(context, sky, time)
}
