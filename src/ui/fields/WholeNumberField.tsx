import type { ComponentProps } from 'react'
import { selectText } from './selectText'
import { TextField } from './TextField'
import { fractionError, useTypedNumber, wholeNumber } from './typedNumber'

/** A typed whole number, such as a stake. An emptied field gives `empty`. */
export function WholeNumberField<Empty extends number | null>({
  value,
  onChange,
  empty,
  ...field
}: Omit<ComponentProps<typeof TextField>, 'value' | 'onChange'> & {
  value: number | Empty
  onChange: (value: number | Empty) => void
  /** The value of an empty field. It also stands in for a typed 0, where that isn't allowed. */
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
      // Selected on focus: a digit typed before an existing 0 would make it ten times as much.
      onFocus={selectText}
      onBlur={finish}
    />
  )
}
