import { useWindowVirtualizer } from '@tanstack/react-virtual'
import { type ReactNode, useState } from 'react'

const GAP_PX = 12
/** Rows that wait beyond the screen, so that a fling finds them there. */
const ROWS_AHEAD = 4
/** A short list is there whole, also for the browser's own search. */
const SHORT_LIST = 20

/** Any number of rows down the page, of which only those near the screen exist. */
export function RowsInSight({
  label,
  count,
  rowPx,
  rowKey,
  renderRow,
}: {
  label: string
  count: number
  /** About how high a row is; each one is measured once it shows. */
  rowPx: number
  /** Must stay the same function for the same rows, or all of them are placed anew. */
  rowKey: (row: number) => string
  renderRow: (row: number) => ReactNode
}) {
  const [frame, setFrame] = useState<HTMLElement | null>(null)
  const top = frame?.offsetTop ?? 0
  // oxlint-disable-next-line react/incompatible-library -- nothing here relies on being memoised
  const list = useWindowVirtualizer({
    count,
    getItemKey: rowKey,
    estimateSize: () => rowPx,
    gap: GAP_PX,
    overscan: count <= SHORT_LIST ? SHORT_LIST : ROWS_AHEAD,
    scrollMargin: top,
    // Drawing at once would hold the scrolling up; the rows ahead bridge the moment.
    useFlushSync: false,
  })
  const rows = list.getVirtualItems()
  return (
    <div ref={setFrame} style={{ height: list.getTotalSize() }}>
      <div
        role="list"
        aria-label={label}
        className="grid"
        style={{ gap: GAP_PX, transform: `translateY(${(rows[0]?.start ?? top) - top}px)` }}
      >
        {rows.map(({ key, index }) => (
          <div key={key} ref={list.measureElement} data-index={index} role="presentation">
            {renderRow(index)}
          </div>
        ))}
      </div>
    </div>
  )
}
