import { type ComponentProps, useState } from 'react'
import { wholeNumber } from '@/ui/NumberField'
import { TextField } from '@/ui/TextField'

/** A stake or a limit. `onChange` gets 0 for a text without a number. */
export function WholeAmountField({
  value,
  onChange,
  ...field
}: Omit<ComponentProps<typeof TextField>, 'value' | 'onChange'> & {
  value: number
  onChange: (amount: number) => void
}) {
  // What an emptied field counts as shows only once it is left, or a typed 50 would become 150.
  const [typed, setTyped] = useState<string | null>(null)
  return (
    <TextField
      {...field}
      inputMode="numeric"
      value={typed ?? String(value)}
      onChange={(text) => {
        setTyped(text)
        onChange(wholeNumber(text))
      }}
      onBlur={() => setTyped(null)}
    />
  )
}
