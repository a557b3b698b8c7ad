import {
  type CSSProperties,
  type MouseEvent,
  type ReactNode,
  type RefObject,
  useState,
} from 'react'
import { pointOn, type View } from '../play/points'
import {
  type Cell,
  cellAt,
  DEFENDER_BOARD_HEIGHT,
  DEFENDER_BOARD_WIDTH,
  DEFENDER_CELL_SIZE,
} from './board'
import type { DefenderEngine } from './DefenderEngine'

const percent = (part: number, whole: number) => `${(100 * part) / whole}%`

/** A cell's place on the canvas in percent, which holds for any size. */
const placeOf = ([column, row]: Cell, { zoom, offset }: View): CSSProperties => ({
  left: percent(column * DEFENDER_CELL_SIZE * zoom + offset.x, DEFENDER_BOARD_WIDTH),
  top: percent(row * DEFENDER_CELL_SIZE * zoom + offset.y, DEFENDER_BOARD_HEIGHT),
  width: percent(DEFENDER_CELL_SIZE * zoom, DEFENDER_BOARD_WIDTH),
  height: percent(DEFENDER_CELL_SIZE * zoom, DEFENDER_BOARD_HEIGHT),
})

/**
 * Field, head and tools: one below the other, or the field beside the others, as large as possible.
 */
export const DefenceLayout = ({ children }: { children: ReactNode }) => (
  <div className="grid grow content-start gap-3 xl:grid-cols-[minmax(0,calc(150dvh-9rem))_17rem] xl:grid-rows-[auto_1fr] xl:justify-center sideways:grid-cols-[auto_1fr] sideways:grid-rows-[auto_1fr]">
    {children}
  </div>
)

/** The field, with a notice over it while the game rests. */
export function DefenceBoard({
  canvas,
  game,
  onPress,
  children,
}: {
  canvas: RefObject<HTMLCanvasElement | null>
  game: RefObject<DefenderEngine | null>
  /** Returns whether the cell accepts the press. Otherwise it flashes. */
  onPress: (cell: Cell) => boolean
  children?: ReactNode
}) {
  const [refusal, setRefusal] = useState<{ at: number; place: CSSProperties }>()
  const press = (event: MouseEvent<HTMLCanvasElement>) => {
    if (!game.current) return
    const { x, y } = pointOn(event.currentTarget, event)
    const cell = cellAt(game.current.screenToGame(x, y))
    const isTaken = onPress(cell)
    setRefusal(isTaken ? undefined : { at: event.timeStamp, place: placeOf(cell, game.current) })
  }
  return (
    <div className="relative -mx-4 self-start overflow-hidden border-y border-line bg-veil sm:mx-0 sm:rounded-card sm:border-x xl:row-span-2 xl:row-start-1 sideways:row-span-2 sideways:row-start-1">
      {/* oxlint-disable-next-line jsx-a11y/click-events-have-key-events -- aimed at, as with a mouse */}
      <canvas
        ref={canvas}
        role="img"
        aria-label="Tablero"
        width={DEFENDER_BOARD_WIDTH}
        height={DEFENDER_BOARD_HEIGHT}
        className="block w-full cursor-crosshair select-none data-grabbed:cursor-grabbing sideways:h-[min(100dvh-1.5rem,(100vw-17.75rem)/1.5)] sideways:w-auto"
        onClick={press}
      />
      {refusal && (
        <span
          key={refusal.at}
          aria-hidden
          className="pointer-events-none absolute animate-refuse rounded-sm bg-[#ff2a2a]/60"
          style={refusal.place}
        />
      )}
      {children}
    </div>
  )
}

/** A notice over the resting field: how the game stands, and what can be done. */
export const BoardNotice = ({
  title,
  actions,
  children,
}: {
  title: string
  actions?: ReactNode
  children?: ReactNode
}) => (
  <section
    aria-label={title}
    className="absolute inset-0 flex animate-appear flex-col items-center justify-center gap-1 bg-veil/85 p-3 text-center"
  >
    <h2 className="text-title">{title}</h2>
    <div className="text-soft">{children}</div>
    <div className="mt-3 flex flex-wrap justify-center gap-2">{actions}</div>
  </section>
)
