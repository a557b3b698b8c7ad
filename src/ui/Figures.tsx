import type { ReactNode } from 'react'
import { cx } from './cx'

export interface Figure {
  label: ReactNode
  value: ReactNode
  /** The one that counts in the end. */
  isTotal?: boolean
  isBad?: boolean
}

/** What something costs and brings, line by line. */
export function Figures({
  figures,
  isCompact = false,
}: {
  figures: readonly Figure[]
  /** Leaves a phone's first view to what comes after it. */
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
