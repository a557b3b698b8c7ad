import type { ReactNode, RefObject } from 'react'
import { type Point, pointOn } from '../play/points'
import { DEFENDER_BOARD_HEIGHT, DEFENDER_BOARD_WIDTH } from './board'

/** The field, and what lies over it while nobody plays. `onPress` hears where, in canvas pixels. */
export function DefenceBoard({
  canvas,
  onPress,
  children,
}: {
  canvas: RefObject<HTMLCanvasElement | null>
  onPress: (at: Point) => void
  children?: ReactNode
}) {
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
        onClick={(event) => onPress(pointOn(event.currentTarget, event))}
      />
      {children}
    </div>
  )
}

/** Says over the resting field how things stand, and what one can do. */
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
