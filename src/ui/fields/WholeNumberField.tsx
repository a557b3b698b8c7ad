import type { ComponentProps } from 'react'
import { selectText } from './selectText'
import { TextField } from './TextField'
import { fractionError, useTypedNumber, wholeNumber } from './typedNumber'

/** A typed whole number, as a stake, or what an emptied field stands for. */
export function WholeNumberField<Empty extends number | null>({
  value,
  onChange,
  empty,
  ...field
}: Omit<ComponentProps<typeof TextField>, 'value' | 'onChange'> & {
  value: number | Empty
  onChange: (value: number | Empty) => void
  /** Counts while nothing is typed, or a 0 where that can't be. */
  empty: Empty
}) {
  const { text, type, finish } = useTypedNumber(String(value ?? ''), {
    onRead: (typed) => onChange(typed.trim() ? wholeNumber(typed) || (empty ?? 0) : empty),
  })
  return (
    <TextField
      {...field}
      error={fractionError(text, value ?? 0) || field.error}
      inputMode="numeric"
      autoComplete="off"
      value={text}
      onChange={type}
      // A digit typed before the 0 that stands there would make ten times as much of it.
      onFocus={selectText}
      onBlur={finish}
    />
  )
}
