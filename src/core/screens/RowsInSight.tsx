import { type ReactNode, useEffect, useLayoutEffect, useReducer, useRef, useState } from 'react'
import { loadCode } from './loadCode'
import type { RowWindow } from './rows/rowWindow'

/** Rows that wait beyond the screen, so that a fling finds them there. */
const ROWS_AHEAD = 4
/** How much of a long list is drawn with its page: what a phone shows of it. */
const FIRST_PX = 450

/**
 * What knows the rows near the screen. It comes once the first of them have been painted: loading it
 * or measuring anything earlier would hold that paint up. Most lists are short, and never need it.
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
    // A page that hides behind its spinner as the code comes has emptied the ref.
    const rows = frame.current
    const fail = (error: unknown) => {
      // Now it waits for a line. Otherwise another try may do, and thousands of rows hold a phone up.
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

/** Any number of rows down the page or a dialog, of which only those near the screen exist. */
export function RowsInSight({
  label,
  count,
  rowPx,
  gapPx = 12,
  wholeUpTo = 20,
  rowKey,
  renderRow,
}: {
  /** Without it the rows are no list: what holds them says what they are. */
  label?: string
  count: number
  /** About how high a row is; each one is measured once it shows. */
  rowPx: number
  gapPx?: number
  /** A list of no more rows is there whole, also for the browser's own search. */
  wholeUpTo?: number
  /** Must stay the same function for the same rows, or all of them are placed anew. */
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
  // Without a line all of them are drawn: that is slow, but none is out of reach.
  // And what a list showed before it grew stays, also below new rows: its reader may be far down.
  const atFirst = wasShort ? wholeUpTo + ROWS_AHEAD : Math.ceil(FIRST_PX / rowPx)
  const firstCount = isShort || isMissing ? count : Math.min(count, atFirst)
  // The first rows stay until the window has been measured, or all would be built a second time.
  const inSight = seen?.rows.length ? seen : null
  const rows =
    inSight?.rows ??
    Array.from({ length: firstCount }, (_, index) => ({ index, key: rowKey(index), start: 0 }))
  const above = (rows[0]?.start ?? 0) - (inSight?.top ?? 0)
  // Rows that are all there are as high as they are: what follows would lie over them otherwise.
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
