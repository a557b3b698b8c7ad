import type { ComponentProps } from 'react'
import { fractionError } from '@/ui/fields/NumberField'
import { TextField } from '@/ui/fields/TextField'
import { useTypedAmount } from './useTypedAmount'

/** A stake or a limit. `onChange` gets 0 for a text without a number. */
export function WholeAmountField({
  value,
  onChange,
  ...field
}: Omit<ComponentProps<typeof TextField>, 'value' | 'onChange'> & {
  value: number
  onChange: (amount: number) => void
}) {
  const { text, type, endTyping } = useTypedAmount(String(value), onChange)
  return (
    <TextField
      {...field}
      error={fractionError(text, value) || field.error}
      inputMode="numeric"
      value={text}
      onChange={type}
      onBlur={endTyping}
    />
  )
}
