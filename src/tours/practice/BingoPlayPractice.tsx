/*
 * Lets the user draw five fixed numbers one at a time, mark them on a bingo card and then call
 * bingo. `drawnCount` drives the drawing: the drawn numbers, the hint and the die all follow from
 * it, while `marks` decides when the call button appears. Calling opens the celebration over the
 * panel, and its end, by timer or press, is what reports the win through `onBingoWon`.
 */
import { useState } from 'react'
import { BingoCard } from '@/games/tables/BingoCard'
import type { BingoPosition } from '@/games/tables/bingoRecords'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { useTimeout } from '@/ui/useTimeout'
import { TutorialCelebration } from '../overlay/TutorialCelebration'
import { PanelTitle, PracticePanel } from './PracticePanel'

const ROWS = [
  [1, 2, 3, 4, 5],
  [16, 17, 18, 19, 20],
  [31, 32, 'FREE', 34, 35],
  [46, 47, 48, 49, 50],
  [61, 62, 63, 64, 65],
] as const
/**
 * Built from the same rows as `SEQUENCE`, so the drawn numbers are on the card. Changing the first
 * row changes both together.
 */
const GRID = ROWS.map((row) => row.map((value) => ({ value })))
/** The numbers that are drawn, in this order: they fill the top row. */
const SEQUENCE = ROWS[0]

/**
 * The order of the checks matters: nothing drawn comes first, then all drawn with marks still to
 * set, then a full line that waits for the call. After two of five draws none of these holds, and
 * the last text shows.
 */
function hintFor(drawn: number, isLineComplete: boolean, isCalled: boolean): string {
  if (drawn === 0) {
    return 'Esta demo usa una secuencia guiada: presiona el dado para sacar un número y luego tócalo en tu cartón.'
  }
  if (drawn === SEQUENCE.length && !isLineComplete) {
    return 'Marca los números visibles en tu cartón para completar la línea de práctica.'
  }
  return isLineComplete && !isCalled
    ? '¡Línea completa! Presiona GRITAR BINGO para terminar esta práctica.'
    : 'Sigue marcando los números que salgan en esta demo guiada.'
}

/**
 * Shows one circle for each number of the sequence from the start, so the row keeps its length.
 * Where nothing is drawn yet `drawn[index]` is undefined, which React renders as an empty circle.
 */
function DrawnNumbers({ drawn }: { drawn: readonly number[] }) {
  return (
    <div className="flex gap-1.5">
      {SEQUENCE.map((number, index) => (
        <span
          key={number}
          className={cx(
            'grid size-9 place-items-center rounded-full font-bold',
            index < drawn.length
              ? 'tour-number bg-coin/25 text-coin'
              : 'border border-dashed border-faint',
          )}
        >
          {drawn[index]}
        </span>
      ))}
    </div>
  )
}

/** Practises drawing numbers, marking them and calling bingo, on a card that always wins. */
export function BingoPlayPractice({ onBingoWon }: { onBingoWon: () => void }) {
  // Stays between 0 and 5, as the die button is there only while it is below the length of the
  // sequence.
  const [drawnCount, setDrawnCount] = useState(0)
  const [isRolling, setIsRolling] = useState(false)
  // The line counts as complete by the number of marks alone, so each position must be added just
  // once.
  const [marks, setMarks] = useState<BingoPosition[]>([])
  // Set by the button of this panel and not by the card, which gets `canCallBingo={false}` and an
  // empty handler.
  const [isCalled, setIsCalled] = useState(false)
  // The number comes out when the roll ends, 900 ms after the press. Another press during the roll
  // sets `isRolling` to true again, which changes nothing, so one roll draws one number.
  useTimeout(isRolling ? 900 : null, () => {
    setIsRolling(false)
    setDrawnCount(drawnCount + 1)
  })

  const drawn = SEQUENCE.slice(0, drawnCount)
  // Undefined before the first draw, when the die shows its sign instead. With `drawnCount` 2 the
  // drawn numbers are 1 and 2, and this is 2. The truthiness test further down works because 0
  // isn't in the sequence.
  const last = drawn.at(-1)
  // Only drawn numbers can be marked, and all of them are in the top row.
  const isLineComplete = marks.length === SEQUENCE.length
  return (
    <PracticePanel
      label="Práctica de marcado y Bingo"
      header={<PanelTitle>Práctica de marcado y Bingo</PanelTitle>}
    >
      <p className="text-note text-soft">{hintFor(drawnCount, isLineComplete, isCalled)}</p>
      <div className="flex min-h-14 items-center justify-between gap-3">
        <DrawnNumbers drawn={drawn} />
        {drawnCount < SEQUENCE.length && (
          <Button
            aria-label="Sacar un número"
            className={cx('size-14 px-0! text-section', isRolling && 'tour-die-rolls')}
            onClick={() => setIsRolling(true)}
          >
            {isRolling ? '...' : (last ?? '🎲')}
          </Button>
        )}
      </div>
      <div className="grid min-h-12 items-center">
        {isLineComplete && !isCalled ? (
          <Button onClick={() => setIsCalled(true)}>GRITAR BINGO!</Button>
        ) : (
          <p role="status" className="text-note text-coin">
            {last && !isRolling && !isCalled
              ? `Número: ${last} — tócalo en el cartón para seguir la práctica.`
              : ''}
          </p>
        )}
      </div>
      <div className="mx-auto w-full max-w-64">
        <BingoCard
          card={{ grid: GRID, marked_positions: marks }}
          cardNumber={1}
          drawnNumbers={drawn.map(String)}
          mode="75"
          onMarkNumber={(position) => setMarks([...marks, position])}
          onCallBingo={() => {}}
          canCallBingo={false}
        />
      </div>
      {isCalled && (
        <>
          <div className="tour-fade pointer-events-none fixed inset-0 z-10 bg-(--tour-dusk)" />
          <TutorialCelebration
            title="BINGO!"
            subtitle="Completaste la práctica guiada de Bingo"
            durationMs={3500}
            onDone={onBingoWon}
          />
        </>
      )}
    </PracticePanel>
  )
}
