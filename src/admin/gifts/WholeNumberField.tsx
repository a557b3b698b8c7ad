import type { FieldTexts } from '@/ui/fields/Field'
import { selectText } from '@/ui/fields/selectText'
import { TextField } from '@/ui/fields/TextField'
import { useTypedNumber, wholeNumber } from '@/ui/fields/typedNumber'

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
  const { text, type, finish } = useTypedNumber(String(value ?? ''), {
    onRead: (typed) => onChange(typed.trim() ? wholeNumber(typed) || (empty ?? 0) : empty),
  })
  return (
    <TextField
      {...field}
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

/** What is wrong with an amount that is given away, or a limit. */
export const belowZero = (amount: number) => amount < 0 && 'No puede ser menor que 0'
export const belowOne = (limit: number | null) => limit !== null && limit < 1 && 'Debe ser 1 o más'
