/*
 * Renders the planet map as two stacked canvases inside a single button, which sits in a scrolling
 * viewport. Mouse, finger and arrow keys each turn their input into a place, an index into
 * `cells`; `show` marks that place and opens its tip, and `choose` passes its cell to `onChoose`
 * if the mode permits it. The `shown` state links them: Enter chooses the marked sector, and a
 * second tap is recognised by comparing with it.
 */
import {
  type KeyboardEvent,
  type MouseEvent,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import {
  MAP_COLUMNS,
  MAP_ROWS,
  type PlanetExploration,
  type PlanetMap,
  type PlanetMapCell,
  type Sector,
} from '@/games/arena/planetRecords'
import { dragBetweenSectors } from './dragBetweenSectors'
import { drawLights, drawSurface } from './drawSurface'
import {
  choosableSectors,
  cornerOf,
  type MapMode,
  PITCH,
  placeAt,
  placeUnderFinger,
  scannedSectors,
  SQUARE,
  SURFACE,
} from './sectors'
import { SectorTip } from './SectorTip'
import './map.css'

/**
 * Keys that aren't listed here make `steer` return before `preventDefault`, so Tab and Enter keep
 * their normal effect.
 */
const STEPS: Record<string, [dx: number, dy: number]> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}

/** The surroundings that stay visible when the keyboard reaches a sector. */
const SURROUNDINGS = 4 * PITCH

/**
 * The marked sector. `by` decides what happens next: scrolling clears the mark unless it came from
 * the keys, and only a touch can bring the hint about a second tap.
 */
interface Shown {
  place: number
  by: 'mouse' | 'touch' | 'keys'
  /** The sector's corner in the window. */
  left: number
  /**
   * Like `left`, measured once in `show`. It no longer fits after the map scrolls.
   */
  top: number
}

/** Draws sharply on every screen. Called only after a change. */
function paint(canvas: HTMLCanvasElement, draw: (context: CanvasRenderingContext2D) => void) {
  // At most 2, so a screen with a ratio of 3 still gets 4 canvas pixels for each CSS pixel instead
  // of 9.
  const ratio = Math.min(2, window.devicePixelRatio || 1)
  // Setting the size also empties the canvas and resets its transform. Without that, old lights
  // would remain and `scale` would add up with each repaint.
  canvas.width = SURFACE.width * ratio
  canvas.height = SURFACE.height * ratio
  const context = canvas.getContext('2d')
  context?.scale(ratio, ratio)
  if (context) draw(context)
}

/**
 * All sectors, in a map that scrolls. The Tab key stops at it once, and arrow keys move between the
 * sectors.
 */
export function Surface({
  map,
  mode,
  explorations,
  sent,
  onChoose,
}: {
  map: PlanetMap
  mode: MapMode
  explorations: readonly PlanetExploration[]
  sent?: Sector
  onChoose: (cell: PlanetMapCell) => void
}) {
  const viewport = useRef<HTMLDivElement>(null)
  const ground = useRef<HTMLCanvasElement>(null)
  const lights = useRef<HTMLCanvasElement>(null)
  // Set when the pointer goes down and read by the click that follows. A pen counts as touch too.
  const isTouched = useRef(false)
  const [shown, setShown] = useState<Shown>()
  const { cells, settlementX, settlementY } = map
  // In sectors, not pixels. Without a settlement it is the centre of the map, which may be a
  // fraction, so `steer` rounds it down.
  const [middleX, middleY] = [settlementX ?? MAP_COLUMNS / 2, settlementY ?? MAP_ROWS / 2]
  const isChoosable = choosableSectors(map, mode)

  useLayoutEffect(
    () => paint(ground.current!, (context) => drawSurface(context, map, mode)),
    [map, mode],
  )
  // On its own canvas, so a new expedition repaints the lights without repainting the ground.
  useLayoutEffect(
    () =>
      paint(lights.current!, (context) =>
        drawLights(context, map, mode, scannedSectors(explorations, sent)),
      ),
    [map, mode, explorations, sent],
  )
  // Depends on the two numbers, not on `map`: a reloaded map with the same base keeps the viewer's
  // scroll position.
  useLayoutEffect(() => {
    const { clientWidth, clientHeight } = viewport.current!
    viewport.current!.scrollTo(
      middleX * PITCH - clientWidth / 2,
      middleY * PITCH - clientHeight / 2,
    )
  }, [middleX, middleY])
  useEffect(() => dragBetweenSectors(viewport.current!), [])

  const show = (place: number | undefined, by: Shown['by']) => {
    if (place === undefined) return setShown(undefined)
    const [surface, corner] = [ground.current!.getBoundingClientRect(), cornerOf(place)]
    setShown({ place, by, left: surface.left + corner.left, top: surface.top + corner.top })
  }
  // The rectangle moves with the scrolling, so the difference is a point on the surface whatever
  // part is visible.
  const pointOf = ({ clientX, clientY }: MouseEvent) => {
    const { left, top } = ground.current!.getBoundingClientRect()
    return [clientX - left, clientY - top] as const
  }
  const choose = (place: number | undefined) => {
    const cell = place === undefined ? undefined : cells[place]
    if (cell && isChoosable(cell)) onChoose(cell)
  }
  const press = (event: MouseEvent) => {
    // A click made with Enter or Space has a `detail` of 0 and no useful position, so it takes the
    // marked sector.
    const isByKeys = event.detail === 0
    if (isByKeys) return choose(shown?.place)
    if (!isTouched.current) return choose(placeAt(...pointOf(event)))
    const place = placeUnderFinger(...pointOf(event), cells, isChoosable)
    // An expedition needs a second tap, as it leaves at once. The other modes ask first anyway.
    const isMeant = mode !== 'explore' || place === shown?.place
    show(place, 'touch')
    if (isMeant) choose(place)
  }
  const steer = (event: KeyboardEvent) => {
    const step = STEPS[event.key]
    if (!step) return
    event.preventDefault()
    // With nothing marked, the first arrow press already goes one step away from the middle.
    const from = shown?.place ?? Math.floor(middleY) * MAP_COLUMNS + Math.floor(middleX)
    // Column and row are limited separately, so a step right from the last column stays there and
    // doesn't wrap to the next row.
    const x = Math.min(MAP_COLUMNS - 1, Math.max(0, (from % MAP_COLUMNS) + step[0]))
    const y = Math.min(MAP_ROWS - 1, Math.max(0, Math.floor(from / MAP_COLUMNS) + step[1]))
    const room = viewport.current!
    // Scrolls only as far as needed. For a sector at 450 in a viewport of 300 with scroll 0, the
    // least scroll is 450 + 15 + 60 - 300 = 225, which leaves 60 pixels after the sector. Results
    // below 0 are limited by the browser.
    const follow = (at: number, scroll: number, size: number) =>
      Math.min(Math.max(scroll, at + PITCH + SURROUNDINGS - size), at - SURROUNDINGS)
    room.scrollTo(
      follow(x * PITCH, room.scrollLeft, room.clientWidth),
      follow(y * PITCH, room.scrollTop, room.clientHeight),
    )
    // After the scroll, as `show` measures where the surface is in the window.
    show(y * MAP_COLUMNS + x, 'keys')
  }

  const cell = shown && cells[shown.place]
  return (
    <div
      ref={viewport}
      onScroll={() => shown?.by !== 'keys' && setShown(undefined)}
      className="grid min-h-0 grow overflow-auto overscroll-contain"
    >
      <button
        data-quick
        type="button"
        aria-label="Mapa de sectores: muévete con las flechas y elige con Enter"
        style={SURFACE}
        onPointerDown={({ pointerType }) => (isTouched.current = pointerType !== 'mouse')}
        onPointerMove={(event) =>
          event.pointerType === 'mouse' && show(placeAt(...pointOf(event)), 'mouse')
        }
        onPointerLeave={({ pointerType }) => pointerType === 'mouse' && setShown(undefined)}
        onBlur={() => setShown(undefined)}
        onKeyDown={steer}
        onClick={press}
        className="relative m-auto -outline-offset-2"
      >
        <canvas ref={ground} className="absolute inset-0 size-full" />
        <canvas ref={lights} className="absolute inset-0 size-full animate-pulse" />
        {cell && (
          <span
            style={{ ...cornerOf(shown.place), width: SQUARE, height: SQUARE }}
            className={isChoosable(cell) ? 'planet-sector is-choosable' : 'planet-sector'}
          />
        )}
      </button>
      {cell && (
        <SectorTip
          {...{ cell, mode }}
          left={shown.left}
          top={shown.top}
          hint={
            shown.by === 'touch' && mode === 'explore' && isChoosable(cell)
              ? 'Toca otra vez para explorar'
              : undefined
          }
        />
      )}
    </div>
  )
}
