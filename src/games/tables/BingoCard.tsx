/*
 * Draws one bingo card as a grid of cells and offers the call button while `canCallBingo` is true.
 * For each cell the card works out whether its number has been drawn and whether its row and
 * column are among the marks. A tap on a drawn, unmarked cell goes out through `onMarkNumber`, and
 * the mark shows once the parent passes a new `marked_positions`. The one piece of state kept here
 * is the last list of marks received.
 */
import { useState } from 'react'
import { cx } from '@/ui/cx'
import { Letters } from './bingo/Letters'
import { hasPosition, isSquare } from './bingoPattern'
import type { BingoCardData, BingoMode, BingoPosition } from './bingoRecords'
import './bingo/bingo.css'

const CELL =
  'relative grid h-11 place-items-center rounded-[0.625rem] font-extrabold lg:h-(--bingo-cell,2.5rem)'

function Cell({
  value,
  isDrawn,
  isMarked,
  onMark,
}: {
  value: number | 'FREE' | null | undefined
  isDrawn: boolean
  isMarked: boolean
  onMark: () => void
}) {
  // Null, undefined and 0 all give a blank tile, which holds the column's place in the grid and
  // can't be tapped.
  if (!value) return <span className={cx(CELL, 'bg-line/50')}>&nbsp;</span>
  const check = isMarked && (
    <span aria-hidden className="absolute top-0 right-1 text-[0.625rem]">
      ✓
    </span>
  )
  if (value === 'FREE') {
    return (
      <span data-state="free" className={cx(CELL, 'bingo-cell text-[0.6875rem]')}>
        FREE{check}
      </span>
    )
  }
  // `aria-disabled` doesn't stop clicks as `disabled` would, so `onClick` tests this value again.
  // A number that isn't drawn yet, or is marked already, ignores the tap.
  const canMark = isDrawn && !isMarked
  return (
    <button
      type="button"
      aria-pressed={isMarked}
      // A marked number keeps the focus, so that the keyboard doesn't lose its place.
      aria-disabled={!canMark}
      tabIndex={canMark ? 0 : -1}
      data-state={isMarked ? 'marked' : isDrawn ? 'drawn' : undefined}
      onClick={() => canMark && onMark()}
      className={cx(CELL, 'bingo-cell scroll-mt-44')}
    >
      {value}
      {check}
    </button>
  )
}

/** A player's card. It shows the marks that it is given; a tap asks for a new one. */
export function BingoCard({
  card,
  cardNumber,
  drawnNumbers,
  mode,
  onMarkNumber,
  onCallBingo,
  canCallBingo,
}: {
  card: Omit<BingoCardData, 'id'>
  cardNumber: number
  drawnNumbers: readonly (number | string)[]
  mode: BingoMode
  onMarkNumber: (position: BingoPosition) => void
  onCallBingo: () => void
  canCallBingo: boolean
}) {
  // A record without marks doesn't remove the known ones.
  const [marks, setMarks] = useState(card.marked_positions ?? [])
  // Setting state during render makes React start over before the old marks reach the screen. The
  // lists are compared by reference: on the second pass `marks` is the same array as the prop, so
  // the loop ends there.
  if (card.marked_positions && card.marked_positions !== marks) setMarks(card.marked_positions)
  // Drawn numbers may arrive as numbers or as strings, so both sides are compared as text: a drawn
  // "7" matches a cell that holds 7.
  const drawn = new Set(drawnNumbers.map(String))
  // A square mode gets five columns under the row of letters; the other layout has nine columns
  // and no letters.
  const hasLetters = isSquare(mode)

  return (
    <section aria-label={`Cartón #${cardNumber}`} className="grid gap-1">
      <div
        // Read out as soon as the button appears: a player who uses a screen reader must be able to
        // call first.
        role="status"
        className={cx('flex min-h-11 items-center justify-between gap-3', !hasLetters && 'px-2')}
      >
        <h3 className="pl-1.5 font-bold">Cartón #{cardNumber}</h3>
        {canCallBingo && (
          <button
            type="button"
            className="bingo-gold bingo-pulse h-11 scroll-mt-44 rounded-full px-7 text-section font-black"
            onClick={onCallBingo}
          >
            ¡BINGO!
          </button>
        )}
      </div>
      {Array.isArray(card.grid) ? (
        <div
          className={cx(
            'bingo-grid grid',
            hasLetters ? 'grid-cols-5 gap-1 text-[1.1875rem]' : 'grid-cols-9 gap-0.5',
          )}
        >
          {hasLetters && <Letters />}
          {card.grid.map((cells, row) =>
            cells.map((cell, col) => (
              <Cell
                key={`${row},${col}`}
                value={cell?.value}
                isDrawn={drawn.has(String(cell?.value))}
                isMarked={hasPosition(marks, { row, col })}
                onMark={() => onMarkNumber({ row, col })}
              />
            )),
          )}
        </div>
      ) : (
        <p className="text-bad">Error: Grid no válido</p>
      )}
    </section>
  )
}
