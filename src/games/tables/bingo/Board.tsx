/*
 * Lists the numbers from 1 up to `highestNumber(mode)`, ten to a row, and marks each one found in
 * `drawn` by colour and by a hidden word for screen readers.
 */
import { cx } from '@/ui/cx'
import { highestNumber } from '../bingoPattern'
import type { BingoMode } from '../bingoRecords'

/** Every number of the game, the drawn ones in green. */
export const Board = ({ mode, drawn }: { mode: BingoMode; drawn: number[] }) => (
  <ol className="grid grid-cols-10 gap-1 text-center text-note font-bold">
    {Array.from({ length: highestNumber(mode) }, (_, place) => {
      // `place` counts from 0, so the first cell stands for number 1.
      const isDrawn = drawn.includes(place + 1)
      return (
        <li
          key={place}
          className={cx('rounded-md py-1.5', isDrawn ? 'bg-good text-base' : 'bg-raised text-soft')}
        >
          {place + 1}
          {isDrawn && <span className="sr-only"> cantado</span>}
        </li>
      )
    })}
  </ol>
)
