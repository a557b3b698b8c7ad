import { useState } from 'react'
import { TextField } from '@/ui/fields/TextField'
import { type DayRange, withCentury } from './dayRange'

/** While a year is being typed, the field's date passes through the years 2, 20 and 202. */
const isHalfTyped = (day: string) => day.startsWith('0')

/** Two date fields for a typed period. `value` is what they begin with. */
export function DayFields({
  value,
  onChange,
  between = '→',
}: {
  value: DayRange
  onChange: (range: DayRange) => void
  between?: string
}) {
  const [typed, setTyped] = useState(value)
  const change = (end: keyof DayRange, day: string) => {
    setTyped({ ...typed, [end]: day })
    if (!isHalfTyped(day)) onChange({ ...value, [end]: day })
  }
  const field = (end: keyof DayRange) => ({
    type: 'date',
    className: 'min-w-[min(100%,15ch)] flex-1',
    max: '9999-12-31',
    isLabelHidden: true,
    value: typed[end],
    onChange: (day: string) => change(end, day),
    onBlur() {
      const day = withCentury(typed[end])
      if (day !== typed[end]) change(end, day)
    },
  })
  const isBackwards = value.to !== '' && value.to < value.from
  return (
    // With large letters the two fields wrap, or the year would be cut off.
    <div className="flex flex-wrap items-start gap-2 [&_input]:px-3">
      <TextField label="Desde" {...field('from')} />
      <span aria-hidden className="pt-3 text-faint">
        {between}
      </span>
      <TextField
        label="Hasta"
        error={isBackwards ? 'Es anterior al inicio' : undefined}
        {...field('to')}
      />
    </div>
  )
}
