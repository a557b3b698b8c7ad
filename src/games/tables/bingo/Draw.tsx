/*
 * Shows the state of the draw from the list of drawn numbers, which must be in the order of
 * drawing, newest at the end. `Draw` takes the last five, gives the newest to a large `Ball` and
 * the others to small ones, and adds the pot.
 */
import type { ReactNode } from 'react'
import { formatAmount } from '@/core/format'
import { cx } from '@/ui/cx'
import { highestNumber } from '../bingoPattern'
import type { BingoMode, BingoRoom } from '../bingoRecords'
import { LETTERS } from './Letters'
import { bingoSign } from './texts'

function Ball({
  number,
  mode,
  className,
}: {
  number?: number
  mode: BingoMode
  className: string
}) {
  // Divides the numbers into five equal ranges, one for each letter. With 75 numbers a range holds
  // 15: number 15 gives 14 * 5 / 75 = 0.93, so B, and 16 gives exactly 1, so I. Subtracting 1
  // keeps the highest number at index 4. Without a number the ball takes the colour of 1.
  const letter = LETTERS[Math.floor((((number ?? 1) - 1) * 5) / highestNumber(mode))]
  return (
    <span
      data-letter={letter}
      className={cx(
        'bingo-ball grid shrink-0 place-items-center rounded-full font-extrabold',
        className,
      )}
    >
      {number ?? '?'}
    </span>
  )
}

/** The last ball, the four before it, and the prize. On a phone they stay above the cards. */
export function Draw({
  room,
  drawn,
  hasHeardCall,
  children,
}: {
  room: BingoRoom
  drawn: number[]
  /**
   * Holds back the announcement: the ball shows as soon as there is a number, but the live region
   * stays empty until this is true.
   */
  hasHeardCall: boolean
  children?: ReactNode
}) {
  // From 4, 17, 33, 52, 60, 71 this makes `last` 71 and `earlier` 60, 52, 33, 17. Before the first
  // draw `last` is undefined, which `Ball` shows as a question mark.
  const [last, ...earlier] = drawn.slice(-5).toReversed()
  // The large ball has its number as key, so a new number mounts a new element and the growing
  // animation plays again.
  return (
    <div className="bingo-draw top-(--bar-top) z-5 flex items-center gap-3 max-lg:sticky max-lg:-mx-4 max-lg:px-4 max-lg:py-1.5 lg:gap-4 sideways:relative sideways:top-0 sideways:mx-0 sideways:flex-wrap sideways:px-2">
      <Ball
        key={last}
        number={last}
        mode={room.mode}
        className="size-20 animate-grow text-[2rem] [animation-delay:0s] lg:size-28 lg:text-[3rem]"
      />
      <div className="grid min-w-0 grow gap-0.5 lg:gap-2">
        <p aria-live="polite" className="min-h-6 font-bold text-coin">
          {hasHeardCall && last && (
            <>
              Último número: <span className="animate-pulse">{last}</span>
            </>
          )}
        </p>
        <span className="flex min-h-8 gap-1">
          {earlier.map((number) => (
            <Ball key={number} number={number} mode={room.mode} className="size-8 text-[0.75rem]" />
          ))}
        </span>
        <p className="flex flex-wrap items-baseline gap-x-2 text-note whitespace-nowrap text-soft lg:flex-col">
          Pozo Acumulado
          <b className="text-section text-fire lg:text-title">
            {formatAmount(room.total_pot)} {bingoSign(room)}
          </b>
        </p>
      </div>
      {children && <div className="absolute top-3 right-4">{children}</div>}
    </div>
  )
}
