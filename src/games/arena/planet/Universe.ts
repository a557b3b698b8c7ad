import type { UniversePlanet } from '../planetRecords'
import type { Point } from '../play/points'
import { paintOnce } from '../play/stamps'
import { Camera, type Projected, type Size } from './space/Camera'
import { DISC, paintDisc } from './space/disc'
import { Label } from './space/Label'
import { type PlacedPlanet, placed } from './space/placement'
import { Stars } from './space/Stars'

type Context = CanvasRenderingContext2D

/** So many steps from dark to bright, each painted once. */
const SHADES = 6
const LABELLED_FROM = 30
/** How far a label may stand out beside its planet. */
const LABEL_REACH = 90
const FINGER = 22
/** So many frames share a picture while one stands still: the planets turn by a degree in a second. */
const STILL_FRAMES = 6
/** In flight a label counts its depth anew once in so many frames, each in its own turn. */
const FLIGHT_FRAMES = 4

/**
 * All planets in front of the stars. Whatever stays the same is painted once: text and gradients
 * for two hundred planets would take a cheap phone longer than a frame.
 */
export class Universe {
  readonly camera = new Camera()
  readonly planets: PlacedPlanet[]
  private size: Size = { width: 1920, height: 1080 }
  private stars?: Stars
  private frame = 0
  /** From where the canvas shows it; nothing while it is empty. */
  private shownFrom = ''
  private readonly discs = new Map<string, HTMLCanvasElement>()
  private readonly labels = new Map<PlacedPlanet, Label>()

  constructor(
    planets: readonly UniversePlanet[],
    private readonly chance: () => number = Math.random,
  ) {
    // The farthest is drawn first, wherever the camera is.
    this.planets = planets.map(placed).toSorted((a, b) => b.wz - a.wz)
  }

  resize(size: Size): void {
    this.size = size
    this.stars = new Stars(size, this.chance)
    this.shownFrom = ''
  }

  draw(context: Context): void {
    for (const planet of this.planets) planet.rot += planet.vr
    const { x, y, z } = this.camera
    const from = `${x} ${y} ${z}`
    const isStill = from === this.shownFrom
    this.frame++
    if (isStill && this.frame % STILL_FRAMES > 0) return
    this.shownFrom = from
    this.paint(context, isStill)
  }

  private paint(context: Context, isStill: boolean): void {
    const { width, height } = this.size
    context.clearRect(0, 0, width, height)
    this.stars?.draw(context, this.camera)
    for (const [place, planet] of this.planets.entries()) {
      const shown = this.camera.project(planet, this.size)
      if (!shown) continue
      const reach = Math.max(shown.size / 2, LABEL_REACH)
      const { x, y } = shown
      if (x < -reach || y < -reach || x > width + reach || y > height + reach) continue
      this.drawPlanet(context, planet, shown)
      if (shown.size <= LABELLED_FROM) continue
      const isCounted = isStill || (place + this.frame) % FLIGHT_FRAMES === 0
      this.labelOf(planet, context).lay(context, shown, isCounted)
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
    const { x, y, size, opacity } = shown
    context.globalAlpha = opacity
    context.save()
    context.translate(x, y)
    context.rotate((planet.rot * Math.PI) / 180)
    const disc = this.discOf(planet.settlement_biome, 0.5 + 0.5 * opacity)
    context.drawImage(disc, -size / 2, -size / 2, size, size)
    context.restore()
  }

  private labelOf(planet: PlacedPlanet, context: Context): Label {
    const known = this.labels.get(planet)
    if (known) return known
    const label = new Label(planet, context.getTransform().a)
    this.labels.set(planet, label)
    return label
  }

  private discOf(biome: string, brightness: number): HTMLCanvasElement {
    const shade = Math.round(brightness * SHADES) / SHADES
    const name = `${biome} ${shade}`
    const known = this.discs.get(name)
    if (known) return known
    const disc = paintOnce(DISC, DISC, (own) => paintDisc(own, biome, shade))
    this.discs.set(name, disc)
    return disc
  }
}
