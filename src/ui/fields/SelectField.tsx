import { ChevronDown } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { cx } from '@/ui/cx'
import { Field, type FieldTexts, inputClass } from './Field'

export interface Option<Value extends string = string> {
  value: Value
  label: string
  disabled?: boolean
  /** The option's colour in the open list, in browsers that show it. */
  className?: string
}

type OwnProps<Value extends string> = FieldTexts & {
  value: Value
  onChange: (value: Value) => void
  options: readonly Option<Value>[]
  /** The text for "nothing chosen yet". */
  placeholder?: string
  /** A control for the field, on the right of its label. */
  labelEnd?: ReactNode
  className?: string
}

/** A choice from a list, which opens in the phone's own picker. */
export function SelectField<Value extends string>({
  id,
  label,
  isLabelHidden,
  hint,
  doubt,
  error,
  className,
  value,
  onChange,
  options,
  placeholder,
  labelEnd,
  ...props
}: OwnProps<Value> & Omit<ComponentProps<'select'>, keyof OwnProps<Value>>) {
  return (
    <Field {...{ id, label, isLabelHidden, hint, doubt, error, labelEnd, className }}>
      {(control) => (
        <div className="relative grid items-center">
          <select
            {...props}
            {...control}
            value={value}
            onChange={(event) => onChange(event.target.value as Value)}
            // A fixed width: otherwise the browser measures all options, which may be thousands.
            className={cx(inputClass, 'field-sizing-content appearance-none truncate pr-10')}
          >
            {placeholder !== undefined && <option value="">{placeholder}</option>}
            {options.map((option) => (
              <option
                key={option.value}
                value={option.value}
                disabled={option.disabled}
                className={option.className}
              >
                {option.label}
              </option>
            ))}
          </select>
          <ChevronDown className="pointer-events-none absolute right-3 size-5 text-faint" />
        </div>
      )}
    </Field>
  )
}
