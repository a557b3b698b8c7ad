import { useState } from 'react'
import type { FieldTexts } from '@/ui/fields/Field'
import { wholeNumber } from '@/ui/fields/NumberField'
import { selectText } from '@/ui/fields/selectText'
import { TextField } from '@/ui/fields/TextField'

/** A typed whole number, or what an emptied field stands for. */
export function WholeNumberField<Empty extends number | null>({
  value,
  onChange,
  empty,
  ...field
}: FieldTexts & {
  value: number | Empty
  onChange: (value: number | Empty) => void
  /** Counts while nothing is typed. */
  empty: Empty
  placeholder?: string
}) {
  // Until the field is left it keeps what was typed: the value of an emptied one would get in the way.
  const [typed, setTyped] = useState<string | null>(null)
  return (
    <TextField
      {...field}
      inputMode="numeric"
      autoComplete="off"
      value={typed ?? String(value ?? '')}
      onChange={(text) => {
        setTyped(text)
        onChange(text.trim() ? wholeNumber(text) || (empty ?? 0) : empty)
      }}
      // A digit typed before the 0 that stands there would make ten times as much of it.
      onFocus={selectText}
      onBlur={() => setTyped(null)}
    />
  )
}

/** What is wrong with an amount that is given away, or a limit. */
export const belowZero = (amount: number) => amount < 0 && 'No puede ser menor que 0'
export const belowOne = (limit: number | null) => limit !== null && limit < 1 && 'Debe ser 1 o más'
