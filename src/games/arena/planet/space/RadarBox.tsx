import { type KeyboardEvent, type MouseEvent, type Ref } from 'react'
import { sameId, type WireId } from '@/core/wire'
import { cx } from '@/ui/cx'
import { FARTHEST, type PlacedPlanet, SPAN } from './placement'

const percent = (value: number) => (value / SPAN) * 100 + 50
const KEYS: Record<string, number> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

/**
 * A small map of all planets, seen from the front. A press flies to the nearest one, and arrow keys
 * go through them all.
 */
export function RadarBox({
  planets,
  selected,
  onJump,
  ref,
}: {
  planets: readonly PlacedPlanet[]
  selected: WireId | undefined
  onJump: (planet: PlacedPlanet) => void
  /** The element that `showCamera` changes. */
  ref: Ref<HTMLDivElement>
}) {
  /** Finds the nearest planet, as the dots are smaller than a finger. */
  const jumpToNearest = ({ currentTarget, clientX, clientY }: MouseEvent) => {
    const { left, top, width, height } = currentTarget.getBoundingClientRect()
    const [x, y] = [((clientX - left) / width) * 100, ((clientY - top) / height) * 100]
    const distanceTo = ({ wx, wy }: PlacedPlanet) => Math.hypot(percent(wx) - x, percent(wy) - y)
    const nearest = planets.toSorted((a, b) => distanceTo(a) - distanceTo(b))[0]
    if (nearest && distanceTo(nearest) < 15) onJump(nearest)
  }
  const steer = (event: KeyboardEvent) => {
    const step = KEYS[event.key]
    if (!step || planets.length === 0) return
    event.preventDefault()
    const place = planets.findIndex(({ id }) => sameId(id, selected))
    const next = place < 0 ? 0 : (place + step + planets.length) % planets.length
    onJump(planets[next]!)
  }
  return (
    <div ref={ref} className="grid gap-1 rounded-field bg-veil/70 p-2 text-note">
      <b className="text-[#00e5ff]">RADAR 3D</b>
      <button
        type="button"
        aria-label="Radar: recorre los planetas con las flechas"
        onClick={(event) => event.detail > 0 && jumpToNearest(event)}
        onKeyDown={steer}
        className="relative size-28 overflow-hidden rounded-field border border-line bg-base/80"
      >
        {planets.map((planet) => {
          const { id, name, wx, wy, wz } = planet
          const size = 2 + 4 * (1 - wz / FARTHEST)
          const isSelected = sameId(id, selected)
          return (
            <span
              key={id}
              title={`${name} (Z:${Math.floor(wz)})`}
              // Placed without `translate`: two hundred dots with it are laid out as layers in
              // every frame.
              style={{
                left: `${percent(wx)}%`,
                top: `${percent(wy)}%`,
                width: size,
                height: size,
                margin: -size / 2,
              }}
              className={cx('absolute rounded-full', isSelected ? 'z-1 bg-white' : 'bg-[#ff4500]')}
            />
          )
        })}
        <span data-camera className="absolute inset-0 will-change-[translate]">
          <span className="absolute top-0 left-0 size-2 -translate-1/2 rounded-full bg-[#00e5ff]" />
        </span>
      </button>
      <span className="text-soft">
        Profundidad:{' '}
        <output className="inline-block h-[1lh] w-[6ch] align-bottom contain-layout contain-size">
          0
        </output>
      </span>
    </div>
  )
}

/**
 * Not moved more often: it is small, and each move makes the browser compose the page's layers
 * again.
 */
const MOVED_EVERY_MS = 100
const lastMoves = new WeakMap<HTMLElement, { position: string; time: number }>()

/**
 * Shows the camera's place and depth in the radar. It is called in every frame, but changes the
 * page only when the camera has moved, and not too often.
 */
export function showCamera(radar: HTMLElement, { x, y, z }: { x: number; y: number; z: number }) {
  const position = `${x} ${y} ${z}`
  const last = lastMoves.get(radar)
  const time = performance.now()
  if (last && (last.position === position || time < last.time + MOVED_EVERY_MS)) return
  lastMoves.set(radar, { position, time })
  // `translate` moves only this dot: a new layout would include the two hundred others.
  const dot = radar.querySelector<HTMLElement>('[data-camera]')!
  dot.style.translate = `${percent(x)}% ${percent(y)}%`
  const [depth, figure] = [String(Math.floor(z)), radar.querySelector('output')!]
  if (figure.textContent !== depth) figure.textContent = depth
}
