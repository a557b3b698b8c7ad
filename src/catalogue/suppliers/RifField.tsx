/*
 * Edits a RIF as a letter select beside a number field, and holds no state of its own. Either
 * input passes on a copy of the whole RIF with its own part replaced. The number is shown with a
 * dash before its last digit, but the caller gets digits alone: "12345678-9" arrives as
 * "123456789".
 */
import { digitsOf } from '@/core/typedNumbers'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { type Rif, RIF_LETTERS, typingForm } from './rif'

const LETTERS = RIF_LETTERS.map((letter) => ({ value: letter, label: letter }))

export function RifField({
  value,
  onChange,
  placeholder,
  doubt,
}: {
  value: Rif
  onChange: (rif: Rif) => void
  placeholder: string
  doubt?: string | false
}) {
  return (
    <div className="grid grid-cols-[5rem_1fr] gap-2">
      <SelectField
        label="Letra del RIF"
        isLabelHidden
        options={LETTERS}
        value={value.letter}
        onChange={(letter) => onChange({ ...value, letter })}
      />
      <TextField
        label="Número del RIF"
        isLabelHidden
        inputMode="numeric"
        autoComplete="off"
        placeholder={placeholder}
        doubt={doubt}
        value={typingForm(value.digits)}
        onChange={(typed) => onChange({ ...value, digits: digitsOf(typed) })}
      />
    </div>
  )
}
