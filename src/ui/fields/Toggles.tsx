/*
 * Draws on/off controls around real checkbox inputs. `Switch` and `Checkbox` keep no state: each
 * hands the input's new value to `onChange` and shows whatever `checked` the caller passes next.
 * The input lies unseen over its drawing, which takes its colours from the input's state through
 * `has-` classes, and the surrounding label makes a press on the text count too. `SavedCheckbox`
 * wraps `Checkbox` and adds the state of a press whose save is still under way.
 */
import { Check } from 'lucide-react'
import { type ReactNode, useRef, useState } from 'react'
import { cx } from '@/ui/cx'
import { unseenField } from './unseenField'

interface ToggleProps {
  label: ReactNode
  hint?: ReactNode
  checked: boolean
  onChange: (checked: boolean) => void
  disabled?: boolean
  className?: string
}

/** `relative`, so that text for screen readers scrolls along. */
const toggleClass = (disabled: boolean | undefined, className: string | undefined) =>
  cx('relative flex min-h-11 items-center gap-3', disabled && 'opacity-60', className)

/**
 * The input itself is transparent, so its focus outline and checked colours have to be drawn here,
 * on the element around it.
 */
const drawnClass = cx(
  'relative shrink-0 border border-line bg-raised has-checked:border-accent has-checked:bg-accent',
  'outline-offset-2 outline-accent has-focus-visible:outline-2',
)

const Texts = ({ label, hint }: Pick<ToggleProps, 'label' | 'hint'>) => (
  <span className="min-w-0 flex-1">
    {label}
    {hint && <span className="block text-note text-faint">{hint}</span>}
  </span>
)

/** Turns something on or off, at once. */
export function Switch({ label, hint, checked, onChange, disabled, className }: ToggleProps) {
  return (
    <label className={toggleClass(disabled, className)}>
      <Texts {...{ label, hint }} />
      <span
        className={cx(
          drawnClass,
          'h-7 w-12 rounded-full p-0.5 transition-colors duration-150',
          'after:pointer-events-none after:block after:size-5.5 after:rounded-full after:bg-faint after:transition-[translate,background] after:duration-150',
          'has-checked:after:translate-x-5 has-checked:after:bg-on-accent',
        )}
      >
        <input
          className={unseenField}
          type="checkbox"
          role="switch"
          checked={checked}
          disabled={disabled}
          onChange={(event) => onChange(event.target.checked)}
        />
      </span>
    </label>
  )
}

/** A choice that counts once its form is sent. */
export function Checkbox({
  id,
  label,
  hint,
  checked,
  onChange,
  disabled,
  isInvalid,
  className,
}: ToggleProps & { id?: string; isInvalid?: boolean }) {
  return (
    <label className={toggleClass(disabled, className)}>
      <span
        className={cx(
          drawnClass,
          'grid size-6 place-items-center rounded-lg text-transparent has-checked:text-on-accent has-aria-invalid:border-bad',
        )}
      >
        <input
          id={id}
          className={unseenField}
          type="checkbox"
          checked={checked}
          disabled={disabled}
          aria-invalid={isInvalid || undefined}
          onChange={(event) => onChange(event.target.checked)}
        />
        <Check className="size-4" strokeWidth={3} />
      </span>
      <Texts {...{ label, hint }} />
    </label>
  )
}

/**
 * A checkbox that saves with its press. It shows the choice at once, and returns to the stored one
 * if `save` fails. Several presses are saved one after the other.
 */
export function SavedCheckbox({
  checked,
  save,
  ...box
}: Omit<ToggleProps, 'onChange'> & { save: (checked: boolean) => Promise<unknown> }) {
  // Undefined while no press waits for its save; then the caller's `checked` shows.
  const [pressed, setPressed] = useState<boolean>()
  // The save of the newest press. It starts out resolved, so the first press has nothing to wait
  // for.
  const last = useRef<Promise<unknown>>(Promise.resolve())
  const press = async (isOn: boolean) => {
    setPressed(isOn)
    const saving = last.current.then(() => save(isOn))
    last.current = saving
    await saving
    // Only the newest press may clear the choice. After a quick on and off, the first save ends
    // while `last` already holds the second, so the box stays off instead of flashing the stored
    // value.
    if (last.current === saving) setPressed(undefined)
  }
  // With `||`, a pressed `false` would lose to a stored `true`.
  return <Checkbox {...box} checked={pressed ?? checked} onChange={(isOn) => void press(isOn)} />
}
