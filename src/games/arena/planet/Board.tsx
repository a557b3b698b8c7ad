/*
 * Draws a planet's slots as tiles on a slanted ground and lets the user drag, zoom and tab through
 * them. Buildings come in as props and are matched to the slots in each render, while presses go
 * out through callbacks. Zoom and offset live in one BoardView outside React's state: gestures and
 * keyboard focus change it first, then `show` writes it to the frame's style, so moving the board
 * causes no render.
 */
import { type FocusEvent, useEffect, useRef, useState } from 'react'
import { cx } from '@/ui/cx'
import type { PlanetBuilding } from '../planetRecords'
import { useGestures } from '../play/useGestures'
import './base/board.css'
import { BuildingSign } from './base/BuildingSign'
import type { BaseMood } from './base/production'
import { depthOf, placeOf, SLOTS } from './base/slots'
import { Tile } from './base/Tile'
import { BoardView } from './BoardView'

interface BoardProps {
  buildings: readonly PlanetBuilding[]
  mood: BaseMood
  /** A building kit was chosen, so the empty slots can be pressed. */
  isPlacing: boolean
  onEmptySlot: (slot: number) => void
  onBuilding: (building: PlanetBuilding) => void
  onRepair: (building: PlanetBuilding) => void
  isRepairing: boolean
}

/** The base, seen from above at an angle. It can be dragged and zoomed. */
export function Board(props: BoardProps) {
  const { buildings, mood, isPlacing, onEmptySlot, onBuilding, onRepair, isRepairing } = props
  const frame = useRef<HTMLElement>(null)
  // One view for the component's whole life. The window's width is read once, so a later resize
  // keeps the zoom.
  const [view] = useState(() => new BoardView(window.innerWidth))
  const show = () => frame.current && view.showIn(frame.current)
  useEffect(() => {
    if (frame.current) view.showIn(frame.current)
  }, [view])

  useGestures(frame, {
    onPan: (dx, dy) => {
      view.pan(dx, dy)
      show()
    },
    onPinch: (before, now) => {
      // A pinch from 100 to 150 multiplies the zoom by 1.5, before the view's limits apply.
      view.zoomBy(now / before)
      show()
    },
    onWheel: (turn) => {
      view.zoomBy(turn > 0 ? 0.9 : 1.1)
      show()
    },
  })

  /**
   * Brings the element that the keyboard reaches into view, as the browser has nothing to scroll
   * here.
   */
  const followFocus = ({ target }: FocusEvent) => {
    // A press with the mouse focuses a tile too, but usually without `:focus-visible`, so the
    // board doesn't jump under the pointer.
    if (!frame.current || !target.matches(':focus-visible')) return
    const [room, tile] = [frame.current, target].map((one) => one.getBoundingClientRect())
    const isInSight =
      tile!.left >= room!.left &&
      tile!.right <= room!.right &&
      tile!.top >= room!.top &&
      tile!.bottom <= room!.bottom
    if (isInSight) return
    const middleOf = ({ x, y, width, height }: DOMRect) => [x + width / 2, y + height / 2] as const
    const [[x, y], [tileX, tileY]] = [middleOf(room!), middleOf(tile!)]
    // Moves the tile's middle onto the frame's: with the frame's at 400 and the tile's at 700, the
    // pan is -300. `show` then limits it, so a tile near the edge may stop short.
    view.pan(x - tileX, y - tileY)
    show()
  }

  // A slot without a matching building counts as empty, and a building whose slot isn't in SLOTS
  // isn't drawn.
  const standing = SLOTS.map((slot) => ({
    slot,
    building: buildings.find(({ placed_at_slot }) => placed_at_slot === slot),
  }))
  return (
    <section
      ref={frame}
      aria-label="Base"
      data-mood={mood}
      onFocus={followFocus}
      className="planet-board relative grow overflow-clip select-none"
    >
      <div className="planet-ground">
        {standing.map(({ slot, building }) => (
          <Tile
            key={slot}
            style={{ ...placeOf(slot), zIndex: depthOf(slot) }}
            {...{ slot, building, isPlacing }}
            onClick={() => (building ? onBuilding(building) : onEmptySlot(slot))}
          />
        ))}
        {/* Above all tiles, as the buildings in front would cover them. */}
        {standing.map(
          ({ slot, building }) =>
            building && (
              <div
                key={slot}
                style={placeOf(slot)}
                className={cx('planet-upright pointer-events-none z-10')}
              >
                <BuildingSign
                  building={building}
                  onRepair={() => onRepair(building)}
                  isBusy={isRepairing}
                />
              </div>
            ),
        )}
      </div>
    </section>
  )
}
