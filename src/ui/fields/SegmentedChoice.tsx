/*
 * Shows options side by side as native radio buttons within a fieldset, so the browser itself
 * handles the arrow keys and the single choice. The caller holds the chosen value: a press only
 * reports through `onChange`, and the mark moves once `value` comes back changed.
 */
import { type ReactNode, useId } from 'react'
import { cx } from '@/ui/cx'
import { unseenFieldBesideWords } from './unseenField'

/** One choice among a few options that are all in sight. */
export function SegmentedChoice<Value extends string>({
  label,
  isLabelHidden = false,
  options,
  value,
  onChange,
  disabled,
  className,
}: {
  label: string
  isLabelHidden?: boolean
  /**
   * Each `value` is also the React key, so no two options may share one.
   */
  options: readonly { value: Value; label: ReactNode; disabled?: boolean }[]
  /**
   * With null no radio is checked, since no option's value equals it.
   */
  value: Value | null
  onChange: (value: Value) => void
  disabled?: boolean
  className?: string
}) {
  // Radios with the same name exclude each other. An id per instance keeps two choices on one page
  // apart.
  const name = useId()
  // `disabled` on the fieldset blocks all its radios at once, while an option's own `disabled`
  // blocks just that one.
  return (
    <fieldset className={cx('grid min-w-0 content-start gap-1.5', className)} disabled={disabled}>
      <legend className={isLabelHidden ? 'sr-only' : 'mb-1.5 text-note font-medium text-soft'}>
        {label}
      </legend>
      <div className="flex flex-wrap rounded-[1.7rem] border border-line bg-raised p-1">
        {options.map((option) => (
          <label
            key={option.value}
            className={cx(
              'relative flex min-h-11 flex-1 items-center justify-center gap-2 rounded-full border border-transparent px-3 text-center font-semibold text-soft transition-colors duration-150',
              'has-checked:border-line has-checked:bg-panel has-checked:text-ink',
              'has-focus-visible:outline-2 has-focus-visible:outline-accent has-disabled:opacity-50',
            )}
          >
            <input
              className={unseenFieldBesideWords}
              type="radio"
              name={name}
              value={option.value}
              checked={option.value === value}
              disabled={option.disabled}
              onChange={() => onChange(option.value)}
            />
            {option.label}
          </label>
        ))}
      </div>
    </fieldset>
  )
}
