import type { ComponentProps } from 'react'
import { cx } from '@/ui/cx'
import { Field, type FieldTexts, inputClass } from '@/ui/fields/Field'

/** The copy of the text, in the field's own cell and with its distances. */
const COPY = cx(
  "after:invisible after:[grid-area:1/1] after:wrap-anywhere after:whitespace-pre-wrap after:content-[attr(data-text)_'_']",
  'after:max-h-[calc(5lh+1.5rem)] after:overflow-hidden after:border after:px-4 after:py-[0.6875rem]',
)

/** A text field that begins with one line, and grows with its text up to five. */
export function GrowingField({
  label,
  isLabelHidden,
  hint,
  className,
  value,
  onChange,
  onEnter,
  ...props
}: Omit<FieldTexts, 'error' | 'doubt'> & {
  value: string
  onChange: (value: string) => void
  /** Enter alone; with the shift key it begins a new line. */
  onEnter: () => void
} & Omit<ComponentProps<'textarea'>, 'value' | 'onChange'>) {
  return (
    <Field {...{ label, isLabelHidden, hint, className }}>
      {(control) => (
        // An unseen copy of the text gives the height: not every browser lets the field do so.
        <div data-text={value} className={cx('grid text-[1rem]', COPY)}>
          <textarea
            rows={1}
            {...props}
            {...control}
            value={value}
            onChange={(event) => onChange(event.target.value)}
            onKeyDown={(event) => {
              // Enter also ends a word that is being composed.
              if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return
              event.preventDefault()
              onEnter()
            }}
            className={cx(
              inputClass,
              'resize-none py-[0.6875rem] [grid-area:1/1] placeholder:whitespace-nowrap',
            )}
          />
        </div>
      )}
    </Field>
  )
}
