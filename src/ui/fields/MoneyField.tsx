import { type ChangeEvent, type FocusEventHandler, type ReactNode, useState } from 'react'
import { cx } from '@/ui/cx'
import { toast } from '@/ui/overlays/toast'
import { amountKeys, cleanAmount, groupAmount } from './cleanAmount'
import { Field, type FieldTexts, inputClass } from './Field'

export interface MoneyFieldProps extends FieldTexts {
  /** The amount as text with a decimal point ("25.5"), ready for the wire. */
  value: string
  onChange: (value: string) => void
  /**
   * For an amount whose meaning another field changes, such as a unit that is chosen later: the
   * value is then the text as it was typed, and this gives the amount in it.
   */
  read?: (typed: string) => string
  /** The currency's sign, after the amount: "🔥", "Bs", "$". */
  sign?: ReactNode
  /** A quiet text on the right: what is available, the equivalent. */
  aside?: ReactNode
  /** A control for the field, such as one that fills it in, on the right of its label. */
  labelEnd?: ReactNode
  /** One of many in a column: low, its digits to the right, and `aside` below them. */
  isCompact?: boolean
  decimals?: number
  required?: boolean
  /** While there is one, the browser refuses the form around the field with this text. */
  refusal?: string
  name?: string
  title?: string
  placeholder?: string
  autoFocus?: boolean
  /** `selectText`, where an amount is typed anew rather than corrected. */
  onFocus?: FocusEventHandler<HTMLInputElement>
  disabled?: boolean
  className?: string
}

interface Typing {
  text: string
  amount: string
  /** It corrects an amount whose comma the field has written: "12,507" isn't twelve thousand then. */
  keepsComma: boolean
}

/**
 * The field's own grouping goes with the first correction, so that what stands is what is read:
 * "1.250" less its last digit is "125", not 1,25.
 */
function dropPoints(input: HTMLInputElement): void {
  const caret = input.value.slice(0, input.selectionStart ?? undefined).replaceAll('.', '').length
  input.value = input.value.replaceAll('.', '')
  input.setSelectionRange(caret, caret)
}

/** An amount of money. It keeps the text as it is typed, and shows what it has read once left. */
export function MoneyField({
  label,
  isLabelHidden,
  hint,
  doubt,
  error,
  labelEnd,
  className,
  value,
  onChange,
  read,
  sign,
  aside,
  isCompact = false,
  decimals = 2,
  placeholder = '0,00',
  refusal = '',
  ...props
}: MoneyFieldProps) {
  const [typing, setTyping] = useState<Typing | null>(null)
  const held = read ? read(value) : value
  // An amount that the screen has set meanwhile takes the place of what was typed.
  const isTyped =
    typing !== null && Number.parseFloat(typing.amount || '-1') === Number.parseFloat(held || '-1')

  const type = ({ target, nativeEvent }: ChangeEvent<HTMLInputElement>) => {
    const { inputType, data } = nativeEvent as Partial<InputEvent>
    const isSmallEdit = inputType?.startsWith('delete') || /^[\d,]$/.test(data ?? '')
    if (!isTyped && isSmallEdit) dropPoints(target)
    const text = amountKeys(target.value)
    const keepsComma =
      isSmallEdit &&
      text.includes(',') &&
      (isTyped ? typing.keepsComma : groupAmount(held).includes(','))
    const amount = read ? read(text) : cleanAmount(text, decimals, keepsComma ? '' : undefined)
    setTyping({ text, amount, keepsComma })
    onChange(read ? text : amount)
  }

  const leave = () => {
    // Three and a half kilos would quietly be three.
    if (isTyped && !read && decimals === 0 && Number(cleanAmount(typing.text)) % 1 > 0) {
      toast.error(`Solo enteros: quedó en ${groupAmount(typing.amount)}`)
    }
    setTyping(null)
  }

  return (
    <Field {...{ label, isLabelHidden, hint, doubt, error, labelEnd, className }}>
      {(control) => (
        <div
          className={cx(
            inputClass,
            'relative flex items-center gap-2 focus-within:border-accent has-aria-invalid:border-bad has-disabled:opacity-60',
            !sign && 'px-3!',
          )}
        >
          <input
            {...props}
            {...control}
            type="text"
            inputMode={decimals > 0 ? 'decimal' : 'numeric'}
            autoComplete="off"
            placeholder={placeholder}
            ref={(input) => input?.setCustomValidity(refusal)}
            value={isTyped ? typing.text : groupAmount(held)}
            onChange={type}
            onBlur={leave}
            className={cx(
              'min-w-0 flex-1 bg-transparent font-bold outline-none placeholder:font-medium',
              isCompact ? 'h-11.5 w-0 text-right text-section' : 'min-h-14 text-[1.625rem]',
              isCompact && Boolean(aside) && 'pb-3.5',
            )}
          />
          {sign && (
            <span className={cx('text-soft', isCompact ? 'min-w-4 text-note' : 'text-section')}>
              {sign}
            </span>
          )}
          {aside && (
            <span
              className={cx(
                'text-right text-note text-faint',
                isCompact && 'pointer-events-none absolute bottom-0.5 whitespace-nowrap',
                isCompact && (sign ? 'right-10' : 'right-3'),
              )}
            >
              {aside}
            </span>
          )}
        </div>
      )}
    </Field>
  )
}
