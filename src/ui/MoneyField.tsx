import type { ComponentProps, ReactNode } from 'react'
import { cleanAmount } from './cleanAmount'
import { cx } from './cx'
import { Field, type FieldTexts, inputClass } from './Field'

export interface MoneyFieldProps
  extends FieldTexts, Pick<ComponentProps<'input'>, 'required' | 'pattern' | 'title'> {
  /** The amount as text with a decimal point ("25.5"), ready for the wire. */
  value: string
  onChange: (value: string) => void
  /** The currency's sign, after the amount: "🔥", "Bs", "$". */
  sign: ReactNode
  /** A quiet text on the right: what is available, the equivalent. */
  aside?: ReactNode
  /** A control for the field, such as one that fills it in, on the right of its label. */
  labelEnd?: ReactNode
  decimals?: number
  name?: string
  placeholder?: string
  autoFocus?: boolean
  disabled?: boolean
  className?: string
}

/** An amount of money. It takes a comma or a point and always shows a comma. */
export function MoneyField({
  label,
  isLabelHidden,
  hint,
  error,
  labelEnd,
  className,
  value,
  onChange,
  sign,
  aside,
  decimals = 2,
  placeholder = '0,00',
  ...props
}: MoneyFieldProps) {
  return (
    <Field {...{ label, isLabelHidden, hint, error, labelEnd, className }}>
      {(control) => (
        <div
          className={cx(
            inputClass,
            'flex items-center gap-2 focus-within:border-accent has-aria-invalid:border-bad',
          )}
        >
          <input
            {...props}
            {...control}
            type="text"
            inputMode={decimals > 0 ? 'decimal' : 'numeric'}
            autoComplete="off"
            placeholder={placeholder}
            value={value.replace('.', ',')}
            onChange={(event) => onChange(cleanAmount(event.target.value, decimals))}
            className="min-h-14 min-w-0 flex-1 bg-transparent text-[1.625rem] font-bold outline-none placeholder:font-medium"
          />
          <span className="text-section text-soft">{sign}</span>
          {aside && <span className="text-right text-note text-faint">{aside}</span>}
        </div>
      )}
    </Field>
  )
}
