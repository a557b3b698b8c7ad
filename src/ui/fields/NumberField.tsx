import { Minus, Plus } from 'lucide-react'
import { useState } from 'react'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { Field, type FieldTexts, inputClass } from './Field'

const clamp = (value: number, min: number, max: number) => Math.min(max, Math.max(min, value))

const withoutGroups = (typed: string) => typed.replace(/[.,](?=\d{3}(?!\d))/g, '')

/** The whole number in a typed text: 1250 for "1.250", 2 for "2.7", 0 for none. */
export const wholeNumber = (typed: string) => Number.parseInt(withoutGroups(typed), 10) || 0

/** Whether `wholeNumber` would leave something out: true for "2,5". */
export const hasFraction = (typed: string) => /[.,]\d*[1-9]/.test(withoutGroups(typed))

/** For a field in which a fraction stands: Enter sends the form while it does. */
export const fractionError = (typed: string, value: number) =>
  hasFraction(typed) && `Sin decimales: cuenta como ${value}`

interface NumberFieldProps extends FieldTexts {
  value: number
  onChange: (value: number) => void
  min?: number
  max?: number
  disabled?: boolean
  className?: string
}

/** A whole number that is counted up and down, or typed. */
export function NumberField({
  value,
  onChange,
  min = 0,
  max = Number.MAX_SAFE_INTEGER,
  disabled = false,
  label,
  isLabelHidden,
  hint,
  error,
  className,
}: NumberFieldProps) {
  // While typing, the field keeps what was typed: an emptied one would else jump to its minimum.
  const [typed, setTyped] = useState<string | null>(null)
  const set = (next: number) => onChange(clamp(next, min, max))
  const step = (by: number) => {
    setTyped(null)
    set(value + by)
  }
  return (
    <Field
      {...{ label, isLabelHidden, hint, className }}
      error={fractionError(typed ?? '', value) || error}
    >
      {(control) => (
        <div className="flex items-center gap-2">
          <IconButton
            label={`Menos: ${label}`}
            icon={<Minus />}
            disabled={disabled || value <= min}
            onClick={() => step(-1)}
          />
          <input
            {...control}
            type="text"
            inputMode="numeric"
            disabled={disabled}
            value={typed ?? String(value)}
            onChange={(event) => {
              setTyped(event.target.value)
              set(wholeNumber(event.target.value))
            }}
            onBlur={() => setTyped(null)}
            className={cx(inputClass, 'max-w-24 px-2 text-center font-semibold')}
          />
          <IconButton
            label={`Más: ${label}`}
            icon={<Plus />}
            disabled={disabled || value >= max}
            onClick={() => step(1)}
          />
        </div>
      )}
    </Field>
  )
}
