/*
 * Draws label and value pairs as a description list, where a value wraps below its label if both
 * don't fit on one line.
 */
import type { ReactNode } from 'react'
import { cx } from '@/ui/cx'

/** Figures line by line, their names on the left: `[['Habilitado', 'Sí']]`. */
export const FigureLines = ({
  of: lines,
  className,
}: {
  /**
   * Labels serve as React keys, so none may occur twice.
   */
  of: readonly (readonly [label: string, value: ReactNode])[]
  className?: string
}) => (
  <dl className={cx('grid gap-2.5', className)}>
    {lines.map(([label, value]) => (
      <div key={label} className="flex flex-wrap items-baseline justify-between gap-x-3">
        <dt className="text-soft">{label}</dt>
        <dd className="ml-auto text-right font-semibold">{value}</dd>
      </div>
    ))}
  </dl>
)
