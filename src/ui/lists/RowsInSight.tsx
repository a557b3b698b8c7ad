import {
  elementScroll,
  observeElementOffset,
  observeElementRect,
  useWindowVirtualizer,
} from '@tanstack/react-virtual'
import { type ReactNode, useEffect, useRef, useState } from 'react'

/** Rows that wait beyond the screen, so that a fling finds them there. */
const ROWS_AHEAD = 4
/** A short list is there whole, also for the browser's own search. */
const SHORT_LIST = 20
/** How much of a long list is drawn with its page. */
const FIRST_PX = 400

/** An element once it has been painted: measuring it any earlier would hold that paint up. */
function usePainted() {
  const ref = useRef<HTMLDivElement>(null)
  const [painted, setPainted] = useState<HTMLElement | null>(null)
  useEffect(() => {
    const request = requestAnimationFrame(() => setTimeout(() => setPainted(ref.current)))
    return () => cancelAnimationFrame(request)
  }, [])
  return [ref, painted] as const
}

/** Where the rows begin in what scrolls them: the page, or the dialog that they stand in. */
function placeOf(frame: HTMLElement | null) {
  const scroller = frame?.closest('[data-scroller]')
  if (!frame || !scroller) return { top: frame?.offsetTop ?? 0 }
  const distance = frame.getBoundingClientRect().top - scroller.getBoundingClientRect().top
  const scrolling = {
    getScrollElement: () => scroller,
    initialOffset: () => scroller.scrollTop,
    observeElementRect,
    observeElementOffset,
    scrollToFn: elementScroll,
  }
  return {
    top: distance + scroller.scrollTop,
    // The page's own list takes an element as well, but its types name only the window.
    scrolling: scrolling as unknown as Pick<
      Parameters<typeof useWindowVirtualizer>[0],
      keyof typeof scrolling
    >,
  }
}

/** Any number of rows down the page or a dialog, of which only those near the screen exist. */
export function RowsInSight({
  label,
  count,
  rowPx,
  gapPx = 12,
  rowKey,
  renderRow,
}: {
  /** Without it the rows are no list: what holds them says what they are. */
  label?: string
  count: number
  /** About how high a row is; each one is measured once it shows. */
  rowPx: number
  gapPx?: number
  /** Must stay the same function for the same rows, or all of them are placed anew. */
  rowKey: (row: number) => string
  renderRow: (row: number) => ReactNode
}) {
  const [frameRef, frame] = usePainted()
  const { top, scrolling } = placeOf(frame)
  // oxlint-disable-next-line react/incompatible-library -- nothing here relies on being memoised
  const list = useWindowVirtualizer({
    enabled: frame !== null,
    count,
    getItemKey: rowKey,
    estimateSize: () => rowPx,
    gap: gapPx,
    overscan: count <= SHORT_LIST ? SHORT_LIST : ROWS_AHEAD,
    scrollMargin: top,
    // Drawing at once would hold the scrolling up; the rows ahead bridge the moment.
    useFlushSync: false,
    ...scrolling,
  })
  const firstCount = count <= SHORT_LIST ? count : Math.min(count, Math.ceil(FIRST_PX / rowPx))
  // The first rows stay until the window has been measured, or all would be built a second time.
  const inSight = list.getVirtualItems()
  const rows =
    inSight.length > 0
      ? inSight
      : Array.from({ length: firstCount }, (_, index) => ({
          index,
          key: rowKey(index),
          start: top,
        }))
  return (
    <div ref={frameRef} style={{ height: frame ? list.getTotalSize() : count * (rowPx + gapPx) }}>
      <div
        role={label === undefined ? 'presentation' : 'list'}
        aria-label={label}
        className="grid"
        style={{ gap: gapPx, transform: `translateY(${(rows[0]?.start ?? top) - top}px)` }}
      >
        {rows.map(({ key, index }) => (
          <div key={key} ref={frame && list.measureElement} data-index={index} role="presentation">
            {renderRow(index)}
          </div>
        ))}
      </div>
    </div>
  )
}
