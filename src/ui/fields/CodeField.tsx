import { cx } from '@/ui/cx'
import { Field, type FieldTexts, inputClass } from './Field'

interface CodeFieldProps extends FieldTexts {
  value: string
  onChange: (digits: string) => void
  length?: number
  name?: string
  placeholder?: string
  autoFocus?: boolean
  disabled?: boolean
  /** For a code that is sent by message: phones offer the one just received. */
  isOneTimeCode?: boolean
  className?: string
}

/** A code of digits, such as a one-time code or the code of a room. */
export function CodeField({
  value,
  onChange,
  length = 6,
  placeholder = '0'.repeat(length),
  isOneTimeCode = false,
  label,
  isLabelHidden,
  hint,
  doubt,
  error,
  className,
  ...props
}: CodeFieldProps) {
  return (
    <Field {...{ label, isLabelHidden, hint, doubt, error, className }}>
      {(control) => (
        <input
          {...props}
          {...control}
          type="text"
          inputMode="numeric"
          autoComplete={isOneTimeCode ? 'one-time-code' : 'off'}
          placeholder={placeholder}
          value={value}
          onChange={(event) => onChange(event.target.value.replace(/\D/g, '').slice(0, length))}
          className={cx(
            inputClass,
            'text-section tracking-[0.35em]',
            // A placeholder of words looks like that of any other field.
            /\D/.test(placeholder) &&
              'placeholder:text-[1rem] placeholder:font-normal placeholder:tracking-normal',
          )}
        />
      )}
    </Field>
  )
}
