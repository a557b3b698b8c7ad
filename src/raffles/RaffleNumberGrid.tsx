/*
 * Draws a raffle's numbers as rows of a listbox and reports the ones the viewer may press. Each
 * render turns the list of numbers into states, and `lookAt` adds ownership and selection to give
 * a number its look, which sets its label, style and whether it reacts. Clicks and keys both end
 * in `press`. The board itself keeps only the cursor; the selection belongs to the parent, which
 * must pass it back in `selectedNumbers` for it to show.
 */
import { type KeyboardEvent, type MouseEvent, useId, useState } from 'react'
import { RowsInSight } from '@/ui/RowsInSight'
import { useMediaQuery } from '@/ui/useMediaQuery'
import './board/board.css'
import { BoardCounts } from './board/BoardCounts'
import { isSomebodyElses, lookOf, type NumberLook, numberStates } from './board/numberStates'
import type { RaffleNumber } from './records'

/**
 * The row style, `RowsInSight` and `revealRow` all rely on these two sizes, so a row and its gap
 * must really take 48 + 6 = 54 pixels.
 */
const ROW_PX = 48
const GAP_PX = 6
/** Keeps the keyboard's number clear of the bars above and below the page. */
const CLEARANCE_PX = 160
const NONE: readonly number[] = []

const SPOKEN: Partial<Record<NumberLook, string>> = {
  sold: 'vendido',
  reserved: 'reservado',
  bought: 'tuyo',
  held: 'reservado para ti',
}

function useColumns(): number {
  const isSmall = useMediaQuery('(min-width: 40rem)', { noSsr: true })
  const isMedium = useMediaQuery('(min-width: 48rem)', { noSsr: true })
  return isMedium ? 10 : isSmall ? 8 : 5
}

/** Scrolls to a row by its place: far from the screen it doesn't exist yet. */
function revealRow(board: HTMLElement, row: number): void {
  const top = board.getBoundingClientRect().top + row * (ROW_PX + GAP_PX)
  // Positive when the row ends too low. With the board at 100 in a window of 800, row 20 has top
  // 1180 and below 588; scrolling by 588 leaves its end at 640, which is 160 above the edge. For a
  // row too high, `top - CLEARANCE_PX` is negative, wins as the smaller value and scrolls up.
  const below = top + ROW_PX + CLEARANCE_PX - window.innerHeight
  window.scrollBy(0, Math.min(top - CLEARANCE_PX, Math.max(0, below)))
}

/** A raffle's board, of any size. For the keyboard it is one stop, with arrow keys. */
export function RaffleNumberGrid({
  totalNumbers,
  numbers,
  userNumbers = NONE,
  selectedNumbers = NONE,
  onNumberClick,
  disabled = false,
}: {
  totalNumbers: number
  numbers: readonly RaffleNumber[]
  /** Held or bought by the viewer. */
  userNumbers?: readonly number[]
  selectedNumbers?: readonly number[]
  /** Hears of every number but those that somebody else holds or has bought. */
  onNumberClick?: (idx: number) => void
  disabled?: boolean
}) {
  const id = useId()
  const columns = useColumns()
  const [cursor, setCursor] = useState(1)
  const states = numberStates(totalNumbers, numbers)
  const mine = new Set(userNumbers)
  const lookAt = (idx: number) =>
    lookOf(states.taken.get(idx), mine.has(idx), selectedNumbers.includes(idx))

  const press = (idx: number) => {
    // The cursor moves even to a number that can't be pressed, so that the arrow keys go on from
    // the last tap.
    setCursor(idx)
    if (!disabled && !isSomebodyElses(lookAt(idx))) onNumberClick?.(idx)
  }
  const onClick = ({ target }: MouseEvent) => {
    // One handler serves all cells; a click in a gap finds no `idx` and is ignored.
    const { idx } = (target as HTMLElement).dataset
    if (idx) press(Number(idx))
  }
  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const steps: Partial<Record<string, number>> = {
      ArrowLeft: -1,
      ArrowRight: 1,
      ArrowUp: -columns,
      ArrowDown: columns,
      PageUp: -10 * columns,
      PageDown: 10 * columns,
      Home: -totalNumbers,
      End: totalNumbers,
      Enter: 0,
      ' ': 0,
    }
    const step = steps[event.key]
    // Zero is a real step, that of Enter and space, so only undefined means a key to leave to the
    // browser.
    if (step === undefined || event.altKey || totalNumbers === 0) return
    event.preventDefault()
    // The limits turn Home and End into the first and last number: from 98 of 100, End gives 198,
    // cut to 100.
    const next = Math.min(totalNumbers, Math.max(1, cursor + step))
    revealRow(event.currentTarget, Math.floor((next - 1) / columns))
    if (step === 0) press(next)
    else setCursor(next)
  }

  const cell = (idx: number) => {
    const look = lookAt(idx)
    return (
      <div
        key={idx}
        id={`${id}-${idx}`}
        role="option"
        aria-label={SPOKEN[look] && `${idx}, ${SPOKEN[look]}`}
        aria-selected={selectedNumbers.includes(idx)}
        aria-disabled={disabled || isSomebodyElses(look)}
        aria-posinset={idx}
        aria-setsize={totalNumbers}
        data-idx={idx}
        data-look={look}
        data-cursor={idx === cursor || undefined}
        className="raffle-number"
      >
        {idx}
      </div>
    )
  }
  const rowStyle = { height: ROW_PX, gap: GAP_PX, gridTemplateColumns: `repeat(${columns}, 1fr)` }

  return (
    <div className="grid grid-cols-1 gap-2">
      <BoardCounts states={states} mine={userNumbers.length} selected={selectedNumbers.length} />
      <div
        role="listbox"
        aria-label="Números de la rifa"
        aria-multiselectable
        aria-activedescendant={`${id}-${cursor}`}
        tabIndex={0}
        className="touch-manipulation outline-none select-none"
        onClick={onClick}
        onKeyDown={onKeyDown}
      >
        <RowsInSight
          count={Math.ceil(totalNumbers / columns)}
          rowPx={ROW_PX}
          gapPx={GAP_PX}
          rowKey={String}
          renderRow={(row) => (
            <div role="presentation" className="grid" style={rowStyle}>
              {Array.from(
                { length: Math.min(columns, totalNumbers - row * columns) },
                (_, column) => cell(row * columns + column + 1),
              )}
            </div>
          )}
        />
      </div>
    </div>
  )
}
