/*
 * Puts a typed number between two step buttons, inside the shared `Field` frame. Typing goes
 * through `useTypedNumber` and presses go through `step`, but both end in `set`, which clamps
 * before it calls `onChange`. The caller holds the number itself, and this component keeps only
 * what the display needs.
 */
import { useState } from 'react'
import { cx } from '@/ui/cx'
import { Field, type FieldTexts, inputClass } from './Field'
import { StepButton } from './StepButton'
import { fractionError, useTypedNumber, wholeNumber } from './typedNumber'

/**
 * With 0 to 10, 12 becomes 10 and -3 becomes 0. If `min` exceeds `max`, `max` wins, being applied
 * last.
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

/** A whole number with buttons for more and less, which can also be typed. */
export function NumberField({
  value,
  onChange,
  min = 0,
  max = Number.MAX_SAFE_INTEGER,
  disabled = false,
  label,
  isLabelHidden,
  hint,
  doubt,
  error,
  className,
}: NumberFieldProps) {
  const set = (next: number) => onChange(clamp(next, min, max))
  const { text, type, finish, drop } = useTypedNumber(String(value), {
    onRead: (typed) => set(wholeNumber(typed)),
  })
  // Stays true after the first press. Until then the status line is empty, so typing alone isn't
  // announced.
  const [isStepped, setIsStepped] = useState(false)
  // Counts from `value`, not from the text in the box.
  const step = (by: number) => {
    setIsStepped(true)
    drop()
    set(value + by)
  }
  // A message from `fractionError` takes precedence over the caller's `error`. It is given the
  // clamped number, the same one that `set` would report.
  return (
    <Field
      {...{ label, isLabelHidden, hint, doubt, className }}
      error={fractionError(text, clamp(wholeNumber(text), min, max)) || error}
    >
      {(control) => (
        <div className="flex items-center gap-2">
          <StepButton
            by={-1}
            label={label}
            disabled={disabled || value <= min}
            onClick={() => step(-1)}
          />
          <input
            {...control}
            type="text"
            inputMode="numeric"
            disabled={disabled}
            value={text}
            onChange={(event) => type(event.target.value)}
            onBlur={finish}
            className={cx(inputClass, 'max-w-24 px-2 text-center font-semibold')}
          />
          <StepButton
            by={1}
            label={label}
            disabled={disabled || value >= max}
            onClick={() => step(1)}
          />
          {/* Says the new number to screen readers: the focus stays on the button. */}
          <span role="status" className="sr-only">
            {isStepped && value}
          </span>
        </div>
      )}
    </Field>
  )
}
