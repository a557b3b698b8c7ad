import type { UniversePlanet } from '../planetRecords'
import type { Point } from '../play/points'
import { paintOnce } from '../play/stamps'
import { Camera, type Size } from './space/Camera'
import { DISC, paintDisc } from './space/disc'
import { Globe } from './space/Globe'
import { Label } from './space/Label'
import { type PlacedPlanet, placed } from './space/placement'
import { Stars } from './space/Stars'

type Context = CanvasRenderingContext2D

/** The number of steps from dark to bright. Each is painted once. */
const SHADES = 6
const LABELLED_FROM = 30
/** How far a label may reach beyond its planet. */
const LABEL_REACH = 90
const FINGER = 22
/**
 * While the camera stands still, this many frames share a picture: a planet turns by only a degree
 * in a second.
 */
const STILL_FRAMES = 6
/**
 * A phone that needs longer than this to paint a frame is slow: its browser takes several times as
 * long again to show it.
 */
const SLOW_PAINT_MS = 1
/** A planet and its label are painted again once in this many frames. They take turns. */
const TURNS = 4

/**
 * All planets in front of the stars. What doesn't change is painted once: text and gradients for
 * two hundred planets take a cheap phone longer than a frame.
 */
export class Universe {
  readonly camera = new Camera()
  readonly planets: PlacedPlanet[]
  private size: Size = { width: 1920, height: 1080 }
  private stars?: Stars
  private frame = 0
  /** The number of the last painted frame. */
  private shownIn = -Infinity
  /** How long painting takes on average. */
  private paintMs = 0
  private painted = 0
  /** The camera's place in the last painted frame. */
  private shownFrom = ''
  private readonly discs = new Map<string, HTMLCanvasElement>()
  private readonly looks = new Map<PlacedPlanet, { globe: Globe; label: Label }>()

  constructor(
    planets: readonly UniversePlanet[],
    private readonly chance: () => number = Math.random,
  ) {
    // The farthest planet is drawn first. This order holds for any place of the camera.
    this.planets = planets.map(placed).toSorted((a, b) => b.wz - a.wz)
  }

  resize(size: Size): void {
    this.size = size
    this.stars = new Stars(size, this.chance)
    this.shownIn = -Infinity
  }

  draw(context: Context): void {
    for (const planet of this.planets) planet.rot += planet.vr
    const { x, y, z } = this.camera
    const from = `${x} ${y} ${z}`
    const isStill = from === this.shownFrom
    this.frame++
    if (this.frame < this.shownIn + (isStill ? STILL_FRAMES : this.flightFrames)) return
    this.shownFrom = from
    this.shownIn = this.frame
    const begun = performance.now()
    this.paint(context)
    this.paintMs += (performance.now() - begun - this.paintMs) / 10
  }

  /** During a flight, a slow phone paints every second frame: it needs time for the fingers, too. */
  private get flightFrames(): number {
    return this.paintMs > SLOW_PAINT_MS ? 2 : 1
  }

  private paint(context: Context): void {
    const { width, height } = this.size
    this.painted++
    context.clearRect(0, 0, width, height)
    this.stars?.draw(context, this.camera)
    for (const [place, planet] of this.planets.entries()) {
      const shown = this.camera.project(planet, this.size)
      if (!shown) continue
      const { x, y, size, opacity } = shown
      const isInSight = (reach: number, top: number, bottom: number) =>
        x > -reach && x < width + reach && bottom > 0 && top < height
      const [top, bottom] = [y - size / 2, y + size / 2]
      // Includes the label, which may be visible when its planet isn't.
      if (!isInSight(Math.max(size / 2, LABEL_REACH), top, bottom + LABEL_REACH)) continue
      const { globe, label } = this.looksOf(planet, context)
      const isRenewed = (place + this.painted) % TURNS === 0
      context.globalAlpha = opacity
      if (isInSight(size / 2, top, bottom)) {
        const disc = this.discOf(planet.settlement_biome, 0.5 + 0.5 * opacity)
        globe.lay(context, disc, shown, planet.rot, isRenewed)
      }
      if (size > LABELLED_FROM && isInSight(label.width / 2, bottom, bottom + label.height)) {
        label.lay(context, shown, isRenewed)
      }
    }
    context.globalAlpha = 1
  }

  /** The planet at a pointer: the nearest one below it, or else one within a finger's width. */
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

  private looksOf(planet: PlacedPlanet, context: Context) {
    const known = this.looks.get(planet)
    if (known) return known
    const ratio = context.getTransform().a
    const looks = { globe: new Globe(ratio), label: new Label(planet, ratio) }
    this.looks.set(planet, looks)
    return looks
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
