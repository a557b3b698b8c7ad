import type { CSSProperties } from 'react'
import { cx } from '@/ui/cx'

/** A value within a range, set by sliding. */
export function Slider({
  label,
  value,
  onChange,
  min = 0,
  max,
  step = 1,
  valueText,
  disabled,
  className,
}: {
  label: string
  value: number
  onChange: (value: number) => void
  min?: number
  max: number
  step?: number
  /** What screen readers say in place of the bare number. */
  valueText?: string
  disabled?: boolean
  className?: string
}) {
  return (
    <input
      type="range"
      aria-label={label}
      aria-valuetext={valueText}
      {...{ value, min, max, step, disabled }}
      onChange={(event) => onChange(event.target.valueAsNumber)}
      style={{ '--filled': `${((value - min) / (max - min)) * 100}%` } as CSSProperties}
      className={cx('slider h-11 w-full min-w-0 cursor-pointer', className)}
    />
  )
}
