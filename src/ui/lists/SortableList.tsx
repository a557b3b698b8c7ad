/*
 * Renders a list whose rows are reordered by dragging a handle or pressing keys on it. A press on
 * a handle starts a loop that measures the row on each frame and keeps the result as a `Drag` in
 * state. Rendering turns that into a `translate` per row, so the DOM order stays as it is during a
 * drag. Release and keys both end in `move`, which gives a new array to `onChange`; the parent
 * owns the order and passes it back as `rows`.
 */
import { GripVertical } from 'lucide-react'
import {
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
  useEffect,
  useId,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import { cx } from '@/ui/cx'

interface Drag {
  from: number
  /**
   * The index the row would have after the drop, counted without the row itself.
   */
  to: number
  /** How far the row has moved from its place, and how high it is. */
  shift: number
  height: number
}

/** Moves a row with the pointer. Near an edge, the page or dialog around the list scrolls along. */
function useRowDrag(onDrop: (from: number, to: number) => void) {
  const [drag, setDrag] = useState<Drag | null>(null)
  // A ref, so that pointer moves cause no render by themselves; the frame loop reads the latest
  // `y`.
  const pointer = useRef({ y: 0, frame: 0 })
  useEffect(() => () => cancelAnimationFrame(pointer.current.frame), [])

  const begin = (event: PointerEvent<HTMLElement>, from: number) => {
    if (event.button !== 0 || drag) return
    const row = event.currentTarget.closest('li')!
    const list = row.parentElement!
    const rows = [...list.children] as HTMLElement[]
    const { offsetTop: top, offsetHeight: height } = row
    // Measured from the list's top, so it also changes when the page scrolls under a still
    // pointer.
    const depth = () => pointer.current.y - list.getBoundingClientRect().top
    pointer.current.y = event.clientY
    const grabbedAt = depth()
    const follow = () => {
      // Keeps the row inside the list: with `top` 100, `height` 50 and a list of 300, the shift
      // stays between -100 and 150.
      const shift = Math.min(Math.max(depth() - grabbedAt, -top), list.clientHeight - top - height)
      // A row counts as above once the dragged row's leading edge passes its middle. With rows of
      // 50, `from` 1 and a shift of 30, row 2 has its middle at 125, below 50 + 30 + 50 = 130, so
      // `to` becomes 2.
      const staysAbove = (other: HTMLElement, place: number) =>
        place !== from &&
        other.offsetTop + other.offsetHeight / 2 < top + shift + (place > from ? height : 0)
      setDrag({ from, to: rows.filter(staysAbove).length, shift, height })
      if (shift !== 0) row.scrollIntoView({ block: 'nearest' })
      // Runs on every frame, not on pointer moves, so that scrolling goes on while the pointer
      // rests near an edge.
      pointer.current.frame = requestAnimationFrame(follow)
    }
    // Moves and the release still reach the handle when the pointer has left it.
    event.currentTarget.setPointerCapture(event.pointerId)
    follow()
  }
  // Runs on release and again on lost capture, where the repeat changes nothing. A cancelled drag
  // comes only through lost capture, so it drops nothing.
  const end = () => {
    cancelAnimationFrame(pointer.current.frame)
    setDrag(null)
  }

  return {
    drag,
    handleOf: (place: number) => ({
      onPointerDown: (event: PointerEvent<HTMLElement>) => begin(event, place),
      onPointerMove: (event: PointerEvent) => {
        pointer.current.y = event.clientY
      },
      onPointerUp: () => {
        end()
        // `drag` is the value of this render, so it survives the reset in `end`.
        if (drag) onDrop(drag.from, drag.to)
      },
      onLostPointerCapture: end,
    }),
  }
}

/** How far a row moves to make room for the dragged one. */
function shiftOf(place: number, { from, to, shift, height }: Drag): number {
  if (place === from) return shift
  // From 1 to 3, rows 2 and 3 move up by one height; from 3 to 1, rows 1 and 2 move down.
  if (place > from && place <= to) return -height
  return place < from && place >= to ? height : 0
}

/** Rows that the user puts in order: by a handle with mouse or finger, or with the arrow keys. */
export function SortableList<Row>({
  label,
  rows,
  keyOf,
  nameOf,
  onChange,
  children,
}: {
  label: string
  rows: readonly Row[]
  keyOf: (row: Row) => string | number
  /** The row's name for screen readers. */
  nameOf: (row: Row) => string
  onChange: (rows: Row[]) => void
  children: (row: Row, place: number) => ReactNode
}) {
  const hintId = useId()
  const [news, setNews] = useState('')
  const move = (from: number, to: number) => {
    const row = rows[from]
    // Also stops the arrow keys at both ends of the list.
    if (row === undefined || to === from || to < 0 || to >= rows.length) return
    // `to` applies after the removal: in a, b, c, d, moving 0 to 2 gives b, c, d and then b, c, a,
    // d. `rows` itself stays unchanged.
    onChange(rows.toSpliced(from, 1).toSpliced(to, 0, row))
    setNews(`${nameOf(row)}: posición ${to + 1} de ${rows.length}`)
  }
  const { drag, handleOf } = useRowDrag(move)
  const moveByKey = (event: KeyboardEvent<HTMLElement>, from: number) => {
    const to = { ArrowUp: from - 1, ArrowDown: from + 1, Home: 0, End: rows.length - 1 }[event.key]
    if (to === undefined || drag) return
    event.preventDefault()
    const handle = event.currentTarget
    // The new order must be in the DOM before the row is scrolled to, or its old place would be
    // used.
    flushSync(() => move(from, to))
    handle.closest('li')?.scrollIntoView({ block: 'nearest' })
  }

  return (
    <div>
      <ul aria-label={label} className="relative grid">
        {rows.map((row, place) => (
          <li
            key={keyOf(row)}
            style={drag ? { translate: `0 ${shiftOf(place, drag)}px` } : undefined}
            className={cx(
              'min-w-0 scroll-my-20 py-1',
              drag && (drag.from === place ? 'z-1' : 'transition-[translate] duration-150'),
            )}
          >
            <div
              className={cx(
                'flex items-center rounded-field border bg-panel py-1 pr-3',
                drag?.from === place ? 'border-accent shadow-xl' : 'border-line',
              )}
            >
              <button
                type="button"
                aria-label={`Mover ${nameOf(row)}`}
                aria-describedby={hintId}
                {...handleOf(place)}
                onKeyDown={(event) => moveByKey(event, place)}
                className="grid size-11 shrink-0 cursor-grab touch-none place-items-center rounded-field text-faint select-none hover:text-ink active:cursor-grabbing"
              >
                <GripVertical className="size-5" />
              </button>
              <div className="min-w-0 flex-1">{children(row, place)}</div>
            </div>
          </li>
        ))}
      </ul>
      <p id={hintId} hidden>
        Arrastra, o usa las flechas hacia arriba y hacia abajo.
      </p>
      <p role="status" className="sr-only">
        {news}
      </p>
    </div>
  )
}
