import type { ComponentProps } from 'react'
import { cx } from '@/ui/cx'
import { Field, type FieldTexts, inputClass } from '@/ui/fields/Field'

/** An invisible copy of the text, in the field's place and with its spacing. */
const COPY = cx(
  "after:invisible after:[grid-area:1/1] after:wrap-anywhere after:whitespace-pre-wrap after:content-[attr(data-text)_'_']",
  'after:max-h-[calc(5lh+1.5rem)] after:overflow-hidden after:border after:px-4 after:py-[0.6875rem]',
)

/** A text field with one line at first, which grows with its text up to five. */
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
  /** Called by Enter. With the shift key, Enter begins a new line. */
  onEnter: () => void
} & Omit<ComponentProps<'textarea'>, 'value' | 'onChange'>) {
  return (
    <Field {...{ label, isLabelHidden, hint, className }}>
      {(control) => (
        // An invisible copy of the text gives the height: not every browser lets the field grow.
        <div data-text={value} className={cx('grid text-[1rem]', COPY)}>
          <textarea
            rows={1}
            {...props}
            {...control}
            value={value}
            onChange={(event) => onChange(event.target.value)}
            onKeyDown={(event) => {
              // Enter also ends the composition of a word.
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
