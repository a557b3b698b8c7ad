import { useState } from 'react'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'

export interface BingoPosition {
  row: number
  col: number
}

/** One purchased card: rows of cells, and the marks that count. */
export interface BingoCardData {
  grid: ({ value?: number | 'FREE' | null } | null)[][]
  marked_positions?: BingoPosition[]
}

const COLUMNS = ['B', 'I', 'N', 'G', 'O']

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
  const look = 'relative grid aspect-square place-items-center rounded-lg border font-bold'
  if (!value) return <span className={cx(look, 'border-transparent bg-line/40')}>&nbsp;</span>
  const check = isMarked && (
    <span aria-hidden className="absolute top-0 right-0.5 text-[0.625rem]">
      ✓
    </span>
  )
  if (value === 'FREE') {
    return (
      <span
        className={cx(
          look,
          'border-fire bg-linear-to-br from-fire/45 to-coin/35 text-[0.625rem]',
          isMarked && 'border-2 border-good',
        )}
      >
        FREE{check}
      </span>
    )
  }
  const canMark = isDrawn && !isMarked
  return (
    <button
      type="button"
      aria-pressed={isMarked}
      // It stays reachable once marked, so that the keyboard keeps its place.
      aria-disabled={!canMark}
      tabIndex={isDrawn ? 0 : -1}
      onClick={() => canMark && onMark()}
      className={cx(
        look,
        'transition-[background,border-color,scale] duration-150',
        isMarked && 'border-2 border-good bg-good/25',
        canMark && 'border-coin bg-coin/25 active:scale-95',
        !isDrawn && !isMarked && 'border-line bg-raised',
      )}
    >
      {value}
      {check}
    </button>
  )
}

/** A player's card. It shows the marks it is given; a tap only asks for a new one. */
export function BingoCard({
  card,
  cardNumber,
  drawnNumbers,
  mode,
  onMarkNumber,
  onCallBingo,
  canCallBingo,
}: {
  card: BingoCardData
  cardNumber: number
  drawnNumbers: readonly (number | string)[]
  mode: '75' | '90-in-5x5' | '90'
  onMarkNumber: (position: BingoPosition) => void
  onCallBingo: () => void
  canCallBingo: boolean
}) {
  // A record that comes without its marks leaves the known ones standing.
  const [marks, setMarks] = useState(card.marked_positions)
  if (card.marked_positions && card.marked_positions !== marks) setMarks(card.marked_positions)
  const drawn = new Set(drawnNumbers.map(String))
  const hasLetters = mode !== '90'

  return (
    <section aria-label={`Cartón #${cardNumber}`} className="grid gap-2">
      <div className="flex min-h-8 items-center justify-between gap-3">
        <h3 className="text-note font-semibold text-soft">Cartón #{cardNumber}</h3>
        {canCallBingo && (
          <Button className="animate-pulse" onClick={onCallBingo}>
            ¡BINGO!
          </Button>
        )}
      </div>
      {Array.isArray(card.grid) ? (
        <div className={cx('grid gap-1', hasLetters ? 'grid-cols-5' : 'grid-cols-9 text-note')}>
          {hasLetters &&
            COLUMNS.map((letter) => (
              <span key={letter} className="text-center text-section text-accent">
                {letter}
              </span>
            ))}
          {card.grid.map((cells, row) =>
            cells.map((cell, col) => (
              <Cell
                key={`${row},${col}`}
                value={cell?.value}
                isDrawn={drawn.has(String(cell?.value))}
                isMarked={marks?.some((mark) => mark.row === row && mark.col === col) ?? false}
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
