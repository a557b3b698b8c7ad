import { type ReactNode, useEffect, useLayoutEffect, useReducer, useRef, useState } from 'react'
import { loadCode } from './loadCode'
import type { RowWindow } from './rows/rowWindow'

/** How many rows beyond the screen are drawn, ready for fast scrolling. */
const ROWS_AHEAD = 4
/** The height of a long list that is drawn with its page: about what a phone shows. */
const FIRST_PX = 450

/**
 * Finds out which rows are near the screen. It starts after the first rows have been painted:
 * loading or measuring any earlier would delay them. Short lists never need it.
 */
function useRowWindow(isLong: boolean) {
  const frame = useRef<HTMLDivElement>(null)
  const [rowWindow, setRowWindow] = useState<RowWindow | null>(null)
  const [isMissing, setIsMissing] = useState(false)
  const [isNeeded, setIsNeeded] = useState(isLong)
  if (isLong && !isNeeded) setIsNeeded(true)
  const [change, noteChange] = useReducer((count: number) => count + 1, 0)
  useEffect(() => {
    if (!isNeeded) return
    // Read before the code loads: the ref is empty if a spinner hides the page by then.
    const rows = frame.current
    const fail = (error: unknown) => {
      // Offline, the code may not come for long, and all rows are drawn. Online it is tried again
      // soon, and drawing thousands of rows would only slow the phone down.
      if (!navigator.onLine) setIsMissing(true)
      throw error
    }
    const open = async () => {
      const { openRowWindow } = await loadCode(() => import('./rows/rowWindow').catch(fail))
      if (rows) setRowWindow(openRowWindow(rows, noteChange))
    }
    const request = requestAnimationFrame(() =>
      setTimeout(() => void open().catch(() => setIsMissing(true))),
    )
    return () => cancelAnimationFrame(request)
  }, [isNeeded])
  useLayoutEffect(() => rowWindow?.close, [rowWindow])
  useLayoutEffect(() => rowWindow?.follow())
  return { frame, rowWindow, isMissing, change }
}

/** Any number of rows on the page or in a dialog. Only those near the screen are drawn. */
export function RowsInSight({
  label,
  count,
  rowPx,
  gapPx = 12,
  wholeUpTo = 20,
  rowKey,
  renderRow,
}: {
  /** Names the list for screen readers. Without it the rows are no list of their own. */
  label?: string
  count: number
  /** A row's height, roughly; each row is measured once it shows. */
  rowPx: number
  gapPx?: number
  /** Up to this many rows, all are drawn, so that the browser's own search finds them. */
  wholeUpTo?: number
  /** Must stay the same function for the same rows, or all are placed again. */
  rowKey: (row: number) => string
  renderRow: (row: number) => ReactNode
}) {
  const isShort = count <= wholeUpTo
  const { frame, rowWindow, isMissing, change } = useRowWindow(!isShort)
  const [wasShort] = useState(isShort)
  const seen = rowWindow?.look(
    {
      count,
      getItemKey: rowKey,
      estimateSize: () => rowPx,
      gap: gapPx,
      overscan: isShort ? wholeUpTo : ROWS_AHEAD,
    },
    change,
  )
  // Without the code for long lists, all rows are drawn: slow, but none is out of reach. A short
  // list that grows keeps the rows that it has shown: its reader may be far down.
  const atFirst = wasShort ? wholeUpTo + ROWS_AHEAD : Math.ceil(FIRST_PX / rowPx)
  const firstCount = isShort || isMissing ? count : Math.min(count, atFirst)
  // The first rows stay until the screen has been measured, or all would be built twice.
  const inSight = seen?.rows.length ? seen : null
  const rows =
    inSight?.rows ??
    Array.from({ length: firstCount }, (_, index) => ({ index, key: rowKey(index), start: 0 }))
  const above = (rows[0]?.start ?? 0) - (inSight?.top ?? 0)
  // Where all rows are drawn, they set the height themselves: a guess may be too low.
  const firstPx = firstCount === count ? undefined : count * (rowPx + gapPx)
  return (
    <div ref={frame} style={inSight ? { height: inSight.heightPx } : { minHeight: firstPx }}>
      <div
        role={label === undefined ? 'presentation' : 'list'}
        aria-label={label}
        className="grid"
        style={{ gap: gapPx, transform: `translateY(${above}px)` }}
      >
        {rows.map(({ key, index }) => (
          <div key={key} ref={rowWindow?.measure} data-index={index} role="presentation">
            {renderRow(index)}
          </div>
        ))}
      </div>
    </div>
  )
}
