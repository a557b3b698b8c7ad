import { type ChangeEvent, type FocusEventHandler, type ReactNode, useState } from 'react'
import { cx } from '@/ui/cx'
import { toast } from '@/ui/overlays/toast'
import { amountKeys, cleanAmount, groupAmount } from './cleanAmount'
import { Field, type FieldTexts, inputClass } from './Field'

export interface MoneyFieldProps extends FieldTexts {
  /** The amount as text with a decimal point ("25.5"), as the back end takes it. */
  value: string
  onChange: (value: string) => void
  /**
   * For an amount whose meaning depends on another field, such as a unit chosen later. The value is
   * then the typed text, and this function reads the amount in it.
   */
  read?: (typed: string) => string
  /** The currency's sign, after the amount: "🔥", "Bs", "$". */
  sign?: ReactNode
  /** A quiet text on the right, such as the balance or the equivalent. */
  aside?: ReactNode
  /** A control on the right of the label, such as a button that fills the field in. */
  labelEnd?: ReactNode
  /**
   * For one of many fields in a column: low, with its digits on the right and `aside` below them.
   */
  isCompact?: boolean
  decimals?: number
  required?: boolean
  /** While it is set, the browser refuses to send the form, and shows this text. */
  refusal?: string
  name?: string
  title?: string
  placeholder?: string
  autoFocus?: boolean
  /** `selectText`, where an amount is mostly typed anew and not corrected. */
  onFocus?: FocusEventHandler<HTMLInputElement>
  disabled?: boolean
  className?: string
}

interface Typing {
  text: string
  amount: string
  /** The comma of an amount that is being corrected stays one: "12,507" isn't twelve thousand. */
  keepsComma: boolean
}

/**
 * Removes the field's own thousands points with the first correction, so that the text is read as
 * it looks: "1.250" without its last digit is "125", not 1,25.
 */
function dropPoints(input: HTMLInputElement): void {
  const caret = input.value.slice(0, input.selectionStart ?? undefined).replaceAll('.', '').length
  input.value = input.value.replaceAll('.', '')
  input.setSelectionRange(caret, caret)
}

/** An amount of money. It stays as typed until the field is left, which shows what was read. */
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
  // If the screen has set another amount meanwhile, that one shows in place of the typed text.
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
    // Without this notice, 3,5 kilos would silently become 3.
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
