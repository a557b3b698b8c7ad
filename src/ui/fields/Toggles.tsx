import { Check } from 'lucide-react'
import type { ReactNode } from 'react'
import { cx } from '@/ui/cx'

interface ToggleProps {
  label: ReactNode
  hint?: ReactNode
  checked: boolean
  onChange: (checked: boolean) => void
  disabled?: boolean
  className?: string
}

const Texts = ({ label, hint }: Pick<ToggleProps, 'label' | 'hint'>) => (
  <span className="min-w-0 flex-1">
    {label}
    {hint && <span className="block text-note text-faint">{hint}</span>}
  </span>
)

// Each label is `relative`, so that its hidden field scrolls along: a keyboard would tick what nobody sees.

/** On or off, at once. */
export function Switch({ label, hint, checked, onChange, disabled, className }: ToggleProps) {
  return (
    <label
      className={cx(
        'relative flex min-h-11 items-center gap-3',
        disabled && 'opacity-60',
        className,
      )}
    >
      <Texts {...{ label, hint }} />
      <input
        type="checkbox"
        role="switch"
        checked={checked}
        disabled={disabled}
        onChange={(event) => onChange(event.target.checked)}
        className="peer sr-only"
      />
      <span
        aria-hidden
        className={cx(
          'h-7 w-12 shrink-0 rounded-full border border-line bg-raised p-0.5 transition-colors duration-150',
          'peer-checked:border-accent peer-checked:bg-accent peer-focus-visible:outline-2 peer-focus-visible:outline-offset-2 peer-focus-visible:outline-accent',
          'after:block after:size-5.5 after:rounded-full after:bg-faint after:transition-[translate,background] after:duration-150',
          'peer-checked:after:translate-x-5 peer-checked:after:bg-on-accent',
        )}
      />
    </label>
  )
}

/** A choice that counts once the form is sent. */
export function Checkbox({
  label,
  hint,
  checked,
  onChange,
  disabled,
  isInvalid,
  className,
}: ToggleProps & { isInvalid?: boolean }) {
  return (
    <label
      className={cx(
        'relative flex min-h-11 items-center gap-3',
        disabled && 'opacity-60',
        className,
      )}
    >
      <input
        type="checkbox"
        checked={checked}
        disabled={disabled}
        aria-invalid={isInvalid || undefined}
        onChange={(event) => onChange(event.target.checked)}
        className="peer sr-only"
      />
      <span
        aria-hidden
        className={cx(
          'grid size-6 shrink-0 place-items-center rounded-lg border border-line bg-raised text-transparent peer-aria-invalid:border-bad',
          'peer-checked:border-accent peer-checked:bg-accent peer-checked:text-on-accent',
          'peer-focus-visible:outline-2 peer-focus-visible:outline-offset-2 peer-focus-visible:outline-accent',
        )}
      >
        <Check className="size-4" strokeWidth={3} />
      </span>
      <Texts {...{ label, hint }} />
    </label>
  )
}
