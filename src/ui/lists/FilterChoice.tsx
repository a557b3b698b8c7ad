import { ChevronDown } from 'lucide-react'
import { cx } from '@/ui/cx'
import type { Option } from '@/ui/fields/SelectField'

/** The look of a filter above a list; one that is set stands out. */
export const filterClass = (isSet: boolean) =>
  cx(
    'relative inline-flex min-h-11 max-w-full items-center gap-2 rounded-field border px-3.5 font-medium whitespace-nowrap',
    'transition-colors duration-150 [&>svg]:size-4 [&>svg]:shrink-0',
    isSet ? 'border-accent bg-accent/10' : 'border-line bg-raised text-soft hover:text-ink',
  )

/** A filter that shows its name until something is chosen. "" means no choice. */
export function FilterChoice({
  label,
  allLabel = 'Todos',
  options,
  value,
  onChange,
  className,
}: {
  label: string
  allLabel?: string
  options: readonly Option[]
  value: string
  onChange: (value: string) => void
  className?: string
}) {
  const chosen = options.find((option) => option.value === value)
  return (
    <div
      className={cx(
        filterClass(value !== ''),
        // Safari makes the select as wide as its longest option.
        'overflow-clip outline-offset-2 outline-accent has-focus-visible:outline-2',
        className,
      )}
    >
      <span aria-hidden className="truncate">
        {value === '' ? label : (chosen?.label ?? value)}
      </span>
      <ChevronDown />
      {/* Opens the phone's own picker. The text above shows the choice, so that the filter is no
          wider than that. */}
      <select
        aria-label={label}
        value={value}
        onChange={(event) => onChange(event.target.value)}
        className="absolute inset-0 w-full cursor-pointer bg-panel text-[1rem] text-ink opacity-0"
      >
        <option value="">{allLabel}</option>
        {options.map((option) => (
          <option key={option.value} value={option.value} disabled={option.disabled}>
            {option.label}
          </option>
        ))}
      </select>
    </div>
  )
}
