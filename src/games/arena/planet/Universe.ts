import type { UniversePlanet } from '../planetRecords'
import type { Point } from '../play/points'
import { paintOnce } from '../play/stamps'
import { Camera, type Projected, type Size } from './space/Camera'
import { type PlacedPlanet, placed } from './space/placement'
import { Stars } from './space/Stars'

type Context = CanvasRenderingContext2D

/** From light to dark. */
const DISCS: Record<string, string[]> = {
  crystal: ['#b0e0ff', '#5bc0f0', '#1a3a5c'],
  cybernetic: ['#00f2ff', '#0088aa', '#0a1520'],
  volcanic: ['#ff6a00', '#ff4500', '#220000'],
  frozen: ['#e0f0ff', '#88ccff', '#1a3355'],
  wasteland: ['#ffd500', '#b8860b', '#111111'],
}
const UNKNOWN_DISC = ['#555555', '#111111']
const DISC = 140
/** So many steps from the darkest to the brightest, each painted once. */
const SHADES = 6
const LABELLED_FROM = 30
const LABEL = { width: 180, height: 30 }
const DEPTH_GLYPHS = 'Z: 0123456789'
const GLYPH = { width: 7, height: 14 }
const FINGER = 22

function paintDisc(context: Context, biome: string, brightness: number): void {
  const radius = DISC / 2
  const light = context.createRadialGradient(
    radius * 0.7,
    radius * 0.65,
    radius * 0.05,
    radius,
    radius,
    radius,
  )
  const colours = DISCS[biome] ?? UNKNOWN_DISC
  for (const [place, colour] of colours.entries()) {
    light.addColorStop(place / (colours.length - 1), colour)
  }
  context.beginPath()
  context.arc(radius, radius, radius - 1, 0, 2 * Math.PI)
  context.fillStyle = light
  context.fill()
  context.fillStyle = `rgb(0 0 0 / ${1 - brightness})`
  context.fill()
}

function paintLabel(context: Context, { name, owner_name }: UniversePlanet): void {
  context.textAlign = 'center'
  context.textBaseline = 'top'
  context.fillStyle = '#eef3fb'
  context.font = '700 12px Figtree, sans-serif'
  context.fillText(name.toUpperCase(), LABEL.width / 2, 0, LABEL.width)
  context.fillStyle = '#9fb0cc'
  context.font = '11px Figtree, sans-serif'
  context.fillText(`@${owner_name}`, LABEL.width / 2, 15, LABEL.width)
}

function paintGlyphs(context: Context): void {
  context.textAlign = 'center'
  context.textBaseline = 'top'
  context.fillStyle = '#9fb0cc'
  context.font = '11px Figtree, sans-serif'
  for (const [place, glyph] of Array.from(DEPTH_GLYPHS).entries()) {
    context.fillText(glyph, (place + 0.5) * GLYPH.width, 0)
  }
}

/**
 * All planets in front of the stars. Whatever stays the same is painted once: text and gradients
 * for two hundred planets would take a cheap phone longer than a frame.
 */
export class Universe {
  readonly camera = new Camera()
  readonly planets: PlacedPlanet[]
  private size: Size = { width: 1920, height: 1080 }
  private stars?: Stars
  private readonly painted = new Map<string, HTMLCanvasElement>()

  constructor(
    planets: readonly UniversePlanet[],
    private readonly chance: () => number = Math.random,
  ) {
    // The farthest is drawn first, wherever the camera is.
    this.planets = planets.map(placed).toSorted((a, b) => b.wz - a.wz)
  }

  resize(context: Context, size: Size): void {
    this.size = size
    this.stars = new Stars(context, size, this.chance)
  }

  draw(context: Context): void {
    const { width, height } = this.size
    context.clearRect(0, 0, width, height)
    this.stars?.draw(context, this.camera)
    for (const planet of this.planets) {
      planet.rot += planet.vr
      const shown = this.camera.project(planet, this.size)
      if (!shown) continue
      const reach = Math.max(shown.size / 2, LABEL.width / 2)
      const { x, y } = shown
      if (x < -reach || y < -reach || x > width + reach || y > height + reach) continue
      this.drawPlanet(context, planet, shown)
    }
    context.globalAlpha = 1
  }

  /** The planet under a pointer: the nearest one that it meets, else one that a finger covers. */
  planetAt({ x, y }: Point): PlacedPlanet | undefined {
    const near = this.planets.toReversed().flatMap((planet) => {
      const shown = this.camera.project(planet, this.size)
      if (!shown) return []
      return { planet, shown, distance: Math.hypot(shown.x - x, shown.y - y) }
    })
    const met = near.find(({ shown, distance }) => distance <= shown.size / 2)
    const covered = near
      .filter(({ distance }) => distance <= FINGER)
      .toSorted((a, b) => a.distance - b.distance)
    return (met ?? covered[0])?.planet
  }

  private drawPlanet(context: Context, planet: PlacedPlanet, shown: Projected): void {
    const { x, y, size, opacity, depth } = shown
    const brightness = Math.round((0.5 + 0.5 * opacity) * SHADES) / SHADES
    const biome = planet.settlement_biome
    const disc = this.pictureOf(`${biome} ${brightness}`, { width: DISC, height: DISC }, (own) =>
      paintDisc(own, biome, brightness),
    )
    context.globalAlpha = opacity
    context.save()
    context.translate(x, y)
    context.rotate((planet.rot * Math.PI) / 180)
    context.drawImage(disc, -size / 2, -size / 2, size, size)
    context.restore()
    if (size <= LABELLED_FROM) return
    const label = this.pictureOf(`label ${planet.id}`, LABEL, (own) => paintLabel(own, planet))
    const top = y + size / 2 + 4
    context.drawImage(label, x - LABEL.width / 2, top, LABEL.width, LABEL.height)
    this.drawDepth(context, Math.floor(depth), x, top + LABEL.height)
  }

  private drawDepth(context: Context, depth: number, x: number, y: number): void {
    const { width, height } = GLYPH
    const sheet = { width: DEPTH_GLYPHS.length * width, height }
    const glyphs = this.pictureOf('depth', sheet, paintGlyphs)
    const text = `Z: ${depth}`
    const ratio = glyphs.width / sheet.width
    for (let place = 0; place < text.length; place++) {
      const from = DEPTH_GLYPHS.indexOf(text[place]!) * width
      const left = x + (place - text.length / 2) * width
      context.drawImage(
        glyphs,
        from * ratio,
        0,
        width * ratio,
        height * ratio,
        left,
        y,
        width,
        height,
      )
    }
  }

  private pictureOf(name: string, { width, height }: Size, paint: (context: Context) => void) {
    const known = this.painted.get(name)
    if (known) return known
    const picture = paintOnce(width, height, paint, 2)
    this.painted.set(name, picture)
    return picture
  }
}
