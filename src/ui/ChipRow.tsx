/*
 * Draws the options as toggle buttons in one sideways scrolling group. The parent owns the choice:
 * a press only scrolls and reports the option's value, and the highlight follows once `value`
 * comes back changed.
 */
import type { ReactNode, Ref } from 'react'
import { cx } from './cx'

/** One choice from a row of chips that scrolls sideways; the chosen one moves to its middle. */
export function ChipRow({
  label,
  options,
  value,
  onChange,
  ref,
}: {
  label: string
  options: readonly { value: string; label: ReactNode }[]
  /**
   * If it equals no option's value, no chip is marked.
   */
  value: string
  onChange: (value: string) => void
  ref?: Ref<HTMLDivElement>
}) {
  return (
    <div
      ref={ref}
      role="group"
      aria-label={label}
      className="no-scrollbar flex gap-2 overflow-x-auto"
    >
      {options.map((option) => (
        <button
          key={option.value}
          type="button"
          aria-pressed={option.value === value}
          onClick={({ currentTarget }) => {
            // `nearest` keeps a row that is already fully in view from moving the page up or down;
            // only the sideways position is centred.
            currentTarget.scrollIntoView({ inline: 'center', block: 'nearest', behavior: 'smooth' })
            onChange(option.value)
          }}
          className={cx(
            'min-h-11 shrink-0 rounded-full border px-4 font-semibold whitespace-nowrap transition-colors duration-150',
            option.value === value
              ? 'border-accent bg-accent text-on-accent'
              : 'border-line bg-raised text-soft hover:text-ink',
          )}
        >
          {option.label}
        </button>
      ))}
    </div>
  )
}
