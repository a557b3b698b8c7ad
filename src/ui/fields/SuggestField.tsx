import { Autocomplete as Base } from '@base-ui/react/autocomplete'
import { X } from 'lucide-react'
import type { ReactNode } from 'react'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { Spinner } from '@/ui/Spinner'
import { Field, type FieldTexts, inputClass } from './Field'
import { selectText } from './selectText'

export interface SuggestFieldProps<Item> extends FieldTexts {
  value: string
  /** Gets typed text; a chosen suggestion goes to `onChoose` instead. */
  onChange: (value: string) => void
  /** The items that match the text, found by the caller. */
  suggestions: readonly Item[]
  keyOf: (item: Item) => string | number
  renderSuggestion: (item: Item) => ReactNode
  onChoose: (item: Item) => void
  /** Whether the list may show; it does if it has any items. */
  isOpen: boolean
  onOpenChange: (isOpen: boolean) => void
  isLoading?: boolean
  placeholder?: string
  autoCapitalize?: 'none'
  /** A sign before the text. */
  start?: ReactNode
  /** A control for the field, on the right of its label. */
  labelEnd?: ReactNode
  /** Selects the text on focus, so that the first key replaces it. */
  selectsOnFocus?: boolean
  /** A line above the suggestions, with a button that closes them. */
  heading?: { text: string; closeLabel: string; onClose: () => void }
  /** Shown in an open list without suggestions. */
  noneText?: string
  className?: string
}

/** A text field with suggestions below it, chosen by touch or with the arrow keys. */
export function SuggestField<Item>({
  value,
  onChange,
  suggestions,
  keyOf,
  renderSuggestion,
  onChoose,
  isOpen,
  onOpenChange,
  isLoading = false,
  placeholder,
  autoCapitalize,
  start,
  labelEnd,
  selectsOnFocus = false,
  heading,
  noneText,
  label,
  isLabelHidden,
  hint,
  doubt,
  error,
  className,
}: SuggestFieldProps<Item>) {
  const shows = isOpen && (suggestions.length > 0 || noneText !== undefined)
  return (
    <Field {...{ label, isLabelHidden, hint, doubt, error, labelEnd, className }}>
      {(control) => (
        <Base.Root
          mode="none"
          items={suggestions}
          value={value}
          onValueChange={(next, { reason }) => reason !== 'item-press' && onChange(next)}
          open={shows}
          onOpenChange={onOpenChange}
        >
          <div className="relative grid items-center">
            {start && <span className="pointer-events-none absolute left-4 flex">{start}</span>}
            <Base.Input
              {...control}
              autoComplete="off"
              placeholder={placeholder}
              autoCapitalize={autoCapitalize}
              onFocus={(event) => {
                if (selectsOnFocus) selectText(event)
                onOpenChange(true)
              }}
              // Suggestions that come after the field was left would open over the next fields.
              onBlur={() => shows || onOpenChange(false)}
              className={cx(inputClass, isLoading && 'pr-11', Boolean(start) && 'pl-10')}
            />
            {isLoading && <Spinner className="absolute right-3.5 text-faint" />}
          </div>
          <Base.Portal>
            <Base.Positioner sideOffset={6} className="z-50">
              <Base.Popup className="w-(--anchor-width) rounded-field border border-line bg-panel shadow-2xl">
                {heading && (
                  <div className="flex items-center justify-between border-b border-line pl-4 text-note font-semibold text-soft">
                    {heading.text}
                    <IconButton
                      isPlain
                      label={heading.closeLabel}
                      icon={<X />}
                      onClick={heading.onClose}
                    />
                  </div>
                )}
                {suggestions.length === 0 && <p className="px-4 pt-3 text-soft">{noneText}</p>}
                <Base.List className="max-h-[min(20rem,var(--available-height))] overflow-y-auto overscroll-contain p-1.5 outline-none">
                  {(item: Item) => (
                    <Base.Item
                      key={keyOf(item)}
                      value={item}
                      onClick={() => onChoose(item)}
                      className="min-h-11 cursor-pointer rounded-lg px-3 py-2 outline-none data-highlighted:bg-raised"
                    >
                      {renderSuggestion(item)}
                    </Base.Item>
                  )}
                </Base.List>
              </Base.Popup>
            </Base.Positioner>
          </Base.Portal>
        </Base.Root>
      )}
    </Field>
  )
}
