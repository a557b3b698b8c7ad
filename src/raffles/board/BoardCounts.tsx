/*
 * Writes the line of counts for a board, each with a swatch. Sold, reserved and available add up
 * to the whole range, as 30, 5 and 65 do for 100 numbers. The viewer's own numbers are counted
 * within these too, so `mine` is no fourth part of the sum.
 */
import type { ReactNode } from 'react'
import { formatCount } from '@/core/format'
import { cx } from '@/ui/cx'
import type { NumberStates } from './numberStates'

export function BoardCounts({
  states: { sold, reserved, available },
  mine,
  selected,
  tool,
}: {
  states: NumberStates
  mine: number
  selected: number
  /**
   * Beside a tool the line has less width and may wrap more, so on small screens it then gets a
   * greater minimum height.
   */
  tool?: ReactNode
}) {
  return (
    <div className="flex items-start justify-between gap-2 md:items-center">
      {/* The line has its full height from the start, so that the first tap doesn't move the board. */}
      <p
        className={cx(
          'flex min-h-10 flex-wrap content-start gap-x-3 gap-y-1 text-note text-soft md:min-h-0',
          Boolean(tool) && 'max-sm:min-h-15.5',
        )}
      >
        <Count label="Vendidos" count={sold} swatch="bg-good" />
        <Count label="Reservados" count={reserved} swatch="bg-coin" />
        <Count label="Disponibles" count={available} swatch="border border-faint" />
        {mine > 0 && <Count label="Tus números" count={mine} swatch="bg-accent" />}
        {selected > 0 && <Count label="Seleccionados" count={selected} swatch="bg-fire" />}
      </p>
      {tool}
    </div>
  )
}

const Count = ({ label, count, swatch }: { label: string; count: number; swatch: string }) => (
  <span>
    <span className={cx('mr-1.5 inline-block size-2.5 rounded-sm', swatch)} />
    {label}: <b className="text-ink">{formatCount(count)}</b>
  </span>
)
