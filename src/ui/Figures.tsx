import type { ReactNode } from 'react'
import { cx } from './cx'

export interface Figure {
  label: ReactNode
  value: ReactNode
  /** The sum of the others. */
  isTotal?: boolean
  isBad?: boolean
}

/** A calculation line by line, for example of what something costs and brings. */
export function Figures({
  figures,
  isCompact = false,
}: {
  figures: readonly Figure[]
  /** Takes less room, so that a phone's first view shows what follows. */
  isCompact?: boolean
}) {
  return (
    <dl className="divide-y divide-line rounded-field border border-line bg-raised">
      {figures.map(({ label, value, isTotal, isBad }, index) => (
        <div
          key={index}
          className={cx(
            'flex flex-wrap items-baseline gap-x-3 px-4 py-2.5',
            isCompact && 'max-md:py-1.5',
            isTotal && 'font-bold',
          )}
        >
          <dt className={cx('min-w-[7ch] flex-1', !isTotal && 'text-soft')}>{label}</dt>
          <dd className={cx('ml-auto text-right', isBad && 'text-bad')}>{value}</dd>
        </div>
      ))}
    </dl>
  )
}
