/** What is in the sky and how it moves. Lengths are in layout pixels, times in seconds. */

interface Star {
  /** The position beside the line of sight, from -1 to 1. */
  x: number
  y: number
  z: number
  hue: string
  size: number
}

interface Node {
  x: number
  y: number
  r: number
  hue: string
  vx: number
  vy: number
}

interface Edge {
  from: Node
  to: Node
  /** The distance when the edge was built. */
  dist: number
  strength: number
}

/** A bright dot that moves along an edge. */
interface Flow {
  edge: Edge | undefined
  p: number
  v: number
  size: number
  hue: string
}

export interface Sky {
  w: number
  h: number
  stars: Star[]
  nodes: Node[]
  edges: Edge[]
  flows: Flow[]
  warp: number
  warpVel: number
}

export interface WarpInput {
  impulse: number
}

export const FARTHEST = 1200
const NEAREST = 16

export const clamp = (value: number, least: number, most: number) =>
  Math.min(most, Math.max(least, value))
const between = (least: number, most: number) => least + Math.random() * (most - least)
const anyOf = <Item>(items: Item[]) => items[Math.floor(Math.random() * items.length)]

/**
 * A random colour. The three arguments are the limits, from 0 to 1, below which it is cyan, gold or
 * violet; above them it is fire.
 */
function anyHue(cyan: number, gold: number, violet: number): string {
  const u = Math.random()
  return u < cyan ? '#00e5ff' : u < gold ? '#ffd500' : u < violet ? '#b197ff' : '#ff6a00'
}

const makeStar = (): Star => ({
  x: between(-1, 1),
  y: between(-1, 1),
  z: between(780, FARTHEST),
  hue: anyHue(0.62, 0.84, 0.94),
  size: between(0.6, 1.8),
})

const makeNode = (w: number, h: number): Node => ({
  x: between(0.06, 0.94) * w,
  y: between(0.08, 0.92) * h,
  r: between(1, 2.3),
  hue: anyHue(0.6, 0.82, 0.93),
  vx: between(-0.7, 0.7),
  vy: between(-0.6, 0.6),
})

const makeFlow = (edges: Edge[]): Flow => ({
  edge: anyOf(edges),
  p: Math.random(),
  v: between(0.08, 0.22),
  size: between(1.2, 2.1),
  hue: anyHue(0.7, 0.86, 0.95),
})

/** Joins each node to those of its three nearest that follow it in the list and are within reach. */
const rebuildEdges = (nodes: Node[], reach: number): Edge[] =>
  nodes.flatMap((from, i) =>
    nodes
      .map((to, j) => ({ to, j, dist: Math.hypot(to.x - from.x, to.y - from.y) }))
      .filter(({ j }) => j !== i)
      .toSorted((a, b) => a.dist - b.dist)
      .slice(0, 3)
      .filter(({ j, dist }) => j > i && dist <= reach)
      .map(({ to, dist }) => ({ from, to, dist, strength: between(0.35, 1) })),
  )

const some = <Item>(wanted: number, least: number, most: number, make: () => Item) =>
  Array.from({ length: clamp(Math.floor(wanted), least, most) }, make)

export function makeSky(w: number, h: number): Sky {
  const stars = some((w * h) / 8500, 160, 520, makeStar)
  const nodes = some((w * h) / 16_000, 22, 72, () => makeNode(w, h))
  const edges = rebuildEdges(nodes, 0.44 * Math.min(w, h))
  const flows = some(0.75 * edges.length, 18, 64, () => makeFlow(edges))
  return { w, h, stars, nodes, edges, flows, warp: 0, warpVel: 0 }
}

export const wheelImpulse = (deltaY = 0) => clamp(deltaY / 900, -1.2, 1.2)

/** How much the warp brightens the net and speeds up its dots, from 0 to 1. */
export const boostOf = ({ warp }: Sky) => clamp((warp - 0.8) / 8, 0, 1)

/** Moves everything on by one frame. The warp slows down with each frame, however long it took. */
export function advance(sky: Sky, input: WarpInput, dt: number): void {
  sky.warpVel = (sky.warpVel + 0.8 * clamp(input.impulse, -6, 6)) * 0.9
  sky.warp = clamp((sky.warp + sky.warpVel * dt) * 0.98, -9, 14)
  input.impulse *= 0.85

  for (const star of sky.stars) {
    star.z -= (220 + 180 * sky.warp) * dt
    if (star.z < NEAREST) Object.assign(star, makeStar())
  }
  for (const node of sky.nodes) {
    const [x, y] = [node.x + node.vx * dt * 0.45, node.y + node.vy * dt * 0.45]
    node.x = clamp(x, 0.04 * sky.w, 0.96 * sky.w)
    node.y = clamp(y, 0.06 * sky.h, 0.94 * sky.h)
    if (node.x !== x) node.vx *= -1
    if (node.y !== y) node.vy *= -1
  }
  for (const flow of sky.flows) {
    flow.p += flow.v * dt * (1 + 2.2 * boostOf(sky))
    if (flow.p >= 1) Object.assign(flow, { p: 0, edge: anyOf(sky.edges) })
  }
}
