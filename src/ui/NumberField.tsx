/*
 * Shows a whole number in a text input between two step buttons. Both buttons and typing go
 * through one setter, which clamps the number before handing it to `onChange`; the value itself
 * stays with the caller. Typed text is first stripped to its digits, so a minus sign is dropped
 * and an emptied field counts as 0.
 */
import { Minus, Plus } from 'lucide-react'
import { cx } from './cx'
import { Field, type FieldTexts, inputClass } from './Field'
import { IconButton } from './IconButton'

/**
 * `max` is applied last, so it wins if `min` is larger.
 */
const clamp = (value: number, min: number, max: number) => Math.min(max, Math.max(min, value))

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
  // With `min` 1 and `max` 10, typing 25 reports 10, and emptying the field reports 1.
  const set = (next: number) => onChange(clamp(next, min, max))
  return (
    <Field {...{ label, isLabelHidden, hint, error, className }}>
      {(control) => (
        <div className="flex items-center gap-2">
          <IconButton
            label={`Menos: ${label}`}
            icon={<Minus />}
            disabled={disabled || value <= min}
            onClick={() => set(value - 1)}
          />
          <input
            {...control}
            type="text"
            inputMode="numeric"
            disabled={disabled}
            value={String(value)}
            onChange={(event) => set(Number(event.target.value.replace(/\D/g, '')))}
            className={cx(inputClass, 'max-w-24 px-2 text-center font-semibold')}
          />
          <IconButton
            label={`Más: ${label}`}
            icon={<Plus />}
            disabled={disabled || value >= max}
            onClick={() => set(value + 1)}
          />
        </div>
      )}
    </Field>
  )
}
