/*
 * Keeps the typed text apart from the amount: what is read from the text passes through
 * `wholeNumber` to `onChange`, and leaving the field calls `finish`. An error about a fraction
 * takes precedence over the caller's own `error`.
 */
import type { ComponentProps } from 'react'
import { TextField } from '@/ui/fields/TextField'
import { fractionError, useTypedNumber, wholeNumber } from '@/ui/fields/typedNumber'

/** A stake or a limit. `onChange` gets 0 for a text without a number. */
export function WholeAmountField({
  value,
  onChange,
  ...field
}: Omit<ComponentProps<typeof TextField>, 'value' | 'onChange'> & {
  value: number
  onChange: (amount: number) => void
}) {
  const { text, type, finish } = useTypedNumber(String(value), {
    onRead: (typed) => onChange(wholeNumber(typed)),
  })
  return (
    <TextField
      {...field}
      error={fractionError(text, value) || field.error}
      inputMode="numeric"
      value={text}
      onChange={type}
      onBlur={finish}
    />
  )
}
